/*
 * Checks compound art, several contours painted as one area with holes: its shared paint,
 * clipping, masks, tiles, stroke outlines and the collecting of its parts. NewCompound builds the
 * input from squares, and results are compared as text from Describe or as pictures. For pictures,
 * Paint draws both the clipped art and the original, and Cut blanks the original outside the
 * region, so the two must agree cell by cell. In the text, braces stand for a compound and
 * parentheses for a group, with each path given by a corner. Tests with AllocationFault start over
 * with one more allocation allowed until nothing fails.
 */
#include "App/Art/Paths/ArtCompound.h"

#include "App/Art/Paint/Pattern.h"
#include "App/Geometry/Sweep/PathSet.h"
#include "App/PlanarMap/FaceRecordList.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/PagePort.h"
#include "Tests/App/Art/Shapes.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

// Squares, of which those with a negative size run the other way.
struct Square {
    // x and y are the corner with the lowest coordinates whatever the sign of size: {2, 2, -5}
    // covers 2 to 7 in both directions.
    float x, y, size;
};

// Contours keep the order of the list, which tests rely on when they read children by index. The
// contours and the compound get the same flags, and the caller owns the result.
ArtCompound* NewCompound(std::initializer_list<Square> squares, uint32_t flags = kArtFilled)
{
    ArtCompound* const compound = new ArtCompound;
    for (const Square& square : squares) {
        ArtPath* const contour = NewSquare(square.x, square.y, std::abs(square.size));
        if (square.size < 0)
            contour->path.Reverse();
        contour->SetFlags(flags);
        compound->AppendChild(contour);
    }
    compound->SetFlags(flags);
    return compound;
}

using Compound = std::unique_ptr<ArtCompound>;

// Gives the art a fill from the page's own table before drawing, so the index that it had is lost.
// Look at indexes before calling this.
std::string Paint(Art& art)
{
    PagePort page;
    art.SetAttrIndex(&page.table, page.table.AddForColor(ColorValue::Gray(0)), false);
    DrawMode mode = kDrawPaint;
    art.DrawToPort(page, page.table, mode, nullptr);
    return page.Painted();
}

// The picture without what lies outside the squares, the first without the others.
std::string Cut(std::string picture, std::initializer_list<Square> region)
{
    // Must match the size of the painted page. A row takes kSize + 1 characters, so the cell at x
    // = 2 in row 39 is character 1601.
    constexpr int kSize = 40;
    for (int row = 0; row < kSize; row++)
        for (int x = 0; x < kSize; x++) {
            // Row 0 is the top of the picture while y runs upwards, so row 39 holds y = 0.
            const int y = kSize - 1 - row;
            bool isOpen = false;
            // The last square that holds the cell decides, and only the first square opens it.
            // With {5, 5, 30} and {15, 15, 8}, the cell at 6,6 is open, while the one at 16,16 is
            // closed again by the second square. With an empty region each cell stays closed.
            for (const Square& square : region)
                if (x >= square.x && y >= square.y && x < square.x + square.size && y < square.y + square.size)
                    isOpen = &square == region.begin();
            if (!isOpen)
                picture[static_cast<std::size_t>(row * (kSize + 1) + x)] = '.';
        }
    return picture;
}

