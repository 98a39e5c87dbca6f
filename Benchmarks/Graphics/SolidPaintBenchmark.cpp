// Squares of 8 to 256 pixels filled by a raster device, from the colour to the last pixel.

#include "Graphics/Devices/DeviceProcs.h"
#include "Graphics/LibraryMemory.h"
#include "Graphics/PVX.h"

#include <benchmark/benchmark.h>
#include <vector>

namespace {

// The three sets of tables are built before the device and freed after it, in reverse order. Only
// choosing the paint, filling and ending are timed.
void FillSquares(benchmark::State& state, uint32_t colorSpace, int bits, uint32_t flags, bool calibrated)
{
    InitDeviceTables();
    InitMaskTables();
    InitColorDefaults();
    constexpr int kSide = 512;
    // Four bytes a pixel whatever the depth, so one buffer and one rowBytes of 2048 serve 8, 24
    // and 32 bits; shallower rows leave their ends unused.
    std::vector<uint8_t> pixels(kSide * kSide * 4);
    const uint8_t colors[] = {0, 0, 0, 0, 0, 255, 255, 255, 0, 255, 0, 0, 0, 0, 0, 255};
    PVXImageRecord image = {};
    image.bounds = {0, 0, kSide, kSide};
    image.base = pixels.data();
    image.rowBytes = kSide * 4;
    image.colorSpace = uint16_t(colorSpace);
    image.bitsPerPixel = int16_t(bits);
    // Four entries of four bytes each, matching the 16 bytes of `colors`.
    image.colorCount = 4;
    image.colorTable = colors;
    PVXRasterDevice* device = PVXNewRasterDev(&kLibraryMemory, &image, false);
    PVXRGBCalibration calibration;
    MakeRGBCalibration(nullptr, &calibration);

    PVXColor color = {"", kFixedOne, kPVXRGB, calibrated, {0x8000, 0x4000, 0x2000, 0}, kFixedOne};
    const int16_t size = int16_t(state.range(0));
    // One span from column 101 to 101 + size. `bounds` takes its right edge from here, so the two
    // can't disagree.
    const int16_t run[] = {1, 101, int16_t(101 + size)};
    const PVXRect16 bounds = {101, 50, run[2], int16_t(50 + size)};
    const PVXPoint16 origin = {0, 0};
    for (auto _ : state) {
        // Red flips between 0x8000 and 0x8100, so no paint can simply reuse what was worked out
        // for the one just before.
        color.component[0] ^= 0x100; // another colour each time
        // The order is fixed: the paint is set, the runs are filled with it, then it is ended
        // before the next one is set.
        device->setPaintProc(device, kPVXPaintRuns, true, &color, &calibration, flags | kPVXPaintSolid, &bounds,
                             &origin);
        device->runFillProc(device, run, size);
        device->endPaintProc(device);
        benchmark::ClobberMemory();
    }
    state.SetItemsProcessed(state.iterations());
    PVXDeleteRasterDev(device);
    FreeColorDefaults();
    FreeMaskTables();
    FreeDeviceTables();
}

} // namespace

// Everything after the name goes to FillSquares behind the state: colour space, bits, flags,
// calibrated.
#define SQUARES(name, ...) BENCHMARK_CAPTURE(FillSquares, name, __VA_ARGS__)->Arg(8)->Arg(32)->Arg(128)->Arg(256)

SQUARES(Solid, kPVXRGB, 32, 0, false);
SQUARES(SolidCalibrated, kPVXRGB, 32, 0, true);
SQUARES(XOR, kPVXRGB, 32, kPVXPaintXOR, false);
SQUARES(Dithered, kPVXRGB, 8, kPVXPaintDither, false);
SQUARES(Solid24, kPVXRGB, 24, 0, false);
