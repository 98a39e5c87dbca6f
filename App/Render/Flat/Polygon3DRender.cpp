/*
 * Renders a polygon: its outline is clipped at the near plane and becomes an item with paint and
 * mapped art, which surfaces of other objects may split into pieces before it is handed over.
 * Shallow footings are cut first, by StandingParts; CuttersOf leaves those pairs out and collects
 * the rest, and SplitAgainstSurfaces works through them with a stack. Throughout the cutting, an
 * empty list of pieces means that the item stayed whole.
 */
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/View/Camera.h"
#include "App/Geometry/View/NearClip.h"
#include "App/Render/Flat/FlatCuts.h"
#include "App/Render/Flat/FlatFace.h"
#include "App/Render/Flat/Footing.h"
#include "App/Render/RenderProgress.h"
#include "App/Scene/Objects/Object3D.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <algorithm>

namespace {

constexpr int32_t kMarkedEdges = 4; // a surface has flags for so many

// The surfaces of other objects that may pass through the item, in the order in which they are to cut it.
std::vector<const Cutter*> CuttersOf(const RenderItem& item, const Cutter& own, const RenderJob& job)
{
    const Object3D* const owner = own.surface->owner;
    std::vector<const Cutter*> found;
    const auto search = [&](const CutterList& list) {
        for (const Cutter& cutter : list)
            if (cutter.bounds.Overlaps(item.bounds) && cutter.surface->owner != owner &&
                MustBeCut(*own.surface, *cutter.surface, job.shading) && !AreStanding(own, cutter, job))
                found.push_back(&cutter);
    };
    Cutters& cutters = job.cutters;
    // Regions come first, and from their full list. A plain polygon then looks among the waiting
    // polygons alone and not among art quads, while placed art looks among all the polygons and
    // the waiting quads.
    search(cutters.regions);
    if (job.Has(kRenderPlacedArt)) {
        StopWaiting(cutters.waitingArtQuads, owner);
        search(cutters.polygons);
        search(cutters.waitingArtQuads);
    } else {
        StopWaiting(cutters.waitingPolygons, owner);
        search(cutters.waitingPolygons);
    }
    return found;
}

std::optional<ItemHalves> SplitBy(const PlanarRenderItem& item, const Cutter& cutter, const Camera& camera)
{
    if (!cutter.bounds.Overlaps(item.bounds))
        return std::nullopt;
    if (cutter.surface->GetType() == kTypeRegion3D)
        return item.SplitByRegion(camera, static_cast<const Region3D&>(*cutter.surface));
    return item.SplitByPolygon(camera, static_cast<const Polygon3D&>(*cutter.surface));
}

// Pieces that none of the cutters passes through; none when the item is such a piece itself.
std::vector<PlanarItem> SplitAgainstSurfaces(const Camera& camera, const PlanarRenderItem& item,
                                             const std::vector<const Cutter*>& cutters)
{
    struct Unfinished {
        PlanarItem piece;
        std::size_t nextCutter;
    };
    std::vector<Unfinished> unfinished;
    const auto split = [&](const PlanarRenderItem& piece, std::size_t next) {
        while (next < cutters.size()) {
            // The index moves past the cutter before the halves are stored, so neither half meets
            // it again: if the cutter at index 1 splits a piece, both halves go on at index 2.
            if (std::optional<ItemHalves> halves = SplitBy(piece, *cutters[next++], camera)) {
                unfinished.push_back({std::move(halves->second), next});
                // Pushed second, the first half is taken up first.
                unfinished.push_back({std::move(halves->first), next});
                return true;
            }
        }
        return false;
    };

    std::vector<PlanarItem> pieces;
    split(item, 0);
    while (!unfinished.empty()) {
        PollRenderCancel();
        // Taken off before it is split, as splitting pushes the halves onto the same stack.
        Unfinished last = std::move(unfinished.back());
        unfinished.pop_back();
        if (!split(*last.piece, last.nextCutter))
            pieces.push_back(std::move(last.piece));
    }
    return pieces;
}

void AddMappedArt(const FlatFace& face, const Polygon3D& polygon, RenderItem& item)
{
    std::unique_ptr<ArtGroup> art = face.WarpMappedArt(item);
    if (!art)
        return;
    // Some art with width is enough here, while a region asks for it everywhere.
    if ((item.flags & kItemClipsArt) && polygon.GetArtB(0)->TestFlagsAll(kArtHasWidth) != kFlagsNowhere)
        item.flags |= kItemKeepsMask;
    for (const Art* child : art->children)
        art->flags |= child->flags & kArtMask;
    item.AddMappedArt(art.release());
}

} // namespace

