/*
 * Measures how many samples a second a surface's shader handles when called batch by batch. Shade
 * prepares 64 rows of normals, reflections and texture places once, and then walks through them
 * again and again, so that the timed loop does little but set pointers and shade.
 */
#include "Tests/PlugIns/Raster/Shaders/ShadingBench.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int kSamples = 5'000'000;

// The batches run across a ball, so that highlights come and go. All lights are of the one class.
void Shade(benchmark::State& state, const char* surface, const char* lightClass, int lightCount)
{
    constexpr int kRows = 64;
    ShadingBench bench;
    bench.AddQuarters("image");
    std::vector<std::string> texts;
    for (int i = 0; i < lightCount; ++i) {
        // The lights form a grid of three columns at z = -10: light 5 is at 10,0,-10. Direction
        // and position are both written, so that one text serves either class of light.
        const std::string place = std::to_string(i % 3 * 10 - 10) + ',' + std::to_string(i / 3 * 10 - 10) + ",-10";
        texts.push_back(std::string(lightClass) + " direction=" + place + " position=" + place + " color=0.2,0.2,0.2");
    }
    Descriptors lights;
    for (const std::string& text : texts)
        lights.push_back(text.c_str());
    bench.Light(lights);
    const NiRef<NiProcInstance> procedure = bench.Make({surface, "texture name=image mappingMode=2 sampletype=2"});

    std::vector<NiVector> normals, reflections;
    std::vector<NiVector2> places;
    for (int i = 0; i < kRows * kNiBatch; ++i) {
        places.push_back({float(i % kNiBatch) / kNiBatch, float(i / kNiBatch) / kRows});
        normals.push_back(NiVecUnit({places[i].u - 0.5f, places[i].v - 0.5f, -0.5f}));
        reflections.push_back(NiReflectDir(normals[i], {0, 0, 1}));
    }
    for (auto _ : state) {
        for (int batch = 0; batch < kSamples / kNiBatch; ++batch) {
            // After row 63 the rows start over: batch 65 shades row 1.
            const int first = batch % kRows * kNiBatch;
            // On a unit ball around the origin a point equals its normal, so one array serves as
            // both.
            bench.batch.P = bench.batch.Pobj = bench.batch.N = &normals[first];
            bench.batch.R = &reflections[first];
            bench.batch.uv = &places[first];
            if (bench.ShadeBatch(*procedure, kNiBatch))
                return state.SkipWithError("not shaded");
        }
    }
    state.SetItemsProcessed(state.iterations() * kSamples);
}

BENCHMARK_CAPTURE(Shade, PhongUnderNineLights, "phong", "infinite", 9)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Shade, PhongUnderNinePointLights, "phong", "local", 9)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Shade, TexturedPhongUnderOneLight, "phong color@1", "infinite", 1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Shade, Granite, "granite", "", 0)->Unit(benchmark::kMillisecond);

} // namespace
