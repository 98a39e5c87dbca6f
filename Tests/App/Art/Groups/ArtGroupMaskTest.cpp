/*
 * Checks that a mask, itself a member of a group, hides what later members have outside it. Three
 * routes are tried: ApplyClipMask cuts the geometry of clipping groups, DrawToPort masks while it
 * paints, and ShownBoundsOf answers with bounds alone. The builders return raw objects that pass
 * to the group they are put in, and a unique_ptr holds the outermost group. Results are compared
 * as the text of Describe, as pixels of a PagePort or as measured lengths, with Grid serving both
 * as a mask and as an independent answer to which points stay open.
 */
#include "App/Art/Clip/ClipProgress.h"
#include "App/Art/Groups/ShownBounds.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/PagePort.h"
#include "Tests/App/Art/Shapes.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <memory>

namespace {

ArtPath* NewRectangle(float x0, float y0, float x1, float y1, uint32_t flags = kArtFilled)
{
    ArtPath* const path = new ArtPath;
    path->SetRectangle(x0, y0, x1, y1);
    path->SetFlags(flags);
    return path;
}

// Reversed, so that it winds against a NewRectangle around it and is left open in a compound.
ArtPath* NewHole(float x0, float y0, float x1, float y1)
{
    ArtPath* const hole = NewRectangle(x0, y0, x1, y1);
    hole->path.Reverse();
    return hole;
}

ArtPath* NewMask(float x, float y, float size)
{
    ArtPath* const mask = NewSquare(x, y, size);
    mask->SetFlags(kArtMask);
    return mask;
}

TEST(ArtGroupMask, ClipsWhatLiesBehindItInItsGroup)
{
    // The mask covers (5,0) to (15,10). Of the members after it, the one at (0,5) begins at (5,5)
    // once cut, the one at (0,0) begins at (5,0), and the one at x = 30 is gone. The first member
    // stands before the mask and does not come through either. Without kArtClippingGroup the list
    // stays as it was.
    const struct {
        const char* what;
        uint32_t flags;
        const char* clipped;
    } cases[] = {
        {"a clipping group", kArtMask | kArtClippingGroup, "(5,5 5,0)"},
        {"that keeps its mask", kArtMask | kArtClippingGroup | kArtKeepMask, "(5,0M 5,5 5,0)M"},
        {"another group", kArtMask, "(0,0 5,0M 0,5 0,0 30,0)M"},
    };
    for (const auto& c : cases) {
        ArtGroup* const group = NewGroup({NewRectangle(0, 0, 9, 9), NewMask(5, 0, 10), NewRectangle(0, 5, 9, 9),
                                          NewRectangle(0, 0, 9, 9), NewRectangle(30, 0, 39, 9)});
        group->flags = c.flags;
        const std::unique_ptr<ArtGroup> outer(NewGroup({group}));
        // Called on a plain outer group, so the call has to find its own way down to the group
        // with the mask.
        outer->ApplyClipMask();
        EXPECT_EQ(Describe(*group), c.clipped) << c.what;
        for (const Art* child : group->children)
            EXPECT_EQ(child->parent, group) << c.what;
        // The cut must reach the bounds of the outer group too: 5 is the left edge of the mask, 0
        // that of the uncut rectangles.
        EXPECT_EQ(outer->Bounds().x0, c.flags & kArtClippingGroup ? 5 : 0) << c.what;
    }
}

TEST(ArtGroupMask, WhatItHidesIsNotShown)
{
    // A mask hides something only if its group carries kArtMask; the case of a group that does not
    // mask has the same members without that flag.
    const auto masked = [](std::initializer_list<Art*> children) {
        ArtGroup* const group = NewGroup(children);
        group->SetFlags(kArtMask);
        return group;
    };
    const auto wide = [] { return NewRectangle(-50, 2, 50, 4); };
    ArtPath* const guide = wide();
    guide->SetFlags(kArtGuide);
    ArtPath* const painted = NewMask(0, 0, 10);
    painted->SetFlags(kArtFilled);
    // "Behind" means later in the list. The wide bar (-50,2 to 50,4) cut by the mask (0,0 to
    // 10,10) leaves (0,2 to 10,4). An unpainted mask adds nothing of its own, while a painted one
    // is shown whole and widens that to its full square. The squares of the two nested masks, at 0
    // and at 20, do not meet, so nothing is left.
    const struct {
        const char* what;
        Art* art;
        Rect2D shown;
    } cases[] = {
        {"behind the mask", masked({NewMask(0, 0, 10), wide()}), {0, 2, 10, 4}},
        {"behind one that is painted", masked({painted, wide()}), {0, 0, 10, 10}},
        {"in a group behind it", masked({NewMask(0, 0, 10), NewGroup({wide()})}), {0, 2, 10, 4}},
        {"before it", masked({wide(), NewMask(0, 0, 10)}), {-50, 2, 50, 4}},
        {"after its group", NewGroup({masked({NewMask(0, 0, 10)}), wide()}), {-50, 2, 50, 4}},
        {"behind two masks", masked({NewMask(0, 0, 10), masked({NewMask(20, 0, 10), wide()})}), {}},
        {"in a group that does not mask", NewGroup({NewMask(0, 0, 10), wide()}), {-50, 0, 50, 10}},
        {"a guide", NewGroup({NewRectangle(0, 0, 10, 10), guide}), {0, 0, 10, 10}},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<ArtGroup> outer(NewGroup({c.art}));
        EXPECT_EQ(ShownBoundsOf(outer->children, PaintAttributeTable()), c.shown) << c.what;
    }
}

TEST(ArtGroupMask, AClickThatThePenHasLeftBehindIsNoPartOfTheDrawing)
{
    // The first path is a lone starting point without any segment. It must not pull the bounds or
    // the centre towards (-50,90) as long as the square is there.
    const std::unique_ptr<ArtGroup> group(NewGroup({NewPath("-50 90 m"), NewRectangle(0, 0, 10, 10)}));
    EXPECT_EQ(group->ExactBounds(), Rect2D(0, 0, 10, 10));
    EXPECT_EQ(ShownBoundsOf(group->children, PaintAttributeTable()), Rect2D(0, 0, 10, 10));
    group->children[0]->SetFlags(kArtStroked); // of which no cap is painted
    EXPECT_EQ(ShownBoundsOf(group->children, PaintAttributeTable()), Rect2D(0, 0, 10, 10));
    EXPECT_EQ(CentreOfShape(*group), Point2D(5, 5));
    group->children[1]->SetFlags(kArtHidden);
    // Bounds were already asked for above, so they are dropped before the hidden square can be
    // missing from a new answer.
    group->DropBounds();
    EXPECT_EQ(group->ExactBounds(), Rect2D(-50, 90, -50, 90)) << "when there is nothing else";
}

// With no mask there is nothing to cut to, and the members must stay, down to the empty inner
// group, rather than vanish as if they lay outside.
TEST(ArtGroupMask, AGroupWithoutAMaskStaysAsItIs)
{
    for (const uint32_t keep : {0u, uint32_t{kArtKeepMask}}) {
        const std::unique_ptr<ArtGroup> group(NewGroup({NewRectangle(0, 0, 9, 9), NewGroup()}));
        group->SetFlags(kArtClippingGroup | keep);
        group->ApplyClipMask();
        EXPECT_EQ(Describe(*group), "(0,0 ())");
    }
}

// A mask of a square with a grid of holes, six in a row.
class Grid {
public:
    static constexpr int kSize = 40;

