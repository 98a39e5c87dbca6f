/*
 * Draws sample sheets for the eye: fills, strokes, clips, opacity, images, masks and text, and one
 * scene in twelve pixel formats. Each Paint function draws its own part of a sheet through the
 * Page it is given, and most leave colour, width or opacity as they last set them, so a new part
 * must set what it relies on. The tests themselves check little more than that no call has set the
 * port's error. The scene in many formats is turned back into RGB by ShownColor, which reads the
 * raw bytes of each.
 */
#include "Tests/Graphics/Ports/FakeFont.h"
#include "Tests/Graphics/Ports/Page.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

// Pages to look at, written when the environment variable PICTURES names a folder.

namespace {

// A picture that shows which way is up: red grows to the right, green downwards, with a white corner and a grid.
void PaintSample(Pixels& image)
{
    const int width = image.record.bounds.Width(), height = image.record.bounds.Height();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            image.Set(x, y,
                      x < width / 4 && y < height / 4 ? 0xFFFFFF
                      : x % 8 == 0 || y % 8 == 0      ? 0x202020
                                                      : uint32_t(x * 255 / width << 16 | y * 255 / height << 8 | 90));
}

void Stripes(const Page& page, double x0, double y0, double x1, double y1)
{
    // Bars of 4 with gaps of 4. Only the top of a bar is held against y1, so the last one may
    // reach a little below it.
    for (double y = y0; y < y1; y += 8) {
        page.Rectangle(x0, y, x1, y + 4);
        PVXFill(page);
    }
}

void PaintFills(const Page& page)
{
    page.Color(0x2060C0).Rectangle(20, 20, 100, 80);
    PVXFill(page);
    page.Color(0xC04020).Star(160, 55, 40, 5, 2);
    PVXFill(page);
    // The same star as before by the other rule. Its lines wind around the middle twice, so
    // PVXFill paints the middle and PVXEOFill leaves it open.
    page.Color(0xC04020).Star(250, 55, 40, 5, 2);
    PVXEOFill(page);
    page.Color(0x20A060).Ellipse(340, 50, 40, 30);
    PVXFill(page);
    // The rectangle lies around the origin, so it turns about its own centre, which the matrix
    // moves to (430, 50).
    page.Color(0x806010).Matrix(Turned(25, 1, 430, 50)).Rectangle(-35, -20, 35, 20);
    PVXFill(page);
    // Without the identity the next star would be turned and moved as well. Its step of 6 winds
    // around the centre six times, an even number, so the middle stays open.
    page.Matrix(kIdentityFixedMatrix).Color(0x404080).Star(560, 55, 42, 17, 6);
    PVXEOFill(page);
}

void PaintJoinsAndCaps(const Page& page)
{
    for (int join = 0; join < 3; ++join) {
        for (int cap = 0; cap < 3; ++cap) {
            // Joins lie 200 apart and caps 65 within them: join 2 with cap 1 starts at x = 20 +
            // 400 + 65 = 485.
            const double x = 20 + 200 * join + 65 * cap, y = 110;
            PVXSetLineJoin(page, join);
            PVXSetLineCap(page, cap);
            page.Color(0x507090).Width(11).M(x, y + 50).L(x + 20, y + 8).L(x + 40, y + 50);
            PVXStroke(page);
            // The same path again in white with a pen of width 0, to show how far the caps and
            // joins reach beyond it.
            page.Color(0xFFFFFF).Width(0).M(x, y + 50).L(x + 20, y + 8).L(x + 40, y + 50);
            PVXStroke(page);
        }
    }
}

// On lines and around curves.
void PaintDashes(const Page& page)
{
    // The dashes of length 0 in the last pattern have nothing but their caps to show, which is why
    // each pattern is drawn with every cap.
    const std::vector<double> kDashes[] = {{12, 6}, {20, 8, 4, 8}, {0, 12}};
    for (int cap = 0; cap < 3; ++cap) {
        for (int i = 0; i < 3; ++i) {
            PVXSetLineCap(page, cap);
            page.Color(0xA03070)
                .Width(6)
                .Dashes(kDashes[i], 4)
                .M(30 + 200 * cap, 190 + 16 * i)
                .L(190 + 200 * cap, 190 + 16 * i);
            PVXStroke(page);
        }
    }
    // The loop has left the last cap set; the curves are to have cap 0 again.
    PVXSetLineCap(page, 0);
    page.Width(4).Dashes({10, 5}).Ellipse(70, 280, 50, 35);
    PVXStroke(page);
    page.Width(1).Dashes({6, 3}).Ellipse(190, 280, 50, 35);
    PVXStroke(page);
    // Dashes stay set on the port, and the strokes of the next parts are meant to be whole.
    page.Dashes({});
}

void PaintThinAndTransformedPens(const Page& page)
{
    for (int i = 0; i < 24; ++i) {
        // 24 steps of 0.2618 make 6.283, one full turn: a ray every 15 degrees.
        const double angle = i * 0.2618;
        page.Color(0)
            .Width(0)
            .M(310 + 8 * std::cos(angle), 280 + 8 * std::sin(angle))
            .L(310 + 38 * std::cos(angle), 280 + 38 * std::sin(angle));
        PVXStroke(page);
    }
    // Under a matrix that makes the pen an ellipse, and one turned upside down
    page.Matrix(MatrixOf(3, 0, 0, 0.6, 420, 280)).Color(0x308080).Width(6).Ellipse(0, 0, 14, 50);
    PVXStroke(page);
    page.Matrix(Turned(180, 1, 550, 280)).Width(9).Ellipse(0, 0, 40, 30);
    PVXStroke(page);
    page.Matrix(kIdentityFixedMatrix);
}

// By a path, by its even-odd rule, by a stroke, and one within the other.
void PaintThroughClips(const Page& page)
{
    // Sets a clip around x and paints stripes 60 to each side of it, so the clip's shape is what
    // can be seen. The restore takes the clip off before the next one; without it they would
    // narrow each other.
    const auto clipped = [&](double x, auto clip) {
        PVXGSave(page);
        clip(x);
        Stripes(page, x - 60, 340, x + 60, 460);
        PVXGRestore(page);
    };
    page.Color(0x2050A0);
    clipped(80, [&](double x) {
        page.Star(x, 400, 55, 5, 2);
        PVXClip(page);
        // Empties the path, so that the star is not filled together with the first stripe.
        PVXNewPath(page);
    });
    clipped(210, [&](double x) {
        page.Star(x, 400, 55, 5, 2);
        PVXEOClip(page);
        PVXNewPath(page);
    });
    clipped(340, [&](double x) {
        // The clip is the ring that a pen of 16 would paint, not the inside of the ellipse.
        page.Width(16).Ellipse(x, 400, 45, 45);
        PVXStrokePathClip(page);
    });
    clipped(470, [&](double x) {
        page.Ellipse(x, 400, 50, 50);
        PVXClip(page);
        PVXNewPath(page);
        // A second clip leaves only what lies in both: of the circle, x - 50 to x + 20 across and
        // 380 to 450 down.
        page.Rectangle(x - 60, 380, x + 20, 460);
        PVXClip(page);
        PVXNewPath(page);
    });
}

// Of paints, of the clip, and of a group.
void PaintWithOpacity(const Page& page)
{
    // Three circles that overlap, the middle one 30 lower, each filled by itself, so the overlaps
    // tell how the opacity was applied.
    const auto rings = [&](double x, double y) {
        const uint32_t kColors[] = {0xE02020, 0x20C020, 0x2020E0};
        for (int i = 0; i < 3; ++i) {
            page.Color(kColors[i]).Ellipse(x + 22 * i, y + (i == 1 ? 30 : 0), 28, 28);
            PVXFill(page);
        }
    };
    // The stripes lie below everything that follows, to show how much comes through.
    page.Color(0x909090);
    Stripes(page, 20, 480, 620, 580);
    page.Opacity(0.5);
    rings(60, 515);
    page.Opacity(1);
    // The opacity is back at 1, so here the halving comes from the clip alone.
    PVXGSave(page);
    const Fixed half = kFixedHalf;
    PVXClipAlpha(page, &half);
    rings(200, 515);
    PVXGRestore(page);
    PVXGSave(page);
    page.Opacity(0.5);
    const PVXRect groupBounds = {ToFixed(300), ToFixed(480), ToFixed(440), ToFixed(580)};
    PVXStartTransparencyGroup(page, &groupBounds);
    rings(340, 515);
    // Two restores, one for the group and one for the save before it: a group is ended by a
    // PVXGRestore of its own.
    PVXGRestore(page);
    PVXGRestore(page);
    // A group within a group, under a turned matrix that must not touch it
    PVXGSave(page);
    page.Matrix(Turned(30, 2, 100, 0)).Opacity(0.7);
    const PVXRect outer = {ToFixed(450), ToFixed(480), ToFixed(600), ToFixed(580)};
    PVXStartTransparencyGroup(page, &outer);
    rings(490, 515);
    page.Opacity(0.4);
    PVXStartTransparencyGroup(page, &outer);
    page.Color(0).Rectangle(480, 500, 560, 560);
    PVXFill(page);
    // Three restores again, for the inner group, the outer group and the save.
    PVXGRestore(page);
    PVXGRestore(page);
    PVXGRestore(page);
}

void PaintImages(const Page& page)
{
    Pixels sample(48, 40, kPVXRGB, 24);
    PaintSample(sample);
    // Takes the sample by reference, so the alpha that is added to its record further down shows
    // in the later calls.
    const auto image = [&](const PVXFixedMatrix& matrix, uint32_t flags = 0) {
        PVXImageAlpha(page, &sample.record, &matrix, flags);
    };
    image(MatrixOf(1, 0, 0, 1, 20, 20));
    image(MatrixOf(2.5, 0, 0, 2.5, 80, 20));
    // A negative fourth value turns the picture upside down: its 40 rows run from y = 110 up to
    // 30.
    image(MatrixOf(2, 0, 0, -2, 220, 110));
    image(Turned(30, 2, 390, 10));
    image(MatrixOf(2, 0.5, 0.8, 1.6, 470, 20));

    // With alpha of its own, and as a mask
    Pixels alpha(48, 40, kPVXGray, 8);
    // A round spot: 255 at (24, 20), 12 less for each pixel of distance, and 0 from 21.25 pixels
    // on.
    for (int y = 0; y < 40; ++y)
        for (int x = 0; x < 48; ++x)
            alpha.Set(x, y, uint32_t(std::max(0.0, 255 - std::hypot(x - 24, y - 20) * 12)));
    page.Color(0xB0B0B0);
    Stripes(page, 20, 150, 620, 250);
    // The record only borrows the bytes of `alpha`, which has the same 48 by 40 pixels and must
    // live as long as the sample is drawn.
    sample.record.alphaBase = alpha.record.base;
    sample.record.alphaRowBytes = alpha.record.rowBytes;
    sample.record.alphaBits = 8;
    image(MatrixOf(2.4, 0, 0, 2.4, 20, 152));
    page.Color(0xC02060);
    const PVXFixedMatrix place = Turned(10, 2.4, 170, 145);
    PVXImageAlpha(page, &alpha.record, &place, kPVXImageMask);
    // As a soft mask that stays where it is while the matrix changes
    PVXGSave(page);
    const PVXFixedMatrix softPlace = MatrixOf(2.4, 0, 0, 2.4, 290, 152);
    PVXClipAlphaImage(page, &alpha.record, &softPlace, 0);
    // Large enough to cover the mask's place even when turned by 20 degrees, so the edges that
    // show are those of the mask.
    page.Matrix(Turned(20, 1, 0, 0)).Color(0x2040C0).Rectangle(0, 0, 900, 900);
    PVXFill(page);
    PVXGRestore(page);
}

void PaintThroughBits(const Page& page)
{
    Pixels bits(16, 16, kPVXGray, 1, 0);
    // Squares of 2 by 2 in a chequered pattern: x = 2 is set in row 0 and clear in row 2.
    for (int y = 0; y < 16; ++y)
        for (int x = 0; x < 16; ++x)
            bits.Set(x, y, (x ^ y) & 2 ? 1 : 0);
    const PVXFixedMatrix bitsPlace = Turned(-15, 5, 440, 170);
    page.Color(0x107040);
    PVXImageAlpha(page, &bits.record, &bitsPlace, kPVXImageMask);
}

void PaintTexts(const Page& page, const FakeFont& font)
{
    const std::string text = "PAINT ALL EXIT", large = "TEXT";
    page.Color(0x202020);
    PVXShowRecord record = font.Text(text, 2, 20, 290);
    PVXShow(page, &record, 1);
    // The call writes the previous policy back, so it needs a variable and not a constant.
    uint32_t policy = 1;
    PVXSetAntiAliasPolicy(page, &policy, nullptr);
    record = font.Text(text, 3, 220, 295);
    PVXShow(page, &record, 1);
    page.Opacity(0.4).Color(0xC00000);
    record = font.Text(text, 1, 500, 290);
    PVXShow(page, &record, 1);
    page.Opacity(1).Color(0x3050B0).Width(3);
    record = font.Text(large, 10, 20, 400);
    PVXShow(page, &record, 1);
    record = font.Text(large, 10, 320, 400);
    PVXShow(page, &record, 3);
    for (int i = 0; i < 2; ++i) {
        // The save and the restore let both rounds start from the same colour and clip, though the
        // stripes of each run across the places of both.
        PVXGSave(page);
        record = font.Text(large, i == 0 ? 8 : 10, 20 + 300 * i, 520);
        PVXShow(page, &record, 4);
        page.Color(0xC06000);
        Stripes(page, 0, 420, 640, 560);
        PVXGRestore(page);
    }
}

// 0xRRGGBB of the pixel of column x, which lies in the byte at `pixel` or starts there.
uint32_t ShownColor(const PVXImageRecord& image, const uint8_t* pixel, int x)
{
    const int bits = image.bitsPerPixel;
    // Below 8 bits the first pixel sits in the top bits. With 2 bits, x = 5 is the second pixel of
    // its byte: 5 * 2 % 8 = 2, so the shift is 8 - 2 - 2 = 4.
    const int value = bits < 8 ? *pixel >> (8 - bits - x * bits % 8) & ((1 << bits) - 1) : *pixel;
    if ((image.colorSpace & kPVXModelMask) == kPVXGray)
        return uint32_t(0x010101 * (value * 255 / ((1 << bits) - 1)));
    if (bits <= 8) {
        // Entries of four bytes, of which the first is passed over.
        const uint8_t* color = image.colorTable + 4 * value;
        return uint32_t(color[1] << 16 | color[2] << 8 | color[3]);
    }
    if ((image.colorSpace & kPVXModelMask) == kPVXCMYK) {
        // Ink takes light away, and so does the black in the fourth byte. Both together may exceed
        // 255, hence the floor: ink 100 with black 200 gives 0.
        const auto light = [&](int ink) { return uint32_t(std::max(0, 255 - pixel[ink] - pixel[3])); };
        return light(0) << 16 | light(1) << 8 | light(2);
    }
    if (bits == 16) {
        // The flag for the byte order decides how the word is put together, before any colour is
        // cut out of it. Levels are multiplied and not stretched, so a full red of 31 shows as 248
        // and a full green of 63 in 565 as 252.
        const bool isLittle = image.colorSpace & kPVXLittleEndian, is565 = image.colorSpace & kPVX565;
        const int word = isLittle ? pixel[1] << 8 | pixel[0] : pixel[0] << 8 | pixel[1];
        return is565 ? uint32_t((word >> 11) * 8 << 16 | (word >> 5 & 63) * 4 << 8 | (word & 31) * 8)
                     : uint32_t((word >> 10 & 31) * 8 << 16 | (word >> 5 & 31) * 8 << 8 | (word & 31) * 8);
    }
    if (image.colorSpace & kPVXLittleEndian)
        return uint32_t(pixel[2] << 16 | pixel[1] << 8 | pixel[0]);
    // With 24 bits or the alpha at the end, the colours start at once; otherwise one byte stands
    // before them.
    const int first = bits == 24 || image.colorSpace & kPVXAlphaLast ? 0 : 1;
    return uint32_t(pixel[first] << 16 | pixel[first + 1] << 8 | pixel[first + 2]);
}

constexpr int kSide = 150;

void PaintScene(const Page& page, const FakeFont& font)
{
    // White has to be painted, because the bytes of 255 that an image starts with are not white in
    // every format: in CMYK they are full ink, and with 4 bits they name the last colour of the
    // table, a gray.
    page.Color(0xFFFFFF).Rectangle(0, 0, kSide, kSide);
    PVXFill(page);
    const uint32_t kColors[] = {0xFF0000, 0xFF8000, 0x40C040, 0x3060FF, 0x808080, 0x404040};
    for (int k = 0; k < 6; ++k) {
        // Squares of 20 with gaps of 3; the last ends at 25 + 23 * 5 = 140, within the 150 of
        // kSide.
        page.Color(kColors[k]).Rectangle(5 + 23 * k, 5, 25 + 23 * k, 25);
        PVXFill(page);
    }
    Pixels sample(48, 40, kPVXRGB, 24);
    PaintSample(sample);
    const PVXFixedMatrix place = Turned(10, 1.5, 15, 32);
    PVXImage(page, &sample.record, &place, 0);
    page.Opacity(0.5).Color(0x2030D0).Ellipse(105, 65, 35, 30);
    PVXFill(page);
    page.Color(0xFF2020).Ellipse(65, 85, 35, 20);
    PVXFill(page);
    page.Opacity(1).Color(0x207020).Width(5).Dashes({9, 5}).Ellipse(105, 65, 35, 30);
    PVXStroke(page);
    uint32_t policy = 1;
    PVXSetAntiAliasPolicy(page, &policy, nullptr);
    page.Color(0x000060);
    const std::string text = "PAINT";
    const PVXShowRecord record = font.Text(text, 3, 10, 140);
    PVXShow(page, &record, 1);
}

} // namespace

