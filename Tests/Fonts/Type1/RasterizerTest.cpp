/*
 * Follows glyphs through the Type 1 rasterizer from path calls to finished pixels, and checks the
 * table of contact patterns and the merging of run lists. Contours in pixels are passed on as path
 * calls; finishing yields the runs of each row, which become an image and then a text picture, top
 * row first. The request stays in force from one glyph to the next until a test changes it. Its
 * size does not scale the contours but decides whether touching strokes are parted.
 */
#include "Fonts/Glyphs.h"
#include "Fonts/Type1/Hints/RasterTransform.h"
#include "Fonts/Type1/Raster/ContactPatterns.h"
#include "Fonts/Type1/Raster/Type1Rasterizer.h"
#include "Tests/Fonts/TestFonts.h"

#include <gtest/gtest.h>
#include <random>

namespace {

using Contour = std::vector<FontPoint>;

Contour Box(double left, double bottom, double right, double top)
{
    return {{left, bottom}, {right, bottom}, {right, top}, {left, top}};
}

struct Raster {
    explicit Raster(double size = 20)
    {
        // The request keeps the address of upright, so a copy of this object would still point at
        // the first one's transform.
        request = {.edgeBuffer = buffer, .size = FixedFromDouble(size), .patternCorrection = &upright};
    }

    // The last contour is left open.
    RunList Runs(const std::vector<Contour>& contours)
    {
        rasterizer.RasterBeginGlyph(request);
        for (const Contour& contour : contours) {
            rasterizer.RasterClosePath();
            rasterizer.RasterMoveTo(ToFixedPoint(contour[0]));
            for (size_t i = 1; i < contour.size(); ++i)
                rasterizer.RasterLineTo(ToFixedPoint(contour[i]));
        }
        RunList runs;
        result = rasterizer.FinishGlyphRuns(runs);
        return runs;
    }

    std::string Picture(const std::vector<Contour>& contours)
    {
        GlyphImage image;
        EXPECT_TRUE(Runs(contours).ToImage(image));
        return PictureOf(image);
    }

    std::vector<EdgeRecord> buffer = std::vector<EdgeRecord>(4000);
    RasterTransform upright;
    RasterRequest request;
    Type1Rasterizer rasterizer;
    RasterResult result = kRasterOk;
};

// How many pieces hang together, corners counting.
int PiecesOf(std::string picture)
{
    // Counts the slash that ends a row, so at + stride is the pixel one row on. A single row has
    // no slash and find gives npos, hence the min.
    const int stride = int(std::min(picture.find('/'), picture.size())) + 1;
    const auto erase = [&](auto& self, int at) -> bool {
        if (at < 0 || at >= std::ssize(picture) || picture[at] != '#')
            return false;
        picture[at] = '.';
        // With both signs these reach all eight neighbours. A step past either end of a row hits a
        // slash or leaves the text, so nothing wraps round.
        for (const int step : {1, stride - 1, stride, stride + 1}) {
            self(self, at + step);
            self(self, at - step);
        }
        return true;
    };
    int pieces = 0;
    for (int at = 0; at < std::ssize(picture); ++at)
        pieces += erase(erase, at);
    return pieces;
}

TEST(Type1Rasterizer, WritesTheRunsOfEachRow)
{
    const RunList runs = Raster().Runs({Box(1.2, 1.2, 3.8, 2.8)});
    EXPECT_EQ(runs.bounds, (PixelBounds{1, 4, 1, 3}));
    // Each row, from the bottom up, gives its number of runs, then the start and the exclusive end
    // of each: 1, 1, 4 is one run over columns 1 to 3.
    EXPECT_EQ(runs.words, (std::vector<int16_t>{1, 1, 4, 1, 1, 4}));
    EXPECT_EQ(Raster().Runs({Box(0, 0.5, 1, 2.5)}).bounds, (PixelBounds{0, 1, 1, 3})); // as if a little higher
    EXPECT_EQ(Raster().Runs({Box(32000, 0, 32767.9, 1)}).bounds, (PixelBounds{16000, 16001, 0, 1}));
}

TEST(Type1Rasterizer, FillsEvenOddAndKeepsThinPartsTogether)
{
    // In the overlap the middle row covers column 1 twice, and even-odd leaves it blank. A tip at
    // 2.4 passes the centre of column 2, at 2.5, and gets that pixel; one at 2.6 does not. The
    // thin stem meets no centre and is drawn all the same.
    const struct {
        const char* what;
        std::vector<Contour> contours;
        const char* picture;
    } cases[] = {
        {"a thin stem", {Box(1.1, 0, 1.3, 2)}, "#/#"},
        {"an overlap", {Box(0, 0, 2, 3), Box(1, 1, 3, 2)}, "##./#.#/##."},
        {"two points", {{{0, 0}, {5, 5}}}, ""},
        {"a flat hairline", {{{0, 0.3}, {0, 0.4}, {7.5, 2.9}, {7.5, 2.8}}}, ".....##/..###../##....."},
        {"a thin arch",
         {{{0, 0}, {1, 0}, {1, 2.1}, {4, 2.1}, {4, 0}, {5, 0}, {5, 2.3}, {0, 2.3}}},
         ".###./#...#/#...#"},
        {"a tip that reaches a column", {{{2.4, 0.9}, {4, 0}, {4, 2}}}, ".#/##"},
        {"one that does not", {{{2.6, 1}, {4, 0}, {4, 2}}}, "#/#"},
        {"a thin arm", {{{0, 0}, {1, 0}, {1, 1.1}, {4, 1.1}, {4, 1.3}, {1, 1.3}, {1, 3}, {0, 3}}}, "#.../####/#..."},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Raster(20).Picture(c.contours), c.picture) << c.what;
        EXPECT_EQ(Raster(50).Picture(c.contours), c.picture) << c.what;
    }
}

