/*
 * Measures what the Raster view takes to fill its window after a change, with solids alone or
 * beside a large piece of flat artwork, and what an export 4000 pixels wide takes. Crowd starts
 * the program and clones one torus into a square in the Wireframe view before it turns to Raster.
 * In the window benchmarks a round is a change notice followed by an update, and a picture is
 * saved once the clock has stopped.
 */
#include "App/Commands/Notices.h"
#include "App/Commands/Solids/CommitArtGObjectCommand.h"
#include "App/Document/Export/ViewPicture.h"
#include "App/Render/ShapePaths.h"
#include "App/Scene/Objects/GObject.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"
#include "Tests/App/Shell/Mixed/MappedPictures.h"

#include <benchmark/benchmark.h>

namespace {

// The real program with a square of solids in the Raster view.
class Crowd : public MappedPictures {
public:
    Crowd(int count, bool hasArt)
    {
        SetUp();
        KeepScriptRunning();
        // The side of the smallest square that holds them all: 200 solids need 15, since 14 by 14
        // holds only 196, and get cells of 53.3. A single solid gets a cell of 800, and the loop
        // below does nothing.
        const int side = static_cast<int>(std::ceil(std::sqrt(count)));
        const float cell = 800.f / static_cast<float>(side);
        ShowAlone(NewTorus({}, cell / 3, cell / 6), kShadePhong);
        ChooseViewType(kViewNameWireframe);
        if (hasArt)
            MapPaths(kRasterRGB);
        for (int index = 1; index < count; ++index) {
            Matrix4 place;
            place.RotateX(60);
            place.Translate((index % side - side / 2) * cell, (index / side - side / 2) * cell, 0);
            Object3D* const copy = Object(0).Clone();
            copy->SetMatrix(place);
            Doc().scene->AddNewChild(copy);
        }
        ChooseViewType(kViewNameRaster);
    }

private:
    void TestBody() override {}
};

void FillWindow(benchmark::State& state, int count, bool hasArt)
{
    Crowd program(count, hasArt);
    for (auto _ : state) {
        program.Doc().DoCommand(new DocumentChangeNotice);
        UpdateWindow(program.Doc().viewHandle);
    }
    // Times from another view would mean nothing here, so the run is reported as failed unless
    // Raster is still the view.
    if (!program.Doc().IsViewType(kViewNameRaster))
        state.SkipWithError("not rendered");
    program.SavePicture("raster-crowd-" + std::to_string(count));
}
BENCHMARK_CAPTURE(FillWindow, NineSolids, 9, false)->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FillWindow, TwoHundredTexturedMeshes, 200, true)->Iterations(5)->Unit(benchmark::kMillisecond);

ArtPath* NewSlantedLine()
{
    // A rectangle 40 long and 0.4 thick, so the line is a closed shape and not a stroke.
    ArtPath* const line = MakeRectanglePath({-20, -0.2f, 20, 0.2f});
    Matrix4 slant;
    slant.RotateZ(35);
    line->Transform(slant, false);
    return line;
}

ArtPath* NewPolygon()
{
    ArtPath* const polygon = MakeEllipsePath({-3, -4, 3, 4});
    polygon->path.Flatten(4);
    return polygon;
}

// What each change of a scene takes with flat artwork of 20,000 shapes, which stay as they are and have been shown.
void ChangeBesideArtwork(benchmark::State& state, ArtPath* (*newShape)())
{
    constexpr int kColumns = 200, kRows = 100;
    Crowd program(1, false);
    // The index is used below with the attribute table of the same scene, and all the shapes share
    // it.
    const int32_t paint = program.PaintOf(ColorValue::Process(0, 1, 1, 0), kShadeFlat);
    auto art = std::make_unique<ArtList>();
    for (int index = 0; index < kColumns * kRows; ++index) {
        Art* const shape = newShape();
        // Index 201 is column 1 of row 1 and goes to (-396, -294). The steps of 4 and 6 are
        // smaller than the bounds of either kind of shape, so the bounds of neighbours overlap.
        shape->Translate(Point2D(float(index % kColumns) * 4 - 400, float(index / kColumns) * 6 - 300), false);
        shape->SetAttrIndex(program.Doc().scene->attributeTable.get(), paint, false);
        art->Append(shape);
    }
    program.Doc().DoCommand(new CommitArtGObjectCommand(*program.Doc().scene, nullptr, std::move(art), {}, "art"));
    // Shows the artwork before the clock starts, so that its first painting is not counted.
    UpdateWindow(program.Doc().viewHandle);
    for (auto _ : state) {
        program.Doc().DoCommand(new DocumentChangeNotice);
        UpdateWindow(program.Doc().viewHandle);
    }
    program.SavePicture("raster-beside-artwork");
}
BENCHMARK_CAPTURE(ChangeBesideArtwork, Hatching, NewSlantedLine)->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ChangeBesideArtwork, Map, NewPolygon)->Iterations(5)->Unit(benchmark::kMillisecond);

void Export4000Pixels(benchmark::State& state)
{
    Crowd program(9, true);
    const Rect2D area = PictureAreaOf(program.Doc(), *program.Doc().scene, false);
    // Keeps the proportions of the area and cuts off the fraction: an area of 3 by 2 gives 2666
    // rows.
    const auto height = static_cast<int32_t>(4000 * (area.y1 - area.y0) / (area.x1 - area.x0));
    for (auto _ : state) {
        // Belongs to one round, so releasing the picture is timed as well.
        std::unique_ptr<RasterArt> picture;
        if (PictureOfArea(program.Doc(), picture, area, kOffscreenScene, 4000, height))
            state.SkipWithError("not exported");
    }
}
BENCHMARK(Export4000Pixels)->Iterations(2)->Unit(benchmark::kMillisecond);

} // namespace
