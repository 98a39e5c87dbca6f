/*
 * Draws one path at a time through a TightDrawing limited to the area from (10,10) to (20,20), and
 * tells from the port's counts of fills and strokes whether it was passed on.
 */
#include "App/Art/Groups/TightDrawing.h"

#include "Tests/App/Art/PagePort.h"
#include "Tests/App/Art/Shapes.h"

#include <gtest/gtest.h>

#include <memory>

TEST(TightDrawing, LeavesOutWhatDoesNotReachIntoItsArea)
{
    PagePort port;
    port.pixelSize = 1;
    const int32_t filled = port.table.AddForColor(ColorValue::Gray(0));
    const int32_t wide = port.table.AddFillStroke(ColorValue(), ColorValue::Gray(0), 10);
    port.table.Edit(wide).lineJoin = 0; // mitred
    // The tip at x = 38 has a half angle whose sine is 5 / 22.56. With half a width of 5 the mitre
    // therefore reaches 22.56 further, to about 15.4, although the contour itself stays outside.
    const struct {
        const char* what;
        const char* contour;
        int32_t paint;
        bool isDrawn;
    } cases[] = {
        {"within", "12 12 m 18 12 L 18 18 L z", filled, true},
        {"around", "-90 -90 m 90 -90 L 90 90 L -90 90 L z", filled, true},
        {"far beside", "60 12 m 80 12 L 80 18 L z", filled, false},
        {"a tip that reaches in", "38 15 m 60 10 L 60 20 L z", wide, true},
    };
    for (const auto& c : cases) {
        ArtPath* const path = NewPath(c.contour);
        path->SetAttrIndex(&port.table, c.paint, false);
        ArtList art;
        art.Append(NewGroup({path}));
        port.fills = port.strokes = 0;
        EXPECT_EQ(TightDrawing(port, port.table, Matrix4(), {10, 10, 20, 20}, nullptr).Draw(art), 0) << c.what;
        EXPECT_EQ(port.fills + port.strokes > 0, c.isDrawn) << c.what;
    }
}
