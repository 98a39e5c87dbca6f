/*
 * Checks the mapping between a page, whose y runs upwards, and device pixels, whose y runs
 * downwards. The tests go from the scale and the way back from pixels, through rectangles and
 * drawing, to hits and offsets. Expected values are worked out by hand, mostly from a mapping of
 * one pixel to a page unit, where a device y is 100 less the page y.
 */
#include "App/Geometry/View/ViewMapping.h"
#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/Matrix4.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Geometry/View/RecordingPort.h"

#include <gtest/gtest.h>

namespace {

// One pixel for a page unit; the page's origin lies at the bottom left, at (0, 100).
ViewMapping PlainMapping(DrawingPortBase* port)
{
    ViewMapping mapping(port);
    mapping.SetPageRect({0, 0}, {100, 100});
    mapping.SetDeviceRect({0, 0}, {100, 100});
    return mapping;
}

using Drawn = std::vector<std::string>;

} // namespace

TEST(ViewMapping, MatchesTheLongerSides)
{
    // The longer side of the device over the longer side of the page gives one scale for both
    // directions, 800 / 792 here. The page's full height then needs 800 pixels of the 600 there
    // are, so its top lands at -200.
    ViewMapping mapping(nullptr);
    mapping.SetPageRect({0, 0}, {612, 792});
    mapping.SetDeviceRect({0, 0}, {800, 600});
    EXPECT_EQ(mapping.PageToDevice({0, 0}), IntPoint(0, 600));
    EXPECT_EQ(mapping.PageToDevice({0, 792}), IntPoint(0, -199)); // -200 + 0.5, cut off
    EXPECT_FLOAT_EQ(mapping.PageToDeviceF({612, 0}).x, 612 * 800.0f / 792);

    // A page this small isn't taken over. Otherwise (5, 5) would lie at (0, 600), and the origin,
    // with millions of pixels to a unit, far away from it.
    mapping.SetPageRect({5, 5}, {5.0001f, 5});
    EXPECT_EQ(mapping.PageToDevice({0, 0}), IntPoint(0, 600));
}

TEST(ViewMapping, CoversItsPort)
{
    // Pixels are counted from zero, so 301 by 201 of them end at 300 and 200. Without a page
    // rectangle of its own, the mapping spreads one page unit over the longer side.
    RecordingPort port(301, 201);
    const ViewMapping mapping(&port);
    EXPECT_EQ(mapping.PageToDevice({0, 0}), IntPoint(0, 200));
    EXPECT_EQ(mapping.PageToDevice({1, 0}), IntPoint(300, 200));
}

TEST(ViewMapping, EveryPixelLeadsBackToItself)
{
    const struct {
        Point2D min, max;
        IntPoint origin, corner;
    } cases[] = {
        {{0, 0}, {1296, 1296}, {0, 0}, {1296, 1296}},
        {{-648, -648}, {648, 648}, {40, 30}, {121, 111}},
        {{10.5f, -3.25f}, {17, 100}, {0, 0}, {5000, 3000}},
    };
    for (const auto& c : cases) {
        ViewMapping mapping(nullptr);
        mapping.SetPageRect(c.min, c.max);
        mapping.SetDeviceRect(c.origin, c.corner);
        // Many of these pixels lie outside the smaller device rectangles, so the way back has to
        // hold beyond the edges as well.
        for (int32_t i = 0; i <= 3000; i += 7) {
            const IntPoint pixel{i, 3000 - i};
            const Point2D page = mapping.DeviceToPage(pixel);
            ASSERT_EQ(mapping.PageToDevice(page), pixel) << i;
            // The matrix gives the position before rounding; a half added for rounding would break
            // the tolerance of 0.01.
            const Point2D moved = TransformPoint2(page, mapping.GetMatrix());
            ASSERT_NEAR(moved.x, pixel.x, 0.01);
            ASSERT_NEAR(moved.y, pixel.y, 0.01);
        }
    }
}

TEST(ViewMapping, RectanglesHaveAMargin)
{
    // Four pixels are added on each side: y 40 becomes 60 and then 56. A single point counts as
    // one pixel wide, so x 10 gives 6 to 15. Coordinates far beyond the range of a pixel must
    // still not give an empty rectangle.
    const ViewMapping mapping = PlainMapping(nullptr);
    EXPECT_EQ(mapping.PageRectToDevice({10, 20, 30, 40}), IntRect(6, 56, 34, 84));
    EXPECT_EQ(mapping.PageRectToDevice({30, 40, 10, 20}), IntRect(6, 56, 34, 84));
    EXPECT_EQ(mapping.PageRectToDevice(Rect2D(Point2D(10, 20))), IntRect(6, 76, 15, 85));
    EXPECT_FALSE(mapping.PageRectToDevice({1e30f, 1e30f, 2e30f, 2e30f}).IsEmpty());
}

