/*
 * Checks what is left of a single path when it is clipped to a region: filled areas, masks,
 * strokes, and the cases where bounds or flags settle the matter. Most tests go through Clip,
 * which makes the region from text; those whose region has holes call ClipToRegion directly with
 * an outline and a PathSet that holds the outline and its holes. Results are compared as exact
 * contours by ToText, as structure by Describe, or point by point by Locate. The crossings output
 * tells whether outlines really met. Further tests compare random stars with their common area,
 * let allocations fail, and check CloneIfOverlaps.
 */
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/Sweep/PathSet.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

#include <cmath>
#include <memory>
#include <random>

namespace {

using ArtOwner = std::unique_ptr<Art>;

const char* const kSquare = "0 0 m 0 10 L 10 10 L 10 0 L 0 0 L z";
// The sides of the notch run from its tip at 5,5 to 20,15 and 20,-5, so they leave the square at x
// = 10, at about y = 1.67 and 8.33.
const char* const kNotch = "-5 -5 m -5 15 L 20 15 L 5 5 L 20 -5 L -5 -5 L z"; // reaches into the square from the right

// The region flags state what shape the text has, such as kPathRect, and nothing here compares
// them with the text, so a case must pass only what is true of its contour.
ArtOwner Clip(ArtPath& path, const char* region, uint32_t regionFlags = 0, int32_t* crossings = nullptr,
              bool asLines = false)
{
    TextContour contour(region);
    contour.flags |= regionFlags;
    return ArtOwner(path.ClipToRegion(contour, nullptr, crossings, asLines));
}

// Finds where a point lies in a result that may have several parts. The answers of the parts are
// combined as bits, and the border wins over inside. A point in a hole would count as inside
// because of the part around it, so this suits just results without holes.
PointPosition Locate(Art& art, const Point2D& point)
{
    int position = kPointOutside;
    art.ForEachOfType(
        [&](Art& leaf) {
            position |= static_cast<ArtPath&>(leaf).path.Contains(point);
            return 0;
        },
        kTypeArtPath);
    return position & kPointOnBorder ? kPointOnBorder : static_cast<PointPosition>(position);
}

TEST(ArtPathClip, BoundsDecideWhereTheyCan)
{
    // Two rectangles give their common part, here 5 to 10 both ways. A path wholly inside is
    // copied as it is, and in the text a copied line keeps its capital L while a cut one has a
    // small l. An empty text stands for a null result.
    const struct {
        const char* what;
        const char* region;
        uint32_t pathFlags, regionFlags;
        const char* clipped;
    } cases[] = {
        {"two rectangles", "5 5 m 5 20 L 20 20 L 20 5 L 5 5 L z", kPathRect, kPathRect,
         "5 5 m 5 10 l 10 10 l 10 5 l 5 5 l z"},
        {"rectangles apart", "20 0 m 20 10 L 30 10 L 30 0 L 20 0 L z", kPathRect, kPathRect, ""},
        {"one above the other", "0 20 m 0 30 L 10 30 L 10 20 L 0 20 L z", kPathRect, kPathRect, ""},
        {"in a rectangle", "-1 -1 m -1 11 L 11 11 L 11 -1 L -1 -1 L z", 0, kPathRect, kSquare},
        {"in a convex region", "5 -20 m -20 5 L 5 30 L 30 5 L 5 -20 L z", 0, kPathConvex, kSquare},
        {"apart", "20 0 m 20 10 L 30 15 L 20 0 L z", 0, 0, ""},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<ArtPath> path(NewPath(kSquare, kArtFilled));
        path->path.flags |= c.pathFlags;
        // Starting at -1 shows that 0 is really written, even when the bounds are apart and
        // nothing is returned.
        int32_t crossings = -1;
        const ArtOwner clipped = Clip(*path, c.region, c.regionFlags, &crossings);
        EXPECT_EQ(clipped ? ToText(static_cast<ArtPath&>(*clipped).path) : "", c.clipped) << c.what;
        EXPECT_EQ(crossings, 0) << c.what;
    }
}

TEST(ArtPathClip, AreasGiveOneObjectForEachPart)
{
    // Over the path, which spans 1 to 11 by 0 to 10, this region leaves out the strip from y = 4
    // to 6, so the parts start at y = 0 and y = 6.
    const char* const kHoleBetween =
        "-5 -5 m -5 4 L 15 4 L 15 -5 L 20 -5 L 20 15 L -5 15 L -5 6 L 18 6 L 18 -8 L -5 -8 L z";
    // Runs around the path on three sides without touching it, so the bounds overlap but no area
    // is shared.
    const char* const kAround = "-5 0 m -5 20 L 20 20 L 20 -5 L 15 -5 L 15 15 L -1 15 L -1 0 L -5 0 L z";
    // One part comes back as a path and several as a group. The parts of a mask are held together
    // in one object that is itself a mask, and a mask with nothing left is still one, though
    // empty. Without fill or stroke nothing remains, although the outlines do cross.
    const struct {
        const char* what;
        const char* region;
        uint32_t flags;
        const char* clipped;
        bool crosses;
    } cases[] = {
        {"one part", kNotch, kArtFilled, "1,0", true},
        {"two parts", kHoleBetween, kArtFilled, "(1,0 1,6)", true},
        {"a mask", kNotch, kArtMask, "1,0M", true},
        {"a mask in two parts", kHoleBetween, kArtMask, "{1,0M 1,6M}M", true},
        {"outside, within the bounds", kAround, kArtFilled, "()", false},
        {"a mask outside", kAround, kArtMask, "{}M", false},
        {"nothing painted", kNotch, 0, "()", false},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<ArtPath> path(NewPath("1 0 m 1 10 L 11 10 L 11 0 L 1 0 L z", c.flags));
        path->attrIndex = 7;
        int32_t crossings = -1;
        const ArtOwner clipped = Clip(*path, c.region, 0, &crossings);
        ASSERT_TRUE(clipped) << c.what;
        EXPECT_EQ(Describe(*clipped), c.clipped) << c.what;
        EXPECT_EQ(crossings > 0, c.crosses) << c.what;
        // An empty result has no leaf to carry the attributes, so it is excused.
        EXPECT_TRUE(clipped->GetAttrIndex() == 7 || !clipped->HasLeaves()) << c.what;
    }
}

TEST(ArtPathClip, WhatNoOutlinePassesStaysWholeOrGoes)
{
    // A region around the square and a notch that ends beside it, with two holes.
    const TextContour outline("-50 -50 m -50 50 L 50 50 L 12 5 L 50 -50 L -50 -50 L z");
    PathSet region;
    region.Add(FlattenPathToContour(outline, kVertexOfRegion));
    // No case lies in this hole. It is level with the first place and to the left of it, and must
    // not make that place count as outside.
    region.Add(FlattenPathToContour(TextContour("-20 0 m -20 9 L -30 9 L -30 0 L -20 0 L z"), kVertexOfRegion));
    region.Add(FlattenPathToContour(TextContour("-20 20 m -20 40 L -40 40 L -40 20 L -20 20 L z"), kVertexOfRegion));
    const char* const kRound = "5 0 m 8 0 10 2 10 5 c 10 8 8 10 5 10 c 0 10 0 0 5 0 c z";
    const struct {
        const char* what;
        Point2D place;
        bool stays;
    } cases[] = {{"in the area", {0, 0}, true}, {"in a hole", {-35, 25}, false}, {"in the notch", {30, 0}, false}};
    // No outline crosses the round path at any of the places, so it stays or goes as a whole. At
    // 0,0 it reaches to x = 10, just short of the tip of the notch at 12. What stays must keep its
    // curves instead of being flattened.
    for (const auto& c : cases)
        for (const uint32_t flags : {uint32_t{kArtFilled}, uint32_t{kArtStroked}}) {
            const std::unique_ptr<ArtPath> path(NewPath(kRound, flags));
            path->Translate(c.place, false);
            int32_t crossings = -1;
            const ArtOwner clipped(path->ClipToRegion(outline, &region, &crossings, false));
            EXPECT_EQ(crossings, 0) << c.what;
            if (c.stays)
                EXPECT_EQ(ToText(static_cast<ArtPath&>(*clipped).path), kRound) << c.what;
            else
                EXPECT_EQ(Describe(*clipped), "()") << c.what;
        }
}

TEST(ArtPathClip, StrokesEndAtTheRegion)
{
    // The hole covers x from 5 to 9, so the line from 0 to 10 falls into 0 to 5 and 9 to 10. The
    // outer contour is 90 away and cannot cut anything.
    PathSet ring; // whose hole alone is near the line
    const TextContour around("-90 -90 m -90 90 L 90 90 L 90 -90 L -90 -90 L z");
    ring.Add(FlattenPathToContour(around, kVertexOfRegion));
    ring.Add(FlattenPathToContour(TextContour("5 -20 m 5 20 L 9 20 L 9 -20 L 5 -20 L z"), kVertexOfRegion));
    const std::unique_ptr<ArtPath> through(NewPath("0 5 m 10 5 L", kArtStroked));
    const ArtOwner parts(through->ClipToRegion(around, &ring, nullptr, false));
    EXPECT_EQ(Describe(*parts), "(0,5 9,5)");

    // At y = 5 the region starts at x = -5 and ends exactly in the tip of the notch, so this cut
    // goes through a corner rather than an edge.
    const std::unique_ptr<ArtPath> line(NewPath("-10 5 m 30 5 L", kArtStroked));
    const ArtOwner inside = Clip(*line, kNotch);
    EXPECT_EQ(ToText(static_cast<ArtPath&>(*inside).path), "-5 5 m 5 5 l");
    EXPECT_EQ(inside->flags & kArtPainted, kArtStroked);

    // At x = 7 the notch is open from about y = 3.67 to 6.33, which splits the line in two.
    const std::unique_ptr<ArtPath> comb(NewPath("7 -9 m 7 20 L", kArtStroked));
    const ArtOwner pieces = Clip(*comb, kNotch);
    EXPECT_EQ(pieces->CountLeaves(0, false), 2);

    // A filled path that is open is cut as a line when that is asked for.
    const std::unique_ptr<ArtPath> open(NewPath("0 0 m 0 10 L 9 10 L", kArtFilled));
    const ArtOwner cut = Clip(*open, kNotch, 0, nullptr, true);
    // The fill is replaced by a stroke, not joined by one.
    EXPECT_EQ(cut->flags, kArtPathArt | kArtStroked);
}

TEST(ArtPathClip, ALineWhollyInsideIsStrokedLikeOneThatIsCut)
{
    // The region surrounds the path in both rounds, once as a general contour and once as a
    // rectangle. Copying the path unchanged would keep its fill, so the change to a stroke must
    // also happen where nothing is cut.
    for (const uint32_t shape : {0u, uint32_t{kPathRect}}) {
        TextContour region("-50 -50 m -50 50 L 50 50 L 50 -50 L -50 -50 L z");
        region.flags |= shape;
        const std::unique_ptr<ArtPath> path(NewPath("0 0 m 10 0 L 10 10 L", kArtFilled));
        EXPECT_EQ(ArtOwner(path->ClipToRegion(region, nullptr, nullptr, true))->flags & kArtPainted, kArtStroked);
    }
}

TEST(ArtPathClip, TheStrokeLeavesOutTheRegionsOutline)
{
    const std::unique_ptr<ArtPath> path(NewPath(kSquare, kArtFilled | kArtStroked));
    const ArtOwner clipped = Clip(*path, "5 -5 m 5 20 L 20 20 L 20 -5 L 5 -5 L z");
    const Path2D& contour = static_cast<ArtPath&>(*clipped).path;
    EXPECT_TRUE(contour.flags & kPathHasNoStroke);
    // The cut along x = 5 adds one edge that comes from the region. It closes the area but must
    // not be drawn, while the edges from the square keep their stroke.
    int leftOut = 0;
    for (int32_t i = 0; i < contour.segments.Count(); i++)
        if (contour.segments[i]->flags & kSegNoStroke) {
            leftOut++;
            EXPECT_EQ(contour.GetAnchor(i).x, 5);
            EXPECT_EQ(contour.GetAnchor(i + 1).x, 5);
        }
    EXPECT_EQ(leftOut, 1);
}

TEST(ArtPathClip, HolesOfTheRegionStayOpen)
{
    PathSet ring;
    ring.Add(FlattenPathToContour(TextContour("-5 -5 m -5 20 L 20 20 L 20 -5 L -5 -5 L z"), kVertexOfRegion));
    ring.Add(FlattenPathToContour(TextContour("4 4 m 4 6 L 6 6 L 6 4 L 4 4 L z"), kVertexOfRegion));
    const TextContour outline("-5 -5 m -5 20 L 20 20 L 20 -5 L -5 -5 L z");
    // The same square in both directions, to see that the result turns the way its source does.
    for (const char* contour : {kSquare, "0 0 m 10 0 L 10 10 L 0 10 L 0 0 L z"}) {
        const std::unique_ptr<ArtPath> path(NewPath(contour, kArtFilled | kArtCompoundMember));
        const ArtOwner clipped(path->ClipToRegion(outline, &ring, nullptr, false));
        ASSERT_EQ(clipped->GetType(), kTypeArtCompound);
        const ArtList& parts = static_cast<ArtCompound&>(*clipped).children;
        ASSERT_EQ(parts.Count(), 2);
        // The hole runs against the outer contour, so the sum is 10 x 10 less 2 x 2, or 96. If
        // both ran the same way it would be 104.
        double area = 0; // signed, so a hole counts against what it lies in
        for (const Art* part : parts)
            area += static_cast<const ArtPath*>(part)->path.SignedArea();
        EXPECT_NEAR(std::fabs(area), 96, 1e-3);
        EXPECT_EQ(area > 0, path->path.SignedArea() > 0) << "members of compounds keep their direction";
    }
}

TEST(ArtPathClip, FlagsCanTakeTheArtOrTheRegionWhole)
{
    const std::unique_ptr<ArtPath> path(NewPath(kSquare, kArtFilled | kArtUnclipped));
    // The temporary result lives until the end of the full expression, so its path can still be
    // read here.
    EXPECT_EQ(ToText(static_cast<ArtPath&>(*Clip(*path, kNotch)).path), kSquare);
    // Assigning replaces the flags, so kArtUnclipped is gone and the result is now the contour of
    // the region instead of the square.
    path->flags = kArtFilled | kArtTakesRegion;
    EXPECT_EQ(ToText(static_cast<ArtPath&>(*Clip(*path, kNotch)).path), kNotch);
}

TEST(ArtPathClip, ContoursWithoutSegmentsAreNeverCut)
{
    for (const uint32_t flags : {uint32_t{kArtFilled}, uint32_t{kArtStroked}})
        for (const bool asLines : {false, true}) {
            // The point at 1,1 lies inside the region, so the null result comes from the lack of
            // segments and not from its place.
            const std::unique_ptr<ArtPath> point(NewPath("1 1 m", flags));
            EXPECT_EQ(Clip(*point, kNotch, 0, nullptr, asLines), nullptr);
        }
}

// Curved and pointed outlines at random places, compared point by point with the two contours.
TEST(ArtPathClip, WhatIsLeftIsWhatBothCover)
{
    // A fixed seed repeats the same outlines in each run of a build, so the round in a failure
    // message can be looked at again.
    std::mt19937 random(5);
    const auto between = [&random](double low, double high) {
        return std::uniform_real_distribution<double>(low, high)(random);
    };
    // Even corners lie at the full radius and odd ones at half of it. The last step wraps back to
    // angle 0, so it writes the same numbers as the first and the contour closes exactly. For an
    // odd number of corners the test i < corners would keep that last point at the full radius.
    const auto star = [&](double x, double y, double radius, int corners) {
        std::ostringstream text;
        for (int i = 0; i <= corners; i++) {
            const double angle = 2 * 3.14159265 * (i % corners) / corners;
            const double reach = radius * (i % 2 && i < corners ? 0.5 : 1);
            text << x + reach * std::cos(angle) << ' ' << y + reach * std::sin(angle) << (i ? " L " : " m ");
        }
        return text.str() + "z";
    };
    for (int round = 0; round < 40; round++) {
        // The region is the same in each round; only the path changes its place and size.
        const std::string region = star(50, 50, 40, 30);
        const std::unique_ptr<ArtPath> path(
            NewPath(star(between(10, 90), between(10, 90), between(5, 40), 12).c_str(), kArtFilled));
        const TextContour regionContour(region.c_str());
        const ArtOwner clipped = Clip(*path, region.c_str());

        // Steps of 1.7 give 59 by 59 points a round, few of which share a coordinate with a
        // corner.
        for (float y = 0; y < 100; y += 1.7f)
            for (float x = 0; x < 100; x += 1.7f) {
                const PointPosition place = clipped ? Locate(*clipped, {x, y}) : kPointOutside;
                // On the border of the result, rounding decides which side a point falls on, so
                // neither answer would be wrong.
                if (place == kPointOnBorder)
                    continue;
                // Contains is used as a truth value, which relies on kPointOutside being 0. Both
                // contours are closed shapes without holes, so their common part has none either
                // and Locate can be trusted with it.
                const bool isCommon = path->path.Contains({x, y}) && regionContour.Contains({x, y});
                ASSERT_EQ(place == kPointInside, isCommon) << round << ": " << x << ", " << y;
            }
    }
}

TEST(ArtPathClip, WithoutMemoryNothingIsLeftBehind)
{
    // Fill, mask and stroke each get a series of their own, as the results they need differ.
    for (const uint32_t flags : {uint32_t{kArtFilled}, uint32_t{kArtMask}, uint32_t{kArtStroked}})
        for (int successes = 0;; successes++) {
            const std::unique_ptr<ArtPath> path(NewPath(kSquare, flags));
            const TextContour region(kNotch);
            const unsigned before = CountArtObjects();
            // Armed after the path and the region are made and the objects counted, so that only
            // allocations of the clipping can fail.
            AllocationFault fault(successes);
            const ArtOwner clipped(path->ClipToRegion(region, nullptr, nullptr, false));
            if (!fault.Struck())
                break;
            ASSERT_EQ(clipped, nullptr);
            ASSERT_EQ(CountArtObjects(), before);
            // The source must come through a failure unchanged, not just the number of objects.
            ASSERT_EQ(ToText(path->path), kSquare);
        }
}

// The path covers 0 to 10. The square at 2,2 overlaps it both alone and inside a group, the one at
// 20,20 does not, and no object at all gives null like one that lies apart.
TEST(ArtPathClip, OverlapIsToldFromBoundsAndOutlines)
{
    const std::unique_ptr<ArtPath> path(NewSquare(0, 0));
    const Rect2D rect(0, 0, 5, 5);
    const TextContour contour(kSquare);
    const struct {
        const char* what;
        Art* other;
        bool overlaps;
    } cases[] = {{"beside", NewSquare(20, 20), false},
                 {"overlapping", NewSquare(2, 2), true},
                 {"a group", NewGroup({NewSquare(2, 2)}), true},
                 {"none", nullptr, false}};
    for (const auto& c : cases) {
        // The cases hold plain pointers, so each object gets its owner here and is freed at the
        // end of its round.
        const ArtOwner other(c.other);
        EXPECT_EQ(ArtOwner(path->CloneIfOverlaps(c.other, contour, rect)) != nullptr, c.overlaps) << c.what;
    }
}

} // namespace
