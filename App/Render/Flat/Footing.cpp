/*
 * Finds where a face reaches only slightly through another, its ground, and cuts its item there.
 * FindFooting measures the meeting against the inner half of the face's line and picks a cut that
 * shows the line or one that hides it; no footing leaves the pair to the ordinary cutting.
 * StandingParts applies this for one ground after another, while AreStanding asks the same test
 * both ways round, so that callers can leave such pairs out.
 */
#include "App/Render/Flat/Footing.h"

#include "App/Render/Flat/FlatCuts.h"
#include "App/Render/Flat/Meeting.h"
#include "App/Render/RenderJob.h"
#include "App/Render/Shading/ShadeContext.h"
#include "App/Scene/Surfaces/Surface3D.h"

#include <algorithm>
#include <optional>

namespace {

struct Footing {
    Meeting meeting;
    Cuts cuts;
};

std::optional<Footing> FindFooting(const Cutter& face, const Cutter& ground, const RenderJob& job)
{
    constexpr double kPeeksOut = 2.5;  // by so much does a line of one pixel, in a view at 25 %
    constexpr double kUnnoticed = 0.6; // so little may a face be shorter than the one around the corner
    const double line = InnerHalfOfLine(*face.surface, job.shading);
    if (!(line > 0) || HidesNothing(*ground.surface, job.shading) ||
        face.bounds.ClassifyCameraDepth(job.camera) != kDepthVisible)
        return std::nullopt;
    const std::optional<Meeting> meeting = FindMeeting(*face.shape, *ground.shape, job.camera);
    if (!meeting || meeting->below >= meeting->above)
        return std::nullopt;
    // Where the ground has ended, all of the face shows, with its line.
    const bool isAllOnGround = meeting->beyond < line;
    if (meeting->below < kStandingDepth * line && meeting->belowOnPage < 2 * line &&
        (isAllOnGround || meeting->below < kUnnoticed))
        return Footing{*meeting, Cuts::kShown};
    // A little deeper than the line: with a half of 2, a part less than 4.5 wide on the page is
    // cut off with its line hidden. Anything wider is no footing.
    return isAllOnGround && meeting->belowOnPage < line + kPeeksOut ? std::optional(Footing{*meeting, Cuts::kHidden})
                                                                    : std::nullopt;
}

std::vector<PlanarItem> PartsOf(const PlanarRenderItem& item, const Footing& footing)
{
    if (footing.cuts == Cuts::kShown)
        return PartsInFrontOf(item, footing.meeting.ground);
    FlatCuts cuts(item);
    cuts.AddLine(footing.meeting.line.from, footing.meeting.line.to);
    return cuts.Pieces(kPlanarFaces, Cuts::kHidden);
}

} // namespace

bool AreStanding(const Cutter& a, const Cutter& b, const RenderJob& job)
{
    return FindFooting(a, b, job) || FindFooting(b, a, job);
}

std::vector<PlanarItem> StandingParts(const PlanarRenderItem& item, const Cutter& face, const RenderJob& job)
{
    std::vector<PlanarItem> parts;
    if (!(InnerHalfOfLine(*face.surface, job.shading) > 0))
        return parts;
    for (const CutterList* list : {&job.cutters.polygons, &job.cutters.regions, &job.cutters.artQuads})
        for (const Cutter& cutter : *list) {
            if (!cutter.bounds.Overlaps(item.bounds) || cutter.surface->owner == face.surface->owner)
                continue;
            const auto footing = FindFooting(face, cutter, job);
            if (!footing)
                continue;
            // Cloned at the first footing, so an empty result still means that the face stands on
            // nothing.
            if (parts.empty())
                parts.emplace_back(item.Clone());
            // Later grounds cut the parts that earlier ones left; a part for which a ground gives
            // no pieces goes on whole.
            parts = SplitEach(std::move(parts),
                              [&footing](const PlanarRenderItem& part) { return PartsOf(part, *footing); });
        }
    return parts;
}
