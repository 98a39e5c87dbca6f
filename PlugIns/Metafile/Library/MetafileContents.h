#pragma once

#include "PlugIns/Metafile/Library/Codecs/MetafileCodec.h"

// The fields of a table of contents, and those of the header, which leads to the first.

struct MetafileToc {
    MetafileLocation next;
    MetafileSeeds seeds;
    std::vector<MetafileReference> entries;
};

MetafileToc MetafileReadToc(MetafileDecoder& decoder);
void MetafileWriteToc(MetafileEncoder& encoder, const MetafileToc& toc); // as the last one

// The numbers of a header.
struct MetafileHeader {
    uint32_t majorVersion = 1, minorVersion = 0, flags = 0;
};

void MetafileReadHeader(MetafileDecoder& decoder, MetafileObject& header);
void MetafileWriteHeader(MetafileEncoder& encoder, const MetafileObject& header); // of our version, whatever it says
