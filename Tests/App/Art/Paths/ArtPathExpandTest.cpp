/*
 * Expands areas filled with a pattern into groups that hold a mask and copies of the tile's art,
 * and checks how many copies there are, where they lie and when none are made. PatternTable
 * supplies the pattern as the first attribute, and the areas set no index of their own unless a
 * test gives them one. Expand leaves its source alone and returns a new group that the caller
 * owns, or null with the changed flag still false. Several tests run the same check on a path and
 * on a compound.
 */
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/Shapes.h"

#include <gtest/gtest.h>

#include <limits>
#include <memory>

namespace {

// A table whose first attribute paints with a pattern: a small square in a tile, perhaps on a background.
class PatternTable : public PaintAttributeTable {
public:
    // The constructor keeps the reference it got with the new pattern, and the destructor gives it
    // back. Tests can therefore look into the pattern for as long as the table lives.
    explicit PatternTable(const Rect2D& tile, bool withBackground = false) : pattern(new Pattern("squares"))
    {
        pattern->tileBounds = tile;
        pattern->CreateArt();
        if (withBackground) {
            // With the default side of 10 it covers a 10 by 10 tile. It is appended before the
            // small square and so lies under it.
            Art* const background = NewSquare(tile.x0, tile.y0);
            // The 9 is a mark to recognize the background by in the result; the table has no such
            // entry. Passing no table leaves the paint flags as they are.
            background->SetAttrIndex(nullptr, 9, false);
            background->SetFlags(kArtTileBackground);
            pattern->artwork->AppendChild(background);
        }
        pattern->artwork->AppendChild(NewSquare(tile.x0 + 1, tile.y0 + 1, 2));
        ColorValue color = ColorValue::Gray(0);
        color.SetPattern(pattern);
        AddForColor(color);
    }
    ~PatternTable() { pattern->Release(); }

