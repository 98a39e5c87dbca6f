#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <memory>
#include <numbers>
#include <vector>

namespace {

constexpr int kContours = 50;
constexpr int kSegments = 2000;

// A closed outline with some waves, as warped art has it.
std::unique_ptr<Path2D> MakeWaves(int segmentCount, int waves)
{
    const auto pointAt = [=](int i) {
        const double angle = 2 * std::numbers::pi * (i % segmentCount) / segmentCount;
        const double radius = 300 + 60 * std::sin(waves * angle);
        return Point2D(static_cast<float>(radius * std::cos(angle)), static_cast<float>(radius * std::sin(angle)));
    };
    auto contour = std::make_unique<Path2D>(pointAt(0));
    for (int i = 1; i <= segmentCount; i++)
        contour->AppendNew(new LineSegment2D(pointAt(i)));
    contour->flags |= kPathWarped;
    return contour;
}

double NanosecondsPerSegment(int segmentCount)
{
    std::vector<std::unique_ptr<Path2D>> contours;
    for (int i = 0; i < kContours; i++)
        contours.push_back(MakeWaves(segmentCount, 5 + i % 10));
    const auto start = std::chrono::steady_clock::now();
    for (const auto& contour : contours)
        contour->RebuildByFitting(0);
    const std::chrono::duration<double, std::nano> time = std::chrono::steady_clock::now() - start;
    return time.count() / (kContours * segmentCount);
}

// Compares the time per segment with that at a tenth of the segments: a ratio far above 1 tells that long
// contours cost more than their share.
void RebuildContours(benchmark::State& state)
{
    PoolsEnabled = 1;
    double full = 0;
    double tenth = 0;
    for (auto _ : state) {
        full += NanosecondsPerSegment(kSegments);
        tenth += NanosecondsPerSegment(kSegments / 10);
    }
    const auto rounds = static_cast<double>(state.iterations());
    state.counters["ns_per_segment"] = full / rounds;
    state.counters["ns_per_segment_at_a_tenth"] = tenth / rounds;
    state.counters["ratio"] = full / tenth;
}

} // namespace

BENCHMARK(RebuildContours)->Unit(benchmark::kMillisecond);
