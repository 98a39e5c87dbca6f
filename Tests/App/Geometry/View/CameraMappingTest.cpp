/*
 * Draws lines and curves through a CameraMapping onto ports that record what arrives, and compares
 * this with pixels worked out by hand or by sampling. FrontCamera keeps the numbers simple, and
 * many tests run once in perspective and once without, because the cut at the near plane applies
 * to the lens alone. The remaining tests cover the page rectangle, the pixel bounds of a box and
 * the offsets that move a box to a chosen pixel.
 */
#include "App/Geometry/View/CameraMapping.h"
#include "App/Geometry/BBox3D.h"
#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/Curves/Bezier3D.h"
#include "Tests/App/Geometry/View/RecordingPort.h"

#include <gtest/gtest.h>

#include <random>

namespace {

constexpr int kSize = 1000; // pixels

// Keeps the curves drawn on it.
class CurvePort : public RecordingPort {
public:
    CurvePort() : RecordingPort(kSize, kSize) {}

    void DrawBezier(const Point2D& p0, const Point2D& p1, const Point2D& p2, const Point2D& p3) override
    {
        curves.emplace_back(p0, p1, p2, p3);
    }

    double DistanceTo(const Point2D& pixel) const
    {
        // With no curve drawn the result stays at 1000, far above the tolerances used, so a
        // missing curve fails the test.
        double least = kSize;
        for (const Bezier2D& curve : curves)
            for (int i = 0; i <= 400; i++)
                least = std::min(least, (curve.PointAt(i / 400.0) - pixel).Length());
        return least;
    }

    std::vector<Bezier2D> curves;
};

// Looks along z from z = -500; the near plane lies at -250. At z = 0 a unit is a pixel.
Camera FrontCamera(bool perspective)
{
    Camera camera;
    camera.SetEye({0, 0, -500});
    camera.SetTarget({0, 0, 0});
    camera.SetNearDistance(250);
    camera.SetViewSize(kSize);
    // Half of 90 degrees has the tangent 1: at a distance of 500 the view reaches 500 to either
    // side, which makes 1000 units on 1000 pixels.
    camera.SetLensAngle(90);
    camera.SetPerspective(perspective);
    return camera;
}

using Drawn = std::vector<std::string>;

} // namespace

TEST(CameraMapping, TheViewportOfItsCameraIsThePage)
{
    RecordingPort port(300, 200);
    Camera camera;
    // The mapping works on its own copy of the camera, so the change to the original on the next
    // line must not show in it.
    CameraMapping mapping(&port, camera);
    camera.SetPerspective(false);
    EXPECT_TRUE(mapping.camera.IsPerspective());
    EXPECT_EQ(mapping.camera.GetViewportWidth(), 300);
    EXPECT_EQ(mapping.camera.GetViewportHeight(), 200);

    mapping.SetPageRect({0, 0}, {1296, 648});
    EXPECT_EQ(mapping.camera.GetViewportWidth(), 1296);
    EXPECT_EQ(mapping.camera.GetViewportHeight(), 648);
    EXPECT_EQ(CameraMapping(nullptr, Camera()).camera.GetViewportWidth(), 640);
}

TEST(CameraMapping, CutsLinesAtTheNearPlaneOfALens)
{
    // World y points up and device y down: y = 200 is drawn at 299, above the middle at 499. The
    // entering line reaches the near plane z = -250 halfway, at x = 0, and so starts at pixel 500.
    // Depth 249, at z = -251, is still behind the plane.
    const struct {
        const char* what;
        Vector3 from, to;
        Drawn throughLens, without;
    } cases[] = {
        {"in view", {0, 0, 0}, {100, 200, 0}, {"line 500,499 600,299"}, {"line 500,499 600,299"}},
        {"entering", {-100, 0, -500}, {100, 0, 0}, {"line 500,499 600,499"}, {"line 400,499 600,499"}},
        {"behind the near plane", {0, 0, -400}, {100, 0, -251}, {}, {"line 500,499 600,499"}},
    };
    RecordingPort port(kSize, kSize);
    for (bool perspective : {true, false}) {
        CameraMapping mapping(&port, FrontCamera(perspective));
        mapping.SetDeviceRect({0, 0}, {kSize, kSize - 1});
        for (const auto& c : cases) {
            mapping.DrawLine3D(c.from, c.to);
            // Taking the record also empties it, so the shared port shows the next row nothing but
            // its own line.
            EXPECT_EQ(port.TakeDrawn(), perspective ? c.throughLens : c.without) << c.what;
        }
    }
}

