/*
 * Checks the geometry behind the shapes: where a face is hit, what lies in a polygon, how finely
 * curved patches and their textures are cut, and how double corners are dropped. BezierBend feeds
 * PatchDensity, which feeds DivisionsForDensity, and CurveCuts makes parts with common corners
 * agree on one density.
 */
#include "PlugIns/Raster/Plugin/FaceHit.h"
#include "PlugIns/Raster/Plugin/ObjectMeasure.h"
#include "PlugIns/Raster/Plugin/Tessellator.h"

#include <gtest/gtest.h>

namespace {

using Face = std::vector<ZVPoint3D>;

TEST(RasterShapes, AFaceIsHitAtTheDepthOfItsPlane)
{
    // The faces are all probed at x = 2, y = 5. The one steep in x has the depth 10 + 2 * 10 = 30
    // there, the one steep in y 10 + 5 * 10 = 60. A fan over seven corners has five triangles, and
    // the point is in the last.
    const struct {
        const char* what;
        Face face;
        std::optional<float> depth;
    } cases[] = {
        {"flat", {{0, 0, 7}, {10, 0, 7}, {10, 10, 7}, {0, 10, 7}}, 7},
        {"steep in x", {{0, 0, 10}, {10, 0, 110}, {10, 10, 110}, {0, 10, 10}}, 30},
        {"steep in y", {{0, 0, 10}, {0, 10, 110}, {10, 10, 110}, {10, 0, 10}}, 60},
        {"in the fifth triangle", {{0, 0, 7}, {4, 0, 7}, {8, 0, 7}, {9, 4, 7}, {8, 8, 7}, {5, 9, 7}, {0, 9, 7}}, 7},
        {"beside it", {{0, 0, 7}, {10, 0, 7}, {10, 10, 7}}, {}},
        {"edge-on", {{2, 0, 1}, {2, 10, 1}, {2, 10, 9}}, {}},
        {"in front of the eye", {{0, 0, -7}, {10, 10, -7}, {0, 10, -7}}, -7},
        {"two points", {{0, 5, 7}, {10, 5, 7}}, {}},
        {"none", {}, {}},
    };
    // A miss is compared as -1, so no case can use -1 as its depth.
    for (const auto& c : cases)
        EXPECT_NEAR(RasterHitFace(c.face, {2, 5}).value_or(-1), c.depth.value_or(-1), 1e-3) << c.what;
}

TEST(RasterShapes, APointIsInAPolygonByTheEvenOddRule)
{
    // At y = 5 the notch runs from x = 3.125 to 6.875. A point on the right edge counts as inside
    // and one on the left edge as outside.
    const Face notched = {{0, 0}, {10, 0}, {10, 10}, {5, 2}, {0, 10}};
    EXPECT_TRUE(RasterPointInPolygon(notched, {1, 5}));
    EXPECT_FALSE(RasterPointInPolygon(notched, {5, 5}));
    EXPECT_TRUE(RasterPointInPolygon(notched, {10, 5}));
    EXPECT_FALSE(RasterPointInPolygon(notched, {0, 5}));
    EXPECT_FALSE(RasterPointInPolygon({}, {0, 0}));
}

TEST(RasterShapes, LargeBentPatchesAreCutFinely)
{
    const float straight = BezierBend({{{0, 0, 0}, {1, 2, 3}, {2, 4, 6}, {3, 6, 9}}});
    const float quarterCircle = BezierBend({{{1, 0, 0}, {1, 0.55f, 0}, {0.55f, 1, 0}, {0, 1, 0}}});
    // A quarter circle cut in three has two turns of 30 degrees between its chords, which makes 2
    // * (1 - 0.866) = 0.268.
    EXPECT_NEAR(quarterCircle, 2 * (1 - std::cos(M_PI / 6)), 0.01);
    EXPECT_EQ(BezierBend({}), 0);
    EXPECT_EQ(DivisionsForDensity(PatchDensity(100, straight)), 4);
    EXPECT_EQ(DivisionsForDensity(PatchDensity(20, quarterCircle)), 4);
    EXPECT_EQ(DivisionsForDensity(PatchDensity(140, quarterCircle)), 15);
    EXPECT_EQ(DivisionsForDensity(PatchDensity(1e30f, quarterCircle)), 25);
    EXPECT_EQ(DivisionsForDensity(NAN), 4);
    // The sides are multiples of 16 from 16 to 4096: 50 pixels give 112, 9000 are held at 4096,
    // and an infinite extent falls back to 16.
    for (const auto& [pixels, size] : {std::pair{ZVPoint2D{0, 50}, TextureSize{16, 112}},
                                       {{25, 100}, {64, 208}},
                                       {{1296, 1296}, {1024, 1024}},
                                       {{2000, 500}, {2048, 512}},
                                       {{9000, 1}, {4096, 16}},
                                       {{INFINITY, 0}, {16, 16}}})
        EXPECT_EQ(TextureSizeForPixels(pixels), size) << pixels.x;
}

TEST(RasterShapes, PartsThatMeetAreCutAlikeAndOthersAsTheyNeed)
{
    const ZVPoint3D rim = {200, 0, 0}, rounded = {200.0001f, 0, 0}, rimBehind = {200, 0, 30}, top = {0, 200, 30};
    const ZVPoint3D hole = {10, 0, 0}, holeBehind = {10, 0, 30}, elsewhere = {0, 90, 0};
    CurveCuts cuts;
    cuts.Add(std::array{rim}, 0); // two contours of the front
    cuts.Add(std::array{hole}, 0);
    cuts.Add(std::array{hole, holeBehind}, 0.1f);
    cuts.Add(std::array{rimBehind, top}, 0.2f);
    // This part joins two earlier ones, as rounded is close enough to rim to be the same corner
    // and rimBehind already goes with top. Its density of 1 therefore reaches both, while hole
    // keeps 0.1.
    cuts.Add(std::array{rounded, rimBehind}, 1);
    EXPECT_EQ(cuts.DivisionsAt(hole), DivisionsForDensity(0.1f));
    for (const ZVPoint3D& corner : {rim, top, elsewhere})
        EXPECT_EQ(cuts.DivisionsAt(corner), 25) << corner.y;
    EXPECT_EQ(CurveCuts().DivisionsAt(rim), 4);
}

TEST(RasterShapes, ACellAtAPoleLosesTheFirstOfItsDoubleCorner)
{
    // The last corner is only 0.02 from the first, so the pair is found across the end of the
    // list. The second call must leave the remaining triangle alone.
    Tessellator::Vertex cell[] = {
        {{0, 0, 0}, {}, {0, 0}}, {{1, 0, 0}, {}, {1, 0}}, {{1, 1, 0}, {}, {2, 0}}, {{0.02f, 0, 0}, {}, {3, 0}}};
    const auto left = DropCoincidentVertex(DropCoincidentVertex(cell));
    ASSERT_EQ(left.size(), 3u);
    EXPECT_EQ(left[0].inTexture.x, 1);
    EXPECT_EQ(left[2].inTexture.x, 3);
}

} // namespace
