/*
 * Times PlanarMapRunFaceDepth on 2,000 pairs of random faces and shows what share of that time
 * goes into choosing the scale and feeding the outlines. FacePairs builds the faces once, before
 * the loop, and hands them out two by two. RunPairs goes over them twice per iteration: first with
 * the full run, then, while the benchmark's clock stands still, with ReadInputs, which feeds the
 * same faces to callbacks that do nothing. Both passes are timed by SecondsFor, and the quotient
 * of their sums is the reported percentage.
 */
#include "App/Geometry/Contour/Knots.h"
#include "App/PlanarMap/PlanarFaceCollector.h"
#include "App/PlanarMap/PlanarMapFeeders.h"
#include "App/PlanarMap/PlanarMapRuns.h"
#include "App/PlanarMap/PlanarMapScale.h"
#include "App/PlanarMap/Support/EngineMemory.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <cmath>
#include <random>

namespace {

using Clock = std::chrono::steady_clock;

// Stars of eight corners that overlap, as projected faces do; every fourth has curved sides if wanted.
class FacePairs {
public:
    // The seed is fixed and bending draws no random numbers, so the corners are the same with and
    // without curves and the two benchmarks can be compared.
    explicit FacePairs(bool curved)
    {
        std::mt19937 random(2);
        for (int i = 0; i < 4000; ++i) {
            const double x = random() % 30, y = random() % 30;
            faces.Append(new FaceRecord(new Path2D));
            Path2D& outline = *faces[i]->outline;
            // Nine steps for eight corners: the last appends the start point itself instead of p,
            // so the outline closes exactly, without a rounding error.
            for (int k = 0; k <= 8; ++k) {
                const double r = 15 + random() % 1500 / 100.0, angle = k * M_PI / 4;
                const Point2D p(static_cast<float>(x + r * std::cos(angle)),
                                static_cast<float>(y + r * std::sin(angle)));
                if (k == 0)
                    outline.start = p;
                else
                    Knots(outline).AppendPoint(k < 8 ? p : outline.start);
            }
            if (curved && i % 4 == 0)
                Bend(outline);
        }
    }

    template<class Body>
    void ForEach(Body&& body) const
    {
        // Reads two faces per step without a check, so their number must stay even.
        for (int32_t i = 0; i < faces.Count(); i += 2)
            body(*faces[i], *faces[i + 1]);
    }

private:
    static void Bend(Path2D& outline)
    {
        // The side that leaves each corner gets a handle 2 to the right and 1 up in y: for a
        // corner at (10, 4) it is at (12, 5).
        for (int32_t knot = 0; knot < 8; ++knot)
            Knots(outline).SetOutHandle(knot, outline.GetAnchor(knot) + Point2D(2, 1));
    }

    FaceRecordList faces;
};

PathOperatorTable SilentTable()
{
    PathOperatorTable out{};
    out.newpath = out.closepath = out.openpath = out.endpath = [](PathOperatorTable*) {};
    out.moveto = out.lineto = [](PathOperatorTable*, int32_t, int32_t) {};
    out.curveto = [](PathOperatorTable*, int32_t, int32_t, int32_t, int32_t, int32_t, int32_t) {};
    out.extension = [](PathOperatorTable*, const int32_t*, int32_t, const char*) {};
    return out;
}

// What a run does besides the engine's work: it chooses the scale and reads the faces.
void ReadInputs(const FaceRecord& a, const FaceRecord& b)
{
    PathOperatorTable in = SilentTable();
    ChooseScaleForTwoFaces(a, b);
    FeedTwoFaces(&in, a, b);
}

template<class Body>
double SecondsFor(Body&& body)
{
    const auto start = Clock::now();
    body();
    return std::chrono::duration<double>(Clock::now() - start).count();
}

// 2,000 runs on two faces of eight corners, the load of rendering.
void RunPairs(benchmark::State& state, bool curved)
{
    PoolsEnabled = 1; // as while the program runs
    const FacePairs pairs(curved);
    double all = 0, reading = 0;
    int64_t found = 0;
    for (auto _ : state) {
        all += SecondsFor([&] {
            pairs.ForEach([&](const FaceRecord& a, const FaceRecord& b) {
                found += PlanarMapRunFaceDepth(a, b, kPlanarIntersection, 0, 1000)->Count();
            });
        });
        // Keeps the second pass out of the reported time. The percentage does not depend on this:
        // 4 seconds for the runs and 1 for the reading give 25.
        state.PauseTiming();
        reading += SecondsFor([&] { pairs.ForEach(ReadInputs); });
        state.ResumeTiming();
    }
    state.counters["faces"] = benchmark::Counter(double(found), benchmark::Counter::kAvgIterations);
    state.counters["feeding %"] = 100 * reading / all;
}

} // namespace

static void PairsOfFaces(benchmark::State& state)
{
    RunPairs(state, false);
}
BENCHMARK(PairsOfFaces)->Unit(benchmark::kMillisecond);

static void PairsOfFacesWithCurves(benchmark::State& state)
{
    RunPairs(state, true);
}
BENCHMARK(PairsOfFacesWithCurves)->Unit(benchmark::kMillisecond);
