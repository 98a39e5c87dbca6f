/*
 * Checks how a contour is drawn, marked, hit and selected when it is seen through a camera. The
 * fixture joins a recording port to a CameraMapping, so that drawing calls become texts, which the
 * tests compare with the pixels they expect. One contour of a line, a curve and a line serves
 * throughout, beside contours of a single point. Drawing counts y downwards, while the points and
 * rectangles for hits count it upwards: the contour's point (100, 100) is drawn at (600, 400) but
 * hit at (600, 600).
 */
#include "App/Geometry/View/CameraMapping.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Geometry/View/RecordingPort.h"

#include <gtest/gtest.h>

namespace {

constexpr int kSize = 1000; // pixels
constexpr char kContour[] = "-100 0 m 0 0 l 0 50 50 100 100 100 c 100 -100 l";

using Drawn = std::vector<std::string>;

// Looks straight at the artwork: a unit is a pixel, and the origin is seen at (500, 500).
class Path2DCamera : public testing::Test {
protected:
    Path2DCamera() { mapping.SetDeviceRect({0, 0}, {kSize, kSize}); }

    static Camera FrontCamera()
    {
        Camera camera;
        camera.SetEye({0, 0, -500});
        camera.SetTarget({0, 0, 0});
        // From the eye at z -500 this puts the near plane at z -250. Artwork moved to z -251 is
        // 249 away from the eye, so it falls just in front of that plane.
        camera.SetNearDistance(250);
        camera.SetViewSize(kSize);
        camera.SetPerspective(false);
        return camera;
    }
    void MoveArtwork(float z)
    {
        Matrix4 matrix;
        matrix.Translate(0, 0, z);
        mapping.camera.SetModelMatrix(matrix);
    }

    // Declared before the mapping, which is given its address: members are built in this order and
    // destroyed in the reverse one.
    RecordingPort port{kSize, kSize};
    CameraMapping mapping{&port, FrontCamera()};
};

} // namespace

TEST_F(Path2DCamera, DrawsTheSegmentsThatTheModeAsksFor)
{
    const std::string line1 = "line 400,500 500,500", curve = "curve 500,500 500,450 550,400 600,400",
                      line2 = "line 600,400 600,600";
    // A pattern alternates the four anchors with the three segments between them, so its middle
    // character belongs to the curve. In mode 8, marking that one draws the curve alone, while
    // marking the third anchor draws the curve and the last line, which meet there.
    const struct {
        const char* selected;
        int mode;
        Drawn drawn;
    } cases[] = {
        {"o-o-o-o", 0, {line1, curve, line2}},
        {"*=*=*=*", 0, {line1, curve, line2}},
        {"o-o-o-o", 8, {}},
        {"o-o-*-o", 8, {curve, line2}},
        {"o-o=o-o", 8, {curve}},
        {"*=*=*=*", 8, {line1, curve, line2}},
        {"o-o-o-o", 4, {line1, curve, line2}},
        {"o-*-*-o", 4, {line2}},
        {"*=*=*=*", 4, {}},
    };
    for (const auto& c : cases) {
        TextContour contour(kContour);
        SetSelected(contour, c.selected);
        contour.SelectPoints(0, nullptr);
        EXPECT_EQ(contour.DrawThroughCamera(mapping, c.mode), 0);
        // Taking the texts also empties the record, so a case doesn't see what the one before it
        // drew.
        EXPECT_EQ(port.TakeDrawn(), c.drawn) << c.selected << " mode " << c.mode;
    }
}

TEST_F(Path2DCamera, LeavesOutAnchorsInFrontOfTheNearPlane)
{
    TextContour contour(kContour);
    const TextContour point("10 20 m");
    contour.DrawMarksThroughCamera(mapping);
    EXPECT_EQ(port.TakeDrawn(), Drawn()) << "nothing is selected";

    SetSelected(contour, "o-o-*-o");
    contour.SelectPoints(0, nullptr);
    contour.flags |= kPathLocked;
    contour.DrawMarksThroughCamera(mapping);
    point.DrawThroughCamera(mapping, 0);
    EXPECT_EQ(port.TakeDrawn(),
              (Drawn{"anchor 400,500 selected locked", "anchor 500,500 locked", "anchor 600,400 selected locked",
                     "anchor 600,600 selected locked", "cross 510,480"}));
    mapping.camera.SetPerspective(true);
    MoveArtwork(-251);
    contour.DrawMarksThroughCamera(mapping);
    point.DrawThroughCamera(mapping, 0);
    EXPECT_EQ(port.TakeDrawn(), Drawn());
}

TEST_F(Path2DCamera, HitsAnchorsBeforeTheSegmentsBesideThem)
{
    const struct {
        const char* what;
        Point2D point;
        PathHit hit;
        int segment; // -1 for none
        Point2D hitPoint;
    } cases[] = {
        {"the start", {402, 500}, kHitAnchor, -1, {400, 500}},
        {"a line", {450, 502}, kHitSegment, 0, {450, 500}},
        {"the end of a line", {502, 500}, kHitAnchor, 0, {500, 500}},
        {"a curve", {531, 569}, kHitSegment, 1, {531.25f, 568.75f}},
        {"the end of a curve", {600, 598}, kHitAnchor, 1, {600, 600}},
        {"the last line", {601, 450}, kHitSegment, 2, {600, 450}},
        {"beside all", {450, 510}, kHitNothing, -1, {}},
    };
    const TextContour contour(kContour);
    for (const auto& c : cases) {
        // Starts as a real segment, so a hit on the start anchor, or no hit, has to set it to
        // null.
        Segment2D* segment = contour.segments[0];
        Vector3 hitPoint;
        ASSERT_EQ(contour.HitTestThroughCamera(mapping, c.point, &segment, hitPoint), c.hit) << c.what;
        EXPECT_EQ(segment, c.segment < 0 ? nullptr : contour.segments[c.segment]) << c.what;
        // Null is allowed for a caller that doesn't need the segment, and the kind of hit stays
        // the same.
        EXPECT_EQ(contour.HitTestThroughCamera(mapping, c.point, nullptr, hitPoint), c.hit) << c.what;
        if (c.hit == kHitNothing)
            continue;
        EXPECT_NEAR(hitPoint.x, c.hitPoint.x, 2) << c.what;
        EXPECT_NEAR(hitPoint.y, c.hitPoint.y, 2) << c.what;
        Vector3 middle;
        // The camera looks straight at the page, so the depth of the page's origin holds for the
        // other points on it too.
        mapping.camera.PlanarToScreen({}, middle);
        EXPECT_NEAR(hitPoint.z, middle.z, 0.01) << c.what;
        if (segment) {
            EXPECT_EQ(contour.segments.Current(), segment) << c.what;
        }
    }
}

TEST_F(Path2DCamera, MeetsRectanglesOnThePage)
{
    // The rectangle from (535, 538) to (540, 543) touches the curve's chord, at (538, 538) for
    // one, but the curve itself runs above y 570 there. It must not count as met.
    const struct {
        const char *what, *contour;
        Rect2D rect;
        bool meets;
    } cases[] = {
        {"the start inside", kContour, {390, 490, 410, 510}, true},
        {"an end inside", kContour, {590, 390, 610, 410}, true},
        {"across a line", kContour, {440, 490, 460, 510}, true},
        {"across a curve", kContour, {520, 560, 540, 580}, true},
        {"between the chord and the curve", kContour, {535, 538, 540, 543}, false},
        {"a contour without segments", "0 0 m", {490, 490, 510, 510}, false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(TextContour(c.contour).SelectInRectThroughCamera(mapping, c.rect), c.meets) << c.what;
}
