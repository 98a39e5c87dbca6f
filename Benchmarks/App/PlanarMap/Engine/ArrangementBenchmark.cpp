/*
 * Times the planar arrangement engine on generated input: separate squares, circles, thin
 * triangles, stripes and small random faces. The benchmarks hand Run a callable, which feeds
 * outlines through the operator table that the arrangement itself offers; Run then computes the
 * result and destroys the arrangement, so setup and teardown are timed too. The results go to
 * callbacks that draw nothing and merely count the paths begun. That count is shared by the whole
 * process, so a benchmark that reports it has to set it to zero first.
 */
#include "App/PlanarMap/Engine/Arrangement.h"
#include "App/PlanarMap/Support/EngineMemory.h"
#include "Tests/App/System/MemoryGrowth.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <random>
#include <vector>

namespace {

using Polygon = std::vector<iplpnt>;

// The callbacks are plain function pointers and can capture nothing, so the count lives out here.
int64_t pathsOut = 0;

PathOperatorTable CountingTable()
{
    PathOperatorTable out{};
    out.newpath = [](PathOperatorTable*) { ++pathsOut; };
    out.moveto = out.lineto = [](PathOperatorTable*, int32_t, int32_t) {};
    out.curveto = [](PathOperatorTable*, int32_t, int32_t, int32_t, int32_t, int32_t, int32_t) {};
    out.closepath = out.openpath = out.endpath = [](PathOperatorTable*) {};
    out.extension = [](PathOperatorTable*, const int32_t*, int32_t, const char*) {};
    return out;
}

template<class Feed>
void Run(int32_t rule, int32_t flatness, Feed feed)
{
    // The arrangement is given the address of this local table, which must therefore outlive
    // ipmarrdes.
    PathOperatorTable out = CountingTable();
    PlanarArrangement* in = ipmarrcre(&out, 20480, flatness, 0, 0, rule);
    feed(in);
    ipmarrrun(in);
    ipmarrdes(in);
    // Still part of a run, so CrossingCircles takes its memory reading after this call.
    alloc1flush();
}

// The polygon needs at least one point, as the first is read unchecked. The last side is left to
// closepath: four corners give one moveto and three linetos.
void FeedPolygon(PathOperatorTable* in, const Polygon& polygon)
{
    in->newpath(in);
    in->moveto(in, polygon[0].x, polygon[0].y);
    for (std::size_t i = 1; i < polygon.size(); ++i)
        in->lineto(in, polygon[i].x, polygon[i].y);
    in->closepath(in);
    in->endpath(in);
}

void UniteSquares(int count)
{
    // Rounded up so that the grid has room for all squares: 10,000 give 100 columns, 20,000 give
    // 142. At 700 wide and 1,000 apart, neighbours keep a gap of 300 and never touch.
    const int side = int(std::ceil(std::sqrt(count)));
    Run(kRuleUnion, 50, [&](PathOperatorTable* in) {
        for (int i = 0; i < count; ++i) {
            const int32_t x = i % side * 1000, y = i / side * 1000;
            FeedPolygon(in, {{x, y}, {x + 700, y}, {x + 700, y + 700}, {x, y + 700}});
        }
    });
}

void FeedCircle(PathOperatorTable* in, int32_t x, int32_t y, int32_t r)
{
    // The usual handle length for drawing a quarter circle as one cubic curve: about 5,523 for a
    // radius of 10,000. The four curves start and end at the rightmost point, so closepath has no
    // gap to bridge.
    const int32_t k = int32_t(r * 0.5523);
    in->newpath(in);
    in->moveto(in, x + r, y);
    in->curveto(in, x + r, y + k, x + k, y + r, x, y + r);
    in->curveto(in, x - k, y + r, x - r, y + k, x - r, y);
    in->curveto(in, x - r, y - k, x - k, y - r, x, y - r);
    in->curveto(in, x + k, y - r, x + r, y - k, x + r, y);
    in->closepath(in);
    in->endpath(in);
}

} // namespace

static void SeparateSquares(benchmark::State& state)
{
    for (auto _ : state)
        UniteSquares(int(state.range(0)));
}
BENCHMARK(SeparateSquares)->Arg(10000)->Arg(20000)->Unit(benchmark::kMillisecond);

