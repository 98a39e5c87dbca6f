/*
 * Renders a region, an outline with holes, in much the same steps as a polygon but with other
 * cutting. Regions that cross it add straight lines over the face, and all of these cut it at once
 * in its plane, instead of one cutter splitting piece after piece. The near plane, too, cuts the
 * finished item rather than the outline, so a region that reaches this plane takes a path of its
 * own.
 */
#include "App/Art/Groups/ArtGroup.h"
#include "App/Geometry/View/Camera.h"
#include "App/Render/Flat/FlatCuts.h"
#include "App/Render/Flat/FlatFace.h"
#include "App/Render/Flat/Footing.h"
#include "App/Render/Objects/TwistedCaps.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <algorithm>

namespace {

// The pieces into which the regions cut the item; none when it stays whole.
std::vector<PlanarItem> PiecesOf(const PlanarRenderItem& item, const Cutter& own, const RenderJob& job)
{
    FlatCuts cuts(item);
    for (const Cutter& cutter : job.cutters.waitingRegions) {
        const auto& region = static_cast<const Region3D&>(*cutter.surface);
        if (!cutter.bounds.Overlaps(item.bounds) || !cuts.Reaches(region.outline) ||
            !MustBeCut(*own.surface, region, job.shading) || AreStanding(own, cutter, job))
            continue;
        if (const std::optional<LineSegment3D> crossing = item.RegionIntersectionSegment(region))
            cuts.AddLine(crossing->from, crossing->to);
    }
    std::vector<PlanarItem> pieces;
    if (cuts.HasLines())
        pieces = cuts.Pieces(kPlanarFaces, Cuts::kHidden);
    // A twisted cap goes through the odd union even when no line cuts it; pieces that the lines
    // have made take precedence.
    return pieces.empty() && IsTwistedCap(*own.surface) ? FlatCuts(item).Pieces(kPlanarOddUnion, Cuts::kHidden)
                                                        : std::move(pieces);
}

} // namespace

void Region3D::RenderToFaces(const RenderJob& job, int32_t index)
{
    if (outline.knots.IsEmpty())
        return;
    const bool isCutByNear = GetBounds().ClassifyCameraDepth(job.camera) != kDepthVisible;
    // Of a region that the near plane cuts, the deepest point is taken, as FlatFace needs one
    // beyond that plane. If even this one is not, nothing shows.
    const Vector3 point = isCutByNear ? std::ranges::max(PointsAround(outline), {}, &Vector3::z) : outline.start;
    if (isCutByNear && !(point.z > job.camera.GetNear()))
        return;
    const FlatFace face(*this, job, point);
    if (face.IsPassedOver())
        return;

    viewNormal = face.LitNormal();
    PlanarItem item = face.NewItem(std::unique_ptr<Path3D>(outline.Clone()), SourceOf(*this, index));
    for (const Path3D* hole : holes)
        item->AddHole(hole->Clone());
    if (std::unique_ptr<ArtGroup> art = face.WarpMappedArt(*item)) {
        if (GetArtB(0)->TestFlagsAll(kArtHasWidth) == kFlagsEverywhere)
            item->flags |= kItemKeepsMask;
        item->AddMappedArt(art.release());
    }

    std::vector<PlanarItem> pieces;
    if (!item->IsUnpainted(job.attributes)) {
        StopWaiting(job.cutters.waitingRegions, owner);
        const Cutter own(*this);
        const auto split = [&](const PlanarRenderItem& part) { return PiecesOf(part, own, job); };
        // No footing is sought for a region that the near plane cuts, as FindFooting turns such
        // faces down.
        std::vector<PlanarItem> parts = isCutByNear
                                            ? PartsInFrontOf(*item, Plane({0, 0, 1}, {0, 0, job.camera.GetNear()}))
                                            : StandingParts(*item, own, job);
        pieces = parts.empty() && !isCutByNear ? split(*item) : SplitEach(std::move(parts), split);
        // The whole item still reaches behind the near plane, so it must not be handed over in
        // place of missing pieces.
        if (isCutByNear && pieces.empty())
            return;
    }
    face.HandOver(std::move(item), std::move(pieces));
}

int Region3D::ShadeMappedArt(Art& art, ShadeContext& shading, PaintAttributeTable* attributes)
{
    ShadeArtOnFlatFace(art, attrIndex, viewNormal, shading, *attributes);
    return 0;
}
