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
    for (auto _ : state)
        benchmark::DoNotOptimize(WindowArt::OfScene(program.Doc(), *program.Doc().scene));
}
BENCHMARK(WarpOntoAMesh)->Iterations(3)->Unit(benchmark::kMillisecond);

} // namespace
