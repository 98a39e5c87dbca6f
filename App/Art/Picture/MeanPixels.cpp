#include "App/Art/Picture/MeanPixels.h"

#include "App/Art/Picture/RasterData.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <span>
#include <vector>

namespace {

constexpr int32_t kPixelBytes = 4;
using Bytes = uint8_t __attribute__((vector_size(kPixelBytes)));
using Channels = float __attribute__((vector_size(kPixelBytes * sizeof(float))));

// What one pixel is made of in a row or a column, and how much each counts. A piece as long as a pixel that lies
// between two of them mixes both.
struct Piece {
    Piece(double start, double end, int32_t count)
    {
        start = std::min(start, count - 1.0);
        end = std::min(std::max(end, start + 1), static_cast<double>(count));
        first = static_cast<int32_t>(start);
        last = static_cast<int32_t>(std::ceil(end)) - 1;
        share = static_cast<float>(1 / (end - start));
        firstShare = static_cast<float>(std::min(first + 1.0, end) - start) * share;
        lastShare = static_cast<float>(end - last) * share;
    }

    float ShareOf(int32_t pixel) const { return pixel == first ? firstShare : pixel == last ? lastShare : share; }

    int32_t first, last;
    float share, firstShare, lastShare;
};

std::vector<Piece> PiecesBetween(const float* edges, int32_t count, int32_t sourceCount)
{
    std::vector<Piece> pieces;
    pieces.reserve(count);
    for (int32_t i = 0; i < count; ++i)
        pieces.emplace_back(edges[i], edges[i + 1], sourceCount);
    return pieces;
}

// Under black no other ink shows: in a mean, they count by what it leaves of the paper.
Channels PaperLeft(const Channels& inks)
{
    const float paper = 256 - inks[3];
    return Channels{paper, paper, paper, 1};
}

// The rows of a piece are added up first, column by column.
void AddRow(std::span<Channels> sums, const uint8_t* row, float share, bool isOfInks)
{
    for (Channels& sum : sums) {
        Bytes pixel;
        std::memcpy(&pixel, row, kPixelBytes);
        const Channels levels = __builtin_convertvector(pixel, Channels);
        sum += (isOfInks ? levels * PaperLeft(levels) : levels) * share;
        row += kPixelBytes;
    }
}

void WriteRow(std::span<const Channels> sums, std::span<const Piece> columns, uint8_t* to, bool isOfInks)
{
    for (const Piece& column : columns) {
        Channels sum = {};
        for (int32_t x = column.first; x <= column.last; ++x)
            sum += sums[x] * column.ShareOf(x);
        const Channels mean = (isOfInks ? sum / PaperLeft(sum) : sum) + 0.5f;
        const Bytes pixel = __builtin_convertvector(mean < 255 ? mean : 255, Bytes); // rounding may exceed it
        std::memcpy(to, &pixel, kPixelBytes);
        to += kPixelBytes;
    }
}

} // namespace

void FillWithMeans(RasterData& pixels, const RasterData& source, const float* columns, const float* rows)
{
    const std::vector<Piece> across = PiecesBetween(columns, pixels.Width(), source.Width());
    const std::vector<Piece> down = PiecesBetween(rows, pixels.Height(), source.Height());
    const bool isOfInks = source.colourMode == kRasterCMYK;
    std::vector<Channels> sums(source.Width());
    for (int32_t y = 0; y < pixels.Height(); ++y) {
        std::ranges::fill(sums, Channels{});
        for (int32_t row = down[y].first; row <= down[y].last; ++row)
            AddRow(sums, source.Row(row), down[y].ShareOf(row), isOfInks);
        WriteRow(sums, across, pixels.Row(y), isOfInks);
    }
}
