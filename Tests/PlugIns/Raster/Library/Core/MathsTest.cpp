/*
 * Tests the matrix, camera, number, bound and color functions of the raster library. Where it can,
 * a test compares two ways to one result, such as an array against single vectors or a product
 * against the identity; the others use values worked out by hand, including inputs that must be
 * refused.
 */
#include "PlugIns/Raster/Library/Core/Bound.h"
#include "PlugIns/Raster/Library/Core/Camera.h"
#include "PlugIns/Raster/Library/Core/Color.h"
#include "PlugIns/Raster/Library/Core/Numbers.h"

#include <gtest/gtest.h>

namespace {

// Affine, with the translation in the last row. Its determinant is negative, so it also mirrors.
constexpr NiMatrix kSkewed = {{{2, 1, 0, 0}, {-1, 3, 2, 0}, {0.5f, 0, -4, 0}, {7, -8, 9, 1}}};

void ExpectIdentity(const NiMatrix& m)
{
    for (int i = 0; i < 16; ++i)
        EXPECT_NEAR(m[i / 4][i % 4], i / 4 == i % 4, 1e-5) << i;
}

TEST(NiMaths, AnArrayIsNormalizedAsEachOfItsVectorsIs)
{
    // The squares of 1e-30 and 1e30 leave the range of float. Only vector 5 is scaled, and its
    // neighbors must not suffer from it.
    for (const float oddLength : {1.f, 0.f, 1e-30f, 1e30f}) {
        NiVector vectors[11], units[11];
        for (int i = 0; i < 11; ++i) {
            vectors[i] = NiVector{float(i), -2, 7.f - i} * (i == 5 ? oddLength : 1);
            units[i] = NiVecUnit(vectors[i]);
        }
        NiNormalizeArray(vectors, 11);
        for (int i = 0; i < 11; ++i)
            EXPECT_LT(NiVecLength(vectors[i] - units[i]), 1e-6) << i << " beside a length of " << oddLength;
    }
}

TEST(NiMaths, InversesUndoTheirMatrices)
{
    NiMatrix projective = kSkewed;
    // A nonzero value in the last column makes the matrix projective, which calls for the general
    // inverse.
    projective[1][3] = 0.25f;
    // The determinant is about 1e-9, small but not singular. The flat matrix below has two equal
    // rows and no inverse.
    const NiMatrix tiny = {{{0.001f, 0, 0, 0}, {0, 0.001f, 0, 0}, {0, 0, 0.001f, 0}, {0, 0, 0, 1}}};
    ExpectIdentity(NiMatMultiply(projective, *NiMatInvert(projective)));
    ExpectIdentity(NiMatMultiply(kSkewed, *NiMatInvertAffine(kSkewed)));
    ExpectIdentity(NiMatMultiply(tiny, *NiMatInvertAffine(tiny)));
    EXPECT_FLOAT_EQ(NiMatDeterminant(kSkewed), -27);

    const NiMatrix flat = {{{1, 2, 3, 0}, {1, 2, 3, 0}, {0, 1, 5, 0}, {0, 0, 0, 1}}};
    EXPECT_FALSE(NiMatInvert(flat));
    EXPECT_FALSE(NiMatInvertAffine(flat));
    EXPECT_FALSE(NiMatInvertAffine({{}}));
}

TEST(NiMaths, ANormalStaysUprightOnItsSurface)
{
    const NiVector a = {1, 2, 0}, b = {0, -1, 3};
    const NiVector normal = NiXformNormal(NiMatNormalXform(kSkewed), NiVecCross(a, b));
    // The transformed edges span the true surface, so their cross product gives the direction to
    // match. As the matrix mirrors, an inverse transpose alone would point the opposite way, and
    // the dot product would be -1.
    EXPECT_NEAR(NiVecDot(normal, NiVecUnit(NiVecCross(NiXformDir(kSkewed, a), NiXformDir(kSkewed, b)))), 1, 1e-6);
}

TEST(NiMaths, ACameraLooksAlongZWithYUp)
{
    NiCamera camera;
    NiMatrix view;
    ASSERT_EQ(NiCameraViewMatrix(camera, view), NI_OK);
    // The default eye is at z = -16384, so a depth of 3 becomes 16387.
    EXPECT_EQ(NiXformPoint(view, {1, 2, 3}), (NiVector{1, 2, 16387}));

    camera.flags = 0;
    camera.eye = {10, 0, 0};
    camera.aim = {};
    ASSERT_EQ(NiCameraViewMatrix(camera, view), NI_OK);
    EXPECT_EQ(NiXformPoint(view, {0, 2, 3}), (NiVector{3, 2, 10}));
    // Up is now parallel to the view. With the aim at the eye as well, the missing view direction
    // is reported first.
    camera.up = {2, 0, 0};
    EXPECT_EQ(NiCameraViewMatrix(camera, view), INVALID_CAMERA_UP_VECTOR);
    camera.aim = camera.eye;
    EXPECT_EQ(NiCameraViewMatrix(camera, view), INVALID_CAMERA_VIEW_VECTOR);
}

TEST(NiMaths, NumbersThatDoNotFitSaturate)
{
    EXPECT_EQ(NiToFixed(-1.5), -98304);
    EXPECT_EQ(NiToFixed(32768), INT32_MAX);
    EXPECT_EQ(NiToFixed(NAN), 0);
    // The exact product is -4.5.
    EXPECT_EQ(NiMulFix(-0x18000, 3), -4);
    // The remainder keeps the sign of its first operand, as % does in C++.
    EXPECT_EQ(NiModWrap(-3, 5), -3);
    EXPECT_EQ(NiModWrap(47, 5), 2);
    uint16_t state = 2415;
    EXPECT_EQ(NiRandom(state), 63120 * 397 % 65537);
}

TEST(NiMaths, BoundsConvertAndUnite)
{
    using enum NiBoundKind;
    const NiBound box = NiBound::OfBox({{0, 0, 0}, {1, 1, 9}}), ball = NiBound::OfSphere({1, 2, 3}, 2);
    NiBound out;
    ASSERT_EQ(NiBoundConvert(ball, out, Box), NI_OK);
    // `out` is operand and result at once. The ball's box runs from (-1, 0, 1) to (3, 4, 5), and
    // the union takes the lower minimum and the higher maximum on each axis.
    ASSERT_EQ(NiBoundUnion(box, out, out, Box), NI_OK);
    EXPECT_EQ(out.box, (NiBox{{-1, 0, 0}, {3, 4, 9}}));
    EXPECT_EQ(NiBoundUnion(box, {}, out, Box), NI_OK);
    EXPECT_EQ(out.kind, Infinite);
    EXPECT_EQ(NiBoundConvert({}, out, Box), FAILURE);
    EXPECT_EQ(NiBoundConvert(box, out, Sphere), NOT_SUPPORTED);
    EXPECT_EQ(NiBoundConvert(box, out, Own), UNKNOWN_BOUND_TYPE);
    // A union does not convert its operands, so the ball needs NiBoundConvert first.
    EXPECT_EQ(NiBoundUnion(box, ball, out, Box), NOT_SUPPORTED);
}

// The back is seen through what the front's opacity leaves, here half, times the front's filter:
// red is 0.25 + 0.5 * 1 = 0.75. NiCombineWeighted also scales by the back's opacity, giving 0.5. A
// negative opacity tints by its size but adds nothing to the result's opacity.
TEST(NiMaths, LayersCombineInPlace)
{
    const NiColorSample glass = {{0.25f, 0, 0, 0.5f}, {1, 0.5f, 0, 1}};
    const struct {
        NiCombineProc combine;
        float backOpacity;
        NiColor expected;
    } cases[] = {
        {NiCombine, 1, {0.75f, 0.25f, 0, 1}},
        {NiCombine, 0.5f, {0.75f, 0.25f, 0, 0.75f}},
        {NiCombineWeighted, 0.5f, {0.5f, 0.125f, 0, 0.75f}},
        {NiCombineWeighted, -0.5f, {0.5f, 0.125f, 0, 0.5f}},
    };
    for (const auto& c : cases) {
        NiColorSample front = glass;
        c.combine(front, {{1, 1, 1, c.backOpacity}, {0.5f, 0.5f, 0.5f, 1}}, front);
        EXPECT_EQ(front.color, c.expected) << c.backOpacity;
        // An opaque back leaves the front's filter as it was; otherwise the filters multiply, 0.5
        // * 0.5.
        EXPECT_EQ(front.filter.g, c.backOpacity < 1 ? 0.25f : 0.5f);
    }
}

} // namespace
