/*
 * Draws a page of text with the library's font server and again with one that has no hinted
 * images, for four fonts, and compares how many pixels are black. DrawPage makes the same calls
 * for both, so the server is the one difference between the pages.
 */
#include "Tests/Fonts/Server/ShownText.h"
#include "Tests/Graphics/Ports/Page.h"

#include <gtest/gtest.h>

// Pages to look at, written when the environment variable PICTURES names a folder. Their ink is compared with that of
// the same text drawn from its outlines.

namespace {

constexpr char kLine[] = "Hamburgefonstiv: the quick brown fox jumps over 1234567890 WAVY @&% \xC5\xE9\xEF\xF1\xE7\xBD";

// Counts the bytes that are exactly 0, so grays do not count. It relies on pages of 8 bits, with
// one byte to the pixel.
int InkOf(const Page& page)
{
    int ink = 0;
    for (int y = 0; y < page.pixels.record.bounds.Height(); ++y) {
        for (int x = 0; x < page.pixels.record.bounds.Width(); ++x)
            ink += page.pixels.bytes[y * page.pixels.record.rowBytes + x] == 0;
    }
    return ink;
}

void DrawPage(const Page& page, SBFont& font, const SBFontServer* server)
{
    const auto show = [&](std::string_view text, double size, double x, double y) {
        PVXShowRecord record = ShowRecordOf(font, text, size, x, y);
        record.fontServer = server;
        PVXShow(page, &record, kPVXShowFill);
    };
    double y = 2;
    // The baseline moves before each line is drawn: size 9 lands at 2 + 10.8 = 12.8, size 10 at
    // 24.8.
    for (const double size : {9, 10, 11, 12, 13, 14, 16, 18, 24, 34, 48})
        show(kLine, size, 4, y += size * 1.2);
    for (int degrees = 0; degrees < 360; degrees += 15) {
        page.Matrix(Turned(degrees, 1, 130, 400));
        show("Hamburge", 14, 50, 0);
        page.Matrix(Turned(degrees, 1, 400, 400));
        show("Rag", 24, 80, 0);
    }
    page.Matrix(MatrixOf(1, 0, -0.3, 1, 560, 320));
    show("Slanted", 18, 0, 0);
    page.Matrix(MatrixOf(-1, 0, 0, 1, 640, 360));
    show("Mirrored", 18, 0, 0);
    page.Matrix(MatrixOf(0.6, 0, 0, 1.5, 560, 400));
    show("Narrow text", 18, 0, 0);
}

TEST(TextPages, HaveTheInkOfTheirOutlines)
{
    for (const std::string& path : {kDejaVuSans, kLiberationSerif, kNimbusSans, kNimbusRoman}) {
        const auto font = OpenFace(path);
        const Page hinted(660, 540, kPVXGray, 8), filled(660, 540, kPVXGray, 8);
        DrawPage(hinted, *font, SBGetPVXFontServer());
        DrawPage(filled, *font, OutlineServer());
        hinted.Look(("text-" + font->postScriptName).c_str(), 2);
        EXPECT_NEAR(InkOf(hinted), InkOf(filled), 0.12 * InkOf(filled)) << path;
        // Equal pages would mean that hinted images were not used, and then the comparison of ink
        // would prove nothing.
        EXPECT_NE(hinted.pixels.bytes, filled.pixels.bytes) << path;
    }
}

} // namespace
