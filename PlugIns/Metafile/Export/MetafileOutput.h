#pragma once

#include "PlugIns/Metafile/Export/MetafileShapes.h"
#include "PlugIns/Metafile/Library/Metafile.h"
#include "PlugIns/Metafile/MetafileRecords.h"

// What is written beside a shape, as far as there is any.
struct MetafileLook {
    std::optional<MetafileFill> fill;
    std::optional<MetafileObject> color;
    std::optional<MetafileObject> texture; // a pixmap, or a reference to one
};

// The file of an export. Failures are thrown; it is complete only after Finish.
class MetafileOutput {
public:
    explicit MetafileOutput(ZVStream* stream); // writes the header

    void MetafileWriteChecked(const MetafileObject& object);
    void BeginGroup();
    void EndGroup() { Write(MetafileType::kEndGroup); }
    void WriteShape(const MetafileShape& shape, ZVObject* owner, const MetafileLook& look); // in a group of its own
    void Finish();

private:
    void Write(MetafileType type, const auto&... values);
    void WriteVertexAttributes(const MetafileShape& shape);
    void WriteAttributes(const MetafileLook& look);

    ZVStream* const stream;
    MetafileHandle file;
    MetafileObject small; // serves for all that are written by type, so that a vertex costs no allocation
};

void MetafileOutput::Write(MetafileType type, const auto&... values)
{
    small.type = type;
    small.numbers.clear();
    MetafileWriteChecked(small.Add(values...));
}
