/*
 * Takes out of each path the segments that run out along a curve and back along the same one. A
 * stack of kept indexes pairs them, so a slit of several segments folds up from its tip, and a
 * second loop pairs the end of the outline with its beginning. The path is replaced only after the
 * shortened outline is built and no tip lies outside it.
 */
#include "App/Render/Slits.h"

#include "App/Art/Paths/ArtPath.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace {

bool IsSame(const Point2D& a, const Point2D& b)
{
    constexpr float kClose = 0.002f; // points
    return std::fabs(a.x - b.x) < kClose && std::fabs(a.y - b.y) < kClose;
}

// Whether the second of the two segments, which meet, is the first one run backwards.
bool GoesBack(const ArtPath& art, int32_t out, int32_t back)
{
    const Path2D& path = art.path;
    const Segment2D &there = *path.segments[out], &home = *path.segments[back];
    const Point2D &start = path.GetAnchor(out), &turn = path.GetAnchor(back);
    const bool isVisible = (art.flags & kArtStroked) && !(there.flags & home.flags & kSegNoStroke);
    // Comparing the start with the turn rules out segments that end where they begin.
    return !isVisible && IsSame(start, home.GetEndPoint()) && !IsSame(start, turn) &&
           IsSame(there.PointAt(start, 0.25f), home.PointAt(turn, 0.75f)) &&
           IsSame(there.PointAt(start, 0.75f), home.PointAt(turn, 0.25f));
}

void RemoveSlitsOf(ArtPath& art)
{
    Path2D& path = art.path;
    std::vector<int32_t> kept; // segments
    kept.reserve(path.segments.Count());
    std::vector<Point2D> tips;
    for (int32_t i = 0; i < path.segments.Count(); i++) {
        // For A, B, B back, A back, C, the third segment cancels B, which brings A to the top for
        // the fourth to cancel; only C stays.
        if (!kept.empty() && GoesBack(art, kept.back(), i)) {
            tips.push_back(path.GetAnchor(i));
            kept.pop_back();
        } else {
            kept.push_back(i);
        }
    }
    std::size_t first = 0; // the outline may begin within a slit
    // Two segments must remain, or one would be compared with itself.
    for (; kept.size() > first + 1 && path.EndsAtStart() && GoesBack(art, kept.back(), kept[first]); first++) {
        tips.push_back(path.GetAnchor(kept[first]));
        kept.pop_back();
    }
    // If everything cancelled, kept[first] would not exist, so the path stays as it was.
    if (tips.empty() || kept.size() == first)
        return;

    Path2D rest(path.GetAnchor(kept[first]));
    for (std::size_t i = first; i < kept.size(); i++)
        rest.AppendNew(path.segments[kept[i]]->Clone());
    if (std::ranges::any_of(tips, [&rest](const Point2D& tip) { return rest.Contains(tip) == kPointOutside; }))
        return; // a spike shows as a thin line
    path.start = rest.start;
    path.TakeSegments(rest);
}

} // namespace

void RemoveSlits(Art& art)
{
    const auto visit = [](Art& path) {
        RemoveSlitsOf(static_cast<ArtPath&>(path));
        return 0;
    };
    art.ForEachOfType(visit, kTypeArtPath);
}
