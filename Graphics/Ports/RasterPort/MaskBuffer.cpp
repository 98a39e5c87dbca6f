/*
 * Measures and prepares masks that are one block, a run array head with its pixels behind it.
 * SizeOfMask comes first, since it widens the bounds that BeginMask must then be given along with
 * the size.
 */
#include "Graphics/Ports/RasterPort/MaskBuffer.h"

#include <algorithm>

namespace {

int32_t RowBytes(const PVXRect16& bounds, bool isAlpha)
{
    return isAlpha ? bounds.Width() : (bounds.Width() + 31) / 32 * 4;
}

} // namespace

int64_t SizeOfMask(PVXRect16& bounds, bool isAlpha)
{
    // A mask of bits 33 pixels wide grows to 64, one of alpha to 36, unless the device limit cuts
    // it short.
    const int32_t word = isAlpha ? 4 : 32; // pixels
    if (bounds.IsEmpty())
        bounds = kNoPixels; // a client's may end before they begin
    else
        bounds.x1 = int16_t(std::min(bounds.x0 + (bounds.Width() + word - 1) / word * word, kDeviceLimit));
    const int64_t pixels = int64_t(RowBytes(bounds, isAlpha)) * bounds.Height();
    const int64_t size = int64_t(sizeof(PVXRunArray)) + pixels; // more than the head of an alpha mask needs
    return size <= INT32_MAX ? size : -1;
}

void BeginMask(PVXRunArray& mask, const PVXRect16& bounds, bool isAlpha, int32_t size)
{
    std::memset(static_cast<void*>(&mask), 0, size_t(size));
    mask.kind = isAlpha ? kAlphaRuns : kBitmapRuns;
    mask.bounds = bounds;
    mask.size = size;
    // Only masks of bits keep their row bytes here; alpha rows are as long as the bounds are wide.
    if (!isAlpha)
        mask.extent = RowBytes(bounds, false);
}

int32_t MaskRowBytes(const PVXRunArray& mask)
{
    return RowBytes(mask.bounds, mask.kind == kAlphaRuns);
}