TEST(ArtCompound, HasOnePaintForAllContours)
{
    PaintAttributeTable table;
    const int32_t index = table.AddFillStroke(ColorValue::Gray(0), ColorValue::Gray(0), 2);
    const Compound compound(NewCompound({{0, 0, 10}, {2, 2, -5}}, 0));
    compound->SetAttrIndex(&table, index, true);
    EXPECT_EQ(compound->GetAttrIndex(), 0) << "it is not selected";
    compound->SetAttrIndex(&table, index, false);
    // A contour can have an index of its own, but the compound goes on answering its own and
    // collects no other.
    compound->children[0]->SetAttrIndex(nullptr, 7, false);
    EXPECT_EQ(compound->GetAttrIndex(), index);
    EXPECT_EQ(compound->flags, kArtPainted | kArtHasWidth);

    IntList indexes;
    compound->CollectAttrIndexes(indexes, false);
    EXPECT_EQ(indexes.Count(), 1);
    // The shift does reach the contours: the 7 becomes 10.
    compound->ShiftAttrIndexes(3, false);
    EXPECT_EQ(compound->GetAttrIndex(), index + 3);
    EXPECT_EQ(compound->children[0]->GetAttrIndex(), 10);
    // The cursor goes back to the start, where the one collected index is to be read. It dates
    // from before the shift, and it goes to the compound and its contours alike.
    indexes.SetCursor(0);
    compound->TakeAttrIndexes(&table, indexes, false);
    EXPECT_EQ(compound->children[1]->GetAttrIndex(), index);
    EXPECT_EQ(compound->flags & kArtPainted, kArtPainted);
}

// Clearing kArtCompoundMember deep takes it from the compound itself but not from its contours,
// although kArtFilled in the same call does go from them.
TEST(ArtCompound, ItsContoursStayMembers)
{
    const Compound compound(NewCompound({{0, 0, 10}}));
    compound->SetFlags(kArtCompoundMember);
    compound->ClearFlagsDeep(kArtCompoundMember);
    EXPECT_EQ(compound->flags & kArtCompoundMember, 0u);
    compound->ClearFlagsDeep(kArtCompoundMember | kArtFilled);
    EXPECT_EQ(compound->children[0]->flags & (kArtCompoundMember | kArtFilled), kArtCompoundMember);
}

TEST(ArtCompound, IsClippedLikeItsPicture)
{
    // The first square of a region is its outline, and the others are holes in it. In the first
    // case the hole from 10 to 20 reaches over the region's corner at 15,15, so it merges with the
    // outer border and a single path is left. In the second case the hole lies wholly inside the
    // region and remains a contour of a compound.
    const struct {
        const char* what;
        std::initializer_list<Square> squares;
        std::initializer_list<Square> region;
        int type; // of what is left, or 0
    } cases[] = {
        {"a hole cut", {{2, 2, 30}, {10, 10, -10}}, {{15, 15, 20}}, kTypeArtPath},
        {"a hole kept", {{2, 2, 30}, {10, 10, -10}}, {{5, 5, 30}}, kTypeArtCompound},
        {"a hole in each of two halves",
         {{2, 2, 30}, {5, 5, -4}, {25, 5, -4}},
         {{0, 0, 40}, {14, -1, 9}, {14, 5, 35}},
         0},
        {"inside a hole", {{2, 2, 30}, {10, 10, -20}}, {{15, 15, 5}}, 0},
        {"an island in a hole", {{2, 2, 30}, {6, 6, -20}, {10, 10, 10}}, {{12, 0, 30}}, kTypeArtCompound},
        {"two islands", {{2, 2, 10}, {20, 20, 10}}, {{5, 5, 20}}, kTypeArtCompound},
        {"a region with a hole", {{2, 2, 30}, {10, 10, -10}}, {{5, 5, 30}, {15, 15, 8}}, kTypeArtCompound},
        {"more contours than can be combined at once",
         {{2, 2, 36},
          {4, 4, -3},
          {10, 4, -3},
          {16, 4, -3},
          {22, 4, -3},
          {28, 4, -3},
          {4, 10, -3},
          {10, 10, -3},
          {16, 10, -3},
          {22, 10, -3},
          {28, 10, -3},
          {4, 16, -3},
          {10, 16, -3},
          {16, 16, -3},
          {22, 16, -3},
          {28, 16, -3}},
         {{5, 5, 30}},
         kTypeArtCompound},
    };
    for (const auto& c : cases)
        for (const bool reversed : {false, true}) {
            const Compound compound(NewCompound(c.squares));
            // With every contour reversed, holes still run against their outlines, so the same
            // picture is expected.
            if (reversed)
                for (Art* contour : compound->children)
                    static_cast<ArtPath*>(contour)->path.Reverse();
            // The set holds the region's outline and its holes, while the path below is the
            // outline alone.
            PathSet regionSet;
            for (const Square& square : c.region)
                regionSet.Add(FlattenPathToContour(
                    std::unique_ptr<ArtPath>(NewSquare(square.x, square.y, square.size))->path, kVertexOfRegion));
            const std::unique_ptr<ArtPath> outline(
                NewSquare(c.region.begin()->x, c.region.begin()->y, c.region.begin()->size));
            const std::unique_ptr<Art> clipped(compound->ClipToRegion(outline->path, &regionSet, nullptr, false));
            // Null means that nothing is left; the original cut to an empty region then stands in
            // as the blank picture.
            EXPECT_EQ(clipped ? Paint(*clipped) : Cut(Paint(*compound), {}), Cut(Paint(*compound), c.region)) << c.what;
            // A type of 0 switches this check off where something is left, as for the two halves,
            // where the picture alone decides. Where a type is given, a null result fails.
            EXPECT_EQ(clipped && c.type ? clipped->GetType() : 0, c.type) << c.what;
        }
}

