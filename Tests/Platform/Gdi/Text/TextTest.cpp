/*
 * Draws text on small canvases and compares the box around the pixels that are no longer white
 * with what the measuring calls report. InkOf finds that box and WidthOf measures through the same
 * device context, so both go by the font selected there. Tests that want the letters alone set the
 * background mode to TRANSPARENT before they draw.
 */
#include "Tests/Platform/Gdi/Canvas.h"

#include <gtest/gtest.h>

namespace {

// The pixels that are not white; all zero when there are none.
PixelRect InkOf(const Canvas& canvas)
{
    // Starts empty, and Union has to pass over an empty rectangle, or each box would reach back to
    // 0, 0. Right and bottom lie one past the last pixel: one pixel at 3, 2 gives 3, 2, 4, 3.
    PixelRect ink;
    const auto pixels = canvas.Pixels();
    for (int32_t y = 0; y < canvas.size.height; ++y)
        for (int32_t x = 0; x < canvas.size.width; ++x)
            if (pixels[y * canvas.size.width + x] != kWhite)
                ink = Union(ink, RectAt({x, y}, {1, 1}));
    return ink;
}

int32_t WidthOf(DeviceContext dc, const char* text)
{
    PixelSize size;
    EXPECT_TRUE(GetTextExtentPoint32A(dc, text, -1, &size));
    return size.width;
}

} // namespace

TEST(Text, IsAsWideAsItWasMeasured)
{
    for (const char* face : {"MS Sans Serif", "Arial", "Courier", "No Such Face"}) {
        Canvas canvas(300, 40);
        // A negative height is that of the letters without their internal leading, hence the 15
        // that is expected below.
        const FontHandle font = CreateFontA(-15, FW_BOLD, face);
        SelectObject(canvas.dc, font);
        SetBkMode(canvas.dc, TRANSPARENT);
        const char* text = "HHamburgefonsH \xC4\x80";
        EXPECT_TRUE(TextOutA(canvas.dc, 10, 5, text, -1));
        TextMetrics metrics;
        ASSERT_TRUE(GetTextMetricsA(canvas.dc, &metrics));
        const PixelRect ink = InkOf(canvas);
        EXPECT_NEAR(ink.left, 10, 2) << face;
        EXPECT_NEAR(ink.right, 10 + WidthOf(canvas.dc, text), 2) << face;
        EXPECT_GE(ink.top, 4) << face;
        EXPECT_LE(ink.bottom, 5 + metrics.height) << face;
        EXPECT_EQ(metrics.height, metrics.ascent + metrics.descent);
        EXPECT_EQ(metrics.height - metrics.internalLeading, 15);
        DeleteObject(font);
    }
}

TEST(Text, FillsItsBackgroundWhenThatIsOpaque)
{
    Canvas canvas(80, 20);
    // No mode is set, since a new device context is opaque. The colour differs from white, so
    // InkOf sees the whole cell of the text.
    SetBkColor(canvas.dc, MakeColor(1, 2, 3));
    TextOutA(canvas.dc, 3, 2, "ab", 2);
    TextMetrics metrics;
    GetTextMetricsA(canvas.dc, &metrics);
    EXPECT_EQ(InkOf(canvas), RectAt({3, 2}, {WidthOf(canvas.dc, "ab"), metrics.height}));
}

TEST(Text, IsBlackOrWhiteInOneBit)
{
    Canvas canvas(60, 20, 1);
    const PixelRect all = {0, 0, 60, 20};
    FillRect(canvas.dc, &all, GetStockObject(BLACK_BRUSH));
    SetBkMode(canvas.dc, TRANSPARENT);
    // Not white, but nearer to it than to black, so the H has to show on the black ground.
    SetTextColor(canvas.dc, MakeColor(250, 250, 100));
    TextOutA(canvas.dc, 2, 2, "H", 1);
    EXPECT_NE(canvas.Text().find('.'), std::string::npos);
}

