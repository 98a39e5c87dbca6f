/*
 * Tests how the renderer calls a surface's shading: in what batches, how often for a pixel and
 * with which geometry. Most tests open a Stage, let Probe swap in a function that records its
 * input, add primitives, render and check the records. The probe goes in after Open, since it
 * needs the renderer's state, and before Render. The last test does without it and checks the
 * picture and the reported errors instead.
 */
#include "PlugIns/Raster/Library/Scene/ProcList.h"
#include "PlugIns/Raster/Library/Scene/ShadeContext.h"
#include "Tests/PlugIns/Raster/Library/Scan/Stage.h"

#include <gtest/gtest.h>

namespace {

// Takes the place of the first attribute's surface, and notes what it is given.
struct Probe {
    struct Sample {
        NiVector P, N;
        NiVector2 uv, uvExtent;
    };

    // Changes only the instance at the start of group 0. The function captures nothing, so its
    // records are static and outlive a stage; they are emptied here for the next run.
    static void Install(Stage& stage, NiNeeds needs)
    {
        samples.clear();
        batches.clear();
        NiProcInstance* instance = nullptr;
        NiGetProcInstance(stage.renderer->currentState->attributes, stage.renderer->environment, 0, kNiFirstOfGroup,
                          instance);
        instance->needs = needs;
        instance->slots.Shade = [](NiProcInstance&, NiShadeContext& context, void* out, int count) {
            batches.push_back(count);
            for (int i = 0; i < count; ++i) {
                samples.push_back({context.P[i], context.N[i], context.uv[i], context.uvExtent[i]});
                static_cast<NiColorSample*>(out)[i] = {{0, 0, 0, 1}, {}};
            }
            return NI_OK;
        };
    }

    static inline std::vector<Sample> samples;
    static inline std::vector<int> batches;
};

TEST(RasterShading, BatchesTheSamplesOfOneSurface)
{
    // An active procedure gets all 40 pixels, and the batches of 30 and 10 show that no span of
    // ten is split between calls. Without needs, one sample stands for each of the four spans.
    const struct {
        NiNeeds needs;
        std::vector<int> batches;
    } cases[] = {{PROC_ACTIVE, {30, 10}}, {0, {4}}};
    for (const auto& c : cases) {
        Stage stage(40, 1);
        stage.Open();
        Probe::Install(stage, c.needs);
        for (float x : {0, 10, 20, 30})
            stage.Add(stage.Rectangle(x, 0, x + 10, 1));
        stage.Render();
        EXPECT_EQ(Probe::batches, c.batches);
    }
}

TEST(RasterShading, ShadesALayerOnceHoweverManyEdgesBeforeItCutTheRow)
{
    constexpr int kPixels = 40;
    // The wide case puts the same 40 pixels at x = 32727 to 32767, where steps of 0.125 are still
    // exact in a float. The 320 half blue strips at z = 0 lie in front of the red layer at z = 9.
    for (const int width : {kPixels, int(INT16_MAX)}) {
        Stage stage(width, 1);
        stage.Open();
        Probe::Install(stage, PROC_ACTIVE);
        const auto left = float(width - kPixels), right = float(width);
        stage.Add(stage.Rectangle(left, 0, right, 1, 9));
        for (float x = left; x < right; x += 0.125f)
            stage.Add(stage.Rectangle(x, 0, x + 0.125f, 1, 0, Stage::HalfBlue));
        stage.Render();
        EXPECT_EQ(Probe::samples.size(), size_t{kPixels}) << width;
    }
}

// A floor that reaches from behind the eye into the distance, with u and v from 0 to 1 along x and z.
TEST(RasterShading, GivesEachSampleItsPlaceOnTheSurface)
{
    Stage stage(40, 40);
    stage.LookAt({0, 0, 0}, {0, 0, 1}, 90);
    stage.Open();
    Probe::Install(stage, PROC_ACTIVE | NEED_POINT | NEED_NORMAL | NEED_UV | NEED_UV_EXTENT);
    stage.Add(
        stage.Polygon({-50, -8, -20, 0, 0, 50, -8, -20, 1, 0, 50, -8, 80, 1, 1, -50, -8, 80, 0, 1}, 5, LAYOUT_UV, 0));
    stage.Render();
    ASSERT_GT(Probe::samples.size(), 400u);
    for (const Probe::Sample& s : Probe::samples) {
        ASSERT_NEAR(s.P.y, -8, 0.01);
        ASSERT_NEAR(s.N.y, 1, 1e-4) << "turned towards the eye";
        ASSERT_NEAR(s.uv.u, (s.P.x + 50) / 100, 1e-3);
        ASSERT_NEAR(s.uv.v, (s.P.z + 20) / 100, 1e-3);
        // Half the picture is 20 rows and half the view 45 degrees, so a floor 8 below the eye
        // shows 8 * 20 / z rows under the middle. For z = 16 that is 10 rows; one row up gives 160
        // / 9 = 17.8, and v grows by about 0.018.
        const float zOfTheRowAbove = 160 / (160 / s.P.z - 1);
        ASSERT_NEAR(s.uvExtent.v, (zOfTheRowAbove - s.P.z) / 100, 0.01 * s.uvExtent.v);
    }
}

TEST(RasterShading, KeepsACoordinateOfOneAtTheNearPlane)
{
    Stage stage(4, 4);
    stage.LookAt({0, 0, 0}, {0, 0, 1}, 90);
    stage.Open();
    Probe::Install(stage, PROC_ACTIVE | NEED_UV);
    // The corners lie at z = 10, exactly the hither distance that the Stage sets and LookAt keeps.
    stage.Add(stage.Polygon({-9, -9, 10, 1, 1, 0, 9, 10, 1, 1, 9, -9, 10, 1, 1}, 5, LAYOUT_UV, 0));
    stage.Render();
    ASSERT_FALSE(Probe::samples.empty());
    for (const Probe::Sample& s : Probe::samples)
        EXPECT_NEAR(s.uv.u, 1, 1e-3);
}

TEST(RasterShading, RunsTheGlobalProcedureUnlessItIsASurface)
{
    // A surface given as the global procedure is reported and has no effect, but the render still
    // succeeds.
    const struct {
        const char* global;
        bool changes;
        std::vector<NiStatus> reported;
    } cases[] = {{"fog color=0,1,0", true, {}}, {"flat color=0,1,0", false, {INVALID_GLOBAL_AFTER | ATTR_ERROR}}};
    for (const auto& c : cases) {
        Stage stage(2, 1);
        stage.Open();
        stage.renderer->SetGlobalListA({&c.global, 1});
        stage.Add(stage.Rectangle(0, 0, 1, 1, 2000));
        stage.Add(stage.Rectangle(1, 0, 2, 1, 2000));
        ASSERT_EQ(stage.Render(), NI_OK);
        EXPECT_EQ(stage.At(1, 0) != Stage::kRed, c.changes) << c.global;
        EXPECT_EQ(Stage::reported, c.reported);
    }
}

} // namespace
