#pragma once

#include "PlugIns/Metafile/Library/Codecs/MetafileCodec.h"

#include <unordered_map>

// Of containers, and of groups; so whoever follows them may recurse.
constexpr int kMetafileDeepestNesting = 512;

// The objects of a file, whatever its encoding. Failures are thrown, and so is the end.
class MetafileReader {
public:
    MetafileReader(CallerStream& stream, MetafileEncoding encoding);

    MetafileObject ReadNext();
    void Finish() const;

private:
    MetafileObject ReadObject();
    void ReadData(MetafileObject& object);
    void ReadBeginGroup(MetafileObject& object);
    MetafileObject ReadNested();
    void ReadDeclaration();
    void ReadUnknown(MetafileObject& object);

    const MetafileEncoding encoding;
    const std::unique_ptr<MetafileDecoder> decoder;
    std::unordered_map<int32_t, std::string> customTypes; // their names
    int openContainers = 0, openGroups = 0;
};
