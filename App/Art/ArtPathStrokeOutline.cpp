/*
 * Turns a stroke into art that is filled with the stroke's colour. MakeStrokeOutline offsets the
 * path by half the line width to both sides: SegmentSource feeds the contour to OffsetCurvePath,
 * and the results are gathered into a new path for each side. The sides of a closed contour become
 * a compound, those of an open one are joined into a single contour. The source path takes the
 * attribute of its fill colour only after all of that has succeeded.
 */
#include "App/Art/ArtCompound.h"
#include "App/Art/ArtPath.h"
#include "App/Art/PaintAttributeTable.h"
#include "App/Geometry/BezierSegment2D.h"
#include "App/Geometry/LineSegment2D.h"
#include "App/Geometry/OffsetCurvePath.h"

#include <memory>

namespace {

constexpr float kThinnestStroke = 0.01f;
constexpr double kLooseTolerance = 7430.8535433070865; // a tenth of the distance is always less

Point2D ToFloat(const DVector2& p)
{
    return {static_cast<float>(p.x), static_cast<float>(p.y)};
}

bool IsClosed(const Path2D& path)
{
    return !path.segments.IsEmpty() && path.GetEndPoint() == path.start;
}

OffsetJoinSettings JoinsOf(const PaintAttribute& paint)
{
    OffsetJoinSettings joins;
    // Every line join value but 1 and 2 becomes a miter.
    joins.style = paint.lineJoin == 1   ? OffsetJoin::kRound
                  : paint.lineJoin == 2 ? OffsetJoin::kBevel
                                        : OffsetJoin::kMiter;
    joins.miterLimit = paint.miterLimit;
    joins.joinTinyPieces = true;
    return joins;
}

// Hands out the segments of a contour one by one.
class SegmentSource {
public:
    explicit SegmentSource(const Path2D& path) : path(path) {}

    bool operator()(OffsetInput& input)
    {
        const int32_t count = path.segments.Count();
        // A closed contour of 3 segments gives 4 inputs: the curves 0 to 2, then a line without
        // length at index 3 that marks the closing. An open one ends after 3, an empty one at
        // once.
        if (next > count || (next == count && !IsClosed(path)))
            return false;
        const Point2D& start = path.GetAnchor(next);
        input.startsContour = next == 0;
        input.closesContour = next == count;
        input.curve = input.closesContour ? Line(start, start) : CurveOf(*path.segments[next], start);
        ++next;
        return true;
    }

private:
    static DCubic2D Line(const Point2D& from, const Point2D& to) { return {DVector2(from), DVector2(to)}; }
    static DCubic2D CurveOf(const Segment2D& segment, const Point2D& start)
    {
        if (segment.GetType() == kTypeLineSegment2D)
            return Line(start, segment.GetEndPoint());
        return {DVector2(start), DVector2(segment.GetPoint(0)), DVector2(segment.GetPoint(1)),
                DVector2(segment.GetPoint(2))};
    }

