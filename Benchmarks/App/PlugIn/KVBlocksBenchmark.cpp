#include "App/PlugIn/Core/KVBlocks.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <random>
#include <vector>

// With block debugging on, as the program has it: twice the blocks must not take much more than twice the time.
static void AllocateAndFreeAtRandom(benchmark::State& state)
{
    KVInit(nullptr, nullptr, kKVDebugBlocks);
    std::mt19937 random(1);
    std::vector<void*> blocks(state.range(0));
    for (auto _ : state) {
        for (void*& block : blocks)
            kKVBlocks.AllocateBlock(1 + random() % 64, "", &block);
        std::ranges::shuffle(blocks, random);
        for (void* const block : blocks)
            kKVBlocks.FreeBlock(block);
    }
    KVTerminate();
}
BENCHMARK(AllocateAndFreeAtRandom)->Arg(50000)->Arg(100000)->Unit(benchmark::kMillisecond);
