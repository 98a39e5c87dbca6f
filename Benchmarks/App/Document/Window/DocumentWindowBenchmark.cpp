/*
 * Times the document window with up to 10000 cubes: the check of a menu item when all is selected,
 * scrolling at the largest zoom, and repainting with nothing changed. Crowd opens the program and
 * builds the page; the painting benchmarks then drive the window with Windows messages and force
 * each paint at once.
 */
#include "App/Commands/Notices.h"
#include "Tests/App/Document/DocumentFixture.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <benchmark/benchmark.h>

namespace {

// The real program on a screen of 1920 by 1080, with small cubes all over the page.
class Crowd : public DocumentFixture {
public:
    explicit Crowd(int count)
    {
        constexpr int kInRow = 100;
        SetUp();
        screen->Resize({1920, 1080}, false);
        KeepScriptRunning();
        for (int index = 0; index < count; ++index) {
            // The division is of integers and gives the row: index 250 is column 50 of row 2, at x
            // 0 and y -480. 10000 cubes fill 100 rows.
            const auto column = static_cast<float>(index % kInRow), row = static_cast<float>(index / kInRow);
            Doc().scene->AddNewChild(NewBox({column * 10 - 500, row * 10 - 500, 0}, {6, 6, 6}));
        }
        Doc().DoCommand(new DocumentChangeNotice);
        Wait();
    }

private:
    void TestBody() override {}
};

void OpenTheMenu(benchmark::State& state)
{
    Crowd program(static_cast<int>(state.range(0)));
    program.Choose(kMenuSelectAll);
    for (auto _ : state)
        program.CanChoose(kMenuGroup);
}
BENCHMARK(OpenTheMenu)->Arg(10000)->Unit(benchmark::kMillisecond);

void ScrollAtTheLargestZoom(benchmark::State& state)
{
    constexpr int kSteps = 500;
    Crowd program(static_cast<int>(state.range(0)));
    DocumentWindow& document = program.Doc();
    for (int zoom = ViewWindow::kActualSize; zoom < ViewWindow::kLargestZoom; ++zoom)
        document.ZoomIn(document.CenterPoint());
    // Paints what the zooming left invalid, so that it isn't counted in the first scroll step.
    UpdateWindow(document.viewHandle);
    for (auto _ : state) {
        for (int step = 0; step < kSteps; ++step) {
            // 250 lines down, then 250 up, so the view ends where it began.
            SendMessageA(document.handle, WM_VSCROLL, step < kSteps / 2 ? SB_LINEDOWN : SB_LINEUP, 0);
            // Without this the invalid areas of many steps would merge into one later paint.
            UpdateWindow(document.viewHandle);
        }
    }
}
BENCHMARK(ScrollAtTheLargestZoom)->Arg(100)->Arg(10000)->Unit(benchmark::kMillisecond)->Iterations(1);

void PaintWithoutAChange(benchmark::State& state)
{
    Crowd program(static_cast<int>(state.range(0)));
    for (auto _ : state) {
        // Null marks the whole client area as invalid, and false leaves out the erasing of the
        // background.
        InvalidateRect(program.Doc().viewHandle, nullptr, false);
        UpdateWindow(program.Doc().viewHandle);
    }
}
BENCHMARK(PaintWithoutAChange)->Arg(100)->Arg(10000)->Unit(benchmark::kMillisecond);

} // namespace
