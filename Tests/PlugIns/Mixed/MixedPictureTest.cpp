/*
 * Tests sampling, reducing and hole filling on tiny pictures whose results can be worked out by
 * hand. The pictures are views of vectors owned by the tests. Filling holes needs the host's
 * memory and progress suites, so its tests call ServeHost first, and what that installs stays in
 * place for later tests.
 */
#include "PlugIns/Mixed/MixedPicture.h"

#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Interface/ZVServiceSuites.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {

// What filling the holes of a picture asks of the host.
void ServeHost(int32_t (*testCancel)())
{
    // Both suites are static because heldSuite keeps pointers to them after this function returns.
    static constexpr ZVMemorySuite kHeap = {[](uintptr_t size) { return std::malloc(size); }, std::free, nullptr};
    static ZVProgressSuite progress = {};
    progress.TestCancel = testCancel;
    heldSuite<ZVMemorySuite>.procs = &kHeap;
    heldSuite<ZVProgressSuite>.procs = &progress;
}

MixedPicture RowOf(std::vector<MixedPixel>& pixels, bool rgb)
{
    return {.bytes = pixels.front().data(), .width = static_cast<int32_t>(pixels.size()), .height = 1, .rgb = rgb};
}

// Whole numbers hit the pixels, so 0.5 gives the mean of both. Just before the first pixel the
// slope goes on: at -0.25 the second byte is 100 - 25 = 75, while 10 - 25 and 250 + 25 are clamped
// to 0 and 255. Further out the end pixels repeat, and the 7 finds the only row.
TEST(MixedPicture, IsFilteredBetweenItsPixelsAndGoesOnAsItEnds)
{
    std::vector<MixedPixel> pixels = {{0, 100, 10, 250}, {4, 200, 110, 150}};
    const struct {
        float u;
        MixedPixel sample;
    } cases[] = {
        {0.5f, {2, 150, 60, 200}}, {-0.25f, {0, 75, 0, 255}}, {-1.5f, pixels[0]},
        {1.5f, pixels[1]},         {1e30f, pixels[1]},        {NAN, pixels[0]},
    };
    for (const auto& [u, sample] : cases)
        EXPECT_EQ(PixelOf(MixedSample(RowOf(pixels, true), u, 7)), sample) << u;
}

TEST(MixedPicture, InksMixAsTheirColorsDo)
{
    std::vector<MixedPixel> pixels = {{255, 255, 255, 255}, {0, 0, 0, 0}, {255, 255, 255, 255}, {255, 255, 255, 255}};
    // Averaging the inks one by one would give 127 in all four bytes; here the fourth carries the
    // gray alone.
    EXPECT_EQ(PixelOf(MixedSample(RowOf(pixels, false), 0.5f, 0)), (MixedPixel{0, 0, 0, 127})) << "a gray, no brown";
    // Between equal pixels the inks come back as they were, not turned into black alone.
    EXPECT_EQ(PixelOf(MixedSample(RowOf(pixels, false), 2.5f, 0)), pixels[2]);
}

TEST(MixedPicture, ReducedItHasTheMeanOfAllPixelsInThePlaceOfEach)
{
    constexpr int32_t kSide = 5;
    std::vector<MixedPixel> colors(kSide * kSide, {0, 200, 100, 255}), reduced(6);
    std::vector<uint8_t> grays(colors.size(), 200);
    for (const int place : {kSide + 1, kSide * kSide - 1}) { // one within, and the last, alone at the end of both sides
        colors[place] = {0, 0, 0, 0};
        grays[place] = 0;
    }
    // Blocks of 2 by 4 cover the 5 by 5 pixels in 3 columns and 2 rows. The first has one cleared
    // pixel among its 8, hence 7 eighths; the last has just the cleared corner, hence 0. Blocks at
    // the edges are averaged over the pixels they really have.
    const MixedPicture inColors = {colors.front().data(), kSide * sizeof(MixedPixel), kSide, kSide};
    const MixedPicture inGray = {grays.data(), kSide, kSide, kSide, true, true};
    const MixedPicture smaller = {reduced.front().data(), 3 * sizeof(MixedPixel), 3, 2};
    for (const MixedPicture& picture : {inColors, inGray}) {
        for (const int32_t y : {0, 1})
            MixedReduceRow(picture, {.across = 2, .down = 4}, smaller, y);
        const auto shade = [&](int eighths) {
            // Rounds to the nearest level: 100 at 7 eighths is 704 / 8 = 88.
            const auto level = [&](int full) { return static_cast<uint8_t>((full * eighths + 4) / 8); };
            return picture.isGray ? MixedPixel{0, level(200), level(200), level(200)}
                                  : MixedPixel{0, level(200), level(100), level(255)};
        };
        EXPECT_EQ(reduced, (std::vector{shade(7), shade(8), shade(8), shade(8), shade(8), shade(0)}));
    }
}

TEST(MixedPicture, FilledHolesFeedTheNextOnlyInInks)
{
    ServeHost([] { return 0; });
    for (const bool rgb : {true, false}) {
        std::vector<MixedPixel> pixels(7);
        MixedClearRows(RowOf(pixels, rgb), 0, 1);
        // What counts as a hole depends on the kind of color, so the value is taken from a cleared
        // row.
        const MixedPixel empty = pixels[0];
        pixels[0] = {200, 100, 50, 0};
        ASSERT_TRUE(MixedFillHoles(RowOf(pixels, rgb)));
        // Filled pixels come out one level below their source. In RGB the fill reaches the fourth
        // neighbor and leaves the fifth empty; in inks it goes on, as filled pixels serve as
        // sources.
        EXPECT_EQ(pixels[rgb ? 4 : 1], (MixedPixel{uint8_t(rgb ? 0 : 199), 99, 49, 0}));
        EXPECT_EQ(pixels[5] == empty, rgb);
    }
}

TEST(MixedPicture, HolesAreFilledNoFurtherOnceTheUserHasCancelled)
{
    ServeHost([] { return 1; });
    std::vector<MixedPixel> pixels(7);
    pixels[0] = {200, 100, 50, 0};
    const std::vector<MixedPixel> before = pixels;
    EXPECT_FALSE(MixedFillHoles(RowOf(pixels, true)));
    EXPECT_EQ(pixels, before);
}

} // namespace
