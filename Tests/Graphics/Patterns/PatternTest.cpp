/*
 * Paints with patterns and looks at the resulting pixels. A pattern is painted either from a tile,
 * which TileOf finds as the colour server of the graphics state, or by playing its cells one by
 * one, when TileOf finds null. NewPattern records a cell, Use sets it on a page, and a fill then
 * does the painting; TileOf is asked after that fill. Some tests run the same cell both ways, with
 * kTiled and kTooLarge as its size, and expect the same outcome.
 */
#include "Graphics/Ports/PVXGState.h"
#include "Tests/Graphics/Lists/SamplePage.h"

#include <gtest/gtest.h>

#include <functional>

namespace {

constexpr uint32_t kRed = 0xFF0000, kBlue = 0x0000FF, kWhite = 0xFFFFFF;

using Cell = std::function<void(const Page&)>;

// Takes the pattern over from the caller: after the delete, the reference in the graphics state is
// what keeps it alive until the painting.
void Use(const Page& page, PVXPort* pattern, const PVXFixedMatrix& matrix = kIdentityFixedMatrix)
{
    PVXSetPattern(page, pattern, &matrix, false);
    PVXDeletePort(pattern);
}

// Bounds beyond what a tile can hold have the same cells played one by one.
constexpr double kTiled = 8, kTooLarge = 800;

// The size goes into the bounds and not to draw, so kTooLarge changes the way of painting but not
// the marks.
PVXPort* NewPattern(Page& page, double size, double stepX, double stepY, const Cell& draw, uint32_t flags = 0)
{
    const PVXRect bounds = {0, 0, ToFixed(size), ToFixed(size)};
    const PVXPoint step = PointAt(stepX, stepY);
    PVXPort* const pattern = PVXNewPatternPort(page.memory, &bounds, &step, flags);
    const Detour detour(page, pattern);
    draw(page);
    return pattern;
}

void RedSquare(const Page& cell)
{
    PVXFill(cell.Color(kRed).Rectangle(0, 0, 8, 8));
}

void FillPage(const Page& page)
{
    PVXFill(page.Rectangle(0, 0, 100, 100));
}

const PVXServer* TileOf(const Page& page)
{
    return page.port->CurrentGState()->colorServer;
}

} // namespace

TEST(PatternPaint, RepeatsItsCellFromWhereItWasSet)
{
    for (const double step : {8, -8}) {
        Page page(100, 50);
        PVXTranslate(page, ToFixed(3.3), ToFixed(1.8));
        Use(page, NewSamplePattern(page, 0x11, step));
        // The matrix is reset between setting and filling, so the cells must keep the origin they
        // had when the pattern was set.
        FillPage(page.Matrix(kIdentityFixedMatrix));
        int wrong = 0;
        for (int y = 0; y < 50; ++y) {
            for (int x = 0; x < 100; ++x) {
                // The origin (3.3, 1.8) lands on pixel (3, 2). Adding 5 and 6 equals subtracting 3
                // and 2 modulo 8 without a negative remainder: x = 3 and y = 2 give column 0 and
                // row 0, a red pixel.
                const int column = (x + 5) % 8, row = (y + 6) % 8;
                wrong += page.At(x, y) != (row >= 6 ? kBlue : row < 4 && column < 4 ? kRed : kWhite);
            }
        }
        EXPECT_EQ(wrong, 0) << step;
    }
}

TEST(PatternPaint, CellsOfWholePixelsMeetWithoutASeam)
{
    // A step of 8 becomes a whole number of pixels under each matrix: 8 * 2.5 = 20, 8 * 0.375 = 3,
    // 8 * 1.5 = 12, and the slant moves a row of cells by 8 * 0.5 = 4. The offsets are fractions,
    // yet no pixel may stay bare.
    for (const PVXFixedMatrix& matrix : {MatrixOf(1, 0, 0, 1, 0.5, 0.25), MatrixOf(2.5, 0, 0, -0.375, -7.7, 3.1),
                                         MatrixOf(0, 1.5, -1.5, 0, 0.4, 0), MatrixOf(1, 0, 0.5, 1, 0, 0)}) {
        Page page;
        Use(page, NewPattern(page, 8, 8, 8, RedSquare), matrix);
        FillPage(page);
        EXPECT_EQ(page.Painted(page.pixels.record.bounds).find('.'), std::string::npos) << matrix.a;
    }
}

