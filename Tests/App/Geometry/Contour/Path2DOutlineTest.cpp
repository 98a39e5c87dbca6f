/*
 * Draws outlines through a ViewMapping onto a RecordingPort and compares the polygons written down
 * there with the expected ones.
 */
#include "App/Geometry/View/ViewMapping.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Geometry/View/RecordingPort.h"

#include <gtest/gtest.h>

TEST(Path2DOutline, IsDrawnAsOnePolygon)
{
    using Drawn = std::vector<std::string>;
    const struct {
        const char *what, *contour;
        Drawn drawn;
    } cases[] = {
        {"closed", "10 10 m 20 10 l 20 20 l 10 10 l z", {"polygon 10,90 20,90 20,80"}},
        {"open, with its last anchor", "10 10 m 20 10 l 20 20 l", {"polygon 10,90 20,90 20,80"}},
        {"ten chords for a curve",
         "0 0 m 0 40 100 40 100 0 c",
         {"polygon 0,100 3,89 10,81 22,75 35,71 50,70 65,71 78,75 90,81 97,89 100,100"}},
        {"a point", "10 10 m", {}},
    };
    // The page's 100 units fall on pixels 0 to 100 and y is turned over, so the anchor 20 20 comes
    // out as 20,80.
    RecordingPort port(101, 101);
    ViewMapping mapping(&port);
    mapping.SetPageRect({0, 0}, {100, 100});
    for (const auto& c : cases) {
        TextContour(c.contour).DrawOutline(mapping);
        EXPECT_EQ(port.TakeDrawn(), c.drawn) << c.what;
    }
}
