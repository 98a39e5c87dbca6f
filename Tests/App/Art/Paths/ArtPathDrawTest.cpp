/*
 * Paints paths, compounds and groups on a test page and reads single pixels back to see what
 * covered what. PaintedPage joins the port and its attribute table: art gets its index from that
 * table, and Paint draws with the same table, so a path must be painted on the page that coloured
 * it. The fill and stroke counters add up over several calls until a test resets them. The later
 * tests name a pixel to the port with Test first and then ask the art whether something painted
 * there was hit.
 */
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/View/ViewMapping.h"
#include "Tests/App/Art/PagePort.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/View/RecordingPort.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

constexpr uint32_t kRed = 0xFF0000;
constexpr uint32_t kBlue = 0x0000FF;
constexpr uint32_t kWhite = 0xFFFFFF;

// Splits 0xRRGGBB into its bytes and scales each to 0..1, so kRed becomes (1, 0, 0). The shift
// binds tighter than the mask, so the wanted byte is moved down before the rest is cut off.
ColorValue ColorOf(uint32_t rgb)
{
    const auto part = [rgb](int shift) { return static_cast<float>(rgb >> shift & 0xFF) / 255; };
    ColorValue color;
    color.SetRGB(part(16), part(8), part(0));
    return color;
}

// A page with art on it.
class PaintedPage : public PagePort {
public:
    using PagePort::PagePort;

    // Hands the path back so that calls can be nested in a child list. The caller still owns it.
    ArtPath* Filled(ArtPath* path, uint32_t rgb)
    {
        path->SetAttrIndex(&table, table.AddForColor(ColorOf(rgb)), false);
        return path;
    }
    // Without a fill argument the inside is a default ColorValue, which paints no fill.
    ArtPath* Stroked(ArtPath* path, uint32_t rgb, float width, uint32_t fill = kNoFill)
    {
        const ColorValue inside = fill == kNoFill ? ColorValue() : ColorOf(fill);
        path->SetAttrIndex(&table, table.AddFillStroke(inside, ColorOf(rgb), width), false);
        return path;
    }
    // The mode and the pattern count are checked after each drawing, so art that changes the mode
    // or leaves a pattern open fails in whichever test draws it.
    int Paint(Art& art, ViewMapping* guides = nullptr)
    {
        DrawMode mode = kDrawPaint;
        const int answer = art.DrawToPort(*this, table, mode, guides);
        EXPECT_EQ(mode, kDrawPaint);
        EXPECT_EQ(openPatterns, 0);
        return answer;
    }

private:
    // Lies outside the 24 bits of a colour, so that black, which is 0, can still be asked for as a
    // fill.
    static constexpr uint32_t kNoFill = ~0u;
};

TEST(ArtPathDraw, FillsThenStrokes)
{
    PaintedPage page;
    // The left edge is at x = 10 and the stroke is 4 wide, so it covers 8 to 12. Pixel 11 is
    // inside the square yet blue, which shows that the stroke comes after the fill; 8 is its outer
    // half and 6 is beyond it.
    const std::unique_ptr<ArtPath> square(page.Stroked(NewSquare(10, 10, 20), kBlue, 4, kRed));
    EXPECT_EQ(page.Paint(*square), 0) << "a port that only paints reports nothing";
    EXPECT_EQ(page.At(20, 20), kRed);
    EXPECT_EQ(page.At(11, 20), kBlue);
    EXPECT_EQ(page.At(8, 20), kBlue);
    EXPECT_EQ(page.At(6, 20), kWhite);
}

// The port's own numbers end at 32768.
TEST(ArtPathDraw, WhatReachesFarOutKeepsItsDirection)
{
    // The first edge runs through the origin with a slope of 1/2, so at x = 30 it passes y = 15,
    // between the pixels tested at 18 and 12. Cutting each coordinate to 32768 by itself would
    // turn the slope into 1 and leave (30, 18) outside. The second contour has the same edge as a
    // curve whose control points lie on the line.
    const char* const above[] = {"-200000 -100000 m 200000 100000 L 200000 900000 L -200000 900000 L -200000 -100000 L",
                                 "-200000 -100000 m -100000 -50000 100000 50000 200000 100000 c 200000 900000 L "
                                 "-200000 900000 L -200000 -100000 L"};
    for (const char* contour : above) {
        PaintedPage page;
        const std::unique_ptr<ArtPath> path(page.Filled(NewPath(contour), kRed));
        page.Paint(*path);
        EXPECT_EQ(page.At(30, 18), kRed) << contour;
        EXPECT_EQ(page.At(30, 12), kWhite) << contour;
        EXPECT_EQ(page.At(4, 4), kRed) << contour;
    }
}

