#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/System/BusyTicker.h"
#include "Platform/Kernel/Clock.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Geometry/View/RecordingPort.h"

#include <gtest/gtest.h>

namespace {

using Drawn = std::vector<std::string>;

// A page of 100 by 100 units, each a pixel, seen with y down.
class Path2DDraw : public testing::Test {
protected:
    Path2DDraw() { mapping.SetPageRect({0, 0}, {100, 100}); }

    Drawn Draw(const Path2D& contour, int mode = 0, const Matrix4* matrix = nullptr)
    {
        EXPECT_EQ(contour.Draw(mapping, mode, matrix), 0);
        return port.TakeDrawn();
    }
    Drawn DrawMarks(const Path2D& contour, int alsoDraw = 0)
    {
        EXPECT_EQ(contour.DrawSelectionMarks(mapping, alsoDraw), 0);
        return port.TakeDrawn();
    }

    RecordingPort port{101, 101};
    ViewMapping mapping{&port};
};

Matrix4 Translation(float x, float y)
{
    Matrix4 matrix;
    matrix.Translate(x, y, 0);
    return matrix;
}

} // namespace

TEST_F(Path2DDraw, DrawsEachSegmentThroughTheMapping)
{
    const TextContour contour("10 10 m 20 10 l 20 20 30 20 30 10 c");
    EXPECT_EQ(Draw(contour), (Drawn{"line 10,90 20,90", "curve 20,90 20,80 30,80 30,90"}));
    const Matrix4 up = Translation(0, 5);
    EXPECT_EQ(Draw(contour, 0, &up), (Drawn{"line 10,85 20,85", "curve 20,85 20,75 30,75 30,85"}));
    EXPECT_EQ(Draw(TextContour("10 10 m"), 0, &up), (Drawn{"cross 10,85"}));
}

TEST_F(Path2DDraw, MovesWhatTheSelectionTakesAlong)
{
    const struct {
        const char* what;
        const char *contour, *selected, *moved;
    } cases[] = {
        {"an anchor takes the control points beside it", "0 0 m 0 1 1 2 2 2 c 3 2 4 1 4 0 c", "o=*=o",
         "0 0 m 0 1 11 2 12 2 c 13 2 4 1 4 0 c"},
        {"a picked line takes its anchors and what is beside them", "0 0 m 0 1 1 2 2 2 c 4 2 l 5 2 6 1 6 0 c",
         "o-o=o-o", "0 0 m 0 1 11 2 12 2 c 14 2 l 15 2 6 1 6 0 c"},
        {"a picked curve keeps its anchors, and no handle turns", "0 0 m 2 0 6 4 8 4 c", "o=o", "0 0 m 12 0 8 4 8 4 c"},
        {"an arch moves along its handles only", "0 0 m 0 4 8 4 8 0 c", "o=o", "0 0 m 0 4 8 4 8 0 c"},
        {"the last anchor of a closed contour takes the start along", "0 0 m 4 0 l 4 4 l 0 0 l z", "*=o-o=*",
         "10 0 m 4 0 l 4 4 l 10 0 l z"},
        {"a picked first line takes the end along", "0 0 m 4 0 l 4 4 l 0 0 l z", "o=o-o-o",
         "10 0 m 14 0 l 4 4 l 10 0 l z"},
        {"a picked last line takes the first curve's handle along", "0 0 m 1 1 4 1 4 0 c 4 4 l 0 0 l z", "o-o-o=o",
         "10 0 m 11 1 4 1 4 0 c 14 4 l 10 0 l z"},
        {"nothing selected", "0 0 m 4 0 l", "o-o", "0 0 m 4 0 l"},
    };
    for (const auto& c : cases) {
        TextContour contour(c.contour);
        SetSelected(contour, c.selected);
        contour.Offset({10, 0}, 1);
        EXPECT_EQ(ToText(contour), c.moved) << c.what;
    }
}

// For every selection of a contour with both kinds of segments, open and closed.
TEST_F(Path2DDraw, ShowsWhileDraggingWhatMovingWillStore)
{
    const char* const contours[] = {"10 10 m 20 10 l 20 20 30 22 30 10 c 40 10 l 44 20 l",
                                    "10 10 m 20 10 l 20 20 30 22 30 10 c 40 20 l 30 40 15 40 10 10 c z"};
    Matrix4 turn = Translation(5, 3);
    turn.RotateZ(10);
    for (const char* text : contours)
        for (unsigned selection = 1; selection < 512; selection++) {
            TextContour contour(text);
            std::string picture = "o-o-o-o-o";
            for (unsigned i = 0; i < picture.size(); i++)
                if (selection >> i & 1)
                    picture[i] = i % 2 ? '=' : '*';
            SetSelected(contour, picture.c_str());
            contour.SelectPoints(0, nullptr);

            FeedbackBounds.SetPoint({25, 15});
            const Drawn dragged = Draw(contour, 8, &turn);
            Path2D moved(contour);
            moved.Transform(turn, 1);
            ASSERT_EQ(dragged, Draw(moved)) << text << ' ' << GetSelected(contour);
            Rect2D all = moved.GetBounds();
            all.Extend({25, 15});
            ASSERT_EQ(FeedbackBounds, all) << text << ' ' << GetSelected(contour);
        }
}

