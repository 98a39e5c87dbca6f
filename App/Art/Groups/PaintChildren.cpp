#include "App/Art/Groups/PaintChildren.h"

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/Paths/HitPort.h"
#include "App/Art/SavedGState.h"
#include "App/Geometry/Contour/AreaWithinCurves.h"
#include "Graphics/PVX.h"

#include <algorithm>
#include <cmath>

namespace {

// While this exists, fills and clips to the shape are nowhere thinner than a pixel, in pictures to be looked at. Shapes
// that the renderer cuts stay exact: their slivers would show as specks.
class UnbrokenShape {
public:
    UnbrokenShape(const Art& shape, const GfxPort& port)
        : port(port.pixelSize > 0 && !(shape.flags & (kArtShading | kArtUnclipped)) ? port.port : nullptr)
    {
        if (this->port)
            PVXKeepThinParts(this->port, true);
    }
    ~UnbrokenShape()
    {
        if (port)
            PVXKeepThinParts(port, false);
    }
    UnbrokenShape(const UnbrokenShape&) = delete;
    UnbrokenShape& operator=(const UnbrokenShape&) = delete;

private:
    PVXPort* const port;
};

int StartMask(Art& mask, GfxPort& port, PaintAttributeTable& attributes, ViewMapping* guides)
{
    DrawMode mode = kDrawClip;
    PVXNewPath(port.port);
    return mask.DrawToPort(port, attributes, mode, guides);
}

// Whether the place that the port tests lies outside the mask.
bool Hides(Art& mask, HitPort& port)
{
    StartMask(mask, port, port.attributes, nullptr);
    return !port.FillPath();
}

int ClipTo(Art& mask, GfxPort& port, PaintAttributeTable& attributes, ViewMapping* guides)
{
    const int answer = StartMask(mask, port, attributes, guides);
    const UnbrokenShape unbroken(mask, port);
    PVXClip(port.port);
    return answer;
}

// Whether what a mask shows of such a stroke is thinner than a pixel.
bool IsThin(const Art& stroke, const GfxPort& port, const PaintAttributeTable& attributes)
{
    return attributes[stroke.GetAttrIndex()].lineWidth < 2 * port.pixelSize;
}

// What closed contours enclose, each by itself.
double AreaWithin(const Art& art)
{
    const ArtComplex* const container = AsInnerContainer(&art);
    if (!container) {
        const Path2D& contour = static_cast<const ArtPath&>(art).path;
        return contour.EndsAtStart() ? std::fabs(SignedAreaWithinCurves(contour)) : 0;
    }
    double area = 0;
    for (const Art* child : container->children)
        area += AreaWithin(*child);
    return area;
}

// Finds the thin outlines of what a mask shows: areas that strokes have become, as all do in scenes, and strokes whose
// lines don't leave the mask, and lie in front of all that is filled and of wider lines all along the mask. Those
// behind other masks don't count.
class ThinOutlines {
public:
    ThinOutlines(const Art& mask, const GfxPort& port, const PaintAttributeTable& attributes)
        : outline(mask),
          mask(mask.ExactBounds()),
          port(port),
          attributes(attributes)
    {
    }

    void Find(const ArtList& art) // from front to back
    {
        for (int32_t i = art.Count() - 1; i >= 0; i--) {
            Art& item = *art[i];
            if (item.GetType() == kTypeArtGroup && !(item.flags & kArtMask)) {
                Find(AsInnerContainer(&item)->children);
                continue;
            }
            const Rect2D bounds = item.ExactBounds();
            const bool isStroke = (item.flags & kArtStroked) && IsWithin(mask, kRounding, bounds);
            const bool isThin = isStroke && IsThin(item, port, attributes);
            if ((item.flags & kArtStrokeOutline) ? IsWithin(mask, port.pixelSize, bounds) : isThin && !isCovered)
                found.Append(&item);
            isCovered |= (item.GetFlagsDeep() & (kArtFilled | kArtRaster)) ||
                         (isStroke && !isThin && IsWithin(bounds, kRounding, mask) && CoversEdge(item));
        }
    }

    PtrList<Art> found;

private:
    static constexpr float kRounding = 0.01f; // points, of a file

    static bool IsWithin(Rect2D around, float reach, const Rect2D& bounds)
    {
        around.Inset(-reach, -reach);
        return around.Contains(bounds.MinCorner()) && around.Contains(bounds.MaxCorner());
    }