TEST(ArtPathDraw, HiddenEmptyAndUnselectedArtStaysAway)
{
    PaintedPage page;
    // Each reason to stay away is tried alone: the selection filter and the hidden flag are taken
    // back before the next one is set. The fill counter is read once, after the last of them.
    const std::unique_ptr<ArtPath> square(page.Filled(NewSquare(10, 10, 20), kRed));
    const std::unique_ptr<ArtPath> point(page.Filled(NewPath("5 5 m"), kRed));
    page.Paint(*point);
    page.selectedOnly = true;
    page.Paint(*square);
    page.selectedOnly = false;
    square->SetFlags(kArtHidden);
    page.Paint(*square);
    square->ClearFlags(kArtHidden);
    square->SetFlags(kArtGuide);
    page.Paint(*square);
    EXPECT_EQ(page.fills, 0);

    // With a mapping given, the guide goes to the port of the view, one entry for each side of the
    // square, and the page still gets no fill.
    RecordingPort view;
    ViewMapping mapping(&view);
    page.Paint(*square, &mapping);
    EXPECT_EQ(view.TakeDrawn().size(), 4u) << "guides are drawn in the view";
    EXPECT_EQ(page.fills, 0);
}

TEST(ArtPathDraw, SegmentsLeftOutOfTheStrokePartItsRuns)
{
    PaintedPage page;
    const std::unique_ptr<ArtPath> line(page.Stroked(NewPath("0 20 m 10 20 L 30 20 L 30 20 30 20 40 20 c"), kRed, 4));
    // Segment 1 runs from x = 10 to 30. Without it the stroke falls into two runs, 0 to 10 and 30
    // to 40, the second of them a curve.
    line->path.segments[1]->flags |= kSegNoStroke;
    page.Paint(*line);
    EXPECT_EQ(page.strokes, 2);
    EXPECT_EQ(page.At(5, 20), kRed);
    EXPECT_EQ(page.At(20, 20), kWhite);
    EXPECT_EQ(page.At(35, 20), kRed);

    // The counter still holds the two strokes of the painting, so it has to start again before the
    // outline is counted.
    page.strokes = 0;
    line->OutlineToPort(page);
    EXPECT_EQ(page.strokes, 2);
}

TEST(ArtPathDraw, AClosedContourHasACornerWhereItStarts)
{
    for (const bool isWhole : {true, false}) {
        PaintedPage page;
        const std::unique_ptr<ArtPath> square(page.Stroked(NewSquare(10, 10, 20), kRed, 6));
        PaintAttribute& paint = page.table.Edit(square->attrIndex);
        // Butt caps and mitred joins. Pixel (8, 8) lies diagonally outside the corner at (10, 10),
        // where just the mitre of a 6 wide stroke reaches. Once the first segment is left out, the
        // corner is the end of an open run, and a butt cap does not cover that pixel.
        paint.lineCap = paint.lineJoin = 0;
        if (!isWhole)
            square->path.segments[0]->flags |= kSegNoStroke;
        page.Paint(*square);
        EXPECT_EQ(page.At(8, 8), isWhole ? kRed : kWhite);
    }
}

TEST(ArtPathDraw, PartsOfACompoundAreFilledAsOne)
{
    PaintedPage page;
    // A lone point has no area, and its blue must not become the colour of the compound although
    // it is the first part.
    ArtPath* const hidden = page.Filled(NewPath("0 0 m"), kBlue);
    ArtPath* const outer = page.Filled(NewSquare(5, 5, 30), kRed);
    ArtPath* const inner = page.Filled(NewPath("15 15 m 25 15 L 25 25 L 15 25 L 15 15 L z"), kRed);
    ArtCompound ring;
    for (ArtPath* part : {hidden, outer, inner})
        ring.AppendChild(part);
    page.Paint(ring);
    // One fill for the three parts is what leaves the hole open: filled one by one, the inner
    // square would paint (20, 20) red.
    EXPECT_EQ(page.fills, 1);
    EXPECT_EQ(page.At(10, 20), kRed);
    EXPECT_EQ(page.At(20, 20), kWhite);
    EXPECT_EQ(page.At(2, 2), kWhite);
}

TEST(ArtPathDraw, MasksClipTheRestOfTheirGroup)
{
    for (const uint32_t hidden : {0u, uint32_t{kArtHidden}}) { // also while they are hidden
        PaintedPage page;
        ArtPath* const mask = NewSquare(10, 10, 10);
        mask->SetFlags(kArtMask);
        mask->SetFlags(hidden);
        page.Stroked(mask, kBlue, 6, kBlue);
        // Order matters here: the first square precedes the mask and is painted unclipped, while
        // the last one, 0 to 15, is cut to the mask's 10 to 20. That leaves 10 to 15, so (12, 12)
        // is red and (8, 8) is not. The mask's own blue fill and stroke would show at (18, 18) and
        // (8, 8) if it were painted.
        const std::unique_ptr<ArtGroup> group(
            NewGroup({page.Filled(NewSquare(0, 0, 5), kRed), mask, page.Filled(NewSquare(0, 0, 15), kRed)}));
        group->SetFlags(kArtMask);
        page.Paint(*group);
        EXPECT_EQ(page.At(2, 2), kRed) << "in front of the mask";
        EXPECT_EQ(page.At(12, 12), kRed);
        EXPECT_EQ(page.At(18, 18), kWhite) << "the mask itself is not painted";
        EXPECT_EQ(page.At(8, 8), kWhite);

        // Painted on the same page, since a clip left behind by the group would hide it.
        const std::unique_ptr<ArtPath> after(page.Filled(NewSquare(30, 30, 5), kRed));
        page.Paint(*after);
        EXPECT_EQ(page.At(32, 32), kRed) << "the clip ends with the group";
    }
}