TEST(PagePicture, FillsStrokesAndClips)
{
    const Page page(640, 700);
    PaintFills(page);
    PaintJoinsAndCaps(page);
    PaintDashes(page);
    PaintThinAndTransformedPens(page);
    PaintThroughClips(page);
    PaintWithOpacity(page);

    EXPECT_FALSE(PVXGetError(page));
    page.Look("PageFillsStrokesAndClips");
}

TEST(PagePicture, ImagesMasksAndText)
{
    const Page page(640, 560);
    const FakeFont font;
    PaintImages(page);
    PaintThroughBits(page);
    PaintTexts(page, font);

    EXPECT_FALSE(PVXGetError(page));
    // Each lock that was taken on the font must have been given back.
    EXPECT_EQ(font.locks, 0);
    page.Look("PageImagesMasksAndText");
}

// The same scene on every kind of device, side by side, as each of them shows it.
TEST(PagePicture, EveryDepth)
{
    // 216 colours, six levels of each component in steps of 51, behind a first byte of 0. Entry
    // 100 has the levels 2, 4 and 4, so it is 102, 204, 204.
    std::vector<uint8_t> cube, sixteen;
    for (int i = 0; i < 216; ++i)
        for (const int level : {0, i / 36, i / 6 % 6, i % 6})
            cube.push_back(uint8_t(level * 51));
    // Entries 0 to 7 have each component full on or off by one bit of the index: 5 is 255, 0, 255.
    // Entry 8 is the gray 128, and 9 to 15 are the grays 32 to 224.
    for (int i = 0; i < 16; ++i)
        for (const int bit : {0, i & 4, i & 2, i & 1})
            sixteen.push_back(uint8_t(i < 8 ? (bit ? 255 : 0) : bit == 0 && i % 8 == 0 ? 128 : (i - 8) * 32));
    const struct {
        uint32_t colorSpace;
        int bits;
        const std::vector<uint8_t>* colors;
    } formats[] = {{kPVXGray, 1, nullptr},
                   {kPVXGray, 2, nullptr},
                   {kPVXGray, 4, nullptr},
                   {kPVXGray, 8, nullptr},
                   {kPVXRGB, 4, &sixteen},
                   {kPVXRGB, 8, &cube},
                   {kPVXRGB, 16, nullptr},
                   {kPVXRGB | kPVX565 | kPVXLittleEndian, 16, nullptr},
                   {kPVXRGB, 24, nullptr},
                   {kPVXRGB | kPVXLittleEndian, 32, nullptr},
                   {kPVXRGB | kPVXHasAlpha | kPVXAlphaLast, 32, nullptr},
                   {kPVXCMYK, 32, nullptr}};

    const FakeFont font;
    // Four columns and three rows for the twelve formats, each in a cell 10 larger than the scene.
    PngImage sheet(4 * (kSide + 10), 3 * (kSide + 10), 0x808080);
    for (size_t i = 0; i < std::size(formats); ++i) {
        const auto& format = formats[i];
        Pixels pixels(kSide, kSide, format.colorSpace, format.bits);
        if (format.colors) {
            // The table is entered before a device is made on the record; an entry has four bytes.
            pixels.record.colorCount = uint32_t(format.colors->size() / 4);
            pixels.record.colorTable = format.colors->data();
        }
        // Made after the pixels and so destroyed before them, while the device's image still
        // exists.
        const Page page(pixels.record);
        PaintScene(page, font);
        EXPECT_FALSE(PVXGetError(page)) << i;
        // Format 6 stands in column 2 of row 1: left 2 * 160 + 5 = 325, top 165.
        const int left = int(i) % 4 * (kSide + 10) + 5, top = int(i) / 4 * (kSide + 10) + 5;
        // The address is that of the byte in which the pixel starts. Several pixels of fewer than
        // 8 bits share it, so ShownColor gets x as well to pick the right one.
        for (int y = 0; y < kSide; ++y)
            for (int x = 0; x < kSide; ++x)
                sheet.At(left + x, top + y) = ShownColor(
                    pixels.record, pixels.record.base + size_t(y) * pixels.record.rowBytes + x * format.bits / 8, x);
    }
    const std::string file = PictureFile("PageEveryDepth");
    if (!file.empty()) {
        EXPECT_TRUE(WritePng(file, sheet, 2));
    }
}