    Pattern* pattern;
};

// The corner at 100 is not on the grid of a tile that starts at 5, which would have lines at 95
// and 105. Copies at 100 thus show that tiling starts from the area. The fill flag is set by hand
// because no attribute is assigned here that would set it.
ArtPath* NewArea(float width, float height)
{
    ArtPath* const area = new ArtPath;
    area->SetRectangle(100, 100, 100 + width, 100 + height);
    area->SetFlags(kArtFilled);
    return area;
}

TEST(ArtPathExpand, TilesCoverTheArea)
{
    // With tiles of 10 by 10, a width of 25 needs three columns, and a height of 11 adds a second
    // row, which makes six. The 0.0005 beyond two columns is too little for a third. A flat area
    // still gives a group, but with the mask alone.
    const struct {
        const char* what;
        float width, height;
        int tiles;
    } cases[] = {{"three", 25, 10, 3}, {"no sliver", 20.0005f, 10, 2}, {"rows too", 25, 11, 6}, {"flat", 25, 0, 0}};
    for (const auto& c : cases) {
        PatternTable table({5, 5, 15, 15});
        const std::unique_ptr<ArtPath> area(NewArea(c.width, c.height));
        bool changed = false;
        const std::unique_ptr<Art> group(area->Expand(table, changed));
        ASSERT_TRUE(group) << c.what;
        EXPECT_TRUE(changed) << c.what;
        // The mask is a leaf too, hence the one on top of the tiles.
        EXPECT_EQ(group->CountLeaves(0, false), 1 + c.tiles) << c.what;
        EXPECT_EQ(group->flags & (kArtMask | kArtCountedGroup), kArtMask | kArtCountedGroup);
    }
}

TEST(ArtPathExpand, TheFirstTileLiesInTheCornerAndTheBackgroundIsPaintedOnce)
{
    PatternTable table({5, 5, 15, 15}, true);
    const std::unique_ptr<ArtPath> area(NewArea(20, 10));
    bool changed = false;
    const std::unique_ptr<Art> group(area->Expand(table, changed));
    // The mask comes first, then one background for both tiles, then the small squares one unit in
    // from each tile's corner, at 101 and 111. Drawing the background per tile would give a fifth
    // child at 110.
    EXPECT_EQ(Describe(*group), "(100,100M 100,100 101,101 111,101)M");
    EXPECT_EQ(static_cast<ArtGroup&>(*group).children[1]->GetAttrIndex(), 9);
    // The copies are moved, not the originals, which stay at the tile's own place.
    EXPECT_EQ(Describe(*table.pattern->artwork), "(5,5 6,6)") << "the pattern keeps its art";
}

TEST(ArtPathExpand, AHairlineStaysOverTheTiles)
{
    PatternTable table({5, 5, 15, 15}, true);
    // Takes the pattern from the first attribute and adds a stroke of width zero, which is a
    // hairline.
    const int32_t paint = table.AddFillStroke(table[0].fillColor, ColorValue::Gray(0), 0);
    ArtList drawn;
    drawn.Append(NewArea(20, 10));
    drawn.Append(new ArtCompound);
    static_cast<ArtCompound*>(drawn[1])->AppendChild(NewArea(20, 10));
    drawn.SetAttrIndex(&table, paint, false);

    for (Art* art : drawn) {
        bool changed = false;
        EXPECT_EQ(art->MakeStrokeOutline(table, changed, true), nullptr) << "documents hold it as it is";
        const std::unique_ptr<Art> expanded(art->Expand(table, changed));
        // Counted over the nested paths, because the stroke must appear once and not also on the
        // mask that was made from the same shape.
        int strokes = 0;
        expanded->ForEachOfType(
            [&](Art& path) {
                strokes += (path.flags & kArtStroked) != 0;
                return 0;
            },
            kTypeArtPath);
        EXPECT_EQ(strokes, 1);
        // Later children lie on top, so the second one is the stroke. It is not filled, and its
        // attribute has lost the pattern, or the tiles would be covered again.
        const Art& topmost = *static_cast<ArtGroup&>(*expanded).children[1];
        EXPECT_EQ(topmost.flags & kArtPainted, kArtStroked);
        EXPECT_FALSE(table[topmost.GetAttrIndex()].HasPattern());
    }
}

TEST(ArtPathExpand, WhatIsHiddenKeepsItsPattern)
{
    PatternTable table({5, 5, 15, 15});
    ArtCompound compound;
    // The second area lies in the corner of the first and adds nothing to the bounds of 25 by 10.
    // The compound becomes one mask followed by three tiles, although its flags say hidden.
    compound.AppendChild(NewArea(25, 10));
    compound.AppendChild(NewArea(5, 5));
    compound.SetFlagsDeep(kArtFilled | kArtHidden);
    bool changed = false;
    const std::unique_ptr<Art> group(compound.Expand(table, changed));
    ASSERT_TRUE(group);
    EXPECT_EQ(static_cast<ArtGroup&>(*group).children.Count(), 1 + 3);
}

TEST(ArtPathExpand, GuidesShowNoTiles)
{
    PatternTable table({5, 5, 15, 15});
    ArtList guides;
    guides.Append(NewArea(20, 10));
    guides.Append(new ArtCompound);
    static_cast<ArtCompound*>(guides[1])->AppendChild(NewArea(20, 10));
    for (Art* guide : guides) {
        guide->SetFlagsDeep(kArtFilled | kArtGuide);
        bool changed = false;
        EXPECT_EQ(guide->Expand(table, changed), nullptr);
        EXPECT_FALSE(changed);
    }
}

TEST(ArtPathExpand, TilesWithoutASizeAreLeftAlone)
{
    const float kNaN = std::numeric_limits<float>::quiet_NaN();
    // No width, no height, and a width that is not a number. NaN compares false with everything,
    // so a test for "zero or less" would let it through.
    for (const Rect2D& tile : {Rect2D(5, 5, 5, 15), Rect2D(5, 5, 15, 5), Rect2D(5, 5, kNaN, 15)}) {
        PatternTable table(tile);
        const std::unique_ptr<ArtPath> area(NewArea(20, 10));
        bool changed = false;
        EXPECT_EQ(area->Expand(table, changed), nullptr);
        EXPECT_FALSE(changed);
    }
}

// In place of tiles that would take gigabytes.
TEST(ArtPathExpand, AnAreaOfMillionsOfPartsHasOneOfTheirColors)
{
    // An area of 999 by 999 takes about ten thousand million tiles of 0.01. Tiles of 1 are just
    // 998,001, but with ten parts each they come to ten million. At 1e-9 the count for one side
    // alone, about 1e12, no longer fits 32 bits. The expected paint is the background's 9 where
    // there is one, else the square's 7.
    const struct {
        const char* what;
        float tile;
        int partsInTile;
        bool hasBackground;
        int32_t paint;
    } cases[] = {{"too many tiles", 0.01f, 1, false, 7},
                 {"too much in them", 1, 10, false, 7},
                 {"behind them", 0.01f, 1, true, 9},
                 {"endless", 1e-9f, 1, false, 7}};
    for (const auto& c : cases) {
        PatternTable table({0, 0, c.tile, c.tile}, c.hasBackground);
        // Starts at one because the table has already put a square into the tile.
        for (int part = 1; part < c.partsInTile; part++)
            table.pattern->artwork->AppendChild(NewSquare(0, 0, 0.5f));
        // The flag serves as an index: the square is child 1 behind a background and child 0
        // without one.
        Art& square = *table.pattern->artwork->children[c.hasBackground];
        square.SetFlags(kArtFilled);
        square.SetAttrIndex(nullptr, 7, false);
        ArtList areas;
        areas.Append(NewArea(999, 999));
        areas.Append(new ArtCompound);
        static_cast<ArtCompound*>(areas[1])->AppendChild(NewArea(999, 999));
        areas[1]->SetFlagsDeep(kArtFilled);
        for (Art* area : areas) {
            bool changed = false;
            const std::unique_ptr<Art> group(area->Expand(table, changed));
            ASSERT_TRUE(group) << c.what;
            // The mask and a single area in the chosen colour.
            ASSERT_EQ(static_cast<ArtGroup&>(*group).children.Count(), 2) << c.what;
            EXPECT_EQ(static_cast<ArtGroup&>(*group).children[1]->GetAttrIndex(), c.paint) << c.what;
        }
    }
}

TEST(ArtPathExpand, WithoutMemoryNothingIsLeftBehind)
{
    PatternTable table({5, 5, 15, 15}, true);
    const std::unique_ptr<ArtPath> area(NewArea(20, 10));
    const unsigned before = CountArtObjects();
    // Each round lets one more allocation succeed, so the failure moves through each step of the
    // expansion in turn. The loop ends with the first round in which the fault did not strike.
    for (int successes = 0;; successes++) {
        bool changed = false;
        AllocationFault fault(successes);
        const std::unique_ptr<Art> group(area->Expand(table, changed));
        if (!fault.Struck())
            break;
        ASSERT_EQ(group, nullptr);
        // The count was taken with the table and the area already made, so anything above it is a
        // copy that the failed expansion did not delete.
        ASSERT_EQ(CountArtObjects(), before);
        ASSERT_EQ(Describe(*table.pattern->artwork), "(5,5 6,6)");
    }
}

} // namespace
