/*
 * Keeps smaller copies of the pictures in some art and hands out the one that fits the size shown.
 * Follow decides which pictures have an entry, and Get makes a copy the first time a size is asked
 * for. An entry holds a reference to its original, so the address that serves as its key can't
 * pass to other pixels. Where no copy can be had, Get falls back on the picture itself.
 */
#include "App/Art/Picture/ReducedPictures.h"

#include "App/Art/Lists/ArtList.h"
#include "App/Art/Picture/MeanPixels.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Art/Picture/ReducedLines.h"
#include "App/System/Scratch.h"

#include <algorithm>
#include <new>

namespace {

constexpr int32_t kPixelBytes = 4;

// In the picture, of those of a smaller one that shows all of it.
std::vector<float> EvenEdges(int32_t length, int32_t reducedLength)
{
    std::vector<float> edges(reducedLength + 1);
    // 10 pixels reduced to 4 give 0, 2.5, 5, 7.5 and 10, so an edge may cut through a pixel.
    for (int32_t i = 0; i <= reducedLength; ++i)
        edges[i] = static_cast<float>(static_cast<double>(i) * length / reducedLength);
    return edges;
}

// In pixels. What is a little smaller than the picture loses less by passing over some pixels than by mixing all.
int32_t ReducedSide(int32_t side, double shown)
{
    constexpr double kAboutAsLong = 0.95, kRounding = 1.0 / 64;
    // Of 1000 pixels, 960 shown keep all 1000, while 940 make 940. The rounding turns 299.99 into
    // 300.
    return shown < kAboutAsLong * side ? std::max(static_cast<int32_t>(shown + kRounding), 1) : side;
}

} // namespace

RasterData* NewReducedPixels(const RasterData& pixels, int32_t width, int32_t height)
{
    std::unique_ptr<RasterData> reduced(new RasterData);
    if (pixels.bitsPerPixel != 8 * kPixelBytes || !pixels.HoldsAllRows(int64_t{kPixelBytes} * pixels.Width()) ||
        !reduced || !reduced->AllocateRGB(width, height))
        return nullptr;
    // AllocateRGB has set RGB, but CMYK has 32 bits too. Its bytes aren't the red, green and blue
    // that RestoreLines weighs.
    reduced->colourMode = pixels.colourMode;
    FillWithMeans(*reduced, pixels, EvenEdges(pixels.Width(), width).data(), EvenEdges(pixels.Height(), height).data());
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
            // Moved with its reduced copies, which needn't be made again.
            picture = std::move(known->second);
        } else {
            original->AddReference();
            picture.original.reset(original);
        }
        return 0;
    };
    for (Art* const item : art)
        item->ForEachOfType(follow, kTypeArtPath);
    // The old entries now go with the local map, and so do their references to pictures that left
    // the art.
    pictures.swap(followed);
} catch (const std::bad_alloc&) {
    // Some entries may already be moved from, so none is kept.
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
    // The one made first goes, even if it was the last drawn. So what Get returned may not outlast
    // later calls for other sizes.
    if (sizes.size() == kMostSizes)
        sizes.erase(sizes.begin());
    return *sizes.emplace_back(std::move(reduced));
} catch (const std::bad_alloc&) {
    return picture;
}
