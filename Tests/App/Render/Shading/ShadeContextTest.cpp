/*
 * Checks how light becomes a shade value, and how that value becomes a band of a ramp and a
 * colour. Lit prepares a context with one attribute and a set of lights, so the tests can ask for
 * values at once. Values run from 0 up to 3999; under Phong the lower half is matt shading and the
 * upper half the highlight. The remaining tests cover uniform colours, turned lights and lack of
 * memory.
 */
#include "App/Render/Shading/ShadeContext.h"

#include "App/Geometry/Matrix4.h"
#include "App/Render/Shading/Highlight.h"
#include "App/Scene/Light.h"
#include "App/System/AllocationFault.h"

#include <gtest/gtest.h>

namespace {

constexpr Vector3 kToViewer(0, 0, -1);
const ColorValue kBlack = ColorValue::Gray(0);
const ColorValue kWhite = ColorValue::Gray(1);

// Two such colours differ in their tint alone, so a blend of them can stay a spot colour.
ColorValue Spot(float tint)
{
    ColorValue color = ColorValue::Process(0.8f, 0.4f, 0, 0);
    color.kind = kColorCustom;
    color.tint = tint;
    color.SetName("Sea");
    return color;
}

// One attribute under lights that all lie behind the viewer.
struct Lit : ShadeContext {
    // The lights have to be in the list before SetupLights reads it. The bare pointer to the paint
    // stays with the object so that a test can still change its settings.
    Lit(int32_t shader, const ColorValue& fill, const ColorValue& shade, std::vector<float> intensities = {1})
    {
        paint = new PaintAttribute;
        paint->SetShader(shader);
        paint->fillColor = fill;
        paint->shadeColor = shade;
        PaintAttributeTable* const table = new PaintAttributeTable;
        table->AppendNew(paint);
        SetAttrList(table, true);
        for (const float intensity : intensities) {
            lights.Append(new Light);
            lights[lights.Count() - 1]->color.x = intensity;
        }
        SetupLights(lights, nullptr);
    }

    PaintAttribute* paint;
    OwningList<Light> lights;
};

} // namespace

TEST(ShadeContext, ShadeValueIsTheSquaredCosineAndUnderPhongTheHighlightAboveIt)
{
    const Vector3 tilted(0.6f, 0, -0.8f);
    const struct {
        const char* what;
        int32_t shader;
        std::vector<float> lights;
        Vector3 normal, highlight;
        float value;
    } cases[] = {
        {"tilted", kShadeDiffuse, {1}, tilted, {}, 2560},
        {"full light stays in the range", kShadeDiffuse, {1, 1}, kToViewer, {}, 3999},
        {"turned away", kShadePhong, {1}, -tilted, kToViewer, 0},
        {"no light", kShadePhong, {}, kToViewer, kToViewer, 0},
        {"matt half of Phong", kShadePhong, {1}, tilted, {}, 1280},
        {"beside the highlight", kShadePhong, {1}, tilted, {0.995f, 0, -0.1f}, 1280},
        {"in that of a weak light", kShadePhong, {0.25f}, kToViewer, kToViewer, 1000},
        {"in those of two", kShadePhong, {0.25f, 0.5f}, kToViewer, kToViewer, 2999.98f},
        {"a weak one leaves a full one as it is", kShadePhong, {1, 0.25f}, kToViewer, kToViewer, 3999},
    };
    // The tilted normal has a cosine of 0.8: 0.64 * 4000 = 2560, or 0.64 * 2000 = 1280 in the matt
    // half. A light of 0.25 seen head on gives 500 matt and 500 of highlight. Two lights give 1500
    // and slightly less than 1500, as the strength of a highlight stops just short of 1.
    for (const auto& c : cases)
        EXPECT_NEAR(Lit(c.shader, kWhite, kBlack, c.lights).ColorAtPatch(0, c.normal, c.highlight), c.value, 0.01)
            << c.what;
}

