/*
 * Checks PathSet on squares whose areas and crossings are easy to work out. Square builds the
 * operands, the sweep combines them, and Area sums the result in such a way that a hole, which
 * runs the other way, is subtracted. The later tests turn paths into contours and a contour back
 * into a path, and check vertex counts, flags and strokes.
 */
#include "App/Geometry/Sweep/PathSet.h"

#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <cmath>
#include <gtest/gtest.h>
#include <memory>
#include <string>

namespace {

SweepContour* Square(double x, double y, double size, uint32_t mark)
{
    return new SweepContour{{x, y, mark}, {x, y + size, mark}, {x + size, y + size, mark}, {x + size, y, mark}};
}

// Of a closed polygon; clockwise ones count as positive.
double Area(const PathSet& set)
{
    double area = 0;
    for (const SweepContour* contour : set)
        for (int32_t i = 0; i < contour->Count(); ++i) {
            const SweepVertex& a = (*contour)[i];
            const SweepVertex& b = (*contour)[(i + 1) % contour->Count()];
            // The usual polygon area with its sign turned: a clockwise unit square gives (0 + 1 +
            // 1 + 0) / 2 = 1.
            area += (a.y * b.x - a.x * b.y) / 2;
        }
    return area;
}

TEST(PathSet, PatternsChooseWhichAreasCombine)
{
    // Bit i of a pattern asks for the inside of contour i, a clear bit for its outside. The square
    // from 6 to 15 shares 4 * 4 = 16 with the outer square, less the hole of 1, which makes 15.
    // Pattern 3 means inside both contours, which is the hole itself.
    const struct {
        const char* what;
        int32_t patternA, patternB;
        int32_t contours;
        double area;
    } cases[] = {
        {"both, with the hole of the first", 1, 1, 2, 15},
        {"the first outside the second", 1, 0, 1, 100 - 1 - 15},
        {"the second outside the first", 0, 1, 1, 9 * 9 - 16},
        {"the second inside the hole", 3, 1, 1, 1},
    };
    for (const auto& c : cases) {
        PathSet a;
        a.Add(Square(0, 0, 10, kVertexOfRegion));
        a.Add(Square(7, 7, 1, kVertexOfRegion));
        a.SetGroup(c.patternA);
        // b owns the contour added to it, so CombineWithContour gets an equal one of its own.
        const std::unique_ptr<SweepContour> other(Square(6, 6, 9, kVertexOfArt));
        PathSet b;
        b.Add(Square(6, 6, 9, kVertexOfArt));
        b.SetGroup(c.patternB);
        PathSet result;
        CombinePathSets(a, b, result);
        EXPECT_EQ(result.Count(), c.contours) << c.what;
        EXPECT_DOUBLE_EQ(Area(result), c.area) << c.what;

        // CombineWithContour takes no pattern for its contour; the areas are compared only where b
        // means the inside.
        if (c.patternB == 1) {
            PathSet same;
            a.CombineWithContour(*other, same);
            EXPECT_DOUBLE_EQ(Area(same), c.area) << c.what;
        }
    }
}

TEST(PathSet, CombinesNothingBehindItsFifteenthContour)
{
    PathSet many;
    for (int i = 0; i < 40; ++i)
        many.Add(Square(20.0 * i, 0, 10, kVertexOfRegion));
    PathSet square;
    square.Add(Square(5, 5, 10, kVertexOfArt));
    PathSet result;
    // The contours of both operands are counted together: behind the forty of many, the square
    // comes too late to matter. With the square first, the one it overlaps is still among the
    // first fifteen, and 5 * 5 are common.
    EXPECT_EQ(CombinePathSets(many, square, result), 0);
    EXPECT_EQ(result.Count(), 0);
    EXPECT_GT(CombinePathSets(square, many, result), 0);
    EXPECT_DOUBLE_EQ(Area(result), 25);
}

TEST(PathSet, TellsWhereARectangleLies)
{
    PathSet ring;
    ring.Add(Square(0, 0, 100, kVertexOfRegion));
    ring.Add(Square(40, 40, 20, kVertexOfRegion));
    // Outside does not mean apart: a rectangle around the whole ring meets no edge of it and gets
    // kRectOutside too.
    const struct {
        const char* what;
        Rect2D rect;
        PathSet::RectPlace place;
    } cases[] = {
        {"well inside", {10, 10, 20, 20}, PathSet::kRectInside},
        {"in the hole", {45, 45, 55, 55}, PathSet::kRectOutside},
        {"far away", {200, 10, 220, 20}, PathSet::kRectOutside},
        {"around everything", {-10, -10, 110, 110}, PathSet::kRectOutside},
        {"over the edge", {90, 10, 110, 20}, PathSet::kRectCrosses},
        {"over a corner of the hole", {30, 30, 50, 50}, PathSet::kRectCrosses},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ring.ClassifyRect(c.rect), c.place) << c.what;
}

TEST(PathSet, KeepsThePiecesOfALineThatLieInside)
{
    PathSet ring;
    ring.Add(Square(0, 0, 100, kVertexOfRegion));
    ring.Add(new SweepContour{{40, 40}, {40, 60}, {60, 60}, {60, 40}, {40, 40}});
    OwningList<Path2D> pieces;
    int32_t dropped = 0;
    // The line enters at x = 0, goes into the hole at x = 40, comes out of it at y = 60 and leaves
    // at x = 100. That keeps two pieces and drops three: the start, the stretch in the hole with
    // its bend, and the end.
    ring.ClipPolyline({{-10, 50}, {50, 50}, {50, 80}, {110, 80}}, pieces, dropped);
    EXPECT_EQ(pieces.Count(), 2);
    EXPECT_EQ(dropped, 3);
}

TEST(PathSet, FlattensContours)
{
    // The rectangle has its first vertex again at the end. A curve that fills its contour gets 32
    // steps after its start, one that is tiny beside the rest only 8.
    const struct {
        const char* what;
        const char* contour;
        int32_t vertices;
    } cases[] = {
        {"a rectangle", "0 0 m 0 2 l 3 2 l 3 0 l 0 0 l z", 5},
        {"a curve as long as it is wide", "0 0 m 3 0 6 0 9 0 c", 33},
        {"a short curve beside a long line", "0 0 m 1000 0 l 1000 1 1001 2 1002 2 c", 2 + 8},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<SweepContour> flat(FlattenPathToContour(TextContour(c.contour), kVertexOfArt));
        EXPECT_EQ(flat->Count(), c.vertices) << c.what;
    }

    // Comparisons with NAN are false, so a size taken from it cannot be relied on to limit the
    // steps; the test asks just for a small number of vertices.
    Path2D withoutHeight({0, NAN});
    withoutHeight.AppendNew(new LineSegment2D({0, 0}));
    withoutHeight.AppendNew(new BezierSegment2D({0, 1}, {0, 2}, {0, 3}));
    const std::unique_ptr<SweepContour> few(FlattenPathToContour(withoutHeight, kVertexOfArt));
    EXPECT_LT(few->Count(), 200);

    const std::unique_ptr<SweepContour> flat(
        FlattenPathToContour(TextContour("0 0 m 0 2 L 3 0 l 0 0 L z"), kVertexOfRegion));
    // 5 is the region's mark, 1, plus 4. The third vertex, where the lower-case l ends, lacks the
    // 4.
    const uint32_t flags[] = {5, 5, 1, 5};
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ((*flat)[i].flags, flags[i]) << i;
}

TEST(PathSet, LeavesTheRegionsOutlineOutOfTheStroke)
{
    PathSet region;
    region.Add(Square(0, 0, 10, kVertexOfRegion));
    PathSet art;
    art.Add(Square(5, 5, 10, kVertexOfArt));
    PathSet common;
    CombinePathSets(region, art, common);
    ASSERT_EQ(common.Count(), 1);

    const std::unique_ptr<Path2D> path(PathFromContour(*common[0], true));
    EXPECT_EQ(ToText(*path), "10 5 m 5 5 l 5 10 l 10 10 l 10 5 l z");
    // The first two sides, y = 5 and x = 5, come from the art and are stroked; y = 10 and x = 10
    // lie on the region's outline.
    const bool stroked[] = {true, true, false, false};
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(!(path->segments[i]->flags & kSegNoStroke), stroked[i]) << i;
    EXPECT_TRUE(path->flags & kPathHasNoStroke);

    const std::unique_ptr<Path2D> whole(PathFromContour(*common[0], false));
    EXPECT_FALSE(whole->flags & kPathHasNoStroke);
}

} // namespace
