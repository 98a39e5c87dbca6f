/*
 * Checks which pixels filled shapes and thin lines turn into, by drawing paths, converting them to
 * runs and reading the runs back pixel by pixel, as bounds or as text pictures. What is expected
 * comes from a source independent of the converter: a winding count, a distance, a picture drawn
 * by hand or a second drawing that must agree. Random shapes come from generators with fixed
 * seeds, so a failing round comes back on the next run. The last tests go below the drawing helper
 * to count the work of a sweep, the blocks it asks for and what is left after a refused one.
 */
#include "Graphics/Raster/Sweep.h"
#include "Tests/Graphics/Raster/Drawing.h"
#include "Tests/Graphics/Raster/RunPixels.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>
#include <vector>

namespace {

// The winding number around a pixel's centre, counted along the row to its left; exact for 16.16 corners.
int WindingAtCentre(const std::vector<PVXPoint>& corners, int x, int y)
{
    // Widened to 64 bits before scaling; pixel 2 has its centre at 2.5, which is 163840 in 16.16.
    const int64_t cx = int64_t(x) * kFixedOne + kFixedHalf, cy = int64_t(y) * kFixedOne + kFixedHalf;
    int winding = 0;
    for (size_t i = 0; i < corners.size(); ++i) {
        PVXPoint a = corners[i], b = corners[(i + 1) % corners.size()];
        // The direction must be read before the swap below, which puts the upper end first and so
        // loses it.
        const int direction = a.y < b.y ? 1 : -1;
        if (a.y > b.y)
            std::swap(a, b);
        // The upper end belongs to the edge and the lower one does not, so a corner level with the
        // centre counts for one of two edges that go on through it. Horizontal edges never get
        // past this test, whatever direction they were given.
        if (cy < a.y || cy >= b.y)
            continue;
        // The edge lies at or to the left of the centre: (cx - ax) dy >= dx (cy - ay)
        if (__int128(cx - a.x) * (int64_t(b.y) - a.y) >= __int128(int64_t(b.x) - a.x) * (cy - a.y))
            winding += direction;
    }
    return winding;
}

} // namespace

// Each polygon is filled under both rules and compared with the winding count at every pixel in
// and around it.
TEST(ScanConvert, CoversThePixelsWhoseCentreLiesInsideRandomPolygons)
{
    std::mt19937 random(1);
    const struct {
        const char* what;
        int corners;
        int size;
        // The step between possible coordinates, in 16.16 units: 0x8000 puts corners on half
        // pixels, 1 leaves them anywhere.
        int grid;
    } cases[] = {
        {"triangles anywhere", 3, 20, 1},
        {"corners on half pixels, so that centres lie on edges", 5, 12, 0x8000},
        {"corners on whole pixels", 6, 10, 0x10000},
        {"corners on quarter pixels", 9, 16, 0x4000},
        {"many corners in little room", 40, 9, 1},
        {"many corners", 60, 60, 1},
    };
    for (const auto& c : cases) {
        for (int round = 0; round < 400; ++round) {
            std::vector<PVXPoint> corners;
            for (int i = 0; i < c.corners; ++i) {
                const auto coordinate = [&] {
                    // The division and multiplication round down to the grid: with a grid of
                    // 0x8000, 0x2C123 becomes 0x28000, which is 2.5.
                    return Fixed(random() % unsigned(c.size * kFixedOne) / c.grid * c.grid);
                };
                // Braces evaluate from left to right, so x takes the earlier random number with
                // every compiler. The shift moves part of the shape to negative coordinates: with
                // a size of 20, x runs from -3 to just below 17.
                corners.push_back({coordinate() - 3 * kFixedOne, coordinate() - 2 * kFixedOne});
            }
            Drawing drawing;
            drawing.Polygon(corners);
            // Even rounds cut the shape on all four sides. For a size of 9 the bounds are {1, 2,
            // 3, 4}, while corners reach from -3 to 6 across and from -2 to 7 down.
            const PVXRect16 bounds =
                round % 2 ? kWholePlane : PVXRect16{1, 2, int16_t(c.size - 6), int16_t(c.size - 5)};
            for (const PVXFillRule rule : {kEvenOdd, kNonZero}) {
                const PVXRunArray& runs = drawing.Fill(rule, bounds);
                // Starts two pixels before the least possible corner and ends at least two after
                // the greatest, so that stray pixels beside the shape are found too.
                for (int y = -4; y < c.size; ++y) {
                    for (int x = -5; x < c.size; ++x) {
                        const int winding = WindingAtCentre(corners, x, y);
                        // Compared with 0 and not with 1, since the remainder of a negative odd
                        // winding is -1.
                        const bool inside = rule == kEvenOdd ? winding % 2 != 0 : winding != 0;
                        const bool bounded = x >= bounds.x0 && x < bounds.x1 && y >= bounds.y0 && y < bounds.y1;
                        ASSERT_EQ(HasPixel(runs, x, y), inside && bounded)
                            << c.what << ", round " << round << ", rule " << rule << " at " << x << ", " << y;
                    }
                }
            }
        }
    }
}

