/*
 * Turns a contour into crossings with the centre lines of pixel rows and, if wanted, columns.
 * WalkContour breaks curves into short vectors and collects them in a fixed buffer; ConvertVectors
 * empties it into the crossing tables when it is full and when the contour ends. An edge is
 * handled together with the vertex it starts from, which takes the vertex before it as well, so
 * two vertices carry over from one buffer to the next. The tables must be set up before the first
 * contour.
 */
#include "Fonts/TrueType/Scan/ScanConverter.h"

namespace {

constexpr int kDeepestSubdivision = 8, kDeepestDifferencing = 5;

ScalerVector Middle(ScalerVector a, ScalerVector b)
{
    return {(a.x + b.x + 1) >> 1, (a.y + b.y + 1) >> 1};
}

// The curve needs 2 to that power of vectors.
int SubdivisionDepth(ScalerVector start, ScalerVector control, ScalerVector end)
{
    const ScalerVector bend = start + end - control - control;
    const int64_t x = Magnitude(bend.x), y = Magnitude(bend.y);
    int depth = 1;
    // Each halving of the curve quarters the miss. A bend of (1000, 200) starts at 2200 and goes
    // through 550 and 137 to 34, which gives depth 4, or 16 vectors.
    for (int64_t miss = 2 * std::max(x, y) + std::min(x, y); miss > 2 * kPixel && depth < kDeepestSubdivision;
         miss >>= 2)
        ++depth;
    return depth;
}

bool IsOnCentre(F26Dot6 coordinate)
{
    // Holds below zero too: -32 & 63 is 32, the centre of pixel -1.
    return (coordinate & (kPixel - 1)) == kHalfPixel;
}

// The crossings of edges with the rows, or with the columns. The code speaks of rows; for columns x and y change
// places, which mirrors the outline.
template<bool isTransposed>
class EdgeScanner {
public:
    static void AddEdgeCrossings(std::span<const ScalerVector> vertices, CrossingTable& lines)
    {
        // The edge from vertex 0 to 1 is not scanned; it only tells how vertex 1 is reached.
        for (size_t i = 1; i + 1 < vertices.size(); ++i) {
            const ScalerVector from = Seen(vertices[i]), to = Seen(vertices[i + 1]);
            if (IsOnCentre(from.y))
                AddVertexCrossings(Seen(vertices[i - 1]), from, to, lines);
            if (FirstCentreFrom(from.y) == FirstCentreFrom(to.y))
                continue;
            // With y upwards, a clockwise contour rises on its left side, so a rising edge is an
            // on crossing. Transposing mirrors the contour and swaps the two.
            if (from.y < to.y)
                AddCrossingsBetween(from, to, !isTransposed, lines);
            else
                AddCrossingsBetween(to, from, isTransposed, lines);
        }
    }

private:
    static ScalerVector Seen(ScalerVector v) { return isTransposed ? ScalerVector{v.y, v.x} : v; }

    // `lead` is how far the pixel's centre lies behind the edge in the row, times the edge's height.
    static void AddCrossingsBetween(ScalerVector low, ScalerVector high, bool isOn, CrossingTable& lines)
    {
        // Centres exactly at either end are left out, as AddVertexCrossings deals with those;
        // otherwise they would count twice.
        const int32_t firstRow = std::max(FirstCentreFrom(low.y + 1), lines.first);
        const int32_t endRow = std::min(FirstCentreFrom(high.y), lines.end);
        const int64_t dx = high.x - low.x, dy = high.y - low.y, perPixel = dy * kPixel;
        int32_t pixel = FirstCentreFrom(low.x);
        // Kept from 0 up to perPixel, so `pixel` is the first centre at or after the edge. From
        // (0, 0) to (64, 128), row 0 has lead 2048 at pixel 0; row 1 drops to -2048, which becomes
        // 6144 at pixel 1.
        int64_t lead = (pixel * kPixel + kHalfPixel - low.x) * dy - (firstRow * kPixel + kHalfPixel - low.y) * dx;
        for (int32_t row = firstRow; row < endRow; ++row, lead -= dx * kPixel) {
            for (; lead < 0; lead += perPixel)
                ++pixel;
            for (; lead >= perPixel; lead -= perPixel)
                --pixel;
            lines[row].Add(isOn, pixel);
        }
    }

