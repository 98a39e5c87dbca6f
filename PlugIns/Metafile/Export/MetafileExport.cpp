/*
 * Writes the active scene to a stream as nested groups that follow the host's own. The walk starts
 * at the scene: a group is visited child by child, a solid becomes a group in which its surfaces
 * are written according to their kind, and an art object becomes one textured rectangle. Geometry
 * and look are made separately and meet in the output, and the progress moves on after each
 * surface or art object. Failures travel as exceptions up to the entry point, which returns them
 * as a code, so a failed export never gets to Finish.
 */
#include "PlugIns/Common/Facets/RenderUnits.h"
#include "PlugIns/Common/FormatShell/FormatProgress.h"
#include "PlugIns/Metafile/Export/MetafileLooks.h"
#include "PlugIns/Metafile/Export/MetafileOutput.h"
#include "PlugIns/Metafile/MetafilePlugIn.h"

namespace {

using enum MetafileType;

// Gives each mesh texture the id its patches refer to. It isn't reset between exports: if one ends
// with id 3, the next begins with 4.
int32_t texturesOfMeshes = 0; // written since the plug-in was loaded

// One level of the host's visit, which no exception may cross.
template<class Visit>
void ForEachChild(ZVObject* group, const Visit& visit)
{
    struct Level {
        ZVObject* group;
        const Visit& visit;
        KVErr error;
    } level = {group, visit, kKVNoError};
    const auto MetafileObjectProc = [](ZVObject* object, void* reference) -> int32_t {
        Level& level = *static_cast<Level*>(reference);
        // The visit also hands over the group itself. Asking for parts there, and nowhere else,
        // keeps the walk to direct children; deeper levels come from WriteObject calling itself.
        if (object == level.group)
            return kZVVisitParts;
        level.error = MetafileAttempt([&] { level.visit(object); }, kMetafilePlugInNoMemory);
        return level.error ? kZVVisitStop : kZVVisitNext;
    };
    const bool selectedOnly = false, skipsHidden = true, skipsLocked = false;
    Objects().group->GroupVisit(group, MetafileObjectProc, &level, selectedOnly, skipsHidden, skipsLocked);
    // Raises the failure again on this side of the host's call. Without it a visit that was
    // stopped would pass for a complete one.
    MetafileCheck(level.error);
}

MetafileObject ColorOrTransparency(ZVObject* surface)
{
    // Full transparency in all three channels, so that a surface without a fill is written as
    // clear instead of getting some colour.
    constexpr MetafileColor kClear = {1, 1, 1};
    const std::optional<MetafileColor> fill = FillColorOf(surface);
    return MetafileObject(fill ? kDiffuseColor : kTransparencyColor).Add(fill.value_or(kClear));
}

class SceneExport {
public:
    SceneExport(ZVStream* stream, ZVObject* scene)
        : output(stream),
          allWork(Objects().group->GroupCountRenderUnits(scene, false)),
          progress(kMetafileWriting, allWork)
    {
    }

    void WriteObject(ZVObject* object);
    void Finish() { output.Finish(); }

private:
    void MetafileExportProc(ZVObject* surface, ZVObject* solid);
    void WritePolygon(ZVObject* polygon, ZVObject* solid);
    void WriteMesh(ZVObject* surface, ZVObject* solid);
    void Advance(ZVObject* done);

    MetafileOutput output;
    // Must stay declared before progress, which is constructed from it.
    const int32_t allWork; // an estimate
    int32_t work = 0;
    FormatProgress progress;
};

void SceneExport::WriteObject(ZVObject* object)
{
    const int32_t type = Objects().any->GetType(object);
    if (type == kZVArtObject) {
        output.WriteShape(ShapeOfArt(object), object, {kMetafileFilled, {}, MetafileArtTexture(object)});
        return Advance(object);
    }
    // Groups and solids don't count as work themselves; only what is inside them moves the
    // progress.
    output.BeginGroup();
    if (type == kZVGObject) {
        for (int32_t index = 0; index < Objects().gObject->GObjectCountSurfaces(object); ++index)
            MetafileExportProc(Objects().gObject->GObjectGetSurface(object, index), object);
    } else {
        ForEachChild(object, [this](ZVObject* child) { WriteObject(child); });
    }
    output.EndGroup();
}

void SceneExport::MetafileExportProc(ZVObject* surface, ZVObject* solid)
{
    const int32_t type = Objects().any->GetType(surface);
    if (type == kZVPatchMesh)
        WriteMesh(surface, solid);
    else if (type == kZVPolygon)
        WritePolygon(surface, solid);
    else if (type == kZVRegion)
        output.WriteShape(ShapeOfRegion(surface), solid,
                          {{}, ColorOrTransparency(surface), MetafileSurfaceTexture(surface)});
    // Reached for surfaces of other kinds too, which write nothing but still count as done.
    Advance(surface);
}

void SceneExport::WritePolygon(ZVObject* polygon, ZVObject* solid)
{
    const std::optional<MetafileColor> fill = FillColorOf(polygon);
    MetafileLook look = {fill ? kMetafileFilled : kMetafileEmpty, {}, MetafileSurfaceTexture(polygon)};
    // Without a fill there is no colour record, only the empty style; import takes the two
    // together as a polygon without colour.
    if (fill)
        look.color.emplace(kDiffuseColor).Add(*fill);
    output.WriteShape(ShapeOfPolygon(polygon), solid, look);
}

// The texture is written once, and the patches refer to it.
void SceneExport::WriteMesh(ZVObject* surface, ZVObject* solid)
{
    MetafileLook look = {{}, ColorOrTransparency(surface), {}};
    if (std::optional<MetafileObject> texture = MetafileSurfaceTexture(surface)) {
        const int32_t id = ++texturesOfMeshes;
        texture->label = {id, std::string("Texture ") + static_cast<char>('0' + id)};
        // Has to precede the patches, whose references need an id that was already written.
        output.MetafileWriteChecked(*texture);
        look.texture.emplace(kReference).Add(id);
    }
    const MeshPatches mesh(surface);
    // A mesh of 2 by 3 patches gives six shapes, all with the same look.
    for (int32_t alongU = 0; alongU < mesh.counts[0]; ++alongU) {
        for (int32_t alongV = 0; alongV < mesh.counts[1]; ++alongV)
            output.WriteShape(ShapeOfPatch(mesh, {alongU, alongV}), solid, look);
    }
}

void SceneExport::Advance(ZVObject* done)
{
    // The estimate may be too low, so the sum is capped: with 98 of 100 done, a surface of 5 units
    // leads to 100, not 103. An error from the progress ends the export like a failed write.
    work = std::min(work + RenderUnitsOf(Objects().any->GetType(done)), allWork);
    MetafileCheck(progress.Reach(work));
}

} // namespace

KVErr MetafileExport(ZVStream* output)
{
    ZVObject* const scene = Objects().scene->GetActiveScene();
    if (!scene)
        return kLMNoDocument;
    const auto write = [&] {
        // Constructed inside the attempt because the constructor already writes the header and may
        // throw.
        SceneExport file(output, scene);
        file.WriteObject(scene);
        file.Finish();
    };
    const KVErr result = MetafileAttempt(write, kMetafilePlugInNoMemory);
    if (result == kMetafilePlugInNoMemory)
        Host<ZVProgressSuite>().ReportFailure();
    return result;
}
