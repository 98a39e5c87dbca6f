/*
 * Draws small pictures into a sheet, which holds versions of a picture at several sizes along both
 * axes, and checks what becomes of lines and edges in the smaller ones. PictureWith makes a
 * picture from a function of the place, SheetOf draws its sheet, and Line spells one version as
 * characters that can be compared and printed. Two further tests cover the sheet's length and the
 * hash of a picture.
 */
#include "PlugIns/Common/Facets/TextureSheet.h"

#include <gtest/gtest.h>
#include <string>

namespace {

constexpr int32_t kSide = 32;
// The first byte is 0 where there is paint and 255 where there is none, and Line goes by it for
// colours that are none of these three.
constexpr ArtPicture::Pixel kPaper = {0, 255, 255, 200}, kInk = {0, 0, 0, 200}, kBare = {255, 255, 255, 255};

ArtPicture PictureWith(auto pixelAt)
{
    ArtPicture picture = {kSide, kSide, {}};
    for (int32_t y = 0; y < kSide; ++y)
        for (int32_t x = 0; x < kSide; ++x)
            picture.pixels.push_back(pixelAt(x, y));
    return picture;
}

ArtPicture SheetOf(const ArtPicture& picture)
{
    const int32_t length = SheetAxis{kSide}.Length();
    // The pixels start as zeros, which Line shows as +, so a place that DrawSheet left out would
    // be noticed too.
    ArtPicture sheet = {length, length, std::vector<ArtPicture::Pixel>(length * length)};
    DrawSheet(picture, sheet.pixels.data());
    return sheet;
}

// The middle row of each version across, or the middle column of each version up: # is ink, - paper, . bare, + between.
std::string Line(const ArtPicture& sheet, size_t version, bool isAcross)
{
    // Only the place along the line depends on the version; the other one stays at the middle of
    // the picture's full size.
    const auto [start, size] = SheetAxis{kSide}.At(version);
    std::string line;
    for (int32_t i = start; i < start + size; ++i) {
        const ArtPicture::Pixel& pixel = isAcross ? sheet.Row(kSide / 2)[i] : sheet.Row(i)[kSide / 2];
        line += pixel == kInk ? '#' : pixel == kPaper ? '-' : pixel[0] != 0 ? '.' : '+';
    }
    return line;
}

} // namespace

TEST(TextureSheet, HasEveryLineInEachVersion)
{
    for (const auto& ground : {kPaper, kBare})
        for (const int32_t width : {1, 2})
            for (int32_t at = 0; at + width <= kSide; ++at)
                for (const bool isAcross : {true, false}) {
                    const ArtPicture sheet = SheetOf(PictureWith([&](int32_t x, int32_t y) {
                        // Upwards, places count from the bottom, so place 0 is the row y = 31.
                        const int32_t place = isAcross ? x : kSide - 1 - y;
                        return place >= at && place < at + width ? kInk : ground;
                    }));
                    // Version 0 is left out because a line two pixels wide keeps both there; the
                    // last version is left out as well.
                    for (size_t version = 1; version < SheetAxis::kVersions - 1; ++version) {
                        const std::string line = Line(sheet, version, isAcross);
                        EXPECT_EQ(std::ranges::count(line, '#'), 1) << line << " at " << at << ", " << width << " wide";
                        EXPECT_EQ(line.find('+'), std::string::npos) << line;
                    }
                }
}

TEST(TextureSheet, BlendsWhatIsWideAndKeepsPaintAmongNone)
{
    // The 16 characters of repeated fill the picture twice, and each pair of them gives one of
    // halved. An edge within a pair, -#, is blended to + on paper, but beside bare pixels ink is
    // not thinned. The last case has six pixels of ink and keeps three: the pair at their left
    // edge becomes ink, the one at their right stays bare.
    const struct {
        const char *what, *repeated, *halved;
        ArtPicture::Pixel ground;
    } cases[] = {
        {"an edge in a pair", "-----###########", "--+#####", kPaper},
        {"an edge between pairs", "------##########", "---#####", kPaper},
        {"lines a pixel apart", "#-#-#-#-#-#-#-#-", "++++++++", kPaper},
        {"lines with nothing between", ".#.#.#.#.#.#.#.#", "########", kBare},
        {"the edge of paint", ".....######.....", "..###...", kBare},
    };
    for (const auto& c : cases) {
        const ArtPicture sheet =
            SheetOf(PictureWith([&](int32_t x, int32_t) { return c.repeated[x % 16] == '#' ? kInk : c.ground; }));
        // The outer two of the eight characters are not compared.
        EXPECT_EQ(Line(sheet, 1, true).substr(1, 6), std::string(c.halved).substr(1, 6)) << c.what;
    }
}

TEST(TextureSheet, KnowsItsSizeByItsLength)
{
    for (const int32_t size : {16, 256, 4096})
        EXPECT_EQ(SheetAxis::OfLength(SheetAxis{size}.Length()).size, size);
}

TEST(ArtPicture, IsToldFromAnotherByAnyPixel)
{
    ArtPicture picture = PictureWith([](int32_t x, int32_t y) { return x > y ? kInk : kPaper; });
    const size_t hash = picture.Hash();
    for (ArtPicture::Pixel& pixel : picture.pixels) {
        // The picture has no bare pixel, so each exchange is a real change, and putting the old
        // one back leaves a single difference at a time.
        const ArtPicture::Pixel drawn = std::exchange(pixel, kBare);
        EXPECT_NE(picture.Hash(), hash) << &pixel - picture.pixels.data();
        pixel = drawn;
    }
}
