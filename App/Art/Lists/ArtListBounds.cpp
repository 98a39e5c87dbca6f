/*
 * Computes the rectangle around a list's objects, either all of them or the selected ones.
 * GetBounds and GetBoundsExact each keep a result under a flag of their own in `cacheFlags`, and
 * use it only for requests that cover the whole list without attributes. Other requests go through
 * UniteBounds, which measures the objects one by one.
 */
#include "App/Art/Groups/ArtComplex.h"

#include "App/Art/Groups/ShownBounds.h"
#include "App/Geometry/View/ViewMapping.h"

static bool HasVisibleLeaves(const Art& art)
{
    if (art.flags & kArtHidden)
        return false;
    const ArtComplex* const container = AsInnerContainer(&art);
    // A container counts through its children, so one that is empty or holds only hidden objects
    // has no visible leaves, while any other visible object is a leaf itself.
    return !container || container->children.FirstAnswer(HasVisibleLeaves);
}

static bool HasVisibleLines(const Art& art)
{
    if (art.flags & kArtHidden)
        return false;
    const ArtComplex* const container = AsInnerContainer(&art);
    return container ? container->children.FirstAnswer(HasVisibleLines) : !IsLoneAnchor(art);
}

// Unites the bounds of the objects that count. Without one, `out` stays and the answer is false.
template<class Filter, class Measure>
static bool UniteBounds(const ArtList& list, Rect2D& out, Filter counts, Measure measure)
{
    bool isFirst = true;
    for (const Art* art : list) {
        if (!counts(*art))
            continue;
        if (isFirst) {
            // The first object is measured straight into `out`; a union with what the caller had
            // there would let that old rectangle count too.
            measure(*art, out);
            isFirst = false;
        } else {
            Rect2D bounds;
            measure(*art, bounds);
            out.Union(bounds);
        }
    }
    return !isFirst;
}

void ArtList::InvalidateOnChange(int code)
{
    if (code == kBoundsChanged || code == kBoundsChangedBack)
        DropBounds();
}

// What strokes add depends on the attributes, so only bounds without them are kept.

void ArtList::GetBounds(Rect2D& out, bool selectedOnly, const PaintAttributeTable* attributes) const
{
    if (IsEmpty())
        return;
    // When all objects are selected, the bounds of the selection are those of the whole list, so
    // both requests can share one kept rectangle.
    const bool isKept = !attributes && (!selectedOnly || AllSelected());
    if (isKept && (cacheFlags & kBoundsValid)) {
        out = bounds;
        return;
    }
    const bool isKnown = UniteBounds(
        *this, out, [&](const Art& art) { return (!selectedOnly || art.IsSelected()) && art.HasLeaves(); },
        [&](const Art& art, Rect2D& measured) { art.GetBounds(measured, selectedOnly, attributes); });
    if (isKept && isKnown) {
        bounds = out;
        cacheFlags |= kBoundsValid;
    }
}

void ArtList::GetBoundsExact(Rect2D& out, bool selectedOnly, const PaintAttributeTable* attributes) const
{
    const bool isKept = !attributes && (!selectedOnly || AllSelected());
    if (isKept && (cacheFlags & kExactBoundsValid)) {
        out = exactBounds;
        return;
    }
    // Unlike GetBounds, this passes false on to the objects, so one that is selected in part is
    // measured as a whole.
    const auto uniteThose = [&](bool (*count)(const Art&)) {
        return UniteBounds(
            *this, out, [&](const Art& art) { return (!selectedOnly || art.IsSelected()) && count(art); },
            [&](const Art& art, Rect2D& measured) { art.GetBoundsExact(measured, false, attributes); });
    };
    // Lone anchors count only if nothing else is visible. With a line from 0 to 10 and a lone
    // anchor at 50 the result ends at 10; with the anchor alone it lies at 50.
    const bool isKnown = uniteThose(HasVisibleLines) || uniteThose(HasVisibleLeaves);
    if (isKept && isKnown) {
        exactBounds = out;
        cacheFlags |= kExactBoundsValid;
    }
}

IntRect ArtList::GetBoundsInView(const ViewMapping& mapping, bool selectedOnly,
                                 const PaintAttributeTable* attributes) const
{
    Rect2D page;
    GetBounds(page, selectedOnly, attributes);
    return mapping.PageRectToDevice(page);
}