    // Of wide strokes as large as the mask: some only cross it, or follow a part of its edge.
    bool CoversEdge(const Art& stroke) const
    {
        constexpr double kSameArea = 0.01; // the share that rounding may change
        const double area = AreaWithin(outline);
        return !(stroke.flags & (kArtHidden | kArtGuide)) && attributes[stroke.GetAttrIndex()].DashCount() == 0 &&
               std::fabs(AreaWithin(stroke) - area) < kSameArea * area;
    }

    const Art& outline;
    const Rect2D mask;
    const GfxPort& port;
    const PaintAttributeTable& attributes;
    bool isCovered = false; // by what has been passed
};

// Drawn masks would cut gaps into a thin outline of what they show, which reaches less than a pixel beyond. So that is
// also painted in all pixels along the mask's edge, before the rest covers what of it lies inside. The renderer's own
// masks end where a neighbour begins.
int PaintEdge(const ArtComplex& container, GfxPort& port, PaintAttributeTable& attributes)
{
    if (port.pixelSize == 0 || (container.flags & (kArtClippingGroup | kArtKeepMask)))
        return 0;
    Art& mask = *container.children[0];
    ThinOutlines outlines(mask, port, attributes);
    outlines.Find(container.children);
    if (outlines.found.IsEmpty())
        return 0;
    std::ranges::reverse(outlines.found);

    const SavedGState alongEdge(port);
    StartMask(mask, port, attributes, nullptr);
    PVXSetLineWidth(port.port, 0);
    PVXSetLineDash(port.port, 0, 0, nullptr);
    PVXStrokePathClip(port.port);
    return FirstAnswer<Art>(outlines.found, [&](Art& outline) {
        DrawMode mode = kDrawPaint;
        return outline.DrawToPort(port, attributes, mode, nullptr);
    });
}

} // namespace

bool IsPainted(const Art& art, const GfxPort& port, DrawMode mode)
{
    return mode == kDrawClip || (!(art.flags & kArtHidden) && !(port.selectedOnly && !art.IsSelected()));
}

int FillShape(const Art& art, GfxPort& port)
{
    const UnbrokenShape unbroken(art, port);
    return port.FillPath() ? kPainted : 0;
}

bool IsThinInnerStroke(const Art& art, const GfxPort& port, const PaintAttributeTable& attributes)
{
    return (art.flags & kArtInnerStroke) && IsThin(art, port, attributes);
}

int PaintChildren(ArtComplex& container, GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode,
                  ViewMapping* guides, bool (*isMask)(const Art& child))
{
    if (!IsPainted(container, port, mode))
        return 0;
    const auto paint = [&](Art& child) { return child.DrawToPort(port, attributes, mode, guides); };
    const ArtList& children = container.children;
    if (!(container.flags & kArtMask) || mode != kDrawPaint)
        return children.FirstAnswer(paint);

    using Place = Art* const*;
    const auto paintMasked = [&](Place first, Place end) {
        const SavedGState masked(port);
        for (Place child = children.begin(); child != end; ++child) {
            int answer = isMask(**child) ? ClipTo(**child, port, attributes, guides) : 0;
            if (!answer && child >= first)
                answer = paint(**child);
            if (answer)
                return answer;
        }
        return 0;
    };
    // The first is the outline of what the mask shows. Others are those of its neighbours, which may go on beyond it.
    const Place outline =
        std::ranges::find_if(children, [&](const Art* child) { return IsThinInnerStroke(*child, port, attributes); });
    if (outline == children.end()) {
        const auto masks = std::ranges::count_if(children, [isMask](const Art* child) { return isMask(*child); });
        const int answer = masks == 1 && isMask(*children[0]) ? PaintEdge(container, port, attributes) : 0;
        return answer ? answer : paintMasked(children.begin(), outline);
    }
    const bool isRightBehindMask = outline == children.begin() + 1;
    if (const int answer = isRightBehindMask ? paint(*children[0]) : paintMasked(children.begin(), outline))
        return answer;
    const int answer = paint(**outline);
    return answer || outline + 1 == children.end() ? answer : paintMasked(outline + 1, children.end());
}

int32_t CountUnmasked(const ArtComplex& container, HitPort& port)
{
    const ArtList& children = container.children;
    int32_t count = container.flags & kArtMask ? 0 : children.Count();
    while (count < children.Count() && !(IsMaskOutline(*children[count]) && Hides(*children[count], port)))
        count++;
    return count;
}

void OutlineChildren(ArtComplex& container, GfxPort& port)
{
    for (Art* child : container.children)
        child->OutlineToPort(port);
}
