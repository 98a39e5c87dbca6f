#include "App/Art/Artwork.h"

#include "App/Art/Paths/ArtPath.h"
#include "App/Art/SelectObjectCommand.h"

#include <benchmark/benchmark.h>

namespace {

// An artwork of groups of ten paths each. Every other group is selected, and in the others one path.
class Page {
public:
    explicit Page(int groups)
    {
        for (int i = 0; i < groups; i++) {
            ArtGroup* const group = new ArtGroup;
            for (int k = 0; k < 10; k++) {
                ArtPath* const path = new ArtPath;
                path->SetRectangle(i, k, i + 0.5f, k + 0.5f);
                path->SetName("path");
                path->Select(i % 2 == 0 || k == 5, 0);
                group->AppendChild(path);
            }
            group->ChildSelectionChanged(0, group->children[5]);
            artwork.AppendChild(group);
        }
        artwork.ChildSelectionChanged(0, nullptr);
    }

    Artwork artwork, holder;
    ArtList pieces;
    RecordList recordsA, recordsB;
};

// Only the edit is timed; each run has a new page.
template<class NewPage, class Edit>
void TimeEdit(benchmark::State& state, const NewPage& newPage, const Edit& edit)
{
    PoolsEnabled = 1;
    for (auto _ : state) {
        state.PauseTiming();
        std::unique_ptr<Page> page = newPage(static_cast<int>(state.range(0)));
        state.ResumeTiming();
        edit(*page);
        state.PauseTiming();
        page.reset();
        state.ResumeTiming();
    }
}

std::unique_ptr<Page> HalfSelected(int paths)
{
    return std::make_unique<Page>(paths);
}

std::unique_ptr<Page> OneCornerOfEachSelected(int paths)
{
    auto page = std::make_unique<Page>(0);
    for (int i = 0; i < paths; i++) {
        ArtPath* const path = new ArtPath;
        path->SetRectangle(i, 0, i + 0.5f, 1);
        path->path.SelectPointsInRect({i - 0.1f, -0.1f, i + 0.1f, 0.1f}, 1);
        page->artwork.AppendChild(path);
    }
    page->artwork.ChildSelectionChanged(0, nullptr);
    return page;
}

// What the user waits for after clearing half of the artwork, and after every undo and redo of it.
void ClearUndoAndRedo(benchmark::State& state)
{
    TimeEdit(state, HalfSelected, [](Page& page) {
        page.artwork.SplitSelectedInto(nullptr, page.holder, page.recordsA, page.recordsB);
        page.artwork.RestoreChildren(page.holder, page.pieces, page.recordsA, &page.recordsB);
        page.artwork.UndoRestoreChildren(page.holder.children, page.pieces, page.recordsA, &page.recordsB);
    });
}

// After pasting: all that is selected gets a name of its own.
void NameSelected(benchmark::State& state)
{
    TimeEdit(state, HalfSelected, [](Page& page) { page.artwork.NameSelectedArt(); });
}

// Clearing one corner of each of many paths: what is left of each gets a name.
void ClearPartsOfPaths(benchmark::State& state)
{
    TimeEdit(state, OneCornerOfEachSelected, [&](Page& page) {
        page.artwork.SplitSelectedInto(nullptr, page.holder, page.recordsA, page.recordsB);
        state.counters["taken"] = page.holder.children.Count();
    });
}

// As a Shift-click in the Objects palette does it.
void SelectOneByOne(benchmark::State& state)
{
    constexpr int kToggleAlone = 6;
    TimeEdit(state, HalfSelected, [&](Page& page) {
        for (Art* group : page.artwork.children)
            SelectObjectCommand(group, kToggleAlone, SelectObjectCommand::kSelect).Do();
        state.counters["selected"] = page.artwork.children.SelectedCount();
    });
}

// As a compound gets its shapes.
void MoveOneByOne(benchmark::State& state)
{
    TimeEdit(state, HalfSelected, [](Page& page) {
        while (Art* const group = page.artwork.children.PopFront()) {
            ArtList alone;
            alone.Append(group);
            page.holder.MoveAllFrom(alone);
        }
    });
}

} // namespace

BENCHMARK(SelectOneByOne)->Arg(10000)->Arg(50000)->Unit(benchmark::kMillisecond);
BENCHMARK(MoveOneByOne)->Arg(10000)->Arg(50000)->Unit(benchmark::kMillisecond);
BENCHMARK(ClearUndoAndRedo)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);
BENCHMARK(ClearPartsOfPaths)->Arg(1000)->Arg(4000)->Unit(benchmark::kMillisecond);
BENCHMARK(NameSelected)->Arg(100)->Arg(300)->Unit(benchmark::kMillisecond);
