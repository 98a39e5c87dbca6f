/*
 * Checks which pixels lines, curves, outlines and filled shapes touch. Some tests compare with
 * pictures written by hand, others with a second canvas on which the same thing is drawn in
 * another way: moved, clipped, inverted or in one piece. The rule behind most of them is that a
 * line leaves out its last point, so that lines that follow each other share no pixel and leave no
 * gap. LinePixels is also tested directly, and the last test goes to the limits of 32-bit
 * coordinates.
 */
#include "Platform/Gdi/Pixels/LinePixels.h"
#include "Tests/Platform/Gdi/Canvas.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <random>
#include <set>

TEST(Shapes, TouchExactlyTheirPixels)
{
    // Leaves a shape without an outline and fills it with black, so that the picture shows the
    // inside alone.
    const auto selectNothing = [](DeviceContext dc) {
        SelectObject(dc, GetStockObject(NULL_PEN));
        SelectObject(dc, GetStockObject(BLACK_BRUSH));
    };
    const struct {
        const char* what;
        std::function<void(DeviceContext)> draw;
        const char* picture;
    } cases[] = {
        {"a line ends before its last point",
         [](DeviceContext dc) {
             MoveTo(dc, 1, 1);
             // The corner at 5, 1 is left out here and drawn by the next line as its first pixel.
             // That line stops at row 3 in turn.
             LineTo(dc, 5, 1);
             LineTo(dc, 5, 4);
         },
         ".......\n"
         ".#####.\n"
         ".....#.\n"
         ".....#.\n"
         ".......\n"},
        {"a line upward", [](DeviceContext dc) { MoveTo(dc, 2, 4), LineTo(dc, 4, 0); },
         ".......\n"
         "...#...\n"
         "...#...\n"
         "..#....\n"
         "..#....\n"},
        {"a rectangle has no right and bottom edge", [](DeviceContext dc) { Rectangle(dc, 1, 0, 6, 4); },
         ".#####.\n"
         ".#...#.\n"
         ".#...#.\n"
         ".#####.\n"
         ".......\n"},
        {"without a pen it is smaller by one", [&](DeviceContext dc) { selectNothing(dc), Rectangle(dc, 1, 0, 6, 4); },
         ".####..\n"
         ".####..\n"
         ".####..\n"
         ".......\n"
         ".......\n"},
        {"a polygon without a pen ends before its right and bottom points",
         [&](DeviceContext dc) {
             selectNothing(dc);
             // The points at 4 are corners of the area, not pixels: columns and rows 1 to 3 are
             // filled.
             const PixelPoint points[] = {{1, 1}, {4, 1}, {4, 4}, {1, 4}};
             Polygon(dc, points, 4);
         },
         ".......\n"
         ".###...\n"
         ".###...\n"
         ".###...\n"
         ".......\n"},
        {"an ellipse touches its rectangle", [](DeviceContext dc) { Ellipse(dc, 0, 0, 7, 5); },
         ".#####.\n"
         "#.....#\n"
         "#.....#\n"
         "#.....#\n"
         ".#####.\n"},
        {"a frame lies inside",
         [](DeviceContext dc) {
             const PixelRect rect = {1, 1, 6, 4};
             // The frame is painted with the brush, one pixel thick. The right and bottom edges, 6
             // and 4, are not touched.
             FrameRect(dc, &rect, GetStockObject(BLACK_BRUSH));
         },
         ".......\n"
         ".#####.\n"
         ".#...#.\n"
         ".#####.\n"
         ".......\n"},
        {"dots are three pixels long and go around the corner",
         [](DeviceContext dc) {
             // The pattern runs clockwise from the top left corner, three pixels on and three off.
             // The second dash starts at 6, 0 and goes on down the right side to row 2. The
             // outline has 20 pixels, so the last dash has just two, in column 0 at rows 2 and 1.
             SelectObject(dc, CreatePen(PS_DOT, 1, 0));
             Rectangle(dc, 0, 0, 7, 5);
         },
         "###...#\n"
         "#.....#\n"
         "#.....#\n"
         ".......\n"
         "..###..\n"},
    };
    for (const auto& c : cases) {
        // A new canvas for each case, so that a pen or brush selected by one does not reach the
        // next.
        Canvas canvas(7, 5);
        c.draw(canvas.dc);
        EXPECT_EQ(canvas.Text(), c.picture) << c.what;
    }
}

