/*
 * Fills ellipses and chains of curves with the thin-line rule and checks the covered pixels
 * against small pictures, against the ideal ellipse and against a fill of just a part. Each test
 * builds a Drawing, fills it for its runs and turns these into text with PixelsOf, where # is a
 * covered pixel; CountPieces then tells whether they hang together. HasPixel reads the runs
 * directly where single pixels are measured.
 */
#include "Tests/Graphics/Raster/Drawing.h"
#include "Tests/Graphics/Raster/RunPixels.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>

namespace {

// How far the ellipse passes by the middle of the pixel, along its row or its column.
double DistanceFromMiddle(double x, double y, double a, double b)
{
    x = std::fabs(x);
    y = std::fabs(y);
    // Beyond the ellipse the root would be of a negative number, so 1 stands for a miss, more than
    // the 0.6 allowed below. For a circle of radius 4, the point 3.5, 1.5 gives 0.21 along its row
    // and 0.44 along its column. The smaller counts, as a steep line is near along the row and a
    // flat one along the column.
    const double alongRow = y < b ? std::fabs(x - a * std::sqrt(1 - y * y / (b * b))) : 1;
    const double alongColumn = x < a ? std::fabs(y - b * std::sqrt(1 - x * x / (a * a))) : 1;
    return std::min(alongRow, alongColumn);
}

} // namespace

TEST(ThinCurves, TouchNoPixelThatTheyDoNotPassThrough)
{
    Drawing circle;
    // The pixel at 1, 1 stays empty: its nearest corner 2, 2 is about 4.24 from the centre, beyond
    // the radius.
    circle.Ellipse(5, 5, 4, 4);
    EXPECT_EQ(PixelsOf(circle.Fill(kThinLines), {0, 0, 10, 10}), "..........\n"
                                                                 "..######..\n"
                                                                 ".#......#.\n"
                                                                 ".#......#.\n"
                                                                 ".#......#.\n"
                                                                 ".#......#.\n"
                                                                 ".#......#.\n"
                                                                 ".#......#.\n"
                                                                 "..######..\n"
                                                                 "..........\n");
    Drawing arcs;
    arcs.M(1, 1).C(1, 3, 3, 5, 5, 5).C(7, 5, 9, 3, 9, 1).L(9, 0);
    EXPECT_EQ(PixelsOf(arcs.Fill(kThinLines), {0, 0, 10, 6}), ".........#\n"
                                                              ".#.......#\n"
                                                              ".#......#.\n"
                                                              "..#....#..\n"
                                                              "...####...\n"
                                                              "..........\n");
}

TEST(ThinCurves, EllipsesFollowTheirIdealLineAndLookMirrored)
{
    for (double a = 1.5; a <= 150; a *= 1.25) {
        for (const double ratio : {1.0, 0.7, 0.3}) {
            for (const double place : {0.0, 0.5, 0.2, 0.77}) {
                // With a at 1.5 and a ratio of 0.3, b is 1.5 and not 0.45. As a ends at 150 and
                // the centre is below 156, the ellipse fits the 320 pixels that are read.
                const double b = std::max(1.5, a * ratio), centre = 155 + place;
                Drawing ellipse;
                ellipse.Ellipse(centre, centre, a, b);
                const PVXRunArray& runs = ellipse.Fill(kThinLines);
                const std::string pixels = PixelsOf(runs, {0, 0, 320, 320});
                ASSERT_EQ(CountPieces(pixels), 1) << a << " " << b;
                int astray = 0, single = 0;
                for (int y = runs.bounds.y0; y < runs.bounds.y1; ++y) {
                    for (int x = runs.bounds.x0; x < runs.bounds.x1; ++x) {
                        if (!HasPixel(runs, x, y))
                            continue;
                        astray += DistanceFromMiddle(x + 0.5 - centre, y + 0.5 - centre, a, b) > 0.6;
                        // Mirroring is tried only about a whole centre. At 155 it pairs x with 309
                        // - x, such as 154 with 155, the pixels on either side of the centre.
                        single += place == 0 && !HasPixel(runs, 2 * int(centre) - 1 - x, y);
                        single += place == 0 && !HasPixel(runs, x, 2 * int(centre) - 1 - y);
                    }
                }
                EXPECT_EQ(astray, 0) << a << " " << b << " at " << place;
                EXPECT_EQ(single, 0) << a << " " << b << " at " << place;
            }
        }
    }
}

TEST(ThinCurves, AreInOnePieceAndTheSameInEachPartOfThem)
{
    std::mt19937 random(8);
    std::uniform_real_distribution<double> place(2, 38), near(-3, 3);
    for (int round = 0; round < 10000; ++round) {
        Drawing drawing;
        double x = place(random), y = place(random);
        drawing.M(x, y);
        for (int i = 0; i <= round % 4; ++i) {
            const bool isSmall = random() % 3 == 0;
            const auto next = [&](double from) { return isSmall ? from + near(random) : place(random); };
            const double x1 = next(x), y1 = next(y), x2 = next(x), y2 = next(y);
            x = next(x);
            y = next(y);
            random() % 4 ? drawing.C(x1, y1, x2, y2, x, y) : drawing.L(x, y);
        }
        if (random() % 3 == 0)
            drawing.Z();
        // Four small steps lead at most 12 away, from 2 to -10 or from 38 to 50, so the first
        // window holds the whole drawing. The part begins at 0 to 29 and ends at 32 and 34, so it
        // is never empty.
        const PVXRect16 all = {-20, -20, 60, 60}, part = {int16_t(random() % 30), int16_t(random() % 30), 32, 34};
        const std::string pixels = PixelsOf(drawing.Fill(kThinLines), all);
        ASSERT_EQ(CountPieces(pixels), 1) << round << "\n" << pixels;
        const std::string expected = PixelsOf(drawing.Fill(kThinLines), part);
        ASSERT_EQ(PixelsOf(drawing.Fill(kThinLines, part), part), expected) << round;
    }
}