// The line that painting adds crosses the other contour, which runs the other way.
TEST(ArtCompound, IsClippedLikeItsPictureWhereAContourIsOpen)
{
    const Compound compound(NewCompound({}));
    // The first contour ends at 3,14 and not at its start 25,37, so it is open; the second comes
    // back to 7,29.
    for (const char* contour : {"25 37 m 24 19 l 19 6 l 1 3 17 34 3 14 c", "7 29 m 14 11 l 18 34 l 7 29 l"})
        compound->AppendChild(NewPath(contour, kArtFilled));
    const Square region = {5, 5, 30};
    const std::unique_ptr<ArtPath> outline(NewSquare(region.x, region.y, region.size));
    const std::unique_ptr<Art> clipped(compound->ClipToRegion(outline->path, nullptr, nullptr, false));
    EXPECT_EQ(Paint(*clipped), Cut(Paint(*compound), {region}));
}

// Otherwise both of its contours would run along the region's border, and a fine line would show there.
TEST(ArtCompound, ARingIsCutAsOneArea)
{
    const struct {
        const char* what;
        const char* outline;
        uint32_t flags;
    } cases[] = {
        {"plain", "0 0 m 0 30 l 30 30 l 30 0 l 0 0 l", kArtFilled},
        {"with a loop at a corner", "0 -1 m 0 30 l 30 30 l 30 0 l -1 0 l 0 -1 l", kArtFilled},
        {"a mask", "0 0 m 0 30 l 30 30 l 30 0 l 0 0 l", kArtMask},
    };
    // The region begins at x = 15, in the middle of the hole from 10 to 20. What is left runs
    // around the hole as one open ring, a single contour. Cut one by one, outline and hole would
    // both have an edge on x = 15 between y = 10 and 20.
    const std::unique_ptr<ArtPath> region(NewSquare(15, -5, 40));
    for (const auto& c : cases) {
        const Compound ring(NewCompound({{10, 10, -10}}, c.flags));
        ring->AppendChild(NewPath(c.outline, c.flags));
        const std::unique_ptr<Art> clipped(ring->ClipToRegion(region->path, nullptr, nullptr, false));
        PtrList<Art> contours;
        // Counts paths at whatever depth they are, so it works for a single path and for a
        // compound.
        clipped->ForEachOfType([&contours](Art& contour) { return contours.Append(&contour); }, kTypeArtPath);
        EXPECT_EQ(contours.Count(), 1) << c.what;
    }
}

