/*
 * Times single drawing calls: scrolling, filling, copying bitmaps, text and lines. Contexts,
 * bitmaps and pixels are prepared before the timed loop, which then repeats only the call itself
 * on the same target. Most draw into a View, a window's context on a larger surface that is
 * deleted with the View, while the monochrome buffers live in memory contexts of their own.
 */
#include "Platform/Gdi/Gdi.h"
#include "Platform/Gdi/Surface.h"

#include <benchmark/benchmark.h>

namespace {

constexpr PixelSize kView = {1000, 800};

// A window of the size of a view, part of a larger picture. With `isCovered`, another window lies on its middle.
struct View {
    // The visible region starts as the whole surface of 1920 by 1080, not just the view. Taking a
    // rectangle 200 wide and 400 high out of it leaves a region that is no longer one rectangle,
    // so drawing has to be clipped piece by piece.
    explicit View(bool isCovered = false)
    {
        PixelRegion visible = PixelRect{0, 0, 1920, 1080};
        if (isCovered)
            visible.Subtract(PixelRect{300, 300, 500, 700});
        dc = CreateSurfaceContext({std::make_shared<Surface>(PixelSize{1920, 1080}), {101, 67}, kView, visible});
        SetBkMode(dc, TRANSPARENT);
    }
    ~View() { DeleteDC(dc); }

    DeviceContext dc;
    // In the view's own coordinates, starting at 0, 0 wherever the view lies on the surface.
    const PixelRect all = RectAt({0, 0}, kView);
};

void Scroll(benchmark::State& state)
{
    const View view(state.range(0) != 0);
    // ScrollDC writes the area it uncovers into an existing region, so an empty one is made first
    // and reused by every iteration.
    const RegionHandle uncovered = CreateRectRgn(0, 0, 0, 0);
    for (auto _ : state)
        ScrollDC(view.dc, 0, -10, nullptr, uncovered);
    DeleteObject(uncovered);
}
BENCHMARK(Scroll)->ArgName("covered")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void ScrollMonochromeBuffer(benchmark::State& state)
{
    const DeviceContext dc = CreateCompatibleDC(nullptr);
    const BitmapHandle bitmap = CreateBitmap(kView.width, kView.height, 1, 1, nullptr);
    SelectObject(dc, bitmap);
    // Ten pixels are not a whole number of bytes at one bit a pixel, so the bits have to be
    // shifted as well as moved.
    for (auto _ : state)
        ScrollDC(dc, -10, 0, nullptr, nullptr);
    // The context goes first, because a bitmap can't be deleted while it is selected into one.
    DeleteDC(dc);
    DeleteObject(bitmap);
}
BENCHMARK(ScrollMonochromeBuffer)->Unit(benchmark::kMicrosecond);

void Fill(benchmark::State& state)
{
    const View view;
    for (auto _ : state)
        FillRect(view.dc, &view.all, GetStockObject(GRAY_BRUSH));
}
BENCHMARK(Fill)->Unit(benchmark::kMicrosecond);

void FillEllipse(benchmark::State& state)
{
    const View view;
    for (auto _ : state)
        Ellipse(view.dc, 0, 0, kView.width, kView.height);
}
BENCHMARK(FillEllipse)->Unit(benchmark::kMicrosecond);

void ShowMonochromeBuffer(benchmark::State& state)
{
    const View view;
    const DeviceContext dc = CreateCompatibleDC(nullptr);
    const BitmapHandle bitmap = CreateBitmap(kView.width, kView.height, 1, 1, nullptr);
    SelectObject(dc, bitmap);
    // SRCAND combines the source with what is already there, so the target is read as well as
    // written.
    for (auto _ : state)
        BitBlt(view.dc, 0, 0, kView.width, kView.height, dc, 0, 0, SRCAND);
    DeleteDC(dc);
    DeleteObject(bitmap);
}
BENCHMARK(ShowMonochromeBuffer)->Unit(benchmark::kMicrosecond);

void ShowDib(benchmark::State& state)
{
    const View view;
    const auto depth = static_cast<uint16_t>(state.range(0));
    const BITMAPINFOHEADER header = {.width = kView.width, .height = kView.height, .bitsPerPixel = depth};
    // Sized for 32 bits a pixel, which is more than enough at 24. A row of 1000 pixels is then
    // 3000 bytes, a multiple of four, so it needs no padding.
    const std::vector<uint32_t> pixels(kView.width * kView.height);
    for (auto _ : state)
        SetDIBitsToDevice(view.dc, 0, 0, kView.width, kView.height, 0, 0, 0, kView.height, pixels.data(), &header,
                          DIB_RGB_COLORS);
}
BENCHMARK(ShowDib)->ArgName("bits")->Arg(24)->Arg(32)->Unit(benchmark::kMicrosecond);

void DrawTextLine(benchmark::State& state)
{
    const View view;
    for (auto _ : state)
        TextOutA(view.dc, 100, 100, "A line of text as long as most of them are", -1);
}
BENCHMARK(DrawTextLine)->Unit(benchmark::kMicrosecond);

void DrawLines(benchmark::State& state)
{
    const View view;
    for (auto _ : state) {
        // Each iteration starts from the corner again, since LineTo leaves the position at the end
        // of the last line.
        MoveTo(view.dc, 0, 0);
        // The ends zigzag between x = 0 and x = 300, five further down each time: (0, 0), (300,
        // 5), (0, 10). The first lies where the position already is.
        for (int32_t i = 0; i < 100; ++i)
            LineTo(view.dc, i % 2 * 300, i * 5);
    }
}
BENCHMARK(DrawLines)->Unit(benchmark::kMicrosecond);

} // namespace
