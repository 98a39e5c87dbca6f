/*
 * Checks the arithmetic of the view: projecting points to the screen and back, fitting the aspect,
 * classifying bounds, clipping polygons and lines, and converting vertices for shading. ViewOf
 * builds the view box that the view tests share. Its 90 degrees make the perspective view at depth
 * z reach from -z to z on both axes, so the expected numbers can be worked out by hand.
 */
#include "PlugIns/Raster/Library/Geometry/Bounds.h"
#include "PlugIns/Raster/Library/Geometry/Clipper.h"
#include "PlugIns/Raster/Library/Scene/OutputDescription.h"

#include <gtest/gtest.h>

namespace {

// 100 x 100 samples that show 90 degrees, from z = 10 to 1000.
NiViewBox ViewOf(NiProjection projection = NiProjection::Perspective, RasterOutputDesc output = {100, 100})
{
    NiViewBox viewBox;
    NiViewPortSetup(
        viewBox, output,
        {.projection = projection, .viewAngle = 90, .viewSize = 200, .hither = 10, .yon = 1000, .matrix = {}});
    return viewBox;
}

TEST(RasterView, MapsTheVolumeToTheScreenAndBack)
{
    for (NiProjection projection : {NiProjection::Perspective, NiProjection::Parallel}) {
        const NiViewBox viewBox = ViewOf(projection);
        EXPECT_NEAR(viewBox.Project({0, 0, 10}).z, 1, 0.01);
        EXPECT_NEAR(viewBox.Project({0, 0, 1000}).z, 32767, 0.01);
        // At z = 100 the perspective view is 200 wide, as the parallel one is at any depth, so
        // both must agree: x = 50 + 50 * 100 / 100 = 100 and y = 50 - 50 * 50 / 100 = 25.
        const NiVector screen = viewBox.Project({100, -50, 100});
        EXPECT_NEAR(screen.x, 100, 1e-3);
        EXPECT_NEAR(screen.y, 25, 1e-3);
        EXPECT_LT(NiVecLength(NiClipInfo(viewBox).Unproject(screen) - NiVector{100, -50, 100}), 0.01);
    }
}

TEST(RasterView, FitsTheAspectToOneAxis)
{
    // 100 samples over a view of 200 give a scale of 0.5, and the x scale is to the y scale as
    // aspectY is to aspectX. Without a flag the larger scale stays at 0.5, so the whole view fits;
    // a flag keeps its own axis at 0.5. Aspects of 1 and 0.5 fitted to x give y a scale of 0.5 /
    // 0.5 = 1.
    const struct {
        float aspectX, aspectY;
        uint16_t flags;
        float scaleX, scaleY;
    } cases[] = {{1, 0.75f, 0, 0.375f, 0.5f},
                 {0.5f, 1, 0, 0.5f, 0.25f},
                 {1, 0.5f, OUTPUT_FIT_X, 0.5f, 1},
                 {0.5f, 1, OUTPUT_FIT_Y, 1, 0.5f}};
    for (const auto& c : cases) {
        const NiViewBox viewBox =
            ViewOf(NiProjection::Parallel,
                   {.width = 100, .height = 100, .aspectX = c.aspectX, .aspectY = c.aspectY, .flags = c.flags});
        EXPECT_FLOAT_EQ(viewBox.scale.x, c.scaleX);
        EXPECT_FLOAT_EQ(viewBox.scale.y, c.scaleY);
    }
}

TEST(RasterView, ClassifiesBoxes)
{
    const struct {
        const char* what;
        NiBox box;
        NiVisibility visibility;
        // The largest screen y. The inside box reaches y = 10 at z = 50, so 50 + 50 * 10 / 50 =
        // 60. The box through the near plane is cut at z = 10 first, so 50 + 50 * 4 / 10 = 70.
        float yMax;
    } cases[] = {
        {"inside", {{-10, -10, 50}, {10, 10, 60}}, NiVisibility::Inside, 60},
        {"across a side", {{-10, -10, 50}, {90, 10, 60}}, NiVisibility::Partly, 60},
        {"through the near plane", {{-1, -1, -50}, {1, 4, 60}}, NiVisibility::Partly, 70},
        {"through it, but beside", {{70, -1, -50}, {80, 1, 60}}, NiVisibility::Outside, 0},
        {"behind the eye", {{-1, -1, -50}, {1, 1, 5}}, NiVisibility::Outside, 0},
        {"too far", {{-1, -1, 1001}, {1, 1, 2000}}, NiVisibility::Outside, 0},
    };
    NiScreenExtent extent;
    for (const auto& c : cases) {
        ASSERT_EQ(NiBoundClassify(ViewOf(), {}, NiBound::OfBox(c.box), extent), NI_OK);
        EXPECT_EQ(extent.visibility, c.visibility) << c.what;
        EXPECT_TRUE(c.visibility == NiVisibility::Outside || std::abs(extent.yMax - c.yMax) < 1e-3) << c.what;
    }
    EXPECT_EQ(NiBoundClassify(ViewOf(), {}, NiBound::OfSphere({}, 1), extent), NOT_SUPPORTED);
}

TEST(RasterView, ClipsPolygonsAndLines)
{
    const struct {
        const char* what;
        NiVector from, to; // a line, and with a step sideways a strip
        int ofPolygon, ofLine;
    } cases[] = {
        {"inside", {0, 0, 20}, {0, 5, 30}, 4, 2},
        {"before the near plane", {0, 0, -5}, {0, 5, 5}, 0, 0},
        {"beyond the far plane", {0, 0, 1001}, {0, 5, 2000}, 0, 0},
        {"through both", {0, -1, -5}, {0, -1, 2000}, 4, 2},
        {"through top and bottom", {0, -500, 20}, {0, 500, 20}, 4, 2},
    };
    const NiViewBox viewBox = ViewOf();
    NiClipper clipper(viewBox);
    const auto expectInside = [&](const char* what) {
        // Only the depth has a tolerance; x and y must not leave the picture at all.
        for (int i = 0; i < clipper.Count(); ++i)
            EXPECT_TRUE(NiBoxContains({{0, 0, 0.99f}, {100, 100, 32767.01f}}, NiVectorAt(clipper.Vertex(i)))) << what;
    };
    for (const auto& c : cases) {
        float strip[12];
        for (int i = 0; i < 4; ++i)
            NiStoreVector((i == 0 || i == 3 ? c.from : c.to) + NiVector{float(i / 2), 0, 0}, strip + 3 * i);
        clipper.NiClipPolygon(strip, 4, {});
        EXPECT_EQ(clipper.Count(), c.ofPolygon) << c.what;
        expectInside(c.what);
        clipper.NiClipLine(c.from, c.to);
        EXPECT_EQ(clipper.Count(), c.ofLine) << c.what;
        expectInside(c.what);
    }
}

TEST(RasterVertex, HoldsWhatIsNeededAndCanBeHad)
{
    // Position, normal, u and v, one more value.
    const float values[] = {0, 0, 5, 0, 0.6f, -0.8f, 0, 0, 7, 2, 0, 5, 0, 0, -1, 1, 0, 8, 0, 2, 5, 0, 0, -1, 0, 1, 9};
    const NiVertexArray input = {values, 3, 9, LAYOUT_NORMAL | LAYOUT_UV};
    // Vertex colours drop out because the input has none, and the normal is kept though it was not
    // asked for. The 17 floats are position 3, normal 3, reflection 3, NdotV 1, tangents 6 and the
    // extra value 1; u and v are not carried over.
    const NiVertexFormat format = NiVertexSize(input, NEED_REFLECT | NEED_NDOTV | NEED_TANGENTS | NEED_VERTEX_COLOR);
    ASSERT_EQ(format, (NiVertexFormat{NEED_NORMAL | NEED_REFLECT | NEED_NDOTV | NEED_TANGENTS, 17}));

    const NiMatrix identity;
    const NiVertexConversion conversion = {input, format, identity, identity, false};
    float vertex[17];
    conversion.Preshade(0, input.Normal(0), vertex);
    conversion.ComputeTangents(2, 0, 1, vertex);
    // The point is seen along (0, 0, 1), so NdotV is 0.8 and the reflection is (0, 0, 1) + 1.6 *
    // (0, 0.6, -0.8) = (0, 0.96, -0.28).
    const float expected[] = {0, 0, 5, 0, 0.6f, -0.8f, 0, 0.96f, -0.28f, 0.8f, 0, -0.8f, -0.6f, -1, 0, 0, 7};
    for (int i = 0; i < format.size; ++i)
        EXPECT_NEAR(vertex[i], expected[i], 1e-5) << i;
}

} // namespace
