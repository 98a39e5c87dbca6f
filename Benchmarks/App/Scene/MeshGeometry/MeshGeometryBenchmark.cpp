/*
 * Times the tracing of silhouettes and of intersection curves on wavy meshes of 16 by 16 and 32 by
 * 32 patches. Meshes and camera are made before the loop; the list of results is new in each pass,
 * so curves do not pile up and the counter shows those of a single pass.
 */
#include "App/Scene/MeshGeometry/MeshIntersector.h"
#include "App/System/Failure.h"
#include "Tests/App/Scene/MeshGeometry/SampleMeshes.h"

#include <benchmark/benchmark.h>

namespace {

// With so many patches each way, and a wave in every four of them.
MeshPointer NewWaves(int32_t patches, float phase)
{
    // The sine repeats when u grows by 2π / 1.5, about 4.2, and the heights stay between -25 and
    // 25.
    MeshPointer mesh = NewSheet(patches, patches, [phase](float u, float v) {
        return Vector3(20 * u, 20 * v, 25 * std::sin(1.5f * u + phase) * std::cos(1.5f * v));
    });
    mesh->TransformPoints(InView(20, 55, 2000));
    return mesh;
}

void Silhouettes(benchmark::State& state)
{
    PoolsEnabled = 1;
    const MeshPointer mesh = NewWaves(static_cast<int32_t>(state.range(0)), 0);
    const Camera camera = CameraWithLens(57);
    for (auto _ : state) {
        PtrListOfPath2D contours;
        FailureTrap::Run([&] { mesh->BuildSilhouetteContours(camera, contours); });
        state.counters["contours"] = contours.Count();
    }
}

void Intersections(benchmark::State& state)
{
    PoolsEnabled = 1;
    const int32_t patches = static_cast<int32_t>(state.range(0));
    const MeshPointer mesh = NewWaves(patches, 0);
    // Flat at height 8, within the range of the waves, so it cuts through them. Both meshes must
    // get the same transformation, or they would no longer meet there.
    const MeshPointer other = NewSheet(patches, patches, [](float u, float v) { return Vector3(20 * u, 20 * v, 8); });
    other->TransformPoints(InView(20, 55, 2000));
    const Camera camera = CameraWithLens(57);
    for (auto _ : state) {
        PtrListOfPath2D curves;
        FailureTrap::Run([&] { MeshIntersector(*mesh, curves).IntersectPatMesh(*other, camera, false); });
        state.counters["curves"] = curves.Count();
    }
}

} // namespace

BENCHMARK(Silhouettes)->Arg(16)->Arg(32)->Unit(benchmark::kMillisecond);
BENCHMARK(Intersections)->Arg(16)->Arg(32)->Unit(benchmark::kMillisecond);
