#include "PlugIns/Raster/Plugin/SceneExport.h"

#include "PlugIns/Raster/Library/Geometry/Primitive.h"

#include <bit>

constexpr NiStatus kCancelled = FAILURE;

// Of the distance to the eye: more than rounding moves a surface, and less than anyone can see.
constexpr float kHair = 2e-6f, kMostHairs = 2e-4f;

static NiStatus RasterPrimitiveFree(NiPrimitive& primitive)
{
    return NiPrimitiveRelease(primitive);
}

// In the object's own space; nothing for a solid without surfaces.
static std::optional<NiBox> BoundOf(ZVObject* object)
{
    if (IsFlatArt(object)) {
        const auto corners = CornersOfFlatArt(object);
        return NiBox{std::bit_cast<NiVector>(corners[0]), std::bit_cast<NiVector>(corners[2])};
    }
    std::optional<NiBox> all;
    ForEachSurface(object, [&all](ZVObject* surface) {
        const ZVBox3D box = BoundsOfSurface(surface, {});
        const NiBox own = {std::bit_cast<NiVector>(box.min), std::bit_cast<NiVector>(box.max)};
        all = all ? NiBoxUnion(*all, own) : own;
        return NI_OK;
    });
    return all;
}

// Of two surfaces in one place the later shows, such as a label that was laid on a box: each object stands a hair
// nearer to the eye than those before it. From there it looks the same.
static NiMatrix NearerBy(float share, NiMatrix transform, const NiCamera& camera)
{
    const NiVector towards = camera.IsPerspective() ? camera.eye : camera.eye - camera.aim;
    const float kept = camera.IsPerspective() ? 1 - share : 1;
    for (int axis = 0; axis < 3; ++axis) {
        for (int row = 0; row < 4; ++row)
            transform[row][axis] *= kept;
        transform[3][axis] += towards[axis] * share;
    }
    return transform;
}

SceneExport::SceneExport(NiRenderer& renderer, const ZVCamera* camera, float field, NiSampler artSampler,
                         const NiTableCache* earlierTextures, RenderProgress& progress)
    : renderer(renderer),
      progress(progress),
      measure(camera, float(renderer.output->width) / field, float(renderer.output->height) / field),
      textures(*renderer.environment.context, *renderer.appTableCache, earlierTextures, artSampler, attributes),
      tessellator(renderer)
{
    NfPrimitiveSetCallbacks(renderer, RasterPrimitiveSupply, RasterPrimitiveFree);
}

// The objects' states inherit the attributes, so all textures are made before the first object is handed over.
NiStatus SceneExport::ExportScene(ZVObject* scene, bool selectedOnly)
{
    LightDescriptors lights;
    NiArray<ZVObject*> objects;
    if (lights.AddLightsOf(scene) || attributes.AddAttributesOf(scene) ||
        !ListShownObjects(scene, selectedOnly, objects))
        return NO_MEMORY;
    NiStatus status = renderer.SetLights(lights.Texts());
    for (size_t i = 0; i < objects.size() && !status; ++i) {
        status = PrepareObject(objects[i]);
        if (!status && !progress.ObjectPrepared(i + 1, objects.size()))
            status = kCancelled;
    }
    if (!status)
        status = renderer.SetAttributes(attributes.Texts());
    for (size_t i = 0; i < records.size() && !status; ++i)
        status = ExportObject(records[i]);
    return status;
}

NiStatus SceneExport::PrepareObject(ZVObject* object)
try {
    if (!records.Append({this, object, attributes.Count()}))
        return NO_MEMORY;
    if (IsFlatArt(object))
        return textures.PrepareArtTexture(object, measure.TextureSizeOfArt(object));
    measure.AddCutsOf(object, cuts);
    const ZVMatrix transform = TransformOf(object);
    return ForEachSurface(object, [&](ZVObject* surface) {
        return HasMappedArt(surface)
                   ? textures.PrepareSurfaceTexture(surface, measure.TextureSizeOf(surface, transform))
                   : NI_OK;
    });
} catch (const std::bad_alloc&) {
    return NO_MEMORY;
}

// The bound lets an object wait for its first row, so that not all polygons of a scene are there at once.
NiStatus SceneExport::ExportObject(RasterDeferredRecord& record)
{
    const std::optional<NiBox> bound = BoundOf(record.object);
    if (const NiStatus status = renderer.PushState())
        return status;
    const float share = std::min(kHair, kMostHairs / float(records.size())) * float(&record - records.data());
    renderer.SetTransform(NearerBy(share, std::bit_cast<NiMatrix>(TransformOf(record.object)), renderer.camera));
    const NiStatus status = renderer.AddDeferred(&record, bound ? &*bound : nullptr);
    renderer.PopState();
    return status;
}

int32_t SceneExport::RasterPrimitiveSupply(void* deferred)
try {
    const auto& record = *static_cast<RasterDeferredRecord*>(deferred);
    return record.owner->SupplyObject(record) != NI_OK;
} catch (const std::bad_alloc&) {
    return 1;
}

// Without fill and art it would only be shaded for nothing, which takes long where many lie behind one another.
static bool IsClear(ZVObject* surface)
{
    return OpacityOf(MaterialOf(surface)) == 0 && !HasMappedArt(surface);
}

NiStatus SceneExport::SupplyObject(const RasterDeferredRecord& record)
{
    if (IsFlatArt(record.object)) // is its own surface
        return SupplySurface(record.object, uint16_t(record.firstTexture), {cuts, {}});
    const SolidCuts ownCuts = {cuts, TransformOf(record.object)};
    int32_t nextTexture = record.firstTexture;
    return ForEachSurface(record.object, [&](ZVObject* surface) {
        if (IsClear(surface))
            return NI_OK;
        const int32_t attribute =
            HasMappedArt(surface) ? std::exchange(nextTexture, nextTexture + AttributeDescriptors::kEntriesPerTexture)
                                  : Objects().surface->SurfaceGetAttrIndex(surface);
        return SupplySurface(surface, uint16_t(attribute), ownCuts);
    });
}

NiStatus SceneExport::SupplySurface(ZVObject* surface, uint16_t attribute, const SolidCuts& cuts)
{
    if (!progress.AdvanceOver(surface))
        return kCancelled;
    switch (Objects().any->GetType(surface)) {
    case kZVPatchMesh:
        return tessellator.ExportPatchMesh(surface, attribute, cuts);
    case kZVRegion:
        return tessellator.ExportRegion3D(surface, attribute, cuts);
    case kZVPolygon:
        return tessellator.ExportPolygon3D(surface, attribute);
    case kZVArtObject:
        return tessellator.SupplyArtObject(surface, attribute);
    default:
        return NOT_SUPPORTED;
    }
}
