/*
 * Describes a host raster as rows of pixels, and clears, fills, reduces and samples such pictures.
 * Emptiness is marked in the pixels themselves, by zero coverage in RGB or by four full inks, so
 * hole filling can tell gaps from drawn pixels just where the rows were cleared before drawing.
 * Reducing and sampling share one scheme for inks: weigh them by the paper that black leaves, take
 * the mean, and divide the weight out again.
 */
#include "PlugIns/Mixed/MixedPicture.h"

#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Common/RasterMemory.h"
#include "PlugIns/Interface/ZVObjectSuite.h"
#include "PlugIns/Interface/ZVServiceSuites.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr MixedPixel kAllInks = {255, 255, 255, 255}; // shading never gives it, so it stands for empty
constexpr int32_t kHoleRadius = 4;
constexpr int32_t kPixelsBetweenPolls = 1 << 18;

bool MixedIsEmptyPixel(const MixedPixel& pixel, bool rgb)
{
    return rgb ? pixel[0] == 0 : pixel == kAllInks;
}

// Of the pixels that are not empty.
struct Sum {
    void Add(const MixedPixel& pixel, bool rgb, int32_t times)
    {
        if (MixedIsEmptyPixel(pixel, rgb))
            return;
        count += times;
        bytes += WholeLevelsOf(pixel) * times;
    }

    void Add(const Sum& other, int32_t times)
    {
        count += other.count * times;
        bytes += other.bytes * times;
    }

    int32_t count;
    MixedWholeLevels bytes;
};

// `columns` are the sums over the rows within reach. A filled pixel of inks feeds those behind it, one of RGB stays
// empty.
void FillRow(const MixedPicture& picture, MixedPixel* row, Sum* columns)
{
    constexpr float kBelowFull = 0.999f;
    Sum window{};
    // Starts left of the row to gather the first columns: at x = 0 the window holds columns 0 to
    // 4, and away from the edges nine of them.
    for (int32_t x = -kHoleRadius; x < picture.width; ++x) {
        if (x + kHoleRadius < picture.width)
            window.Add(columns[x + kHoleRadius], 1);
        if (x > kHoleRadius)
            window.Add(columns[x - kHoleRadius - 1], -1);
        if (x < 0 || window.count == 0 || !MixedIsEmptyPixel(row[x], picture.rgb))
            continue;
        // Slightly less than one part of the count, so that a mean of 255 is cut to 254 and a
        // filled pixel of inks cannot look empty.
        const float factor = kBelowFull / static_cast<float>(window.count);
        for (size_t i = picture.rgb ? 1 : 0; i < row[x].size(); ++i)
            row[x][i] = static_cast<uint8_t>(static_cast<float>(window.bytes[i]) * factor);
        // A row is subtracted from the columns as it stands after filling. A pixel newly filled
        // with inks must therefore be added now, or the later subtraction would take away what was
        // never counted. One of RGB keeps zero coverage, so Add passes over it both times.
        columns[x].Add(row[x], picture.rgb, 1);
        window.Add(row[x], picture.rgb, 1);
    }
}

// Gray as RGB.
inline MixedWholeLevels MixedFetchTexel(const MixedPicture& picture, int32_t x, int32_t y)
{
    if (!picture.isGray)
        return WholeLevelsOf(picture.Row(y)[x]);
    const int32_t gray = picture.bytes[y * picture.rowBytes + x];
    return MixedWholeLevels{0, gray, gray, gray};
}

// Under black no other ink shows: in a mean, they count by what it leaves of the paper.
inline MixedLevels PaperLeft(const MixedLevels& inks)
{
    // No black weighs 256 and full black 1, so that MeanOf never divides by zero.
    const float paper = std::max(256 - inks[3], 1.f); // less lies beyond the edges
    return MixedLevels{paper, paper, paper, 1};
}

inline MixedLevels MixedWeighTexel(const MixedPicture& picture, int32_t x, int32_t y)
{
    const MixedLevels levels = LevelsOf(MixedFetchTexel(picture, x, y));
    return picture.rgb ? levels : levels * PaperLeft(levels);
}

inline MixedLevels MeanOf(const MixedPicture& picture, const MixedLevels& weighed)
{
    // Take an ink of 200 without black beside none under full black. The weighed mean is 200 * 256
    // / 2 = 25600 and the mean black 127.5, so the result is 25600 / 128.5, about 199, where a
    // plain mean would give 100.
    return picture.rgb ? weighed : weighed / PaperLeft(weighed);
}

struct Neighbours {
    int32_t first, second;
    float share; // of the second
};