std::unique_ptr<Path3D> VisibleOutline(const Polygon3D& polygon, float near, bool marksSmoothEdges)
{
    const std::span<const Vector3> vertices = polygon.Vertices();
    const auto first = std::ranges::find_if(vertices, [near](const Vector3& vertex) { return vertex.z >= near; });
    if (first == vertices.end())
        return nullptr;

    std::unique_ptr<Path3D> outline(new Path3D(*first));
    for (int32_t step = 0; step < polygon.vertexCount; step++) {
        const int32_t edge = (static_cast<int32_t>(first - vertices.begin()) + step) % polygon.vertexCount;
        Vector3 from = vertices[edge];
        Vector3 to = vertices[(edge + 1) % polygon.vertexCount];
        // Has to be asked before the call below, which moves the ends to the near plane. With
        // depths of 1, 5, 5, 1 and the plane at 2, the path starts at the second vertex, ends its
        // way to the fourth at the plane, skips the edge behind it, and runs along the plane to
        // where the last edge comes in.
        const bool enters = from.z < near;
        if (!ClipLineAtNear(from, to, near))
            continue;
        if (enters)
            outline->AppendLine(from);
        // Counted by the polygon's own vertices, not by the steps from the first visible one, so
        // the flags fit wherever the path starts.
        const bool isSmooth = marksSmoothEdges && edge < kMarkedEdges && (polygon.flags & kSurfaceSmoothEdge0 << edge);
        outline->AppendLine(to, isSmooth ? kSegNoStroke : 0u);
    }
    return outline->knots.Count() < 2 ? nullptr : std::move(outline);
}

void Polygon3D::RenderToFaces(const RenderJob& job, int32_t index)
{
    userInterface->SpinBusyCursor();
    if (vertexCount < 3)
        return;
    const bool isPlacedArt = job.Has(kRenderPlacedArt);
    std::unique_ptr<Path3D> outline =
        VisibleOutline(*this, job.camera.GetNear(), !isPlacedArt && job.Has(kRenderShade | kRenderFlat));
    if (!outline)
        return;
    const FlatFace face(*this, job, outline->start);
    if (face.IsPassedOver())
        return;

    // Overwritten after the face has taken its own copy of the normal, and before the art is
    // warped, since ShadeMappedArt lights the art by it.
    normal = face.LitNormal();
    PlanarItem item = face.NewItem(std::move(outline), isPlacedArt ? owner : SourceOf(*this, index));
    AddMappedArt(face, *this, *item);
    std::vector<PlanarItem> pieces;
    if (!item->IsUnpainted(job.attributes)) {
        const Cutter own(*this);
        const auto split = [&](const PlanarRenderItem& part) {
            return SplitAgainstSurfaces(job.camera, part, CuttersOf(part, own, job));
        };
        std::vector<PlanarItem> parts = StandingParts(*item, own, job);
        pieces = parts.empty() ? split(*item) : SplitEach(std::move(parts), split);
    }
    face.HandOver(std::move(item), std::move(pieces));
}

int Polygon3D::ShadeMappedArt(Art& art, ShadeContext& shading, PaintAttributeTable* attributes)
{
    ShadeArtOnFlatFace(art, attrIndex, normal, shading, *attributes);
    return 0;
}
