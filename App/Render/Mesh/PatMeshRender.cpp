// A mesh is never broken into facets. Its parameter plane is divided into faces that can be painted in some order;
// the outline of each is carried onto the surface, and all that shows on it is mapped art.

#include "App/Art/Groups/ArtGroup.h"
#include "App/Geometry/View/Camera.h"
#include "App/Render/Hidden/RCFList.h"
#include "App/Render/Items/PatchRenderItem.h"
#include "App/Render/Mesh/BatchMapping.h"
#include "App/Render/Mesh/GridArt.h"
#include "App/Render/Mesh/MeshArtMapping.h"
#include "App/Render/Mesh/MeshCuts.h"
#include "App/Render/Mesh/MeshFooting.h"
#include "App/Render/Mesh/MeshProgress.h"
#include "App/Render/Mesh/MeshShading.h"
#include "App/Render/RenderJob.h"
#include "App/Render/RenderPreferences.h"
#include "App/Render/Shading/ShadeContext.h"
#include "App/Render/Sides.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"
#include "App/Scene/Objects/GObject.h"
#include "App/System/ScopedValue.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int32_t kShadingPeriod = 5; // every how many steps the progress is shown
constexpr int32_t kMappingPeriod = 3;

class MeshRenderer {
public:
    MeshRenderer(PatMesh& mesh, const RenderJob& job, Surface3D* source)
        : mesh(mesh),
          job(job),
          source(source),
          innerSide(IsMirrored(mesh) ? 0 : 1)
    {
    }

    void Render();

private:
    bool IsOutlined() const { return job.Has(kRenderOutline); }
    bool IsCulled(int side) const
    {
        return side == innerSide && job.Has(kRenderCullBack) && (mesh.flags & kSurfaceSingleSided);
    }

    void Shade();
    void FindFaces();
    void ReplaceRegions(PlanarMapFaces pieces);
    void MakeItems();
    std::unique_ptr<PatchRenderItem> MakeItem(std::unique_ptr<FaceRecord> face) const;
    int32_t AddPaint() const;
    void MapArt();
    void MapArtInBatchesBySide();
    void HandOver();

    PatMesh& mesh;
    const RenderJob& job;
    Surface3D* const source; // the document's mesh
    const int innerSide;

    PlanarMapFaces regions;
    PlanarMapFaces cutFaces; // of the regions, when other surfaces pass through them
    std::vector<std::unique_ptr<PatchRenderItem>> items;
};

void MeshRenderer::Render()
{
    ClipProgress.value = userInterface->ProgressGetValue();
    ClipProgress.maximum = ClipProgress.value + mesh.progressUnits;

    Shade();
    if (IsOutlined())
        mesh.PrependArtA(BuildGridArt(mesh, job.attributes, job.Has(kRenderPatchLines)), 0);
    userInterface->ProgressSetMessage(kProgressMessageSurfaces);
    KeepInTouch();

    FindFaces();
    MakeItems();
    ClipProgress.divider = 2 * static_cast<int32_t>(items.size()) + 1; // every face clips and warps all art
    ClipProgress.countdown = ClipProgress.divider - 1;
    ClipProgress.updatePeriod = kMappingPeriod;
    if (const bool rawCurves = GetRenderPreferences().prefKeepCurvesRaw; rawCurves && !IsOutlined())
        MapArtInBatchesBySide();
    else
        MapArt();
    KeepInTouch();

    HandOver();
    userInterface->ProgressSetValue(ClipProgress.maximum);
    userInterface->ProgressSetMessage(kProgressMessageSurfaces);
}

void MeshRenderer::Shade()
{
    if (!job.Has(kRenderShade) ||
        (job.shading.IsUniformColor(mesh.attrIndex) && mesh.CountArt(0) + mesh.CountArt(1) == 0))
        return AdvanceMeshProgress(1);

    userInterface->ProgressSetMessage(kProgressMessagePreparing);
    ClipProgress.updatePeriod = kShadingPeriod;
    ClipProgress.divider = kShadingPeriod;
    {
        const ScopedValue artCountsProgress(ClipProgress.active, true);
        ShadeIntoArt(mesh, job, 1 - innerSide);
    }
    ClipProgress.value = userInterface->ProgressGetValue();
    if (!IsCulled(innerSide))
        ShadeIntoArt(mesh, job, innerSide);
    if (job.Has(kRenderDropListB))
        mesh.SetArtB(nullptr, 0);
}