TEST(ShadeContext, HighlightsFallOffWithinTheirTables)
{
    EXPECT_NEAR(HighlightStrength(1, 0), 0.999985, 1e-6);
    EXPECT_NEAR(HighlightStrength(1 - 256.5f / 1023.5f, 0), 0.460938, 1e-6);
    EXPECT_NEAR(HighlightStrength(0, 8), 0.000244141, 1e-8);
    EXPECT_EQ(HighlightStrength(0.85f, 100), 0);
    // A negative exponent returns the cosine as it is.
    EXPECT_EQ(HighlightStrength(0.3f, -1), 0.3f);
    EXPECT_EQ(HighlightStrength(50, 10), HighlightStrength(1, 10)) << "a light that is too long";
    // Exponents beyond the table give the same as its far end.
    EXPECT_EQ(HighlightStrength(0.9f, 5000), HighlightStrength(0.9f, 100));
}

TEST(ShadeContext, ColorsRunFromTheShadeColorOverTheFillToWhite)
{
    const ColorValue red = ColorValue::Process(0, 1, 1, 0), blue = ColorValue::Process(1, 0.5f, 0, 0.4f);
    const struct {
        const char* what;
        int32_t shader;
        ColorValue fill, shade;
        float value;
        ColorValue expected;
    } cases[] = {
        {"unlit", kShadeDiffuse, red, kBlack, 0, ColorValue::Process(0, 1, 1, 0.8f)},
        {"half lit", kShadeDiffuse, red, kBlack, 2000, ColorValue::Process(0, 1, 1, 0.4f)},
        {"gray stays gray", kShadeDiffuse, kWhite, kBlack, 2000, ColorValue::Gray(0.6f)},
        {"a shade of colour", kShadeDiffuse, red, blue, 2000, ColorValue::Process(0.4f, 0.8f, 0.6f, 0.1f)},
        {"white into a spot colour", kShadeDiffuse, kWhite, Spot(1), 2000, Spot(0.4f)},
        {"a spot colour into white", kShadeDiffuse, Spot(1), kWhite, 2000, Spot(0.6f)},
        {"two tints", kShadeDiffuse, Spot(0.5f), Spot(1), 2000, Spot(0.7f)},
        {"Phong is fully lit in the middle", kShadePhong, red, kBlack, 2000, red},
        {"highlight", kShadePhong, blue, kBlack, 2500, ColorValue::Process(0.7f, 0.35f, 0, 0.328f)},
        {"a highlight on gray is lighter", kShadePhong, ColorValue::Gray(0.5f), kBlack, 2500, ColorValue::Gray(0.59f)},
        {"highlight of a spot colour", kShadePhong, Spot(1), kWhite, 2500, Spot(0.7f)},
        {"highlight of white", kShadePhong, kWhite, Spot(1), 2500, Spot(0)},
        {"highlight of two tints", kShadePhong, Spot(0.5f), Spot(1), 2500, Spot(0.65f)},
        {"flat", kShadeFlat, red, kBlack, 0, red},
    };
    for (const auto& c : cases) {
        Lit shading(c.shader, c.fill, c.shade);
        // The ramp is computed for attribute 0 first, as the call after it is given a value and no
        // attribute.
        shading.ComputeRamp(0, 10);
        // Even unlit, the shade colour has a share of just 0.8, and so of 0.4 at 2000. Red into
        // blue then has 0.6 * 1 + 0.4 * 0.5 = 0.8 magenta, and the tints 0.5 and 1 give 0.6 * 0.5
        // + 0.4 * 1 = 0.7.
        const ColorValue color = shading.ShadeColorDefault(c.value);
        EXPECT_EQ(color.kind, c.expected.kind) << c.what;
        for (const auto part : {&ColorValue::c, &ColorValue::m, &ColorValue::y, &ColorValue::tint})
            EXPECT_NEAR(color.*part, c.expected.*part, 1e-5) << c.what;
        // The black part isn't compared for grays.
        EXPECT_TRUE(color.kind == kColorGray || std::fabs(color.k - c.expected.k) < 1e-5) << c.what;
    }
}

