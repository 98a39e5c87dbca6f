/*
 * Turns a tree of art into text and compares what its containers keep about themselves with what
 * the children give when asked anew. Dump recurses through the containers, so equal texts mean
 * equal trees as far as it prints them. FindFault goes down the same way, stops at the first fault
 * and uses Dump to show where it is. Measure works on copies without kept bounds, so that a stale
 * value cannot confirm itself.
 */
#include "Tests/App/Art/ArtCheck.h"

#include "App/Art/Artwork.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/Text/ArtText.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <algorithm>
#include <cmath>
#include <iomanip>
#include <sstream>

std::string Dump(const Art& art)
{
    std::ostringstream text;
    text << art.GetType() << ' ' << std::hex << art.flags << std::dec << " a" << art.GetAttrIndex();
    if (art.GetName())
        text << " '" << art.GetName() << "'";
    text << (!art.IsSelected() ? "" : art.IsFullySelected() ? "*" : "+");
    if (art.GetType() == kTypeArtPath || art.GetType() == kTypeRasterArt) {
        const Path2D& contour = static_cast<const ArtPath&>(art).path;
        // The bits that tell which bounds are valid are left out, so two trees that differ only in
        // what they have measured give the same text.
        text << std::hex << ' ' << (contour.flags & ~kPathAnyBoundsValid) << ' ' << GetSelected(contour) << ' '
             << ToText(contour);
    } else {
        text << " (\n";
        for (const Art* child : static_cast<const ArtComplex&>(art).children)
            text << Dump(*child);
        text << ")";
    }
    text << '\n';
    return text.str();
}

namespace {

bool HasLines(const Art& art)
{
    if (art.flags & kArtHidden)
        return false;
    if (art.GetType() == kTypeArtPath) // a copy has only the segments that are more than a point
        return !Path2D(static_cast<const ArtPath&>(art).path).segments.IsEmpty();
    // What is neither a path nor an inner container counts as having lines; an empty container
    // does not.
    const ArtComplex* const container = AsInnerContainer(&art);
    return !container || std::any_of(container->children.begin(), container->children.end(),
                                     [](const Art* child) { return HasLines(*child); });
}

// Measures without anything that was kept. Exact bounds are those of the lines, if there are any.
bool Measure(const Art& art, bool exact, Rect2D& bounds)
{
    if (art.GetType() == kTypeArtPath || art.GetType() == kTypeRasterArt) {
        Path2D copy(static_cast<const ArtPath&>(art).path);
        copy.flags &= ~kPathAnyBoundsValid;
        bounds = exact ? copy.GetExactBounds() : copy.GetBounds();
        return true;
    }
    const ArtList& children = static_cast<const ArtComplex&>(art).children;
    // For exact bounds, a child without lines is passed over only if a sibling has some. A square
    // beside a single point gives the square alone, but the point alone still gives its own place.
    const bool hasLines =
        std::any_of(children.begin(), children.end(), [](const Art* child) { return HasLines(*child); });
    bool hasAny = false;
    for (const Art* child : children) {
        Rect2D place;
        if ((exact && ((child->flags & kArtHidden) || (hasLines && !HasLines(*child)))) ||
            !Measure(*child, exact, place))
            continue;
        // The first child replaces the rectangle instead of joining it, or the initial value would
        // become part of the union.
        if (hasAny)
            bounds.Union(place);
        else
            bounds = place;
        hasAny = true;
    }
    return hasAny;
}

// Far out, numbers lie farther apart.
bool IsSamePlace(const Rect2D& a, const Rect2D& b)
{
    // At a farthest coordinate of 1000 the four differences together may reach 0.002: 0.001 plus a
    // millionth of 1000.
    const float farthest = std::max({std::fabs(a.x0), std::fabs(a.y0), std::fabs(a.x1), std::fabs(a.y1)});
    return std::fabs(a.x0 - b.x0) + std::fabs(a.y0 - b.y0) + std::fabs(a.x1 - b.x1) + std::fabs(a.y1 - b.y1) <
           0.001f + 1e-6f * farthest;
}

std::string ToText(const Rect2D& place)
{
    std::ostringstream text;
    text << std::setprecision(9) << place.x0 << ' ' << place.y0 << ' ' << place.x1 << ' ' << place.y1;
    return text.str();
}

bool AllHave(const ArtList& list, uint32_t bit)
{
    // An empty list passes, so the caller has to rule it out first.
    for (const Art* art : list)
        if (!(art->flags & bit))
            return false;
    return true;
}

} // namespace

std::string FindFault(const ArtComplex& root)
{
    int32_t selected = 0;
    int32_t fullySelected = 0;
    for (const Art* child : root.children) {
        if (child->parent != &root)
            return "the parent of " + Dump(*child);
        // A child that Dump marks with "+" adds to the first count only, one with "*" to both.
        // Only direct children count.
        selected += child->IsSelected();
        fullySelected += child->IsFullySelected();
        if (child->IsLocked() != ((child->flags & kArtLocked) != 0) ||
            child->IsHidden() != ((child->flags & kArtHidden) != 0))
            return "what a contour knows of " + Dump(*child);
        // Inner containers come before the sums of this one, so a fault below is reported there
        // and not as its effect up here.
        if (const ArtComplex* const inner = AsInnerContainer(child))
            if (const std::string fault = FindFault(*inner); !fault.empty())
                return fault;
    }
    if (selected != root.children.SelectedCount() || fullySelected != root.children.FullySelectedCount())
        return "the counts of the selection, " + std::to_string(root.children.SelectedCount()) + " and " +
               std::to_string(root.children.FullySelectedCount()) + ", in " + Dump(root);
    // Only groups and the artwork must bear a bit exactly when all their children do.
    const bool isGroup = root.GetType() == kTypeArtGroup || root.GetType() == kTypeArtwork;
    if (!root.children.IsEmpty() && isGroup)
        for (const uint32_t bit : {kArtLocked, kArtHidden})
            if (AllHave(root.children, bit) != ((root.flags & bit) != 0))
                return "the locked or hidden bit of " + Dump(root);
    for (const bool exact : {false, true}) {
        Rect2D measured;
        const Rect2D kept = exact ? root.ExactBounds() : root.Bounds();
        // Where nothing could be measured, as in an empty container, the kept bounds are not
        // judged.
        if (Measure(root, exact, measured) && !IsSamePlace(measured, kept))
            return (exact ? "the exact bounds, " : "the bounds, ") + ToText(kept) + " and not " + ToText(measured) +
                   ", of " + Dump(root);
    }
    return "";
}