void MeshRenderer::FindFaces()
{
    mesh.BuildSilhouetteRegions(job.camera);
    regions.reset(std::exchange(mesh.regionCache, nullptr));
    ReplaceRegions(CutThroughOuterHoles(mesh, *regions, job.camera));
    ReplaceRegions(CutAtNearPlane(mesh, *regions, job.camera));
    if (IsOutlined())
        return;
    ReplaceRegions(CutWhatOverlapsItself(mesh, *regions, job.camera));
    std::vector<const Surface3D*> grounds;
    ReplaceRegions(CutAtGrounds(mesh, *regions, job, grounds));
    PtrListOfPath2D curves;
    CollectIntersectionCurves(mesh, job, grounds, curves);
    if (!curves.IsEmpty() && !regions->IsEmpty())
        cutFaces = CutRegions(*regions, curves, Cuts::kHidden);
}

// By what a cut has made of them, if anything.
void MeshRenderer::ReplaceRegions(PlanarMapFaces pieces)
{
    if (!pieces)
        return;
    regions = std::move(pieces);
    for (FaceRecord* region : *regions)
        region->parent = nullptr;
}

// --- Items

// They take the faces over.
void MeshRenderer::MakeItems()
{
    FaceRecordList& faces = cutFaces ? *cutFaces : *regions;
    while (std::unique_ptr<FaceRecord> face{faces.PopFront()}) {
        KeepInTouch();
        if (!IsCulled(SideOf(*face)))
            items.push_back(MakeItem(std::move(face)));
    }
}

std::unique_ptr<PatchRenderItem> MeshRenderer::MakeItem(std::unique_ptr<FaceRecord> face) const
{
    auto item = std::make_unique<PatchRenderItem>(mesh, std::move(face));
    item->source = source;
    if (!IsOutlined())
        item->SetAnchor(job.camera.Project(mesh.PointAtParam(PointOfFace(*item->paramFace))));

    item->flags = ItemFlagsFor(job.shading.IsUniformColor(mesh.attrIndex) ? WithoutShading(job.flags) : job.flags);
    if (cutFaces)
        item->flags |= kItemCutByCurves;
    item->attrIndex = AddPaint();
    return item;
}

int32_t MeshRenderer::AddPaint() const
{
    if (IsOutlined())
        return AddOutlinePaint(job.attributes);
    const PaintAttribute& own = job.shading.AttributeAt(mesh.attrIndex);
    auto paint = std::make_unique<PaintAttribute>();
    paint->fillColor = own.fillColor;
    paint->strokeColor = own.strokeColor;
    paint->shadeColor = own.shadeColor;
    paint->lineWidth = own.lineWidth;
    return job.attributes.AddUnique(paint.release());
}

// --- Art: what was made for a side lies in its list A; the user's shows on both sides

void MeshRenderer::MapArt()
{
    userInterface->ProgressSetMessage(kProgressMessageMapping);
    const bool hasCurves = cutFaces != nullptr;
    MeshArtMapper mapper(mesh, job);
    for (const auto& item : items) {
        KeepInTouch();
        for (const ArtList* art : {mesh.artA[IsOutlined() ? 0 : SideOf(*item->paramFace)], mesh.artB[0]})
            if (art)
                mapper.MapArt(*item, *art);
        if (hasCurves)
            AdvanceMeshProgress(1);
    }
}

void MeshRenderer::MapArtInBatchesBySide()
{
    userInterface->ProgressSetMessage(kProgressMessageFinishing);
    std::ranges::stable_sort(items, {}, [](const auto& item) { return SideOf(*item->paramFace); });
    for (int side = 0; side < kSides; side++) {
        std::vector<PatchRenderItem*> ofSide;
        for (const auto& item : items)
            if (SideOf(*item->paramFace) == side)
                ofSide.push_back(item.get());
        MapArtInBatches(mesh, job, ofSide, mesh.artA[side]);
        MapArtInBatches(mesh, job, ofSide, mesh.artB[0]);
    }
}

void MeshRenderer::HandOver()
{
    for (std::unique_ptr<PatchRenderItem>& item : items) {
        if (item->IsUnpainted(job.attributes))
            continue;
        item->Project(job.camera);
        job.faces.Add(std::move(item));
    }
}

} // namespace

void PatMesh::RenderToFaces(const RenderJob& job, int32_t index)
{
    if (patchCount == 0 || GetBounds().ClassifyCameraDepth(job.camera) == kDepthBehindNear)
        return;
    MeshRenderer(*this, job, static_cast<GObject*>(owner)->surfaces[index]).Render();
}
