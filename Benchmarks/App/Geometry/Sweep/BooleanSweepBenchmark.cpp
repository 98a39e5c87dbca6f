#include "App/Geometry/Sweep/PathSet.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <cmath>

namespace {

constexpr int kVertices = 20000;

// Every other vertex is a tip at the outer radius.
template<class Radius>
SweepContour* MakeStar(int vertices, double turn, double outer, Radius getInnerRadius, uint32_t mark)
{
    VertexList star;
    for (int i = 0; i < vertices; ++i) {
        const double angle = 2 * M_PI * (i + turn) / vertices;
        const double radius = i % 2 ? getInnerRadius(i) : outer;
        star.emplace_back(radius * std::cos(angle), radius * std::sin(angle), mark);
    }
    return new SweepContour(star);
}

struct Run {
    double seconds = 0;
    int crossings = 0;
};

// One star lies around the other, and every tenth of its inner tips reaches over a tip of that one.
Run CombineStars(int vertices)
{
    PathSet a;
    PathSet b;
    const auto evenly = [](int) { return 900; };
    const auto reaching = [](int i) { return i % 20 == 1 ? 950 : 1050; };
    a.Add(MakeStar(vertices, 0, 1000, evenly, kVertexOfRegion));
    b.Add(MakeStar(vertices, 1, 1150, reaching, kVertexOfArt));
    PathSet result;
    const auto start = std::chrono::steady_clock::now();
    const int crossings = CombinePathSets(a, b, result);
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    return {time.count(), crossings};
}

// Compares the time with that at half the size: a ratio far above 2 tells that large outlines cost more than
// their share.
void CombineTwoStars(benchmark::State& state)
{
    PoolsEnabled = 1;
    Run full;
    Run half;
    for (auto _ : state) {
        full = CombineStars(kVertices);
        half = CombineStars(kVertices / 2);
    }
    state.counters["crossings"] = full.crossings;
    state.counters["ms"] = full.seconds * 1e3;
    state.counters["ratio"] = full.seconds / half.seconds;
}

} // namespace

BENCHMARK(CombineTwoStars)->Unit(benchmark::kMillisecond);