// Has a clock of its own because the ratio needs two separate times out of one iteration.
static double SecondsToUnite(int count)
{
    const auto start = std::chrono::steady_clock::now();
    UniteSquares(count);
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The time for 20,000 squares over that for 10,000, the best of each; it should stay below 2.6.
static void SeparateSquaresRatio(benchmark::State& state)
{
    // Larger than any real time, so the first measurement replaces it. The shortest time is kept
    // because other load on the machine can only lengthen one. Time that grows in step with the
    // count gives a ratio of 2.
    double few = 1e9, many = 1e9;
    for (auto _ : state) {
        few = std::min(few, SecondsToUnite(10000));
        many = std::min(many, SecondsToUnite(20000));
    }
    state.counters["ratio"] = many / few;
}
BENCHMARK(SeparateSquaresRatio)->Unit(benchmark::kMillisecond)->Iterations(10);

// 150 circles that all cross each other in two points, about 22,000 crossings.
static void CrossingCircles(benchmark::State& state)
{
    // The generator is seeded anew in each call, so all calls get the same circles. Centres lie at
    // most about 7,100,000 apart, less than two radii, so each pair crosses twice: 150 * 149 / 2
    // pairs give 22,350 crossings.
    const auto run = [] {
        std::mt19937 random(1);
        Run(kRuleFaces, 1000, [&](PathOperatorTable* in) {
            for (int i = 0; i < 150; ++i)
                FeedCircle(in, int32_t(random() % 5000000), int32_t(random() % 5000000), 10000000);
        });
    };
    state.counters["bytes left"] = double(MemoryGrowth(run));
    // Drops the paths counted by earlier benchmarks and during the memory measurement, which the
    // average below must not include.
    pathsOut = 0;
    for (auto _ : state)
        run();
    state.counters["faces"] = benchmark::Counter(double(pathsOut), benchmark::Counter::kAvgIterations);
}
BENCHMARK(CrossingCircles)->Unit(benchmark::kMillisecond);

// 1,000 circles, each around the last, that all touch in one point.
static void TouchingCircles(benchmark::State& state)
{
    for (auto _ : state)
        Run(kRuleUnion, 50, [](PathOperatorTable* in) {
            // Centre and radius grow alike, so the leftmost point is always the origin: the first
            // circle spans 0 to 20,000, the second 0 to 40,000.
            for (int32_t i = 1; i <= 1000; ++i)
                FeedCircle(in, i * 10000, 0, i * 10000);
        });
}
BENCHMARK(TouchingCircles)->Unit(benchmark::kMillisecond);

// The same square 4,000 times.
static void RepeatedSquares(benchmark::State& state)
{
    for (auto _ : state)
        Run(kRuleUnion, 50, [](PathOperatorTable* in) {
            for (int i = 0; i < 4000; ++i)
                FeedPolygon(in, {{0, 0}, {700, 0}, {700, 700}, {0, 700}});
        });
}
BENCHMARK(RepeatedSquares)->Unit(benchmark::kMillisecond);

// 4,000 thin triangles around one point.
static void Star(benchmark::State& state)
{
    // The unit of turn is a 4,000th of the full circle. A triangle reaches from i to i + 0.7,
    // which leaves 0.3 free before the next, so neighbours share the centre alone. Coordinates of
    // up to 1e8 still fit in 32 bits.
    const auto at = [](double turn) {
        const double angle = turn * 2 * M_PI / 4000;
        return iplpnt{int32_t(1e8 * std::cos(angle)), int32_t(1e8 * std::sin(angle))};
    };
    for (auto _ : state)
        Run(kRuleUnion, 50, [&](PathOperatorTable* in) {
            for (int i = 0; i < 4000; ++i)
                FeedPolygon(in, {{0, 0}, at(i), at(i + 0.7)});
        });
}
BENCHMARK(Star)->Unit(benchmark::kMillisecond);

// A hatching: 5,000 thin slanted stripes side by side, whose boxes all overlap.
static void Stripes(benchmark::State& state)
{
    for (auto _ : state)
        Run(kRuleUnion, 50, [](PathOperatorTable* in) {
            for (int i = 0; i < 5000; ++i) {
                // Stripes are 500 wide and 1,000 apart, so they never meet. Their boxes do: the
                // last one starts at 4,999,000, while the first one's box extends to 8,000,500.
                const int32_t x = i * 1000;
                FeedPolygon(in, {{x, 0}, {x + 500, 0}, {x + 8000500, 5000000}, {x + 8000000, 5000000}});
            }
        });
}
BENCHMARK(Stripes)->Unit(benchmark::kMillisecond);

// 1,000 triangles with one corner in common, each a little larger than the last: their edges overlap.
static void OverlappingEdges(benchmark::State& state)
{
    for (auto _ : state)
        Run(kRuleUnion, 50, [](PathOperatorTable* in) {
            // The legs lie on the axes, so between 0 and 1,000 on either axis a thousand edges
            // coincide. The slanted sides are parallel and do not cross.
            for (int i = 1; i <= 1000; ++i)
                FeedPolygon(in, {{0, 0}, {i * 1000, 0}, {0, i * 1000}});
        });
}
BENCHMARK(OverlappingEdges)->Unit(benchmark::kMillisecond);

// What rendering asks for: 2,000 runs on two faces of eight vertices each.
static void SmallRuns(benchmark::State& state)
{
    std::mt19937 random(2);
    std::vector<Polygon> faces(4000);
    for (Polygon& face : faces) {
        const double x = random() % 2000000, y = random() % 2000000;
        for (int i = 0; i < 8; ++i) {
            // The radius varies from 1,000,000 to 1,999,999 while the angle advances by an eighth
            // of a turn, so the outline goes once around its centre without crossing itself.
            const double r = 1000000 + random() % 1000000, angle = i * 0.785398;
            face.push_back({int32_t(x + r * std::cos(angle)), int32_t(y + r * std::sin(angle))});
        }
    }
    // Takes the 4,000 faces two by two, each pair with an arrangement of its own, so creating and
    // destroying one is timed 2,000 times per iteration.
    for (auto _ : state)
        for (std::size_t i = 0; i < faces.size(); i += 2)
            Run(kRuleIntersection, 1000, [&](PathOperatorTable* in) {
                FeedPolygon(in, faces[i]);
                FeedPolygon(in, faces[i + 1]);
            });
}
BENCHMARK(SmallRuns)->Unit(benchmark::kMillisecond);
