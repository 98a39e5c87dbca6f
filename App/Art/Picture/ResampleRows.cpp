#include "App/Art/Picture/ResampleRows.h"

#include "App/Art/Picture/RasterData.h"
#include "App/Art/PointMapping.h"
#include "App/Geometry/Matrix4.h"

#include <algorithm>
#include <cmath>
#include <memory>

namespace {

constexpr double kSameRow = 0.25; // places closer than this, in rows, are one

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

// The rows of a picture, counted from the top of its bounds.
struct Rows {
    Point2D EdgeOf(int32_t row) const { return {bounds.x0, static_cast<float>(bounds.y1 - row * Height() / count)}; }
    double PlaceOf(const Point2D& point) const { return (static_cast<double>(bounds.y1) - point.y) * count / Height(); }
    double Width() const { return static_cast<double>(bounds.x1) - bounds.x0; }
    double Height() const { return static_cast<double>(bounds.y1) - bounds.y0; }

    Rect2D bounds;
    int32_t count;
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

// Where the upper edge of a row comes from, in rows of before.
double SourceOf(int32_t row, const Rows& after, PointMapping& mapping, const Rows& before)
{
    return before.PlaceOf(mapping.MapBack(after.EdgeOf(row)));
}

// A picture that reaches beyond a short patch at the end of a mesh goes on there for many times the height of what is
// seen, which would keep few of its rows. So it gets more, until none is lost where they are squeezed most. Pixels that
// are square there suffice: a picture that came with more rows, from a document, would else grow whenever it is moved.
int32_t CountRows(const RasterData& original, PointMapping& mapping, const Rows& before, const Rect2D& boundsAfter)
{
    constexpr double kMostGrowth = 8, kMostBytes = 64 << 20;
    constexpr double kMostRows = INT16_MAX; // that can be painted
    const Rows evenly = {boundsAfter, before.count};
    const auto placeOf = [&](int32_t row) {
        return std::clamp<double>(SourceOf(row, evenly, mapping, before), 0, before.count);
    };
    double widest = 1;
    for (int32_t row = 0; row < before.count; ++row)
        widest = std::max(widest, placeOf(row + 1) - placeOf(row));
    const double pixelWidth = before.Width() / original.Width() * before.count / before.Height(); // in rows
    const double wanted = before.count * std::min(widest / std::max(1.0, pixelWidth), kMostGrowth);
    const double most = std::min(kMostBytes / original.rowBytes, kMostRows);
    return std::max(original.Height(), static_cast<int32_t>(std::ceil(std::min(wanted, most))));
}

bool BendsBack(const RasterData& pixels, PointMapping& mapping, const Rows& before, const Rows& after)
{
    for (int32_t row = 0; row < before.count; ++row)
        if (!(std::fabs(after.PlaceOf(mapping.Map(before.EdgeOf(row))) - pixels.placesInOriginal[row]) < kSameRow))
            return false;
    return true;
}

void FillFromOriginal(RasterData& pixels)
{
    const int32_t rowBytes = pixels.rowBytes;
    for (int32_t row = 0; row < pixels.Height(); ++row) {
        const Between source(pixels.placesInOriginal[row], pixels.original->Height() - 1);
        const uint8_t* const upper = pixels.original->Row(source.first);
        const uint8_t* const lower = pixels.original->Row(source.second);
        uint8_t* const to = pixels.Row(row);
        for (int32_t i = 0; i < rowBytes; ++i)
            to[i] = static_cast<uint8_t>(source.Mix(upper[i], lower[i]));
    }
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

RasterData* ResampleRows(RasterData& pixels, PointMapping& mapping, const Rect2D& boundsBefore,
                         const Rect2D& boundsAfter)
{
    RasterData& original = pixels.original ? *pixels.original : pixels;
    const Rows before = {boundsBefore, pixels.Height()};
    if (pixels.original && BendsBack(pixels, mapping, before, {boundsAfter, original.Height()})) {
        original.AddReference();
        return &original;
    }
    if (before.count < 1 || !original.HoldsAllRows(0))
        return nullptr;

    const Rows after = {boundsAfter, CountRows(original, mapping, before, boundsAfter)};
    std::unique_ptr<RasterData> made(new RasterData);
    if (!made || !made->AllocateLike(original, after.count) || !made->KeepOriginal(original))
        return nullptr;
    const auto inOriginal = [&](int32_t row) { return pixels.original ? pixels.placesInOriginal[row] : row; };
    for (int32_t row = 0; row <= after.count; ++row) {
        const Between source(SourceOf(row, after, mapping, before), before.count);
        made->placesInOriginal[row] =
            static_cast<float>(source.Mix(inOriginal(source.first), inOriginal(source.second)));
    }
    FillFromOriginal(*made);
    return made.release();
}
