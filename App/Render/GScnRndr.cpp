#include "App/Render/GScnRndr.h"

#include "App/Art/Clip/ClipProgress.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/Saturate.h"
#include "App/Geometry/View/Camera.h"
#include "App/Render/Hidden/HiddenObjects.h"
#include "App/Render/Hidden/RCFList.h"
#include "App/Render/Items/LinesBeside.h"
#include "App/Render/Mesh/SmoothEdges.h"
#include "App/Render/Objects/ArtQuad.h"
#include "App/Render/Objects/ObjectOrder.h"
#include "App/Render/Objects/TwistedCaps.h"
#include "App/Render/RenderJob.h"
#include "App/Render/RenderProgress.h"
#include "App/Render/Sides.h"
#include "App/Render/Slits.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/Scene/Surfaces/Region3D.h"
#include "App/System/ScopedValue.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace {

constexpr std::size_t kCrowd = 16; // of fewer objects, hardly one is hidden all over

bool IsPlacedArt(const Object3D& object)
{
    return object.GetType() == kTypeArtGObject;
}

// Objects that are rendered together, as copies in view space, and the faces that they become.
class Batch {
public:
    Batch(Camera& camera, uint32_t flags, ShadeContext& shading, PaintAttributeTable& attributes)
        : job{camera, flags, shading, faces, attributes, cutters}
    {
    }

    // Its faces will cut, and be cut by, those of the others. All are added before they are rendered.
    void Add(Object3D& object, bool isCutByNear);
    void RenderAndOrder();
    void RenderAlone(Object3D& object); // at once, behind the faces so far
    void CollectArt(ArtList& output);

private:
    struct Member {
        std::unique_ptr<Object3D> copy;
        bool isCutByNear; // so that its inside shows
    };

    std::unique_ptr<Object3D> CopyIntoView(Object3D& object) const;
    void LeaveOutHidden();
    void AddCutters(const Member& member);
    void AddCutter(Surface3D& surface, bool showsInside);
    void AddCutter(const ArtGObject& copy);
    bool IsCulled(const FlatSurface& surface) const;

    std::vector<Member> members;
    std::vector<std::unique_ptr<Polygon3D>> artQuads;
    Cutters cutters;
    RCFList faces;
    RenderJob job;
};

void Render(Object3D& copy, const RenderJob& job)
{
    if (IsPlacedArt(copy))
        static_cast<ArtGObject&>(copy).RenderToFaces(job);
    else
        static_cast<GObject&>(copy).RenderToFaces(job);
}

std::unique_ptr<Object3D> Batch::CopyIntoView(Object3D& object) const
{
    std::unique_ptr<Object3D> copy;
    if (IsPlacedArt(object)) {
        const ScopedValue canBeCancelled(ClipProgress.active, true);
        copy.reset(object.Clone());
        static_cast<ArtGObject&>(*copy).renderSource = static_cast<ArtGObject*>(&object);
    } else {
        copy.reset(static_cast<GObject&>(object).CloneCore());
    }
    copy->FreezeTransform(job.camera.GetViewMatrix());
    if (!IsPlacedArt(object)) {
        ShowTwistedCaps(static_cast<GObject&>(*copy));
        LinkSmoothEdges(static_cast<GObject&>(*copy));
    }
    return copy;
}

void Batch::Add(Object3D& object, bool isCutByNear)
{
    if (!object.IsHidden())
        members.push_back({CopyIntoView(object), isCutByNear});
}

void Batch::LeaveOutHidden()
{
    if (members.size() < kCrowd)
        return;
    std::vector<GObject*> solids;
    for (const Member& member : members)
        if (!member.isCutByNear && !IsPlacedArt(*member.copy)) // which may reach beyond its rectangle
            solids.push_back(static_cast<GObject*>(member.copy.get()));
    const std::unordered_set<const Object3D*> hidden = FindHiddenObjects(solids, job.camera, job.shading);
    for (const Object3D* object : hidden)
        for (const Surface3D* surface : static_cast<const GObject*>(object)->surfaces)
            userInterface->ProgressAdd(surface->progressUnits);
    std::erase_if(members, [&hidden](const Member& member) { return hidden.contains(member.copy.get()); });
}

void Batch::AddCutters(const Member& member)
{
    if (IsPlacedArt(*member.copy))
        return AddCutter(static_cast<ArtGObject&>(*member.copy));
    auto& solid = static_cast<GObject&>(*member.copy);
    const bool showsInside = member.isCutByNear || IsSeeThrough(solid, job.shading);
    for (Surface3D* surface : solid.surfaces)
        AddCutter(*surface, showsInside);
}

void Batch::AddCutter(Surface3D& surface, bool showsInside)
{
    const Cutter cutter(surface, showsInside);
    if (cutter.bounds.ClassifyCameraDepth(job.camera) == kDepthBehindNear)
        return;
    if (surface.IsPatchMesh()) {
        cutters.patchMeshes.push_back(cutter);
        return;
    }
    const bool isPolygon = surface.GetType() == kTypePolygon3D;
    if (isPolygon && static_cast<Polygon3D&>(surface).vertexCount < 3)
        return;
    if (showsInside || !IsCulled(static_cast<FlatSurface&>(surface)))
        (isPolygon ? cutters.polygons : cutters.regions).push_back(cutter);
}

void Batch::AddCutter(const ArtGObject& copy)
{
    Rect2D rect;
    if (copy.sourceArt)
        copy.sourceArt->GetBoundsExact(rect, false, nullptr);
    if (std::unique_ptr<Polygon3D> quad = NewArtQuad(copy, rect)) {
        cutters.artQuads.emplace_back(*quad);
        artQuads.push_back(std::move(quad));
    }
}

