/*
 * Times how a view copes with dragging, scrolling and repainting, with scenes of about thirty to
 * more than ten thousand solids. Studio turns a test fixture into a window with a filled scene,
 * built once before the timed loop. For a drag, SteppedScale plays the user and scripts the next
 * mouse move when the last one has arrived; the other benchmarks scroll or invalidate the view
 * directly. CountSteps converts the time of an iteration into time per step, so it must be given
 * the number of steps really taken.
 */
#include "App/Commands/Notices.h"
#include "App/Framework/Drawing/MouseTracker.h"
#include "App/Views/Feedback/ScaleFeedback.h"
#include "Resources/MenuCommandId.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/PlugIn/Views/SceneViewFixture.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int kDragSteps = 1000, kScrollSteps = 500;
// About eleven and a half days on the script's clock, so this entry lies far behind the moves that
// a drag adds at the present moment.
constexpr uint32_t kEndOfScript = 1'000'000'000; // milliseconds

// The program at 1920 by 1080, with solids in rows of 100; the first ones are selected.
class Studio : public SceneViewFixture {
public:
    Studio(int selected, int others, float size, int viewType)
    {
        // No test runner creates this object, so the constructor calls SetUp itself, and TestBody
        // merely has to exist.
        SetUp();
        screen->At(kEndOfScript).Move({}); // drawing reads the clock, which moves it on
        screen->Resize({1920, 1080}, false);
        LookFrom({-26, 24});
        for (int i = 0; i < selected + others; ++i) {
            // Steps of 37 and 7 scatter the solids over 100 columns and 83 rows, and no place
            // occurs twice among the numbers used here. Solid 1 goes to (-104, -274, 10).
            const Vector3 place(i * 37 % 100 * 8.0f - 400, i * 7 % 83 * 8.0f - 330, i % 11 * 10.0f);
            GObject* const solid = i % 10 == 0 ? NewSphere(place, size / 2) : NewBox(place, {size, size, size});
            document->scene->AddChild(solid);
            if (i < selected)
                solid->ToggleSelection();
        }
        document->DoCommand(new DocumentMarkCommand);
        ChooseViewType(viewType);
    }

    void TestBody() override {}
};

// The mouse moves on only when a step has been taken, so that none is skipped.
class SteppedScale : public ScaleFeedback {
public:
    // The first move must be in the script before Track starts to read it.
    explicit SteppedScale(Studio& studio) : studio(studio) { MoveOn(); }

    bool Step(MouseTracker& tracker) override
    {
        // The next move is scripted before the base class handles this one. Other events add
        // nothing, or the script would run ahead of the drag.
        if (tracker.LastEvent() == kTrackMoved)
            MoveOn();
        return ScaleFeedback::Step(tracker);
    }

    // The call that scripts the release raises steps to 1,001, so a lower number means that the
    // drag stopped before its last move.
    bool IsThrough() const { return steps > kDragSteps; }

private:
    void MoveOn()
    {
        ScriptedScreen& now = studio.screen->At(studio.screen->Milliseconds());
        // Wraps after 50 steps across and 30 down, so the mouse stays near the start, yet two
        // successive positions always differ: step 49 is at (249, 181), step 50 at (200, 180).
        if (++steps <= kDragSteps)
            now.Move(studio.OnScreen({200 + steps % 50, 200 - steps % 30}));
        else
            now.Release();
    }

    Studio& studio;
    int steps = 0;
};

void CountSteps(benchmark::State& state, int steps)
{
    // The library multiplies the steps by the iterations, divides by the time and inverts the
    // result, which gives seconds per step: 1,000 steps in 2 seconds show as 2 ms.
    state.counters["step"] = {double(steps),
                              benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert};
}