TEST(Shapes, TheDotsOfACurveLieAlikeWhereverItIs)
{
    // Large enough for the moved curve: its farthest point, 23 + 244 = 267, still lies inside, so
    // no part is cut off.
    constexpr int32_t kSize = 280;
    const auto movedBack = [](int32_t distance) {
        Canvas canvas(kSize, kSize);
        SelectObject(canvas.dc, CreatePen(PS_DOT, 1, 0));
        PixelPoint curve[] = {{23, 22}, {10, 22}, {0, 12}, {0, 0}};
        for (PixelPoint& point : curve)
            point = {point.x + distance, point.y + distance};
        PolyBezier(canvas.dc, curve, 4);
        std::vector<uint32_t> pixels = canvas.Pixels();
        // Takes the move back: going on by one row and one column is kSize + 1 places in the list,
        // so the pixel at distance, distance comes to the front. What wraps around to the end is
        // empty ground.
        std::rotate(pixels.begin(), pixels.begin() + distance * (kSize + 1), pixels.end());
        return pixels;
    };
    EXPECT_TRUE(movedBack(244) == movedBack(0));
}

// As the lines of a solid's mesh are drawn: each curve by itself, and many of them hardly longer than a pixel.
TEST(Shapes, CurvesThatGoOnWhereOthersEndedLeaveNoGap)
{
    constexpr PixelPoint kMiddle = {10, 10};
    // Each length divides the six steps from -3 to 3, so the pieces end exactly where the whole
    // line does.
    for (const int32_t length : {1, 2, 3}) {
        // The eight directions, as rounding could favour one side.
        for (const PixelPoint& way : {PixelPoint{1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}}) {
            const auto at = [&](int32_t place) { return kMiddle + PixelPoint{way.x * place, way.y * place}; };
            Canvas curves(21, 21), line(21, 21);
            for (int32_t from = -3; from < 3; from += length) {
                // The inner points coincide with the ends, so the curve is a straight piece. It
                // leaves out its last pixel, which the next piece has to draw.
                const PixelPoint curve[] = {at(from), at(from), at(from + length), at(from + length)};
                PolyBezier(curves.dc, curve, 4);
            }
            // The line leaves out its end at 3 just as the last curve does, so both pictures can
            // be equal.
            const PixelPoint whole[] = {at(-3), at(3)};
            Polyline(line.dc, whole, 2);
            EXPECT_EQ(curves.Text(), line.Text()) << "by " << length << " towards " << way.x << ", " << way.y;
        }
    }
}

TEST(Shapes, InvertingPensRestoreWhenDrawnAgain)
{
    for (int32_t depth : {32, 1}) {
        for (const Drawing& drawing : AllDrawings()) {
            if (!drawing.inverts)
                continue;
            Canvas canvas(40, 40, depth);
            canvas.Scatter(5);
            const auto before = canvas.Pixels();
            // This mode stores the inverse of pen xor ground. A black pen inverts the ground, and
            // doing the same again brings it back, whatever the colour. SetROP2 returns the
            // previous mode, here the one a new context starts with.
            EXPECT_EQ(SetROP2(canvas.dc, R2_NOTXORPEN), R2_COPYPEN);
            drawing.draw(canvas.dc);
            // Without this a drawing that does nothing would pass the next check.
            EXPECT_NE(canvas.Pixels(), before) << drawing.name;
            drawing.draw(canvas.dc);
            EXPECT_EQ(canvas.Pixels(), before) << drawing.name << ", " << depth << " bits";
        }
    }
}