    const Path2D& path;
    int32_t next = 0;
};

// The contour that runs beside another one; null without memory, and when there is none.
std::unique_ptr<ArtPath> MakeOffset(const Path2D& path, double distance, const OffsetJoinSettings& joins)
{
    std::unique_ptr<ArtPath> offset;
    bool isComplete = true;
    const auto append = [&](const OffsetOutput& output) {
        const DCubic2D& curve = output.curve;
        const Point2D points[] = {ToFloat(curve.GetPoint(0)), ToFloat(curve.GetPoint(1)), ToFloat(curve.GetPoint(2)),
                                  ToFloat(curve.GetPoint(3))};
        // Only the first output may start the path. If that fails, isComplete keeps a later output
        // from starting one in the middle.
        if (!offset && isComplete)
            offset.reset(new ArtPath(points[0]));
        // A curve whose control points lie on its ends after the rounding to float is stored as a
        // line.
        const bool isLine = points[1] == points[0] && points[2] == points[3];
        if (!offset || offset->path.AppendNew(isLine ? static_cast<Segment2D*>(new LineSegment2D(points[3]))
                                                     : new BezierSegment2D(points[1], points[2], points[3])))
            isComplete = false;
    };
    OffsetCurvePath(SegmentSource(path), append, distance, kLooseTolerance, joins);
    if (!isComplete || !offset || offset->path.segments.IsEmpty())
        return nullptr;
    return offset;
}

// The end of a closed contour's offset has come back to its start but for a rounding, or a little less.
int Close(Path2D& path)
{
    const Point2D gap = path.GetEndPoint() - path.start;
    // There must be at least one segment, which MakeOffset and JoinSides see to. Moving the last
    // end onto the start avoids a tiny extra line.
    if (gap.Length() < kSamePoint)
        path.segments[path.segments.Count() - 1]->GetEndPoint() = path.start;
    else if (path.AppendNew(new LineSegment2D(path.start)))
        return 1;
    path.flags |= kPathClosed;
    return 0;
}

// Both sides in one contour, with straight ends.
int JoinSides(Path2D& right, const Path2D& left)
{
    // The left side must already be reversed, so that it starts beside the right side's end. For a
    // line from x = 0 to x = 10 the outline goes out on the right, crosses over at 10, comes back
    // on the left and is closed at 0.
    return right.AppendNew(new LineSegment2D(left.start)) || right.AppendCopies(left.segments) || Close(right);
}

// What the source's flags make of an outline that is filled with the colour of its stroke.
void TakeLook(ArtPath& outline, const ArtPath& source, int32_t attrIndex)
{
    outline.SetAttrIndexRaw(attrIndex);
    outline.SetFlags(source.flags);
    for (const uint32_t mirrored : {kArtLocked, kArtHidden})
        if (source.flags & mirrored)
            outline.SetFlags(mirrored);
    // Comes after the source's flags were copied, since those bring kArtStroked with them.
    outline.ClearFlags(kArtStroked | kArtBecomesOutline | kArtRaster);
    outline.SetFlags(kArtFilled);
}

// The area between the sides of a closed contour.
std::unique_ptr<Art> MakeRing(std::unique_ptr<ArtPath> right, std::unique_ptr<ArtPath> left, int32_t attrIndex)
{
    std::unique_ptr<ArtCompound> ring(new ArtCompound);
    if (!ring || Close(right->path) || Close(left->path) || ring->AppendNew(right.release()) ||
        ring->AppendNew(left.release()))
        return nullptr;
    ring->attrIndex = attrIndex;
    // Set after both contours are in, so that they get the flags too.
    ring->SetFlagsDeep(kArtCompoundMember | kArtStrokeOutline);
    ring->ClearFlagsDeep(kArtGuide);
    ring->SyncFlags();
    return ring;
}

} // namespace

Art* ArtPath::MakeStrokeOutline(PaintAttributeTable& attributes, bool& changed, bool patternOnly)
{
    if (!(flags & kArtStroked))
        return nullptr;
    const PaintAttribute& paint = attributes[attrIndex];
    if (patternOnly && !paint.strokeColor.pattern)
        return nullptr;
    if (paint.lineWidth < kThinnestStroke) {
        ClearFlags(kArtStroked);
        return nullptr;
    }
    changed = true;

    // The outer side of a closed contour comes first, whichever way it runs.
    const double distance = (path.IsClockwise() ? -0.5 : 0.5) * paint.lineWidth;
    std::unique_ptr<ArtPath> outer = MakeOffset(path, distance, JoinsOf(paint));
    std::unique_ptr<ArtPath> inner = outer ? MakeOffset(path, -distance, JoinsOf(paint)) : nullptr;
    // A missing inner side stands for the failure of either side, so the table gets no new entries
    // without both outlines.
    const int32_t strokeIndex = inner ? attributes.AddForColor(paint.strokeColor) : PaintAttributeTable::kNoIndex;
    const int32_t fillIndex = inner ? attributes.AddForColor(paint.fillColor) : PaintAttributeTable::kNoIndex;
    if (strokeIndex == PaintAttributeTable::kNoIndex || fillIndex == PaintAttributeTable::kNoIndex)
        return nullptr;
    // The sides run against each other from here on, which lets JoinSides go on from the end of
    // the outer one.
    inner->path.Reverse();
    TakeLook(*outer, *this, strokeIndex);
    TakeLook(*inner, *this, strokeIndex);

    std::unique_ptr<Art> outline;
    if (IsClosed(path)) {
        outline = MakeRing(std::move(outer), std::move(inner), strokeIndex);
    } else if (JoinSides(outer->path, inner->path) == 0) {
        outer->SetFlags(kArtStrokeOutline);
        outline = std::move(outer);
    }
    if (!outline)
        return nullptr;
    // Up to here a failure leaves the path's own attribute and flags as they were.
    attrIndex = fillIndex;
    ClearFlags(kArtStroked);
    return outline.release();
}
