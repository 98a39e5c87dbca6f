/*
 * Owns the memory of shared pixels and counts who uses them. Both ways to allocate go through
 * Allocate, and only once it succeeds do they set the bounds, row length, colors and depth that
 * sizes are worked out from. The last Release deletes the object, whose destructor runs FreeBits.
 * Resampled pixels keep their original alive by a reference, while the original knows the latest
 * of them by a plain pointer.
 */
#include "App/Art/Picture/RasterData.h"

#include "App/Art/UserInterface.h"
#include "App/Geometry/Saturate.h"

#include <algorithm>
#include <cstring>
#include <utility>

void RasterData::Release()
{
    if (--refCount == 0)
        delete this;
}

// The pixels of the largest pictures take seconds. Others are never refused: to callers that means a lack of memory.
static bool ClearUnlessCancelled(uint8_t* pixels, std::size_t size)
{
    constexpr std::size_t kBytesBetweenPolls = 64 << 20;
    // The first poll comes after 64 MiB, so 4096 by 4096 pixels of 4 bytes are cleared without
    // one.
    for (std::size_t done = 0; done < size; done += kBytesBetweenPolls) {
        if (done > 0 && userInterface->ProgressPollCancel())
            return false;
        std::memset(pixels + done, 0, std::min(kBytesBetweenPolls, size - done));
    }
    return true;
}

bool RasterData::AllocateRGB(int32_t width, int32_t height)
{
    constexpr int32_t kBytesPerPixel = 4;
    constexpr int32_t kLongestSide = 1 << 24; // a float still counts the pixels
    if (width < 1 || height < 1 || width > kLongestSide || height > kLongestSide)
        return false;
    // In 64 bits, since 30000 by 30000 pixels take 3.6 billion bytes, which Allocate must see
    // whole to refuse.
    const int64_t size = static_cast<int64_t>(width) * height * kBytesPerPixel;
    if (!Allocate(size))
        return false;
    if (!ClearUnlessCancelled(pixels, static_cast<std::size_t>(size))) {
        FreeBits();
        return false;
    }
    bounds = {0, 0, static_cast<float>(width), static_cast<float>(height)};
    rowBytes = width * kBytesPerPixel;
    colourMode = kRasterRGB;
    bitsPerPixel = 8 * kBytesPerPixel;
    return true;
}

bool RasterData::AllocateLike(const RasterData& other, int32_t width, int32_t height)
{
    const int64_t bytes = int64_t{width} * other.bitsPerPixel / 8;
    if (!Allocate(bytes * height))
        return false;
    bounds = {0, 0, static_cast<float>(width), static_cast<float>(height)};
    rowBytes = static_cast<int32_t>(bytes);
    colourMode = other.colourMode;
    bitsPerPixel = other.bitsPerPixel;
    return true;
}

bool RasterData::Allocate(int64_t size)
{
    void* const block =
        size > 0 && size <= kMostBytesOfPicture ? AllocateBlock(static_cast<std::size_t>(size)) : nullptr;
    if (!block)
        return false;
    // Only now that the new block is there, so that a failure leaves the old pixels alone. Places
    // and original go too, hence KeepOriginal has to come after the allocation.
    FreeBits();
    pixels = static_cast<uint8_t*>(block);
    return true;
}

void RasterData::FreeBits()
{
    ReleaseBlock(std::exchange(pixels, nullptr));
    for (float*& places : placesInOriginal)
        ReleaseBlock(std::exchange(places, nullptr));
    // No reference stands behind this pointer, so it must be cleared before the Release below,
    // which may delete the original.
    if (original && original->latestResampled == this)
        original->latestResampled = nullptr;
    if (original)
        std::exchange(original, nullptr)->Release();
}

void RasterData::Fill(const std::array<uint8_t, 4>& pixel)
{
    // Each step writes four bytes, so rowBytes must be a multiple of 4.
    for (std::size_t x = 0; x < static_cast<std::size_t>(rowBytes); x += pixel.size())
        std::ranges::copy(pixel, pixels + x);
    for (int32_t y = 1; y < Height(); ++y)
        std::copy_n(pixels, rowBytes, Row(y));
}

bool RasterData::KeepOriginal(RasterData& from)
{
    for (int axis = 0; axis < 2; ++axis) {
        // 4 columns have 5 edges. The bounds must be set by now.
        const std::size_t edges = static_cast<std::size_t>(axis == 0 ? Width() : Height()) + 1;
        placesInOriginal[axis] = static_cast<float*>(AllocateBlock(edges * sizeof(float)));
        if (!placesInOriginal[axis])
            return false;
    }
    from.AddReference();
    original = &from;
    return true;
}

bool RasterData::HoldsAllRows(int64_t leastRowBytes) const
{
    return rowBytes >= leastRowBytes && ByteCount() <= static_cast<int64_t>(GetBlockSize(pixels));
}

int32_t RasterData::Width() const
{
    return SaturatingInt(static_cast<double>(bounds.x1) - bounds.x0);
}

int32_t RasterData::Height() const
{
    return SaturatingInt(static_cast<double>(bounds.y1) - bounds.y0);
}

int32_t RoundAwayFromZero(double value)
{
    constexpr double kNothing = 1e-6;
    const int32_t whole = SaturatingInt(value);
    // 2.3 gives 3 and -2.3 gives -3, but 2.0000005 stays 2.
    if (value >= 0)
        return value - whole <= kNothing ? whole : SaturatingInt(value + 1);
    return whole - value <= kNothing ? whole : SaturatingInt(value - 1);
}