// A pixel that an inverting pen meets twice would be missing.
TEST(Shapes, OutlinesMeetNoPixelTwice)
{
    const struct {
        const char* what;
        std::function<void(DeviceContext)> draw;
    } cases[] = {
        {"rectangle", [](DeviceContext dc) { Rectangle(dc, 2, 2, 9, 8); }},
        {"one row", [](DeviceContext dc) { Rectangle(dc, 2, 2, 9, 3); }},
        {"one column", [](DeviceContext dc) { Rectangle(dc, 2, 2, 3, 9); }},
        {"one pixel", [](DeviceContext dc) { Rectangle(dc, 2, 2, 3, 3); }},
        {"ellipse", [](DeviceContext dc) { Ellipse(dc, 1, 1, 12, 9); }},
        {"flat ellipse", [](DeviceContext dc) { Ellipse(dc, 1, 1, 12, 3); }},
        {"closed polyline",
         [](DeviceContext dc) {
             // The first point is repeated to close the figure. As each line omits its end, that
             // corner is still drawn once.
             const PixelPoint points[] = {{1, 1}, {11, 4}, {5, 11}, {1, 1}};
             Polyline(dc, points, 4);
         }},
        {"curves that go on where others ended",
         [](DeviceContext dc) {
             // The second curve starts at 9, 6, where the first one ended, and must draw that
             // pixel alone.
             const PixelPoint first[] = {{1, 1}, {4, 1}, {8, 2}, {9, 6}}, second[] = {{9, 6}, {9, 8}, {6, 11}, {2, 11}};
             PolyBezier(dc, first, 4);
             PolyBezier(dc, second, 4);
         }},
    };
    for (const auto& c : cases) {
        Canvas copied(14, 14), inverted(14, 14);
        // With no filling, the canvases differ by nothing but the outline.
        for (Canvas* canvas : {&copied, &inverted})
            SelectObject(canvas->dc, GetStockObject(HOLLOW_BRUSH));
        SetROP2(inverted.dc, R2_NOTXORPEN);
        c.draw(copied.dc);
        c.draw(inverted.dc);
        // On white ground, black pixels met once look the same in both modes. One met twice is
        // black when copied but white again when inverted.
        EXPECT_EQ(copied.Text(), inverted.Text()) << c.what;
        // Two empty pictures would be equal as well.
        EXPECT_NE(copied.Text().find('#'), std::string::npos) << c.what;
    }
}

TEST(Shapes, AClipOnlyHidesWhatLiesOutside)
{
    // Used at the end, where the window's origin is moved.
    const PixelPoint origin = {-7, 11};
    for (int32_t depth : {32, 1}) {
        for (const Drawing& drawing : AllDrawings()) {
            Canvas background(40, 40, depth), whole(40, 40, depth), clipped(40, 40, depth);
            // The same seed gives the three canvases the same ground. One stays as it is, to tell
            // what must be left outside the clip.
            for (Canvas* canvas : {&background, &whole, &clipped})
                canvas->Scatter(11);
            drawing.draw(whole.dc);

            const RegionHandle region = CreateRectRgn(3, 4, 30, 27);
            // Cuts columns 9 to 22 out of the region from row 10 down to 26 and adds them below
            // it, rows 27 to 39. The clip thus has a notch and a separate part, which a mere
            // bounding rectangle would get wrong.
            RegionOf(region).Exclusive(PixelRect{9, 10, 23, 40});
            SelectClipRgn(clipped.dc, region);
            drawing.draw(clipped.dc);
            const auto all = whole.Pixels(), before = background.Pixels(), after = clipped.Pixels();
            for (int32_t y = 0; y < 40; ++y)
                for (int32_t x = 0; x < 40; ++x) {
                    const int32_t i = y * 40 + x;
                    // Asks the region itself, which is why it is deleted only after the
                    // comparison.
                    const bool isInside = RegionOf(region).Contains(PixelPoint{x, y});
                    ASSERT_EQ(after[i], isInside ? all[i] : before[i])
                        << drawing.name << " at " << x << ", " << y << ", " << depth << " bits";
                }
            DeleteObject(region);
        }
    }
    Canvas moved(9, 9);
    SetWindowOrgEx(moved.dc, origin.x, origin.y, nullptr);
    // The pixel is the logical point less the origin: -6, 13 less -7, 11 gives 1, 2.
    SetPixel(moved.dc, origin.x + 1, origin.y + 2, 0);
    EXPECT_EQ(moved.PixelAt(1, 2), 0u);
}

