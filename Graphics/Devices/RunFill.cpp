/*
 * Paints runs of pixels with what the paint has prepared in the device's work: eight pattern
 * words, or sixteen ready pixels where a pixel is no divisor of a word. A run row holds its number
 * of runs and then a first and an end column for each. The fills of type RunFill repeat one such
 * row over rowCount device rows and move the work's current row along, so that the next call goes
 * on below. FillRunRows32 takes a whole rectangle instead, reads a new run row for each device row
 * and leaves the work where it was.
 */
#include "Graphics/Devices/DeviceProcs.h"
#include "Graphics/Devices/PixelFill.h"

#include <algorithm>

namespace {

// The shift turns pixels into bits: with a pixelShift of 3, the span 2 to 5 becomes bits 16 to 40.
// The pattern is fetched again for each row because a dithered colour differs from row to row.
template<class Operation>
PVX_INLINE void FillPacked(PVXDeviceWork& work, const int16_t* runRow, int32_t rowCount)
{
    const int shift = work.pixelShift;
    for (; rowCount > 0; --rowCount, work.NextRow()) {
        const uint32_t pattern = work.RowPattern();
        const int16_t* run = runRow + 1;
        for (int32_t runs = runRow[0]; runs > 0; --runs, run += 2) {
            const PVXDeviceWork::Span span = work.InsideImage(run);
            if (!span.IsEmpty())
                PaintBits<Operation>(work.rowPointer, span.first << shift, span.end << shift, pattern);
        }
    }
}

// `row` must be the run row of rectangle.y0. The runs are cut to the rectangle and not to the
// image, so the rectangle has to lie inside the image.
PVX_FOR_WIDE_VECTORS void FillWordRows(const PVXDeviceWork& work, const int16_t* row, const PVXRect16& rectangle)
{
    // Adding a scalar to a zero vector puts it into each lane. One word does for all rows, since a
    // pixel of 32 bits fills it and is not dithered.
    const PVXVector solid = PVXVector{} + work.pattern[0];
    // Taking off imageX0 lets the columns of the runs index the row directly.
    uint8_t* pixels = work.RowAddress(rectangle.y0) - work.imageX0 * ptrdiff_t(sizeof(uint32_t));
    for (int32_t rows = rectangle.Height(); rows > 0; --rows, pixels += work.rowBytes) {
        const int16_t* const end = NextRunRow(row);
        for (const int16_t* run = row + 1; run < end; run += 2) {
            const ptrdiff_t x0 = std::max(run[0], rectangle.x0), x1 = std::min(run[1], rectangle.x1);
            RepeatWord(pixels + x0 * ptrdiff_t(sizeof(uint32_t)), x1 - x0, solid);
        }
        // The end of this row's runs is the count of the next row.
        row = end;
    }
}

PVX_INLINE void FillWordRectangle(PVXDeviceWork& work, const PVXDeviceWork::Span& span, int32_t rowCount)
{
    const PVXVector solid = PVXVector{} + work.pattern[0];
    const size_t rowBytes = work.rowBytes;
    uint8_t* pixels = work.rowPointer + span.first * ptrdiff_t(sizeof(uint32_t));
    const auto fill = [&](ptrdiff_t width) __attribute__((always_inline))
    {
        for (int32_t rows = rowCount; rows > 0; --rows, pixels += rowBytes)
            RepeatWord(pixels, width, solid);
    };
    // The same either way; but the compiler then knows how to store a narrow row, and decides it only once.
    if (const ptrdiff_t width = span.end - span.first; width >= 4 && width <= 8)
        fill(std::clamp<ptrdiff_t>(width, 4, 8));
    else
        fill(width);
    // The loop moved a pointer of its own, so the work has to be told about the rows that are
    // done.
    work.SkipRows(rowCount);
}

// The bytes of a colour whose pixels end at no word.
template<int PixelBytes>
void RepeatSolidPixels(const PVXDeviceWork& work, uint8_t* at, int32_t pixels)
{
    // BytePattern in SetPaint.cpp writes exactly this many pixels, and both numbers must change
    // together. A run of 40 pixels takes two full copies and one of 8.
    constexpr int32_t kPrepared = 16;
    for (; pixels >= kPrepared; pixels -= kPrepared, at += kPrepared * PixelBytes)
        std::memcpy(at, work.solidPixels, kPrepared * PixelBytes);
    std::memcpy(at, work.solidPixels, pixels * PixelBytes);
}

} // namespace

PVX_FOR_WIDE_VECTORS bool RunFillPacked(PVXRasterDevice* device, const int16_t* runRow, int32_t rowCount)
{
    PVXDeviceWork& work = *device->work;
    if (work.isXOR)
        FillPacked<InvertPixels>(work, runRow, rowCount);
    else
        FillPacked<ReplacePixels>(work, runRow, rowCount);
    return true;
}

bool RunFill24(PVXRasterDevice* device, const int16_t* runRow, int32_t rowCount)
{
    PVXDeviceWork& work = *device->work;
    for (; rowCount > 0; --rowCount, work.NextRow()) {
        const int16_t* run = runRow + 1;
        for (int32_t runs = runRow[0]; runs > 0; --runs, run += 2) {
            const PVXDeviceWork::Span span = work.InsideImage(run);
            if (span.IsEmpty())
                continue;
            // Spans count from the left edge of the image, which is where rowPointer stands.
            uint8_t* const at = work.rowPointer + span.first * work.bytesPerPixel;
            const int32_t pixels = span.end - span.first;
            if (work.isXOR)
                InvertPixels::Bytes(at, pixels * work.bytesPerPixel, ~0u);
            else if (work.bytesPerPixel == 3)
                RepeatSolidPixels<3>(work, at, pixels);
            else
                RepeatSolidPixels<5>(work, at, pixels);
        }
    }
    return true;
}

// Looks at the first run and ignores others, and has no inversion; PickRunFill therefore keeps it
// from XOR paints. The span is cut to the image once for all rows.
PVX_FOR_WIDE_VECTORS bool RunFillOneRun(PVXRasterDevice* device, const int16_t* runRow, int32_t rowCount)
{
    PVXDeviceWork& work = *device->work;
    // A row without runs has no pair of columns to read.
    const PVXDeviceWork::Span span = runRow[0] > 0 ? work.InsideImage(runRow + 1) : PVXDeviceWork::Span{0, 0};
    const int32_t first = span.first << work.pixelShift;
    const int32_t end = span.end << work.pixelShift;
    if (span.IsEmpty()) {
        work.SkipRows(rowCount);
    } else if (work.pixelShift == 5) {
        FillWordRectangle(work, span, rowCount);
    } else {
        for (; rowCount > 0; --rowCount, work.NextRow())
            PaintBits<ReplacePixels>(work.rowPointer, first, end, work.RowPattern());
    }
    return true;
}

// False means that nothing was drawn and the runs must go through runFillProc. That is also the
// answer when a paint has put another procedure there, such as the one for overprinting white.
bool FillRunRows32(PVXRasterDevice* device, const PVXRunArray& runs, const PVXRect16& rectangle)
{
    const PVXDeviceWork& work = *device->work;
    const bool isPlain = device->runFillProc == RunFillPacked || device->runFillProc == RunFillOneRun;
    if (!isPlain || work.isXOR || work.bitsPerPixel != 32)
        return false;
    FillWordRows(work, FindRunRow(runs, rectangle.y0), rectangle);
    return true;
}