    // An edge along the centre line counts as lying on the side away from what it covers.
    static void AddVertexCrossings(ScalerVector previous, ScalerVector vertex, ScalerVector next, CrossingTable& lines)
    {
        const int32_t row = FirstCentreFrom(vertex.y), pixel = FirstCentreFrom(vertex.x);
        if (!lines.Has(row))
            return;
        const ScalerVector in = vertex - previous, out = next - vertex;
        const bool comesFromAbove = in.y != 0 ? in.y < 0 : (in.x > 0) != isTransposed;
        const bool goesAbove = out.y != 0 ? out.y > 0 : (out.x > 0) != isTransposed;
        // The contour passes through the line here, which makes one crossing.
        if (comesFromAbove != goesAbove)
            return lines[row].Add(goesAbove != isTransposed, pixel);

        const int64_t turn = Multiply32To64(in.x, out.y) - Multiply32To64(in.y, out.x);
        if (in.y != 0 && out.y != 0 && (isTransposed ? turn > 0 : turn < 0)) { // a tip that touches the line
            lines[row].Add(true, pixel);
            // A tip right on a pixel's centre covers that one pixel. Elsewhere on and off fall
            // together and cover nothing.
            lines[row].Add(false, pixel + IsOnCentre(vertex.x));
        }
    }
};

} // namespace

// The first edge comes last, once the vertex before it is known.
void ScanConverter::WalkContour(std::span<const ZonePoint> points)
{
    const ZonePoint &first = points.front(), &last = points.back();
    // A contour that begins off the curve starts at its last point, or halfway to it if that is
    // off the curve too.
    const ScalerVector start = first.isOnCurve  ? first.current
                               : last.isOnCurve ? last.current
                                                : Middle(last.current, first.current);
    vectors[0] = start;
    vectorCount = 1;
    isContourBegun = false;
    for (size_t i = 0; i < points.size(); ++i) {
        const ScalerVector place = points[i].current;
        if (points[i].isOnCurve) {
            AddVector(place);
            continue;
        }
        const ZonePoint& next = i + 1 < points.size() ? points[i + 1] : first;
        const ScalerVector pen = vectors[vectorCount - 1];
        // Between two control points the curve passes through their middle. If the next point is
        // on the curve, its own turn adds it again and AddVector drops it.
        const ScalerVector end = next.isOnCurve ? next.current : Middle(place, next.current);
        SubdivideQuadratic(pen, place, end, SubdivisionDepth(pen, place, end));
    }
    AddVector(start);
    if (vectorCount > 1) {
        // Repeating the second vertex gives the start vertex its successor and brings in the first
        // edge. Once the buffer has been emptied, vectors[1] is no longer that vertex.
        AddVector(isContourBegun ? secondOfContour : vectors[1]);
        ConvertVectors();
    }
}

void ScanConverter::SubdivideQuadratic(ScalerVector start, ScalerVector control, ScalerVector end, int depth)
{
    if (depth > kDeepestDifferencing) {
        // Splits at the curve's own middle until the pieces are at depth 5: depth 8 makes 8 pieces
        // of 32 vectors.
        const ScalerVector sum = start + control + control + end, middle = {(sum.x + 2) >> 2, (sum.y + 2) >> 2};
        SubdivideQuadratic(start, Middle(start, control), middle, depth - 1);
        SubdivideQuadratic(middle, Middle(control, end), end, depth - 1);
        return;
    }
    // Forward differences, measured from the start with twice `depth` bits of fraction.
    const int fraction = 2 * depth;
    const ScalerVector bend = start + end - control - control, pull = control - start;
    int64_t x = 1 << (fraction - 1), y = x;
    // The steps grow by twice the bend, and the last lands exactly on the end. For 0, 100, 0 at
    // depth 1, x goes from 2 to 202 and back to 2, which gives 50 and 0.
    int64_t dx = bend.x + (int64_t{pull.x} << (depth + 1)), dy = bend.y + (int64_t{pull.y} << (depth + 1));
    for (int left = 1 << depth; left > 0; --left, dx += 2 * bend.x, dy += 2 * bend.y)
        AddVector(start + ScalerVector{F26Dot6((x += dx) >> fraction), F26Dot6((y += dy) >> fraction)});
}

inline void ScanConverter::AddVector(ScalerVector to)
{
    // Edges without length must not get in: AddVertexCrossings could not tell their direction.
    if (to == vectors[vectorCount - 1])
        return;
    if (vectorCount == vectors.size())
        ConvertVectors();
    vectors[vectorCount++] = to;
}

// The last two stay, for the vertex between them and the next.
void ScanConverter::ConvertVectors()
{
    const std::span<const ScalerVector> vertices(vectors.data(), vectorCount);
    EdgeScanner<false>::AddEdgeCrossings(vertices, rows);
    if (columns.first < columns.end)
        EdgeScanner<true>::AddEdgeCrossings(vertices, columns);
    if (!isContourBegun)
        secondOfContour = vectors[1];
    isContourBegun = true;
    // The edge between these two has been scanned; the next round uses it only as the way into its
    // vertex 1.
    std::ranges::copy(vertices.last(2), vectors.begin());
    vectorCount = 2;
}
