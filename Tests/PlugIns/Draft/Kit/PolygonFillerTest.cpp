/*
 * Fills a small image with triangles and polygons and counts the pixels of each colour, since
 * exact counts reveal gaps, overlaps and lost lines. The fixture's constructor begins an image,
 * Add and AddPolygon collect vertices and shapes, and nothing is painted before Draw. Draw also
 * checks the guard pixel behind each row, so every test that draws notices writing beyond the
 * width.
 */
#include "PlugIns/Draft/Kit/PolygonFiller.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <random>

namespace {

constexpr KitColor kBackground = 0x111111, kBeyond = 0xABCDEF, kRed = 0xFF0000, kBlue = 0x0000FF;

// Of several bands, and of rows that are no whole number of runs. Each has a pixel behind it that is not the image's.
class KitFilling : public testing::Test {
protected:
    static constexpr int32_t kWidth = 45, kHeight = 75;

    // The last number is the step from row to row, one more than the width because of the guard
    // pixel.
    KitFilling() { filler.Begin({pixels.data(), kWidth, kHeight, kWidth + 1}); }

    // Gives the index of the new vertex, as AddTriangle needs it. The texture's coordinates spread
    // it once over the whole image.
    uint32_t Add(float x, float y, float nearness = 0)
    {
        filler.AddVertex({x, y, {nearness, 1, 1, x / kWidth, y / kHeight}});
        return filler.VertexCount() - 1;
    }

    void AddPolygon(std::initializer_list<ZVPoint2D> outline, const KitLook& look, float nearness = 0)
    {
        // A polygon is told by its first vertex alone, so its corners have to be added in one go,
        // right before it.
        const uint32_t first = filler.VertexCount();
        for (const auto [x, y] : outline)
            Add(x, y, nearness);
        filler.AddPolygon(first, look);
    }

    void Draw()
    {
        filler.Draw(kBackground);
        // Fewer than 75 would mean that a guard pixel was painted over, more that some pixel of
        // the image got neither a shape nor the background.
        EXPECT_EQ(Count(kBeyond), kHeight);
    }

    int Count(KitColor color) const { return static_cast<int>(std::ranges::count(pixels, color)); }