TEST(CameraMapping, DrawsTheVisiblePartsOfCurves)
{
    std::mt19937 random(5);
    std::uniform_real_distribution<float> across(-200, 200);
    // The near plane at z = -250 lies within this range, so curves can start, end or dip behind
    // it.
    std::uniform_real_distribution<float> depth(-350, 150);
    for (bool perspective : {true, false}) {
        const double tolerance = perspective ? 8 : 2; // pixels; a picture in perspective is close, not exact
        for (int i = 0; i < 50; i++) {
            const auto point = [&] { return Vector3(across(random), across(random), depth(random)); };
            const Bezier3D curve(point(), point(), point(), point());
            CurvePort port;
            CameraMapping mapping(&port, FrontCamera(perspective));
            mapping.DrawCurve3D(curve);

            // Two checks complement each other. Each visible sample must lie close to something
            // drawn, which finds gaps, and the drawn length must match the visible length, which
            // finds parts drawn twice or drawn although hidden.
            double visibleLength = 0;
            Point2D last;
            bool lastVisible = false;
            for (int step = 0; step <= 200; step++) {
                Vector3 page;
                const bool visible = mapping.camera.WorldToScreen(curve.PointAt(step / 200.0), page) == 0;
                const Point2D pixel = mapping.PageToDeviceF(Point2DFromPoint3D(page));
                if (visible) {
                    ASSERT_LT(port.DistanceTo(pixel), tolerance) << "curve " << i << " at " << step;
                }
                // A step that passes the near plane is left out of the sum; the tolerance below
                // has to absorb that.
                if (visible && lastVisible)
                    visibleLength += (pixel - last).Length();
                last = pixel;
                lastVisible = visible;
            }
            double drawnLength = 0;
            for (const Bezier2D& drawn : port.curves)
                for (int step = 0; step < 100; step++)
                    drawnLength += (drawn.PointAt((step + 1) / 100.0) - drawn.PointAt(step / 100.0)).Length();
            ASSERT_NEAR(drawnLength, visibleLength, tolerance + 0.02 * visibleLength) << "curve " << i;
        }
    }
}

TEST(CameraMapping, CoversABoxWithAMargin)
{
    RecordingPort port(kSize, kSize);
    CameraMapping mapping(&port, FrontCamera(true));
    mapping.SetDeviceRect({0, 0}, {kSize, kSize});
    // A box without size still covers 7 by 7 pixels around (500, 500).
    EXPECT_EQ(mapping.BoxToDeviceRect(BBox3D(Vector3())), IntRect(497, 497, 504, 504));
    // Of the part in view the nearest face is the largest.
    EXPECT_EQ(mapping.BoxToDeviceRect({{-100, -50, -450}, {100, 50, 0}}), IntRect(297, 397, 703, 603));
}

TEST(CameraMapping, TellsTheWayToTheMiddleAndToAPixel)
{
    RecordingPort port(kSize, kSize);
    for (bool perspective : {true, false}) {
        Camera camera = FrontCamera(perspective);
        // The eye is now sqrt(600 * 600 + 800 * 800) = 1000 away from the target.
        camera.SetEye({600, 0, -800});
        const CameraMapping mapping(&port, camera);
        const BBox3D box({10, 20, 30}, {50, 80, 130});
        const struct {
            Vector3 offset;
            IntPoint pixel;
        } cases[] = {
            {mapping.CentreOffset(box), {500, 500}},
            {mapping.PointOffset(box, {249.6f, 700.4f}), {250, 700}},
        };
        // The offset is added to the centre of the box, which must then appear at the pixel, with
        // 249.6 rounded to 250. Its depth must be 1000, so the box also moves to the distance of
        // the target.
        for (const auto& c : cases) {
            const Vector3 moved = box.GetCenter() + c.offset;
            Vector3 page;
            EXPECT_EQ(mapping.camera.WorldToScreen(moved, page), 0);
            EXPECT_EQ(mapping.PageToDevice(Point2DFromPoint3D(page)), c.pixel);
            EXPECT_NEAR(mapping.camera.ToViewSpace(moved).z, 1000, 0.1);
        }
    }
}
