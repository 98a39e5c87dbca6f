// Half-transparent fills of 32-bit pixels, run by run: a paint's words are worked out once.

#include "Graphics/Devices/DeviceProcs.h"
#include "Graphics/Devices/PartFactors.h"
#include "Graphics/Devices/PixelFill.h"

#ifdef __x86_64__
#include <immintrin.h>
#endif

namespace {

using EightPixels = PVXVector;
using FourPixels = uint32_t __attribute__((vector_size(16)));
using EightPixelsHalves = uint16_t __attribute__((vector_size(32)));
using FourPixelsHalves = uint16_t __attribute__((vector_size(16)));

// White is tested on the pixels as they were, and there onWhite, worked out beforehand, takes the
// place of the sum. The last step gives the pad back its old value.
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

// Takes eights, then at most one four, then up to three single pixels. A count of zero or less
// writes nothing.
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
        // The other three lanes are 0 and are not stored.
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
    const auto rowBytes = ptrdiff_t(work.rowBytes);
    for (const int16_t *run = runRow + 1, *end = NextRunRow(runRow); run < end; run += 2) {
        const PVXDeviceWork::Span span = work.InsideImage(run);
        // A run is painted down all rowCount rows before the next one begins. rowPointer stays at
        // the top row until SkipRows below, so that each run starts there.
        uint8_t* at = work.rowPointer + span.first * 4;
        for (int32_t rows = rowCount; rows > 0; --rows, at += rowBytes)
            BlendRun(at, span.end - span.first, solid);
    }
    work.SkipRows(rowCount);
    return true;
}

// ---- Sixteen pixels at a time, on processors that look 64 bytes up at once and store only those they are told to

#ifdef __x86_64__

namespace {

// Functions marked with this may only run once PickBlendedRunFill has found both features; on
// other processors their instructions would fault.
#define PVX_FOR_BYTE_TABLES __attribute__((target("avx512bw,avx512vbmi")))

class TableBlender {
public:
    // Loads 64 bytes from staysOfLevel, one for each value of six bits.
    PVX_FOR_BYTE_TABLES explicit TableBlender(const PVXSolidBlend& solid)
        : stays(_mm512_loadu_si512(solid.staysOfLevel)),
          comes(_mm512_set1_epi32(int(solid.comes))),
          onWhite(_mm512_set1_epi32(int(solid.onWhite))),
          colors(_mm512_set1_epi32(int(solid.colors))),
          colorBytes(_mm512_movepi8_mask(colors))
    {
    }

    PVX_FOR_BYTE_TABLES void BlendRun(uint8_t* at, int32_t count) const
    {
        for (; count >= kAtOnce; count -= kAtOnce, at += sizeof(__m512i))
            _mm512_storeu_si512(at, Blended(_mm512_loadu_si512(at)));
        if (count > 0) {
            // A count of 3 gives the bits 111, so pixels behind the run are neither loaded nor
            // stored.
            const auto rest = __mmask16((1 << count) - 1);
            _mm512_mask_storeu_epi32(at, rest, Blended(_mm512_maskz_loadu_epi32(rest, at)));
        }
    }

private:
    static constexpr int32_t kAtOnce = 16;

    PVX_FOR_BYTE_TABLES __m512i Blended(__m512i pixels) const
    {
        // The shift works on 16 bits and pushes two bits of one byte into the top of its
        // neighbour; the lookup reads only the low six bits of each index, so they have no effect.
        // Bytes outside colorBytes keep the pixel's value.
        const __m512i parts = _mm512_mask_permutexvar_epi8(pixels, colorBytes, _mm512_srli_epi16(pixels, 2), stays);
        const __mmask16 white = _mm512_cmpeq_epi32_mask(_mm512_and_si512(pixels, colors), colors);
        const __m512i pads = _mm512_maskz_mov_epi8(~colorBytes, pixels);
        // The 32-bit addition carries nothing from byte to byte: what stays and what comes of a
        // part is at most 255 together, and comes is 0 in the pad. White pixels take onWhite with
        // their own pad.
        return _mm512_mask_or_epi32(_mm512_add_epi32(parts, comes), white, pads, onWhite);
    }

    __m512i stays, comes, onWhite, colors;
    // One bit for each byte that is colour, taken from the top bit of the bytes in colors.
    __mmask64 colorBytes;
};

// Walks the runs as RunFillBlended does; the vectors of the paint are loaded once for all of them.
PVX_FOR_BYTE_TABLES bool RunFillBlendedByTable(PVXRasterDevice* device, const int16_t* runRow, int32_t rowCount)
{
    PVXDeviceWork& work = *device->work;
    const TableBlender blender(work.blend.solid);
    const auto rowBytes = ptrdiff_t(work.rowBytes);
    for (const int16_t *run = runRow + 1, *end = NextRunRow(runRow); run < end; run += 2) {
        const PVXDeviceWork::Span span = work.InsideImage(run);
        uint8_t* at = work.rowPointer + span.first * 4;
        for (int32_t rows = rowCount; rows > 0; --rows, at += rowBytes)
            blender.BlendRun(at, span.end - span.first);
    }
    work.SkipRows(rowCount);
    return true;
}

} // namespace

decltype(PVXRasterDevice::runFillProc) PickBlendedRunFill()
{
    const bool hasTables = __builtin_cpu_supports("avx512bw") && __builtin_cpu_supports("avx512vbmi");
    return hasTables ? RunFillBlendedByTable : RunFillBlended;
}

#else

decltype(PVXRasterDevice::runFillProc) PickBlendedRunFill()
{
    return RunFillBlended;
}

#endif