TEST(PatternPaint, CellsOfBrokenPixelsMeetWithoutASeam)
{
    constexpr double kScale = 6.4; // cells of 51.2 pixels
    // At half opacity an overlap would come out stronger and a gap paler, so comparing with the
    // first pixel finds both.
    for (const double opacity : {1.0, 0.5}) {
        Page page(260, 260);
        Use(page, NewPattern(page, 8, 8, 8, [=](const Page& cell) { RedSquare(cell.Opacity(opacity)); }),
            MatrixOf(kScale, 0, 0, kScale, 0, 0));
        PVXFill(page.Rectangle(0, 0, 260, 260));
        int wrong = 0;
        for (int y = 0; y < 260; ++y)
            for (int x = 0; x < 260; ++x)
                wrong += page.At(x, y) != page.At(0, 0);
        EXPECT_EQ(wrong, 0) << opacity;
        EXPECT_NE(page.At(0, 0), kWhite);
    }
}

TEST(PatternPaint, ATileIsOpaqueOnlyWhereItsCellsLeaveNoGap)
{
    Page page;
    Use(page, NewPattern(page, 8, 10, 8, RedSquare));
    FillPage(page);
    EXPECT_EQ(TileOf(page)->flags, kPVXServerHasAlpha | kPVXServerHardAlpha);
    EXPECT_EQ(page.Painted({0, 0, 22, 1}), "########..########..##\n");
    // Now neither step, 8 nor 7.5, is longer than the cell, so the tile has no gap and its flags
    // are 0.
    Use(page, NewPattern(page, 8, 8, 7.5, RedSquare));
    FillPage(page);
    EXPECT_EQ(TileOf(page)->flags, 0u);
    EXPECT_EQ(TileOf(page)->model, kPVXRGB);
    EXPECT_EQ(page.At(9, 0), kRed);
}

TEST(PatternPaint, TilesAndPlayedCellsPaintAlike)
{
    const FakeFont font;
    const std::string text = "TEXT";
    const struct {
        const char* what;
        Cell cell;
        uint32_t flags = 0;
    } cells[] = {
        {"without a colour", [](const Page& cell) { PVXStroke(cell.M(1, 1.5).L(7, 1.5)); }},
        {"uncoloured", RedSquare, kPVXPatternUncolored},
        {"that clips, saves and restores at will",
         [](const Page& cell) {
             // This restore has no save in the cell, and the save below has no restore; the level
             // must still be 1 after painting.
             PVXGRestore(cell);
             PVXClip(cell.Rectangle(0, 0, 5, 6));
             PVXGSave(cell);
             RedSquare(cell);
         }},
        {"with text",
         [&](const Page& cell) {
             const PVXShowRecord letter = font.Text(text, 1, 0, 7);
             PVXClip(cell.Rectangle(0, 0, 8, 8));
             PVXShow(cell, &letter, kPVXShowFill);
         }},
    };
    for (const auto& [what, cell, flags] : cells) {
        std::vector<uint8_t> tiled;
        for (const double size : {kTiled, kTooLarge}) {
            Page page(100, 60, kPVXRGB, 24);
            page.Color(0x00C000).Width(6).Dashes({9, 3});
            Use(page, NewPattern(page, size, 20, 10, cell, flags));
            PVXEOFill(page.Star(20, 20, 20, 5, 2));
            EXPECT_EQ(TileOf(page) != nullptr, size == kTiled);
            PVXStroke(page.Ellipse(65, 15, 25, 10));
            const PVXShowRecord large = font.Text(text, 3, 0, 60);
            PVXShow(page, &large, kPVXShowFill);
            Pixels mask(4, 4, kPVXGray, 1, 0x50);
            const PVXFixedMatrix place = MatrixOf(5, 0, 0, 5, 78, 38);
            PVXImage(page, &mask.record, &place, kPVXImageMask);
            EXPECT_FALSE(PVXGetError(page));
            EXPECT_EQ(PVXCurrentGStateLevel(page), 1);
            EXPECT_NE(page.Painted({78, 38, 98, 58}).find('#'), std::string::npos) << what;
            if (size == kTiled)
                tiled = page.pixels.bytes;
            EXPECT_TRUE(page.pixels.bytes == tiled) << what;
        }
    }
}

TEST(PatternPaint, OpacityCountsOnceAndLaterCellsLieOnTop)
{
    for (const double size : {kTiled, kTooLarge}) {
        Page page;
        Use(page.Color(0).Opacity(0.5), NewPattern(page, size, 20, 20, RedSquare, kPVXPatternUncolored));
        FillPage(page);
        EXPECT_NEAR(page.At(2, 2) & 0xFF, 128, 4);

        // Cells 8 wide at a step of 6 overlap by 2. The second begins at x = 6, so at x = 7 its
        // half blue lies over the red of the first and gives about 128 of each, while x = 9 shows
        // its own red.
        Use(page.Opacity(1), NewPattern(page, size, 6, 20, [](const Page& cell) {
                PVXFill(cell.Color(kRed).Rectangle(2, 0, 8, 8));
                PVXFill(cell.Color(kBlue).Opacity(0.5).Rectangle(0, 0, 2, 8));
            }));
        FillPage(page);
        EXPECT_EQ(page.At(9, 2), kRed);
        EXPECT_NEAR(page.At(7, 2) >> 16, 128, 4);
        EXPECT_NEAR(page.At(7, 2) & 0xFF, 128, 4);
    }
}

