/*
 * Times the making of a texture pyramid from a 4096 by 4096 image, and a million filtered samples
 * of image or pyramid, singly and in batches. Each benchmark builds its own Scene before the timed
 * loop. Tables belong to the scene's context, so pyramids are released before the scene is.
 */
#include "PlugIns/Raster/Library/Core/Getters.h"
#include "PlugIns/Raster/Tables/Context.h"
#include "PlugIns/Raster/Tables/Pyramids.h"

#include <benchmark/benchmark.h>
#include <random>
#include <vector>

namespace {

constexpr int32_t kSide = 4096;
constexpr int32_t kSamplesAlong = 1024;
constexpr int32_t kSamples = kSamplesAlong * kSamplesAlong;

// A large noisy image, and the samples of a slanted surface that shows it.
struct Scene {
    Scene()
    {
        NfContextNew(context);
        image = NewTable();
        const int32_t sizes[] = {kSide, kSide};
        NfTableInit(image.get(), NiDataType::RGBA8, sizes, NiOrganisation::Array2D);
        std::generate_n(reinterpret_cast<uint32_t*>(image->data), kSide * kSide, std::minstd_rand());
        image->Set(NiTable::wrap);
        for (int32_t i = 0; i < kSamples; ++i) {
            const float x = float(i % kSamplesAlong) / kSamplesAlong, y = float(i / kSamplesAlong) / kSamplesAlong;
            // Reaches from 0 to 1.3 along one axis and from -0.3 to 1 along the other, so the
            // tables have to wrap.
            st.insert(st.end(), {x + 0.3f * y, y - 0.3f * x});
            // In the units of st, this grows from 1.2 texels of the image in the first row to
            // about 5.2 in the last.
            footprints.push_back((0.3f + y) / kSamplesAlong);
        }
    }

    ~Scene()
    {
        // Done by hand, because members are destroyed only after this body, when the context would
        // be gone already.
        image.reset();
        NfContextFree(context);
    }

    NiTableRef NewTable() const
    {
        NiTable* table;
        NfTableNew(table, context, NiResidency::Memory);
        return NiTableRef(table);
    }

    NiTableRef Pyramid() const
    {
        NiTableRef pyramid = NewTable();
        NfImageToTexture(image.get(), pyramid.get(), nullptr, 0, nullptr);
        pyramid->Set(NiTable::wrap);
        return pyramid;
    }

    void SampleOneByOne(benchmark::State& state, const NiTableRef& table) const
    {
        float color[4];
        for (auto _ : state) {
            // Goes through the table's own function pointer, so the same loop serves the plain
            // image and the pyramid.
            for (int32_t i = 0; i < kSamples; ++i)
                table->sampler(table.get(), &st[2 * i], &footprints[i], color);
        }
    }

    NiContext* context;
    NiTableRef image;
    std::vector<float> st, footprints;
};

void BuildPyramid(benchmark::State& state)
{
    const Scene scene;
    for (auto _ : state)
        scene.Pyramid();
}
BENCHMARK(BuildPyramid)->Unit(benchmark::kMillisecond);

void MillionBilinearSamples(benchmark::State& state)
{
    const Scene scene;
    scene.SampleOneByOne(state, scene.image);
}
BENCHMARK(MillionBilinearSamples)->Unit(benchmark::kMillisecond);

void MillionTrilinearSamples(benchmark::State& state)
{
    const Scene scene;
    scene.SampleOneByOne(state, scene.Pyramid());
}
BENCHMARK(MillionTrilinearSamples)->Unit(benchmark::kMillisecond);

void MillionTrilinearSamplesInBatches(benchmark::State& state)
{
    const Scene scene;
    const NiTableRef pyramid = scene.Pyramid();
    float colors[4 * kNiBatch];
    for (auto _ : state) {
        // kNiBatch must divide the 1,048,576 samples, or the last batch would read past the end of
        // both arrays.
        for (int32_t i = 0; i < kSamples; i += kNiBatch)
            pyramid->vectorSampler(pyramid.get(), &scene.st[2 * i], &scene.footprints[i], colors, kNiBatch);
    }
}
BENCHMARK(MillionTrilinearSamplesInBatches)->Unit(benchmark::kMillisecond);

} // namespace