TEST(ViewMapping, DrawsInPixels)
{
    RecordingPort port;
    ViewMapping mapping = PlainMapping(&port);
    // Polygon points go to the nearest pixel: y 10.6 lies at 89.4 and is drawn at 89. Curves keep
    // their fractions.
    const Point2D triangle[] = {{0, 0}, {10.4f, 0}, {0, 10.6f}};
    mapping.DrawLine({0, 0}, {50, 25});
    mapping.DrawCross({1, 2});
    mapping.PaintPolygon(triangle, 3);
    mapping.DrawCurve({{0, 0}, {1.5f, 0}, {2, 1}, {3, 3}});
    EXPECT_EQ(port.TakeDrawn(),
              Drawn({"line 0,100 50,75", "cross 1,98", "polygon 0,100 10,100 0,89", "curve 0,100 1.5,100 2,99 3,97"}));

    // While the fault is in place the polygon is left out as a whole, with no partial trace on the
    // port.
    AllocationFault fault(0);
    mapping.PaintPolygon(triangle, 3);
    EXPECT_EQ(port.TakeDrawn(), Drawn());
}

TEST(ViewMapping, HitsWithinThreePixels)
{
    ViewMapping mapping = PlainMapping(nullptr);
    mapping.SetPageRect({0, 0}, {10, 10});               // a page unit is ten pixels
    const Bezier2D arch({0, 0}, {0, 4}, {6, 4}, {6, 0}); // (3, 3) at the top
    // Three pixels are 0.3 units here. The mouse at (3.2, 3.2) is 0.28 from the point and hits it;
    // at (3, 3.5) it is 0.5 away and misses.
    const struct {
        Point2D mouse;
        bool point, segment, curve;
    } cases[] = {
        {{3, 3}, true, true, true},         {{3.2f, 3.2f}, true, true, true},   {{3, 3.5f}, false, false, false},
        {{4.6f, 3.2f}, false, true, false}, {{5.6f, 1.8f}, false, false, true}, {{3, 2}, false, false, false},
    };
    for (const auto& c : cases) {
        const std::string what = std::to_string(c.mouse.x) + "," + std::to_string(c.mouse.y);
        float along = -1;
        float parameter = -1;
        EXPECT_EQ(mapping.HitPoint(c.mouse, {3, 3}), c.point) << what;
        EXPECT_EQ(mapping.HitSegment(c.mouse, {3, 3}, {5, 3}), c.segment) << what;
        EXPECT_EQ(mapping.HitSegmentParam(c.mouse, {3, 3}, {5, 3}, along), c.segment) << what;
        EXPECT_EQ(mapping.HitBezier(c.mouse, arch, parameter), c.curve) << what;
        EXPECT_EQ(mapping.HitBezierBoxed(c.mouse, arch), c.curve) << what;
        if (c.segment) {
            // The parameter runs from 0 to 1 along the segment, so x 4.6 between 3 and 5 gives
            // 0.8.
            EXPECT_NEAR(along, (c.mouse.x - 3) / 2, 0.01) << what;
        }
        if (c.curve) {
            EXPECT_LT((arch.PointAt(parameter) - c.mouse).Length(), 0.4) << what;
        }
    }
}

TEST(ViewMapping, TellsTheWayToTheMiddleAndToAPixel)
{
    RecordingPort port(100, 60);
    const ViewMapping mapping = PlainMapping(&port);
    // The middle comes from the port's 100 by 60 pixels, not from the device rectangle: pixel (50,
    // 30) is page point (50, 70), and the rectangle's own middle is (10, 5).
    EXPECT_EQ(mapping.OffsetToViewCentre({0, 0, 20, 10}), Point2D(40, 65));
    // Fractions of the device point are cut off first: pixel (12, 90) is page point (12, 10),
    // which is (2, 5) from the middle.
    EXPECT_EQ(mapping.OffsetToDevicePoint({0, 0, 20, 10}, {12.9f, 90.9f}), Point2D(2, 5));
}
