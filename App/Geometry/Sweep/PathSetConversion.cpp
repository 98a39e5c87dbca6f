/*
 * Carries outlines from curved paths to the polygons that the sweep works on, and back to closed
 * paths of straight segments. What is known of a segment sits at the vertex where it ends, in both
 * directions. On the way in, a vertex takes the operand's mark and whether its piece ended in a
 * corner; on the way out, these flags decide which segments are marked again and which go without
 * a stroke.
 */
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Saturate.h"
#include "App/Geometry/Sweep/PathSet.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {

constexpr int kFewestPieces = 8;     // of a flattened curve
constexpr int kMostPieces = 128;     // more come only from coordinates that are no numbers
constexpr double kPiecesAcross = 32; // of one as long as the contour is wide or high

bool EndsInCorner(const Segment2D& segment)
{
    return segment.flags & (kSegBuilder | kSegCorner);
}

SweepVertex MakeVertex(const Point2D& point, uint32_t mark, bool corner)
{
    return {point.x, point.y, mark | (corner ? uint32_t{kVertexCorner} : 0)};
}

// The ends of the contour's straight pieces.
void AppendFlattened(const Path2D& path, uint32_t mark, SweepContour::Vertices& vertices)
{
    const Rect2D& bounds = path.GetBounds();
    const double size = std::max(bounds.x1 - bounds.x0, bounds.y1 - bounds.y0);
    Point2D from = path.start;
    const auto append = [&](const Segment2D& piece) {
        const Point2D end = piece.GetEndPoint();
        // A piece of no length adds no vertex. In any case `from` moves on, as the next curve is
        // measured and flattened from there.
        if (std::exchange(from, end) != end)
            vertices.push_back(MakeVertex(end, mark, EndsInCorner(piece)));
    };
    for (const Segment2D* segment : path.segments) {
        if (segment->flags & kSegStraight) {
            append(*segment);
        } else {
            Path2D flat(from);
            // A curve half as long as the larger side of the bounds gets 32 * 0.5 = 16 pieces; one
            // a tenth as long would get about 3 and is raised to 8.
            segment->FlattenInto(flat, std::clamp(SaturatingInt(kPiecesAcross * segment->Length(from) / size),
                                                  kFewestPieces, kMostPieces));
            for (const Segment2D* piece : flat.segments)
                append(*piece);
        }
    }
}

// Which vertices end a stretch of the region's outline. Where the two outlines cross, the contour
// changes from one to the other.
std::vector<bool> FindRegionStretches(const SweepContour& contour)
{
    const int32_t count = contour.Count();
    std::vector<bool> endsStretch(static_cast<std::size_t>(count));
    const auto outlines = [&contour](int32_t i) { return contour[i].flags & (kVertexOfRegion | kVertexOfArt); };
    int32_t first = 0;
    // The walk has to begin at a vertex of one outline only, because a crossing bears both marks
    // and does not tell which outline leads away from it. Without such a vertex nothing is marked.
    while (first < count && outlines(first) != kVertexOfRegion && outlines(first) != kVertexOfArt)
        ++first;
    if (first == count)
        return endsStretch;

    bool onRegion = outlines(first) == kVertexOfRegion;
    for (int32_t step = 1; step <= count; ++step) {
        const int32_t i = (first + step) % count;
        if (outlines(i) == kVertexOfRegion) {
            endsStretch[static_cast<std::size_t>(i)] = onRegion = true;
        } else if (outlines(i) == kVertexOfArt) {
            onRegion = false;
        } else if (outlines(i)) {
            // The edge that arrives here still lies on the old outline, so the mark is set before
            // the change. In the round region, crossing, art, crossing, the first crossing is
            // marked, the second is not, and the region vertex is marked when the walk returns to
            // it.
            endsStretch[static_cast<std::size_t>(i)] = onRegion;
            onRegion = !onRegion;
        }
    }
    return endsStretch;
}

} // namespace

SweepContour* FlattenPathToContour(const Path2D& path, uint32_t mark)
{
    SweepContour::Vertices vertices;
    vertices.reserve(static_cast<std::size_t>(path.segments.Count()) + 1);
    vertices.push_back(MakeVertex(path.start, mark, false));
    AppendFlattened(path, mark, vertices);
    // Whether the start is a corner shows only in the piece that closes the contour. Without any
    // piece, first and last are the same vertex.
    vertices.front().flags = vertices.back().flags;
    return new SweepContour(std::move(vertices));
}

Path2D* PathFromContour(const SweepContour& contour, bool markStroke)
{
    const int32_t count = contour.Count();
    std::vector<bool> withoutStroke(static_cast<std::size_t>(count));
    if (markStroke)
        withoutStroke = FindRegionStretches(contour);

    Path2D* const path = new Path2D(count ? contour[0].ToPoint2D() : Point2D());
    path->segments.Reserve(count);
    for (int32_t step = 1; step <= count; ++step) {
        // Vertex 0 comes last, so the final segment closes the path. An empty contour never gets
        // here, which also keeps the division from being by zero.
        const int32_t i = step % count;
        LineSegment2D* const segment = new LineSegment2D(contour[i].ToPoint2D());
        if (withoutStroke[static_cast<std::size_t>(i)])
            segment->flags |= kSegNoStroke;
        // EndsInCorner looks for this flag, so the vertex counts as a corner when the path is
        // flattened again.
        if (contour[i].flags & (kVertexOfRegion | kVertexCorner))
            segment->flags |= kSegBuilder;
        path->AppendNew(segment);
    }
    path->flags |= kPathClosed;
    return path;
}
