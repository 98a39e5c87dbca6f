/*
 * Checks the transfer of pixels between pictures of 1 and 32 bits, and the scrolling of a window's
 * surface. A test fills small canvases, makes one or more calls, and compares the target with a
 * picture written by hand or worked out pixel by pixel. As text, # stands for a black pixel and a
 * dot for a white one. Where pictures are filled at random the seeds are fixed, so a failing round
 * comes back in the next run.
 */
#include "Tests/Platform/Gdi/Canvas.h"

#include <gtest/gtest.h>
#include <random>

TEST(Blits, CombineSourceAndTarget)
{
    const struct {
        // Black is 0 and white is all ones, so the pictures follow from the bits. SRCPAINT leaves
        // black where both are black, which is column 3. SRCINVERT gives black where both are
        // equal, columns 0 and 3. MERGEPAINT joins the target with the inverted source, so black
        // remains where the target is black and the source white, column 2.
        uint32_t operation;
        const char* result; // of target ..## and source .#.#
    } cases[] = {{SRCCOPY, ".#.#\n"},   {SRCPAINT, "...#\n"},   {SRCAND, ".###\n"},
                 {SRCINVERT, "#..#\n"}, {NOTSRCCOPY, "#.#.\n"}, {MERGEPAINT, "..#.\n"}};
    for (int32_t sourceDepth : {1, 32})
        for (int32_t targetDepth : {1, 32})
            for (const auto& c : cases) {
                Canvas target(4, 1, targetDepth), source(4, 1, sourceDepth);
                for (int32_t x : {2, 3})
                    SetPixel(target.dc, x, 0, 0);
                for (int32_t x : {1, 3})
                    SetPixel(source.dc, x, 0, 0);
                EXPECT_TRUE(BitBlt(target.dc, 0, 0, 4, 1, source.dc, 0, 0, c.operation));
                EXPECT_EQ(target.Text(), c.result) << std::hex << c.operation << sourceDepth << targetDepth;
            }
    Canvas canvas(1, 1);
    EXPECT_FALSE(BitBlt(canvas.dc, 0, 0, 1, 1, canvas.dc, 0, 0, 0xF0)) << "needs a brush";
}

TEST(Blits, MixDepthsByTheMonochromeRule)
{
    // The two colours differ from black and white, so a transfer that ignored the context's
    // colours would show.
    constexpr GdiColor kRed = MakeColor(255, 0, 0), kBlue = MakeColor(0, 0, 255);
    Canvas color(3, 1), bits(3, 1, 1);
    SetPixel(bits.dc, 1, 0, 0);
    SetTextColor(color.dc, kRed);
    SetBkColor(color.dc, kBlue);
    // The colours come from the context of the 32-bit target. The bits are 1 0 1, so the outcome
    // is blue, red, blue.
    BitBlt(color.dc, 0, 0, 3, 1, bits.dc, 0, 0, SRCCOPY);
    EXPECT_EQ(color.Pixels(), (std::vector<uint32_t>{0x0000FF, 0xFF0000, 0x0000FF})) << "0 is text, 1 background";

    // The picture is now blue, red, white, and its background colour is still blue. Blue alone
    // becomes 1, hence one dot and two #.
    SetPixel(color.dc, 2, 0, kWhite);
    BitBlt(bits.dc, 0, 0, 3, 1, color.dc, 0, 0, SRCCOPY);
    EXPECT_EQ(bits.Text(), ".##\n") << "the source's background becomes 1, white is nothing special";

    // The first colour has a mean of about 126.7, just under half of 255, and the second one of
    // 128, just above. SetPixel returns the colour that was really stored, not the one asked for.
    for (const auto& [drawn, seen] : {std::pair{MakeColor(120, 130, 130), 0u}, {MakeColor(128, 128, 128), kWhite}}) {
        EXPECT_EQ(SetPixel(bits.dc, 1, 0, drawn), seen);
        EXPECT_EQ(bits.PixelAt(1, 0), seen) << "the nearer of black and white";
    }
}

