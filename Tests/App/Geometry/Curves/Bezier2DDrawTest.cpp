/*
 * Checks what a curve draws by reading back the calls that a recording port noted. TakeDrawn also
 * empties the record, so a check sees only what was drawn since the one before.
 */
#include "App/Geometry/Curves/Bezier2D.h"
#include "App/Geometry/View/ViewMapping.h"
#include "Tests/App/Geometry/View/RecordingPort.h"

#include <gtest/gtest.h>

TEST(Bezier2DDraw, DrawsThroughThePortOfItsMapping)
{
    RecordingPort port(101, 101);
    ViewMapping mapping(&port);
    mapping.SetPageRect({0, 0}, {100, 100});
    const Bezier2D curve({10, 10}, {10, 10}, {30, 40}, {50, 10});
    const Bezier2D point({10, 10}, {10, 10}, {10, 10}, {10, 10});
    // Expected positions go through the same mapping as the drawing, so the test does not depend
    // on how page points become pixels.
    const auto device = [&mapping](const Point2D& page) {
        const IntPoint pixel = mapping.PageToDevice(page);
        return std::to_string(pixel.x) + ',' + std::to_string(pixel.y);
    };

    curve.DrawStartHandle(mapping);
    EXPECT_TRUE(port.TakeDrawn().empty()) << "its control point lies on the anchor";
    curve.DrawEndHandle(mapping);
    EXPECT_EQ(port.TakeDrawn(), std::vector{"handle " + device(curve.p3) + ' ' + device(curve.p2)});
    curve.DrawStartMark(mapping, true, false, true);
    curve.DrawEndMark(mapping, false, true, false);
    EXPECT_EQ(port.TakeDrawn(), (std::vector{"anchor " + device(curve.p0) + " selected corner",
                                             "anchor " + device(curve.p3) + " locked"}));
    // Only the kind of the call is compared, not its coordinates.
    curve.Draw(mapping);
    EXPECT_EQ(port.TakeDrawn().at(0).substr(0, 6), "curve ");
    // With its four points in one place the curve is drawn as a line from that point to itself.
    point.Draw(mapping);
    EXPECT_EQ(port.TakeDrawn(), std::vector{"line " + device(point.p0) + ' ' + device(point.p0)});
}