TEST(ArtCompound, BoundsDecideInRectangles)
{
    // The region that touches shares the corner 10,10 with the compound, which stays whole. The
    // one outside ends at x = 10, just where the compound begins, so nothing is left.
    const struct {
        const char* what;
        Square region;
        const char* clipped;
    } cases[] = {
        {"inside", {0, 0, 40}, "{10,10 12,12}"},
        {"touching a side", {10, 10, 20}, "{10,10 12,12}"},
        {"outside", {-30, 10, 40}, ""},
    };
    for (const auto& c : cases) {
        const Compound compound(NewCompound({{10, 10, 10}, {12, 12, -5}}));
        const std::unique_ptr<ArtPath> region(NewSquare(c.region.x, c.region.y, c.region.size));
        // Marks the square as a rectangle, so that comparing bounds is enough to decide.
        region->path.flags |= kPathRect;
        // A count is not negative, so starting from -1 shows that it is set even where the bounds
        // decide.
        int32_t crossings = -1;
        const std::unique_ptr<Art> clipped(compound->ClipToRegion(region->path, nullptr, &crossings, false));
        EXPECT_EQ(clipped ? Describe(*clipped) : "", c.clipped) << c.what;
        EXPECT_GE(crossings, 0) << c.what;
    }
}

TEST(ArtCompound, WhatIsCutFromLockedArtIsLocked)
{
    // The region cuts both squares at x = 5, so the lock is checked on newly made contours and not
    // on the originals.
    const std::unique_ptr<ArtPath> region(NewSquare(5, -5, 30));
    const Compound compound(NewCompound({{0, 0, 10}, {2, 2, -6}}));
    compound->SetFlagsDeep(kArtLocked);
    const std::unique_ptr<Art> clipped(compound->ClipToRegion(region->path, nullptr, nullptr, false));
    EXPECT_TRUE(clipped->IsLocked());
    EXPECT_EQ(clipped->TestFlagsDeep(kArtLocked), kFlagsEverywhere);
}

TEST(ArtCompound, StrokesAreCutByThemselves)
{
    const std::unique_ptr<ArtPath> region(NewSquare(5, -5, 30));
    // Cutting at x = 5 leaves pieces with their corners at 5,0 and 5,2. As strokes they are cut
    // one by one and come back in a group. With a fill they form one area, a single path from 5,0.
    // When lines are asked for, painted art is treated like stroked art, and the result has no
    // fill.
    const struct {
        const char* what;
        uint32_t flags;
        bool asLines;
        const char* clipped;
        uint32_t paint;
    } cases[] = {
        {"stroked only", kArtStroked, false, "(5,0 5,2)", kArtStroked},
        {"as lines", kArtPainted, true, "(5,0 5,2)", kArtStroked},
        {"filled too", kArtPainted, false, "5,0", kArtPainted},
    };
    for (const auto& c : cases) {
        const Compound compound(NewCompound({{0, 0, 10}, {2, 2, -6}}, c.flags));
        const std::unique_ptr<Art> clipped(compound->ClipToRegion(region->path, nullptr, nullptr, c.asLines));
        EXPECT_EQ(Describe(*clipped), c.clipped) << c.what;
        EXPECT_EQ(clipped->GetFlagsDeep() & kArtPainted, c.paint) << c.what;
    }
}

TEST(ArtCompound, PathCopiesAreOutlinesWithTheirHoles)
{
    // The hole at 2,2 comes before its outline, and the square at 22,2 runs the same way as the
    // one around it. Both still become the second contour of a compound, since it counts what
    // encloses them and not their order or direction. The square at 40,0 encloses nothing and
    // stays a plain path.
    const Compound compound(NewCompound({{2, 2, -5}, {0, 0, 10}, {20, 0, 10}, {22, 2, 4}, {40, 0, 9}}));
    ArtList copies;
    EXPECT_EQ(compound->CollectPathCopies(copies, 0), 0);
    EXPECT_EQ(Describe(copies), "{0,0 2,2} {20,0 22,2} 40,0");
    for (int i : {0, 1}) {
        const ArtList& contours = static_cast<ArtCompound*>(copies[i])->children;
        // Whichever way the contours ran before, in the copies the outline is clockwise and the
        // hole is not.
        EXPECT_TRUE(static_cast<ArtPath*>(contours[0])->path.IsClockwise());
        EXPECT_FALSE(static_cast<ArtPath*>(contours[1])->path.IsClockwise());
    }
    EXPECT_EQ(Describe(*compound), "{2,2 0,0 20,0 22,2 40,0}") << "the compound itself stays as it is";
}