TEST(Blits, ABrushOnBlackAndWhiteIsAsLightAsItsColour)
{
    const PixelRect all = {0, 0, 16, 16};
    // The square has 256 pixels, so a gray of 64 must leave 64 of them white, a quarter. Full
    // white is 255 but has to fill all 256.
    for (const auto& [gray, whites] : {std::pair{0, 0}, {64, 64}, {128, 128}, {192, 192}, {255, 256}}) {
        Canvas bits(16, 16, 1);
        bits.Scatter(gray);
        const BrushHandle brush = CreateSolidBrush(MakeColor(gray, gray, gray));
        FillRect(bits.dc, &all, brush);
        DeleteObject(brush);
        EXPECT_EQ(std::ranges::count(bits.Pixels(), kWhite), whites) << gray;
    }
}

// Whole bytes that change nothing are passed over.
TEST(Blits, LayAFewBitsOverAPictureWhereverTheyLie)
{
    constexpr int32_t kWidth = 40;
    // White under SRCAND and black under SRCINVERT leave the target as it is, so the ground has no
    // effect and just the marked pixel counts.
    for (const auto& [operation, ground] : {std::pair{SRCAND, kWhite}, {SRCINVERT, 0u}})
        for (int32_t mark = 0; mark < kWidth; ++mark)
            for (int32_t shift = -9; shift <= 9; ++shift) {
                Canvas picture(kWidth, 1), bits(kWidth, 1, 1);
                picture.Scatter(mark);
                for (int32_t x = 0; x < kWidth; ++x)
                    SetPixel(bits.dc, x, 0, x == mark ? ground ^ kWhite : ground);
                auto expected = picture.Pixels();
                // A mark pushed over the edge changes nothing: mark 2 with shift -5 would land at
                // -3. Otherwise the pixel turns black under SRCAND and is inverted under
                // SRCINVERT.
                if (const int32_t x = mark + shift; x >= 0 && x < kWidth)
                    expected[x] = operation == SRCAND ? 0 : expected[x] ^ kWhite;
                BitBlt(picture.dc, shift, 0, kWidth, 1, bits.dc, 0, 0, operation);
                ASSERT_EQ(picture.Pixels(), expected) << mark << ' ' << shift;
            }
}

// Through whatever bytes, pieces of the clip and directions, within one picture too.
TEST(Blits, CopyLikePixelByPixel)
{
    std::mt19937 random(9);
    const auto below = [&](int32_t limit) { return static_cast<int32_t>(random() % limit); };
    constexpr int32_t kWidth = 37, kHeight = 13;
    for (int round = 0; round < 4000; ++round) {
        const int32_t depth = random() % 2 ? 1 : 32;
        Canvas source(kWidth, kHeight, depth), target(kWidth, kHeight, depth);
        source.Scatter(round);
        target.Scatter(round + 1);
        const bool isOne = random() % 2;
        // Source and target may be the same canvas. The two areas can then overlap in any
        // direction.
        const Canvas& from = isOne ? target : source;
        const PixelRegion first(RectAt({below(kWidth), below(kHeight)}, {below(kWidth), below(kHeight)}));
        PixelRegion clip = PixelRect{0, 0, kWidth, kHeight};
        // The clip is the whole picture less a random rectangle, so it often consists of several
        // pieces.
        clip.Subtract(first);
        const RegionHandle region = CreateRegion(clip);
        SelectClipRgn(target.dc, region);
        // The region may go at once, because the context clips with its own copy.
        DeleteObject(region);

        // The ranges reach past all edges: x runs from -9 to 40 in a picture 37 wide, and width or
        // height may be 0, which must draw nothing.
        const int32_t x = below(50) - 9, y = below(20) - 5, width = below(40), height = below(15),
                      sourceX = below(50) - 9, sourceY = below(20) - 5;
        const uint32_t operation = random() % 2 ? SRCCOPY : SRCINVERT;
        // Taken before the transfer, since within one picture a pixel must arrive as it was before
        // the call, not as already overwritten.
        const auto sources = from.Pixels();
        auto expected = target.Pixels();
        for (int32_t row = 0; row < height; ++row)
            for (int32_t column = 0; column < width; ++column) {
                const PixelPoint to = {x + column, y + row}, at = {sourceX + column, sourceY + row};
                // A target pixel whose source lies outside the picture keeps its value. The clip
                // lies within the picture, so this check also keeps the index below in range.
                if (!clip.Contains(to) || !PixelRect{0, 0, kWidth, kHeight}.Contains(at))
                    continue;
                uint32_t& pixel = expected[to.y * kWidth + to.x];
                const uint32_t value = sources[at.y * kWidth + at.x];
                pixel = operation == SRCCOPY ? value : pixel ^ value;
            }
        BitBlt(target.dc, x, y, width, height, from.dc, sourceX, sourceY, operation);
        ASSERT_EQ(target.Pixels(), expected) << round;
    }
}