void Drag(benchmark::State& state, int selected, int others, float size, int viewType)
{
    Studio studio(selected, others, size, viewType);
    for (auto _ : state) {
        const IntPoint click = studio.PressAt({200, 200});
        SteppedScale scale(studio);
        scale.Track(*studio.document, click, {});
        // The time per step would be wrong if it were divided by steps that never took place.
        if (!scale.IsThrough())
            state.SkipWithError("the drag has ended early");
    }
    CountSteps(state, kDragSteps);
}
BENCHMARK_CAPTURE(Drag, 500Among500, 500, 500, 20, kViewNameWireframe)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Drag, 500Among10000, 500, 10000, 20, kViewNameWireframe)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Drag, EverydayWireframe, 5, 25, 150, kViewNameWireframe)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Drag, EverydayVector, 5, 25, 150, kViewNameVector)->Unit(benchmark::kMillisecond);

void Scroll(benchmark::State& state, int others, int zoom, int viewType)
{
    Studio studio(5, others, 150, viewType);
    while (studio.document->zoomIndex < zoom)
        studio.Choose(kMenuZoomIn);
    // Ten steps with -16 are followed by ten with 16. The 500 steps make 25 such rounds, so each
    // iteration has as many one way as the other.
    for (auto _ : state)
        for (int i = 0; i < kScrollSteps; ++i)
            studio.document->ScrollTo(studio.document->vBarHandle, i / 10 % 2 ? 16 : -16, true);
    CountSteps(state, kScrollSteps);
}
BENCHMARK_CAPTURE(Scroll, 30Wireframes, 25, ViewWindow::kActualSize, kViewNameWireframe)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Scroll, 30Solids, 25, ViewWindow::kActualSize, kViewNameVector)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Scroll, 100Solids, 95, ViewWindow::kActualSize, kViewNameVector)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Scroll, 30SolidsEnlarged, 25, ViewWindow::kLargestZoom, kViewNameVector)
    ->Unit(benchmark::kMillisecond);

// What another window has covered, a strip as wide as the view.
void PaintStrip(benchmark::State& state)
{
    Studio studio(0, static_cast<int>(state.range(0)), 150, kViewNameVector);
    const PixelRect strip = {0, 500, 1920, 516};
    for (auto _ : state) {
        // Marks the strip, 16 pixels high, as invalid without erasing it. UpdateWindow then paints
        // at once instead of waiting for the message loop, so the painting falls inside the timed
        // loop.
        InvalidateRect(studio.document->viewHandle, &strip, false);
        UpdateWindow(studio.document->viewHandle);
    }
}
BENCHMARK(PaintStrip)->Arg(30)->Arg(100)->Unit(benchmark::kMillisecond);

// The walls of 200 boxes bear a thousand squares each.
void DrawMappedArtwork(benchmark::State& state)
{
    constexpr int kSide = 32;
    constexpr float kStep = 1.0f / kSide, kSquare = 0.7f * kStep; // of the wall
    Studio studio(0, 200, 100, kViewNameWireframe);
    for (Object3D* const child : studio.document->scene->children) {
        // The cast relies on Studio adding nothing but GObjects directly to the scene.
        Surface3D& wall = *static_cast<GObject*>(child)->surfaces[0];
        // Fills a grid of 32 by 32, which makes 1,024 squares; number 33 lies one step in from
        // both edges. For a patch mesh the condition fails at once and nothing is added.
        for (int i = 0; i < kSide * kSide && !wall.IsPatchMesh(); ++i)
            wall.AddArtB(NewSquare(i % kSide * kStep, i / kSide * kStep, kSquare), 0);
    }
    for (auto _ : state) {
        studio.document->FlushView();
        UpdateWindow(studio.document->viewHandle);
    }
}
BENCHMARK(DrawMappedArtwork)->Unit(benchmark::kMillisecond); // should take less than 300

void PaintAfterNoChange(benchmark::State& state)
{
    Studio studio(500, 10000, 20, kViewNameWireframe);
    for (auto _ : state) {
        // A null rectangle means the whole client area. The scene stays the same between paints.
        InvalidateRect(studio.document->viewHandle, nullptr, false);
        UpdateWindow(studio.document->viewHandle);
    }
}
BENCHMARK(PaintAfterNoChange)->Unit(benchmark::kMillisecond);

} // namespace
