/*
 * Lets the mouse pull a handle of one anchor while the two segments beside it are shown live. The
 * constructors fill two curves that meet at incoming.p3 and outgoing.p0, and the caller adjusts
 * them and sets the options before it calls Track. Track moves only the two handles at the anchor
 * and leaves the path alone, so the caller has to make a command from the result.
 */
#include "App/Views/Drawing/HandleDrag.h"

#include "App/Commands/Transform/Motions.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/Views/Artwork/LiveDrag.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "App/Views/Feedback/DragReadout.h"
#include "Resources/ResourceIds.h"

namespace {

// As an angle, about 0.29 degrees.
constexpr double kSmoothSine = 0.005; // of the angle between handles that count as one line

Bezier2D ShapeOf(const Path2D& contour, int32_t index)
{
    const Point2D start = contour.GetAnchor(index), end = contour.GetAnchor(index + 1);
    const Segment2D& segment = *contour.segments[index];
    // A straight segment becomes a curve whose handles lie on its ends, so that the drag can treat
    // both alike.
    return segment.IsCurve() ? segment.Curve(start) : Bezier2D(start, start, end, end);
}

Bezier2D Backwards(const Bezier2D& curve)
{
    return {curve.p3, curve.p2, curve.p1, curve.p0};
}

// Both handles, and the answer, are offsets from their anchor.
Point2D Follow(HandleDrag::OtherHandle how, const Point2D& other, const Point2D& dragged)
{
    if (how == HandleDrag::kMirrored)
        return -dragged;
    // A retracted handle has no direction to follow, and its length of 0 would be the divisor
    // below.
    if (how == HandleDrag::kStays || dragged == Point2D())
        return other;
    // Takes the direction from the dragged handle and the length from the other: {3, 4} against a
    // length of 10 gives {-6, -8} for kOpposite.
    return dragged * ((how == HandleDrag::kOpposite ? -1 : 1) * other.Length() / dragged.Length());
}

} // namespace

Point2D ConstrainedAbout(const Point2D& origin, const Point2D& point)
{
    const Point2D offset = point - origin;
    const float x = std::abs(offset.x), y = std::abs(offset.y), longer = std::max(x, y);
    // An offset of {10, 4} becomes {10, 0}, since 4 is at most half of 10; {10, 7} becomes {10,
    // 10}, with the longer distance on both axes.
    if (x / 2 >= y)
        return {point.x, origin.y};
    if (y / 2 >= x)
        return {origin.x, point.y};
    return origin + Point2D(std::copysign(longer, offset.x), std::copysign(longer, offset.y));
}

// outgoing is copied from incoming, so incoming has to stay declared before it.
HandleDrag::HandleDrag(const Point2D& anchor) : incoming(anchor, anchor, anchor, anchor), outgoing(incoming)
{
}

HandleDrag::HandleDrag(const Path2D& contour, int32_t anchor) : HandleDrag(contour.GetAnchor(anchor + 1))
{
    const int32_t last = LastAnchor(contour);
    // On a closed path the last segment leads into the start anchor. At an open end there is no
    // neighbour, and only the loose handle stored with the path is added.
    const bool wraps = contour.IsClosed() && last != kStartAnchor;
    if (anchor != kStartAnchor || wraps)
        incoming = ShapeOf(contour, anchor == kStartAnchor ? last : anchor);
    else
        incoming.p2 += contour.startHandle;
    if (anchor != last || wraps)
        outgoing = ShapeOf(contour, anchor == last ? 0 : anchor + 1);
    else
        outgoing.p1 += contour.endHandle;
    // No segment ends in the start anchor, so the path itself holds its corner flag.
    isCorner = anchor == kStartAnchor ? contour.flags & kPathStartCorner : contour.segments[anchor]->flags & kSegCorner;
}

void HandleDrag::ComeFromEndOf(const Path2D& contour)
{
    incoming.p0 = contour.GetEndPoint();
    incoming.p1 = incoming.p0 + contour.endHandle;
}

void HandleDrag::TurnRound()
{
    incoming = Backwards(std::exchange(outgoing, Backwards(incoming)));
}

HandleDrag::OtherHandle HandleDrag::Relation() const
{
    const Point2D in = incoming.p2 - incoming.p3, out = outgoing.p1 - outgoing.p0;
    // With a retracted handle both sides are 0, and the equal sign makes the answer kStays.
    if (isCorner || std::abs(Cross(in, out)) >= kSmoothSine * in.Length() * out.Length())
        return kStays;
    return Dot(in, out) < 0 ? kOpposite : kAlongside;
}

void HandleDrag::Track(ObjectWindow& window, const IntPoint& press)
{
    ViewMapping& mapping = *window.viewMapping;
    const Point2D anchor = outgoing.p0, click = mapping.DeviceToPage(press);
    // If both handles lie under the press, the outgoing one is taken.
    const bool dragsIncoming =
        pullsBackwards || (mapping.HitPoint(click, incoming.p2) && !mapping.HitPoint(click, outgoing.p1));
    Point2D& dragged = dragsIncoming ? incoming.p2 : outgoing.p1;
    Point2D& other = dragsIncoming ? outgoing.p1 : incoming.p2;
    // Kept from the start, so that each step works from the original length and not from the last
    // result.
    const Point2D otherAtFirst = other - anchor;

    LiveDrag drag(window, press);
    const auto show = [&] {
        Rect2D area = incoming.GetBounds();
        area.Union(outgoing.GetBounds());
        drag.ShowFeedback(area, [this, &mapping] { Draw(mapping); });
    };
    show();
    for (bool isHeld = snap == kUntilLeft; drag.Poll();) {
        Point2D mouse = mapping.DeviceToPage(drag.ScrollToPoint());
        // Once the mouse has left the press this stays false, even if it returns.
        isHeld = isHeld && mapping.HitPoint(mouse, click);
        const bool isRetracted = snap == kNearAnchor && mapping.HitPoint(mouse, anchor);
        SetCursorById(isHeld || isRetracted ? kCursorSnapped : kCursorMove);
        if (isHeld)
            continue;
        // Comes after the tests for snapping, which go by the real place of the mouse.
        if (drag.ShiftDown())
            mouse = ConstrainedAbout(anchor, mouse);
        // Pulling backwards, a mouse 10 to the right of the anchor puts the incoming handle 10 to
        // its left.
        const Point2D handle = isRetracted ? Point2D() : pullsBackwards ? anchor - mouse : mouse - anchor;
        dragged = anchor + handle;
        other = anchor + Follow(otherHandle, otherAtFirst, handle);
        dragReadout->ShowSize(InSpace(handle));
        show();
    }
}

// Where there is no neighbour there is only a handle.
void HandleDrag::Draw(ViewMapping& mapping) const
{
    if (incoming.p0 != incoming.p3 || incoming.p1 != incoming.p3) {
        incoming.Draw(mapping);
        incoming.DrawStartHandle(mapping);
        incoming.DrawStartMark(mapping, false, false, true);
    }
    if (outgoing.p3 != outgoing.p0 || outgoing.p2 != outgoing.p0) {
        outgoing.Draw(mapping);
        outgoing.DrawEndHandle(mapping);
        outgoing.DrawEndMark(mapping, false, false, true);
    }
    incoming.DrawEndHandle(mapping);
    outgoing.DrawStartHandle(mapping);
    outgoing.DrawStartMark(mapping, true, false, isCorner);
}