// Two squares share rows 0 and 1, which need two spans each; rows 2 to 4 are empty but lie between
// filled ones, so the runs must still step over them correctly.
TEST(ScanConvert, FillsShapesSideBySideAboveRowsWithoutAny)
{
    Drawing drawing;
    for (const auto& [x, y] : {std::pair{0, 0}, {4, 0}, {2, 5}})
        drawing.M(x, y).L(x, y + 2).L(x + 2, y + 2).L(x + 2, y).Z();
    EXPECT_EQ(PixelsOf(drawing.Fill(kNonZero), {0, 0, 7, 8}), "##..##.\n"
                                                              "##..##.\n"
                                                              ".......\n"
                                                              ".......\n"
                                                              ".......\n"
                                                              "..##...\n"
                                                              "..##...\n"
                                                              ".......\n");
}

// A pixel belongs to the rectangle when its centre does. From 2.5 to 7.5 the centre of pixel 2
// lies on the left edge and is in, that of pixel 7 on the right edge and is out, which leaves 2 to
// 7 with the end excluded. Between 2.6 and 3.4 there is no centre at all.
TEST(ScanConvert, IntegerRectanglesAreExact)
{
    const struct {
        const char* what;
        double x0, y0, x1, y1;
        PVXRect16 pixels;
    } cases[] = {
        {"on whole pixels", 2, 3, 7, 5, {2, 3, 7, 5}},
        {"drawn from the other corner", 7, 5, 2, 3, {2, 3, 7, 5}},
        {"centres on the left and top edge are in, on the right and bottom edge out", 2.5, 3.5, 7.5, 5.5, {2, 3, 7, 5}},
        {"between two centres", 2.6, 3, 3.4, 5, kNoPixels},
        {"across the zero point", -2, -1, 3, 1, {-2, -1, 3, 1}},
        {"wider than the device", -100000, 10, 100000, 20, {-32767, 10, 32767, 20}},
    };
    for (const auto& c : cases) {
        Drawing drawing;
        // The outline is left open on purpose of the check: a fill has to close it from the last
        // corner to the first.
        drawing.path.MoveTo(float(c.x0), float(c.y0));
        drawing.path.LineTo(float(c.x1), float(c.y0));
        drawing.path.LineTo(float(c.x1), float(c.y1));
        drawing.path.LineTo(float(c.x0), float(c.y1));
        const PVXRunArray& runs = drawing.Fill(kNonZero);
        // The case without pixels must count as a rectangle as well, with kNoPixels for its
        // bounds.
        EXPECT_TRUE(runs.IsRectangle()) << c.what;
        EXPECT_EQ(runs.bounds, c.pixels) << c.what;
    }
}

TEST(ScanConvert, WhatReachesBeyondTheDeviceKeepsItsShapeInside)
{
    // The long edge has a slope of one half; its far end lies beyond the device, and so does one that closes the path.
    const struct {
        const char* what;
        bool closed, farStart;
    } cases[] = {
        {"closed", true, false},
        {"left open", false, false},
        {"begun far away", false, true},
    };
    for (const auto& c : cases) {
        Drawing drawing;
        const float corners[3][2] = {{0, 0}, {100000, 50000}, {100000, 0}};
        // Begun at corner 1, the path runs over corners 2 and 0, so the long sloping edge is the
        // one that the fill has to add to close it.
        const int first = c.farStart ? 1 : 0;
        drawing.path.MoveTo(corners[first][0], corners[first][1]);
        drawing.path.LineTo(corners[(first + 1) % 3][0], corners[(first + 1) % 3][1]);
        drawing.path.LineTo(corners[(first + 2) % 3][0], corners[(first + 2) % 3][1]);
        if (c.closed)
            drawing.path.ClosePath();
        drawing.M(-10, -10).L(-5, -10); // the border must be closed before another subpath begins
        const PVXRunArray& runs = drawing.Fill(kNonZero, {0, 0, 200, 200});
        // The edge crosses the middle of row y at 2y + 1. In row 10 that is 21: pixel 20 has its
        // centre at 20.5 and is out, pixel 21 at 21.5 is in. In row 100 it is 201, past the centre
        // of pixel 199.
        for (const int y : {0, 10, 60, 99}) {
            EXPECT_FALSE(HasPixel(runs, 2 * y, y)) << c.what;
            EXPECT_TRUE(HasPixel(runs, 2 * y + 1, y)) << c.what;
        }
        EXPECT_FALSE(HasPixel(runs, 199, 100)) << c.what;
    }
}

TEST(ScanConvert, CurvesStayWithinAQuarterPixel)
{
    for (const double r : {3.0, 40.0, 900.0}) {
        Drawing drawing;
        // Control points k away from the ends make each cubic nearly a quarter circle; the centre
        // at r + 2 keeps the circle two pixels clear of zero.
        const double k = r * 0.5522847498, c = r + 2;
        drawing.M(c + r, c).C(c + r, c + k, c + k, c + r, c, c + r).C(c - k, c + r, c - r, c + k, c - r, c);
        drawing.C(c - r, c - k, c - k, c - r, c, c - r).C(c + k, c - r, c + r, c - k, c + r, c).Z();
        const PVXRunArray& runs = drawing.Fill(kNonZero);
        const double slack = 0.25 + r * 0.0003; // what four curves miss of a circle
        // A row holds its number of spans, then the start and the excluded end of each. The rows
        // have different lengths in general, so NextRunRow finds the next one, in step with y.
        const int16_t* row = runs.SpanRows();
        for (int y = runs.bounds.y0; y < runs.bounds.y1; ++y, row = NextRunRow(row)) {
            ASSERT_EQ(row[0], 1);
            // The pixels on either side of both span ends: the last one out and the first one in
            // at the left, the last one in and the first one out at the right.
            for (const int x : {row[1] - 1, int(row[1]), row[2] - 1, int(row[2])}) {
                const double distance = std::hypot(x + 0.5 - c, y + 0.5 - c);
                const bool inside = x >= row[1] && x < row[2];
                ASSERT_TRUE(inside ? distance <= r + slack : distance >= r - slack) << r << " at " << x << ", " << y;
            }
        }
    }
}

TEST(ScanConvert, ARingHasNoDotWhereItOnlyTouchesThePixelBeside)
{
    for (int width = 4; width < 28; width += 3) {
        for (int height = 8; height < 50; ++height) {
            // The half added to y for odd heights puts the top and bottom of both ellipses on
            // pixel centres, where a mere touch could leave a dot. Height 8 gives an outer top of
            // 30 - 4.5 = 25.5, height 9 one of 30.5 - 5 = 25.5.
            const double x = 30, y = 30 + height % 2 * 0.5, a = width, b = height / 2.0;
            Drawing ring;
            ring.Ellipse(x, y, a + 0.5, b + 0.5).Ellipse(x, y, a - 0.5, b - 0.5);
            const PVXRunArray& runs = ring.Fill(kEvenOdd);
            // Columns 0 to 59 mirror about x = 30, the middle of the ring, so a pixel without its
            // partner at 59 - column is a dot on one side. Each such pair counts twice.
            int single = 0;
            for (int row = 0; row < 60; ++row)
                for (int column = 0; column < 60; ++column)
                    single += HasPixel(runs, column, row) != HasPixel(runs, 59 - column, row);
            EXPECT_EQ(single, 0) << width << " x " << height;
        }
    }
}

// As the faces of a solid meet: one has the whole curve, and its neighbour two parts of it.
TEST(ScanConvert, LeavesHardlyAPixelBetweenShapesThatDivideTheirCommonCurveOtherwise)
{
    std::mt19937 random(5);
    constexpr int kSize = 100, kCurves = 200;
    int gaps = 0;
    for (int round = 0; round < kCurves; ++round) {
        const double y1 = random() % kSize, y2 = random() % kSize, t = 0.2 + 0.05 * (random() % 10);
        // Repeated interpolation splits the cubic at t into two that trace the same curve. At t =
        // 0.5 the x values are 15, 50 and 85, then 32.5 and 67.5, and the parts meet at 50.
        const auto between = [t](double a, double b) { return a + t * (b - a); };
        const double x1 = 30, x2 = 70, middle = kSize / 2;
        const double xa = between(0, x1), xb = between(x1, x2), xc = between(x2, kSize);
        const double ya = between(middle, y1), yb = between(y1, y2), yc = between(y2, middle);
        const double xab = between(xa, xb), xbc = between(xb, xc), yab = between(ya, yb), ybc = between(yb, yc);
        Drawing above, below;
        above.M(0, 0).L(0, middle).C(x1, y1, x2, y2, kSize, middle).L(kSize, 0).Z();
        below.M(0, kSize).L(0, middle).C(xa, ya, xab, yab, between(xab, xbc), between(yab, ybc));
        below.C(xbc, ybc, xc, yc, kSize, middle).L(kSize, kSize).Z();
        const PVXRunArray &upper = above.Fill(kNonZero), &lower = below.Fill(kNonZero);
        // Only pixels that neither shape has are counted; one that both have is no gap.
        for (int y = 0; y < kSize; ++y)
            for (int x = 0; x < kSize; ++x)
                gaps += !HasPixel(upper, x, y) && !HasPixel(lower, x, y);
    }
    EXPECT_LT(gaps, 15); // of 20000 pixels along the curves
}

TEST(ScanConvert, ThinLinesHaveOnePixelForEachStepAlongTheLongerWay)
{
    std::mt19937 random(3);
    for (int round = 0; round < 3000; ++round) {
        // Every third round puts both ends on whole pixels, the others anywhere in 16.16.
        const int grid = round % 3 == 0 ? kFixedOne : 1;
        const auto coordinate = [&] { return Fixed(random() % (14 * kFixedOne)) / grid * grid - 4 * kFixedOne; };
        const PVXPoint a = {coordinate(), coordinate()}, b = {coordinate(), coordinate()};
        // Steps between the pixels that hold the ends. From x = -0.5 to 6.3 they go from pixel -1
        // to 6, which is 7 columns; with fewer rows the line must have 8 pixels.
        const int columns = std::abs(FixedFloor(a.x) - FixedFloor(b.x)),
                  rows = std::abs(FixedFloor(a.y) - FixedFloor(b.y));
        if (grid == kFixedOne && columns == rows) // runs through the middles of pixels: see the next test
            continue;
        Drawing there, back, clipped;
        there.path.MoveTo(a);
        there.path.LineTo(b);
        back.path.MoveTo(b);
        back.path.LineTo(a);
        clipped.path.MoveTo(a);
        clipped.path.LineTo(b);
        // Ends lie from -4 to just below 10, so the first window has room to show pixels beyond
        // them; the second cuts through many of the lines.
        const PVXRect16 all = {-6, -6, 12, 12}, part = {0, 1, 7, 6};
        const PVXRunArray& runs = there.Fill(kThinLines);
        const std::string pixels = PixelsOf(runs, all);
        ASSERT_EQ(std::count(pixels.begin(), pixels.end(), '#'), std::max(columns, rows) + 1) << pixels;
        ASSERT_TRUE(HasPixel(runs, FixedFloor(a.x), FixedFloor(a.y))) << pixels;
        ASSERT_TRUE(HasPixel(runs, FixedFloor(b.x), FixedFloor(b.y))) << pixels;
        ASSERT_EQ(runs.bounds.Width(), columns + 1) << pixels;
        ASSERT_EQ(runs.bounds.Height(), rows + 1) << pixels;
        // The pixels must not depend on the direction of drawing, nor, in the next check, on where
        // the limit cuts the line.
        ASSERT_EQ(PixelsOf(back.Fill(kThinLines), all), pixels);
        ASSERT_EQ(PixelsOf(clipped.Fill(kThinLines, part), part), PixelsOf(runs, part));
    }
}

TEST(ScanConvert, ThinLinesHaveThePixelsWhoseMiddlesTheyRunThrough)
{
    Drawing drawing;
    // The side from (5, 1) to (3, 3) runs through the centres (4.5, 1.5) and (3.5, 2.5), and so
    // has pixels 4 and 3 in rows 1 and 2. The right corner (9, 5) adds no pixel 9, as no centre
    // there is met.
    drawing.M(5, 1).L(3, 3).L(1, 5).L(5, 9).L(9, 5).L(5, 1); // a square on its corner
    drawing.M(11, 9).L(15, 5).C(17, 5, 18, 6, 18, 9);
    EXPECT_EQ(PixelsOf(drawing.Fill(kThinLines), {0, 0, 20, 10}), "....................\n"
                                                                  "....##..............\n"
                                                                  "...#..#.............\n"
                                                                  "..#....#............\n"
                                                                  ".#......#...........\n"
                                                                  ".#......#.....###...\n"
                                                                  "..#....#.....#...#..\n"
                                                                  "...#..#.....#....#..\n"
                                                                  "....##.....#.....#..\n"
                                                                  "....................\n");
}

