/*
 * Times the writing and reading of metafiles with many labelled polygons, as text and in the
 * native encoding. LabelledPolygons builds the objects outside the timed loops; Write encodes them
 * anew each time, while Read visits one file written beforehand and checks what comes back.
 */
#include "PlugIns/Metafile/Library/MetafileContents.h"
#include "Tests/PlugIns/Metafile/MemoryMetafile.h"

#include <benchmark/benchmark.h>

namespace {

MetafileObjects LabelledPolygons(int64_t count)
{
    MetafileObjects objects = {MetafileObject(MetafileType::kHeader).Add(MetafileHeader())};
    for (int32_t id = 1; id <= count; ++id) {
        // Sevenths give fractions without a short decimal form, such as 0.142857, so the text
        // encoding has many digits to write.
        const float x = static_cast<float>(id) / 7;
        // The number of corners, then x, y and z of each. Labels count up from 1, which Read
        // relies on.
        objects.emplace_back(MetafileType::kPolygon).Add(3, x, 0.f, 0.f, x + 1, 0.f, 0.5f, x, 1.f, 0.25f).label = {id,
                                                                                                                   ""};
    }
    return objects;
}

void Write(benchmark::State& state)
{
    const MetafileObjects objects = LabelledPolygons(state.range(0));
    for (auto _ : state) {
        if (WrittenMetafile(static_cast<MetafileEncoding>(state.range(1)), objects).error)
            state.SkipWithError("not written");
    }
}

void Read(benchmark::State& state)
{
    const WrittenMetafile file(static_cast<MetafileEncoding>(state.range(1)), LabelledPolygons(state.range(0)));
    for (auto _ : state) {
        int64_t labels = 0;
        const auto count = [&](const MetafileObject& object) {
            // Counts a label only if it is the next in order. Once one is missing or out of place,
            // later ones no longer match, the total falls short and the run is reported as failed.
            // The header has no label and adds nothing.
            labels += object.label && object.label->id == labels + 1;
            return true;
        };
        if (VisitMetafile(file.content, count) || labels != state.range(0))
            state.SkipWithError("not read");
    }
}

// Twice the polygons should take twice the time.
void Sizes(benchmark::internal::Benchmark* benchmark)
{
    benchmark->ArgNames({"polygons", "encoding"})
        ->ArgsProduct({{100'000, 200'000}, {MetafileEncodingText, MetafileEncodingNative}})
        ->Unit(benchmark::kMillisecond);
}
BENCHMARK(Write)->Apply(Sizes);
BENCHMARK(Read)->Apply(Sizes);

} // namespace