TEST(Type1Rasterizer, AThinRingStaysInOnePiece)
{
    std::mt19937 random(1);
    std::uniform_real_distribution<double> part;
    for (int round = 0; round < 500; ++round) {
        const FontPoint centre = {part(random), part(random)};
        // The ellipse reaches less than 27 pixels from its centre, so a wall of 3 percent is
        // thinner than a pixel everywhere and can miss pixel centres.
        const FontMatrix shape = {3 + 20 * part(random), 4 * part(random), -9 * part(random), 3 + 5 * part(random)};
        std::vector<Contour> ring(2);
        for (int step = 0; step < 100; ++step) { // more points than are converted at once
            const FontPoint around = shape.Map({std::cos(step * 0.0628), std::sin(step * 0.0628)});
            ring[0].push_back(centre + around);
            ring[1].push_back(centre + around * 0.97);
        }
        // Odd rounds use the size at which touching strokes are parted; that must not break a
        // ring.
        const std::string picture = Raster(round % 2 ? 12 : 50).Picture(ring);
        ASSERT_EQ(PiecesOf(picture), 1) << round << ' ' << picture;
    }
}

TEST(Type1Rasterizer, AtSmallSizesStrokesThatTouchByChanceAreParted)
{
    // Of the sizes tried, only 12 parts them. In the second case the arm starts 0.2 pixel from the
    // stem and gives up its pixel in column 1, while the stem stays whole.
    const struct {
        const char* what;
        std::vector<Contour> contours;
        const char *touching, *parted;
    } cases[] = {
        {"two ends at a corner: the lower gives way",
         {Box(0, 0, 1, 3), Box(1.1, 3.1, 2, 6)},
         ".#/.#/.#/#./#./#.",
         ".#/.#/.#/../#./#."},
        {"an end against a stem", {Box(0, 0, 1, 3), Box(1.2, 1, 4, 2)}, "#.../####/#...", "#.../#.##/#..."},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Raster(20).Picture(c.contours), c.touching) << c.what;
        EXPECT_EQ(Raster(6).Picture(c.contours), c.touching) << c.what;
        EXPECT_EQ(Raster(12).Picture(c.contours), c.parted) << c.what;
    }
}

TEST(Type1Rasterizer, ADiagonalEndStepsAsideIfThereIsRoom)
{
    // The lower end of the diagonal, column 2 of row 4, sits right on the box below. At size 12 it
    // moves up a row. With a pixel at column 3 of row 6 it would touch that one's corner there, so
    // the box below loses its top pixel instead.
    const Contour diagonal = {{2.4, 4.1}, {3.4, 4.1}, {0.6, 6.9}, {-0.4, 6.9}}, below = Box(2, 2, 3, 3.9);
    EXPECT_EQ(Raster(20).Picture({diagonal, below}), "#../.#./..#/..#/..#");
    EXPECT_EQ(Raster(12).Picture({diagonal, below}), "#../.##/.../..#/..#");
    EXPECT_EQ(Raster(12).Picture({diagonal, below, Box(3, 6, 4, 7)}), "#..#/.#../..#./..../..#."); // no room above
}