bool Batch::IsCulled(const FlatSurface& surface) const
{
    const Vector3& point = surface.GetType() == kTypePolygon3D ? static_cast<const Polygon3D&>(surface).vertices[0]
                                                               : static_cast<const Region3D&>(surface).outline.start;
    return job.Has(kRenderCullBack) && (surface.flags & kSurfaceSingleSided) &&
           FacesAway(job.camera, OuterNormalOf(surface), point);
}

void Batch::RenderAndOrder()
{
    LeaveOutHidden();
    if (std::ranges::any_of(members, &Member::isCutByNear)) // the others may lie inside it
        job.flags &= ~kRenderCullBack;
    for (const Member& member : members)
        AddCutters(member);
    cutters.waitingRegions = cutters.regions;
    cutters.waitingPolygons = cutters.polygons;
    cutters.waitingArtQuads = cutters.artQuads;
    for (const Member& member : members)
        Render(*member.copy, job.WithFlags(member.isCutByNear ? job.flags & ~kRenderCullBack : job.flags));
    userInterface->ProgressSetMessage(kProgressMessageCutting);
    faces.ResolveHidden(job.camera, job.attributes);
}

void Batch::RenderAlone(Object3D& object)
{
    Render(*CopyIntoView(object), job);
}

void Batch::CollectArt(ArtList& output)
{
    FindLinesBeside(faces, job.attributes);
    for (RenderItem* item : faces) {
        item->BuildArt(job.attributes);
        for (Art* art : item->mappedArt)
            RemoveSlits(*art);
    }
    faces.CollectArt(output);
}

// The objects of which something lies beyond the near plane, and their boxes in view space.
struct ObjectsInView {
    ObjectsInView(const PtrList<Object3D>& candidates, const Camera& camera, const ShadeContext& shading);

    std::vector<Object3D*> objects;
    std::vector<BBox3D> boxes;
    std::vector<bool> outlined;
};

bool HasLines(const Object3D& object, const ShadeContext& shading)
{
    return !IsPlacedArt(object) &&
           std::ranges::any_of(static_cast<const GObject&>(object).surfaces,
                               [&shading](const Surface3D* surface) { return InnerHalfOfLine(*surface, shading) > 0; });
}

ObjectsInView::ObjectsInView(const PtrList<Object3D>& candidates, const Camera& camera, const ShadeContext& shading)
{
    for (Object3D* object : candidates) {
        BBox3D box;
        object->GetBounds(box, false);
        if (IsPlacedArt(*object)) // a box without depth has no sides to order it by
            box.Extend({0, 0, 1});
        box.Transform(camera.GetViewMatrix());
        if (box.ClassifyCameraDepth(camera) != kDepthBehindNear) {
            objects.push_back(object);
            boxes.push_back(box);
            outlined.push_back(HasLines(*object, shading));
        }
    }
}

// Depths on the page are floats, which run from the near plane to the far one. Through a narrow lens everything lies so
// far from both that a point of depth would get lost. While this exists, the near plane lies closer to the scene. In
// parallel projection the eye could stand anywhere, and the plane lies before all of the scene.
class SharpDepths {
public:
    SharpDepths(Camera& camera, std::span<const BBox3D> boxes) : camera(camera), near(camera.GetNearDistance())
    {
        // A point of depth is then as much on the page as through the usual lenses, which keep their near plane.
        constexpr float kDistancePerShare = 84000; // the near plane lies at such a share of the way to the scene
        constexpr float kClearance = 1;
        float nearest = HUGE_VALF;
        for (const BBox3D& box : boxes)
            nearest = std::min(nearest, box.min.z);
        if (!camera.IsPerspective())
            camera.SetNearDistance(std::min(near, nearest - kClearance));
        else if (nearest > near && nearest < camera.GetFar())
            camera.SetNearDistance(std::max(near, nearest * std::min(0.5f, nearest / kDistancePerShare)));
    }
    ~SharpDepths() { camera.SetNearDistance(near); }
    SharpDepths(const SharpDepths&) = delete;
    SharpDepths& operator=(const SharpDepths&) = delete;

private:
    Camera& camera;
    const float near;
};

void StartProgress(const PtrList<Object3D>& objects, const Camera& camera, uint32_t flags, const ShadeContext& shading)
{
    double units = 0;
    for (Object3D* object : objects)
        units += static_cast<GObjectBase*>(object)->CountMappedArt(camera, flags, shading);
    renderBudget.Start(SaturatingInt(units));
}

} // namespace

void GScnRndr(Scene3D& scene, Camera& camera, uint32_t flags, ShadeContext& shading, ArtList& output,
              PaintAttributeTable& attributes)
{
    PtrList<Object3D> objects;
    for (Object3D* child : scene.children)
        child->CollectVisible(objects, flags);
    StartProgress(objects, camera, flags, shading);

    if (flags & kRenderOutline) {
        Batch everything(camera, flags, shading, attributes);
        for (Object3D* object : objects)
            everything.RenderAlone(*object);
        everything.CollectArt(output);
        return;
    }

    const ObjectsInView inView(objects, camera, shading);
    const SharpDepths sharpDepths(camera, inView.boxes);
    for (const OverlapComponent& component : OrderObjects(inView.boxes, inView.outlined, camera.IsPerspective())) {
        PollRenderCancel();
        Batch batch(camera, flags, shading, attributes);
        for (const int32_t member : component)
            batch.Add(*inView.objects[member], inView.boxes[member].ClassifyCameraDepth(camera) == kDepthCutByNear);
        batch.RenderAndOrder();
        batch.CollectArt(output);
    }
}