// --- Hits

TEST(HitPort, FindsWhatIsPainted)
{
    PaintedPage page;
    ArtPath* const square = page.Filled(NewSquare(5, 5, 10), kRed);
    ArtPath* const outer = page.Filled(NewSquare(10, 10, 20), kRed);
    ArtPath* const inner = page.Filled(NewPath("15 15 m 25 15 L 25 25 L 15 25 L 15 15 L z"), kRed);
    ArtPath* const line = page.Stroked(NewPath("2 30 m 2 36 L 38 36 L"), kBlue, 3);
    ArtCompound* const ring = new ArtCompound;
    ring->AppendChild(outer);
    ring->AppendChild(inner);
    const std::unique_ptr<ArtGroup> group(NewGroup({square, ring, line}));
    // The square gets no target. It is found as the topmost leaf, but the search for targets comes
    // back with nothing.
    line->hitTarget = line;
    ring->hitTarget = ring;

    // Later children lie on top, so at (12, 12) the ring wins over the square. The leaf is then
    // the part that was hit, and the target is the compound around it. The line's lower stretch
    // covers y from 34.5 to 37.5, which takes in pixels 35 and 36 but not 32.
    const struct {
        const char* what;
        int x, y;
        const Art* leaf;
        const Art* target;
    } cases[] = {
        {"inside", 6, 6, square, nullptr},
        {"where two overlap", 12, 12, outer, ring},
        {"in the hole", 20, 20, nullptr, nullptr},
        {"on the line", 20, 35, line, line},
        {"on its outer half", 20, 36, line, line},
        {"within the line's bounds", 20, 32, nullptr, nullptr},
        {"outside", 38, 2, nullptr, nullptr},
    };
    page.SetReach(0);
    for (const auto& c : cases) {
        // Starts as something other than null, so a miss is seen to clear it.
        BaseObject* hit = square;
        // The middle of the pixel that is named to the port on the next line; both must mean the
        // same place.
        const Point2D point(static_cast<float>(c.x) + 0.5f, static_cast<float>(c.y) + 0.5f);
        page.Test(c.x, c.y);
        EXPECT_EQ(group->HitTestWithPortTopmost(page, point, &hit), c.leaf != nullptr) << c.what;
        EXPECT_EQ(hit, c.leaf) << c.what;
        EXPECT_EQ(group->HitTestWithPort(page, point, &hit), c.target != nullptr) << c.what;
        EXPECT_EQ(hit, c.target) << c.what;
    }
}

TEST(HitPort, PaintedArtIsSelectedWhole)
{
    PaintedPage page;
    const std::unique_ptr<ArtPath> line(page.Stroked(NewPath("2 10 m 2 36 L 38 36 L"), kBlue, 3));
    // The marquee holds none of the anchors (2, 10), (2, 36) and (38, 36). It touches just the
    // paint, so even mode 2, which otherwise picks points, takes the whole path, and mode 5
    // toggles it off again.
    page.Test(20, 36);
    EXPECT_TRUE(line->SelectInRectWithPort(page, {19, 35, 21, 37}, 2));
    EXPECT_TRUE(line->IsFullySelected());
    EXPECT_TRUE(line->SelectInRectWithPort(page, {19, 35, 21, 37}, 5));
    EXPECT_FALSE(line->IsSelected());

    // No paint at this pixel, but the rectangle holds the anchor (2, 10), so the points decide and
    // the path is selected in part.
    page.Test(30, 20);
    EXPECT_TRUE(line->SelectInRectWithPort(page, {0, 0, 30, 20}, 2)) << "its anchors in the rectangle";
    EXPECT_TRUE(line->IsSelected());
    EXPECT_FALSE(line->IsFullySelected());
}

TEST(HitPort, AMarqueeBetweenSelectedArtHitsNothing)
{
    PaintedPage page;
    ArtGroup group;
    for (const char* contour : {"2 2 m 2 8 L 8 8 L", "30 30 m 30 36 L 36 36 L"})
        group.AppendChild(page.Stroked(NewPath(contour), kBlue, 1));
    // Mode 5 toggles, so a false hit would show as a lost selection. The marquee lies within the
    // bounds of the group, 2 to 36, but touches neither child.
    group.Select(1, 0);
    page.Test(20, 20);
    EXPECT_FALSE(group.SelectInRectWithPort(page, {19, 19, 21, 21}, 5));
    EXPECT_TRUE(group.IsFullySelected());
}

} // namespace
