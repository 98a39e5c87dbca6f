// Half-transparent fills of 32-bit pixels, run by run: a paint's words are worked out once.

#include "Graphics/Devices/DeviceProcs.h"
#include "Graphics/Devices/PartFactors.h"
#include "Graphics/Devices/PixelFill.h"

namespace {

using EightPixels = PVXVector;
using FourPixels = uint32_t __attribute__((vector_size(16)));
using EightPixelsHalves = uint16_t __attribute__((vector_size(32)));
using FourPixelsHalves = uint16_t __attribute__((vector_size(16)));

template<class Halves, class Pixels>
PVX_INLINE void Blend(Pixels& pixels, const PVXSolidBlend& solid)
{
    Pixels mixed = pixels;
    TakeParts(mixed, (Halves)(Pixels{} + solid.stays));
    mixed += solid.comes;
    const Pixels white = (Pixels)((pixels & solid.colors) == solid.colors);
    mixed = (mixed & ~white) | (white & solid.onWhite);
    pixels = (mixed & solid.colors) | (pixels & ~solid.colors);
}

template<class Halves, class Pixels>
PVX_INLINE void BlendAt(uint8_t* at, const PVXSolidBlend& solid)
{
    Pixels pixels;
    std::memcpy(&pixels, at, sizeof pixels);
    Blend<Halves>(pixels, solid);
    std::memcpy(at, &pixels, sizeof pixels);
}

PVX_INLINE void BlendRun(uint8_t* at, int32_t count, const PVXSolidBlend& solid)
{
    for (; count >= 8; count -= 8, at += 32)
        BlendAt<EightPixelsHalves, EightPixels>(at, solid);
    if (count >= 4) {
        BlendAt<FourPixelsHalves, FourPixels>(at, solid);
        count -= 4;
        at += 16;
    }
    for (; count > 0; --count, at += 4) {
        FourPixels pixel = {LoadWord<uint32_t>(at)};
        Blend<FourPixelsHalves>(pixel, solid);
        StoreWord(at, pixel[0]);
    }
}

} // namespace

PVX_FOR_WIDE_VECTORS bool RunFillBlended(PVXRasterDevice* device, const int16_t* runRow, int32_t rowCount)
{
    PVXDeviceWork& work = *device->work;
    const PVXSolidBlend solid = work.blend.solid;
    for (; rowCount > 0; --rowCount, work.NextRow()) {
        const int16_t* run = runRow + 1;
        for (int32_t runs = runRow[0]; runs > 0; --runs, run += 2) {
            const PVXDeviceWork::Span span = work.InsideImage(run);
            BlendRun(work.rowPointer + span.first * 4, span.end - span.first, solid);
        }
    }
    return true;
}
