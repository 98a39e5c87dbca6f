/*
 * Times the painting of shapes, pages of artwork, images, lines, display lists and patterns into
 * memory. A Canvas owns the pixels and the port that paints into them, and a Shape holds points
 * already converted, so the rounds measure the library and not the trigonometry. Tables of shapes
 * and of paints are combined into benchmarks by the initializer at the end, which runs before
 * main. Lists and patterns are ports as well, and are deleted before the Canvas they are used
 * with.
 */
#include "Graphics/PVX.h"
#include "Tests/Graphics/Ports/Page.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <cstdlib>
#include <numbers>
#include <string>
#include <vector>

// How many shapes, images and lines a millisecond the library paints into 32-bit pixels.

namespace {

// Lambdas without captures turn into plain function pointers. The last argument of each is the
// null pointer at the end, which they don't need.
const PVXMemRecord kMemory = {[](uint32_t size, void*) { return std::malloc(size); },
                              [](void* block, void*) { std::free(block); }, nullptr};

// Sets up the library, a white image, a device over it and a port on the device, and takes them
// down in reverse order. The device is given the addresses of the image and its pixels, which are
// members and so outlast it.
class Canvas {
public:
    // Four bytes for each pixel, all 255.
    Canvas(int16_t width, int16_t height) : pixels(size_t(width) * height * 4, 255)
    {
        PVXInit();
        image.bounds = {0, 0, width, height};
        image.base = pixels.data();
        image.rowBytes = uint32_t(width) * 4;
        image.colorSpace = kPVXRGB;
        image.bitsPerPixel = 32;
        device = PVXNewRasterDev(&kMemory, &image, false);
        port = PVXNewRasterPort(&kMemory, 0, nullptr, device);
        PVXSetRGBColor(port, ToFixed(0.2), ToFixed(0.4), ToFixed(0.9));
    }
    ~Canvas()
    {
        // The port paints through the device, so it goes first. The pixels are freed only after
        // this body, when nothing refers to them any more.
        PVXDeletePort(port);
        PVXDeleteRasterDev(device);
        PVXCleanup();
    }
    // A copy would delete the same port and device a second time.
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;

    PVXPort* port;

private:
    std::vector<uint8_t> pixels;
    PVXImageRecord image = {};
    PVXRasterDevice* device;
};

// A path whose points are known before the clock runs. Every one is closed.
class Shape {
public:
    void MoveTo(double x, double y) { steps.push_back({PVXMoveTo, {PointAt(x, y)}}); }
    void LineTo(double x, double y) { steps.push_back({PVXLineTo, {PointAt(x, y)}}); }
    void CurveTo(double x1, double y1, double x2, double y2, double x3, double y3)
    {
        // PVXCurveTo takes three points and does not fit the pointer in Step, so null marks a
        // curve and AddTo makes the call itself.
        steps.push_back({nullptr, {PointAt(x1, y1), PointAt(x2, y2), PointAt(x3, y3)}});
    }

