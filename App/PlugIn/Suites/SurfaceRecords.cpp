/*
 * Writes a surface's native record into a block of global memory and reads it back. Both ways fix
 * the format at kVersionZV3F, so the two must change together. Writing runs inside a failure trap,
 * while reading catches RaisedFailure itself.
 */
#include "App/PlugIn/Suites/SurfaceRecords.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Cursors.h"
#include "App/IO/Native/NativeReader.h"
#include "App/IO/Native/OStrm3D.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "App/System/Failure.h"

// Returns false so that a caller can report and fail in one statement.
static bool TellOfNoMemory()
{
    if (application)
        application->NoMemoryAlert();
    return false;
}

bool WriteObjectNative(Surface3D& surface, GlobalHandle block, PaintAttributeTable& attributes)
{
    std::unique_ptr<std::ostream> output = FileSpec::OpenOutputStream(block);
    if (!output)
        return TellOfNoMemory();
    OStrm3D stream(std::move(output), kVersionZV3F);
    BeginBusyCursor();
    const int failure = FailureTrap::Run([&] {
        // Flushing inside the trap lets a failure on the last buffered bytes count too.
        surface.WriteNative(stream, surface.GetEffectiveArt(0), attributes);
        stream.Flush();
    });
    EndBusyCursor();
    return failure == kFailNone;
}

// Outside a trap: one that failed would take its memory from under the surface, which is the plug-in's.
bool ReadSurfaceFromGlobal(Surface3D& surface, GlobalHandle block, PaintAttributeTable& attributes)
{
    std::unique_ptr<std::istream> input = block ? FileSpec::OpenInputStream(block) : nullptr;
    // A null block fails silently; one that cannot be opened is reported as lack of memory.
    if (!input)
        return block && TellOfNoMemory();
    NativeReader reader(std::move(input));
    reader.version = kVersionZV3F;
    if (reader.NextToken() != (surface.IsPatchMesh() ? kTagPatchMesh : kTagRegion3D))
        return false;
    try {
        // A record read with losses counts as failed, though the surface may have changed by then.
        return surface.ReadNative(reader, attributes) && reader.losses == 0;
    } catch (const RaisedFailure&) {
        return false;
    }
}
