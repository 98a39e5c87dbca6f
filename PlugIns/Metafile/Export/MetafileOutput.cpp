/*
 * Puts shapes, looks and groups into the file as a sequence of typed records, with containers
 * tying attributes to their geometry. Everything passes through one checked write, which throws on
 * failure, so callers needn't test results. The header goes out on construction, and Finish has to
 * be the last call, because it gives up the file handle.
 */
#include "PlugIns/Metafile/Export/MetafileOutput.h"

#include "PlugIns/Common/HostObjects.h"
#include "PlugIns/Metafile/Library/MetafileContents.h"
#include "PlugIns/Metafile/MetafileStream.h"

#include <cstdio>

using enum MetafileType;

MetafileOutput::MetafileOutput(ZVStream* stream) : stream(stream), file(MetafileStream::OpenForWriting(stream))
{
    Write(kHeader, MetafileHeader());
}

void MetafileOutput::MetafileWriteChecked(const MetafileObject& object)
{
    const int32_t error = MetafileWriteObject(file.get(), object);
    // The code for foreign bytes doesn't count as a failure; any other one ends the export.
    if (!error || error == kMetafileForeignBytes)
        return;
    std::printf("Write failed for object (%d) with error: %d\n", static_cast<int32_t>(object.type), error);
    throw MetafileFailure{error};
}

void MetafileOutput::BeginGroup()
{
    // A fresh object instead of the shared small one: Write resets only type and numbers, so a
    // nested entry would stay in the records that follow.
    MetafileObject start(kBeginGroup);
    start.nested.emplace_back(kDisplayGroup);
    MetafileWriteChecked(start);
}

void MetafileOutput::WriteShape(const MetafileShape& shape, ZVObject* owner, const MetafileLook& look)
{
    // Leaves before the group is opened, so that a shape without area leaves no empty group
    // behind.
    if (shape.vertices.empty())
        return;
    BeginGroup();
    // Import applies the same turn to each matrix it reads, so the two must be changed together.
    Write(kMatrix, WithZTurnedRound(TransformOf(owner)));
    Write(kContainer);
    MetafileWriteChecked(shape.geometry);
    WriteVertexAttributes(shape);
    // Must come before the attributes: import passes on the fill style it has met by the time it
    // reaches the attribute set.
    if (look.fill)
        Write(kFillStyle, *look.fill);
    WriteAttributes(look);
    Write(kEndContainer);
    EndGroup();
}

void MetafileOutput::WriteVertexAttributes(const MetafileShape& shape)
{
    Write(kContainer);
    // The count announces how many containers follow, one for each vertex and in the order of the
    // geometry's points. Import counts closing containers against it.
    Write(kVertexAttributeSetList, MetafileSetList{static_cast<uint32_t>(shape.vertices.size())});
    for (const auto& [uv, normal] : shape.vertices) {
        Write(kContainer);
        Write(kAttributeSet);
        Write(kSurfaceUV, uv);
        Write(kShadingUV, uv);
        Write(kNormal, normal);
        Write(kEndContainer);
    }
    Write(kEndContainer);
}

void MetafileOutput::WriteAttributes(const MetafileLook& look)
{
    // Written even when there is neither colour nor texture; the set is then empty.
    Write(kContainer);
    Write(kAttributeSet);
    if (look.color)
        MetafileWriteChecked(*look.color);
    if (look.texture) {
        Write(kContainer);
        Write(kTextureShader);
        MetafileWriteChecked(*look.texture);
        Write(kEndContainer);
    }
    Write(kEndContainer);
}

// Closing writes the table of contents, so the flush comes last.
void MetafileOutput::Finish()
{
    MetafileCheck(MetafileClose(std::move(file)));
    MetafileCheck(MetafileStream::Flush(stream));
}