    const KitLook red = {.color = kRed, .isFilled = true, .texture = nullptr};
    const KitLook blue = {.color = kBlue, .isFilled = true, .texture = nullptr};
    std::vector<KitColor> pixels = std::vector((kWidth + 1) * kHeight, kBeyond);
    PolygonFiller filler;
};

TEST_F(KitFilling, TrianglesAndPolygonsThatShareEdgesLeaveNoGap)
{
    constexpr uint32_t kSide = 14;
    constexpr float kStep = 8;
    std::mt19937 random(1);
    std::vector<ZVPoint2D> grid;
    const auto place = [&](uint32_t line) { return line * kStep - 10 + random() % 8 * 0.5f; }; // often on a middle
    for (uint32_t i = 0; i < kSide * kSide; ++i) {
        grid.push_back({place(i % kSide), place(i / kSide)});
        Add(grid[i].x, grid[i].y);
    }
    for (uint32_t i = kSide; i < kSide * kSide; ++i) {
        // The first point of a row has no neighbour to its left; i - 1 would be the end of the row
        // before.
        if (i % kSide == 0)
            continue;
        // Each cell is cut in two. The triangle uses the grid's own vertices and the polygon
        // copies of them, so their common edge agrees by its place and not by its indices.
        filler.AddTriangle({i, i - 1, i - kSide}, red);
        AddPolygon({grid[i - 1], grid[i - kSide], grid[i - kSide - 1]}, blue);
    }
    Draw();
    // A gap would show the background and be lacking in this sum.
    EXPECT_EQ(Count(kRed) + Count(kBlue), kWidth * kHeight);
    EXPECT_NEAR(Count(kRed), Count(kBlue), kWidth * kHeight / 10);
}

TEST_F(KitFilling, ABridgeLeadsToAHole)
{
    // The outline returns to its start at 5, 5, crosses to the hole, goes round it and closes
    // along the same way. That bridge is walked in both directions and must not change a pixel, so
    // 2275 - 200 = 2075 are left.
    AddPolygon({{5, 5}, {40, 5}, {40, 70}, {5, 70}, {5, 5}, {10, 20}, {20, 20}, {20, 40}, {10, 40}, {10, 20}}, red);
    Draw();
    EXPECT_EQ(Count(kRed), 35 * 65 - 10 * 20);
}

TEST_F(KitFilling, WhatIsBehindShowsOnlyThroughTexelsWithoutPaint)
{
    const auto texture = std::make_shared<KitTexture>();
    // The first two fifths of the rows in each version are red, whichever version is chosen for
    // drawing. The other texels stay as they are made, without paint.
    for (size_t version = 0; version < SheetAxis::kVersions; ++version) {
        const auto [start, size] = KitTexture::kAxis.At(version);
        std::fill_n(&texture->texels[start * KitTexture::kSheetSide], size * 2 / 5 * KitTexture::kSheetSide,
                    KitTexture::TexelOf(255, 0, 0));
    }
    // Unlike the other looks here, it doesn't set isFilled, so blue can show where there is no
    // paint.
    const KitLook upperPart = {.texture = texture};
    // The nearer polygon comes first, so the order of adding alone would let blue cover it.
    for (const float nearness : {2, 1})
        AddPolygon({{0, 0}, {kWidth, 0}, {kWidth, kHeight}, {0, kHeight}}, nearness == 2 ? upperPart : blue, nearness);
    Draw();
    // Two fifths are 1350 pixels, or 30 rows; one row more or less is allowed, as the painted part
    // ends on a whole texel row.
    EXPECT_NEAR(Count(kRed), kWidth * kHeight * 2 / 5, kWidth);
    EXPECT_EQ(Count(kRed) + Count(kBlue), kWidth * kHeight);
}

// A row of pixels that passes one over would be lacking in some part of the image.
TEST_F(KitFilling, LinesOfATexelAreAPixelWideWhereverTheyLie)
{
    constexpr int32_t kTexelsApart = 50;
    ArtPicture lines = {KitTexture::kSide, KitTexture::kSide, {}};
    // One row of texels in 50 is red, beginning with row 20.
    for (int32_t i = 0; i < KitTexture::kSide * KitTexture::kSide; ++i)
        lines.pixels.push_back({0, static_cast<uint8_t>(i / KitTexture::kSide % kTexelsApart == 20 ? 255 : 0), 0, 0});
    const auto texture = std::make_shared<KitTexture>();
    // DrawSheet makes the smaller versions too, so the lines are there whichever version the
    // filler takes.
    std::vector<ArtPicture::Pixel> sheet(texture->texels.size());
    DrawSheet(lines, sheet.data());
    std::ranges::transform(sheet, texture->texels.begin(),
                           [](const auto& pixel) { return KitTexture::TexelOf(pixel[1], 0, 0); });
    const KitLook lined = {.isFilled = true, .texture = texture};
    // Both the top and the bottom edge fall by slant from left to right, so every column is 75 -
    // slant high and the lines cross the rows of pixels at ever different places.
    for (float slant = 0; slant < 10; slant += 0.7f) {
        // Starts over with no vertices, which is why the polygon below begins at vertex 0.
        filler.Begin({pixels.data(), kWidth, kHeight, kWidth + 1});
        for (const auto& [x, y, v] :
             {std::array{0.f, 0.f, 0.f}, {kWidth, slant, 0}, {kWidth, kHeight, 1}, {0, kHeight - slant, 1}})
            filler.AddVertex({x, y, {0, 1, 1, x / kWidth, v}});
        filler.AddPolygon(0, lined);
        Draw();
        // Five lines of one pixel in each of 45 columns make 225.
        EXPECT_NEAR(Count(kRed), 5 * kWidth, 5) << slant;
    }
}

TEST_F(KitFilling, PlacesThatAreFarOrNoNumbersStayWithinTheImage)
{
    KitLook textured = {.isFilled = true, .texture = std::make_unique<KitTexture>()};
    // Ordinary places are among them, so that shapes with only some bad corners occur as well.
    const float places[] = {NAN, INFINITY, -INFINITY, 1e30f, -1e30f, 1e9f, 0, 20, kWidth, kHeight};
    std::mt19937 random(1);
    const auto any = [&] { return places[random() % std::size(places)]; };
    for (int i = 0; i < 2000; ++i) {
        filler.AddTriangle({Add(any(), any()), Add(any(), any()), Add(any(), any())}, textured);
        AddPolygon({{any(), any()}, {any(), any()}, {any(), any()}, {any(), any()}}, textured);
    }
    // Which colours appear is left open; what counts is that the guard pixels are untouched.
    Draw();
}

} // namespace