    // Holes are 3 wide and 6 apart, counted from the lower left. Hole 13 is the second of the
    // third row and begins at x = 4 + 6 * 1 = 10, y = 4 + 6 * 2 = 16. The sixth of a row ends at
    // 37, inside the square that ends at 38, and 36 holes are the most that fit.
    explicit Grid(int holes) : holes(holes), mask(new ArtCompound)
    {
        for (int i = 0; i < holes; i++) {
            const float x = 4 + 6.0f * static_cast<float>(i % 6);
            const float y = 4 + 6.0f * static_cast<float>(i / 6);
            mask->AppendChild(NewHole(x, y, x + 3, y + 3));
        }
        mask->AppendChild(NewRectangle(2, 2, 38, 38, 0));
        mask->SetFlagsDeep(kArtMask);
    }

    // Works from the numbers alone, without the mask's paths, so that it can judge them. Point
    // (10,16) falls in cell 2 * 6 + 1 = 13: it is open with 13 holes, which end at cell 12, and
    // closed with 14. Lower and left edges belong to a cell, upper and right ones do not.
    bool IsOpen(double x, double y) const
    {
        if (x < 2 || y < 2 || x >= 38 || y >= 38)
            return false;
        // The tests against 4 come first because fmod of a negative number is negative and would
        // pass as less than 3.
        const bool isInCell = x >= 4 && y >= 4 && std::fmod(x - 4, 6) < 3 && std::fmod(y - 4, 6) < 3;
        return !isInCell || static_cast<int>((y - 4) / 6) * 6 + static_cast<int>((x - 4) / 6) >= holes;
    }