TEST(PatternPaint, ATileHasAtMostTwoMegabytes)
{
    // The first tile is 8 * 128 = 1024 by 8 * 64 = 512 pixels, at 4 bytes each 2097152 bytes; the
    // next two are one pixel wider or higher. The last has 8192 * 16384 pixels, which at 32 bits
    // each make 2^32 bits, a number that wraps to 0 in 32-bit arithmetic.
    for (const auto& [scaleX, scaleY, isTiled] : {std::tuple(128.0, 64.0, true),
                                                  {128.125, 64, false},
                                                  {128, 64.125, false},
                                                  {8192.0 / 8, 16384.0 / 8, false}}) {
        Page page;
        Use(page, NewPattern(page, 8, 8, 8, RedSquare), MatrixOf(scaleX, 0, 0, scaleY, 0, 0));
        FillPage(page);
        EXPECT_EQ(TileOf(page) != nullptr, isTiled) << scaleX;
        EXPECT_EQ(page.At(20, 20), kRed) << scaleX;
    }
}

TEST(PatternPaint, EndsWhateverItsSteps)
{
    // A step or scale of 0 paints nothing and is no error. With a step of 0.0001 about 8 / 0.0001
    // = 80000 cells lie over a point; in one direction that is still painted, in both it ends as
    // an error.
    const struct {
        double stepX, stepY, scale;
        bool paints, fails;
    } cases[] = {{0, 8, 1, false, false},
                 {8, 0, 1, false, false},
                 {8, 8, 0, false, false},
                 {0.0001, 0.0001, 1, false, true},
                 {0.0001, 8, 1, true, false}};
    for (const auto& c : cases) {
        Page page;
        Use(page, NewPattern(page, 8, c.stepX, c.stepY, RedSquare), MatrixOf(c.scale, 0, 0, c.scale, 0, 0));
        FillPage(page);
        EXPECT_EQ(page.At(20, 20) == kRed, c.paints) << c.stepX << ' ' << c.stepY;
        EXPECT_EQ(PVXGetError(page), c.fails) << c.stepX << ' ' << c.stepY;
    }
}

TEST(PatternPaint, ACellCanPaintWithAnotherPatternButNotWithItself)
{
    Page page;
    PVXPort* const inner = NewPattern(page, 8, 10, 10, RedSquare);
    Use(page, NewPattern(page, 20, 30, 30, [&](const Page& cell) {
            EXPECT_FALSE(PVXSetPattern(cell, cell, &kIdentityFixedMatrix, false));
            // Use deletes inner while the outer cell is still being drawn, so that cell has to
            // hold it until it is painted.
            Use(cell, inner);
            PVXFill(cell.Rectangle(0, 0, 15, 15));
        }));
    FillPage(page);
    EXPECT_EQ(page.Painted({0, 0, 40, 1}), "########..#####...............########..\n");
}

TEST(PatternPaint, IsPaintedOrFailsWhereverMemoryEnds)
{
    for (int allowed = 0;; ++allowed) {
        Page page;
        Use(page, NewSamplePattern(page));
        // Limited only after the pattern is set, so that it is the painting that runs short.
        page.memory.allowed = allowed;
        PVXFill(page.Ellipse(20, 20, 18, 18));
        EXPECT_TRUE(PVXGetError(page) || page.At(17, 17) == kRed) << allowed;
        if (page.memory.allowed > 0)
            break;
    }
}

TEST(PatternPaint, AtSeveralScalesAndAngles)
{
    Page page(500, 300);
    double y = 50;
    for (const double scale : {0.6, 1.5, 3.3}) {
        double x = 50;
        for (const double degrees : {0, 15, 45, 90, 200}) {
            Use(page, NewSamplePattern(page), Turned(degrees, scale, x, y));
            PVXFill(page.Ellipse(x, y, 48, 48));
            int red = 0;
            // These 64 by 64 pixels lie inside the circle, as their corners are about 45 from the
            // centre and the radius is 48. A cell is red in 4 * 4 of its 8 * 8 units, hence the
            // quarter expected below.
            for (int i = 0; i < 64 * 64; ++i)
                red += page.At(int(x) - 32 + i % 64, int(y) - 32 + i / 64) == kRed;
            EXPECT_NEAR(red / (64.0 * 64), 0.25, 0.1) << scale << ' ' << degrees;
            x += 100;
        }
        y += 100;
    }
    page.Look("patterns", 2);
}
