#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/System/Allocation.h"

#include <benchmark/benchmark.h>

// A rendered scene adds an attribute for each of its faces, of which many have the same colour.
static void AddUnique(benchmark::State& state)
{
    constexpr int kFaces = 50'000;
    const int colors = static_cast<int>(state.range(0));
    PoolsEnabled = 1;
    for (auto _ : state) {
        PaintAttributeTable table;
        for (int i = 0; i < kFaces; ++i) {
            const float level = static_cast<float>(i * 7919 % colors) / static_cast<float>(colors);
            benchmark::DoNotOptimize(table.AddForColor(ColorValue::Process(level, 0, 0, 0)));
        }
        if (table.Count() != colors)
            state.SkipWithError("colours were lost or doubled");
    }
    PoolsEnabled = 0;
}
BENCHMARK(AddUnique)->Arg(20)->Arg(2'000)->Unit(benchmark::kMillisecond);
