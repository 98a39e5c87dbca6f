#include "App/Commands/Notices.h"
#include "App/Document/Export/ViewPicture.h"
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
    if (!program.Doc().IsViewType(kViewNameRaster))
        state.SkipWithError("not rendered");
    program.SavePicture("raster-crowd-" + std::to_string(count));
}
BENCHMARK_CAPTURE(FillWindow, NineSolids, 9, false)->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FillWindow, TwoHundredTexturedMeshes, 200, true)->Iterations(5)->Unit(benchmark::kMillisecond);

void Export4000Pixels(benchmark::State& state)
{
    Crowd program(9, true);
    const Rect2D area = PictureAreaOf(program.Doc(), *program.Doc().scene, false);
    const auto height = static_cast<int32_t>(4000 * (area.y1 - area.y0) / (area.x1 - area.x0));
    for (auto _ : state) {
        std::unique_ptr<RasterArt> picture;
        if (PictureOfArea(program.Doc(), picture, area, kOffscreenScene, 4000, height))
            state.SkipWithError("not exported");
    }
}
BENCHMARK(Export4000Pixels)->Iterations(2)->Unit(benchmark::kMillisecond);

} // namespace
