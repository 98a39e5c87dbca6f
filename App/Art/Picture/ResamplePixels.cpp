#include "App/Art/Picture/ResamplePixels.h"

#include "App/Art/Picture/MeanPixels.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Art/PointMapping.h"
#include "App/Geometry/Matrix4.h"

#include <algorithm>
#include <cmath>
#include <memory>

namespace {

constexpr int32_t kPixelBytes = 4;
constexpr double kSameLine = 0.25; // places closer than this, in rows or columns, are one

// Whether a side of the picture runs along an axis of the page: it goes so far along that, and so far beside it.
bool IsLevel(float along, float beside)
{
    constexpr float kNoSlope = 1e-3f;
    return std::fabs(beside) <= kNoSlope * std::fabs(along);
}

// What goes to the upper left corner comes from the last column or row, or from both; with `isOnSide`, rows become
// columns first.
void CopyTurned(const RasterData& from, RasterData& to, bool isOnSide, bool fromRight, bool fromBelow)
{
    const int32_t width = to.Width(), height = to.Height();
    for (int32_t y = 0; y < height; ++y)
        for (int32_t x = 0; x < width; ++x) {
            const int32_t column = fromRight ? width - 1 - x : x;
            const int32_t row = fromBelow ? height - 1 - y : y;
            std::copy_n(from.Row(isOnSide ? column : row) + 4 * (isOnSide ? row : column), 4, to.Row(y) + 4 * x);
        }
}

// The columns of a picture, counted from the left of its bounds, or its rows, from the top.
struct Lines {
    Lines(int axis, const Rect2D& bounds, int32_t count)
        : axis(axis),
          count(count),
          corner(bounds.x0, bounds.y1),
          length(axis == 0 ? static_cast<double>(bounds.x1) - bounds.x0 : static_cast<double>(bounds.y0) - bounds.y1)
    {
    }

    Point2D EdgeOf(int32_t line) const
    {
        Point2D edge = corner;
        edge[axis] = static_cast<float>(corner[axis] + line * length / count);
        return edge;
    }
    double PlaceOf(const Point2D& point) const
    {
        return (static_cast<double>(point[axis]) - corner[axis]) * count / length;
    }

    int axis; // 0 for columns
    int32_t count;
    Point2D corner; // upper left
    double length;  // below 0 for rows
};

// A place among the entries of a table, held within it. No number counts as 0.
struct Between {
    Between(double place, int32_t last)
    {
        const double held = place > 0 ? std::min<double>(place, last) : 0;
        first = static_cast<int32_t>(held);
        second = std::min(first + 1, last);
        share = held - first;
    }

    double Mix(double a, double b) const { return a + share * (b - a); }

    int32_t first, second;
    double share; // of the second
};

// Where the first edge of a line comes from, in lines of before.
double SourceOf(int32_t line, const Lines& after, PointMapping& mapping, const Lines& before)
{
    return before.PlaceOf(mapping.MapBack(after.EdgeOf(line)));
}

// A picture that reaches beyond a short patch at the end of a mesh goes on there for many times the length of what is
// seen, which would keep few of its lines. So it gets more, until none is lost where they are squeezed most. Pixels
// that are square there suffice: a picture that came with more lines, from a document, would else grow whenever it is
// moved.
int32_t CountLines(const Lines& before, const Lines& across, PointMapping& mapping, const Rect2D& boundsAfter,
                   int32_t originalCount, int64_t lineBytes)
{
    constexpr double kMostGrowth = 8, kMostBytes = 64 << 20;
    constexpr double kMostLines = INT16_MAX; // that can be painted
    if (!mapping.BendsAlong(before.axis))
        return before.count;
    const Lines evenly = {before.axis, boundsAfter, before.count};
    const auto placeOf = [&](int32_t line) {
        return std::clamp<double>(SourceOf(line, evenly, mapping, before), 0, before.count);
    };
    double widest = 1;
    for (int32_t line = 0; line < before.count; ++line)
        widest = std::max(widest, placeOf(line + 1) - placeOf(line));
    const double pixelAcross = std::fabs(across.length / across.count * before.count / before.length); // in lines
    const double wanted = before.count * std::min(widest / std::max(1.0, pixelAcross), kMostGrowth);
    const double most = std::min(kMostBytes / lineBytes, kMostLines);
    return std::max(originalCount, static_cast<int32_t>(std::ceil(std::min(wanted, most))));
}

bool BendsBack(const RasterData& pixels, PointMapping& mapping, const Lines& before, const Lines& after)
{
    const float* const places = pixels.placesInOriginal[before.axis];
    const bool bends = mapping.BendsAlong(before.axis);
    for (int32_t line = 0; line < before.count; ++line) {
        const double place = bends ? after.PlaceOf(mapping.Map(before.EdgeOf(line))) : line;
        if (!(std::fabs(place - places[line]) < kSameLine))
            return false;
    }
    return true;
}

void PlaceLines(RasterData& made, const RasterData& pixels, PointMapping& mapping, const Lines& before,
                const Lines& after)
{
    const float* const places = pixels.placesInOriginal[before.axis];
    const auto inOriginal = [places](int32_t line) { return places ? places[line] : static_cast<double>(line); };
    const bool bends = mapping.BendsAlong(before.axis);
    for (int32_t line = 0; line <= after.count; ++line) {
        const Between source(bends ? SourceOf(line, after, mapping, before) : line, before.count);
        made.placesInOriginal[after.axis][line] =
            static_cast<float>(source.Mix(inOriginal(source.first), inOriginal(source.second)));
    }
}

bool AreEqual(const RasterData& a, const RasterData& b)
{
    const auto haveSamePlaces = [&](int axis, int32_t count) {
        return std::equal(a.placesInOriginal[axis], a.placesInOriginal[axis] + count + 1, b.placesInOriginal[axis]);
    };
    return a.bounds == b.bounds && haveSamePlaces(0, a.Width()) && haveSamePlaces(1, a.Height()) &&
           std::equal(a.pixels, a.pixels + a.ByteCount(), b.pixels);
}

} // namespace

