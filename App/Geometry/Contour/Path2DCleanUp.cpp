/*
 * Turns a contour round and edits or replaces its segments: tiny ones go, curves are split or
 * flattened, and points pass through a callback. Work that may run out of memory builds a second
 * contour first, whose segments are taken over only once it is complete. Removing and mapping
 * change the segments directly and therefore clear the bounds flags when they are done.
 */
#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"
#include "App/System/Flags.h"

#include <algorithm>

namespace {

constexpr float kTinyFraction = 1.0f / 450; // of the diagonal of the contour's bounds
constexpr double kHandleFraction = 0.05;    // of the way to the other control point

// --- Running backwards

void ExchangeFlags(uint32_t& flags, uint32_t a, uint32_t b)
{
    const bool hadA = flags & a;
    SetFlag(flags, a, flags & b);
    SetFlag(flags, b, hadA);
}

bool IsAnchorCorner(const Path2D& contour, int32_t index)
{
    return index > 0 ? contour.segments[index - 1]->flags & kSegCorner : contour.flags & kPathStartCorner;
}

int AppendReversed(const Path2D& contour, Path2D& destination)
{
    // Segment i runs from anchor i to anchor i + 1, so its reversed copy ends at anchor i.
    // Selection and corner bits are stored with the segment that ends at an anchor, which is why
    // they are read for anchor i here.
    for (int32_t i = contour.segments.Count() - 1; i >= 0; i--) {
        Segment2D* const reversed = contour.segments[i]->Reversed(contour.GetAnchor(i));
        if (!reversed)
            return 1;
        uint32_t& flags = reversed->flags;
        SetFlag(flags, kSegEndSelected, contour.IsAnchorSelected(i));
        SetFlag(flags, kSegCorner, IsAnchorCorner(contour, i));
        ExchangeFlags(flags, kSegHandle1Shown, kSegHandle2Shown);
        if (destination.AppendNew(reversed))
            return 1;
    }
    return 0;
}

// --- Replacing segments

// `append` puts what replaces a segment behind the pieces so far, and answers whether there was memory.
// Without it the contour stays as it is.
template<class Append>
void ReplaceSegments(Path2D& contour, const Append& append)
{
    if (contour.segments.IsEmpty())
        return;
    Path2D pieces(contour.start);
    for (const Segment2D* segment : contour.segments)
        if (!append(*segment, pieces))
            return;
    contour.TakeSegments(pieces);
    contour.endHandle = {};
}

// --- Tidying

// Gives handles of no length a small one, so that the curve has tangents at its ends.
void DrawOutHandles(BezierSegment2D& curve, const Point2D& start)
{
    // Kept because the second step needs the original point, not the one just moved. A straight
    // curve from 0 to 100 with both handles missing gets its control points at 5 and 95.
    const Point2D control1 = curve.control1;
    if (control1 == start)
        curve.control1 = Interpolate(start, curve.control2, kHandleFraction);
    if (curve.control2 == curve.end)
        curve.control2 = Interpolate(control1, curve.end, 1 - kHandleFraction);
}

} // namespace

Path2D* Path2D::Reversed(Path2D* destination) const
{
    if (segments.IsEmpty())
        return Clone(destination);
    Path2D* const reversed = destination ? destination : new Path2D;
    if (!reversed)
        return nullptr;
    reversed->start = GetEndPoint();
    reversed->flags = 0;
    if (AppendReversed(*this, *reversed)) {
        reversed->Clear();
        if (!destination)
            delete reversed;
        return nullptr;
    }
    const int32_t last = segments.Count();
    reversed->flags = flags;
    SetFlag(reversed->flags, kPathStartSelected, IsAnchorSelected(last));
    SetFlag(reversed->flags, kPathStartCorner, IsAnchorCorner(*this, last));
    ExchangeFlags(reversed->flags, kPathStartHandleShown, kPathEndHandleShown);
    // The valid bits have come over with the flags, and running backwards moves no point, so the
    // rectangles still hold.
    reversed->bounds = bounds;
    reversed->exactBounds = exactBounds;
    reversed->startHandle = endHandle;
    reversed->endHandle = startHandle;
    return reversed;
}

void Path2D::Reverse()
{
    Path2D reversed(start);
    if (!Reversed(&reversed))
        return;
    TakeSegments(reversed);
    start = reversed.start;
    flags = reversed.flags;
    startHandle = reversed.startHandle;
    endHandle = reversed.endHandle;
}

Path2D& Path2D::RemoveTinySegments()
{
    const Rect2D& rect = GetBounds();
    // A diagonal of 900 gives a limit of 2. Without any extent the limit is 0, and nothing is
    // shorter than that.
    const double limit = (rect.MaxCorner() - rect.MinCorner()).Length() * kTinyFraction;
    Point2D anchor = start; // the last one kept
    const bool closed = (GetEndPoint() - start).Length() < limit;
    if (closed)
        start = GetEndPoint();

    int32_t kept = 0;
    bool endsWithTiny = false;
    for (Segment2D* segment : segments) {
        // Measured from the end of the last segment kept, so that a run of tiny ones cannot vanish
        // as a whole. With a limit of 1, steps of 0.4 along a line measure 0.4, 0.8 and 1.2: two
        // go and the third stays, starting farther back.
        endsWithTiny = segment->Length(anchor) < limit;
        if (endsWithTiny) {
            delete segment;
            continue;
        }
        if (segment->IsCurve())
            DrawOutHandles(static_cast<BezierSegment2D&>(*segment), GetAnchor(kept));
        anchor = segment->GetEndPoint();
        segments[kept++] = segment;
    }
    // The slots behind the kept segments still hold pointers that were moved forward or deleted.
    // They have to be null before RemoveAll shortens the list.
    std::fill(segments.begin() + kept, segments.end(), nullptr);
    segments.RemoveAll(nullptr);
    // With its last segment gone the contour ends at an earlier anchor, and the start has to move
    // there too for it to stay closed.
    if (closed && endsWithTiny)
        start = GetEndPoint();
    flags &= ~kPathAnyBoundsValid;
    return *this;
}

void Path2D::SplitMonotonic(int side)
{
    ReplaceSegments(*this, [side](const Segment2D& segment, Path2D& pieces) {
        return segment.AppendMonotonicPieces(pieces, side) != 0;
    });
}

void Path2D::Flatten(int pieceCount)
{
    ReplaceSegments(*this, [pieceCount](const Segment2D& segment, Path2D& pieces) {
        return segment.FlattenInto(pieces, pieceCount) == 0;
    });
}

void Path2D::MapPoints(void* context, PointCallback callback)
{
    // The callback reads the old point while it writes `start`, so the old one has to be a copy.
    const Point2D from = start;
    callback(context, from, start);
    for (Segment2D* segment : segments)
        segment->MapPoints(context, callback);
    flags &= ~kPathAnyBoundsValid;
}
