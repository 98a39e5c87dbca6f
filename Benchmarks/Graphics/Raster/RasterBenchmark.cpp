/*
 * Times the turning of paths into runs: polygons and curves, filled, thin or stroked, and bundles
 * of hairlines. Each benchmark works out its points before the timed loop, and apart from
 * UnbrokenHairlines the loop then rebuilds the path from them and converts it. A Port owns the
 * paths, the run set, the stroker and the scratch pointer, so these live through all iterations of
 * one benchmark. A stroke takes one step more than a fill, since the stroker first writes an
 * outline, which is then converted like any other path. The registrations at the end supply sizes,
 * point counts and fill rules, which the functions read back by position.
 */
#include "Graphics/Raster/ScanConvert.h"
#include "Graphics/Raster/Strokes/Stroker.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <cstdlib>
#include <numbers>
#include <random>
#include <vector>

// Scan conversion and stroking alone, without painting. One iteration takes a path from its user points to its runs.

namespace {

void* Alloc(uint32_t size, void*)
{
    return std::malloc(size);
}

void Free(void* block, void*)
{
    std::free(block);
}

// The paths, the run set and the stroker are all given the address of this record, so it has to
// outlive every Port.
const PVXMemRecord kMemory = {Alloc, Free, nullptr};
constexpr PVXRect16 kScreen = {0, 0, 4000, 3000};

// What a port keeps from one drawing to the next.
struct Port {
    // The stroker's own set-up has to run before the first stroker is made, and the destructor
    // undoes the two in reverse.
    Port() : path(&kMemory, kIdentityFixedMatrix), outline(&kMemory, kIdentityFixedMatrix), runs(&kMemory)
    {
        PVXInitPathStroker();
        stroker = PVXNewPathStroker(&kMemory);
    }
    ~Port()
    {
        PVXDeletePathStroker(stroker);
        PVXCleanupPathStroker();
        PVXDeletePtr(&kMemory, scratch);
    }

    void Fill(PVXFillRule rule) { ScanConvertPath(runs, path, rule, kScreen, scratch); }
    // Outlines the current path into `outline` and leaves the result in `runs`, where Fill leaves
    // its own. `path` itself is not changed, only read as segments.
    void Stroke(int32_t join)
    {
        const PVXStrokeBlock block = {.lineWidth = 4 * kFixedOne,
                                      .cap = kRoundCap,
                                      .join = join,
                                      .miterLimit = 10 * kFixedOne,
                                      .matrix = path.Matrix(),
                                      .limit = kScreen,
                                      .output = &outline,
                                      .strokeAdjust = true,
                                      .arcsAsCurves = false,
                                      .flatness = kStrokeFlatness};
        PVXBeginStrokePath(stroker, block);
        // Drops the outline of the previous iteration. Without this the outlines would pile up and
        // each iteration would convert more than the last.
        outline.NewPath();
        StrokerInput(stroker)->Add(path.Segments(), path.SegmentCount());
        PVXEndStrokePath(stroker);
        // The outline of a stroke overlaps itself at joins and where the path crosses itself.
        // Under the nonzero rule, overlaps running the same way stay filled, where even-odd would
        // leave holes.
        ScanConvertPath(runs, outline, kNonZero, kScreen, scratch);
    }

