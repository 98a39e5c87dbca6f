/*
 * Checks the scaler from its arithmetic up to drawn glyphs, with tiny fonts built in memory. Most
 * tests put a glyph or a damaged table into a TinyFont, open it in a ScalerFixture, which sets 16
 * pixels, then fit a glyph and compare its points or the error. At that size one font unit is a
 * 64th of a pixel, so an unhinted outline comes out with the numbers it was built from. The last
 * test goes through TrueTypeGlyphs instead and looks at the picture.
 */
#include "Fonts/TrueType/Scaler/GlyphData.h"
#include "Fonts/TrueType/TrueTypeGlyphs.h"
#include "Tests/Fonts/TestFonts.h"
#include "Tests/Fonts/TrueType/ScalerFixture.h"

#include <gtest/gtest.h>

namespace {

const Polygon kTriangle = {{0, 0}, {0, 200}, {100, 0}};
const std::string kTriangleData = SimpleGlyphData({kTriangle});
constexpr int kOffsets = kWordArguments | kArgumentsAreOffsets;

// Halves go away from zero: 3.5 gives 4 and -3.5 gives -4. Results too large stop at the limits of
// 32 bits, but FontFixedDivide by zero stops at -INT32_MAX, one above the lowest number.
TEST(ScalerArithmetic, RoundsAwayFromZeroAndSaturates)
{
    EXPECT_EQ(MultiplyDivide(0x40000000, 4, 1), INT32_MAX);
    EXPECT_EQ(MultiplyDivide(-0x40000000, 4, 1), INT32_MIN);
    EXPECT_EQ(MultiplyDivide(7, 1, 2), 4);
    EXPECT_EQ(MultiplyDivide(-7, 1, 2), -4);
    EXPECT_EQ(Multiply2Dot14(-3, kUnitLength / 2), -2);
    EXPECT_EQ(Multiply26Dot6(-100001, 32), -50001);
    EXPECT_EQ(Divide26Dot6(INT32_MIN, -1), INT32_MAX);
    EXPECT_EQ(FontFixedDivide(-1, 0), -INT32_MAX);
    EXPECT_EQ(FontFractSquareRoot(kFontFractOne), 32768 * 32767);
}

// At 12 pixels and 2048 units, -777 becomes -777 * 12 * 64 / 2048 = -291.375. The result may be
// off by about one 64th of a pixel.
TEST(ScalerArithmetic, EveryWayOfScalingGivesTheSize)
{
    for (const auto& [ppem, em] : {std::pair(12.0, 2048), {12.0, 1000}, {12.3, 1000}, {700.5, 2048}, {3000.0, 16}})
        EXPECT_NEAR(UnitScaling(FixedFromDouble(ppem), em)(-777), -777 * ppem * 64 / em, 1.01) << ppem << ' ' << em;
}

// The order is size, select, fit, measure, scan. A new size undoes the fitting, so measuring is
// refused after it until the glyph is fitted again.
TEST(Scaler, RefusesStepsOutOfOrder)
{
    ScalerFixture scaler(TinyFont{{kTriangleData}}.File());
    EXPECT_EQ(ScalerFitGlyph(scaler.state, Hinting::on), kStepOutOfOrder);
    EXPECT_EQ(scaler.Fit(0), kScalerOk);
    EXPECT_EQ(ScalerScanGlyph(scaler.state, nullptr), kStepOutOfOrder);
    scaler.SetSize(20);
    EXPECT_EQ(ScalerMeasureBitmap(scaler.state), kStepOutOfOrder);
    EXPECT_EQ(scaler.Fit(1), kNoSuchGlyph);
}

TEST(Scaler, RefusesFontsThatItCannotScale)
{
    // The right length and magic number, but zeros elsewhere in the second half, among them the
    // units to the em.
    const std::string head = Words({1, 0, 0, 0, 0, 0, 0x5F0F, 0x3CF5}) + std::string(38, 0);
    const struct {
        const char* tag;
        std::string table;
        ScalerError error;
    } cases[] = {
        {"head", head, kFontDataInconsistent}, // no units to the em
        {"head", std::string(54, 1), kBadMagicNumber},
        {"hhea", std::string(36, 0), kFontDataInconsistent},
        {"maxp", "", kMissingTable},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ScalerFixture(TinyFont{{kTriangleData}, {{c.tag, c.table}}}.File()).openError, c.error) << c.tag;
    const std::string file = TinyFont{{kTriangleData}}.File();
    // The tables lie in the order of their tags, so the ten bytes cut off are the six of "name"
    // and the last four of "maxp", which can then no longer be fetched whole.
    EXPECT_EQ(ScalerFixture(file.substr(0, file.size() - 10)).openError, kTableCallbackFailed);
}

TEST(Scaler, RefusesDamagedGlyphsAndGoesOn)
{
    const auto component = [](int flags, int glyph) { return Words({flags | kOffsets, glyph, 0, 0}); };
    // Nine components of one contour each, against the limit of eight for composites in TinyFont's
    // "maxp". The last one lacks kMoreComponents, which ends the list.
    std::string many = CompositeGlyphData({});
    for (int i = 0; i < 9; ++i)
        many += component(i < 8 ? kMoreComponents : 0, 0);
    // The limits for simple glyphs are 20 points and 4 contours. In the last case the arguments
    // are point numbers, and before the first component there is no point to match.
    const struct {
        const char* what;
        std::string data;
        ScalerError error;
    } cases[] = {
        {"cut off", kTriangleData.substr(0, kTriangleData.size() - 1), kFontDataInconsistent},
        {"ends that descend", Words({2, 0, 0, 0, 0, 30, 2, 0}) + std::string(20, 1), kFontDataInconsistent},
        {"a negative length of instructions", Words({1, 0, 0, 0, 0, 0, -1, 0, 0}), kFontDataInconsistent},
        {"points", SimpleGlyphData({Polygon(21)}), kTooManyPoints},
        {"contours", SimpleGlyphData(std::vector(5, kTriangle)), kTooManyContours},
        {"contours of components", many, kTooManyContours},
        {"a count below -1", Words({-2, 0, 0, 0, 0}), kBadComposite},
        {"it contains itself", CompositeGlyphData({kOffsets, 1, 0, 0}), kBadComposite},
        {"a component that there is not", CompositeGlyphData({kOffsets, 2, 0, 0}), kNoSuchGlyph},
        {"a point to match that there is not", CompositeGlyphData({kWordArguments, 0, 0, 0}), kBadComposite},
    };
    for (const auto& c : cases) {
        ScalerFixture scaler(TinyFont{{kTriangleData, c.data}}.File());
        EXPECT_EQ(scaler.Fit(1), c.error) << c.what;
        // An error in glyph 1 must leave nothing behind that spoils a sound glyph.
        ASSERT_EQ(scaler.Fit(0), kScalerOk) << c.what;
        EXPECT_EQ(scaler.Points(), kTriangle) << c.what;
    }
}

// Scales are in 2.14, so 0x2000 is a half and leaves the offset 10 as it is. The mirrored case
// scales a glyph already moved by 40: its x of 140 becomes -70. For matched points, point 1 of the
// new triangle, (0, 200), is laid on point 2 of the first, (100, 0), which moves it by (100,
// -200). In the hinted composite, point 2 goes from 100 to 128, and kRTG just fills up the last
// word.
TEST(Scaler, PlacesComponents)
{
    const std::string moved = CompositeGlyphData({kOffsets, 0, 40, 0});
    const struct {
        const char* what;
        std::vector<int> records;
        Polygon points;
    } cases[] = {
        {"an offset", {kOffsets, 0, 90, -5}, {{90, -5}, {90, 195}, {190, -5}}},
        {"rounded", {kOffsets | kRoundOffsetToGrid, 0, 90, -5}, {{64, 0}, {64, 200}, {164, 0}}},
        {"half the size", {kOffsets | kHasScale, 0, 10, 0, 0x2000}, {{10, 0}, {10, 100}, {60, 0}}},
        {"a quarter turn", {kOffsets | kHasMatrix, 0, 0, 0, 0, 0x4000, -0x4000, 0}, {{0, 0}, {-200, 0}, {0, 100}}},
        {"a mirrored composite",
         {kOffsets | kHasTwoScales, 1, 0, 0, -0x2000, 0x4000},
         {{-20, 0}, {-20, 200}, {-70, 0}}},
        {"matched points",
         {kOffsets | kMoreComponents, 0, 0, 0, kWordArguments, 0, 2, 1},
         {{0, 0}, {0, 200}, {100, 0}, {100, -200}, {100, 0}, {200, -200}}},
        {"hinted as a whole",
         {kOffsets | kInstructionsFollow, 0, 0, 0, 4, kPUSHB << 8 | 2, (kMDAP | 1) << 8 | kRTG},
         {{0, 0}, {0, 200}, {128, 0}}},
    };
    for (const auto& c : cases) {
        ScalerFixture scaler(TinyFont{{kTriangleData, moved, CompositeGlyphData(c.records)}}.File());
        ASSERT_EQ(scaler.Fit(2), kScalerOk) << c.what;
        EXPECT_EQ(scaler.Points(), c.points) << c.what;
        // The contour ends of a component must be counted on from the points before it.
        EXPECT_EQ(scaler.state.glyph.contours.back().end + 1, std::ssize(c.points)) << c.what;
    }
}

// The empty glyph is 600 wide, which rounds to 9 pixels or 576. The composite's own 700 would give
// 704, but its second component lends it the 500 of glyph 0, rounded to 512.
TEST(Scaler, AdvancesAreHintedAlsoForEmptyGlyphsAndMayBeAComponents)
{
    const std::string composite =
        CompositeGlyphData({kOffsets | kMoreComponents, 1, 0, 0, kOffsets | kUseMyMetrics, 0, 70, 0});
    ScalerFixture scaler(TinyFont{{kTriangleData, "", composite}}.File());
    for (const auto& [glyph, advance] : {std::pair(1, 576), std::pair(2, 512)}) {
        ASSERT_EQ(scaler.Fit(glyph), kScalerOk);
        EXPECT_EQ(scaler.state.glyph.Phantom(kAdvancePhantom).current.x, advance);
    }
}

// With one width listed, glyph 1 takes the advance 512 but has a side bearing of its own, 64 of
// 1024 units. The quarter turn makes the advance of 8 pixels run along y.
TEST(Scaler, GlyphsBeyondTheListedWidthsShareTheLast)
{
    ScalerFixture scaler(
        TinyFont{{"", ""}, {{"hhea", std::string(34, 0) + Words({1})}, {"hmtx", Words({512, 1, 64})}}}.File());
    scaler.SetSize(0, 16, -16, 0);
    ScalerSelectGlyph(scaler.state, 1);
    ScalerMetrics metrics;
    ASSERT_EQ(ScalerGlyphMetrics(scaler.state, metrics), kScalerOk);
    EXPECT_EQ(metrics.advance, (ScalerVector{0, 8 * kFixedOne}));
    EXPECT_EQ(metrics.leftSideBearingInEms, kFixedOne / 16);
}

// The program rounds the x of point 2, and the matrix is applied to the result: 128 turned by a
// quarter lies at (0, 128). For the eighth, 100 units are 200 at twice the size and round to 192,
// which is halved to 96 on both axes. The first matrix turns so little that the points stay
// upright.
TEST(Scaler, TurnsAGlyphAfterHintingIt)
{
    const struct {
        const char* what;
        FontMatrix m;
        Polygon points;
    } cases[] = {
        {"nearly upright", {16, 16 * 20 / 65536.0, 0, 16}, {{0, 0}, {0, 200}, {128, 0}}},
        {"a quarter turn", {0, 16, -16, 0}, {{0, 0}, {-200, 0}, {0, 128}}},
        {"an eighth: hinted at twice the size", {16, 16, -16, 16}, {{0, 0}, {-200, 200}, {96, 96}}},
    };
    ScalerFixture scaler(TinyFont{{SimpleGlyphData({kTriangle}, {2, kMDAP | 1})}}.File());
    for (const auto& c : cases) {
        scaler.SetSize(c.m.a, c.m.b, c.m.c, c.m.d);
        ASSERT_EQ(scaler.Fit(0), kScalerOk) << c.what;
        EXPECT_EQ(scaler.Points(), c.points) << c.what;
    }

    // The filter sets only x, yet y comes out as 10 too, so it works before the turn of the last
    // case, which is still set.
    scaler.state.outlineFilter = [](const Zone& glyph, bool) { glyph.points[0].current.x = 10; };
    scaler.Fit(0);
    EXPECT_EQ(scaler.Points()[0], (ScalerVector{10, 10}));
}

TEST(Scaler, PerspectiveShrinksWhatIsFar)
{
    ScalerFixture scaler(TinyFont{{SimpleGlyphData({{{0, 0}, {0, 256}, {128, 256}}})}}.File());
    TransformationRequest request(16 * kFixedOne, 0, 0, 16 * kFixedOne);
    // At y = 256, four pixels up, the divisor is 1 + 4 / 4 = 2, so (128, 256) becomes (64, 128).
    request.matrix.m[1][2] = kFontFractOne / 4; // twice as far, four pixels up
    ScalerSetTransformation(scaler.state, request);
    scaler.Fit(0, Hinting::off);
    EXPECT_EQ(scaler.Points()[2], (ScalerVector{64, 128}));
}

// The low byte of the control is a size to compare with: at 16 pixels 0x110 fills and 0x10F does
// not. 0x200 fills only when the glyph is slanted, while 0x800 in 0xA0F rules that out above 15
// pixels. The type matters once filling is on: 1 leaves out stubs and 2 fills nothing.
TEST(Scaler, DropoutControlIsWhatTheGlyphAsksFor)
{
    const struct {
        int control, type;
        double slant;
        Dropouts mode;
    } cases[] = {
        {0x010, 0, 0, Dropouts::ignored},        {0x110, 0, 0, Dropouts::filled},  {0x10F, 0, 0, Dropouts::ignored},
        {0x1FF, 1, 0, Dropouts::filledButStubs}, {0x1FF, 2, 0, Dropouts::ignored}, {0x1FF, 5, 0, Dropouts::filled},
        {0x200, 0, 0, Dropouts::ignored},        {0x200, 0, 4, Dropouts::filled},  {0xA0F, 0, 4, Dropouts::ignored},
        {0x11FF, 0, 0, Dropouts::ignored},
    };
    for (const auto& c : cases) {
        ScalerFixture scaler(
            TinyFont{{SimpleGlyphData({kTriangle}, {c.type, kSCANTYPE, c.control, kSCANCTRL})}}.File());
        scaler.SetSize(16, 0, c.slant, 16);
        scaler.Fit(0);
        EXPECT_EQ(DropoutMode(scaler.state), c.mode) << std::hex << c.control << ' ' << c.type;
    }
}

// The programs fail in the glyph, the control value program and the font program in turn. The
// first has already moved a point by 640, ten pixels, so a half hinted outline would show.
// Unhinted, the box of 192 by 128 is three pixels wide and two high, and its top row lies two
// above the baseline.
TEST(TrueTypeGlyphs, AGlyphWhoseHintingFailsIsDrawnUnhinted)
{
    const std::string failing = Assemble({kReserved});
    const Polygon box = {{0, 0}, {0, 128}, {192, 128}, {192, 0}};
    for (const TinyFont& font : {TinyFont{{SimpleGlyphData({box}, {0, 640, kSHPIX, kReserved})}},
                                 TinyFont{{SimpleGlyphData({box})}, {{"prep", failing}}},
                                 TinyFont{{SimpleGlyphData({box})}, {{"fpgm", failing}}}}) {
        const std::string file = font.File();
        TrueTypeGlyphs glyphs(file, FontBytes(file, 12).Take(16 * file[5]));
        GlyphImage image;
        ASSERT_TRUE(glyphs.DrawGlyph(0, SizeOf(16), image));
        EXPECT_EQ(PictureOf(image), "###/###");
        EXPECT_EQ(image.top, -2);
        EXPECT_EQ(glyphs.ReadOutline(0).segments.size(), 6u);
    }
}

} // namespace
