#include "App/System/Allocation.h"
#include "App/System/Failure.h"

#include <benchmark/benchmark.h>
#include <chrono>
#include <vector>

namespace {

constexpr int kElements = 1000000;
constexpr int kElementSize = 96;

// Nanoseconds for each release of `count` elements: every hundredth first, so that every block gets
// room again, then the rest.
double NanosecondsPerFree(int count)
{
    std::vector<void*> elements(count);
    for (void*& element : elements)
        element = AllocateBlock(kElementSize);
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < count; i += 100)
        ReleaseBlock(elements[i]);
    for (int i = 0; i < count; ++i)
        if (i % 100)
            ReleaseBlock(elements[i]);
    const std::chrono::duration<double, std::nano> time = std::chrono::steady_clock::now() - start;
    return time.count() / count;
}

// Compares the time per release with that at a tenth of the size: a ratio far above 1 tells that releases
// get slower the more elements there are.
void FreeManyElements(benchmark::State& state)
{
    PoolsEnabled = 1;
    double full = 0;
    double tenth = 0;
    for (auto _ : state) {
        full += NanosecondsPerFree(kElements);
        for (int i = 0; i < 10; ++i)
            tenth += NanosecondsPerFree(kElements / 10) / 10;
    }
    const auto rounds = static_cast<double>(state.iterations());
    state.counters["ns_per_free"] = full / rounds;
    state.counters["ns_per_free_at_a_tenth"] = tenth / rounds;
    state.counters["ratio"] = full / tenth;
}

} // namespace

BENCHMARK(FreeManyElements)->Unit(benchmark::kMillisecond);

// Many small operations whose results are kept: the time for each must not grow with their number.
static void TrapForEachElement(benchmark::State& state)
{
    PoolsEnabled = 1;
    std::vector<void*> elements(state.range(0));
    for (auto _ : state) {
        for (void*& element : elements)
            FailureTrap::Run([&] { element = AllocateBlock(kElementSize); });
        for (void* const element : elements)
            ReleaseBlock(element);
    }
}
BENCHMARK(TrapForEachElement)->Arg(8000)->Arg(16000)->Unit(benchmark::kMicrosecond);
