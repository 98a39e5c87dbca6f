#include "App/Geometry/Fit/OffsetCurvePath.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <random>
#include <vector>

namespace {

constexpr int kSegments = 10000;
constexpr double kSize = 100; // of the square each curve lies in

std::vector<DCubic2D> MakeCurves(int count)
{
    std::mt19937 random(1);
    std::uniform_real_distribution<double> coordinate(0, kSize);
    const auto next = [&] {
        const double x = coordinate(random);
        return DVector2(x, coordinate(random));
    };
    std::vector<DCubic2D> curves;
    DVector2 from = next();
    for (int i = 0; i < count; i++) {
        const DVector2 control1 = next();
        const DVector2 control2 = next();
        const DVector2 to = next();
        curves.emplace_back(from, control1, control2, to);
        from = to;
    }
    return curves;
}

struct Outcome {
    double nanoseconds; // per segment
    double pieces;      // likewise
};

Outcome OffsetCurves(const std::vector<DCubic2D>& curves, double tolerance)
{
    std::size_t taken = 0;
    int pieces = 0;
    const auto start = std::chrono::steady_clock::now();
    OffsetCurvePath(
        [&](OffsetInput& input) {
            if (taken == curves.size())
                return false;
            input.startsContour = taken == 0;
            input.curve = curves[taken++];
            return true;
        },
        [&](const OffsetOutput&) { pieces++; }, 5, tolerance, {OffsetJoin::kRound, 4, 0, true});
    const std::chrono::duration<double, std::nano> time = std::chrono::steady_clock::now() - start;
    const auto count = static_cast<double>(curves.size());
    return {time.count() / count, pieces / count};
}

// As for the outline of a stroke, which is made with a tenth of its half width as the tolerance, and a hundred
// times as exact. The ratio tells what that costs, against `pieces` and `fine_pieces` per segment.
void OffsetCurvedSegments(benchmark::State& state)
{
    const std::vector<DCubic2D> curves = MakeCurves(kSegments);
    Outcome usual{};
    Outcome fine{};
    double usualTime = 0;
    double fineTime = 0;
    for (auto _ : state) {
        usual = OffsetCurves(curves, 0.5);
        fine = OffsetCurves(curves, 0.005);
        usualTime += usual.nanoseconds;
        fineTime += fine.nanoseconds;
    }
    const auto rounds = static_cast<double>(state.iterations());
    state.counters["ns_per_segment"] = usualTime / rounds;
    state.counters["ns_per_fine_segment"] = fineTime / rounds;
    state.counters["pieces"] = usual.pieces;
    state.counters["fine_pieces"] = fine.pieces;
    state.counters["ratio"] = fineTime / usualTime;
}

} // namespace

BENCHMARK(OffsetCurvedSegments)->Unit(benchmark::kMillisecond);