// Within a pixel before the first the share is negative: the filter carries the slope on.
inline Neighbours NeighboursOf(float place, int32_t count)
{
    const float near = place > -1 ? std::min(place, static_cast<float>(count - 1)) : 0; // also when it is no number
    // The cast cuts toward zero: -0.25 gives first 0 and share -0.25, and 2.25 gives 2 and 0.25.
    // In a row of 4, place 9 is held at 3, where both neighbours are the last pixel.
    const int32_t first = std::min(static_cast<int32_t>(near), count - 1);
    return {first, std::min(first + 1, count - 1), near - static_cast<float>(first)};
}

} // namespace

MixedPicture MixedPicture::Of(ZVObject* raster)
{
    const ZVRasterTable& table = *Objects().raster;
    ZVBox2D bounds;
    uint8_t* bytes = nullptr;
    int32_t rowBytes = 0;
    int16_t colorMode = 0, bitsPerPixel = 0;
    table.RasterGetBounds(raster, &bounds);
    table.RasterGetPixels(raster, &bytes);
    table.RasterGetRowBytes(raster, &rowBytes);
    // Going by their use here, RasterGetDepth yields the colour mode and RasterGetChannels the
    // bits per pixel.
    table.RasterGetDepth(raster, &colorMode);
    table.RasterGetChannels(raster, &bitsPerPixel);
    const auto width = static_cast<int32_t>(bounds.x1 - bounds.x0),
               height = static_cast<int32_t>(bounds.y1 - bounds.y0);
    const bool isGray = colorMode == kZVGrayPixels;
    // Later code counts on a positive size: MixedFillHoles divides by the width.
    if (bitsPerPixel != (isGray ? 8 : 32) || width <= 0 || height <= 0)
        return {};
    return {bytes, rowBytes, width, height, colorMode != kZVCMYKPixels, isGray};
}

void MixedClearRows(const MixedPicture& picture, int32_t first, int32_t end)
{
    for (int32_t y = first; y < end; ++y)
        std::fill_n(picture.Row(y), picture.width, picture.rgb ? MixedPixel{} : kAllInks);
}

bool MixedFillHoles(const MixedPicture& picture)
{
    const RasterArray<Sum> columns = NewRasterArray<Sum>(picture.width);
    if (!columns)
        return false;
    const auto addRow = [&](int32_t y, int32_t times) {
        for (int32_t x = 0; y >= 0 && y < picture.height && x < picture.width; ++x)
            columns[x].Add(picture.Row(y)[x], picture.rgb, times);
    };
    // At a width of 1024 this is 257 rows. The added 1 keeps the divisor above zero for pictures
    // wider than the limit.
    const int32_t rowsBetweenPolls = 1 + kPixelsBetweenPolls / picture.width;
    // The rounds before row 0 gather the rows below it. After that, row y + 4 comes in and row y -
    // 5 goes out, and addRow passes over those outside the picture.
    for (int32_t y = -kHoleRadius; y < picture.height; ++y) {
        if (y % rowsBetweenPolls == 0 && Host<ZVProgressSuite>().TestCancel())
            return false;
        addRow(y + kHoleRadius, 1);
        addRow(y - kHoleRadius - 1, -1);
        if (y >= 0)
            FillRow(picture, picture.Row(y), columns.get());
    }
    return true;
}

void MixedReduceRow(const MixedPicture& picture, const MixedReduction& by, const MixedPicture& reduced, int32_t y)
{
    const int32_t top = y * by.down, bottom = std::min(top + by.down, picture.height);
    for (int32_t x = 0; x < reduced.width; ++x) {
        const int32_t left = x * by.across, right = std::min(left + by.across, picture.width);
        // Blocks at the far edges may be cut short: of 10 pixels reduced by 4, the third block has
        // 2, and its mean is taken over those.
        const auto count = static_cast<float>((right - left) * (bottom - top));
        MixedLevels sum = {};
        for (int32_t row = top; row < bottom; ++row) {
            for (int32_t column = left; column < right; ++column)
                sum += MixedWeighTexel(picture, column, row);
        }
        // Limited cuts fractions off, so the added half makes it round.
        reduced.Row(y)[x] = PixelOf(Limited(MeanOf(picture, sum / count) + 0.5f));
    }
}

MixedWholeLevels MixedSample(const MixedPicture& picture, float u, float v)
{
    const Neighbours across = NeighboursOf(u, picture.width), down = NeighboursOf(v, picture.height);
    const auto inRow = [&](int32_t y) {
        const MixedLevels left = MixedWeighTexel(picture, across.first, y);
        // Interpolates while the inks are still weighed; MeanOf divides the weight out once, after
        // both directions.
        return left + (MixedWeighTexel(picture, across.second, y) - left) * across.share;
    };
    const MixedLevels top = inRow(down.first);
    return Limited(MeanOf(picture, top + (inRow(down.second) - top) * down.share));
}
