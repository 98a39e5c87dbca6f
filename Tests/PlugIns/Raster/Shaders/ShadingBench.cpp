/*
 * Builds the smallest surroundings in which a procedure can run: a context, a renderer with a
 * table cache, and one batch of samples whose geometry is filled in by hand. Make turns
 * descriptors into a prepared instance, Light hangs lights into the batch, and ShadeBatch runs
 * those lights before the surface that reads them. Errors arrive through the context's callback in
 * the static `reported`, which belongs to the latest bench.
 */
#include "Tests/PlugIns/Raster/Shaders/ShadingBench.h"

#include "PlugIns/Raster/Tables/TableCache.h"

#include <cstring>

ShadingBench::ShadingBench(uint32_t options) : renderer(NiObjectNew<NiRenderer>())
{
    // The list is static because the callback below is a lambda without captures, so the errors of
    // an earlier bench have to be cleared here.
    reported.clear();
    NiContext* made = nullptr;
    EXPECT_EQ(NfContextNew(made), NI_OK);
    context.reset(made);
    NfSetErrorCallback(*context, [](NiStatus status, intptr_t) {
        reported.push_back(NiStatusCode(status));
        return 0;
    });
    EXPECT_EQ(NiRendererInit(*context, *renderer, nullptr), NI_OK);
    EXPECT_EQ(NfTableCacheNew(Environment().tableCache), NI_OK);
    renderer->options = options;
    renderer->camera.eye = {};
    viewBox.range = {{0, 0, 0}, {100, 200, 400}};
    // The environment and the batch point at members of this object, which is why a bench cannot
    // be copied.
    Environment().pointMatrix = Environment().directionMatrix = &toWorld;
    Environment().viewBox = &viewBox;

    batch.trace = &Environment();
    batch.rays = rays;
    batch.hits = hits;
    for (int i = 0; i < kNiBatch; ++i) {
        batch.N[i] = batch.R[i] = {0, 0, -1};
        batch.NdotV[i] = 1;
        batch.dPdu[i] = {1, 0, 0};
        batch.dPdv[i] = {0, 1, 0};
        rays[i].direction = {0, 0, 1};
    }
}

NiRef<NiProcInstance> ShadingBench::Make(const Descriptors& descriptors)
{
    const NiRef<NiProcList> list = NiProcListBuild(descriptors);
    NiProcInstance* instance = nullptr;
    // An instance that could not be set up is not prepared but still returned, so that a test can
    // look at its state. The returned reference is taken before the local list goes.
    if (!NiGetProcInstance(list, Environment(), 0, kNiFirstOfGroup, instance))
        NiProcPrepare(*instance, instance->needs);
    return instance;
}

void ShadingBench::Light(const Descriptors& descriptors)
{
    renderer->rootState->lightDescriptors = NiProcListBuild(descriptors);
    NiRTLightsGlobal(*renderer);
    renderer->rootState->lights = renderer->lights;
    // The span only looks into the renderer's records, so it has to be set again whenever the
    // lights are replaced. Without lights it is empty.
    batch.lights = renderer->lights ? std::span<NiLightRecord>(renderer->lights->records) : std::span<NiLightRecord>();
}

NiStatus ShadingBench::ShadeBatch(NiProcInstance& surface, int count)
{
    batch.needs = surface.needs;
    batch.sampleCount = count;
    // The lights come first, because the surface works with the colours they leave in the batch.
    // Their failure is returned and the surface is not run.
    const NiStatus status = NiShadeLights(batch, 0, count);
    return status ? status : NiProcShade(surface, batch, batch.results, count);
}

NiColorSample ShadingBench::Shade(const Descriptors& descriptors)
{
    EXPECT_EQ(ShadeBatch(*Make(descriptors)), NI_OK) << descriptors[0];
    return batch.results[0];
}

NiColor ShadingBench::Arriving(const char* light)
{
    Light({light});
    EXPECT_EQ(batch.lights.size(), 1u) << light;
    EXPECT_EQ(NiShadeLights(batch, 0, 1), NI_OK) << light;
    // A failed EXPECT does not end the function, so the empty case must be caught before the first
    // record is read.
    return batch.lights.empty() ? NiColor{} : batch.lights[0].colors[0];
}

NiTable* ShadingBench::AddTable(const char* name, const char* subName, NiDataType type, int32_t width, int32_t height,
                                const void* texels)
{
    NiTable* table = nullptr;
    const int32_t sizes[] = {width, height};
    // Depth is asked first, so a depth table is a DepthMap whatever its height.
    const NiOrganisation shape = type == NiDataType::Depth ? NiOrganisation::DepthMap
                                 : height                  ? NiOrganisation::Array2D
                                                           : NiOrganisation::Array1D;
    EXPECT_EQ(NfTableNew(table, context.get(), NiResidency::Memory), NI_OK);
    EXPECT_EQ(NfTableInit(table, type, sizes, shape, name), NI_OK);
    // A row has the height 0 but still one line of texels, hence the maximum with 1. With a width
    // of 0 nothing is copied and `texels` may be null.
    if (width > 0)
        std::memcpy(table->data, texels, size_t(table->elemSize) * width * std::max(height, 1));
    EXPECT_EQ(NfTableCacheAdd(Environment().tableCache, name, subName, table), NI_OK);
    // The cache holds a reference of its own, so the returned pointer is only borrowed and lasts
    // as long as the table is kept elsewhere.
    NfTableRelease(table);
    return table;
}

NiTable* ShadingBench::AddQuarters(const char* name, const char* subName)
{
    // The first row is the upper half: red is found at uv (0.25, 0.75). The last alpha is 51 / 255
    // = 0.2.
    const NiRGBA8 texels[] = {{255, 0, 0, 255}, {0, 255, 0, 255}, {0, 0, 255, 255}, {255, 255, 255, 51}};
    return AddTable(name, subName, NiDataType::RGBA8, 2, 2, texels);
}

template<class Floats>
static testing::AssertionResult AllNear(const Floats& actual, const Floats& expected, float tolerance)
{
    using Array = std::array<float, sizeof(Floats) / sizeof(float)>;
    // Works for types that consist of floats and nothing else, since their bytes are read as one
    // array. A NaN on either side fails, because its difference is never within the tolerance.
    const auto a = std::bit_cast<Array>(actual), b = std::bit_cast<Array>(expected);
    if (std::ranges::equal(a, b, [&](float x, float y) { return std::abs(x - y) <= tolerance; }))
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << testing::PrintToString(a) << " is not " << testing::PrintToString(b);
}

testing::AssertionResult Near(const NiColor& actual, const NiColor& expected, float tolerance)
{
    return AllNear(actual, expected, tolerance);
}

testing::AssertionResult Near(const NiColorSample& actual, const NiColorSample& expected, float tolerance)
{
    return AllNear(actual, expected, tolerance);
}

testing::AssertionResult Near(const NiVector& actual, const NiVector& expected, float tolerance)
{
    return AllNear(actual, expected, tolerance);
}