TEST(ContactPatterns, AreLookedUpInAnyTurn)
{
    const PixelAction remove = {PixelAction::kRemove, 24};
    const auto move = [](Direction direction) { return PixelAction{PixelAction::kMove, 40, direction}; };
    // The first argument has a bit for each neighbour that is set. Moving left or up keeps the
    // pixel beside its neighbour at the upper left, so the stroke holds together; removal comes
    // last.
    EXPECT_EQ(PixelActions(1 << kUpLeft, kDownRight), (PixelActionList{move(kLeft), move(kUp), remove}));
    EXPECT_EQ(PixelActions(1 << kDownRight, kLeft), (PixelActionList{move(kRight), remove}));
    EXPECT_EQ(PixelActions(1 << kUp | 1 << kDown, kLeft), PixelActionList()); // the stroke would break
    EXPECT_EQ(PixelActions(0, kLeft), PixelActionList());
}

TEST(Type1Rasterizer, ClipsRowsButNotColumns)
{
    Raster raster;
    raster.request.rowClip.yMin = 20;
    raster.request.rowClip.yMax = 22;
    // The triangle fills each row from 0 to its diagonal, so rows 20 and 21 end at 21 and 22.
    EXPECT_EQ(raster.Runs({{{0, 0}, {1000, 1000}, {0, 1000}}}).words, (std::vector<int16_t>{1, 0, 21, 1, 0, 22}));
    EXPECT_TRUE(raster.Runs({Box(0, 50, 5, 60)}).bounds.IsEmpty());
    raster.request.rowClip.xMax = 5;
    raster.Runs({Box(0, 0, 9, 30)});
    EXPECT_EQ(raster.result, kRasterCannotClipColumns);
}

TEST(Type1Rasterizer, ThinsSlantedStrokesWhenAsked)
{
    const Contour slanted = {{0.8, 0.1}, {4.4, 0.1}, {7.2, 2.9}, {3.6, 2.9}};
    Raster raster;
    EXPECT_EQ(raster.Picture({slanted}), "..####/.####./####..");
    // The stroke leans at 45 degrees: 3.6 pixels along a row are only about 2.5 across it. The
    // middle row goes from four pixels to two, while the upright box below keeps its three.
    raster.request.adjustmentWeight = kFixedOne;
    EXPECT_EQ(raster.Picture({slanted}), "...###/..##../###..."); // but for its tips
    EXPECT_EQ(raster.Picture({Box(0.4, 0, 2.6, 1)}), "###");
}

TEST(Type1Rasterizer, RaisesWhenItsRecordsRunOut)
{
    // The two sides cross 4000 rows in all, as many as the buffer has records. At 1900 there are
    // 3800 crossings, at 1700 only 3400, which leaves enough.
    EXPECT_EQ(Trapped([] { Raster().Runs({Box(0, 0, 1, 2000)}); }), kEdgeMemoryExhausted);
    EXPECT_EQ(Trapped([] { Raster().Runs({Box(0, 0, 1, 1900)}); }), kEdgeMemoryExhausted); // no room for the rows
    EXPECT_EQ(Trapped([] { Raster().Runs({Box(0, 0, 1, 1700)}); }), kScalerOk);
}

// A parabola covers two thirds of its box.
TEST(Type1Rasterizer, FlattensCurvesOfAnySize)
{
    for (const double side : {30, 600}) {
        Raster raster(100);
        raster.rasterizer.RasterBeginGlyph(raster.request);
        raster.rasterizer.RasterMoveTo({});
        // Control points at 4/3 of the side put the top of the curve exactly at the side, so its
        // box is square.
        raster.rasterizer.RasterCurveTo({}, ToFixedPoint({side / 3, side * 4 / 3}),
                                        ToFixedPoint({side * 2 / 3, side * 4 / 3}), ToFixedPoint({side, 0}));
        RunList runs;
        raster.rasterizer.FinishGlyphRuns(runs);
        GlyphImage image;
        runs.ToImage(image);
        EXPECT_NEAR(std::ranges::count(PictureOf(image), '#'), side * side * 2 / 3, side / 4);
    }
}

TEST(RunList, MergesIntoRunsThatDoNotTouch)
{
    RunList merged;
    // Moved by (1, -1), the second list fills columns 1 and 2 of row 0, just between the two runs
    // of the first, and the three join into one from 0 to 5.
    MergeRunLists(Raster().Runs({Box(0, 0, 1, 1), Box(3, 0, 5, 1)}), Raster().Runs({Box(0, 0, 2, 2)}), 1, -1, merged);
    EXPECT_EQ(merged.bounds, (PixelBounds{0, 5, -1, 1}));
    EXPECT_EQ(merged.words, (std::vector<int16_t>{1, 1, 3, 1, 0, 5}));
}

} // namespace