TEST(ArtCompound, ItsLeavesAreOneCompound)
{
    for (int successes = 0;; successes++) {
        const Compound compound(NewCompound({{0, 0, 10}}));
        compound->AppendChild(NewCompound({{20, 0, 10}, {22, 2, -5}}, kArtStroked));
        compound->AppendChild(NewGroup({NewSquare(40, 0)}));
        compound->SetName("all");
        compound->attrIndex = 5;
        ArtList leaves;
        // Set up after the input is built, so the first allocation that it counts belongs to
        // CollectLeaves.
        AllocationFault fault(successes);
        const int answer = compound->CollectLeaves(leaves);
        if (!fault.Struck()) {
            EXPECT_EQ(Describe(leaves), "{0,0 20,0 22,2 40,0}");
            // The compound was made filled and the inner one stroked; the result carries both
            // flags.
            EXPECT_EQ(leaves[0]->flags, kArtPainted);
            EXPECT_EQ(leaves[0]->GetAttrIndex(), 5);
            EXPECT_STREQ(leaves[0]->GetName(), "all");
            break;
        }
        ASSERT_EQ(answer, 1) << successes;
        // One contour of its own, two of the inner compound and one in the group: after a failure
        // the four must still be in place.
        ASSERT_EQ(compound->CountLeaves(0, false), 4) << successes;
    }
}

TEST(ArtCompound, ItsFacesFollowTheMask)
{
    // The mask comes before the art in the list. Through a ring from 0 to 20 with a hole from 5 to
    // 15, the square from 2 to 7 shows only up to x = 5, still with its corner at 2,7. In the next
    // case the art's own hole, from 3 to 17, takes in the mask's hole, so a single hole at 3,3
    // remains.
    const struct {
        const char* what;
        std::initializer_list<Square> mask, art;
        const char* seen;
    } cases[] = {
        {"no mask", {}, {{0, 0, 10}, {2, 2, -5}, {20, 0, 10}}, "20,0 {0,0 2,2}"},
        {"through a ring", {{0, 0, 20}, {5, 5, -10}}, {{2, 7, 5}}, "2,7"},
        {"a ring through a ring", {{0, 0, 20}, {5, 5, -10}}, {{0, 0, 30}, {3, 3, -14}}, "{0,0 3,3}"},
        {"behind a mask without an inside", {{0, 0, 0}}, {{0, 0, 10}, {2, 2, -5}}, ""},
    };
    for (const auto& c : cases) {
        ArtList output;
        // No mask and a mask of size 0 are different cases: the first hides nothing, the second
        // everything.
        if (c.mask.size())
            output.Append(NewCompound(c.mask, kArtMask));
        ArtCompound* const art = NewCompound(c.art);
        // Only the compound is given the index, and each visible piece must take it over from
        // there.
        art->attrIndex = 5;
        output.Append(art);
        EXPECT_EQ(output.FlattenCollect(), 0);
        EXPECT_EQ(Describe(output), c.seen) << c.what;
        for (const Art* piece : output)
            EXPECT_EQ(piece->GetAttrIndex(), 5);
    }
}

// Paints with tiles of ten by ten, perhaps on a background.
int32_t AddTiles(PaintAttributeTable& table, bool withBackground)
{
    Pattern* const pattern = new Pattern("tiles");
    pattern->tileBounds = {0, 0, 10, 10};
    pattern->CreateArt();
    if (withBackground) {
        Art* const background = NewSquare(0, 0);
        background->SetFlags(kArtTileBackground);
        // The 9 lets the test tell the background from the figure, whose index is 0.
        background->SetAttrIndex(nullptr, 9, false);
        pattern->artwork->AppendChild(background);
    }
    pattern->artwork->AppendChild(NewSquare(1, 1, 2));
    ColorValue color = ColorValue::Gray(0);
    color.SetPattern(pattern);
    // Gives up the reference held since the pattern was made. This must come after SetPattern, as
    // the colour has to keep the pattern alive for Expand.
    pattern->Release();
    return table.AddForColor(color);
}

