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
        const Between source(pixels.placesInOriginal[row], pixels.Height() - 1);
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
    const int32_t count = pixels.Height();
    const Rows before = {boundsBefore, count}, after = {boundsAfter, count};
    if (pixels.original && BendsBack(pixels, mapping, before, after)) {
        pixels.original->AddReference();
        return pixels.original;
    }

    std::unique_ptr<RasterData> made(new RasterData);
    if (count < 1 || !made || !made->AllocateLike(pixels) ||
        !made->KeepOriginal(pixels.original ? *pixels.original : pixels))
        return nullptr;
    const auto inOriginal = [&](int32_t row) { return pixels.original ? pixels.placesInOriginal[row] : row; };
    for (int32_t row = 0; row <= count; ++row) {
        const Between source(before.PlaceOf(mapping.MapBack(after.EdgeOf(row))), count);
        made->placesInOriginal[row] =
            static_cast<float>(source.Mix(inOriginal(source.first), inOriginal(source.second)));
    }
    FillFromOriginal(*made);
    return made.release();
}
