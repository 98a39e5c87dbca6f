#pragma once

#include "PlugIns/Metafile/Library/MetafileContents.h"

#include <unordered_map>
#include <unordered_set>

// Makes a file of objects, whatever its encoding. Failures are thrown.
class MetafileWriter {
public:
    MetafileWriter(CallerStream& stream, MetafileEncoding encoding);

    void Write(const MetafileObject& object);
    bool IsForeign(const MetafileObject& object) const; // it has bytes of an unknown type in another encoding
    void Finish();                                      // with a table of contents, if there is anything to tell

private:
    void MetafileDeclareType(const MetafileObject& object); // and those of the objects in it
    void MetafileRegisterLabel(const MetafileLabel& label, MetafileType type);
    void WriteObject(const MetafileObject& object);
    void WriteData(const MetafileObject& object);
    void WriteBeginGroup(const MetafileObject& object);
    void EndObject();

    const MetafileEncoding encoding;
    const std::unique_ptr<MetafileEncoder> encoder;
    MetafileToc toc;
    std::unordered_set<uint32_t> labelIds;
    std::unordered_map<int32_t, std::string> customTypes; // their names
    bool containerAwaitsType = false;                     // the last entry will have that of the first member
    int openContainers = 0;
};
