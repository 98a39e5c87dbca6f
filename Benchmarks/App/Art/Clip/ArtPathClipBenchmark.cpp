/*
 * Measures how long it takes to clip 20,000 small closed paths to one wavy region, once filled and
 * once stroked. Region and paths are built before the timed loop and used again in each round.
 * Flattening the region, clipping and deleting the results all count towards the time.
 */
#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Sweep/PathSet.h"
#include "App/System/Allocation.h"
#include "App/System/Failure.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <memory>
#include <numbers>
#include <random>
#include <vector>

// Many small paths clipped to one outline, as when artwork is mapped onto a surface: half of them lie inside it, a
// tenth crosses it, the others lie outside.

namespace {

constexpr int kPaths = 20000;
constexpr int kSegments = 12;
constexpr int kRegionVertices = 200;
constexpr double kPathRadius = 4;

// The region's outline is wavy and goes around the origin.
Point2D OnRegion(double turns, double scale)
{
    const double angle = 2 * std::numbers::pi * turns;
    // At scale 1 the radius swings between 360 and 440, with nine waves in one turn.
    const double radius = scale * (400 + 40 * std::sin(9 * angle));
    return {static_cast<float>(radius * std::cos(angle)), static_cast<float>(radius * std::sin(angle))};
}

void BuildRegion(Path2D& region)
{
    region.start = OnRegion(0, 1);
    // The remainder brings the last vertex back to the exact start, so the outline closes without
    // a gap.
    for (int i = 1; i <= kRegionVertices; i++)
        region.AppendNew(new LineSegment2D(OnRegion(i % kRegionVertices / static_cast<double>(kRegionVertices), 1)));
    region.flags |= kPathClosed;
}

// A blob of lines and curves by turns.
std::unique_ptr<ArtPath> NewBlob(const Point2D& centre)
{
    // The index may be a fraction, which puts the handles of a curve between its two corners.
    const auto at = [&centre](double i, double radius) {
        const double angle = 2 * std::numbers::pi * i / kSegments;
        return centre +
               Point2D(static_cast<float>(radius * std::cos(angle)), static_cast<float>(radius * std::sin(angle)));
    };
    std::unique_ptr<ArtPath> blob(new ArtPath(at(0, kPathRadius)));
    for (int i = 1; i <= kSegments; i++) {
        const Point2D end = at(i % kSegments, kPathRadius);
        if (i % 2)
            blob->path.AppendNew(new LineSegment2D(end));
        else
            blob->path.AppendNew(
                new BezierSegment2D(at(i - 0.7, kPathRadius * 1.1), at(i - 0.3, kPathRadius * 0.9), end));
    }
    blob->path.flags |= kPathClosed;
    blob->SetFlags(kArtFilled);
    return blob;
}

std::vector<std::unique_ptr<ArtPath>> MakePaths()
{
    // The fixed seed gives the same paths in each run, so that times can be compared.
    std::mt19937 random(1);
    // The gap around 1 keeps these blobs off the outline: 3 percent of the radius is at least 10.8
    // along the ray, against a blob radius of 4.
    std::uniform_real_distribution<double> turns(0, 1), inside(0, 0.97), outside(1.03, 1.5);
    std::vector<std::unique_ptr<ArtPath>> paths;
    for (int i = 0; i < kPaths; i++) {
        const int tenth = i % 10;
        // Of each ten paths, 0 to 4 lie inside, 5 is centred on the outline and 6 to 9 lie
        // outside.
        const double scale = tenth < 5 ? inside(random) : tenth < 6 ? 1 : outside(random);
        paths.push_back(NewBlob(OnRegion(turns(random), scale)));
    }
    return paths;
}

void ClipPaths(benchmark::State& state, uint32_t paint)
{
    PoolsEnabled = 1;
    Path2D region;
    BuildRegion(region);
    const auto paths = MakePaths();
    // Replaces the fill flag from NewBlob, so both runs clip the same shapes and differ only in
    // paint.
    for (const auto& path : paths)
        path->flags = paint;
    for (auto _ : state)
        FailureTrap::Run([&] {
            PathSet flattened;
            flattened.Add(FlattenPathToContour(region, kVertexOfRegion));
            // The result belongs to the caller and is deleted at once, while the source path stays
            // for the next round. Where the result is null, delete does nothing.
            for (const auto& path : paths)
                delete path->ClipToRegion(region, &flattened, nullptr, false);
        });
    // Lets the report give paths per second as well as the time of a round.
    state.SetItemsProcessed(state.iterations() * kPaths);
}

BENCHMARK_CAPTURE(ClipPaths, Filled, kArtFilled)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ClipPaths, Stroked, kArtStroked)->Unit(benchmark::kMillisecond);

} // namespace
