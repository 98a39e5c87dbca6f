/*
 * Decides at which anchors a contour has a corner and stores the answer in the segment that ends
 * there, or in the contour's flags for the start. MarkCorners only adds corner bits, while
 * UpdateCornerFlags sets or clears them from the handles on both sides. The first and last anchors
 * need special care, since in a closed contour they are one place with two flags.
 */
#include "App/Geometry/Contour/Path2D.h"
#include "App/System/Flags.h"

#include <cmath>

namespace {

constexpr float kSmoothCosine = 0.99984771f; // of 1 degree
// About 0.46 degrees.
constexpr double kCornerSine = 0.008;        // of the angle by which two handles miss one line
constexpr Point2D kNoHandle;

bool IsCornerBetween(const Segment2D& before, const Segment2D& after)
{
    if ((before.flags | after.flags) & kSegStraight)
        return true;
    return IsCornerAt(before.GetEndPoint(), before.GetPoint(1), after.GetPoint(0));
}

// At an end of an open contour, where the handle on the other side is the contour's own.
bool IsCornerAtEnd(const Segment2D& segment, const Point2D& anchor, const Point2D& control, const Point2D& handle)
{
    if (segment.flags & kSegStraight)
        return true;
    const Point2D tip = anchor + handle;
    return tip != anchor && IsCornerAt(anchor, control, tip);
}

} // namespace

bool IsCornerAt(const Point2D& anchor, const Point2D& in, const Point2D& out)
{
    if (in == anchor || out == anchor)
        return true;
    // The lengths are multiplied in rather than divided out. Arriving by (100, 0) and leaving by
    // (50, 1) gives a cross product of 100 against a limit of about 40, a corner; leaving by (50,
    // 0.2) gives 20 and is smooth. A handle that doubles back has a cross product of 0 as well,
    // which is why the direction is tested too.
    const Point2D arriving = anchor - in;
    const Point2D leaving = out - anchor;
    const bool goesOn = Dot(arriving, leaving) > 0;
    return !goesOn || std::fabs(Cross(arriving, leaving)) >= kCornerSine * arriving.Length() * leaving.Length();
}

void Path2D::MarkCorners()
{
    // NextIndexWrapped reads the list's cursor, so the loop has to move it; the guard puts it
    // back.
    const CursorGuard guard(segments);
    for (segments.SetCursor(0); segments.Remaining(); segments.StepCursor()) {
        const int32_t index = segments.Cursor();
        const int nextIndex = NextIndexWrapped();
        const Segment2D* const next = nextIndex >= 0 ? segments[nextIndex] : nullptr;
        const bool smooth =
            next && next->IsCurve() && Segment2D::IsSmoothJoin(segments[index], next, GetAnchor(index), kSmoothCosine);
        if (!smooth)
            segments[index]->flags |= kSegCorner;
    }
}

void Path2D::UpdateCornerFlags(int closingAnchorOnly)
{
    const int32_t count = segments.Count();
    if (count == 0) {
        const bool hasHandles = startHandle != kNoHandle && endHandle != kNoHandle;
        // Handles are relative to the anchor, so the origin stands for it here.
        SetFlag(flags, kPathStartCorner, hasHandles && IsCornerAt({}, startHandle, endHandle));
        return;
    }
    const Segment2D& first = *segments[0];
    Segment2D& last = *segments[count - 1];
    const bool closed = IsClosed();
    bool startCorner = IsCornerAtEnd(first, start, first.GetPoint(0), startHandle);
    bool endCorner = last.flags & kSegCorner;

    if (closingAnchorOnly) {
        if (closed)
            startCorner = endCorner = startCorner || endCorner;
    } else {
        // The last segment is left out because what follows its end depends on whether the contour
        // is closed.
        for (int32_t i = 0; i < count - 1; i++)
            SetFlag(segments[i]->flags, kSegCorner, IsCornerBetween(*segments[i], *segments[i + 1]));
        if (closed)
            startCorner = endCorner = IsCornerBetween(last, first);
        else
            endCorner = IsCornerAtEnd(last, last.GetEndPoint(), last.GetPoint(1), endHandle);
    }
    SetFlag(flags, kPathStartCorner, startCorner);
    SetFlag(last.flags, kSegCorner, endCorner);
}
