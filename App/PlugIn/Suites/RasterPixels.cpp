/*
 * Gives a picture fresh data, allocates its pixels on demand and works out how many rows the block
 * can really hold.
 */
#include "App/PlugIn/Suites/RasterPixels.h"

#include "App/Art/Picture/RasterArt.h"

#include <algorithm>
#include <cstring>
#include <limits>

bool ResetRasterData(RasterArt& art)
{
    RasterData* const data = new RasterData;
    // The art is given the data first; only then is the reference from its creation released, or
    // the data could vanish in between.
    art.RegisterRaster(data);
    if (data)
        data->Release();
    return data;
}

bool EnsurePixels(RasterData& data, uint8_t fill)
{
    const int64_t size = data.ByteCount();
    // The size is kept in 64 bits, so one too large is refused here and not cut short.
    if (!data.pixels && data.rowBytes > 0 && size > 0 && size <= std::numeric_limits<uint32_t>::max()) {
        data.pixels = static_cast<uint8_t*>(AllocateBlock(size));
        if (data.pixels)
            std::memset(data.pixels, fill, size);
    }
    return data.pixels;
}

int32_t AllocatedRows(const RasterData& data)
{
    if (data.rowBytes <= 0)
        return 0;
    // With a height of 100, 64 bytes a row and a block of 4000 bytes, 4000 / 64 leaves 62 whole
    // rows. A negative height counts as 0.
    return std::min<int64_t>(std::max(data.Height(), 0), GetBlockSize(data.pixels) / data.rowBytes);
}