TEST(ShadeContext, RampsDivideTheRange)
{
    const struct {
        int32_t steps;
        std::vector<float> values;
    } cases[] = {{3, {1333, 2666, 3999, 3999, 3999}}, {4, {1000, 2000, 3000, 4000, 3999}}, {0, {4000, 3999}}};
    Lit shading(kShadeDiffuse, kWhite, kBlack);
    // Before a ramp is computed, every value asked for here falls into band 0.
    EXPECT_EQ(shading.FindRampIndex(3000), 0);
    for (const auto& c : cases) {
        shading.ComputeRamp(0, c.steps);
        // The range of 4000 is divided and rounded down: a third is 1333. Bands past the last give
        // 3999, and zero steps act as one band.
        for (int32_t band = 0; band < std::ssize(c.values); band++)
            EXPECT_EQ(shading.RampValueAt(band), c.values[band]) << c.steps;
    }
    // The loop ended with a ramp of zero steps, so one of four is needed again.
    shading.ComputeRamp(0, 4);
    // A value on the upper end of a band still belongs to it, and what exceeds the range goes to
    // the last band.
    EXPECT_EQ(shading.FindRampIndex(2000), 1);
    EXPECT_EQ(shading.FindRampIndex(2000.5f), 2);
    EXPECT_EQ(shading.FindRampIndex(9000), 3);
}

TEST(ShadeContext, KnowsWhatTheLightCannotChange)
{
    EXPECT_TRUE(Lit(kShadePhong, {}, kBlack).IsUniformColor(0));
    EXPECT_TRUE(Lit(kShadeFlat, kWhite, kBlack).IsUniformColor(0));
    EXPECT_TRUE(Lit(kShadeDiffuse, kBlack, kBlack).IsUniformColor(0));
    EXPECT_FALSE(Lit(kShadeDiffuse, kWhite, kBlack).IsUniformColor(0));
    // Metal can change even where fill and shade are the same.
    EXPECT_FALSE(Lit(kShadeMetal, kBlack, kBlack).IsUniformColor(0));

    Lit phong(kShadePhong, kWhite, kBlack);
    phong.paint->ka = 1;
    // Setting ka to 1 isn't enough while ks still lets the light change something; with ks at 0 as
    // well the colour is uniform.
    EXPECT_FALSE(phong.IsUniformColor(0));
    phong.paint->ks = 0;
    EXPECT_TRUE(phong.IsUniformColor(0));
}

TEST(ShadeContext, LightsAreTurnedByTheMatrixAndGoneWithoutMemory)
{
    Lit shading(kShadeDiffuse, kWhite, kBlack, {0.5f});
    // The length of 7 must not count: turned onto the y axis, the light gives 0.5 * 4000 = 2000 on
    // a patch that faces it.
    shading.lights[0]->direction = {7, 0, 0};
    Matrix4 turn;
    turn.RotateZ(90);
    EXPECT_EQ(shading.SetupLights(shading.lights, &turn), 0);
    EXPECT_NEAR(shading.ColorAtPatch(0, {0, 1, 0}, {}), 2000, 0.01);

    // The new light is made before the fault is set, so the allocation that fails is one within
    // SetupLights.
    shading.lights.Append(new Light);
    const AllocationFault fault(0);
    EXPECT_EQ(shading.SetupLights(shading.lights, &turn), 1);
    // After a failure the earlier light is gone as well, so the patch is dark rather than lit by
    // an outdated set.
    EXPECT_EQ(shading.ColorAtPatch(0, {0, 1, 0}, {}), 0);
}

TEST(ShadeContext, ReflectsAboutANormal)
{
    // The part along the normal is turned round: the product with it is -1, so y goes from -1 to
    // -1 + 2 = 1.
    EXPECT_EQ(ReflectVector({1, -1, 0}, {0, 1, 0}), Vector3(1, 1, 0));
}
