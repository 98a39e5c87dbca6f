/*
 * Times the renderer on scenes that strain it in different ways, from smooth shading and crossing
 * meshes to heaps of solids, a detailed coast and mapped art. Most benchmarks build their scene
 * first and then call Time, which renders it again and again and reports the number of paths in
 * the picture. The ratio benchmarks use MeasureGrowth instead: it has a new scene built for each
 * measurement and compares the time for twice the objects with that for the single number.
 */
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Solids/RevolveParams.h"
#include "Tests/App/Render/Gallery.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <benchmark/benchmark.h>
#include <cmath>
#include <ctime>
#include <random>

namespace {

const ColorValue kOrange = ColorValue::Process(0, 0.5f, 1, 0);

// Stands before Studio among the bases of TimedStudio, so the pools are on before the scene is
// built and go off after it is destroyed. The destructor sets 0 rather than the earlier value, so
// two such studios must not overlap in time.
struct PoolsOn {
    PoolsOn() { PoolsEnabled = 1; }
    ~PoolsOn() { PoolsEnabled = 0; }
};

struct TimedStudio : PoolsOn, Studio {
    using Studio::Studio;

    void Time(benchmark::State& state)
    {
        for (auto _ : state)
            if (!Render())
                state.SkipWithError("the render failed");
        // Without a picture there is nothing to count, and the counter shows 0.
        state.counters["paths"] = art ? art->CountLeavesAll(0) : 0;
    }
};

// The places of so many objects, side by side.
Matrix4 InGrid(int index, int count, float distance)
{
    // Rounded up so that the square grid holds them all: 200 objects get 15 columns. Half of
    // these, 7, is subtracted to centre the grid, so at a distance of 70 object 0 lies at (-490,
    // -490) and object 16 at (-420, -420).
    const int columns = static_cast<int>(std::ceil(std::sqrt(count)));
    const auto place = [&](int step) { return distance * static_cast<float>(step - columns / 2); };
    return Placement({}, {place(index % columns), place(index / columns), 0});
}

// Of 32 by 32 patches.
GObject* NewSheet(float (*height)(float x, float y))
{
    constexpr int kPatches = 32;
    constexpr float kStep = 5; // between control points
    PatMesh* const mesh = new PatMesh;
    mesh->CreatePatches(kPatches, kPatches, false, false, 0);
    for (BezierPatch* patch : mesh->Patches()) {
        for (int i = 0; i < 16; i++) {
            // A patch has four control points each way but spans three steps, so its last row
            // falls on the first row of its neighbour. The height depends on x and y alone, which
            // makes shared points equal and the sheet free of gaps. It extends from -240 to 240.
            const float x = kStep * (3 * (patch->paramOrigin.x - kPatches / 2) + static_cast<float>(i / 4));
            const float y = kStep * (3 * (patch->paramOrigin.y - kPatches / 2) + static_cast<float>(i % 4));
            patch->controlPoints[i] = {x, y, height(x, y)};
        }
    }
    GObject* const object = new GObject;
    object->AddSurface(mesh);
    return object;
}

void BevelledWord(benchmark::State& state)
{
    TimedStudio studio(57, 25, 20);
    AddBevelledWord(studio, "COCABOLLAB");
    studio.Time(state);
}

void RevolvedObjects(benchmark::State& state)
{
    constexpr int kCount = 200;
    TimedStudio studio(57, 10, 20);
    Studio::preferences.prefFineShading = true;
    const int32_t paint = studio.Paint(kOrange, kShadePhong);
    // The outline begins and ends at x = 0, on the axis set below, so the turned surface closes at
    // top and bottom. It is at most 20 from the axis, so vases 70 apart do not touch.
    const std::unique_ptr<Art> vase = NewOutline({"0 30 m 3 30 6 28 6 25 c 6 22 4 18 8 14 c 12 10 20 8 20 0 c "
                                                  "20 -8 14 -12 10 -16 c 6 -20 12 -24 10 -27 c 8 -30 4 -30 0 -30 c"});
    for (int i = 0; i < kCount; i++) {
        RevolveParams params;
        params.SetAxis({0, -30}, {0, 30});
        studio.Add(params.RevolveArt(*vase), paint, InGrid(i, kCount, 70));
    }
    studio.Time(state);
}

void CrossingMeshes(benchmark::State& state)
{
    TimedStudio studio(57, 10, 20);
    // The sheets slope in opposite directions and meet where 0.6x equals 0.0003y² - 15 sin(y /
    // 40). That keeps x within about 54, so the crossing winds through the middle from edge to
    // edge.
    studio.Add(NewSheet([](float x, float y) { return 0.3f * x + 15 * std::sin(y / 40); }),
               studio.Paint(kOrange, kShadeDiffuse));
    studio.Add(NewSheet([](float x, float y) { return -0.3f * x + 0.0003f * y * y; }), 0);
    studio.Time(state);
}

struct BoxStudio : TimedStudio {
    BoxStudio(int count, float lens) : TimedStudio(lens, 30, 25)
    {
        // Boxes 12 wide at a distance of 16 leave gaps of 4, so none touches another.
        for (int i = 0; i < count; i++)
            Add(NewBox({}, {12, 12, 12}), 0, InGrid(i, count, 16));
    }
};

void SeparateBoxes(benchmark::State& state)
{
    BoxStudio(static_cast<int>(state.range(0)), static_cast<float>(state.range(1))).Time(state);
}

// The reference moves nothing: the scene is complete before the call and is destroyed by the
// caller afterwards, so neither is timed. The result is in clock ticks, a unit that cancels out in
// the ratio.
double TimeToRender(Studio&& studio)
{
    const std::clock_t start = std::clock();
    studio.Render();
    return static_cast<double>(std::clock() - start);
}

// The time for twice as many objects over that for so many, the best of each.
template<class TimeFor>
void MeasureGrowth(benchmark::State& state, int count, const TimeFor& timeFor)
{
    // Any real time is smaller, so the first pass sets both. Time in proportion to the count gives
    // a ratio of 2, time in proportion to its square gives 4.
    double few = HUGE_VAL, many = HUGE_VAL;
    for (auto _ : state) {
        few = std::min(few, timeFor(count));
        many = std::min(many, timeFor(2 * count));
    }
    state.counters["ratio"] = many / few;
}

// From 1,500 boxes under a parallel camera on; it should stay below 2.4.
void SeparateBoxesRatio(benchmark::State& state)
{
    MeasureGrowth(state, 1500, [](int count) { return TimeToRender(BoxStudio(count, 0)); });
}

void OverlappingPolygons(benchmark::State& state)
{
    TimedStudio studio(57, 30, 25);
    std::mt19937 random(1);
    // Gives a value from -reach to just below reach in 2,000 steps: a remainder of 500 with a
    // reach of 180 gives -90.
    const auto within = [&random](float reach) { return reach * (static_cast<float>(random() % 2000) / 1000 - 1); };
    for (int i = 0; i < 1500; i++)
        studio.AddPolygon({{-30, -30, 0}, {-30, 30, 0}, {30, 30, 0}, {30, -30, 0}}, 0)
            .Transform(Placement({within(180), within(180), 0}, {within(300), within(300), within(100)}), false);
    studio.Add(NewBox({}, {700, 700, 4}), 0, Placement({0, 15, 0})); // makes one component of them
    studio.Time(state);
}

void Heap(benchmark::State& state)
{
    TimedStudio studio(57, 30, 25);
    AddHeap(studio, static_cast<int>(state.range(0)));
    studio.Time(state);
}

// From 50 solids on; it should stay below 5.
void HeapRatio(benchmark::State& state)
{
    MeasureGrowth(state, 50, [](int count) {
        TimedStudio studio(57, 30, 25);
        AddHeap(studio, count);
        return TimeToRender(std::move(studio));
    });
}

// Each pierces its neighbours.
void SolidsWithoutFill(benchmark::State& state)
{
    constexpr int kCount = 200;
    TimedStudio studio(57, 30, 25);
    const int32_t lines = studio.Paint({}, kShadeFlat, ColorValue::Gray(0));
    // With 32 between centres, a sphere of radius 25 and a box of half width 20 overlap by 13. The
    // grid has 15 columns, an odd number, so spheres and boxes alternate down the columns as well
    // as along the rows.
    for (int i = 0; i < kCount; i++)
        studio.Add(i % 2 ? NewSphere({}, 25) : NewBox({}, {40, 40, 40}), lines, InGrid(i, kCount, 32));
    studio.Time(state);
}

// Each side of a bar meets all of the coast.
void BarsOnMap(benchmark::State& state)
{
    constexpr int kCount = 200, kCorners = 8000;
    TimedStudio studio(57, 30, 25);
    const int32_t paint = studio.Paint(kOrange, kShadeFlat, ColorValue::Gray(0));
    std::string coast = "405 0 m";
    for (int i = 1; i <= kCorners; i++) {
        // The radius swings between 395 and 405 in 200 waves of 40 corners each. The last corner
        // is a full turn on and so comes back to the starting point at (405, 0).
        const double angle = 2 * M_PI * i / kCorners, radius = 400 + 5 * std::cos(200 * angle);
        coast += ' ' + std::to_string(radius * std::cos(angle)) + ' ' + std::to_string(radius * std::sin(angle)) + " l";
    }
    studio.AddRegion(coast.c_str(), paint);
    // The grid extends about 270 from the centre each way, so even its corners stay inside the
    // coast.
    for (int i = 0; i < kCount; i++)
        studio.Add(NewBox({0, 0, -20}, {20, 20, 40}), paint, InGrid(i, kCount, 36));
    studio.Time(state);
}

void LabelledBottle(benchmark::State& state)
{
    TimedStudio studio(35, 20, 20);
    Studio::preferences.shadeMappedArt = state.range(0);
    AddLabelledBottle(studio, 2000);
    studio.Time(state);
}

} // namespace

BENCHMARK(BevelledWord)->Unit(benchmark::kMillisecond);
BENCHMARK(RevolvedObjects)->Unit(benchmark::kMillisecond);
BENCHMARK(CrossingMeshes)->Unit(benchmark::kMillisecond);
// Runs each count with each lens, four benchmarks in all.
BENCHMARK(SeparateBoxes)
    ->ArgsProduct({{1500, 3000}, {0, 57}})
    ->ArgNames({"count", "lens"})
    ->Unit(benchmark::kMillisecond);
BENCHMARK(SeparateBoxesRatio)->Unit(benchmark::kMillisecond)->Iterations(10);
BENCHMARK(OverlappingPolygons)->Unit(benchmark::kMillisecond);
BENCHMARK(Heap)->Arg(25)->Arg(50)->Arg(100)->Unit(benchmark::kMillisecond); // 100 should take less than 2 seconds
BENCHMARK(HeapRatio)->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK(SolidsWithoutFill)->Unit(benchmark::kMillisecond); // should take less than 400
BENCHMARK(BarsOnMap)->Unit(benchmark::kMillisecond);         // should take less than 400
BENCHMARK(LabelledBottle)->Arg(0)->Arg(1)->ArgName("shaded")->Unit(benchmark::kMillisecond);