TEST(Blits, StretchAndMirror)
{
    for (int32_t depth : {1, 32}) {
        Canvas source(3, 1, depth), target(6, 2, depth);
        SetPixel(source.dc, 0, 0, 0);
        StretchBlt(target.dc, 0, 0, 6, 2, source.dc, 0, 0, 3, 1, SRCCOPY);
        EXPECT_EQ(target.Text(), "##....\n##....\n");
        // A width of -3 starting at 3 reads the same three columns from right to left. The black
        // pixel comes last and fills columns 4 and 5, in row 1 alone.
        StretchBlt(target.dc, 0, 1, 6, 1, source.dc, 3, 0, -3, 1, SRCCOPY);
        EXPECT_EQ(target.Text(), "##....\n....##\n");
        // Shrinking by half brings the mirrored row back to three pixels, with the black one now
        // on the right.
        StretchBlt(source.dc, 0, 0, 3, 1, target.dc, 0, 1, 6, 1, SRCCOPY);
        EXPECT_EQ(source.Text(), "..#\n");
    }
}

TEST(ScrollDC, TellsWhatMustBePainted)
{
    const auto surface = std::make_shared<Surface>(PixelSize{10, 4});
    for (int32_t x = 0; x < 10; ++x)
        for (int32_t y = 0; y < 4; ++y)
            surface->Row(y)[x] = x;
    // A window from 1 to 10, of which another one covers column 5.
    PixelRegion visible = PixelRect{1, 0, 10, 4};
    // Column 5 of the surface belongs to another window: it may be neither read nor written.
    visible.Subtract(PixelRect{5, 0, 6, 4});
    const DeviceContext dc = CreateSurfaceContext({surface, {1, 0}, {9, 4}, visible});
    // The moved origin affects rectangles passed in, but not the region that comes back.
    SetWindowOrgEx(dc, 100, 50, nullptr);

    const RegionHandle uncovered = CreateRectRgn(0, 0, 0, 0);
    ASSERT_TRUE(ScrollDC(dc, -2, 0, nullptr, uncovered));
    // Surface column 1 gets 3 and column 2 gets 4. Column 3 would need the covered column 5 and
    // columns 8 and 9 would need what lies beyond the edge, so they keep their values and are
    // reported. In the window, which begins at column 1, they are 2, 7 and 8.
    EXPECT_EQ(std::vector<uint32_t>(surface->Row(2), surface->Row(2) + 10),
              (std::vector<uint32_t>{0, 3, 4, 3, 6, 5, 8, 9, 8, 9}));
    PixelRegion expected = PixelRect{2, 0, 3, 4};
    expected.Add(PixelRect{7, 0, 9, 4});
    EXPECT_TRUE(RegionOf(uncovered) == expected) << "measured from the window's corner";

    // Less the origin this is 2, 1, 4, 3. Moving it down by one uncovers its top row, and the
    // region's former content is replaced.
    const PixelRect part = {102, 51, 104, 53};
    ASSERT_TRUE(ScrollDC(dc, 0, 1, &part, uncovered));
    EXPECT_TRUE(RegionOf(uncovered) == (PixelRect{2, 1, 4, 2}));
    // Nothing visible can move this far, so the uncovered part spans the window.
    ASSERT_TRUE(ScrollDC(dc, 100, 0, nullptr, uncovered));
    EXPECT_EQ(RegionOf(uncovered).Bounds(), (PixelRect{0, 0, 9, 4}));
    DeleteDC(dc);
}
