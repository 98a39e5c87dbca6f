/*
 * Builds small scenes on a SceneBench and checks how a renderer keeps its stack of states, its
 * lists of lights and its lists of procedures. The tests hand descriptors over as text, call the
 * set-up functions directly instead of rendering, and then read the lists off the root and current
 * states. Reds turns a light list into digits, so that one string comparison covers which lights
 * are in it, their order and their strength.
 */
#include "PlugIns/Raster/Library/Scene/Lights.h"
#include "PlugIns/Raster/Library/Scene/ProcList.h"
#include "PlugIns/Raster/Library/Scene/ShadeContext.h"
#include "Tests/PlugIns/Raster/Library/Scene/SceneBench.h"

#include <gtest/gtest.h>

namespace {

using Texts = std::vector<const char*>;

// Each light by the red of its colour, in tenths.
std::string Reds(const NiRTLightList* lights)
{
    // A null list gives an empty string, just as an empty one does. The last sample of the batch
    // is read, and rounding keeps a float just below a tenth from losing its digit. One digit per
    // light is enough for reds up to 0.9.
    std::string reds;
    for (size_t i = 0; lights && i < lights->records.size(); ++i)
        reds += char('0' + std::lround(lights->records[i].colors[kNiBatch - 1].r * 10));
    return reds;
}

// Takes the lights for all states first, then visits the states from the root. A nonzero status
// from the first step is returned as it is, and no state is visited.
NiStatus SetUpLights(NiRenderer& renderer)
{
    const NiStatus status = NiRTLightsGlobal(renderer);
    return status ? status : NiStateWalkPre(*renderer.rootState, [&](NiState& state) {
        return NiRTLightsForState(renderer, state);
    });
}

TEST(NiStates, OnlyTwoKindsOfRendererAreMade)
{
    SceneBench bench;
    NiRef<NiRenderer> other;
    const auto make = [&](int kind) {
        return NfRenderNew(*bench.context, NiRendererKind(kind), other, nullptr, &bench.output, nullptr, nullptr,
                           nullptr);
    };
    EXPECT_EQ(make(2), NI_OK);
    EXPECT_EQ(make(3), UNKNOWN_RENDERER_TYPE);
    EXPECT_EQ(make(12), STUBBED_OUT);
    bench.context->mode = 1;
    EXPECT_EQ(make(1), STUBBED_OUT);
    // The first call filled other, so null here shows that a failing call does not leave the
    // earlier renderer in it.
    EXPECT_EQ(other, nullptr);
}

TEST(NiStates, APushedStateStartsFromItsParentAndLeavesItAlone)
{
    SceneBench bench;
    NiRenderer& renderer = *bench.renderer;
    renderer.SetAttributes(Texts{"flat"});
    const NiMatrix view = renderer.rootState->transform;
    renderer.PushState();
    renderer.SetTransform({{{2, 0, 0, 0}, {0, 2, 0, 0}, {0, 0, 2, 0}, {0, 0, 0, 1}}});
    renderer.PushState();
    renderer.SetTransform(NiMatTranslate({}, {1, 0, 0}));
    // The innermost transform acts first: the origin moves to (1, 0, 0), the scale doubles that to
    // (2, 0, 0), and the root's view comes last. With scale and move exchanged, the point would
    // reach the view at (1, 0, 0).
    EXPECT_EQ(NiXformPoint(renderer.currentState->transform, {}), NiXformPoint(view, {2, 0, 0}));
    EXPECT_EQ(renderer.currentState->attributes.get(), renderer.rootState->attributes.get());
    // There were only two pushes, so the third pop finds the root alone and must leave it in
    // place.
    for (int i = 0; i < 3; ++i)
        renderer.PopState();
    EXPECT_EQ(renderer.currentState.get(), renderer.rootState.get());
    EXPECT_EQ(renderer.rootState->transform, view);
}

TEST(NiStates, ALightReachesItsOwnStateOrWithItsFlagAllOfThemAndNeverTwice)
{
    for (const std::string options : {"", "flags=4"}) {
        SceneBench bench(options.c_str());
        NiRenderer& renderer = *bench.renderer;
        renderer.SetLights(Texts{"ambient color=.1"});
        renderer.PushState();
        renderer.SetLights(Texts{"infinite color=.2", "infinite color=.3 flags=4"});
        ASSERT_EQ(SetUpLights(renderer), NI_OK);
        // The flagged 0.3 also reaches the root, above the state that it was set in. The child
        // lists its own 0.2 first, and 0.3 just once, although that light is both its own and
        // meant for all.
        EXPECT_EQ(Reds(renderer.rootState->lights), "13") << options;
        EXPECT_EQ(Reds(renderer.currentState->lights), "213") << options;
    }
}

TEST(NiStates, ALightThatFailsIsReportedOnceAndLeftOut)
{
    SceneBench bench;
    bench.renderer->SetLights(Texts{"phong", "ambient color=.1"});
    ASSERT_EQ(SetUpLights(*bench.renderer), NI_OK);
    EXPECT_EQ(Reds(bench.renderer->rootState->lights), "1");
    EXPECT_EQ(bench.reported, std::vector{RETURN_TYPE_MISMATCH | LIGHT_ERROR});
}

TEST(NiStates, OccludersOfOneColourAreCountedTogether)
{
    SceneBench bench;
    bench.renderer->SetLights(Texts{"infinite color=.8"});
    ASSERT_EQ(SetUpLights(*bench.renderer), NI_OK);
    NiRTLightList& lights = *bench.renderer->lights;
    NiLightRecord& light = lights.records[0];
    // An occluder added with a count of 0 gets an entry but is no shadow yet. The two black ones
    // share a colour, so their counts add up in one entry: 1 + 2 = 3.
    NiShadowListAdd(light, {1, 0, 0, 0.5f}, 0);
    EXPECT_FALSE(NiShadowListsAny(lights));
    NiShadowListAdd(light, {0, 0, 0, 1}, 1);
    NiShadowListAdd(light, {0, 0, 0, 1}, 2);
    ASSERT_EQ(light.shadows->entries.size(), 2u);
    EXPECT_EQ(light.shadows->entries[1].count, 3);

    NiShdrContext context;
    NiShadowListsFlush(lights);
    NiShadeLight(light, context, 0, kNiBatch);
    EXPECT_EQ(Reds(&lights), "0");
    NiLightsReset(lights);
    NiShadeLight(light, context, 0, kNiBatch);
    EXPECT_EQ(Reds(&lights), "8");
    NiShadowListsReset(lights);
    EXPECT_FALSE(NiShadowListsAny(lights));
}

TEST(NiStates, TheDepthRendererListsEachLightWithAMapOnce)
{
    SceneBench bench;
    NiRenderer& renderer = *bench.renderer;
    renderer.SetLights(Texts{"infinite", "infinite flags=2"});
    renderer.PushState();
    renderer.SetLights(Texts{"infinite flags=6", "infinite flags=2", "infinite flags=4"});
    NiState& child = *renderer.currentState;
    // Flag 2 marks a light with a map and flag 4 one for all states, so 6 is both. The renderer's
    // list gets the root's second light and the child's first, and the child's list gets entry 1,
    // which has a map but stays local.
    ASSERT_EQ(NiLightsBuild(renderer) | NiLocalLightsBuild(renderer, child), NI_OK);
    EXPECT_EQ(renderer.lights->records.size(), 2u);
    ASSERT_EQ(child.lights->records.size(), 1u);
    EXPECT_EQ(child.lights->records[0].instance, child.lightDescriptors->entries[1].instance);
}

TEST(NiStates, TheApplicationHandsOverDescriptorsInBatches)
{
    static constexpr const char* kTexts[] = {"phong color@1", "flat"};
    static constexpr uint16_t kEachItsOwn[] = {0, 1};
    static std::vector<NiDescriptorBatch> batches;
    static NiReply lastReply;
    // A batch without groups is one group, and if it is the only batch the index map stays empty.
    // In the second case the first batch fills entries 0 and 1, so the starts 0 and 1 of the next
    // one become 2 and 3.
    const struct {
        std::vector<NiDescriptorBatch> batches;
        NiReply lastReply;
        std::vector<uint16_t> groups;
    } cases[] = {
        {{{kTexts, {}}}, NiReply::None, {}},
        {{{kTexts, {}}, {kTexts, kEachItsOwn}}, NiReply::None, {0, 2, 3}},
        {{{kTexts, {}}}, NiReply::Stop, {}},
    };
    for (const auto& c : cases) {
        SceneBench bench;
        batches = c.batches;
        lastReply = c.lastReply;
        // The callbacks capture nothing and work on the statics. The second offers the first batch
        // that is left and the third erases it; without that the same batch would be offered again
        // and again. Once none are left, lastReply ends the exchange.
        bench.renderer->app.attributes = {
            [](void*, void*) { return NiReply::Done; },
            [](void*, void*, NiDescriptorBatch& batch) {
                return batches.empty() ? lastReply : (batch = batches[0], NiReply::Done);
            },
            [](void*, void*, const NiDescriptorBatch&) { return batches.erase(batches.begin()), NiReply::Done; }};
        const bool stops = c.lastReply == NiReply::Stop;
        EXPECT_EQ(NiStateSetObject(*bench.renderer, &bench, nullptr), stops ? TERMINATE : NI_OK);
        const NiProcList* const list = bench.renderer->rootState->attributes;
        ASSERT_EQ(list == nullptr, stops);
        // stops is tested first, because list is null in that case and must not be read.
        EXPECT_TRUE(stops ||
                    (list->entries.size() == 2 * c.batches.size() && std::ranges::equal(list->indexMap, c.groups)));
    }
}

} // namespace
