#include "App/Art/Picture/ReducedPictures.h"
#include "App/Art/Lists/ArtList.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"

#include <gtest/gtest.h>

namespace {

// White, with a black column and a black row.
RasterData* NewCross(int32_t side, int32_t at)
{
    RasterData* const made = new RasterData;
    EXPECT_TRUE(made->AllocateRGB(side, side));
    for (int32_t i = 0; i < side * side; ++i)
        std::fill_n(made->pixels + 4 * i, 4, static_cast<uint8_t>(i % side == at || i / side == at ? 0 : 255));
    return made;
}

} // namespace

TEST(ReducedPictures, HaveEachLineWholeAndOnlyAPixelWide)
{
    constexpr int32_t kSide = 24;
    for (const double share : {0.9, 0.75, 0.5, 0.3})
        for (int32_t at = 0; at < kSide; ++at) {
            RasterData* const cross = NewCross(kSide, at);
            const int32_t side = static_cast<int32_t>(kSide * share);
            RasterData* const reduced = NewReducedPixels(*cross, side, side);
            ASSERT_EQ(reduced->Width(), side);
            ASSERT_EQ(reduced->Height(), side);
            const uint8_t* const rowWithColumn =
                reduced->pixels + (at < kSide / 2 ? reduced->rowBytes * (side - 1) : 0);
            float ink = 0;
            for (int32_t x = 0; x < side; ++x)
                ink += 1 - rowWithColumn[4 * x + 1] / 255.0f;
            EXPECT_GT(ink, 0.85f) << share << " at " << at;
            EXPECT_LT(ink, 1.3f) << share << " at " << at;
            cross->Release();
            reduced->Release();
        }
}

TEST(ReducedPictures, MixInksAsTheirColorsMix)
{
    RasterData inks; // black in all of them, and paper
    ASSERT_TRUE(inks.AllocateRGB(4, 1));
    inks.colourMode = kRasterCMYK;
    std::fill_n(inks.pixels, 12, uint8_t{255});
    RasterData* const reduced = NewReducedPixels(inks, 2, 1);
    const std::vector<int> levels(reduced->pixels, reduced->pixels + 8);
    EXPECT_EQ(levels, (std::vector{255, 255, 255, 255, 1, 1, 1, 128}));
    reduced->Release();
}

TEST(ReducedPictures, KeepAllInksOfRichBlackHoweverSmall)
{
    RasterData black;
    ASSERT_TRUE(black.AllocateRGB(20000, 1));
    black.colourMode = kRasterCMYK;
    std::fill_n(black.pixels, 4 * 20000, uint8_t{255});
    for (int32_t width = 1; width < 100; ++width) {
        RasterData* const reduced = NewReducedPixels(black, width, 1);
        EXPECT_GE(*std::min_element(reduced->pixels, reduced->pixels + 4 * width), 240) << width;
        reduced->Release();
    }
}

TEST(ReducedPictures, AreMadeOfWhatIsShownSmallerAndKept)
{
    ArtList art;
    RasterArt* const picture = new RasterArt;
    picture->raster = NewCross(40, 3);
    art.Append(picture);
    art.Append(new RasterArt); // without pixels
    const RasterData& original = *picture->raster;

    ReducedPictures pictures;
    EXPECT_EQ(&pictures.Get(original, {20, 20}), &original) << "not followed";
    pictures.Follow(art);
    const struct {
        const char* what;
        Point2D shown;
        int32_t width, height;
    } cases[] = {
        {"half as large", {20, 20}, 20, 20},
        {"lower, and wider", {80, 10.5f}, 40, 10}, // only one side is reduced
        {"a speck", {0.2f, 0.2f}, 1, 1},           // but not to nothing
        {"about as large", {39.2f, 39.2f}, 40, 40},
        {"larger", {80, 80}, 40, 40},
    };
    for (const auto& c : cases) {
        const RasterData& shown = pictures.Get(original, c.shown);
        EXPECT_EQ(shown.Width(), c.width) << c.what;
        EXPECT_EQ(shown.Height(), c.height) << c.what;
        pictures.Follow(art);
        EXPECT_EQ(&pictures.Get(original, c.shown), &shown) << c.what;
    }
    pictures.Follow(ArtList());
    EXPECT_EQ(&pictures.Get(original, {20, 20}), &original) << "gone";
}