    // Repeats the steps on the port and closes the path, without painting it. The benchmarks call
    // it again before each fill or stroke.
    void AddTo(PVXPort* port) const
    {
        for (const Step& step : steps) {
            if (step.add)
                step.add(port, &step.points[0]);
            else
                PVXCurveTo(port, &step.points[0], &step.points[1], &step.points[2]);
        }
        PVXClosePath(port);
    }

private:
    struct Step {
        void (*add)(PVXPort* port, const PVXPoint* point); // null: a curve
        PVXPoint points[3];
    };
    std::vector<Step> steps;
};

// ---- Shapes of a size, their corner at (8, 8)

constexpr double kMargin = 8;

// A star when the step leaves corners out.
Shape Polygon(double size, int corners, int step, double turn)
{
    Shape shape;
    // The corners lie on a circle with the size as its diameter, so a polygon of 4 has the size as
    // its diagonal and covers half the area of the Rectangle of that size.
    const double centre = kMargin + size / 2;
    for (int i = 0; i < corners; ++i) {
        // With 10 corners and a step of 3 the order is 0, 3, 6, 9, 2, 5, 8, 1, 4, 7, which crosses
        // itself. The step and the number of corners must have no common factor: 6 corners with a
        // step of 2 would go round the same triangle twice.
        const double angle = turn + 2 * std::numbers::pi * i * step / corners;
        const double x = centre + std::cos(angle) * size / 2;
        const double y = centre + std::sin(angle) * size / 2;
        i == 0 ? shape.MoveTo(x, y) : shape.LineTo(x, y);
    }
    return shape;
}

Shape Rectangle(double size)
{
    Shape shape;
    shape.MoveTo(kMargin, kMargin);
    shape.LineTo(kMargin + size, kMargin);
    shape.LineTo(kMargin + size, kMargin + size);
    shape.LineTo(kMargin, kMargin + size);
    return shape;
}

Shape RoundRectangle(double size)
{
    Shape shape;
    // The pull is measured from the corner of the box, not from the end of the arc: 0.4477 is 1 -
    // 0.5523, the usual handle of a quarter circle. A size of 32 gives a radius of 8 and a pull of
    // 3.58.
    const double near = kMargin, far = kMargin + size, radius = size / 4, pull = radius * 0.4477;
    shape.MoveTo(near + radius, near);
    shape.LineTo(far - radius, near);
    shape.CurveTo(far - pull, near, far, near + pull, far, near + radius);
    shape.LineTo(far, far - radius);
    shape.CurveTo(far, far - pull, far - pull, far, far - radius, far);
    shape.LineTo(near + radius, far);
    shape.CurveTo(near + pull, far, near, far - pull, near, far - radius);
    shape.LineTo(near, near + radius);
    shape.CurveTo(near, near + pull, near + pull, near, near + radius, near);
    return shape;
}

// One path that goes round its centre seven times in 200 curves, and so crosses itself often.
Shape Curves(double size)
{
    constexpr int kCurves = 200;
    Shape shape;
    const double centre = kMargin + size / 2;
    const auto at = [&](double step, double reach) {
        // A curve spans 7/200 of a turn, or 12.6 degrees. Step 200 is seven whole turns and comes
        // back to the start.
        const double angle = 2 * std::numbers::pi * step * 7 / kCurves;
        return std::pair(centre + std::cos(angle) * size / 2 * reach, centre + std::sin(angle) * size / 2 * reach);
    };
    const auto [x, y] = at(0, 1);
    shape.MoveTo(x, y);
    for (int i = 0; i < kCurves; ++i) {
        // The handles lie inside the circle, at 0.6 and 0.9 of its radius, so the outline dents
        // inwards between the points.
        const auto [x1, y1] = at(i + 0.3, 0.6);
        const auto [x2, y2] = at(i + 0.7, 0.9);
        const auto [x3, y3] = at(i + 1, 1);
        shape.CurveTo(x1, y1, x2, y2, x3, y3);
    }
    return shape;
}

Shape Ellipse(double size, double flatness)
{
    Shape shape;
    // The centre has the same x and y, so x serves for both. The flatness is the height as a part
    // of the width, and 1 gives a circle.
    const double x = kMargin + size / 2, a = size / 2, b = a * flatness, pull = 0.5523;
    shape.MoveTo(x + a, x);
    shape.CurveTo(x + a, x + pull * b, x + pull * a, x + b, x, x + b);
    shape.CurveTo(x - pull * a, x + b, x - a, x + pull * b, x - a, x);
    shape.CurveTo(x - a, x - pull * b, x - pull * a, x - b, x, x - b);
    shape.CurveTo(x + pull * a, x - b, x + a, x - pull * b, x + a, x);
    return shape;
}

// All take a turn, even those that ignore it, so that one table can hold them. The ellipse makes
// its flatness from it, from 0.5 to just under 1: a turn of 5 gives 5/7, of which 0.214 remains,
// and so 0.714.
constexpr Shape (*kArtwork[])(double size, double turn) = {
    [](double size, double) { return Rectangle(size); },
    [](double size, double turn) { return Polygon(size, 4, 1, turn); },
    [](double size, double) { return RoundRectangle(size); },
    [](double size, double turn) { return Polygon(size, 3, 1, turn); },
    [](double size, double turn) { return Polygon(size, 7, 1, turn); },
    [](double size, double turn) { return Ellipse(size, 0.5 + std::fmod(turn / 7, 0.5)); },
};

// PaintShapes receives a place in this table, and the name becomes the first part of the name of
// the benchmark.
constexpr struct {
    const char* name;
    Shape (*make)(double size);
} kShapes[] = {
    {"Rectangle", Rectangle},
    {"TurnedRectangle", [](double size) { return Polygon(size, 4, 1, 0.3); }},
    {"RoundRectangle", RoundRectangle},
    {"Triangle", [](double size) { return Polygon(size, 3, 1, 0.1); }},
    {"Polygon10", [](double size) { return Polygon(size, 10, 3, 0.1); }},
    {"Polygon20", [](double size) { return Polygon(size, 20, 3, 0.1); }},
    {"Polygon40", [](double size) { return Polygon(size, 40, 3, 0.1); }},
    {"Curves200", Curves},
};

// ---- Ways to paint them

void SetHalfOpacity(const Canvas& canvas)
{
    const Fixed half = kFixedHalf;
    PVXSetOpacity(canvas.port, &half);
}

void KeepThinParts(const Canvas& canvas)
{
    PVXKeepThinParts(canvas.port, 1);
}

void SetWideLines(const Canvas& canvas)
{
    PVXSetLineWidth(canvas.port, 4 * kFixedOne);
    PVXSetLineJoin(canvas.port, 1);
}

// Sets no line join, unlike SetWideLines, so the two strokes differ in more than opacity.
void SetHalfOpaqueWideLines(const Canvas& canvas)
{
    SetHalfOpacity(canvas);
    PVXSetLineWidth(canvas.port, 4 * kFixedOne);
}

// The first function runs once before the clock, to change the state of the port, and the second
// paints in each round. Paints that need no change have an empty one.
constexpr struct {
    const char* name;
    void (*prepare)(const Canvas& canvas);
    void (*paint)(PVXPort* port);
} kPaints[] = {
    {"Opaque", [](const Canvas&) {}, PVXFill},          {"OpaqueWithThinParts", KeepThinParts, PVXFill},
    {"OpaqueEvenOdd", [](const Canvas&) {}, PVXEOFill}, {"HalfOpacity", SetHalfOpacity, PVXFill},
    {"RoundStroke", SetWideLines, PVXStroke},           {"HalfOpacityStroke", SetHalfOpaqueWideLines, PVXStroke},
};

void PaintShapes(benchmark::State& state, size_t shape, size_t paint, int16_t size)
{
    // Leaves the margin on both sides: a size of 32 gets 48 by 48 pixels.
    const Canvas canvas(int16_t(size + 2 * kMargin), int16_t(size + 2 * kMargin));
    kPaints[paint].prepare(canvas);
    const Shape path = kShapes[shape].make(size);
    for (auto _ : state) {
        // The path is built anew for each paint, so its building is part of the time.
        path.AddTo(canvas.port);
        kPaints[paint].paint(canvas.port);
    }
    state.SetItemsProcessed(state.iterations());
}

constexpr int16_t kPageWidth = 4000;
constexpr int16_t kPageHeight = 3000;

// A page of artwork: 4000 shapes of 6 to 25 units.
void PaintArtwork(benchmark::State& state, double zoom, bool keepsThinParts)
{
    // 80 columns make 50 rows. At a zoom of 4 the last shape of a row ends at 79 * 12.3 * 4 + 8 +
    // 100, or about 3995, and the last row at about 2989, so the whole page just fits the canvas.
    constexpr int kCount = 4000, kColumns = 80;
    const Canvas canvas(kPageWidth, kPageHeight);
    PVXKeepThinParts(canvas.port, keepsThinParts);
    std::vector<Shape> shapes;
    for (int i = 0; i < kCount; ++i)
        shapes.push_back(kArtwork[size_t(i) % std::size(kArtwork)]((6 + i % 20) * zoom, i));
    for (auto _ : state) {
        for (int i = 0; i < kCount; ++i) {
            // Only shifts, since every shape has been made at the same corner. The steps are not
            // whole numbers, so shapes of one kind meet the pixels at different offsets.
            const PVXFixedMatrix place = {
                kFixedOne, 0, 0, kFixedOne, ToFixed(i % kColumns * 12.3 * zoom), ToFixed(i / kColumns * 14.7 * zoom)};
            PVXSetMatrix(canvas.port, &place, false);
            shapes[size_t(i)].AddTo(canvas.port);
            PVXFill(canvas.port);
        }
    }
}

void DrawTurnedImage(benchmark::State& state)
{
    const Canvas canvas(kPageWidth, kPageHeight);
    constexpr int16_t kWidth = 1000, kHeight = 800;
    std::vector<uint8_t> samples(size_t(kWidth) * kHeight * 3);
    // The conversion keeps the lowest 8 bits, so the samples run through changing values: sample
    // 37 is 259 - 256, or 3.
    for (size_t i = 0; i < samples.size(); ++i)
        samples[i] = uint8_t(i * 7);
    PVXImageRecord image = {};
    image.bounds = {0, 0, kWidth, kHeight};
    image.base = samples.data();
    image.rowBytes = kWidth * 3;
    image.colorSpace = kPVXRGB;
    image.bitsPerPixel = 24;
    // Enlarges about 2.6 times and turns by about 18 degrees. The shift of 700 makes up for the
    // 640 by which the last rows lean to the left, so the image stays within the page.
    const PVXFixedMatrix turned = {ToFixed(2.5), ToFixed(0.8), ToFixed(-0.8), ToFixed(2.5), ToFixed(700), 0};
    for (auto _ : state)
        PVXImage(canvas.port, &image, &turned, 0);
}

void StrokeAMillionLines(benchmark::State& state)
{
    const Canvas canvas(kPageWidth, kPageHeight);
    for (auto _ : state) {
        // Starts again in each round, so all rounds draw the same lines.
        uint32_t random = 1;
        // The product is meant to wrap at 32 bits. The division drops the lowest 8 bits, which
        // repeat after at most 256 numbers in a generator of this kind.
        const auto next = [&](uint32_t limit) { return (random = random * 1664525 + 1013904223) / 256 % limit; };
        for (int i = 0; i < 1000000; ++i) {
            // Starts at least 40 short of the far edges, and the line adds at most 39, so it stays
            // on the page. Braces fix the order in which next is called, x before y.
            const PVXPoint from = {int32_t(next(kPageWidth - 40)) * kFixedOne,
                                   int32_t(next(kPageHeight - 40)) * kFixedOne};
            const PVXPoint to = {from.x + int32_t(next(40)) * kFixedOne, from.y + int32_t(next(40)) * kFixedOne};
            PVXMoveTo(canvas.port, &from);
            PVXLineTo(canvas.port, &to);
            PVXStroke(canvas.port);
        }
    }
    // Counts lines and not rounds, so the rate can be read as lines a second.
    state.SetItemsProcessed(state.iterations() * 1000000);
}

// ---- Display lists and patterns

// Of 200,000 calls.
void DrawTriangles(PVXPort* port)
{
    // The gray, the move, two lines and the fill: 200,000 calls make 40,000 triangles.
    constexpr int kCallsForOne = 5;
    for (int i = 0; i < 200000 / kCallsForOne; ++i) {
        // Whole division gives the row, 200 triangles to each. They are up to 9 wide at steps of
        // 5, so neighbours overlap.
        const double x = i % 200 * 5, y = i / 200 * 5;
        const PVXPoint corners[] = {PointAt(x, y), PointAt(x + 9, y + 2), PointAt(x + 3, y + 9)};
        // The remainder keeps the gray below one while it changes from one triangle to the next.
        PVXSetGray(port, i % kFixedOne);
        PVXMoveTo(port, &corners[0]);
        PVXLineTo(port, &corners[1]);
        PVXLineTo(port, &corners[2]);
        PVXFill(port);
    }
}

void DrawDirectly(benchmark::State& state)
{
    // The same drawing without a list, to hold the times of recording and replaying against.
    const Canvas canvas(kPageWidth, kPageHeight);
    for (auto _ : state)
        DrawTriangles(canvas.port);
}

void RecordList(benchmark::State& state)
{
    for (auto _ : state) {
        // Making and deleting the list belong to the round. Nothing is painted, so no canvas is
        // needed.
        PVXPort* const list = PVXNewDisplayListPort(&kMemory, nullptr);
        DrawTriangles(list);
        PVXDeletePort(list);
    }
}

void ReplayList(benchmark::State& state)
{
    const Canvas canvas(kPageWidth, kPageHeight);
    PVXPort* const list = PVXNewDisplayListPort(&kMemory, nullptr);
    // Recorded once, off the clock, so the rounds only play it.
    DrawTriangles(list);
    for (auto _ : state)
        PVXPlayDisplayList(list, canvas.port, nullptr);
    // Comes before the end of the function, where the canvas cleans up the library.
    PVXDeletePort(list);
}

// With cells of 8 by 8, which a square of that size fills or a smaller one leaves open.
void FillWithPattern(benchmark::State& state, double square, PVXFixedMatrix matrix)
{
    const Canvas canvas(kPageWidth, kPageHeight);
    // The cell starts at the margin because Rectangle puts its corner there. A square of 8 covers
    // it, while one of 5 covers 25 of its 64 units.
    const PVXRect bounds = {ToFixed(kMargin), ToFixed(kMargin), ToFixed(kMargin + 8), ToFixed(kMargin + 8)};
    const PVXPoint step = PointAt(8, 8);
    PVXPort* const pattern = PVXNewPatternPort(&kMemory, &bounds, &step, 0);
    Rectangle(square).AddTo(pattern);
    PVXFill(pattern);
    // Reaches from 8 to 4008 both ways, and so past the right and the far edge of the canvas.
    const Shape page = Rectangle(kPageWidth);
    for (auto _ : state) {
        // Set again in each round, so the time includes what the library does to take up the
        // pattern.
        PVXSetPattern(canvas.port, pattern, &matrix, false);
        page.AddTo(canvas.port);
        PVXFill(canvas.port);
    }
    PVXDeletePort(pattern);
}

// 8 shapes, 6 paints and 4 sizes give 192 benchmarks with names such as Rectangle/Opaque/8. The
// value exists only to have this run at initialization.
const bool kRegistered = [] {
    for (size_t shape = 0; shape < std::size(kShapes); ++shape) {
        for (size_t paint = 0; paint < std::size(kPaints); ++paint) {
            for (int16_t size : {8, 32, 128, 256}) {
                const std::string name =
                    std::string(kShapes[shape].name) + "/" + kPaints[paint].name + "/" + std::to_string(size);
                benchmark::RegisterBenchmark(name.c_str(), PaintShapes, shape, paint, size);
            }
        }
    }
    // Percent in the name, but a factor for the function: 50 becomes a zoom of 0.5.
    for (const int percent : {50, 100, 400}) {
        const std::string name = "Artwork/" + std::to_string(percent);
        for (const bool keeps : {false, true})
            benchmark::RegisterBenchmark((name + (keeps ? "/WithThinParts" : "")).c_str(), PaintArtwork,
                                         percent / 100.0, keeps)
                ->Unit(benchmark::kMillisecond);
    }
    benchmark::RegisterBenchmark("TurnedImage", DrawTurnedImage)->Unit(benchmark::kMillisecond);
    benchmark::RegisterBenchmark("MillionLines", StrokeAMillionLines)->Unit(benchmark::kMillisecond);
    // A pure turn of about 37 degrees: 0.8 and 0.6 squared add up to 1, so the cells keep their
    // size.
    const PVXFixedMatrix turned = {ToFixed(0.8), ToFixed(0.6), ToFixed(-0.6), ToFixed(0.8), 0, 0};
    // Registering returns a pointer to the benchmark, through which the loop sets the unit for the
    // whole group.
    for (auto* slow : {benchmark::RegisterBenchmark("List/Direct", DrawDirectly),
                       benchmark::RegisterBenchmark("List/Record", RecordList),
                       benchmark::RegisterBenchmark("List/Replay", ReplayList),
                       benchmark::RegisterBenchmark("Pattern/Opaque", FillWithPattern, 8, kIdentityFixedMatrix),
                       benchmark::RegisterBenchmark("Pattern/Open", FillWithPattern, 5, kIdentityFixedMatrix),
                       benchmark::RegisterBenchmark("Pattern/Turned", FillWithPattern, 5, turned)})
        slow->Unit(benchmark::kMillisecond);
    return true;
}();

} // namespace
