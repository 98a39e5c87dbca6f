/*
 * Times the drawing of whole pictures: many tiny polygons, deep stacks, see-through balls and
 * textured meshes. Each pass makes a new Stage, opens it through Light, adds the objects and
 * renders, so the setting up is timed along with the drawing. Surfaces and lights are set before
 * the objects are added.
 */
#include "Tests/PlugIns/Raster/Library/Scan/Stage.h"

#include <benchmark/benchmark.h>
#include <random>

namespace {

constexpr int kSide = 1296;
constexpr int kAlong = 316; // quadrilaterals: about 100,000 in all
constexpr const char* kPlastic = "phong color=0.9,0.4,0.1 ks=0.6 kd=0.8 ka=0.2 sp=10";

void Light(Stage& stage, const Stage::Descriptors& surfaces)
{
    stage.Open();
    stage.renderer->SetAttributes(surfaces);
    stage.renderer->SetLights(Stage::Descriptors{"ambient color=1,1,1", "infinite direction=-1,1,-1"});
}

// Of a sheet with gentle waves that fills the picture.
NiStatus AddQuadrilaterals(Stage& stage, int first, int end)
{
    std::vector<float> vertices;
    for (int i = first; i < end; ++i) {
        vertices.clear();
        // The corners go around as (0,0), (0,1), (1,1), (1,0) in steps of u and v. Neighbours work
        // out a shared corner from the same whole numbers, so no cracks open between them.
        for (int corner = 0; corner < 4; ++corner) {
            const float u = float(i % kAlong + corner / 2) / kAlong;
            const float v = float(i / kAlong + (corner == 1 || corner == 2)) / kAlong;
            vertices.insert(vertices.end(),
                            {u * kSide, v * kSide, 200 * (u * (1 - u) + v * (1 - v)), 0.5f - u, 0.5f - v, -1, u, v});
        }
        stage.Add(stage.Polygon(vertices, 8, LAYOUT_NORMAL | LAYOUT_UV, 0));
    }
    return NI_OK;
}

void SmallQuadrilaterals(benchmark::State& state)
{
    const int objects = int(state.range(1));
    for (auto _ : state) {
        Stage stage(kSide, kSide, int(state.range(0)));
        Light(stage, {kPlastic});
        // With 1000 objects the 99,856 quadrilaterals are split at 0, 99, 199 and so on. One
        // object's end is the next one's start, so rounding neither loses nor repeats any.
        const auto firstOf = [=](int object) { return object * kAlong * kAlong / objects; };
        for (int object = 0; object < objects; ++object) {
            stage.renderer->PushState();
            // The object's number is copied, since the loop may have moved on by the time the work
            // runs.
            stage.Defer([&, object] { return AddQuadrilaterals(stage, firstOf(object), firstOf(object + 1)); });
            stage.renderer->PopState();
        }
        stage.Render();
    }
}
BENCHMARK(SmallQuadrilaterals)
    ->ArgNames({"filter", "objects"})
    ->Args({2, 1})
    ->Args({2, 1000})
    ->Args({5, 1})
    ->Args({8, 1})
    ->Unit(benchmark::kMillisecond);

enum Order { NearestFirst, FarthestFirst, Shuffled };

// When they are tilted, none lies wholly behind another.
void OverlappingQuadrilaterals(benchmark::State& state)
{
    constexpr int kLayers = 2000;
    for (auto _ : state) {
        Stage stage(kSide, kSide, 2);
        Light(stage, {kPlastic});
        std::minstd_rand random;
        for (int i = 0; i < kLayers; ++i) {
            const int z = state.range(0) == Shuffled       ? random() % kLayers
                          : state.range(0) == NearestFirst ? i
                                                           : kLayers - i;
            // With a tilt of 500 the depth of a layer runs from left to left + 500, while the
            // layers lie at most 200 apart, so all their ranges overlap.
            const float left = z * 0.1f, right = left + state.range(1), end = kSide + 1;
            stage.Add(stage.Polygon({{-1, -1, left}, {-1, end, left}, {end, end, right}, {end, -1, right}}));
        }
        stage.Render();
    }
}
BENCHMARK(OverlappingQuadrilaterals)
    ->ArgNames({"order", "tilt"})
    ->ArgsProduct({{NearestFirst, FarthestFirst, Shuffled}, {0, 500}})
    ->Unit(benchmark::kMillisecond);

// Each lies behind or before most of the others, and some pierce one another.
void HalfTransparentBalls(benchmark::State& state)
{
    constexpr float kRadius = kSide / 4.f;
    for (auto _ : state) {
        Stage stage(kSide, kSide, 2);
        Light(stage, {"phong color=0.9,0.4,0.1,0.5 ks=0.6 kd=0.8 ka=0.2 sp=10"});
        std::minstd_rand random;
        const auto between = [&](float from, float to) { return from + (to - from) * float(random() % 1000) / 1000; };
        // Centres stay 324 away from the picture's edges and from z = 0, so no ball is cut off
        // there.
        for (int i = 0; i < state.range(0); ++i)
            stage.AddBounded(stage.Sphere(
                {between(kRadius, kSide - kRadius), between(kRadius, kSide - kRadius), between(kRadius, kSide)},
                kRadius, 0));
        stage.Render();
        stage.Save("balls-" + std::to_string(state.range(0)));
    }
}
// Runs with 25, 32, 64, 128 and 200 balls: the powers of two between the ends join them.
BENCHMARK(HalfTransparentBalls)->ArgName("balls")->RangeMultiplier(2)->Range(25, 200)->Unit(benchmark::kMillisecond);

void TexturedMeshes(benchmark::State& state)
{
    constexpr int kMeshes = 200, kPerRow = 15, kCells = 10;
    constexpr float kPitch = float(kSide) / kPerRow;
    for (auto _ : state) {
        Stage stage(kSide, kSide, 2);
        std::vector<std::string> texts;
        for (int i = 0; i < kMeshes; ++i) {
            const std::string name = "texture" + std::to_string(i);
            stage.AddChessboard(name.c_str(), 64, 8);
            // Surfaces come in pairs: mesh 3 uses number 6, whose color@7 points to texture3 at
            // number 7.
            texts.push_back("phong color@" + std::to_string(2 * i + 1));
            texts.push_back("texture name=" + name + " mappingMode=2 sampletype=2");
        }
        Stage::Descriptors surfaces;
        // Pointers are taken only once texts is complete, as a growing vector would move the
        // strings.
        for (const std::string& text : texts)
            surfaces.push_back(text.c_str());
        Light(stage, surfaces);
        for (int i = 0; i < kMeshes; ++i)
            stage.AddBounded(
                stage.Mesh(i % kPerRow * kPitch, i / kPerRow * kPitch, kPitch - 2, kCells, uint16_t(2 * i)));
        stage.Render();
    }
}
BENCHMARK(TexturedMeshes)->Unit(benchmark::kMillisecond);

} // namespace