TEST(LinePixels, AreTheSameInBothDirectionsAndInAnyView)
{
    using Pixels = std::set<std::pair<int32_t, int32_t>>;
    std::mt19937 random(3);
    const auto coordinate = [&] { return static_cast<int32_t>(random() % 41) - 20; };
    // The coordinates run from -20 to 20, so this holds any of the lines whole.
    const PixelRect everything = {-100, -100, 100, 100};
    for (int round = 0; round < 3000; ++round) {
        const PixelPoint a = {coordinate(), coordinate()}, b = {coordinate(), coordinate()};
        const PixelRect view = {-9, -6, 8, 11};
        std::map<int32_t, PixelPoint> steps;
        Pixels there, back, inView, expected;
        // The third argument is the number of the step from the start. Collected by it, the pixels
        // can be counted and the first one found.
        LinePixels(a, b).ForEachInside(everything, [&](int32_t x, int32_t y, int32_t i) {
            steps[i] = {x, y};
            there.insert({x, y});
            if (view.Contains(PixelPoint{x, y}))
                expected.insert({x, y});
        });
        LinePixels(b, a).ForEachInside(everything, [&](int32_t x, int32_t y, int32_t) { back.insert({x, y}); });
        LinePixels(a, b).ForEachInside(view, [&](int32_t x, int32_t y, int32_t) { inView.insert({x, y}); });
        // A narrower view may skip parts of the line but must not shift the others: it shows just
        // what the full walk has inside it.
        ASSERT_EQ(inView, expected);
        // One step for each pixel along the longer axis, with the end left out: from 0, 0 to 5, 2
        // there are five.
        ASSERT_EQ(int32_t(steps.size()), std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)));
        // A line of no length has no pixels, so there is no first step to look at.
        if (a == b)
            continue;
        ASSERT_EQ(steps[0], a);
        // Each direction leaves out its own end. With both ends put back, the two sets have to be
        // equal.
        there.insert({b.x, b.y});
        back.insert({a.x, a.y});
        ASSERT_EQ(there, back);
    }
}

TEST(Shapes, ReachAsFarAsNumbersGo)
{
    Canvas canvas(5, 5);
    // The line passes through the canvas far from both ends, and still has to hit the diagonal
    // exactly.
    MoveTo(canvas.dc, -2000000, -2000000);
    LineTo(canvas.dc, 2000000, 2000000);
    EXPECT_EQ(canvas.Text(), "#....\n.#...\n..#..\n...#.\n....#\n");

    for (const int32_t width : {1, 3}) {
        SelectObject(canvas.dc, CreatePen(PS_SOLID, width, 0));
        // The differences between these points reach almost 2 to the power of 32, too much for an
        // int32_t. From here on the calls need only succeed, as the picture is not compared.
        const PixelPoint far[] = {{INT32_MIN, INT32_MIN}, {INT32_MAX, 7}, {9, INT32_MAX}, {INT32_MIN, INT32_MIN}};
        EXPECT_TRUE(Polygon(canvas.dc, far, 4));
        EXPECT_TRUE(PolyBezier(canvas.dc, far, 4));
        EXPECT_TRUE(Rectangle(canvas.dc, INT32_MIN, INT32_MIN, INT32_MAX, INT32_MAX));
        EXPECT_TRUE(Ellipse(canvas.dc, INT32_MIN, INT32_MIN, INT32_MAX, INT32_MAX));
        EXPECT_TRUE(TextOutA(canvas.dc, INT32_MAX, INT32_MIN, "far", 3));
        // The width is 3 less INT32_MIN, which already exceeds INT32_MAX, so centring cannot be
        // worked out in 32 bits.
        PixelRect room = {INT32_MIN, 9, 3, INT32_MAX};
        EXPECT_GT(DrawTextA(canvas.dc, "far", 3, &room, DT_CENTER | DT_VCENTER | DT_SINGLELINE), 0);
        EXPECT_TRUE(DrawEdge(canvas.dc, &room, EDGE_RAISED, BF_RECT | BF_ADJUST));
        const RegionHandle region = CreateRectRgn(INT32_MIN, 0, INT32_MAX, 9);
        // The right edge would move to twice INT32_MAX. The result is not examined, the call just
        // has to cope with it.
        OffsetRgn(region, INT32_MAX, INT32_MIN);
        DeleteObject(region);
        // The source height of INT32_MIN asks for mirroring but has no positive counterpart in 32
        // bits.
        EXPECT_TRUE(
            StretchBlt(canvas.dc, INT32_MIN, 0, INT32_MAX, INT32_MAX, canvas.dc, INT32_MAX, 1, 9, INT32_MIN, SRCCOPY));
    }
}