bool IsUpright(const Matrix4& matrix)
{
    const float* const m = matrix.m;
    return m[0] > 0 && m[5] > 0 && IsLevel(m[0], m[1]) && IsLevel(m[5], m[4]);
}

RasterData* NewUprightPixels(const RasterData& pixels, Matrix4& matrix)
{
    const float* const m = matrix.m;
    const bool isOnSide = IsLevel(m[1], m[0]) && IsLevel(m[4], m[5]);
    const bool isLevel = IsLevel(m[0], m[1]) && IsLevel(m[5], m[4]);
    if (isOnSide == isLevel || IsUpright(matrix) || !pixels.HoldsAllRows(4 * int64_t{pixels.Width()}))
        return nullptr;
    std::unique_ptr<RasterData> upright(new RasterData);
    if (!upright || !(isOnSide ? upright->AllocateRGB(pixels.Height(), pixels.Width())
                               : upright->AllocateRGB(pixels.Width(), pixels.Height())))
        return nullptr;
    upright->colourMode = pixels.colourMode;

    const float across = isOnSide ? -m[4] : m[0]; // on the page, from the first pixel to the last
    const float down = isOnSide ? -m[1] : m[5];
    CopyTurned(pixels, *upright, isOnSide, across < 0, down < 0);
    const Point2D topLeft(m[12] + std::min(across, 0.0f), m[13] - std::min(down, 0.0f));
    matrix.SetIdentity();
    matrix.Scale(std::fabs(across), std::fabs(down), 1);
    matrix.Translate(topLeft.x, topLeft.y, 0);
    return upright.release();
}

RasterData* ResamplePixels(RasterData& pixels, PointMapping& mapping, const Rect2D& before, const Rect2D& after)
{
    RasterData& original = pixels.original ? *pixels.original : pixels;
    const Lines columns = {0, before, pixels.Width()}, rows = {1, before, pixels.Height()};
    if (pixels.original && BendsBack(pixels, mapping, columns, {0, after, original.Width()}) &&
        BendsBack(pixels, mapping, rows, {1, after, original.Height()})) {
        original.AddReference();
        return &original;
    }
    if (columns.count < 1 || rows.count < 1 || !original.HoldsAllRows(int64_t{kPixelBytes} * original.Width()))
        return nullptr;

    const int32_t height = CountLines(rows, columns, mapping, after, original.Height(), pixels.rowBytes);
    const int32_t width = CountLines(columns, rows, mapping, after, original.Width(), int64_t{kPixelBytes} * height);
    std::unique_ptr<RasterData> made(new RasterData);
    if (!made || !made->AllocateLike(original, width, height) || !made->KeepOriginal(original))
        return nullptr;
    PlaceLines(*made, pixels, mapping, columns, {0, after, width});
    PlaceLines(*made, pixels, mapping, rows, {1, after, height});
    FillWithMeans(*made, original, made->placesInOriginal[0], made->placesInOriginal[1]);
    if (RasterData* const latest = original.latestResampled; latest && AreEqual(*made, *latest)) {
        latest->AddReference();
        return latest;
    }
    return original.latestResampled = made.release();
}
