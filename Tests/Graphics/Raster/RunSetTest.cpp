/*
 * Checks run sets by comparing them with the plain pixel readers: intersections, shared copies,
 * row lookup, moves and mapped rectangles. Random stars give sets of spans, while bitmaps and
 * alpha maps are laid out by hand in blocks of words. The random seeds are fixed, so a failure
 * comes back in the same round on the next run.
 */
#include "Graphics/Raster/RunSet.h"

#include "Tests/Graphics/Raster/Drawing.h"
#include "Tests/Graphics/Raster/RunPixels.h"

#include <gtest/gtest.h>

#include <cstring>
#include <random>
#include <vector>

namespace {

// Reaches at least 7 pixels past the shapes of these tests on each side, so that stray pixels
// outside them are seen too.
constexpr PVXRect16 kPart = {-8, -8, 48, 48};

// A run array of any kind in a block of its own.
using Block = std::vector<uint32_t>;

// The block owns the memory, so the reference is valid only while the block lives and keeps its
// size. Words rather than bytes keep the header aligned.
PVXRunArray& RunsIn(Block& block)
{
    return *reinterpret_cast<PVXRunArray*>(block.data());
}

Block BitmapOf(const PVXRect16& bounds, std::mt19937& random)
{
    // Rows are padded to whole words: a width of 33 takes 8 bytes, a width of 32 takes 4.
    const int rowBytes = (bounds.Width() + 31) / 32 * 4;
    Block block(sizeof(PVXRunArray) / 4 + size_t(rowBytes * bounds.Height() / 4));
    // Fills the padding with random bits as well, so that code which reads past the width gives
    // wrong pixels. The header is written over the start afterwards.
    for (uint32_t& word : block)
        word = uint32_t(random());
    PVXRunArray& runs = RunsIn(block);
    runs = {kBitmapRuns, bounds, int32_t(block.size() * 4), rowBytes};
    return block;
}

Block AlphaOf(const PVXRect16& bounds, std::mt19937& random)
{
    Block block(kAlphaHeaderSize / 4 + size_t(bounds.Width() * bounds.Height() + 3) / 4 + 1);
    for (uint32_t& word : block)
        word = uint32_t(random());
    PVXRunArray& runs = RunsIn(block);
    runs.kind = kAlphaRuns;
    runs.bounds = bounds;
    // Alpha rows have one byte for each pixel and no padding, unlike the bitmap rows.
    runs.size = kAlphaHeaderSize + bounds.Width() * bounds.Height();
    return block;
}

// Extends HasPixel to alpha maps, where a pixel counts from 128, about half covered, upward.
bool Has(const PVXRunArray& runs, int x, int y)
{
    if (runs.kind != kAlphaRuns)
        return HasPixel(runs, x, y);
    const PVXRect16& b = runs.bounds;
    return x >= b.x0 && x < b.x1 && y >= b.y0 && y < b.y1 && runs.Alpha()[(y - b.y0) * b.Width() + x - b.x0] >= 128;
}

void DrawStar(Drawing& drawing, std::mt19937& random)
{
    std::vector<PVXPoint> corners;
    // Corners fall anywhere in a square of 40 pixels, fractions included, and with nine of them
    // the edges tend to cross, so the two fill rules can differ.
    for (int i = 0; i < 9; ++i)
        corners.push_back({Fixed(random() % (40 * kFixedOne)), Fixed(random() % (40 * kFixedOne))});
    drawing.Polygon(corners);
}

} // namespace

TEST(RunSet, IntersectsSetsOfEveryKind)
{
    std::mt19937 random(11);
    for (int round = 0; round < 60; ++round) {
        // Two drawings, since a second fill in one of them would replace the runs that the list
        // below points to.
        Drawing first, second;
        DrawStar(first, random);
        DrawStar(second, random);
        PVXRunArray rectangle;
        rectangle.SetRectangle({int16_t(random() % 20), int16_t(random() % 20), int16_t(20 + random() % 20), 33});
        // One bitmap is a bit wider than a word and the other exactly a word, with a negative left
        // edge; so their bits do not line up.
        Block bitmap = BitmapOf({3, 5, 36, 30}, random), otherBitmap = BitmapOf({-3, 1, 29, 41}, random);
        Block alpha = AlphaOf({5, 2, 33, 37}, random);
        const PVXRunArray* const sets[] = {&first.Fill(kEvenOdd), &second.Fill(kNonZero), &rectangle,
                                           &RunsIn(bitmap),       &RunsIn(otherBitmap),   &RunsIn(alpha)};
        TestMemory memory;
        {
            PVXRunSet result(memory);
            // Each pair is tried in both orders, and each set with itself.
            for (const PVXRunArray* a : sets) {
                for (const PVXRunArray* b : sets) {
                    ASSERT_TRUE(result.Set(*a) && result.Intersect(*b));
                    ASSERT_EQ(RowFault(result.Runs()), "");
                    for (int y = kPart.y0; y < kPart.y1; ++y) {
                        for (int x = kPart.x0; x < kPart.x1; ++x)
                            ASSERT_EQ(Has(result.Runs(), x, y), Has(*a, x, y) && Has(*b, x, y))
                                << a->kind << " and " << b->kind << " at " << x << ", " << y;
                    }
                    // Left and top go up to 29 while right and bottom start at 6, so some
                    // rectangles are empty, and those must meet nothing.
                    const PVXRect16 small = {int16_t(random() % 30), int16_t(random() % 30), int16_t(random() % 30 + 6),
                                             int16_t(random() % 30 + 6)};
                    const std::string pixels = small.IsEmpty() ? "" : PixelsOf(result.Runs(), small);
                    ASSERT_EQ(RunsMeetRect(result.Runs(), small), pixels.find('#') != std::string::npos);
                }
            }
        }
        EXPECT_EQ(memory.blocks, 0);
    }
}

