/*
 * Times work in the Objects palette when its list is very long. LongList fills the scene and opens
 * the palette; the benchmark then clicks, scrolls and Shift-clicks in it as a user would, and
 * reports how many cubes ended up selected.
 */
#include "App/Commands/Notices.h"
#include "App/Dialog/Objects/ObjectsPalette.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Resources/Dialogs/ObjectsItems.h"
#include "Tests/App/Dialog/Solids/PaletteFixture.h"
#include "Tests/App/Scene/Solids/SampleSolids.h"

#include <benchmark/benchmark.h>

namespace {

// The real program with the palette open on so many cubes, which lie outside the view.
class LongList : public PaletteFixture {
public:
    explicit LongList(int64_t rows)
    {
        SetUp();
        KeepScriptRunning();
        // All the cubes share one place far to the side, so that painting them in the view adds
        // little to the time.
        for (int64_t row = 0; row < rows; ++row)
            Doc().scene->AddNewChild(NewBox({3000, 0, 0}, {6, 6, 6}));
        for (Object3D* const cube : Doc().scene->children)
            cube->SetName("Cube");
        Doc().DoCommand(new DocumentChangeNotice);
        OpenPalette(kMenuObjectsPalette, kObjectsPalette);
    }

    void SelectScrollAndExpand()
    {
        constexpr int32_t kTriangle = 39, kName = 56, kIntoRow = 9;
        const PixelRect list = WindowRectOf(GetDlgItem(palette, kObjectsList));
        const int32_t firstRow = list.top + ObjectsPalette::kRowsTop + kIntoRow;
        // This click sets the start of the range. After the scrolling the same point on the screen
        // shows a later row, so the Shift-click there reaches across the list.
        Click({list.left + kName, firstRow});
        DialogItem& scrollBar = *static_cast<Dialog*>(app->FindPalette(kObjectsPalette))->GetItem(kObjectsScrollBar);
        scrollBar.SetValue(scrollBar.GetMax());
        scrollBar.RunCallback();
        Hold("Shift");
        Click({list.left + kName, firstRow});
        // Shift has to be up again before the triangle is clicked, or that would be a Shift-click
        // as well.
        LetGo("Shift");
        Click({list.left + kTriangle, firstRow});
    }

private:
    void TestBody() override {}
};

void SelectScrollAndExpand(benchmark::State& state)
{
    LongList program(state.range(0));
    for (auto _ : state)
        program.SelectScrollAndExpand();
    state.counters["selected"] =
        static_cast<double>(std::ranges::count_if(program.Doc().scene->children, &Object3D::IsSelected));
}
// One round only: it leaves the list scrolled and a row's triangle clicked, so a second would not
// start from the same state.
BENCHMARK(SelectScrollAndExpand)->Arg(10000)->Arg(20000)->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace
