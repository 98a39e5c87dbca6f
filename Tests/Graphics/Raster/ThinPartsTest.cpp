/*
 * Fills shapes with parts thinner than a pixel through FillUnbroken and checks that these parts
 * show and hang together, where a plain Fill may leave gaps. Random strokes, slivers, triangles,
 * ellipses and polygons come from seeded generators and are held to properties: one piece, nothing
 * lost from the plain fill, or the same pixels when only a part is filled. A table of small
 * pictures settles which pixels a thin part gets. The last test grants memory block by block and
 * expects either the unbroken picture or what the plain conversion gives with as many blocks.
 */
#include "Tests/Graphics/Raster/Drawing.h"
#include "Tests/Graphics/Raster/RunPixels.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <random>
#include <vector>

namespace {

constexpr PVXRect16 kPart = {0, 0, 40, 40};

// The order of the sides sets the direction: with x0 above x1 the rectangle runs the other way
// round. Inside another rectangle it then is a hole under kNonZero as well as under kEvenOdd.
void AddRectangle(Drawing& drawing, double x0, double y0, double x1, double y1)
{
    drawing.M(x0, y0).L(x1, y0).L(x1, y1).L(x0, y1).Z();
}

void AddFrame(Drawing& drawing, double x0, double y0, double x1, double y1, double width)
{
    // The width lies half on either side of the given lines. A frame from 4 to 6 with a width of
    // 0.5 has its outer edge at 3.75 and 6.25 and its hole, which runs backwards, from 4.25 to
    // 5.75.
    const double w = width / 2;
    AddRectangle(drawing, x0 - w, y0 - w, x1 + w, y1 + w);
    AddRectangle(drawing, x1 - w, y0 + w, x0 + w, y1 - w);
}

std::string Pixels(const PVXRunArray& runs)
{
    return PixelsOf(runs, kPart);
}

} // namespace

TEST(ThinParts, RandomStrokesAreInOnePieceWhereverTheyLie)
{
    std::mt19937 random(4);
    std::uniform_real_distribution<double> place(4, 36), width(0.02, 1.6);
    for (int round = 0; round < 4000; ++round) {
        Drawing line;
        line.width = width(random);
        line.join = round % 3;
        line.M(place(random), place(random));
        for (int i = 0; i < round % 4; ++i)
            line.L(place(random), place(random));
        round % 2 ? line.C(place(random), place(random), place(random), place(random), place(random), place(random))
                  : line.L(place(random), place(random));
        if (round % 5 == 0)
            line.Z();
        // The stroke's outline becomes a path of its own, which is then filled as an area. Its
        // width runs from 0.02, far too thin to meet many middles of pixels, to 1.6.
        Drawing outline;
        line.StrokeTo(outline.path);
        const std::string plain = Pixels(outline.Fill(kNonZero));
        const std::string whole = Pixels(outline.FillUnbroken(kNonZero));
        ASSERT_EQ(CountPieces(whole), 1) << round << "\n" << plain << "\n" << whole;
        // The unbroken fill may only add to the plain one: a pixel covered there has to be covered
        // here.
        for (size_t i = 0; i < plain.size(); ++i)
            ASSERT_TRUE(plain[i] != '#' || whole[i] == '#') << round;
        const PVXRect16 part = {int16_t(random() % 30), int16_t(random() % 30), 32, 34};
        const std::string expected = PixelsOf(outline.FillUnbroken(kNonZero), part);
        ASSERT_EQ(PixelsOf(outline.FillUnbroken(kNonZero, part), part), expected) << round;
    }
}

TEST(ThinParts, OfManyLinesLookTheSameInEachPartOfAShape)
{
    std::mt19937 random(7);
    std::uniform_real_distribution<double> place(0, 40);
    for (int round = 0; round < 1000; ++round) {
        Drawing lines;
        for (int i = 0; i < 30; ++i) {
            const double x0 = place(random), y0 = place(random), x1 = place(random), y1 = place(random);
            // Each line is a sliver, its second long side moved by 0.2 across and 0.1 down, so it
            // is at most about 0.22 thick. The thirty of them may lie apart, which is why pieces
            // are not counted here, only the part compared with the whole.
            lines.M(x0, y0).L(x1, y1).L(x1 + 0.2, y1 + 0.1).L(x0 + 0.2, y0 + 0.1).Z();
        }
        const PVXRect16 part = {int16_t(random() % 30), int16_t(random() % 30), 32, 34};
        const std::string expected = PixelsOf(lines.FillUnbroken(kNonZero), part);
        ASSERT_EQ(PixelsOf(lines.FillUnbroken(kNonZero, part), part), expected) << round;
    }
}

TEST(ThinParts, TrianglesAndEllipsesOfAnySizeShowInOnePiece)
{
    std::mt19937 random(6);
    std::uniform_real_distribution<double> place(15, 25), turn(0, 7), share(0, 1);
    for (int round = 0; round < 20000; ++round) {
        const double x = place(random), y = place(random), angle = turn(random);
        // The cube favours small sizes: a share of 0.5 gives 12 * 0.125 + 0.2 = 1.7, so about half
        // of the sizes are below that, while the range is 0.2 to 12.2. From a centre between 15
        // and 25 the shape stays within kPart.
        const double a = 12 * std::pow(share(random), 3) + 0.2, b = 12 * std::pow(share(random), 3) + 0.2;
        const double right = a * std::cos(angle), down = a * std::sin(angle);
        const double up = b * std::cos(angle), back = b * std::sin(angle), k = 0.5523;
        Drawing shape;
        if (round % 2) {
            shape.M(x, y).L(x + right, y + down).L(x - back, y + up).Z();
        } else {
            // Draws from the end of one half axis, r and d from the centre, to the end of the
            // next, -l and u from it. The control points lie k of the other half axis along the
            // tangents. Each of the four calls has to begin where the one before ended, and the
            // last comes back to the start.
            const auto quarter = [&](double r, double d, double u, double l) {
                shape.C(x + r - k * l, y + d + k * u, x + k * r - l, y + k * d + u, x - l, y + u);
            };
            shape.M(x + right, y + down);
            quarter(right, down, up, back);
            quarter(-back, up, -down, right);
            quarter(-right, -down, -up, -back);
            quarter(back, -up, down, -right);
            shape.Z();
        }
        const std::string pixels = Pixels(shape.FillUnbroken(kNonZero));
        ASSERT_EQ(CountPieces(pixels), 1) << round << "\n" << pixels;
    }
}

TEST(ThinParts, WideCornersStayAsTheyAreAndLookTheSameInEachPartOfAShape)
{
    std::mt19937 random(5);
    std::uniform_real_distribution<double> place(14, 26), size(3, 14), angle(0, 7);
    for (int round = 0; round < 6000; ++round) {
        Drawing shape;
        const int corners = 3 + round % 6;
        // A centre from 14 to 26 and a radius up to 14 keep the polygon between 0 and 40, the
        // window that Pixels reads.
        const double x = place(random), y = place(random), radius = size(random), turn = angle(random);
        for (int i = 0; i < corners; ++i) {
            const double at = turn + 2 * std::numbers::pi * i / corners;
            i == 0 ? shape.M(x + radius * std::cos(at), y + radius * std::sin(at))
                   : shape.L(x + radius * std::cos(at), y + radius * std::sin(at));
        }
        shape.Z();
        const std::string expected = Pixels(shape.Fill(kNonZero));
        // Not a single pixel may be added, even at the sharpest corners, the 60 degrees of a
        // triangle with a radius of at least 3.
        ASSERT_EQ(Pixels(shape.FillUnbroken(kNonZero)), expected) << round;
        const PVXRect16 part = {int16_t(random() % 26), int16_t(random() % 26), 26, 30};
        ASSERT_EQ(PixelsOf(shape.FillUnbroken(kNonZero, part), part), PixelsOf(shape.Fill(kNonZero), part)) << round;
    }
}

TEST(ThinParts, GetOnePixelWhereTheyFit)
{
    const struct {
        const char* what;
        void (*draw)(Drawing& drawing);
        const char* pixels;
    } cases[] = {
        {"a frame between the middles, and a smaller one on whole pixels",
         [](Drawing& d) {
             // The left side reaches from 1.075 to 1.325 and misses the middle 1.5, yet shows in
             // column 1. The sides of the smaller frame lie evenly about 4 and 6 and go to the
             // pixels that begin there.
             AddFrame(d, 1.2, 1.9, 8.2, 7.9, 0.25);
             AddFrame(d, 4, 4, 6, 6, 0.5);
         },
         ".........\n"
         ".########\n"
         ".#......#\n"
         ".#......#\n"
         ".#..###.#\n"
         ".#..#.#.#\n"
         ".#..###.#\n"
         ".########\n"},
        {"bars keep to the ends of their stem",
         [](Drawing& d) {
             // The stem covers the middles of rows 2 to 6, as 1.5 and 7.5 are beyond its ends at
             // 1.6 and 7.4. The outer bars lie in rows 1 and 7 but are drawn in 2 and 6, so that
             // they do not stick out from it.
             d.M(1.2, 1.6).L(6.3, 1.6).L(6.3, 1.9).L(2.4, 1.9).L(2.4, 4.1).L(5, 4.1).L(5, 4.4).L(2.4, 4.4);
             d.L(2.4, 7.1).L(6.3, 7.1).L(6.3, 7.4).L(1.2, 7.4).Z();
         },
         ".........\n"
         ".........\n"
         ".#####...\n"
         ".#.......\n"
         ".####....\n"
         ".#.......\n"
         ".#####...\n"
         ".........\n"},
        {"a bar leaves the space beside it open when there is more of it on the other side",
         [](Drawing& d) {
             // The bar between the holes, from 3.7 to 3.9, lies in row 3. That is the only row of
             // the upper hole, while the lower one has rows 4 to 6, so the bar takes row 4 and
             // both stay open.
             AddRectangle(d, 1.2, 1.2, 7.8, 7.8);
             AddRectangle(d, 6.8, 2.6, 2.2, 3.7);
             AddRectangle(d, 6.8, 3.9, 2.2, 6.8);
         },
         ".........\n"
         ".#######.\n"
         ".#######.\n"
         ".#.....#.\n"
         ".#######.\n"
         ".#.....#.\n"
         ".#.....#.\n"
         ".#######.\n"},
        {"a bar leaves the space open to one that is thin, too",
         [](Drawing& d) {
             AddRectangle(d, 1.2, 1.6, 7.8, 7.4);
             AddRectangle(d, 6.6, 1.9, 2.4, 3.6);
             AddRectangle(d, 6.6, 3.9, 2.4, 7.1);
         },
         ".........\n"
         ".........\n"
         ".#######.\n"
         ".#.....#.\n"
         ".#######.\n"
         ".#.....#.\n"
         ".#######.\n"
         ".........\n"},
        {"the eye of a small e stays open",
         [](Drawing& d) {
             // The bar under the eye, from 2.7 to 3.1, lies mostly in row 2, the only row whose
             // middle is in the eye. It is drawn in row 3 instead.
             d.M(1.2, 1.2).L(7.8, 1.2).L(7.8, 3.1).L(2.8, 3.1).L(2.8, 4.2).L(7.8, 4.2).L(7.8, 4.8).L(1.2, 4.8).Z();
             AddRectangle(d, 6.2, 1.8, 2.8, 2.7);
         },
         ".........\n"
         ".#######.\n"
         ".##...##.\n"
         ".#####...\n"
         ".#######.\n"
         ".........\n"},
        {"the serifs of an n are apart",
         [](Drawing& d) {
             // The gap between the serifs, from 3.6 to 4.2, holds no middle of a pixel. Column 3
             // is still left open, although its middle 3.5 is in the left serif, or the two would
             // run together.
             d.M(1, 1).L(6, 1).L(6, 7.4).L(4.2, 7.4).L(4.2, 7.1).L(5, 7.1).L(5, 2);
             d.L(2, 2).L(2, 7.1).L(3.6, 7.1).L(3.6, 7.4).L(1, 7.4).Z();
         },
         ".........\n"
         ".#####...\n"
         ".#...#...\n"
         ".#...#...\n"
         ".#...#...\n"
         ".#...#...\n"
         ".##.##...\n"
         ".........\n"},
        {"a dot, and a bar that has no middle either way",
         [](Drawing& d) {
             AddRectangle(d, 1.6, 1.6, 1.8, 1.9);
             AddRectangle(d, 4.1, 2.1, 8.4, 2.4);
         },
         ".........\n"
         ".#.......\n"
         "....####.\n"},
        {"a long wedge, but for its very tip", [](Drawing& d) { d.M(0.2, 2.2).L(8.9, 1.1).L(8.9, 3.3).Z(); },
         ".........\n"
         "......###\n"
         ".########\n"
         ".........\n"},
        {"lines of 45 degrees",
         [](Drawing& d) {
             // Both lines cross the middle of a row evenly about the boundary of two pixels, from
             // 0.9 to 1.1 and from 6.9 to 7.1 at 1.5, and take the pixel to the right.
             d.M(0.8, 1.4).L(1, 1.4).L(3.5, 3.9).L(3.3, 3.9).Z();
             d.M(7, 1.4).L(7.2, 1.4).L(4.7, 3.9).L(4.5, 3.9).Z();
         },
         ".........\n"
         ".#.....#.\n"
         "..#...#..\n"
         "...#.#...\n"
         ".........\n"},
        {"a flat arc without a dot on its top",
         [](Drawing& d) { d.M(1, 3.6).C(3, 2.6, 6, 2.6, 8, 3.6).L(8, 3.8).C(6, 2.8, 3, 2.8, 1, 3.8).Z(); },
         ".........\n"
         ".........\n"
         ".........\n"
         ".#######.\n"
         ".........\n"},
        {"nothing for a line without an area",
         [](Drawing& d) { d.M(0.2, 2.2).L(8.9, 1.1).Z().M(1.2, 4.2).L(1.3, 4.3); },
         ".........\n"
         ".........\n"
         ".........\n"
         ".........\n"
         ".........\n"},
    };
    for (const auto& c : cases) {
        Drawing drawing;
        c.draw(drawing);
        const std::string expected = c.pixels;
        // The picture sets how many rows are read, so rows below it go unchecked. The width is
        // fixed, so each of its lines needs nine characters.
        const auto rows = int16_t(std::count(expected.begin(), expected.end(), '\n'));
        for (const PVXFillRule rule : {kNonZero, kEvenOdd})
            EXPECT_EQ(PixelsOf(drawing.FillUnbroken(rule), {0, 0, 9, rows}), expected) << c.what;
    }
}

TEST(ThinParts, AreMissingWhereThereIsMemoryOnlyForTheRest)
{
    const struct {
        const char* what;
        void (*draw)(Drawing& drawing);
        PVXRect16 bounds;
        int TestMemory::*limit;
    } cases[] = {
        {"a disc with thin frames around it",
         [](Drawing& d) {
             d.Ellipse(20, 20, 8, 8);
             // The sides lie at 0.1 to 0.3 or 0.6 to 0.8 of a pixel and meet no middle, so the
             // plain conversion shows nothing of the frames.
             for (int i = 1; i < 10; ++i)
                 AddFrame(d, 20.2 - 2 * i, 20.2 - 2 * i, 19.7 + 2 * i, 19.7 + 2 * i, 0.2);
         },
         kPart, &TestMemory::allowed},
        {"a disc of which a part shows",
         [](Drawing& d) { d.Ellipse(20, 20, 8, 8); },
         {15, 15, 40, 40},
         &TestMemory::most},
    };
    for (const auto& c : cases) {
        const auto fill = [&c](auto convert, int blocks) {
            Drawing drawing;
            c.draw(drawing);
            // The limit is set after the path is built, so drawing it is not cut short. The case
            // chooses between the blocks still granted and those that may exist at once.
            drawing.memory.*c.limit = blocks;
            const bool done = convert(drawing.runs, drawing.path, kNonZero, c.bounds, drawing.scratch);
            EXPECT_EQ(drawing.runs.IsValid(), done) << c.what;
            // A failed conversion gives an empty text, which differs from any picture, as even one
            // without covered pixels has its newlines.
            return done ? Pixels(drawing.runs.Runs()) : "";
        };
        constexpr int kPlenty = 1000;
        const std::string whole = fill(ScanConvertUnbroken, kPlenty);
        std::string pixels;
        // Blocks are added one by one until the whole picture comes. Before that, each result has
        // to match the plain conversion under the same limit, its failure included.
        for (int blocks = 0; pixels != whole && blocks < kPlenty; ++blocks) {
            pixels = fill(ScanConvertUnbroken, blocks);
            EXPECT_TRUE(pixels == whole || pixels == fill(ScanConvertPath, blocks)) << c.what << ", " << blocks;
        }
        // Fails if the loop ran out of blocks without reaching the whole picture.
        EXPECT_EQ(pixels, whole) << c.what;
    }
}