TEST(RunSet, CopiesShareTheirRunsUntilOneChanges)
{
    std::mt19937 random(2);
    Drawing drawing;
    DrawStar(drawing, random);
    drawing.Fill(kEvenOdd);
    const std::string before = PixelsOf(drawing.runs.Runs(), kPart);
    const int allocs = drawing.memory.allocs;
    {
        PVXRunSet copy(drawing.runs), second(copy);
        // Copying a set takes no memory.
        EXPECT_EQ(drawing.memory.allocs, allocs);
        EXPECT_TRUE(copy.Intersect(PVXRunSet(drawing.memory, {10, 10, 20, 20})));
        EXPECT_EQ(PixelsOf(drawing.runs.Runs(), kPart), before);
        drawing.path.NewPath();
        // Filling the emptied path replaces the runs in the drawing, while the copies must keep
        // the old ones.
        drawing.Fill(kEvenOdd);
        EXPECT_TRUE(drawing.runs.IsEmpty());
        EXPECT_EQ(PixelsOf(second.Runs(), kPart), before);
        // Inside the rectangle the intersection has left the star as it was.
        EXPECT_EQ(PixelsOf(copy.Runs(), {10, 10, 20, 20}), PixelsOf(second.Runs(), {10, 10, 20, 20}));
    }
    PVXRunSet invalid(drawing.runs);
    invalid.Invalidate();
    // A copy of an invalid set is invalid too, and intersecting with one fails. Afterwards the set
    // can still be given a new rectangle.
    EXPECT_FALSE(PVXRunSet(invalid).IsValid());
    EXPECT_FALSE(drawing.runs.Intersect(invalid));
    EXPECT_TRUE(drawing.runs.SetRectangle(kWholePlane));
}

TEST(RunSet, FindsRowsAndMovesWithItsRuns)
{
    std::mt19937 random(8);
    for (int round = 0; round < 50; ++round) {
        Drawing drawing;
        DrawStar(drawing, random);
        drawing.Fill(round % 2 ? kEvenOdd : kNonZero);
        const PVXRunArray& runs = drawing.runs.Runs();
        const int16_t* row = runs.SpanRows();
        // Walks the rows one after another, and the direct lookup must arrive at the very same
        // address.
        for (int y = runs.bounds.y0; y < runs.bounds.y1; ++y, row = NextRunRow(row))
            ASSERT_EQ(FindRunRow(runs, y), row);

        Block moved(size_t(runs.size + 3) / 4);
        // A run array holds no pointers into itself, so its bytes can be moved as they are; the
        // block is rounded up to whole words.
        std::memcpy(moved.data(), &runs, size_t(runs.size));
        ASSERT_TRUE(OffsetRuns(RunsIn(moved), 7, -5));
        const PVXRect16 there = {int16_t(kPart.x0 + 7), int16_t(kPart.y0 - 5), int16_t(kPart.x1 + 7),
                                 int16_t(kPart.y1 - 5)};
        EXPECT_EQ(PixelsOf(RunsIn(moved), there), PixelsOf(runs, kPart));
        // Every x is at least 7 by now, so this move would leave the 16-bit range. It is refused,
        // and no row may have moved.
        EXPECT_FALSE(OffsetRuns(RunsIn(moved), 32767, 0));
        EXPECT_EQ(PixelsOf(RunsIn(moved), there), PixelsOf(runs, kPart));
    }
}

TEST(RunSet, CoversAMappedRectangle)
{
    TestMemory memory;
    PVXRunSet runs(memory);
    PVXMatrix matrix;
    // x becomes 2x + 1 and y becomes 3y, so the right edge 4 goes to 9 and the bottom 5 to 15. The
    // result is still upright and needs no rows.
    PVXSetPVXMatrix(matrix, {2 * kFixedOne, 0, 0, 3 * kFixedOne, kFixedOne, 0});
    EXPECT_TRUE(runs.SetMappedRectangle({0, 0, 4, 5}, matrix));
    EXPECT_TRUE(runs.Runs().IsRectangle());
    EXPECT_EQ(runs.Bounds(), PVXRect16({1, 0, 9, 15}));
    PVXSetPVXMatrix(matrix, {kFixedOne, kFixedOne, -kFixedOne, kFixedOne, 3 * kFixedOne, 0}); // an eighth turn
    EXPECT_TRUE(runs.SetMappedRectangle({0, 0, 3, 3}, matrix));
    // The corners go to (3, 0), (6, 3), (3, 6) and (0, 3). At the middle of the top row the
    // diamond runs from 2.5 to 3.5, and only pixel 2 is set: a center on the left edge counts, one
    // on the right edge does not.
    EXPECT_EQ(PixelsOf(runs.Runs(), {0, 0, 7, 7}), "..#....\n"
                                                   ".###...\n"
                                                   "#####..\n"
                                                   "#####..\n"
                                                   ".###...\n"
                                                   "..#....\n"
                                                   ".......\n");
}
