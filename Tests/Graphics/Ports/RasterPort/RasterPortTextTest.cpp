/*
 * Checks how a raster port paints text, clips to it and answers whether it touches a rectangle. A
 * fake font steers the port: its largest square decides between glyph maps and outlines, and the
 * port's antialias policy decides whether maps are smooth. Several tests show the same two letters
 * at 13, 17 and compare the pixels with one picture, so every route has to end in the same shape.
 * Pages are made per test or per case, while the font lives in the fixture and keeps its settings
 * until a test changes them.
 */
#include "Tests/Graphics/Ports/FakeFont.h"
#include "Tests/Graphics/Ports/Page.h"

#include <gtest/gtest.h>

namespace {

constexpr uint32_t kWhite = 0xFFFFFF;

class RasterPortText : public testing::Test {
protected:
    // Runs after the test's body, so whatever path the port took, failed ones included, must have
    // given back each lock it took on the font.
    ~RasterPortText() { EXPECT_EQ(font.locks, 0); }

    void Show(const Page& page, const std::string& text, double x, double y, uint32_t flags = kPVXShowFill,
              double square = 1)
    {
        const PVXShowRecord record = font.Text(text, square, x, y);
        PVXShow(page, &record, flags);
    }

    FakeFont font;
};

// T and L in 11 columns and 7 rows. A letter is 5 wide and the next starts 6 further on, so from
// 13, 17 the T covers columns 13 to 17, the L columns 19 to 23, and both rows 10 to 16.
const char* const kTwoLetters = "#####.#....\n"
                                "..#...#....\n"
                                "..#...#....\n"
                                "..#...#....\n"
                                "..#...#....\n"
                                "..#...#....\n"
                                "..#...#####\n";

} // namespace

TEST_F(RasterPortText, IsPaintedInEveryWay)
{
    const struct {
        const char* what;
        uint32_t colorSpace;
        int bits;
        uint32_t policy;
        int32_t smoothKind;
        // Zero leaves no size at which the font gives maps, which forces outlines.
        int32_t largestSquare;
        bool isSmooth;
    } cases[] = {
        {"maps of bits", kPVXRGB, 32, 0, kPVXGlyphs8, 8, false},
        {"smooth maps of 4 bits", kPVXRGB, 32, 1, kPVXGlyphs4, 8, true},
        {"smooth maps of 8 bits", kPVXRGB, 24, 1, kPVXGlyphs8, 8, true},
        {"nothing smooth on bits", kPVXGray, 1, 1, kPVXGlyphs8, 8, false},
        {"outlines", kPVXRGB, 32, 0, kPVXGlyphs8, 0, false},
    };
    for (const auto& c : cases) {
        const Page page(40, 40, c.colorSpace, c.bits);
        font.smoothKind = c.smoothKind;
        font.largestSquare = c.largestSquare;
        uint32_t policy = c.policy;
        PVXSetAntiAliasPolicy(page, &policy, nullptr);
        Show(page, "TL", 13, 17);
        EXPECT_EQ(page.Painted({13, 10, 24, 17}), kTwoLetters) << c.what;
        EXPECT_EQ(bool(font.lastFlags & kPVXRasterShowAntiAlias), c.isSmooth) << c.what;
        // The T's top left pixel and its neighbour tell smooth from plain: a smooth map leaves the
        // corner lighter than full black, yet still dark enough to count as painted.
        const uint32_t corner = page.At(13, 10), inside = page.At(14, 10);
        EXPECT_EQ(inside, 0u) << c.what;
        EXPECT_EQ(corner != inside, c.isSmooth) << c.what;
        EXPECT_FALSE(PVXGetError(page)) << c.what;
    }
}

TEST_F(RasterPortText, FollowsWhatWasShownBefore)
{
    const std::string first = "T", second = "L";
    PVXShowRecord records[] = {font.Text(first, 1, 13, 17), font.Text(second, 1, 0, 0)};
    records[0].next = &records[1];
    // A relative record starts where the one before it ended, here at 13 + 6 = 19, so its own
    // offset of 0, 0 adds nothing.
    records[1].flags = kPVXShowRelative;
    {
        const Page page;
        PVXShow(page, records, kPVXShowFill);
        EXPECT_EQ(page.Painted({13, 10, 24, 17}), kTwoLetters);
    }
    // From the current point, which then stands where the text ended.
    for (const int32_t largestSquare : {8, 0}) {
        font.largestSquare = largestSquare;
        // Without flags a record ignores its own position and starts at the current point. On a
        // new page there is none, and a raster port then paints nothing and reports no error.
        records[0].flags = 0;
        records[0].next = nullptr;
        const Page page;
        PVXShow(page, records, kPVXShowFill);
        EXPECT_EQ(page.At(13, 10), kWhite); // there was none
        EXPECT_FALSE(PVXGetError(page));
        page.M(13, 17);
        // Keeping the end moves the current point to 19, 17, where the L is shown next.
        PVXShow(page, records, kPVXShowFill | kPVXShowKeepEnd);
        records[1].flags = 0;
        PVXShow(page, &records[1], kPVXShowFill);
        EXPECT_EQ(page.Painted({13, 10, 24, 17}), kTwoLetters) << largestSquare;
    }
}

