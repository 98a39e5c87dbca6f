/*
 * Times two pieces of drawing in dialogs: the repainting after one step of an ink slider in the
 * colour palette, and the rendering of the lighting preview's sphere. Both set up once and time
 * only the repeated step.
 */
#include "App/Dialog/Lighting/LightSphere.h"
#include "App/Framework/Controls/DialogItem.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "Tests/App/Dialog/Paint/PaintFixture.h"

#include <benchmark/benchmark.h>

namespace {

class Program : public PaintFixture {
    void TestBody() override {}
};

// One step of a drag: the field, the swatch, four ramps and the ball are painted.
void MoveAnInkSlider(benchmark::State& state)
{
    Program program;
    program.SetUp();
    program.Hit(Program::kProcess);
    DialogItem& slider = *static_cast<Dialog*>(program.app->FindPalette(kColorPalette))->GetItem(kPaintCyan);
    for (auto _ : state) {
        // The value runs from 0 to 99 and wraps, 99 going to 0, so each round brings a change.
        slider.SetValue((slider.GetValue() + 1) % 100);
        slider.RunCallback();
    }
}
BENCHMARK(MoveAnInkSlider)->Unit(benchmark::kMillisecond);

void ShadeTheLightSphere(benchmark::State& state)
{
    Light light;
    PtrList<Light> lights;
    // The list holds the same light eight times, which costs as much to shade as eight lights.
    for (int count = 0; count < 8; ++count)
        lights.Append(&light);
    LightSphere sphere(110);
    for (auto _ : state)
        sphere.RenderPreview(lights);
}
BENCHMARK(ShadeTheLightSphere)->Unit(benchmark::kMillisecond);

} // namespace
