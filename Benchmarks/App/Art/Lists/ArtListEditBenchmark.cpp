#include "App/Art/Artwork.h"

#include "App/Art/Paths/ArtPath.h"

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

// What the user waits for after clearing half of the artwork, and after every undo and redo of it.
void ClearUndoAndRedo(benchmark::State& state)
{
    PoolsEnabled = 1;
    for (auto _ : state) {
        state.PauseTiming();
        {
            Page page(static_cast<int>(state.range(0)));
            state.ResumeTiming();
            page.artwork.SplitSelectedInto(nullptr, page.holder, page.recordsA, page.recordsB);
            page.artwork.RestoreChildren(page.holder, page.pieces, page.recordsA, &page.recordsB);
            page.artwork.UndoRestoreChildren(page.holder.children, page.pieces, page.recordsA, &page.recordsB);
            state.PauseTiming();
        }
        state.ResumeTiming();
    }
}

// After pasting: all that is selected gets a name of its own.
void NameSelected(benchmark::State& state)
{
    PoolsEnabled = 1;
    for (auto _ : state) {
        state.PauseTiming();
        {
            Page page(static_cast<int>(state.range(0)));
            state.ResumeTiming();
            page.artwork.NameSelectedArt();
            state.PauseTiming();
        }
        state.ResumeTiming();
    }
}

// Clearing one corner of each of many paths: what is left of each gets a name.
void ClearPartsOfPaths(benchmark::State& state)
{
    PoolsEnabled = 1;
    for (auto _ : state) {
        state.PauseTiming();
        {
            Page page(0);
            for (int i = 0; i < state.range(0); i++) {
                ArtPath* const path = new ArtPath;
                path->SetRectangle(i, 0, i + 0.5f, 1);
                path->path.SelectPointsInRect({i - 0.1f, -0.1f, i + 0.1f, 0.1f}, 1);
                page.artwork.AppendChild(path);
            }
            page.artwork.ChildSelectionChanged(0, nullptr);
            state.ResumeTiming();
            page.artwork.SplitSelectedInto(nullptr, page.holder, page.recordsA, page.recordsB);
            state.PauseTiming();
            state.counters["taken"] = page.holder.children.Count();
        }
        state.ResumeTiming();
    }
}

} // namespace

BENCHMARK(ClearUndoAndRedo)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);
BENCHMARK(ClearPartsOfPaths)->Arg(1000)->Arg(4000)->Unit(benchmark::kMillisecond);
BENCHMARK(NameSelected)->Arg(100)->Arg(300)->Unit(benchmark::kMillisecond);
