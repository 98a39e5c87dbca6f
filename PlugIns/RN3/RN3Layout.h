#pragma once

#include "PlugIns/Common/FormatShell/FormatBlock.h"
#include "PlugIns/Common/FormatShell/ImportedPicture.h"
#include "PlugIns/Common/FormatShell/PixelRows.h"
#include "PlugIns/RN3/RN3Format.h"

class FormatStream;

struct RN3Header {
    KVErr Read(FormatStream& file); // refuses another signature or version

    int16_t channels = 0;
    uint32_t rows = 0, columns = 0;
    uint16_t depth = 0;
    uint16_t colorMode = 0;
};

// What a file says before its rows. Once that has been read the picture is one that can be read.
class RN3Layout {
public:
    KVErr RN3ReadHeader(FormatStream& file);

    int Planes() const { return header.colorMode == kRN3Indexed ? 1 : shape.Channels(); } // that are read
    uint32_t RowLength() const;                                                           // of a plane, unpacked
    uint32_t BytesInFile(int plane, uint32_t row) const;

    RN3Header header;
    PictureShape shape; // as the host gets it
    FormatPalette palette;
    bool isPacked = false;
    uint64_t dataStart = 0;

private:
    KVErr ReadSections(FormatStream& file);
    KVErr RN3ReadImageResources(FormatStream& file, uint64_t start, uint64_t end);
    KVErr CheckColorMode() const;
    KVErr FindRows(FormatStream& file); // behind the table of their byte counts, which it reads

    FormatBlock<> byteCounts; // as in the file
};