TEST(ScanConvert, ThinPathsJoinTheirLines)
{
    Drawing drawing;
    // Both end pixels belong to a thin line, so the sides from 1 to 5 are five pixels long. The
    // second subpath has no length and still shows one pixel, inside the rectangle.
    drawing.M(1, 1).L(5, 1).L(5, 4).L(1, 4).Z().M(3, 2).L(3, 2);
    EXPECT_EQ(PixelsOf(drawing.Fill(kThinLines), {0, 0, 7, 6}), ".......\n"
                                                                ".#####.\n"
                                                                ".#.#.#.\n"
                                                                ".#...#.\n"
                                                                ".#####.\n"
                                                                ".......\n");
}

TEST(ScanConvert, ThinCurvesWithinAPixelHaveThatOne)
{
    Drawing drawing;
    // All points lie between 2.6 and 2.8 across and 1.6 and 1.8 down, so the curves stay clear of
    // the centre at (2.5, 1.5), yet the pixel must appear.
    drawing.M(2.6, 1.6).C(2.7, 1.6, 2.8, 1.7, 2.8, 1.8).C(2.7, 1.8, 2.6, 1.7, 2.6, 1.6).Z();
    EXPECT_EQ(PixelsOf(drawing.Fill(kThinLines), {0, 0, 4, 3}), "....\n"
                                                                "..#.\n"
                                                                "....\n");
}

TEST(ScanConvert, ThinCurvesHaveThePixelOfACorner)
{
    Drawing drawing; // a leaf, whose tips lie just inside their pixels
    // The tips at 1.8 and 5.2 do not reach around the centres at 1.5 and 5.5 of the pixels that
    // hold them.
    drawing.M(1.8, 1.8).C(4, 1.8, 5.2, 3, 5.2, 5.2).C(3, 5.2, 1.8, 4, 1.8, 1.8).Z();
    const PVXRunArray& runs = drawing.Fill(kThinLines);
    EXPECT_TRUE(HasPixel(runs, 1, 1) && HasPixel(runs, 5, 5)) << PixelsOf(runs, {0, 0, 7, 7});
}

TEST(ScanConvert, ThinCurvesHaveThePixelWhoseMiddleTheyGoAround)
{
    Drawing drawing;
    drawing.M(0.5, 1.4).C(3.4, 1.1, 3.4, 1.1, 2.6, 4.5);
    // The ellipse reaches from 6 to 9 across and from 1.25 to 5.75 down: its sides fall in columns
    // 6 and 8, its top and bottom in column 7 of rows 1 and 5.
    drawing.Ellipse(7.5, 3.5, 1.5, 2.25); // cuts the corners of its first and last row
    EXPECT_EQ(PixelsOf(drawing.Fill(kThinLines), {0, 0, 10, 7}), "..........\n"
                                                                 "###....#..\n"
                                                                 "..#...#.#.\n"
                                                                 "..#...#.#.\n"
                                                                 "......#.#.\n"
                                                                 ".......#..\n"
                                                                 "..........\n");
}

TEST(ScanConvert, ThousandsOfEdgesInOneRowStayQuick)
{
    // Begun in the worst order, so that every new edge belongs to the left of all before it.
    Drawing drawing;
    // The condition also takes the step, so i runs from 29998 down to 0 and makes 15000 bars. In
    // row 39 a bar reaches from about i + 0.49 to i + 0.89 and covers just the centre at i + 0.5,
    // hence one span for each.
    for (int i = 30000; (i -= 2) >= 0;)
        drawing.M(i, 0).L(i + 0.4, 0).L(i + 0.9, 40).L(i + 0.5, 40).Z();
    const PVXRunArray& runs = drawing.Fill(kNonZero);
    EXPECT_EQ(FindRunRow(runs, 39)[0], 15000);
}