TEST_F(RasterPortText, OfManyLettersAsksForRoomOnce)
{
    const Page page(700, 20);
    const std::string text(100, 'I');
    Show(page, text, 0, 10);
    // The last of the 100 letters starts at 99 * 6 = 594, and its stem is the third column, 596.
    // Reaching it shows that no letter was dropped when the room for glyphs grew.
    EXPECT_EQ(page.At(99 * 6 + 2, 5), 0u);
    EXPECT_FALSE(PVXGetError(page));

    // However much room the port offers, this server wants 1000 more, so the port has to give up
    // with an error instead of asking for ever.
    font.server.RasterShow = [](void**, const PVXShowRecord*, const PVXMatrix*, const PVXRect16*, int32_t* count,
                                PVXGlyphEntry*, PVXPoint*, uint32_t, int32_t, int32_t, int32_t) -> int32_t {
        *count += 1000; // never enough
        return kPVXGlyphsNeedRoom;
    };
    PVXGSave(page);
    Show(page, text, 0, 10, kPVXShowClip);
    EXPECT_TRUE(PVXGetError(page));
    // A clip that failed must not leave the page open: the fill that follows has to paint nothing.
    page.Rectangle(0, 15, 10, 20);
    PVXFill(page);
    EXPECT_EQ(page.At(5, 17), kWhite);
    PVXGRestore(page);
}

TEST_F(RasterPortText, BecomesTheClip)
{
    const struct {
        const char* what;
        uint32_t flags;
        int32_t largestSquare;
    } cases[] = {
        {"as maps", kPVXShowClip, 8},
        {"as maps that are painted and stroked too", kPVXShowFill | kPVXShowStroke | kPVXShowClip, 8},
        {"as outlines", kPVXShowClip, 0},
        {"as outlines that are painted and stroked too", kPVXShowFill | kPVXShowStroke | kPVXShowClip, 0},
    };
    for (const auto& c : cases) {
        const Page page;
        font.largestSquare = c.largestSquare;
        // White paint and a white hairline leave no trace, so in the cases that also fill and
        // stroke, what shows up is still the work of the clip alone.
        page.Color(kWhite).Width(0);
        PVXGSave(page);
        Show(page, "TL", 13, 17, c.flags);
        page.Color(0xFF).Rectangle(0, 0, 40, 40);
        PVXFill(page);
        EXPECT_EQ(page.Painted({13, 10, 24, 17}), kTwoLetters) << c.what;
        PVXGRestore(page);
        PVXGSave(page);
        // The blue letters are still there. 15, 12 lies in the stem of the T, so it turns black if
        // clipping to blank text is mistaken for not clipping at all.
        Show(page, "  ", 13, 17, kPVXShowClip);
        page.Color(0).Rectangle(0, 0, 40, 40);
        PVXFill(page);
        EXPECT_EQ(page.At(15, 12), 0xFFu) << "blank text leaves nothing to paint on";
        PVXGRestore(page);
    }
}

TEST_F(RasterPortText, AnswersWhereItIs)
{
    const Page page;
    const std::string text = "TL";
    const PVXShowRecord record = font.Text(text, 1, 13, 17);
    // The first is the T's top left pixel, the second the empty space under its bar, left of the
    // stem. The last ends at column 13, where the T begins, and must miss because right edges are
    // exclusive.
    const PVXRect16 letter = {13, 10, 14, 11}, gap = {13, 12, 14, 17}, around = {0, 0, 40, 40}, beside = {0, 0, 13, 40};
    EXPECT_TRUE(PVXInShow(page, &letter, &record, kPVXShowFill));
    EXPECT_FALSE(PVXInShow(page, &gap, &record, kPVXShowFill));
    EXPECT_TRUE(PVXInShow(page, &around, &record, kPVXShowFill));
    EXPECT_FALSE(PVXInShow(page, &beside, &record, kPVXShowFill));
    font.largestSquare = 0;
    EXPECT_TRUE(PVXInShow(page, &letter, &record, kPVXShowFill));
    EXPECT_EQ(page.Painted(around).find('#'), std::string::npos);
    // Asking must leave the clip alone as well as the pixels, so a fill still reaches the far
    // corner.
    page.Rectangle(0, 0, 40, 40);
    PVXFill(page);
    EXPECT_EQ(page.At(39, 39), 0u);
}
