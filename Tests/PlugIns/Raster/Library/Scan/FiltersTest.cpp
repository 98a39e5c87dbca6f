/*
 * Tests of how the pixel filters weigh runs, sample rows, crop windows and fields, and of how
 * sub-samples are placed and blended. The first tests feed a run builder by hand and read red
 * values back, so that a weight shows as a number. The others draw whole pictures through Stage
 * and compare pixels, mostly between filters or between a whole picture and a part of it. The last
 * one calls the sub-sample code directly, with samples whose colour is their own position.
 */
#include "PlugIns/Raster/Library/Scan/RunBuilder.h"
#include "PlugIns/Raster/Library/Scan/SubSamples.h"
#include "Tests/PlugIns/Raster/Library/Scan/Stage.h"

#include <gtest/gtest.h>

namespace {

// The red of the pixels, after runs over a blank row in the given sample row.
std::vector<int> Build(int filterType, int sampleRow, const std::vector<std::array<float, 3>>& runs)
{
    std::vector<NiPixel> row(6);
    NiPixel* start = row.data();
    RasterOutputDesc output = {.width = 6, .height = 1, .filterType = int16_t(filterType), .rows = &start};
    NiSampleGrid grid;
    grid.NiOutputDescInit(output);
    NiRunBuilder builder(grid, output);
    builder.Init();
    // Each sample row of the grid is begun and ended, the blank ones too, because one row of
    // pixels is the outcome of them all. Only sampleRow gets the runs, so the result shows the
    // weight of that row alone.
    for (int each = 0; each < grid.height; ++each) {
        builder.BeginRow(each);
        for (const auto& [x0, x1, red] : each == sampleRow ? runs : decltype(runs){})
            builder.Run({red, 0, 0, 1}, NiToFixed(x0), NiToFixed(x1));
        builder.NiFillRowEnd();
    }
    std::vector<int> reds;
    for (const NiPixel& pixel : row)
        reds.push_back(pixel.r);
    return reds;
}

TEST(RasterFilters, WeighRunsAlongTheRow)
{
    // With filter 1 the colour at the middle of a pixel decides. The middle of pixel 2 is 2.5,
    // which belongs to the run that starts there, and the middle of pixel 5 is 5.5, past the end
    // at 5.25, so it stays 0.
    EXPECT_EQ(Build(1, 0, {{0, 2.5f, 1}, {2.5f, 5.25f, 0.5f}}), (std::vector{255, 255, 127, 127, 127, 0}));
    // Filter 2 goes by the width covered: half of pixel 3 gives 127. In the next line a quarter of
    // pixel 5 gives 63, while the 0.97 of pixel 3 counts as the whole.
    EXPECT_EQ(Build(2, 0, {{3.25f, 3.75f, 1}}), (std::vector{0, 0, 0, 127, 0, 0}));
    EXPECT_EQ(Build(2, 0, {{3.03f, 5.25f, 1}}), (std::vector{0, 0, 0, 255, 255, 63}));
}

TEST(RasterFilters, WeighSampleRows)
{
    // The weights of one filter add up to 16 sixteenths, so full cover gives full colour. The
    // division drops the fraction: the middle row of filter 5 gives 4 * 255 / 16 = 63.
    const struct {
        int filterType;
        std::vector<int> sixteenths;
    } cases[] = {{3, {4, 8, 4}}, {4, {2, 6, 6, 2}}, {5, {1, 2, 3, 4, 3, 2, 1}}};
    for (const auto& c : cases)
        for (int row = 0; row < int(c.sixteenths.size()); ++row)
            EXPECT_EQ(Build(c.filterType, row, {{0, 6, 1}})[2], c.sixteenths[row] * 255 / 16) << c.filterType;
}

TEST(RasterFilters, RefuseWhatDoesNotFit)
{
    // The window is left, top, width and height. {5, 0, 4, 4} is refused since 5 + 4 exceeds the
    // width of 8. The greatest size depends on the filter too: filter 2 takes a width of 32767,
    // filter 8 refuses 8192.
    const struct {
        int width, height, filterType;
        std::array<int, 4> window;
        NiStatus status;
    } cases[] = {
        {8, 8, 0, {}, INVALID_FILTER_TYPE},
        {8, 8, 9, {}, INVALID_FILTER_TYPE},
        {8, 8, 2, {1, 1, 0, 4}, INVALID_CROP_WINDOW},
        {8, 8, 2, {5, 0, 4, 4}, INVALID_CROP_WINDOW},
        {8, 8, 2, {0, -1, 4, 4}, INVALID_CROP_WINDOW},
        {8, 8191, 5, {}, NI_OK},
        {8, 8192, 5, {}, INVALID_ARGUMENT},
        {8192, 8, 8, {}, INVALID_ARGUMENT},
        {32767, 8, 2, {}, NI_OK},
        {0, 8, 2, {}, INVALID_ARGUMENT},
    };
    for (const auto& c : cases) {
        Stage stage(c.width, c.height, c.filterType);
        // A window whose height is 0 stands for no crop, which is why the case of an empty window
        // has its zero in the width.
        if (c.window[3])
            stage.Crop(c.window[0], c.window[1], c.window[2], c.window[3]);
        ASSERT_EQ(stage.Open(), NiInCategory(c.status, RENDER_ERROR)) << c.width << " " << c.height;
        if (c.status)
            continue;
        stage.Add(stage.Rectangle(-1e5f, -1e5f, 1e5f, 1e5f));
        stage.Render();
        EXPECT_EQ(std::ranges::count(stage.pixels, Stage::kRed), c.width * c.height);
    }
}

void DrawPattern(Stage& stage)
{
    // ASSERT_EQ leaves only this function, so after a failure here the calling test still goes on
    // to its own checks.
    ASSERT_EQ(stage.Open(), NI_OK);
    stage.Add(stage.Polygon({{1, 1, 5}, {7, 15, 5}, {15, 3, 5}}));
    stage.Add(stage.Polygon({{-3, 6, 0}, {18, 13, 0}, {18, 4, 0}}, Stage::HalfBlue));
    ASSERT_EQ(stage.Render(), NI_OK);
}

TEST(RasterFilters, AllShowWhatLiesBehindGlassAlike)
{
    for (int filterType = 1; filterType <= 8; ++filterType) {
        Stage stage(16, 16, filterType);
        DrawPattern(stage);
        // Pixel (8, 7) lies in both triangles and mixes red and blue by halves. Pixel (15, 8) has
        // only the pane, over the white background, so its red is about half of 255 and its blue
        // stays full.
        const NiPixel overRed = stage.At(8, 7), overNothing = stage.At(15, 8);
        EXPECT_EQ(overRed, (NiPixel{127, 0, 127, 255})) << filterType;
        EXPECT_NEAR(overNothing.r, 128, 1) << filterType;
        EXPECT_GE(overNothing.b, 254) << filterType;
        EXPECT_EQ(stage.rowsReported.size(), 16u);
    }
}

TEST(RasterFilters, AWindowOrAFieldIsThatPartOfTheWholePicture)
{
    for (int filterType = 1; filterType <= 8; ++filterType) {
        Stage whole(16, 16, filterType), window(16, 16, filterType), odd(16, 16, filterType);
        window.Crop(3, 5, 8, 6);
        odd.output.flags = OUTPUT_ODD_FIELD;
        for (Stage* stage : {&whole, &window, &odd})
            DrawPattern(*stage);
        // Rows are reported counting from 1, while the window counts from 0: top 5 and height 6
        // give 6 to 11. The odd field has rows 1, 3, 5 and so on counted from 0, reported as 2, 4,
        // 6.
        EXPECT_EQ(window.rowsReported, (std::vector{6, 7, 8, 9, 10, 11}));
        EXPECT_EQ(odd.rowsReported, (std::vector{2, 4, 6, 8, 10, 12, 14, 16}));
        for (int i = 0; i < 16 * 16; ++i) {
            const int x = i % 16, y = i / 16;
            const bool inWindow = x >= 3 && x < 11 && y >= 5 && y < 11;
            // The pixel buffer keeps the size and the places of the whole picture, so the same
            // index fits both, and what is outside the part must keep its white.
            ASSERT_EQ(window.pixels[i], inWindow ? whole.pixels[i] : Stage::kWhite) << filterType << " " << i;
            ASSERT_EQ(odd.pixels[i], y % 2 ? whole.pixels[i] : Stage::kWhite) << filterType << " " << i;
        }
    }
}

TEST(RasterFilters, ShadeMoreSamplesOnlyWhereColoursDiffer)
{
    // Red is no sample of its own, green one, white six or more.
    const auto levelAt = [](const char* options, float redAtTheRight) {
        Stage stage(8, 8, 8);
        stage.Open(options);
        stage.renderer->SetAttributes(Stage::Descriptors{"trueGouraudR"});
        // Six floats make a vertex, three of position and three of colour. Red runs from 0.1 at x
        // = -1 to redAtTheRight at x = 9, so a value of 1 there means a rise of 0.09 a pixel.
        stage.Add(stage.Polygon(
            {-1, -1, 0, 0.1f, 0, 0, -1, 9, 0, 0.1f, 0, 0, 9, 9, 0, redAtTheRight, 0, 0, 9, -1, 0, redAtTheRight, 0, 0},
            6, 0, 0));
        stage.Render();
        return stage.At(3, 4);
    };
    EXPECT_EQ(levelAt("flags=256", 0.11f), Stage::kGreen);
    EXPECT_EQ(levelAt("flags=256", 1), Stage::kWhite);
    EXPECT_EQ(levelAt("flags=256 aaaContrastTolerance=0.5", 1), Stage::kGreen);
    EXPECT_EQ(levelAt("flags=768", 1), Stage::kGreen);
}

TEST(RasterFilters, PlaceAndBlendSubSamples)
{
    // A place is the middle of the pixel, moved into the piece if it lies outside: 2.5 becomes
    // 2.75 in the first case, and 2.25 ends the second. With rays, edges count 1 and middles 2 in
    // halves, so the first pixel gives (2 * 0.5 + 1) / 3. In quarters the weights are 1, 2 and 4,
    // and the last pixel gives (1 + 2 * 1.25 + 4 * 1.5) / 7 = 9.5 / 7.
    const struct {
        const char* what;
        int rayFilterType;
        NiNeeds mask;
        float x0, x1;
        std::vector<float> places, blended;
    } cases[] = {
        {"inside one pixel", 1, PROC_ACTIVE, 2.75f, 2.875f, {2.75f}, {2.75f}},
        {"parts at both ends", 1, PROC_ACTIVE, 0.25f, 2.25f, {0.5f, 1.5f, 2.25f}, {0.5f, 1.5f, 2.25f}},
        {"flat", 3, NEED_TRACE, 0, 10, {0.5f}, {0.5f}},
        {"no rays", 3, PROC_ACTIVE, 0, 2, {0.5f, 1.5f}, {0.5f, 1.5f}},
        {"halves", 2, PROC_ACTIVE | NEED_TRACE, 0.25f, 3, {0.5f, 1, 1, 1.5f, 2, 2.5f, 3}, {2 / 3.f, 1.5f, 2.5f}},
        {"quarters",
         3,
         PROC_ACTIVE | NEED_TRACE,
         0,
         1.75f,
         {0, 0.25f, 0.5f, 0.75f, 1, 1.5f, 1.25f, 1},
         {0.5f, 9.5f / 7}},
    };
    for (const auto& c : cases) {
        const NiSubSamples subSamples(c.rayFilterType);
        const NiPiece piece = {NiToFixed(c.x0), NiToFixed(c.x1)};
        NiFixed places[32];
        NiColorSample samples[32] = {};
        ASSERT_EQ(subSamples.Place(c.mask, piece, places), int(c.places.size())) << c.what;
        for (size_t i = 0; i < c.places.size(); ++i) {
            EXPECT_EQ(places[i], NiToFixed(c.places[i])) << c.what;
            // Since the colour of a sample is its place, the blended red tells which places were
            // taken and how much each counted.
            samples[i].color.r = c.places[i];
        }
        subSamples.NiFilterSubSamples(c.mask, piece, samples);
        for (size_t i = 0; i < c.blended.size(); ++i)
            EXPECT_FLOAT_EQ(samples[i].color.r, c.blended[i]) << c.what;
    }
}

} // namespace