TEST(ArtCompound, TilesAreSeenThroughIt)
{
    // Tiles of 10 cover the square from 100 to 125 in three columns and three rows, the last ones
    // in part, hence nine figures from 101,1 to 121,21. Where the tile has a background, the
    // compound's own shape takes the place of that background square.
    const struct {
        const char* what;
        float size;
        bool withBackground;
        const char* expanded;
    } cases[] = {
        {"two and a half", 25, false,
         "({100,0M 105,5M}M (101,1) (101,11) (101,21) (111,1) (111,11) (111,21) (121,1) "
         "(121,11) (121,21))M"},
        {"one", 10, true, "({100,0M 105,5M}M {100,0 105,5} (101,1))M"},
    };
    for (const auto& c : cases) {
        PaintAttributeTable table;
        const Compound compound(NewCompound({{100, 0, c.size}, {105, 5, -3}}));
        bool changed = false;
        EXPECT_EQ(compound->Expand(table, changed), nullptr) << "without a pattern";
        EXPECT_FALSE(changed);
        compound->SetAttrIndex(&table, AddTiles(table, c.withBackground), false);
        const std::unique_ptr<Art> expanded(compound->Expand(table, changed));
        EXPECT_EQ(Describe(*expanded), c.expanded) << c.what;
        EXPECT_TRUE(changed);
        // The first child is the mask. The second is the background with its 9 or, without one,
        // the first tile.
        EXPECT_EQ(static_cast<ArtGroup&>(*expanded).children[1]->GetAttrIndex(), c.withBackground ? 9 : 0);
    }
}

TEST(ArtCompound, StrokesBecomeAreasOrStay)
{
    PaintAttributeTable table;
    const int32_t both = table.AddFillStroke(ColorValue::Gray(1), ColorValue::Gray(0), 2);
    for (int successes = 0;; successes++) {
        const Compound compound(NewCompound({{0, 0, 20}, {5, 5, -10}}, 0));
        compound->SetAttrIndex(&table, both, false);
        // Counted with the compound already made, so a failed call must come back to exactly this
        // number.
        const unsigned objects = CountArtObjects();
        bool changed = false;
        // Comes before the fault is set, so it uses up none of the allowed allocations.
        EXPECT_EQ(compound->MakeStrokeOutline(table, changed, true), nullptr) << "only patterns";
        AllocationFault fault(successes);
        const std::unique_ptr<Art> outlines(compound->MakeStrokeOutline(table, changed, false));
        // Once the outlines exist, the compound keeps only its fill; after a failure it still has
        // fill and stroke, so nothing vanishes from the drawing.
        EXPECT_EQ(compound->flags & kArtPainted, fault.Struck() ? uint32_t{kArtPainted} : uint32_t{kArtFilled});
        if (!fault.Struck()) {
            EXPECT_TRUE(changed);
            // The stroke of each of the two contours has an outer and an inner border, which makes
            // four paths. Half of the width of 2 lies outside, so bounds of 0 to 20 grow to -1 to
            // 21.
            EXPECT_EQ(outlines->CountLeaves(0, false), 4);
            EXPECT_EQ(outlines->Bounds(), Rect2D(-1, -1, 21, 21));
            EXPECT_EQ(table[compound->GetAttrIndex()].strokeColor.kind, kColorNone);
            break;
        }
        ASSERT_EQ(outlines, nullptr) << successes;
        ASSERT_FALSE(changed);
        ASSERT_EQ(CountArtObjects(), objects) << successes;
    }
}

} // namespace
