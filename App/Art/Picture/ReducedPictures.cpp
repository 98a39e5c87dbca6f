#include "App/Art/Picture/ReducedPictures.h"

#include "App/Art/Lists/ArtList.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"

#include <algorithm>
#include <cstring>
#include <memory>
#include <new>
#include <span>

namespace {

constexpr int32_t kPixelBytes = 4;
using Bytes = uint8_t __attribute__((vector_size(kPixelBytes)));
using Channels = float __attribute__((vector_size(kPixelBytes * sizeof(float))));

// What becomes of the pixels of a longer row: each falls to one of the shorter one, or to that and the next.
struct Part {
    int32_t target;
    float first, second;
};

std::vector<Part> PartsOf(int32_t length, int32_t reducedLength)
{
    std::vector<Part> parts;
    parts.reserve(length);
    const double step = static_cast<double>(reducedLength) / length;
    for (int32_t i = 0; i < length; ++i) {
        const auto target = static_cast<int32_t>(i * step);
        const double first = std::min(step, target + 1 - i * step);
        parts.push_back({target, static_cast<float>(first), static_cast<float>(step - first)});
    }
    return parts;
}

void Write(std::span<const Channels> row, uint8_t* to)
{
    for (const Channels& channels : row) {
        const Bytes pixel = __builtin_convertvector(channels + 0.5f, Bytes);
        std::memcpy(to, &pixel, kPixelBytes);
        to += kPixelBytes;
    }
}

void Reduce(const RasterData& pixels, RasterData& reduced)
{
    const std::vector<Part> columns = PartsOf(pixels.Width(), reduced.Width());
    const std::vector<Part> rows = PartsOf(pixels.Height(), reduced.Height());
    const int32_t width = reduced.Width();
    std::vector<Channels> upper(width + 1), lower(width + 1); // with one for what rounding leaves to the next pixel
    for (int32_t row = 0; row < pixels.Height(); ++row) {
        const uint8_t* from = pixels.pixels + int64_t{pixels.rowBytes} * row;
        for (const Part& column : columns) {
            Bytes pixel;
            std::memcpy(&pixel, from, kPixelBytes);
            from += kPixelBytes;
            const Channels channels = __builtin_convertvector(pixel, Channels);
            const Channels first = channels * column.first, second = channels * column.second;
            upper[column.target] += first * rows[row].first;
            upper[column.target + 1] += second * rows[row].first;
            lower[column.target] += first * rows[row].second;
            lower[column.target + 1] += second * rows[row].second;
        }
        const int32_t target = rows[row].target;
        if (row + 1 == pixels.Height() || rows[row + 1].target != target) {
            Write(std::span(upper).first(width), reduced.pixels + int64_t{reduced.rowBytes} * target);
            upper.swap(lower);
            std::ranges::fill(lower, Channels{});
        }
    }
}

} // namespace

RasterData* NewReducedPixels(const RasterData& pixels, double share)
{
    const auto shorter = [share](int32_t side) { return std::max(static_cast<int32_t>(side * share), 1); };
    std::unique_ptr<RasterData> reduced(new RasterData);
    if (pixels.bitsPerPixel != 8 * kPixelBytes || !pixels.HoldsAllRows(int64_t{kPixelBytes} * pixels.Width()) ||
        !reduced || !reduced->AllocateRGB(shorter(pixels.Width()), shorter(pixels.Height())))
        return nullptr;
    reduced->colourMode = pixels.colourMode;
    Reduce(pixels, *reduced);
    return reduced.release();
}

ReducedPictures::ReducedPictures(const ArtList& art, double share)
{
    try {
        originals.reserve(art.Count());
        for (Art* const item : art) {
            RasterArt* const picture = item->GetType() == kTypeRasterArt ? static_cast<RasterArt*>(item) : nullptr;
            RasterData* const reduced =
                picture && picture->raster ? NewReducedPixels(*picture->raster, share) : nullptr;
            if (reduced)
                originals.emplace_back(picture, std::exchange(picture->raster, reduced));
        }
    } catch (const std::bad_alloc&) {
    }
}

ReducedPictures::~ReducedPictures()
{
    for (const auto& [picture, original] : originals)
        std::exchange(picture->raster, original)->Release();
}
