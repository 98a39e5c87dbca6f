// Blends of gray levels and of indices into a colour table.

#include "Graphics/Devices/DeviceProcs.h"

#include <algorithm>

namespace {

// Calls change(i, pixel), which answers the new pixel, for each pixel that the paint covers; i counts from 0. `alpha`
// is that of all where there is no coverage.
template<int Bits, class Change>
void ChangePixels(uint8_t* imageRow, int32_t x, int32_t count, const uint8_t* coverage, uint8_t alpha, Change change)
{
    constexpr int kMask = (1 << Bits) - 1;
    for (int32_t i = 0; i < count; ++i) {
        // Pixels are packed from the top bit down. With 4 bits, x + i = 3 starts at bit 12: byte
        // 1, shift 0, its lower half.
        const int32_t bit = (x + i) * Bits;
        const int shift = 8 - Bits - (bit & 7);
        uint8_t& byte = imageRow[bit >> 3];
        const uint8_t covered = coverage ? coverage[i] : alpha;
        if (covered != 0)
            byte = uint8_t((byte & ~(kMask << shift)) | change(i, byte >> shift & kMask, covered) << shift);
    }
}

// under counts to 63, source and alpha to 255. The two weights add up to 63 and products round
// down, so the sum does not pass 255. Black over white, 63, at alpha 128 gives 125 + 0.
uint8_t Mix(const PVXProductTable& products, int under, int source, int alpha)
{
    return products[under][63 - (alpha >> 2)] + products[source >> 2][alpha >> 2];
}

template<int Bits>
void BlendGrays(const PVXDeviceWork& work, const uint8_t* colorRow, const uint8_t* coverage, uint8_t* imageRow,
                int32_t x, int32_t count)
{
    constexpr int kTopLevel = (1 << Bits) - 1;
    const PVXProductTable& products = GetProductTable();
    const PVXDeviceColorTables& colors = work.colors;
    const PVXBlendState& blend = work.blend;
    // Below 8 bits the map is entered with half the gray plus a threshold, which has room in 256
    // entries: 127 + 124 at most. Eight bits take the gray directly.
    const auto levelOf = [&](int32_t i, int gray) {
        return colors.grayMap[Bits == 8 ? gray : (gray >> 1) + blend.ditherRow[(x + i + work.ditherColumn) & 3]];
    };
    ChangePixels<Bits>(imageRow, x, count, coverage, blend.constant[4], [&](int32_t i, int level, int alpha) {
        const uint8_t source = colorRow ? colorRow[i] : blend.constant[0];
        // A full paint skips the products and their six bits of precision.
        if (alpha == 255)
            return levelOf(i, source);
        // The mix needs levels that grow towards white; grayMap turns the result back if the image
        // is reversed. A 2-bit level of 2 enters the mix as 2 * 63 / 3 = 42.
        const int white = colors.reversed ? kTopLevel - level : level;
        return levelOf(i, Mix(products, Bits == 8 ? white >> 2 : white * 63 / kTopLevel, source, alpha));
    });
}

template<int Bits>
void BlendIndices(const PVXDeviceWork& work, const uint8_t* colorRow, const uint8_t* coverage, uint8_t* imageRow,
                  int32_t x, int32_t count)
{
    const PVXProductTable& products = GetProductTable();
    const PVXBlendState& blend = work.blend;
    ChangePixels<Bits>(imageRow, x, count, coverage, blend.constant[4], [&](int32_t i, int index, int alpha) {
        // Samples and palette entries begin with a byte that is not colour; the constant begins
        // with red.
        const uint8_t* const source = colorRow ? colorRow + i * 4 + 1 : blend.constant;
        const uint8_t* const under = work.colors.palette[index] + 1;
        // Without a dither row the halved parts are looked up as they are.
        const int threshold = blend.ditherRow ? blend.ditherRow[(x + i + work.ditherColumn) & 3] : 0;
        int mixed[3];
        for (int channel = 0; channel < 3; ++channel) {
            const int value =
                alpha == 255 ? source[channel] : Mix(products, under[channel] >> 2, source[channel], alpha);
            mixed[channel] = (value >> 1) + threshold;
        }
        return work.colors.IndexOfHalved(mixed[0], mixed[1], mixed[2]);
    });
}

} // namespace

void BlendGrayRow(PVXDeviceWork* work, const uint8_t* colorRow, const uint8_t* coverage, uint8_t* imageRow, int32_t x,
                  int32_t count)
{
    // Any depth other than 8, 4 and 2 is handled as 1 bit.
    const auto blend = work->bitsPerPixel == 8   ? BlendGrays<8>
                       : work->bitsPerPixel == 4 ? BlendGrays<4>
                       : work->bitsPerPixel == 2 ? BlendGrays<2>
                                                 : BlendGrays<1>;
    blend(*work, colorRow, coverage, imageRow, x, count);
}

void BlendIndexedRGBRow(PVXDeviceWork* work, const uint8_t* colorRow, const uint8_t* coverage, uint8_t* imageRow,
                        int32_t x, int32_t count)
{
    const auto blend = work->bitsPerPixel == 8 ? BlendIndices<8> : BlendIndices<4>;
    blend(*work, colorRow, coverage, imageRow, x, count);
}
