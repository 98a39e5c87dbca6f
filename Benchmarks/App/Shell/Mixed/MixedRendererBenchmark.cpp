#include "App/Document/Export/WindowArt.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"
#include "Tests/App/Shell/Mixed/MappedPictures.h"

#include <benchmark/benchmark.h>

namespace {

// A ball of 300 points at 480 pixels to the inch: 2,000 by 2,000.
class PicturedBall : public MappedPictures {
public:
    PicturedBall()
    {
        SetUp();
        KeepScriptRunning();
        ShowAlone(NewSphere({}, 150), kShadePhong);
        MapPicture({.side = 1024, .resolution = 480});
    }

private:
    void TestBody() override {}
};

void WarpOntoAMesh(benchmark::State& state)
{
    PicturedBall program;
    const bool turns = state.range(0);
    for (float azimuth = 0; auto _ : state) {
        if (turns) {
            program.Doc().GetCamera().SetViewAngles({azimuth += 1, 0});
            program.Doc().GetCamera().ApplyViewAngles();
        }
        benchmark::DoNotOptimize(WindowArt::OfScene(program.Doc(), *program.Doc().scene));
    }
}
// After a change of something else it should take less than a tenth.
BENCHMARK(WarpOntoAMesh)->Arg(0)->Arg(1)->ArgName("turns")->Iterations(20)->Unit(benchmark::kMillisecond);

} // namespace
