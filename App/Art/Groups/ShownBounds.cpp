/*
 * Works out where art lies for the eye, as bounds and as centres. AddShown walks a list and its
 * groups, narrows a clip rectangle at masks and unites what is left of the leaves for which its
 * Measure answers bounds. ShownBoundsOf brings a measure that counts strokes, ShapeOf one that
 * does not. PlaceOfMovable goes down to the selected parts and unites whole shapes with single
 * points. An empty optional means that nothing counts, and the public functions then fall back on
 * another rectangle.
 */
#include "App/Art/Groups/ShownBounds.h"

#include "App/Art/FreeObjects.h"
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paths/ArtPath.h"

#include <algorithm>
#include <cfloat>
#include <functional>
#include <optional>

bool IsLoneAnchor(const Art& art)
{
    if (art.GetType() != kTypeArtPath)
        return false;
    const Path2D& path = static_cast<const ArtPath&>(art).path;
    // Also true of a path without segments, since all_of holds for an empty list.
    return std::ranges::all_of(path.segments, [&path](const Segment2D* segment) {
        return segment->GetPoint(0) == path.start && segment->GetPoint(1) == path.start &&
               segment->GetPoint(2) == path.start;
    });
}

// --- The bounds

Rect2D Clipped(const Rect2D& rect, const Rect2D& clip)
{
    // 0 to 10 clipped to 20 to 30 gives x0 = 20 and x1 = 10. Clipping that again can't turn it
    // back, as x0 only grows and x1 only shrinks.
    return {std::max(rect.x0, clip.x0), std::max(rect.y0, clip.y0), std::min(rect.x1, clip.x1),
            std::min(rect.y1, clip.y1)};
}

static void Unite(std::optional<Rect2D>& place, const std::optional<Rect2D>& part)
{
    // The first part is taken as it is, so that no default rectangle gets into the union.
    if (place && part)
        place->Union(*part);
    else if (part)
        place = part;
}

// The bounds of a leaf that counts.
using Measure = std::function<std::optional<Rect2D>(const Art& art, bool isMask)>;

static void AddShown(const ArtList& list, bool hasMasks, Rect2D clip, const Measure& measure,
                     std::optional<Rect2D>& shown)
{
    for (const Art* art : list) {
        if ((art->flags & kArtHidden) || !art->HasLeaves() || IsLoneAnchor(*art))
            continue;
        if (art->GetType() == kTypeArtGroup) {
            // The clip goes in by value: masks in the group narrow it for what follows there, but
            // not for what follows the group.
            AddShown(AsInnerContainer(art)->children, art->flags & kArtMask, clip, measure, shown);
            continue;
        }
        const bool isMask = hasMasks && IsMaskOutline(*art);
        const std::optional<Rect2D> whole = measure(*art, isMask);
        if (!whole)
            continue;
        const Rect2D bounds = Clipped(*whole, clip);
        // Already cut to the clip before, so masks add up: 0 to 10, then a mask from 5 to 20,
        // leaves 5 to 10. Only the mask's rectangle counts, not its outline.
        if (isMask)
            clip = bounds;
        const bool isSeen = !isMask || (art->GetFlagsDeep() & (kArtFilled | kArtStroked)); // most masks only clip
        // Equal edges pass, because a level line has bounds without height and still shows.
        if (!isSeen || bounds.x0 > bounds.x1 || bounds.y0 > bounds.y1)
            continue;
        Unite(shown, bounds);
    }
}

static std::optional<Rect2D> ShownOf(const ArtList& list, bool hasMasks, const Measure& measure)
{
    std::optional<Rect2D> shown;
    AddShown(list, hasMasks, {-FLT_MAX, -FLT_MAX, FLT_MAX, FLT_MAX}, measure, shown);
    return shown;
}

Rect2D ShownBoundsOf(const ArtList& list, const PaintAttributeTable& attributes)
{
    const auto measure = [&](const Art& art, bool isMask) -> std::optional<Rect2D> {
        // A guide does not show, but one that is a mask must still be measured to narrow the clip.
        if ((art.flags & kArtGuide) && !isMask)
            return {};
        Rect2D bounds;
        art.GetBoundsExact(bounds, false, &attributes);
        return bounds;
    };
    return ShownOf(list, false, measure).value_or(Rect2D());
}

// --- The middle of a shape

// None when nothing shows, or only parts with one of these flags.
static std::optional<Rect2D> ShapeOf(const Art& art, uint32_t leftOut)
{
    const auto measure = [leftOut](const Art& part, bool) -> std::optional<Rect2D> {
        if (part.flags & leftOut)
            return {};
        return part.ExactBounds();
    };
    // Art that is no group is measured even when it is hidden or a lone anchor; AddShown skips
    // those only inside a group.
    if (art.GetType() != kTypeArtGroup)
        return measure(art, false);
    return ShownOf(AsInnerContainer(&art)->children, art.flags & kArtMask, measure);
}

// Of the points that move, which includes the ends of a segment that was picked alone.
static std::optional<Rect2D> PlaceOfSelectedPoints(const Path2D& contour)
{
    const int32_t last = contour.segments.Count();
    const auto isPicked = [&](int32_t segment) {
        // The range check lets the loop below ask for segments -1 and `last`. With segment 1 of
        // three picked alone, anchors 1 and 2 count.
        return segment >= 0 && segment < last && contour.segments[segment]->IsSelected() &&
               !contour.IsAnchorSelected(segment) && !contour.IsAnchorSelected(segment + 1);
    };
    std::optional<Rect2D> place;
    for (int32_t i = 0; i <= last; i++)
        if (contour.IsAnchorSelected(i) || isPicked(i - 1) || isPicked(i))
            Unite(place, Rect2D(contour.GetAnchor(i)));
    return place;
}

static std::optional<Rect2D> PlaceOfMovable(const ArtComplex& container)
{
    std::optional<Rect2D> place;
    for (const Art* art : container.children) {
        if (!IsTaken(*art) || (art->flags & kArtGuide) || IsLoneAnchor(*art))
            continue;
        // Whole objects count by their shape, without locked parts. What is left after containers
        // has to be a path, or the cast below is wrong.
        if (art->IsFullySelected())
            Unite(place, ShapeOf(*art, kArtLocked));
        else if (const ArtComplex* const inner = AsInnerContainer(art))
            Unite(place, PlaceOfMovable(*inner));
        else
            Unite(place, PlaceOfSelectedPoints(static_cast<const ArtPath*>(art)->path));
    }
    return place;
}

Point2D CentreOfShape(const Art& art)
{
    // The plain bounds serve when nothing shows, as in a group whose children are all hidden.
    return ShapeOf(art, 0).value_or(art.Bounds()).GetCenter();
}

Point2D CentreOfMovable(const ArtComplex& container)
{
    Rect2D all;
    container.GetBounds(all, true, nullptr);
    return PlaceOfMovable(container).value_or(all).GetCenter();
}
