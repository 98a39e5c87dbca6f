/*
 * Times how fast one grid of 100,000 small triangles, scattered through a cube of about 1000
 * units, answers a million shadow rays. The grid is built once before the timed loop, so only the
 * tracing counts.
 */
#include "Tests/PlugIns/Raster/Library/Scan/Stage.h"

#include <benchmark/benchmark.h>
#include <random>

namespace {

// From the points of a floor towards the sun, through a cloud of triangles.
void AMillionShadowRays(benchmark::State& state)
{
    constexpr int kTriangles = 100'000, kAlong = 1000;
    Stage stage(2, 2);
    stage.camera.eye = {};
    stage.Open("flags=16");
    // Starts from its default seed, so that every run traces the same cloud.
    std::minstd_rand random;
    const auto within = [&](float reach) {
        std::uniform_real_distribution<float> each(0, reach);
        return NiVector{each(random), each(random), each(random)};
    };
    std::vector<Stage::Ref> triangles(kTriangles);
    std::ranges::generate(triangles, [&] {
        const NiVector at = within(kAlong);
        return stage.Polygon({at, at + within(12), at + within(12)});
    });
    const Stage::Ref grid = stage.Container(CLASS_GRID, triangles);
    stage.Add(grid);

    const NiVector towardsTheSun = NiVecUnit({0.2f, 1, 0.1f});
    int shadowed = 0;
    for (auto _ : state) {
        // Cleared for each pass, so that the counter tells of one pass however many are run.
        shadowed = 0;
        for (int i = 0; i < kAlong * kAlong; ++i)
            shadowed += bool(stage.Trace(*grid, {{float(i % kAlong), 0, float(i / kAlong)}, towardsTheSun},
                                         RAY_NEAREST | RAY_SHADOW));
    }
    state.counters["shadowed"] = shadowed;
}
BENCHMARK(AMillionShadowRays)->Unit(benchmark::kMillisecond);

} // namespace