TEST(ScanConvert, ThousandsOfEdgesThatGoOnInOneRowAreNotComparedWithEachOther)
{
    constexpr int kBars = 1000;
    TestMemory memory;
    void* slot = nullptr;
    {
        PVXPath path(memory, kIdentityFixedMatrix);
        const auto at = [](double x, int y) { return PVXPoint{Fixed(x * kFixedOne), y * kFixedOne}; };
        for (int x = 0; x < 2 * kBars; x += 2) {
            path.MoveTo(at(x, 0));
            // Both sides of a bar bend at y = 10, so 2000 edges end there and as many carry on
            // from the same points.
            for (const PVXPoint p : {at(x, 10), at(x + 0.25, 20), at(x + 1.25, 20), at(x + 1, 10), at(x + 1, 0)})
                path.LineTo(p);
        }
        ScratchBlock scratch(slot, memory);
        EdgeTable table(scratch, kWholePlane);
        ASSERT_TRUE(table.Add({{path.Segments(), size_t(path.SegmentCount())}, {}}));
        // The size of the edges is known only after Add. The sweep's own room follows them in the
        // same block, so Reserve must ask for both before At gives the place behind the edges.
        const size_t edgeSize = size_t(table.Count()) * sizeof(PVXEdge);
        ASSERT_TRUE(scratch.Reserve(edgeSize + Sweep::RoomFor(table)));
        PVXRunSet runs(memory);
        Sweep sweep(table, scratch.At<void>(edgeSize), kWholePlane,
                    *runs.Prepare(Sweep::MostRunBytes(table, kWholePlane)));
        sweep.Run(kNonZero);
        // The limit grows with the number of bars; work that grew with its square would be around
        // a million here. In row 15 each bar covers one centre, so the spans must stay apart as
        // well.
        EXPECT_LT(sweep.Tries(), 50 * kBars);
        EXPECT_EQ(FindRunRow(runs.Runs(), 15)[0], kBars);
    }
    PVXDeletePtr(memory, slot);
}

TEST(ScanConvert, AHugeOutlineGetsItsRoomAtOnceOrIsRefusedBeforeItsEdgesAreMade)
{
    constexpr int32_t kFits = 1 << 17, kTooMany = 9 << 20;
    std::vector<PVXSegment> zigzag(kTooMany);
    for (int32_t i = 0; i < kTooMany; ++i)
        zigzag[size_t(i)] = {i % 100 * kFixedOne, i % 2 * kFixedOne, i == 0 ? kMoveTo : kLineTo};
    TestMemory memory;
    void* scratch = nullptr;
    {
        PVXRunSet runs(memory);
        // The refusal comes first, while nothing has been allocated, so that a count of 0 proves
        // it was made from the number of segments alone. The second call reads only the front of
        // the same array.
        EXPECT_FALSE(ScanConvertSegments(runs, zigzag.data(), kTooMany, kNonZero, kWholePlane, scratch));
        EXPECT_EQ(memory.allocs, 0);
        EXPECT_TRUE(ScanConvertSegments(runs, zigzag.data(), kFits, kNonZero, kWholePlane, scratch));
        EXPECT_LE(memory.allocs, 2); // the room and the runs
    }
    PVXDeletePtr(memory, scratch);
}

TEST(ScanConvert, ARefusedBlockMakesTheSetInvalidAndNothingElse)
{
    for (const PVXFillRule rule : {kEvenOdd, kNonZero, kThinLines}) {
        int refusals = 0;
        // Allows one block more each time until the conversion succeeds, so every allocation on
        // the way gets its turn to be refused.
        for (int allowed = 0;; ++allowed) {
            TestMemory memory;
            {
                PVXPath path(memory, kIdentityFixedMatrix);
                for (int i = 0; i < 900; ++i)
                    ASSERT_TRUE(i % 3 ? path.LineTo({i * 7919 % 500 * kFixedOne, i * 104729 % 500 * kFixedOne})
                                      : path.MoveTo({i * 31 * kFixedOne / 9, i * kFixedOne / 3}));
                PVXRunSet runs(memory);
                void* scratch = nullptr;
                // Set only after the path is built, so that the refusals fall on the conversion.
                memory.allowed = allowed;
                const bool done = ScanConvertPath(runs, path, rule, kWholePlane, scratch);
                EXPECT_EQ(runs.IsValid(), done);
                PVXDeletePtr(memory, scratch);
                refusals += !done;
                // Carries the outcome out of the block, where a negative value ends the loop.
                memory.allowed = done ? -1 : 0;
            }
            // Counted after the path and the runs are gone, and after a failed conversion as well
            // as a successful one.
            EXPECT_EQ(memory.blocks, 0);
            if (memory.allowed < 0)
                break;
        }
        EXPECT_GE(refusals, 2);
    }
}
