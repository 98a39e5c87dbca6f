/*
 * Times how SolidBuilder bevels a gear outline, and how that time grows when the outline has twice
 * the segments. NewGear and NewProfile make the two paths, TimeBevel measures the Build call
 * alone, and BevelAGear keeps the shortest time for 2,000 and for 4,000 segments and reports their
 * ratio.
 */
#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Scene/Solids/SolidBuilder.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <numbers>

namespace {

constexpr int kSegments = 2000;
constexpr int kProfileCurves = 8;

// A gear whose teeth are alternately straight and curved, so that every segment gives a surface of its own.
std::unique_ptr<ArtPath> NewGear(int segments)
{
    const auto point = [segments](double step, double height) {
        // The radius grows with the number of segments, so a step along the rim stays about 19
        // long and the teeth keep their size in a larger gear.
        const double angle = -2 * std::numbers::pi * step / segments, radius = 3.0 * segments + height;
        return Point2D(static_cast<float>(radius * std::cos(angle)), static_cast<float>(radius * std::sin(angle)));
    };
    auto gear = std::make_unique<ArtPath>(point(0, 0));
    // Each pass adds a straight and a curved segment, so the number of segments must be even.
    for (int i = 0; i < segments; i += 2) {
        gear->path.AppendNew(new LineSegment2D(point(i + 1, 10)));
        // The remainder turns the last end point into step 0, so it equals the starting point
        // exactly: with 2,000 segments, the pass at 1,998 ends at 0, not 2,000.
        gear->path.AppendNew(new BezierSegment2D(point(i + 1.4, 9), point(i + 1.8, 5), point((i + 2) % segments, 0)));
    }
    return gear;
}

// Half a circle, 2 wide.
std::unique_ptr<ArtPath> NewProfile()
{
    auto profile = std::make_unique<ArtPath>(Point2D(0, 2));
    for (int i = 0; i < kProfileCurves; i++) {
        // Runs from a quarter turn down to minus a quarter turn, 22.5 degrees per curve, so the
        // first arc starts at (0, 2), where the path begins, and the last ends at (0, -2).
        const auto angle = [](int step) {
            return std::numbers::pi * (0.5 - static_cast<double>(step) / kProfileCurves);
        };
        Bezier2D arc;
        arc.SetEllipseArc(angle(i), angle(i + 1), {-2, -2, 2, 2});
        profile->path.AppendNew(new BezierSegment2D(arc));
    }
    return profile;
}

double TimeBevel(benchmark::State& state, int segments)
{
    const std::unique_ptr<ArtPath> gear = NewGear(segments), profile = NewProfile();
    SolidBuilder builder{.flags = SolidBuilder::BevelInward};
    const auto start = std::chrono::steady_clock::now();
    const std::unique_ptr<GObject> solid(builder.Build(*profile, *gear));
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    if (builder.flags & SolidBuilder::ConfirmationAsked)
        state.SkipWithError("a warning has cut the checks short");
    return time.count();
}

// A ratio far above 2 tells that the checks for crossings compare everything with everything.
void BevelAGear(benchmark::State& state)
{
    PoolsEnabled = 1;
    double single = HUGE_VAL, twice = HUGE_VAL;
    for (auto _ : state) {
        single = std::min(single, TimeBevel(state, kSegments));
        twice = std::min(twice, TimeBevel(state, 2 * kSegments));
    }
    state.counters["ms"] = single * 1e3;
    state.counters["ratio"] = twice / single;
}

} // namespace

BENCHMARK(BevelAGear)->Unit(benchmark::kMillisecond);
