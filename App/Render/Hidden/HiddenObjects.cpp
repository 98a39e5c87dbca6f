/*
 * Finds the objects that needn't be painted because opaque surfaces cover all their faces on the
 * page. Each surface is turned into projected render items: a flat one into one at most, a mesh
 * into one for each silhouette region. A first pass over these faces enters the depths of the
 * opaque ones in shared page cells, and only when that is complete does a second pass test the
 * faces against them. An object counts as hidden until one of its faces turns out not to be
 * covered.
 */
#include "App/Render/Hidden/HiddenObjects.h"

#include "App/Geometry/View/Camera.h"
#include "App/Render/Flat/FlatFace.h"
#include "App/Render/Hidden/PageCells.h"
#include "App/Render/Items/PatchRenderItem.h"
#include "App/Render/Shading/ShadeContext.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/MeshGeometry/PollRenderCancel.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <algorithm>

namespace {

// Of a surface that nothing has cut yet.
struct Face {
    const GObject* object;
    bool isOpaque;
    std::unique_ptr<RenderItem> item;
};

std::unique_ptr<RenderItem> NewItem(const FlatSurface& surface, const Camera& camera)
{
    std::unique_ptr<Path3D> outline;
    // Only a polygon is given the near distance. The outline of a region is copied as it stands,
    // which relies on objects that lie wholly beyond the near plane.
    if (surface.GetType() == kTypeRegion3D)
        outline.reset(static_cast<const Region3D&>(surface).outline.Clone());
    else
        outline = VisibleOutline(static_cast<const Polygon3D&>(surface), camera.GetNear(), false);
    const Vector3 normal = surface.GetNormal();
    // The outline must be tested first, since its start is read last. After null the surface gets
    // no face, so it neither covers anything nor keeps its object in view.
    if (!outline || outline->knots.IsEmpty() || IsEdgeOn(camera, normal, outline->start))
        return nullptr;
    PlanarItem item(new PlanarRenderItem(PlaneOnPage(camera, normal, outline->start)));
    item->SetOutline(outline.release());
    if (surface.GetType() == kTypeRegion3D)
        for (const Path3D* hole : static_cast<const Region3D&>(surface).holes)
            item->AddHole(hole->Clone());
    return item;
}

// A surface without a fill covers nothing, but it still gets a face, which must be covered before
// its object counts as hidden.
bool IsOpaque(const Surface3D& surface, const ShadeContext& shading)
{
    return shading.FillColorOf(surface.attrIndex).kind != kColorNone;
}

std::vector<Face> FacesOf(std::span<GObject* const> objects, const Camera& camera, const ShadeContext& shading)
{
    std::vector<Face> faces;
    for (const GObject* object : objects) {
        PollRenderCancel();
        for (Surface3D* surface : object->surfaces) {
            const auto add = [&](std::unique_ptr<RenderItem> item) {
                item->flags = kItemNoRefit;
                item->Project(camera);
                faces.push_back({object, IsOpaque(*surface, shading), std::move(item)});
            };
            if (surface->IsPatchMesh()) {
                auto& mesh = static_cast<PatMesh&>(*surface);
                for (const FaceRecord* region : mesh.BuildSilhouetteRegions(camera))
                    add(std::make_unique<PatchRenderItem>(mesh, std::unique_ptr<FaceRecord>(region->CloneContours())));
            } else if (std::unique_ptr<RenderItem> item = NewItem(static_cast<FlatSurface&>(*surface), camera)) {
                add(std::move(item));
            }
        }
    }
    return faces;
}

} // namespace

std::unordered_set<const Object3D*> FindHiddenObjects(std::span<GObject* const> objects, const Camera& camera,
                                                      const ShadeContext& shading)
{
    const auto hidesSomething = [&shading](const GObject* object) {
        return std::ranges::any_of(object->surfaces, [&](const Surface3D* s) { return IsOpaque(*s, shading); });
    };
    // Also taken for an empty list. It saves building silhouettes when nothing could cover
    // anything.
    if (std::ranges::none_of(objects, hidesSomething))
        return {};
    const std::vector<Face> faces = FacesOf(objects, camera, shading);
    std::vector<const RenderItem*> items;
    for (const Face& face : faces)
        items.push_back(face.item.get());
    PageCells cells(items, camera);
    std::vector<ItemDepths> depths;
    for (const Face& face : faces) {
        PollRenderCancel();
        // One entry for each face, in the same order: below, depths[i] belongs to faces[i].
        depths.push_back(cells.DepthsOf(*face.item));
        if (face.isOpaque)
            cells.Cover(depths.back());
    }

    // An object that got no face, as when its flat surfaces are all edge-on, is never erased and
    // stays in the result.
    std::unordered_set<const Object3D*> hidden(objects.begin(), objects.end());
    for (std::size_t i = 0; i < faces.size(); i++) {
        // The region of a mesh may lie over itself, and then its depths tell of some cells only.
        const RenderItem& item = *faces[i].item;
        // The set is asked first to save cell tests: if the second of an object's five faces is
        // uncovered, the other three aren't tested.
        const bool isHidden =
            hidden.contains(faces[i].object) &&
            (item.Kind() == kItemPatch ? cells.IsCovered(*static_cast<const PatchRenderItem&>(item).mesh)
                                       : cells.IsCovered(depths[i]));
        if (!isHidden)
            hidden.erase(faces[i].object);
    }
    return hidden;
}