TEST(DrawText, BreaksAndAligns)
{
    Canvas canvas(200, 100);
    SelectObject(canvas.dc, GetStockObject(DEFAULT_GUI_FONT));
    SetBkMode(canvas.dc, TRANSPARENT);
    TextMetrics metrics;
    GetTextMetricsA(canvas.dc, &metrics);
    const int32_t line = metrics.height, word = WidthOf(canvas.dc, "word"), two = WidthOf(canvas.dc, "word word");
    // The size is what DT_CALCRECT has to leave. One pixel less than two words need puts each word
    // on its own line, and a width of 1 grows to that of a word, as words are not split. Blanks at
    // a break do not count, an empty line does, and \r\n is one break.
    const struct {
        const char* text;
        int32_t width;
        uint32_t format;
        PixelSize size;
    } cases[] = {
        {"word word word", 1000, DT_WORDBREAK, {WidthOf(canvas.dc, "word word word"), line}},
        {"word word word", two, DT_WORDBREAK, {two, 2 * line}},
        {"word word word", two - 1, DT_WORDBREAK, {word, 3 * line}},
        {"word word word", 1, DT_WORDBREAK, {word, 3 * line}},
        {"word   word", word + 2, DT_WORDBREAK, {word, 2 * line}},
        {"word word", 1, 0, {two, line}},
        {"word\r\nword\n\nword", 1000, 0, {word, 4 * line}},
        {"&word", 1000, 0, {word, line}},
        {"&word", 1000, DT_NOPREFIX, {WidthOf(canvas.dc, "&word"), line}},
        {"a && b&", 1000, 0, {WidthOf(canvas.dc, "a & b"), line}},
        {"", 1000, 0, {0, 0}},
    };
    for (const auto& c : cases) {
        PixelRect rect = {5, 6, 5 + c.width, 6};
        EXPECT_EQ(DrawTextA(canvas.dc, c.text, -1, &rect, c.format | DT_CALCRECT), c.size.height) << c.text;
        EXPECT_EQ(rect, RectAt({5, 6}, c.size)) << c.text << " in " << c.width;
    }
    EXPECT_EQ(InkOf(canvas), PixelRect()) << "only measured";

    const struct {
        uint32_t format;
        int32_t PixelRect::*edge;
        int32_t place;
    } places[] = {{DT_LEFT, &PixelRect::left, 20},
                  {DT_RIGHT, &PixelRect::right, 180},
                  {DT_BOTTOM, &PixelRect::bottom, 90 - metrics.descent},
                  {DT_TOP, &PixelRect::top, 10}};
    for (const auto& p : places) {
        Canvas target(200, 100);
        SetBkMode(target.dc, TRANSPARENT);
        PixelRect room = {20, 10, 180, 90};
        DrawTextA(target.dc, "HH", -1, &room, p.format | DT_SINGLELINE);
        EXPECT_NEAR(InkOf(target).*p.edge, p.place, 4);
    }
    for (const uint32_t middle : {DT_CENTER, DT_VCENTER}) {
        Canvas target(200, 100);
        SetBkMode(target.dc, TRANSPARENT);
        PixelRect room = {20, 10, 180, 90};
        DrawTextA(target.dc, "HH", -1, &room, middle | DT_SINGLELINE);
        const PixelRect ink = InkOf(target);
        // The two edges add up to twice the middle: 20 + 180 = 200 across, 10 + 90 = 100 down.
        EXPECT_NEAR(middle == DT_CENTER ? ink.left + ink.right : ink.top + ink.bottom, middle == DT_CENTER ? 200 : 100,
                    4);
    }
}

TEST(DrawText, StaysInItsRectangle)
{
    for (const uint32_t format : {0u, DT_NOCLIP}) {
        Canvas canvas(100, 30);
        SetBkMode(canvas.dc, TRANSPARENT);
        PixelRect room = {5, 5, 20, 30};
        DrawTextA(canvas.dc, "HHHHHH", -1, &room, format);
        // Six letters need more than the 15 pixels there are. With DT_NOCLIP the ink must pass 20,
        // which shows that there was something to clip.
        EXPECT_EQ(InkOf(canvas).right <= 20, format == 0);
    }
}
