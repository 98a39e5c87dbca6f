#include "App/Art/Picture/RasterData.h"
#include "App/Art/Picture/ReducedPictures.h"

#include <gtest/gtest.h>
#include <string>

namespace {

constexpr int32_t kSide = 16;

// From 0 for black to 9 for white: of a row of a picture whose columns have these shades, at half its size.
std::string Halved(const std::string& shades, bool isUpright)
{
    RasterData picture;
    EXPECT_TRUE(picture.AllocateRGB(kSide, kSide));
    for (int32_t i = 0; i < kSide * kSide; ++i)
        std::fill_n(picture.pixels + 4 * i + 1, 3, (shades[isUpright ? i % kSide : i / kSide] - '0') * 255 / 9);
    RasterData* const reduced = NewReducedPixels(picture, kSide / 2, kSide / 2);
    std::string halved;
    for (int32_t i = 0; i < kSide / 2; ++i) {
        const uint8_t* const pixel = reduced->pixels + (isUpright ? 4 * i : reduced->rowBytes * i);
        halved += static_cast<char>('0' + (pixel[1] * 9 + 127) / 255);
    }
    reduced->Release();
    return halved;
}

} // namespace

TEST(ReducedLines, AreThoseOfThePictureAndNothingElseIsChanged)
{
    const struct {
        const char *what, *shades, *halved;
    } cases[] = {
        {"a dark line", "9999990999999999", "99909999"},
        {"a light line", "2222228222222222", "22282222"},
        {"a soft line", "9999996369999999", "99947999"},
        {"a line of two pixels", "9999900999999999", "99339999"},
        {"a bar", "9999900000999999", "99500999"},
        {"a line beside something dark", "9999909990000000", "99095000"},
        {"an edge", "9999999000000000", "99950000"},
        {"lines a pixel apart", "9090909090909090", "55555555"},
        {"shading", "9988776655443322", "98765432"},
        {"shading beside paper", "9999993455667788", "99935678"},
    };
    for (const auto& c : cases)
        for (const bool isUpright : {true, false})
            EXPECT_EQ(Halved(c.shades, isUpright), c.halved) << c.what;
}