    const int holes;
    // Not freed here: it belongs to the group that it is put in, and may outlive the Grid.
    ArtCompound* const mask;
};

// Paints into the page with the page's own table, so the attribute indices of the art must come
// from that table.
std::string Paint(Art& art, PagePort& page)
{
    DrawMode mode = kDrawPaint;
    art.DrawToPort(page, page.table, mode, nullptr);
    return page.Painted();
}

ArtGroup* NewClippingGroup(std::initializer_list<Art*> children)
{
    ArtGroup* const group = NewGroup(children);
    group->SetFlags(kArtClippingGroup);
    return group;
}

// Areas of all kinds: a path, a group of paths, and a compound with a hole.
ArtGroup* NewAreas(PaintAttributeTable& table)
{
    ArtCompound* const frame = new ArtCompound;
    frame->AppendChild(NewRectangle(21, 0, 39, 19));
    frame->AppendChild(NewHole(26, 5, 33, 12));
    ArtGroup* const areas = NewGroup(
        {NewRectangle(0, 0, 19, 19), frame, NewGroup({NewRectangle(1, 21, 18, 38), NewRectangle(22, 22, 37, 37)})});
    areas->SetAttrIndex(&table, table.AddForColor(ColorValue::Gray(0)), false);
    return areas;
}

// The expected picture is the unclipped one with the closed pixels blanked. All edges of mask and
// areas lie on whole numbers, so the lower left corner of a pixel speaks for the whole of it. The
// hole counts give no hole, a single one, rows that end after one or two holes, and full rows.
TEST(ArtGroupMask, LeavesEveryPixelOfItsOpenArea)
{
    for (const int holes : {0, 1, 13, 14, 30}) {
        const Grid grid(holes);
        PagePort plain, clipped;
        const std::unique_ptr<Art> areas(NewAreas(plain.table));
        std::string expected = Paint(*areas, plain);
        // Rows run from the top while y runs upwards, so row 0 is y = 39. The text has one more
        // character in each row than there are pixels, the line end.
        for (int row = 0; row < Grid::kSize; row++)
            for (int x = 0; x < Grid::kSize; x++)
                if (!grid.IsOpen(x, Grid::kSize - 1 - row))
                    expected[static_cast<std::size_t>(row * (Grid::kSize + 1) + x)] = '.';

        const std::unique_ptr<ArtGroup> group(NewClippingGroup({grid.mask, NewAreas(clipped.table)}));
        group->ApplyClipMask();
        EXPECT_EQ(Paint(*group, clipped), expected) << holes;
    }
}

// The mask is given a black fill here, and still no dark pixel may appear.
TEST(ArtGroupMask, IsNotPaintedEvenWhereNothingLiesBehindIt)
{
    PagePort page;
    ArtPath* const mask = NewMask(10, 10, 10);
    mask->SetAttrIndex(&page.table, page.table.AddForColor(ColorValue::Gray(0)), false);
    mask->SetFlags(kArtFilled);
    const std::unique_ptr<ArtGroup> group(NewGroup({mask}));
    group->SetFlags(kArtMask);
    EXPECT_EQ(std::ranges::count(Paint(*group, page), '#'), 0);
}

// In artwork windows it is a stroke, in scenes an area. The mask ends before the middle of the pixels at the right and
// top.
TEST(ArtGroupMask, LeavesNoGapsInTheThinOutlineOfWhatItShows)
{
    // Centred on 20.3, a square of 20 runs from 10.3 to 30.3 and touches pixels 10 to 30. That is
    // 21 on each side, and 4 * 21 - 4 = 80 in the ring. A mask that went by pixel middles would
    // lose the right and top sides, as 30.5 lies beyond 30.3.
    const auto square = [](float size) { return NewSquare(20.3f - size / 2, 20.3f - size / 2, size); };
    const struct {
        const char* what;
        float maskSize;
        bool hasOtherMask;
        bool isArea;
        int pixels;
    } cases[] = {
        {"its own", 20, false, true, 80},
        {"that of something larger", 10, false, true, 0},
        {"behind another mask", 20, true, true, 0},
        {"its own, of a stroke", 20, false, false, 80},
        {"that of something larger, of a stroke", 10, false, false, 0},
        {"behind another mask, of a stroke", 20, true, false, 0},
    };
    for (const auto& c : cases) {
        PagePort page;
        page.pixelSize = 1;
        std::unique_ptr<Art> drawn(square(20));
        drawn->SetAttrIndex(&page.table, page.table.AddFillStroke(ColorValue(), ColorValue::Gray(0), 0.25f), false);
        bool changed = false;
        // An area is a new object and the path stays with drawn, which frees it; as a stroke the
        // path itself is handed on, hence the release.
        Art* const outline = c.isArea ? drawn->MakeStrokeOutline(page.table, changed, false) : drawn.release();
        Art* const mask = square(c.maskSize);
        mask->SetFlags(kArtMask);
        const std::unique_ptr<ArtGroup> group(NewGroup({mask}));
        // The second mask, from 15 to 25, lies wholly inside the outline. The first mask's claim
        // to the same contour must not bring the line back.
        if (c.hasOtherMask)
            group->AppendChild(NewMask(15, 15, 10));
        group->AppendChild(NewGroup({outline}));
        group->SetFlags(kArtMask);
        EXPECT_EQ(std::ranges::count(Paint(*group, page), '#'), c.pixels) << c.what;
    }
}

TEST(ArtGroupMask, ShowsNoThinLineThatItCutsAwayOrThatIsCovered)
{
    // With 0.75 beyond, the line runs at 9.55 and is 0.25 wide, so it ends at 9.675, short of the
    // mask's edge at 10.3. In the other cases the line lies right on that edge, where it would be
    // shown if the white cover did not come after it.
    const struct {
        const char* what;
        float beyond; // the mask
        Rect2D cover;
        bool isLine = false;
    } cases[] = {
        {"cut away", 0.75f, {}},
        {"below something as large", 0, {10.3f, 10.3f, 30.3f, 30.3f}},
        {"below a band", 0, {0, 15, 40, 25}},
        {"below a wider line", 0, {10.3f, 10.3f, 30.3f, 30.3f}, true},
    };
    for (const auto& c : cases) {
        PagePort page;
        page.pixelSize = 1;
        Art* const line = NewSquare(10.3f - c.beyond, 10.3f - c.beyond, 20 + 2 * c.beyond);
        line->SetAttrIndex(&page.table, page.table.AddFillStroke(ColorValue(), ColorValue::Gray(0), 0.25f), false);
        Art* const cover = NewRectangle(c.cover.x0, c.cover.y0, c.cover.x1, c.cover.y1);
        const ColorValue white = ColorValue::Gray(1);
        cover->SetAttrIndex(&page.table,
                            c.isLine ? page.table.AddFillStroke(ColorValue(), white, 4) : page.table.AddForColor(white),
                            false);
        const std::unique_ptr<ArtGroup> group(NewGroup({NewMask(10.3f, 10.3f, 20), line, cover}));
        group->SetFlags(kArtMask);
        Paint(*group, page);
        // Only row 20 is looked at. It crosses both upright sides of the line, and the band from
        // 15 to 25 covers it there but leaves the level sides in view.
        for (int x = 0; x < 40; x++)
            EXPECT_EQ(page.At(x, 20), 0xFFFFFFu) << c.what << ' ' << x;
    }
}

TEST(ArtGroupMask, ShowsAThinLineBelowAWiderOneThatLeavesItOpen)
{
    const char* const frame = "10.3 10.3 m 30.3 10.3 l 30.3 30.3 l 10.3 30.3 l 10.3 10.3 l";
    // The first three wide lines have the same bounds as the thin frame, from 10.3 to 30.3, yet
    // leave its right side open, so equal bounds must not count as cover. The dash of 25 takes the
    // lower side (20) and 5 of the right side, up to y = 15.3; the gap of 25 then frees the rest
    // of that side, where the pixel is read.
    const struct {
        const char* what;
        const char* line;
        uint32_t flags = 0;
        float dash = 0;
    } cases[] = {
        {"from corner to corner", "10.3 10.3 m 30.3 30.3 l"},
        {"along two sides", "30.3 10.3 m 10.3 10.3 l 10.3 30.3 l"},
        {"another shape", "20.3 10.3 m 30.3 30.3 l 10.3 30.3 l 20.3 10.3 l"},
        {"dashed", frame, 0, 25},
        {"hidden", frame, kArtHidden},
    };
    for (const auto& c : cases) {
        PagePort page;
        page.pixelSize = 1;
        Art* const thin = NewPath(frame);
        thin->SetAttrIndex(&page.table, page.table.AddFillStroke(ColorValue(), ColorValue::Gray(0), 0.25f), false);
        Art* const wide = NewPath(c.line);
        const int32_t paint = page.table.AddFillStroke(ColorValue(), ColorValue::Gray(1), 4);
        if (c.dash > 0)
            page.table.Edit(paint).SetDash(0, std::array{c.dash, c.dash}.data(), 2);
        wide->SetAttrIndex(&page.table, paint, false);
        wide->SetFlags(c.flags);
        const std::unique_ptr<ArtGroup> group(NewGroup({NewMask(10.3f, 10.3f, 20), thin, wide}));
        group->SetFlags(kArtMask);
        Paint(*group, page);
        EXPECT_EQ(page.At(30, 18), 0u) << c.what;
    }
}

// Two frames, with a square in the hole of one of them.
TEST(ArtGroupMask, IsSeenThroughAllItsOutlines)
{
    // Builds two separate outer contours, two holes and an island at (8,8) within the first hole,
    // so that the mask is nested as well as split.
    const auto NewFrames = [] {
        ArtCompound* const frames = new ArtCompound;
        frames->AppendChild(NewRectangle(2, 2, 18, 18));
        frames->AppendChild(NewHole(4, 4, 16, 16));
        frames->AppendChild(NewRectangle(8, 8, 12, 12));
        frames->AppendChild(NewRectangle(22, 2, 38, 30));
        frames->AppendChild(NewHole(24, 4, 36, 28));
        return frames;
    };
    PagePort plain, clipped;
    const int32_t black = plain.table.AddForColor(ColorValue::Gray(0));
    // Only the index from the other table is used below. It fits here because both tables are new
    // and get the same colour as their first entry, so keep these two calls alike.
    clipped.table.AddForColor(ColorValue::Gray(0));
    const std::unique_ptr<Art> frames(NewFrames());
    frames->SetAttrIndex(&plain.table, black, false);

    ArtCompound* const mask = NewFrames();
    mask->SetFlagsDeep(kArtMask);
    ArtPath* const area = NewRectangle(0, 0, 40, 40);
    area->SetAttrIndex(&clipped.table, black, false);
    const std::unique_ptr<ArtGroup> group(NewClippingGroup({mask, area}));
    group->ApplyClipMask();
    // A page-wide area seen through the mask must give the same picture as the frames painted in
    // black themselves.
    EXPECT_EQ(Paint(*group, clipped), Paint(*frames, plain));
}

// Adds up the segments that would really be stroked: those of stroked paths, without the ones
// marked kSegNoStroke. Segment i starts at anchor i.
double StrokedLength(ArtGroup& group)
{
    double length = 0;
    group.ForEachOfType(
        [&length](Art& art) {
            const Path2D& contour = static_cast<ArtPath&>(art).path;
            for (int32_t i = 0; (art.flags & kArtStroked) && i < contour.segments.Count(); i++)
                if (!(contour.segments[i]->flags & kSegNoStroke))
                    length += contour.segments[i]->Length(contour.GetAnchor(i));
            return 0;
        },
        kTypeArtPath);
    return length;
}

// Of a square's outline, in small steps.
double OpenLength(const Grid& grid, double x0, double x1)
{
    // Samples all four sides at once, at the middle of each step. The square runs from (x0,x0) to
    // (x1,x1), so t goes along the lower, upper, left and right side in turn.
    constexpr double kStep = 1.0 / 64;
    double length = 0;
    for (double t = x0 + kStep / 2; t < x1; t += kStep)
        length += kStep * (grid.IsOpen(t, x0) + grid.IsOpen(t, x1) + grid.IsOpen(x0, t) + grid.IsOpen(x1, t));
    return length;
}

// Clipping may shorten strokes but must not draw new ones along the mask. Without holes the square
// from 0.5 to 17.5 keeps only its upper and right sides from 2 onwards, 2 * 15.5 = 31, and the one
// from 5.5 to 30.5 keeps all 4 * 25 = 100. Filled shapes are tried too, as their cut areas get
// edges that must not count as strokes.
TEST(ArtGroupMask, LeavesStrokesWhereTheyWereOnly)
{
    for (const int holes : {0, 1, 13, 14, 30})
        for (const uint32_t paint : {uint32_t{kArtStroked}, uint32_t{kArtPainted}}) {
            const Grid grid(holes);
            const std::unique_ptr<ArtGroup> group(
                NewClippingGroup({grid.mask, NewRectangle(0.5, 0.5, 17.5, 17.5, paint),
                                  NewGroup({NewRectangle(5.5, 5.5, 30.5, 30.5, paint)})}));
            group->ApplyClipMask();
            EXPECT_NEAR(StrokedLength(*group), OpenLength(grid, 0.5, 17.5) + OpenLength(grid, 5.5, 30.5), 0.1)
                << holes << (paint & kArtFilled ? " filled" : "");
        }
}

TEST(ArtGroupMask, LeavesRoundWhatIsRound)
{
    // The mask ends at -100 + 135 = 35 on the right and at the top, while its other sides lie
    // outside the circle of radius 70 and cut nothing.
    constexpr float kRadius = 70;
    const std::unique_ptr<ArtGroup> group(NewClippingGroup(
        {NewMask(-100, -100, 100 + kRadius / 2), NewPath("70 0 m 70 38.66 38.66 70 0 70 c -38.66 70 -70 38.66 -70 0 c "
                                                         "-70 -38.66 -38.66 -70 0 -70 c 38.66 -70 70 -38.66 70 0 c",
                                                         kArtFilled)}));
    group->ApplyClipMask();
    float worst = 0;
    group->ForEachOfType(
        [&worst](Art& art) {
            const Path2D& contour = static_cast<ArtPath&>(art).path;
            for (int32_t i = 0; i < contour.segments.Count(); i++)
                for (const float t : {0.25f, 0.5f, 0.75f, 1.0f}) {
                    const Point2D p = contour.segments[i]->PointAt(contour.GetAnchor(i), t);
                    // A point of the result may lie on the mask's edge, where the larger
                    // coordinate is 35, or on the circle. The nearer of the two counts, so a curve
                    // that was flattened too coarsely shows up as a distance from both.
                    const float fromMask = std::fabs(std::max(p.x, p.y) - kRadius / 2);
                    worst = std::max(worst, std::min(fromMask, std::fabs(std::hypot(p.x, p.y) - kRadius)));
                }
            return 0;
        },
        kTypeArtPath);
    EXPECT_LT(worst, 0.15);
}

// Also when memory is short only for a moment, which the planar map feels alone.
TEST(ArtGroupMask, WithoutMemoryNothingIsClipped)
{
    // First records the text before and after an undisturbed clip, then lets the fault strike
    // later and later until a run gets through without it. Each run must end in exactly one of the
    // two texts, matching its answer: a brief shortage may be overcome, but a half-clipped group
    // is never accepted.
    PaintAttributeTable table;
    const auto newGroup = [&table] { return NewClippingGroup({Grid(15).mask, NewAreas(table)}); };
    const std::unique_ptr<ArtGroup> clipped(newGroup());
    const std::string before = Describe(*clipped);
    clipped->ApplyClipMask();
    const std::string after = Describe(*clipped);
    ASSERT_NE(after, before);
    for (const int failures : {2, std::numeric_limits<int>::max()})
        for (int successes = 0;; successes += 7) {
            const std::unique_ptr<ArtGroup> group(newGroup());
            // Counted after the group is built and before the fault is set, so that only what
            // ApplyClipMask leaves behind can make a difference.
            const unsigned objects = CountArtObjects();
            AllocationFault fault(successes, failures);
            const int failure = group->ApplyClipMask();
            ASSERT_EQ(Describe(*group), failure ? before : after) << successes;
            if (!fault.Struck())
                break;
            ASSERT_TRUE(!failure || CountArtObjects() == objects) << successes;
        }
}

} // namespace
