#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/View/ViewMapping.h"

#include <benchmark/benchmark.h>

#include <memory>

namespace {

constexpr int kGroupSize = 10;
constexpr int kLevels = 5; // 100,000 paths

// Groups in groups, each row or column of what lies below it.
Art* MakeTree(int level, float x, float y)
{
    if (level == 0) {
        ArtPath* const path = new ArtPath;
        path->SetRectangle(x, y, x + 0.8f, y + 0.8f);
        return path;
    }
    float step = 1;
    for (int i = (level - 1) / 2; i > 0; i--)
        step *= kGroupSize;
    ArtGroup* const group = new ArtGroup;
    for (int i = 0; i < kGroupSize; i++)
        group->AppendChild(level % 2 ? MakeTree(level - 1, x + i * step, y) : MakeTree(level - 1, x, y + i * step));
    return group;
}

// Moves one path after another and asks for the bounds and the hit of a click in between, as editing does.
void PickBetweenMoves(benchmark::State& state)
{
    PoolsEnabled = 1;
    const std::unique_ptr<Art> tree(MakeTree(kLevels, 0, 0));
    ViewMapping mapping(nullptr);
    mapping.SetPageRect({0, 0}, {50, 50}); // ten pixels for each path
    uint32_t place = 0;
    int hits = 0;
    for (auto _ : state) {
        place = place * 1664525 + 1013904223;
        Art* path = tree.get();
        for (uint32_t digits = place >> 8; ArtComplex* group = AsInnerContainer(path); digits /= kGroupSize)
            path = group->children[digits % kGroupSize];
        path->Translate({0.01f, 0}, false);
        benchmark::DoNotOptimize(tree->Bounds());
        BaseObject* hit = nullptr;
        const Rect2D bounds = path->Bounds();
        hits += tree->HitTestTopmost(mapping, bounds.MinCorner(), &hit) != 0;
    }
    state.counters["paths"] = tree->CountLeaves(0, false);
    state.counters["hits"] = static_cast<double>(hits) / static_cast<double>(state.iterations());
}

} // namespace

BENCHMARK(PickBetweenMoves)->Unit(benchmark::kMicrosecond);
