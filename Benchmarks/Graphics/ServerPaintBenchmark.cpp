// Images, masks and half-opaque fills on a raster device.

#include "Graphics/Devices/DeviceProcs.h"
#include "Graphics/Images/ImageServer.h"
#include "Graphics/LibraryMemory.h"
#include "Graphics/PVX.h"
#include "Tests/Graphics/Devices/TurnedMatrix.h"

#include <benchmark/benchmark.h>
#include <cmath>
#include <vector>

namespace {

// A 32-bit image, blue first as the screens have it, and what a paint takes.
struct Canvas {
    // The image points into `pixels` and the device is given the address of `image`, so `pixels`
    // must keep its size and a Canvas must not be copied. PVXInit comes before the device is made,
    // and the destructor takes the two down in reverse.
    Canvas(int width, int height) : pixels(size_t(width) * height * 4, 0xA0)
    {
        PVXInit();
        image.bounds = {0, 0, int16_t(width), int16_t(height)};
        image.base = pixels.data();
        image.rowBytes = uint32_t(width) * 4;
        image.colorSpace = kPVXRGB | kPVXLittleEndian;
        image.bitsPerPixel = 32;
        device = PVXNewRasterDev(&kLibraryMemory, &image, false);
        clip.SetRectangle(image.bounds);
    }
    ~Canvas()
    {
        PVXDeleteRasterDev(device);
        PVXCleanup();
    }
    // Paints `shape`, clipped to the whole canvas. The solid colour is passed in every case, also
    // when a server supplies the colours.
    void Paint(const PVXRunArray& shape, Fixed alpha, PVXServer* colors = nullptr, PVXServer* mask = nullptr)
    {
        const PVXColor color = {"", kFixedOne, kPVXRGB, 0, {0xFFFF, 0x4000, 0x2000, 0}, kFixedOne};
        const PVXPoint16 origin = {0, 0};
        device->paintProc(device, &shape, &clip, &alpha, nullptr, mask, colors, &origin, &color, nullptr, 0,
                          &gIdentityMatrix);
        // Makes the compiler assume that the pixels are read, so the writes can't be dropped or
        // moved out of the iteration.
        benchmark::ClobberMemory();
    }

    std::vector<uint8_t> pixels;
    PVXImageRecord image = {};
    PVXRasterDevice* device;
    PVXRunArray clip;
};

void FillSquares(benchmark::State& state, Fixed alpha)
{
    Canvas canvas(512, 512);
    const int16_t size = int16_t(state.range(0));
    PVXRunArray square;
    // The left edge is at an odd column, so rows don't begin on a multiple of four pixels. The
    // largest square ends at column 357 and row 306, inside the canvas.
    square.SetRectangle({101, 50, int16_t(101 + size), int16_t(50 + size)});
    for (auto _ : state)
        canvas.Paint(square, alpha);
    state.SetItemsProcessed(state.iterations());
}

void DrawImage(benchmark::State& state, uint32_t colorSpace, int bits, double scale, double degrees, Fixed alpha)
{
    Canvas canvas(4000, 3000);
    // Rows are packed without padding: 9000 bytes each at 24 bits, 12000 at 32. The buffer and
    // rowBytes have to agree on this.
    std::vector<uint8_t> pixels(size_t(3000) * 2500 * bits / 8, 0x55);
    PVXImageRecord image = {};
    image.bounds = {0, 0, 3000, 2500};
    image.base = pixels.data();
    image.rowBytes = uint32_t(3000 * bits / 8);
    image.colorSpace = uint16_t(colorSpace);
    image.bitsPerPixel = int16_t(bits);
    // Made once, so its set-up is not timed. The last two numbers given to the matrix grow with
    // the angle: 800 and -400 at 20 degrees, both zero when unturned.
    PVXServer* server =
        NewImageServer(&kLibraryMemory, image, TurnedMatrix(scale, degrees, degrees * 40, -degrees * 20), nullptr, 0);
    for (auto _ : state)
        canvas.Paint(canvas.clip, alpha, server);
    // Released while the source pixels and the canvas still exist; both go only when the function
    // returns.
    server->Release(server);
    // Counts the pixels of the whole canvas, 12 million a paint, even where the turned image
    // leaves some uncovered.
    state.SetItemsProcessed(state.iterations() * 4000 * 3000);
}

void FillThroughMask(benchmark::State& state)
{
    Canvas canvas(1000, 1000);
    std::vector<uint8_t> pixels(1000 * 1000);
    // A ramp that rises by 7 every 16 pixels and wraps at 256: pixel 585 gives 255 and pixel 586
    // gives 0. Rows are 1000 long, so the ramp starts at another value on the next row.
    for (size_t i = 0; i < pixels.size(); ++i)
        pixels[i] = uint8_t(i * 7 >> 4);
    PVXImageRecord image = {};
    image.bounds = {0, 0, 1000, 1000};
    image.base = pixels.data();
    image.rowBytes = 1000;
    image.bitsPerPixel = 8;
    PVXServer* server = NewImageServer(&kLibraryMemory, image, TurnedMatrix(1, 0, 0, 0), nullptr, 0);
    for (auto _ : state)
        canvas.Paint(canvas.clip, kFixedOne, nullptr, server);
    server->Release(server);
    state.SetItemsProcessed(state.iterations() * 1000 * 1000);
}

} // namespace

BENCHMARK_CAPTURE(FillSquares, Opaque, kFixedOne)->Arg(8)->Arg(32)->Arg(128)->Arg(256);
BENCHMARK_CAPTURE(FillSquares, HalfOpaque, kFixedHalf)->Arg(8)->Arg(32)->Arg(128)->Arg(256);
BENCHMARK_CAPTURE(DrawImage, Plain, kPVXRGB, 24, 1, 0, kFixedOne)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawImage, Scaled, kPVXRGB, 24, 1.3, 0, kFixedOne)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawImage, ScaledAndTurned, kPVXRGB, 24, 1.5, 20, kFixedOne)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawImage, QuarterTurn, kPVXRGB, 24, 1.5, 90, kFixedOne)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(DrawImage, HalfOpaque, kPVXRGB, 24, 1.5, 20, kFixedHalf)->Unit(benchmark::kMillisecond);
// The alpha samples come from the same fill of 0x55 as the colours, so the picture is about a
// third opaque, 85 of 255.
BENCHMARK_CAPTURE(DrawImage, WithAlpha, kPVXRGB | kPVXHasAlpha, 32, 1.5, 20, kFixedOne)->Unit(benchmark::kMillisecond);
BENCHMARK(FillThroughMask)->Unit(benchmark::kMillisecond);
