#include "App/Art/Picture/ReducedPictures.h"

#include "App/Art/Lists/ArtList.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Art/Picture/ReducedLines.h"
#include "App/System/Scratch.h"

#include <algorithm>
#include <cstring>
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

// Under black no other ink shows: in a mean, they count by what it leaves of the paper.
Channels PaperLeft(const Channels& inks)
{
    const float paper = 256 - inks[3];
    return Channels{paper, paper, paper, 1};
}

// The rows that fall to one of the reduced picture are added up first, column by column.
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

void WriteRow(std::span<const Channels> sums, std::span<const Part> columns, uint8_t* to, bool isOfInks)
{
    Channels sum = {};
    for (size_t i = 0; i < sums.size(); ++i) {
        sum += sums[i] * columns[i].first;
        if (i + 1 < sums.size() && columns[i + 1].target == columns[i].target)
            continue;
        const Channels mean = (isOfInks ? sum / PaperLeft(sum) : sum) + 0.5f;
        const Bytes pixel = __builtin_convertvector(mean < 255 ? mean : 255, Bytes); // rounding may exceed it
        std::memcpy(to, &pixel, kPixelBytes);
        to += kPixelBytes;
        sum = sums[i] * columns[i].second;
    }
}

void Reduce(const RasterData& pixels, RasterData& reduced)
{
    const std::vector<Part> columns = PartsOf(pixels.Width(), reduced.Width());
    const std::vector<Part> rows = PartsOf(pixels.Height(), reduced.Height());
    const bool isOfInks = pixels.colourMode == kRasterCMYK;
    std::vector<Channels> upper(pixels.Width()), lower(pixels.Width());
    for (int32_t row = 0; row < pixels.Height(); ++row) {
        const uint8_t* const from = pixels.Row(row);
        const auto [target, first, second] = rows[row];
        AddRow(upper, from, first, isOfInks);
        if (second > 0)
            AddRow(lower, from, second, isOfInks);
        if (row + 1 == pixels.Height() || rows[row + 1].target != target) {
            WriteRow(upper, columns, reduced.Row(target), isOfInks);
            upper.swap(lower);
            std::ranges::fill(lower, Channels{});
        }
    }
}

// In pixels. What is a little smaller than the picture loses less by passing over some pixels than by mixing all.
int32_t ReducedSide(int32_t side, double shown)
{
    constexpr double kAboutAsLong = 0.95, kRounding = 1.0 / 64;
    return shown < kAboutAsLong * side ? std::max(static_cast<int32_t>(shown + kRounding), 1) : side;
}

} // namespace

RasterData* NewReducedPixels(const RasterData& pixels, int32_t width, int32_t height)
{
    std::unique_ptr<RasterData> reduced(new RasterData);
    if (pixels.bitsPerPixel != 8 * kPixelBytes || !pixels.HoldsAllRows(int64_t{kPixelBytes} * pixels.Width()) ||
        !reduced || !reduced->AllocateRGB(width, height))
        return nullptr;
    reduced->colourMode = pixels.colourMode;
    Reduce(pixels, *reduced);
    if (pixels.colourMode == kRasterRGB)
        RestoreLines(pixels, *reduced);
    return reduced.release();
}

void ReducedPictures::Release::operator()(RasterData* data) const
{
    data->Release();
}

void ReducedPictures::Follow(const ArtList& art)
try {
    std::unordered_map<const RasterData*, Picture> followed;
    const auto follow = [&](Art& item) {
        RasterData* const original = item.GetType() == kTypeRasterArt ? static_cast<RasterArt&>(item).raster : nullptr;
        if (!original || followed.contains(original))
            return 0;
        Picture& picture = followed[original];
        if (const auto known = pictures.find(original); known != pictures.end()) {
            picture = std::move(known->second);
        } else {
            original->AddReference();
            picture.original.reset(original);
        }
        return 0;
    };
    for (Art* const item : art)
        item->ForEachOfType(follow, kTypeArtPath);
    pictures.swap(followed);
} catch (const std::bad_alloc&) {
    pictures.clear();
}

const RasterData& ReducedPictures::Get(const RasterData& picture, const Point2D& shown)
try {
    constexpr size_t kMostSizes = 4; // of one picture in several places
    const int32_t width = ReducedSide(picture.Width(), shown.x), height = ReducedSide(picture.Height(), shown.y);
    const auto found = pictures.find(&picture);
    if (found == pictures.end() || (width == picture.Width() && height == picture.Height()))
        return picture;

    std::vector<Reference>& sizes = found->second.reduced;
    const auto hasSize = [=](const Reference& one) { return one->Width() == width && one->Height() == height; };
    if (const auto known = std::ranges::find_if(sizes, hasSize); known != sizes.end())
        return **known;
    const ScratchSuspension lasting;
    Reference reduced(NewReducedPixels(picture, width, height));
    if (!reduced)
        return picture;
    if (sizes.size() == kMostSizes)
        sizes.erase(sizes.begin());
    return *sizes.emplace_back(std::move(reduced));
} catch (const std::bad_alloc&) {
    return picture;
}
