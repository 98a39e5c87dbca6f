/*
 * Asks the host for the raster to be exported, checks that its measures can be used, and keeps
 * them with a pointer to the host's pixels. Fetch must have succeeded before the pixels are read
 * or ResolutionRecord is called.
 */
#include "PlugIns/Common/FormatShell/ExportedPicture.h"

#include "PlugIns/Common/FormatShell/FormatErrors.h"
#include "PlugIns/Common/FormatShell/ImportedPicture.h"
#include "PlugIns/Common/HostSuites.h"

#include <algorithm>

KVErr ExportedPicture::Fetch(uint32_t longestSide)
{
    ZVObject* art = nullptr;
    if (const KVErr error = Host<LMArtSuite>().GetInsertionGroup(nullptr, &art))
        return error;
    const ZVRasterTable& raster = *Objects().raster;
    ZVBox2D bounds;
    int32_t pixelsPerInch = 0;
    raster.RasterGetBounds(art, &bounds);
    raster.RasterGetPixels(art, &pixels);
    raster.RasterGetRowBytes(art, &rowBytes);
    raster.RasterGetResolution(art, &pixelsPerInch);

    const float across = bounds.x1 - bounds.x0, down = bounds.y1 - bounds.y0;
    // The negated comparison also turns away bounds that are NaN.
    if (!pixels || !(across >= 1 && down >= 1))
        return kLMBadParameter;
    if (std::max(across, down) > longestSide)
        return kLMTooLarge;
    width = static_cast<uint32_t>(across);
    height = static_cast<uint32_t>(down);
    resolution = std::clamp<int32_t>(pixelsPerInch, 1, INT16_MAX);
    // Computed in 64 bits, so that a great width can't overflow. It also excludes a negative
    // rowBytes, which Red would multiply as an unsigned number.
    return rowBytes >= int64_t{width} * kPixelBytes ? kKVNoError : kLMBadParameter;
}

FieldWriter ExportedPicture::ResolutionRecord(std::endian order) const
{
    constexpr uint16_t kInches = 1; // the unit of the resolution, and that in which the side is shown
    FieldWriter direction(order);
    direction.Long(resolution * kFixedOne).Short(kInches).Short(kInches);
    // One direction takes 4 + 2 + 2 bytes. The copy keeps Append from reading the vector it
    // extends.
    return FieldWriter(direction).Append(direction);
}
