/*
 * Times editing in an artwork window with tens of thousands of squares, and repainting a text that
 * is being typed. Crowd fills the window and lets the program settle before the clock starts. The
 * editing round undoes its move and drops its selection, so the next one starts alike; the text
 * benchmark also reports how much the heap has grown.
 */
#include "App/Commands/Notices.h"
#include "App/Render/ShapePaths.h"
#include "App/Views/Typing/TextEditState.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

namespace {

// The real program with a window full of small squares.
class Crowd : public ObjectWindowFixture {
public:
    explicit Crowd(int count)
    {
        constexpr int kInRow = 200;
        SetUp();
        KeepScriptRunning();
        OpenNewArtwork();
        for (int index = 0; index < count; ++index) {
            const auto column = static_cast<float>(index % kInRow), row = static_cast<float>(index / kInRow);
            // Squares of 2 at steps of 3 leave gaps of 1. Index 401 is column 1 of row 2, at
            // (-297, -294); 40,000 squares fill 200 rows and end at 299.
            const Point2D corner(column * 3 - 300, row * 3 - 300); // all in view
            Front().artwork->AppendNew(MakeRectanglePath({corner, corner + Point2D(2, 2)}));
        }
        // One notice after the loop serves for all the squares.
        Front().DoCommand(new DocumentChangeNotice);
        Wait();
    }

private:
    void TestBody() override {}
};

void SurveySelectMoveAndUndo(benchmark::State& state)
{
    Crowd program(static_cast<int>(state.range(0)));
    ObjectWindow& window = program.Front();
    for (auto _ : state) {
        window.DoMenuCommand(kMenuSelectAll);
        // The answer is not used; asking is the work to be timed.
        program.CanChoose(kMenuGroup);
        window.ViewKeyDown({.what = kEventKey, .message = kRightArrowKey});
        UpdateWindow(window.viewHandle);
        window.DoMenuCommand(kMenuUndo);
        window.DoMenuCommand(kMenuDeselectAll);
        UpdateWindow(window.viewHandle);
    }
}
BENCHMARK(SurveySelectMoveAndUndo)->Arg(20000)->Arg(40000)->Unit(benchmark::kMillisecond)->Iterations(2);

void RepaintAnOpenText(benchmark::State& state)
{
    Crowd program(0);
    ObjectWindow& window = program.Front();
    window.textEdit->PasteText("Every solid begins as a drawing");
    UpdateWindow(window.viewHandle);
    // Bytes of the heap in use, read after the first painting so that its allocations do not count
    // as growth.
    const std::size_t before = mallinfo2().uordblks;
    for (auto _ : state) {
        window.textEdit->Redraw();
        UpdateWindow(window.viewHandle);
    }
    // Both numbers are unsigned, so they are converted before the subtraction: a heap that shrank
    // gives a negative number instead of a huge one.
    state.counters["bytes more"] = static_cast<double>(mallinfo2().uordblks) - static_cast<double>(before);
}
BENCHMARK(RepaintAnOpenText)->Unit(benchmark::kMillisecond)->Iterations(10000);

} // namespace