    PVXPath path;
    PVXPath outline;
    PVXRunSet runs;
    PVXPathStroker* stroker;
    // Handed to each conversion and kept between them; the destructor gives it back through the
    // same memory record.
    void* scratch = nullptr;
};

using Points = std::vector<PVXPoint>;

// The corners lie 90 degrees apart on a circle around (size, size), whose radius is half the
// diagonal of a square with that side. For size 8 the radius is 5.66, so at angle 0 the square
// runs from 4 to 12, and at no angle does a corner come below 2.34. Coordinates thus stay
// positive.
Points TurnedRectangle(double size, double angle)
{
    Points points;
    for (int i = 0; i < 4; ++i) {
        const double at = angle + (i + 0.5) * std::numbers::pi / 2;
        const double radius = size / std::numbers::sqrt2;
        points.push_back(
            {FixedFromDouble(size + radius * std::cos(at)), FixedFromDouble(size + radius * std::sin(at))});
    }
    return points;
}

// The fixed seed gives the same points on each run with the same library, so timings can be
// compared. Coordinates lie between 10 and 10 + size.
Points RandomPoints(int count, double size)
{
    std::mt19937 random(7);
    std::uniform_real_distribution<double> coordinate(0, size);
    Points points;
    for (int i = 0; i < count; ++i) {
        const double x = coordinate(random);
        points.push_back({FixedFromDouble(10 + x), FixedFromDouble(10 + coordinate(random))});
    }
    return points;
}

// Needs at least one point, as the first is read unchecked. NewPath removes the polygon of the
// previous iteration.
void DrawPolygon(PVXPath& path, const Points& points)
{
    path.NewPath();
    path.MoveTo(points[0]);
    for (size_t i = 1; i < points.size(); ++i)
        path.LineTo(points[i]);
    path.ClosePath();
}

// 200 curves around a wavy circle.
Points CurvePoints(double size)
{
    // One starting point and three more for each curve make 601. The angle makes one full turn,
    // while the radius swings between 0.6 and 1.0 of half the size: 76.8 to 128 for size 256. The
    // last point has another radius than the first, so ClosePath adds a short straight line.
    Points points;
    for (int i = 0; i <= 600; ++i) {
        const double angle = i * std::numbers::pi / 300, radius = size / 2 * (0.8 + 0.2 * std::sin(i / 3.0));
        points.push_back({FixedFromDouble(size / 2 + radius * std::cos(angle)),
                          FixedFromDouble(size / 2 + radius * std::sin(angle))});
    }
    return points;
}

void DrawCurves(PVXPath& path, const Points& points)
{
    path.NewPath();
    path.MoveTo(points[0]);
    // Each curve starts where the last one ended and takes three points. With 601 points the last
    // step has i = 598 and uses points 598 to 600.
    for (size_t i = 1; i + 2 < points.size(); i += 3)
        path.CurveTo(points[i], points[i + 1], points[i + 2]);
    path.ClosePath();
}

void FillPolygon(benchmark::State& state, const Points& points, PVXFillRule rule)
{
    Port port;
    for (auto _ : state) {
        DrawPolygon(port.path, points);
        port.Fill(rule);
        // Using the result keeps the compiler from dropping work that nothing else reads.
        benchmark::DoNotOptimize(port.runs.Runs().size);
    }
}

void StrokePolygon(benchmark::State& state, const Points& points)
{
    Port port;
    for (auto _ : state) {
        DrawPolygon(port.path, points);
        port.Stroke(kRoundJoin);
        benchmark::DoNotOptimize(port.runs.Runs().size);
    }
}

void FillStraightRectangle(benchmark::State& state)
{
    // The argument counts whole units, so all four edges fall on whole coordinates, unlike those
    // of the turned rectangle.
    const Fixed size = Fixed(state.range(0)) * kFixedOne;
    FillPolygon(state, {{0, 0}, {size, 0}, {size, size}, {0, size}}, kNonZero);
}

void FillTurnedRectangle(benchmark::State& state)
{
    FillPolygon(state, TurnedRectangle(double(state.range(0)), 0.3), kNonZero);
}

void FillRandomPolygon(benchmark::State& state)
{
    // The positions follow the lists given at registration: size, number of points, fill rule.
    FillPolygon(state, RandomPoints(int(state.range(1)), double(state.range(0))), PVXFillRule(state.range(2)));
}

// Shared by FillCurves and ThinCurves, which differ only in the rule, so their times can be set
// side by side.
void PaintCurves(benchmark::State& state, PVXFillRule rule)
{
    const Points points = CurvePoints(double(state.range(0)));
    Port port;
    for (auto _ : state) {
        DrawCurves(port.path, points);
        port.Fill(rule);
        benchmark::DoNotOptimize(port.runs.Runs().size);
    }
}

void FillCurves(benchmark::State& state)
{
    PaintCurves(state, kNonZero);
}

void ThinCurves(benchmark::State& state)
{
    PaintCurves(state, kThinLines);
}

void StrokeTurnedRectangle(benchmark::State& state)
{
    StrokePolygon(state, TurnedRectangle(double(state.range(0)), 0.3));
}

void StrokeRandomPolygon(benchmark::State& state)
{
    StrokePolygon(state, RandomPoints(int(state.range(1)), double(state.range(0))));
}

void StrokeCurves(benchmark::State& state)
{
    const Points points = CurvePoints(double(state.range(0)));
    Port port;
    for (auto _ : state) {
        DrawCurves(port.path, points);
        port.Stroke(kRoundJoin);
        benchmark::DoNotOptimize(port.runs.Runs().size);
    }
}

// Each a path of its own, across a large picture.
void MillionThinLines(benchmark::State& state)
{
    const Points points = RandomPoints(1001, 2900);
    Port port;
    for (auto _ : state) {
        for (int i = 0; i < 1000000; ++i) {
            const PVXPoint from = points[size_t(i % 1000)];
            // Lines reach from 30 to the left to 30 to the right, and 0 to 46 down. As 1000, 61
            // and 47 have no common factor, a combination of start and reach would return only
            // after 2,867,000 lines, so none repeats within the million.
            const Fixed reach = (i % 61 - 30) * kFixedOne;
            port.path.NewPath();
            port.path.MoveTo(from);
            port.path.LineTo({from.x + reach, from.y + (i % 47) * kFixedOne});
            port.Fill(kThinLines);
            benchmark::DoNotOptimize(port.runs.Runs().size);
        }
    }
}

const std::vector<int64_t> kSizes = {8, 32, 128, 256};

// 500 in one path, across a window of which all or a part is painted again.
void UnbrokenHairlines(benchmark::State& state)
{
    constexpr int kLines = 500;
    constexpr double kWidth = 0.25;
    // The points lie between 10 and 1010, so an argument of 1020 shows every line and 100 only a
    // corner of them.
    const PVXRect16 shown = {0, 0, int16_t(state.range(0)), int16_t(state.range(0))};
    const Points points = RandomPoints(2 * kLines, 1000);
    Port port;
    for (int i = 0; i < kLines; ++i) {
        const PVXPoint from = points[size_t(i)], to = points[size_t(kLines + i)];
        // (-y, x) is perpendicular to the line, and `share` scales it to a length of kWidth. A
        // line of 30 across and 40 down is 50 long, so its far side is moved by (-0.2, 0.15),
        // which is 0.25 long. The two ends must differ, since the length is a divisor.
        const double x = double(to.x) - from.x, y = double(to.y) - from.y,
                     share = kWidth * kFixedOne / std::hypot(x, y);
        const Fixed dx = Fixed(-y * share), dy = Fixed(x * share);
        // There is no NewPath here on purpose: all the thin quadrilaterals gather in one path,
        // built once, and only its conversion is timed.
        port.path.MoveTo(from);
        port.path.LineTo(to);
        port.path.LineTo({to.x + dx, to.y + dy});
        port.path.LineTo({from.x + dx, from.y + dy});
        port.path.ClosePath();
    }
    for (auto _ : state) {
        ScanConvertUnbroken(port.runs, port.path, kNonZero, shown, port.scratch);
        benchmark::DoNotOptimize(port.runs.Runs().size);
    }
}

} // namespace

BENCHMARK(FillStraightRectangle)->ArgsProduct({kSizes});
BENCHMARK(FillTurnedRectangle)->ArgsProduct({kSizes});
BENCHMARK(FillRandomPolygon)->ArgsProduct({kSizes, {10, 20, 40}, {kEvenOdd, kNonZero}});
BENCHMARK(FillCurves)->ArgsProduct({kSizes});
BENCHMARK(ThinCurves)->ArgsProduct({kSizes});
BENCHMARK(StrokeTurnedRectangle)->ArgsProduct({kSizes});
BENCHMARK(StrokeRandomPolygon)->ArgsProduct({kSizes, {10, 40}});
BENCHMARK(StrokeCurves)->ArgsProduct({kSizes});
BENCHMARK(MillionThinLines)->Unit(benchmark::kMillisecond);
BENCHMARK(UnbrokenHairlines)->Arg(1020)->Arg(100)->Unit(benchmark::kMillisecond);