TEST_F(Path2DDraw, MovingTheWholeKeepsItsBoundsUsable)
{
    TextContour contour("0 0 m 0 4 8 4 8 0 c");
    contour.startHandle = {-1, 0};
    contour.GetBounds();
    contour.GetExactBounds();
    contour.Offset({1, 2}, 0);
    EXPECT_EQ(contour.flags & kPathAnyBoundsValid, kPathAnyBoundsValid);
    EXPECT_EQ(contour.GetBounds(), Rect2D(0, 2, 9, 6));

    contour.Scale({2, 3});
    EXPECT_EQ(contour.flags & kPathAnyBoundsValid, kPathAnyBoundsValid);
    EXPECT_EQ(contour.GetBounds(), Rect2D(0, 6, 18, 18));
    EXPECT_EQ(contour.startHandle, Point2D(-2, 0));

    Matrix4 mirror;
    mirror.Scale(-1, 1, 1);
    contour.Transform(mirror, 0);
    EXPECT_EQ(contour.GetBounds(), Rect2D(-18, 6, 0, 18));
    EXPECT_EQ(contour.startHandle, Point2D(2, 0));
}

TEST_F(Path2DDraw, ALockedContourMovesOnlyWithAllTheRest)
{
    TextContour contour("1 0 m 4 0 l");
    SetSelected(contour, "*=*");
    contour.flags |= kPathLocked;
    Matrix4 mirror;
    mirror.Scale(-1, 1, 1);
    for (const int selectedOnly : {1, 0}) {
        contour.Offset({1, 1}, selectedOnly);
        contour.Transform(mirror, selectedOnly);
        EXPECT_EQ(contour.start, selectedOnly ? Point2D(1, 0) : Point2D(-2, 1));
    }
}

TEST_F(Path2DDraw, HandlesGoWithTheirAnchorsAndNoneStaysNone)
{
    TextContour contour("0 0 m 4 0 l 8 0 l");
    contour.startHandle = {-1, 0};
    SetSelected(contour, "*=o-o");
    contour.SelectPoints(0, nullptr);
    ASSERT_TRUE(contour.flags & kPathStartHandleShown);
    contour.Transform(Translation(0, 5), 1);
    EXPECT_EQ(contour.startHandle, Point2D(-1, 0));

    SetSelected(contour, "o-o=*");
    contour.SelectPoints(0, nullptr);
    contour.Transform(Translation(0, 5), 1);
    EXPECT_EQ(ToText(contour), "0 5 m 4 0 l 8 5 l");
    EXPECT_EQ(contour.endHandle, Point2D());
}

TEST_F(Path2DDraw, MarksTheSelectedContoursAnchors)
{
    TextContour contour("10 10 m 20 10 L 20 20 30 20 30 10 c");
    EXPECT_EQ(DrawMarks(contour), Drawn());

    SetSelected(contour, "o=*=o");
    contour.SelectPoints(0, nullptr);
    EXPECT_EQ(DrawMarks(contour), (Drawn{"anchor 10,90", "handle 20,90 20,80", "anchor 20,90 selected corner",
                                         "handle 30,90 30,80", "anchor 30,90"}));

    TextContour closed("10 10 m 20 10 l 20 20 l 10 10 l z");
    closed.flags |= kPathLocked;
    SetSelected(closed, "*=o-o=*");
    closed.SelectPoints(0, nullptr);
    EXPECT_EQ(DrawMarks(closed, 1), (Drawn{"line 10,90 20,90", "line 20,90 20,80", "line 20,80 10,90",
                                           "anchor 10,90 selected locked", "anchor 20,90 locked", "anchor 20,80 locked",
                                           "anchor 10,90 selected locked", "anchor 10,90 selected locked"}));
}

TEST_F(Path2DDraw, DrawsNothingWhenTheTimeIsUp)
{
    static uint32_t milliseconds = 0;
    SetClock([] { return milliseconds; });
    TextContour contour("10 10 m 20 10 l");
    SetSelected(contour, "*=*");
    contour.SelectPoints(0, nullptr);
    BusyTickerStart(nullptr, 30, 0);
    for (const bool marks : {false, true}) {
        milliseconds += 1000;
        EXPECT_EQ(marks ? contour.DrawSelectionMarks(mapping, 1) : contour.Draw(mapping, 0, nullptr), kTimeIsUp);
        EXPECT_EQ(port.TakeDrawn(), Drawn());
    }
    BusyTickerStop();
    SetClock(nullptr);
}
