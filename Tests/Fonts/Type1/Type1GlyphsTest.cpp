/*
 * Draws short Type 1 charstrings through Type1Glyphs and compares the bitmaps, written out as
 * text, with expected pictures. Box composes rectangles in charstring code; Draw wraps such code
 * into a tiny font, renders its glyph x and returns the corner and the rows as one string. Each
 * call builds its font anew, so no state passes from one case to the next.
 */
#include "Fonts/Type1/Type1Glyphs.h"
#include "Tests/Fonts/TestFonts.h"
#include "Tests/Fonts/Type1/TinyType1Font.h"

#include <gtest/gtest.h>

namespace {

constexpr FontMatrix kThousandths = {0.001, 0, 0, 0.001};

// From the origin, to which the pen comes back.
std::string Box(int left, int bottom, int width, int height)
{
    const auto n = [](int number) { return ' ' + std::to_string(number); };
    // Closepath leaves the pen at the last corner, (left, bottom + height), so the final move has
    // to take back the height too. Without it a second box would start from the wrong place.
    return n(left) + n(bottom) + " rmoveto" + n(width) + " hlineto" + n(height) + " vlineto" + n(-width) +
           " hlineto closepath" + n(-left) + n(-bottom - height) + " rmoveto ";
}

// At 10 pixels, so that 100 units are one.
std::string Draw(const std::string& glyph, const std::string& hints = "", const FontMatrix& size = SizeOf(10))
{
    // The glyphs a and acute are there for seac, which names them by their codes in the standard
    // encoding, 97 and 194. The second subroutine calls itself, for the test of endless recursion.
    Type1Glyphs glyphs(PrivatePartOf({{"x", "0 500 hsbw " + glyph + " endchar"},
                                      {"a", "0 500 hsbw" + Box(0, 0, 300, 100) + "endchar"},
                                      {"acute", "20 300 hsbw 0 60 vstem" + Box(0, 200, 60, 100) + "endchar"}},
                                     hints, {"340 130 vstem return", "5 callsubr return"}),
                       kThousandths);
    GlyphImage image;
    if (!glyphs.DrawGlyph(glyphs.Find("x"), size, image))
        return "none";
    return std::to_string(image.left) + ',' + std::to_string(image.top) + ' ' + PictureOf(image);
}

TEST(Type1Glyphs, HintsPutStemsOnWholePixels)
{
    // At 10 pixels the stems run from 0.4 to 1.7 and from 3.6 to 4.9, over the centres of two
    // pixels and of one, until hints make them equal. The top of the tall box, at 2.56, rounds to
    // 3, unless the zone holds it at 2.45, which rounds to 2.
    const std::string stems = Box(40, 0, 130, 100) + Box(360, 0, 130, 100), tall = Box(0, 0, 100, 256);
    const std::string three = Box(30, 0, 100, 100) + Box(280, 0, 100, 100) + Box(530, 0, 100, 100);
    // Counter data lies on the stack with its first number on top: no horizontal group, one
    // vertical, then 30 + 100 = 130, 130 + 150 = 280, 280 + 100 = 380, 380 + 250 = 630. The
    // negative width leads back to 530 and ends the group.
    const std::string threeHints = "30 100 vstem 280 100 vstem 530 100 vstem", mayGrow = "/ExpansionFactor 0.1 def";
    const struct {
        const char* what;
        std::string glyph, hints;
        const char* picture;
    } cases[] = {
        {"without any", stems, "", "0,-1 ##..#"},
        {"equal stems are equal", "40 130 vstem 360 130 vstem" + stems, "", "1,-1 #..#"},
        {"a standard width", "40 130 vstem 360 130 vstem" + stems, "/StdVW [160] def", "0,-1 ##.##"},
        {"replaced hints",
         "300 190 vstem" + Box(0, 0, 100, 100) + "4 1 3 callothersubr pop callsubr" + Box(340, 0, 130, 100), "",
         "0,-1 #...#"},
        {"a zone holds an overshoot down", "21 -21 hstem 256 -20 hstem" + tall, "/BlueValues [-10 0 245 260] def",
         "0,-2 #/#"},
        {"but not at a large size", "21 -21 hstem 256 -20 hstem" + tall,
         "/BlueValues [-10 0 245 260] def /BlueScale 0.005 def", "0,-3 #/#/#"},
        {"three stems, each for itself", threeHints + three, mayGrow, "0,-1 #..#.#"},
        {"evenly spaced", "30 100 280 100 530 100 vstem3" + three, mayGrow, "0,-1 #..#..#"},
        {"by counter data", "-100 250 100 150 100 30 1 0 8 13 callothersubr " + threeHints + three, mayGrow,
         "0,-1 #..#..#"},
        {"by the font's language", threeHints + three, mayGrow + " /LanguageGroup 1 def", "0,-1 #..#..#"},
        {"senseless counter data: unhinted", "5 1 13 callothersubr 40 130 vstem 360 130 vstem" + stems, "",
         "0,-1 ##..#"},
        {"an accent moves by whole pixels", "20 130 0 97 194 seac", "", "0,-3 .#./.../###"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Draw(c.glyph, c.hints), c.picture) << c.what;
}

TEST(Type1Glyphs, HintsHoldThroughQuarterTurnsAndMirrors)
{
    // Unturned, these hinted stems fill the columns 1 and 4. A quarter turn makes them rows, and
    // the mirror makes them the columns -2 and -5. The 1e-6 is a remainder that must still count
    // as zero.
    const std::string glyph = "40 130 vstem 360 130 vstem" + Box(40, 0, 130, 100) + Box(360, 0, 130, 100);
    EXPECT_EQ(Draw(glyph, "", {1e-6, 10, -10, 1e-6}), "-1,-5 #/././#");
    EXPECT_EQ(Draw(glyph, "", {-10, 0, 0, 10}), "-5,-1 #..#");
}

TEST(Type1Glyphs, AFlexIsFlatUntilItIsHalfAPixelDeep)
{
    // The first of the seven moves goes to the reference point, the others to the points of two
    // curves that rise by 12 units and come back. That is 0.48 pixels at size 40, drawn flat, and
    // 0.6 at size 50, where the middle of the lower row falls out.
    std::string glyph = "0 0 rmoveto 1 callsubr ";
    for (const char* step : {"100 0", "-70 0", "30 12", "40 0", "40 0", "30 -12", "30 0"})
        glyph += step + std::string(" rmoveto 2 callsubr ");
    glyph += "50 200 0 0 callsubr 40 vlineto -200 hlineto closepath";
    EXPECT_EQ(Draw(glyph, "", SizeOf(40)), "0,-2 ########/########");
    EXPECT_EQ(Draw(glyph, "", SizeOf(50)), "0,-2 ##########/##......##");
}

TEST(Type1Glyphs, TheEdgeBufferGrowsUpToItsLimit)
{
    const auto bars = [](int count) {
        std::string glyph;
        for (int i = 0; i < count; ++i)
            glyph += Box(50 * i, 0, 20, 1000);
        return glyph;
    };
    // Each bar has two edges on each of 100 rows: 18 bars make 3600 and are drawn, 21 make 4200
    // and are refused. The bar at 400 pixels makes only 800 and is refused too, so height counts
    // by itself.
    EXPECT_EQ(std::ranges::count(Draw(bars(18), "", SizeOf(100)), '#'), 18 * 2 * 100);
    EXPECT_EQ(Draw(bars(21), "", SizeOf(100)), "none");
    EXPECT_EQ(Draw(bars(1), "", SizeOf(400)), "none");
}

TEST(Type1Glyphs, DamagedCharstringsRaise)
{
    // In turn: a subroutine that calls itself, one that does not exist, an operand too few, a pop
    // with nothing to fetch, the end of a flex that never began, and an accented glyph made of
    // itself, 120 being the code of x.
    for (const char* glyph : {"5 callsubr", "6 callsubr", "1 rlineto", "pop", "0 0 0 0 callsubr", "0 0 0 120 120 seac"})
        EXPECT_THROW(Draw(glyph), FontTrap) << glyph;
}

} // namespace
