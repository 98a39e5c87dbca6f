/*
 * Checks a single path without painting it: its bounds, flags, selection, moves and hits. Contours
 * are written as text, and a selection is read back as text too, with * and o for anchors that are
 * selected or not, and = and - for the segments between them. Paint matters here only through an
 * attribute table, which has to be passed in for a stroke to count in the bounds or for the paint
 * flags to follow an index. Groups appear where a path must tell its parent of a change.
 */
#include "App/Art/Paths/ArtPath.h"

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/View/ViewMapping.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

// Caps are 0 for butt, 1 for round and 2 for projecting; joins are 0 for mitred, 1 for round and 2
// for bevelled. The new paint is handed to the table, and only its index comes back.
int32_t AddStroke(PaintAttributeTable& table, float width, int cap, int join, float miterLimit = 4)
{
    PaintAttribute* const paint = new PaintAttribute;
    paint->lineWidth = width;
    paint->lineCap = cap;
    paint->lineJoin = join;
    paint->miterLimit = miterLimit;
    return table.AddUnique(paint);
}

// The expected values contain roots that a float cannot hold exactly, hence the tolerance.
void ExpectNear(const Rect2D& actual, const Rect2D& expected, const char* what)
{
    EXPECT_NEAR(actual.x0, expected.x0, 1e-4) << what;
    EXPECT_NEAR(actual.y0, expected.y0, 1e-4) << what;
    EXPECT_NEAR(actual.x1, expected.x1, 1e-4) << what;
    EXPECT_NEAR(actual.y1, expected.y1, 1e-4) << what;
}

TEST(ArtPath, ThatWasMeasuredFarOutIsMeasuredAnew)
{
    const std::unique_ptr<Art> path(NewPath("0 0 m 1.1 7.3 8.7 -5.9 10 1 C"));
    // Near 100000 neighbouring floats are about 0.008 apart, so bounds taken there are coarse.
    // Moving them back with the path would keep that error.
    path->Translate({0, 100000}, false);
    path->ExactBounds(); // to a hundredth of a unit
    path->Translate({0, -100000}, false);
    const Rect2D kept = path->ExactBounds();
    // Forces a new measurement to compare with. The points were rounded by the two moves as well,
    // so the bounds from before the moves would be no fair measure.
    path->Changed(kBoundsChanged);
    EXPECT_EQ(kept.y1, path->ExactBounds().y1);
}

TEST(ArtPath, ContourFollowsLockedAndHiddenWhenTheyChangeAlone)
{
    // The flags follow plain bit arithmetic, but IsLocked and IsHidden follow a change only if it
    // touches one of the two bits alone. Setting both at once turns neither on, and clearing both
    // leaves a locked path answering that it is locked though its flag is gone. Code that needs
    // the flags must read the flags.
    const struct {
        const char* what;
        uint32_t set, cleared;
        bool locked, hidden;
    } cases[] = {
        {"locked", kArtLocked, 0, true, false},
        {"hidden", kArtHidden, 0, false, true},
        {"both at once", kArtLockedOrHidden, 0, false, false},
        {"unlocked again", kArtLocked, kArtLocked, false, false},
        {"cleared with another", kArtLocked, kArtLockedOrHidden, true, false},
    };
    for (const auto& c : cases) {
        ArtPath path;
        path.SetFlags(c.set);
        path.ClearFlags(c.cleared);
        EXPECT_EQ(path.IsLocked(), c.locked) << c.what;
        EXPECT_EQ(path.IsHidden(), c.hidden) << c.what;
        EXPECT_EQ(path.flags, kArtPathArt | (c.set & ~c.cleared)) << c.what;
    }
}

TEST(ArtPath, SelectsItsPointsAndToggles)
{
    const std::unique_ptr<ArtPath> path(NewPath("0 0 m 10 0 L 10 10 L"));
    // Mode 4 selects just the start anchor, and the segment beside it stays unselected.
    path->Select(4, 0);
    EXPECT_EQ(GetSelected(path->path), "*-o-o") << "other modes are for the start anchor";
    // With a second argument of 1 the selection is toggled: a partly selected path becomes whole,
    // and a whole one is cleared by the call further down.
    path->Select(0, 1);
    EXPECT_EQ(GetSelected(path->path), "*=*=*") << "partly selected becomes selected";
    EXPECT_TRUE(path->IsFullySelected());
    EXPECT_FALSE(path->path.flags & kPathOneSelected);
    path->Select(1, 1);
    EXPECT_EQ(GetSelected(path->path), "o-o-o");
    EXPECT_FALSE(path->IsSelected());

    // A path without points has no anchor to mark, so its selection shows only in the flag.
    ArtPath point;
    point.Select(1, 0);
    EXPECT_TRUE(point.path.flags & kPathOneSelected);
}

TEST(ArtPath, GroupHearsOfSelectedPoints)
{
    ArtPath* const path = NewPath("0 0 m 10 0 L 10 10 L");
    const std::unique_ptr<ArtGroup> group(NewGroup({path, NewSquare(0, 0)}));
    path->Select(4, 0);
    // This call also marks the segment beside the selected anchor, which Select had left alone:
    // "*-o-o" becomes "*=o-o". It passes the news on to the group, where a plus marks what is
    // selected.
    path->ChildSelectionChanged(0, nullptr);
    EXPECT_EQ(GetSelected(path->path), "*=o-o");
    EXPECT_EQ(Describe(*group), "(0,0+ 0,0)+");
}

TEST(ArtPath, BoundsHoldTheStrokeOnlyWithAttributes)
{
    PaintAttributeTable table;
    const std::unique_ptr<ArtPath> path(NewPath("0 0 m 10 0 L"));
    // A width of 2 adds 1 on each side, also past the ends of the line, whatever its caps are.
    // These are the quick bounds; the exact ones in the next test stop at a butt end. A negative
    // width counts as none.
    const struct {
        const char* what;
        float width;
        Rect2D bounds;
    } cases[] = {
        {"wide", 2, {-1, -1, 11, 1}}, {"without width", 0, {0, 0, 10, 0}}, {"less than nothing", -2, {0, 0, 10, 0}}};
    for (const auto& c : cases) {
        path->SetAttrIndex(&table, AddStroke(table, c.width, 0, 0), false);
        EXPECT_EQ(path->Bounds(), Rect2D(0, 0, 10, 0)) << c.what;
        Rect2D stroked;
        path->GetBounds(stroked, false, &table);
        EXPECT_EQ(stroked, c.bounds) << c.what;
    }
}

TEST(ArtPath, ExactBoundsFollowCapsAndJoins)
{
    // A stroke of half width 1 along a slope of 45 degrees reaches half of this to each side and
    // upwards.
    constexpr float kRoot2 = 1.41421356f;
    const char* const kLine = "0 0 m 10 0 L";
    const char* const kRoof = "0 0 m 10 10 L 20 0 L"; // a right angle, pointing up
    // On the roof the mitre rises the root of 2 above the corner, to 11.41. That is 1.41 times the
    // half width, so a limit of 4 keeps the tip and 1.2 cuts it down to the bevel at 10.71; a
    // round join ends at 11. The curve peaks at 40 a third of the way along, plus 1 for the
    // stroke. It starts in the direction (50, 90), so its butt end sticks out 90 / 102.96 = 0.874
    // to the left.
    const struct {
        const char* what;
        const char* contour;
        int cap, join;
        float miterLimit;
        Rect2D bounds;
    } cases[] = {
        {"butt caps", kLine, 0, 0, 4, {0, -1, 10, 1}},
        {"projecting caps", kLine, 2, 0, 4, {-1, -1, 11, 1}},
        {"round", kLine, 1, 1, 4, {-1, -1, 11, 1}},
        {"round caps", kLine, 1, 0, 4, {-1, -1, 11, 1}},
        {"a tip", kRoof, 0, 0, 4, {-kRoot2 / 2, -kRoot2 / 2, 20 + kRoot2 / 2, 10 + kRoot2}},
        {"a tip cut off", kRoof, 0, 0, 1.2f, {-kRoot2 / 2, -kRoot2 / 2, 20 + kRoot2 / 2, 10 + kRoot2 / 2}},
        {"a smooth anchor",
         "0 0 m 10 10 l 20 0 l",
         0,
         0,
         4,
         {-kRoot2 / 2, -kRoot2 / 2, 20 + kRoot2 / 2, 10 + kRoot2 / 2}},
        {"the tip where a closed contour ends",
         "10 10 m 20 0 l 0 0 l 10 10 L z",
         0,
         0,
         4,
         {-kRoot2 / 2, -1, 20 + kRoot2 / 2, 10 + kRoot2}},
        {"a round corner", kRoof, 0, 1, 4, {-kRoot2 / 2, -kRoot2 / 2, 20 + kRoot2 / 2, 11}},
        {"a bevelled corner", kRoof, 0, 2, 4, {-kRoot2 / 2, -kRoot2 / 2, 20 + kRoot2 / 2, 10 + kRoot2 / 2}},
        {"round where a closed contour ends", "10 10 m 20 0 l 0 0 l 10 10 L z", 0, 1, 4, {-1, -1, 21, 11}},
        {"a curve", "0 0 m 50 90 100 0 150 0 c", 0, 0, 4, {-0.8742f, -1, 150, 41}},
        {"a point", "5 5 m", 0, 0, 4, {5, 5, 5, 5}},
    };
    for (const auto& c : cases) {
        PaintAttributeTable table;
        const std::unique_ptr<ArtPath> path(NewPath(c.contour));
        path->SetAttrIndex(&table, AddStroke(table, 2, c.cap, c.join, c.miterLimit), false);
        Rect2D bounds;
        path->GetBoundsExact(bounds, false, &table);
        ExpectNear(bounds, c.bounds, c.what);
    }
}

TEST(ArtPath, FlagsFollowThePaint)
{
    PaintAttributeTable table;
    const int32_t filled = table.AddForColor(ColorValue::Gray(0.5f));
    // A default colour as fill means no fill, so the path is flagged as stroked only, and as
    // having a width.
    const int32_t stroked = table.AddFillStroke(ColorValue(), ColorValue::Gray(0), 2);
    ArtPath path;
    path.SetAttrIndex(&table, stroked, false);
    EXPECT_EQ(path.flags, kArtPathArt | kArtStroked | kArtHasWidth);
    // The last argument limits the change to selected art.
    path.SetAttrIndex(&table, filled, true);
    EXPECT_EQ(path.attrIndex, stroked) << "it is not selected";

    IntList indexes;
    indexes.Append(filled);
    indexes.Append(stroked);
    // Each call takes the index at the cursor and moves on: the first gets the fill, the second
    // the stroke. The second has no table to look the paint up in, so the index changes but the
    // flags do not.
    indexes.SetCursor(0);
    path.TakeAttrIndexes(&table, indexes, false);
    EXPECT_EQ(path.flags & kArtPainted, kArtFilled);
    path.TakeAttrIndexes(nullptr, indexes, false);
    EXPECT_EQ(path.attrIndex, stroked);
    EXPECT_EQ(path.flags & kArtPainted, kArtFilled) << "without a table they stay";
}

TEST(ArtPath, MovesUnlessItIsLockedAndTellsTheGroup)
{
    ArtPath* const path = NewSquare(0, 0);
    const std::unique_ptr<ArtGroup> group(NewGroup({path}));
    path->Select(1, 0);
    // Asked for before the move, so that a group that goes on using its old bounds would be found
    // out afterwards.
    EXPECT_EQ(group->Bounds(), Rect2D(0, 0, 10, 10));
    path->Translate({5, 0}, true);
    EXPECT_EQ(group->Bounds(), Rect2D(5, 0, 15, 10));
    // Still selected, but the lock is stronger: the second move leaves the bounds where they were.
    path->SetFlags(kArtLocked);
    path->Translate({5, 0}, true);
    EXPECT_EQ(group->Bounds(), Rect2D(5, 0, 15, 10));
}

TEST(ArtPath, IsARectangleOnlyWhileItKeepsTheAxes)
{
    ArtPath path;
    path.SetRectangle(0, 0, 10, 10);
    // Set by hand, so that the test starts with the flag in any case. Scaling keeps the sides
    // along the axes, even by different factors, while a turn of 30 degrees does not.
    path.path.flags |= kPathRect;
    Matrix4 matrix;
    matrix.Scale(2, 3, 1);
    path.Transform(matrix, false);
    EXPECT_TRUE(path.path.flags & kPathRect);
    matrix.RotateZ(30);
    path.Transform(matrix, false);
    EXPECT_FALSE(path.path.flags & kPathRect);
}

TEST(ArtPath, IsHitOnItsOutlineAndAnchors)
{
    ViewMapping mapping(nullptr);
    // At this scale the distances below are pixels as well as units.
    mapping.SetPageRect({0, 0}, {512, 512}); // one pixel for a unit
    const std::unique_ptr<ArtPath> path(NewPath("100 100 m 200 100 L 200 200 L"));
    // A segment reports itself as the hit, but the start anchor reports the path, and so does a
    // segment once the path is flagged as a picture. The point (150, 150) lies on the straight
    // line from the last anchor to the first; the contour is open, so there is nothing to hit.
    const struct {
        const char* what;
        Point2D point;
        uint32_t flags;
        int found;
        const BaseObject* hit;
    } cases[] = {
        {"a segment", {150, 102}, 0, kHitStroke, path->path.segments[0]},
        {"the start", {101, 99}, 0, kHitAnchor, path.get()},
        {"within the bounds", {150, 150}, 0, kHitNothing, nullptr},
        {"outside", {50, 50}, 0, kHitNothing, nullptr},
        {"hidden", {150, 100}, kArtHidden, kHitNothing, nullptr},
        {"a picture", {150, 100}, kArtRaster, kHitStroke, path.get()},
    };
    for (const auto& c : cases) {
        // Replaces the flags as a whole, so nothing carries over from the case before.
        path->flags = c.flags;
        BaseObject* hit = path.get();
        EXPECT_EQ(path->HitTestTopmost(mapping, c.point, &hit), c.found) << c.what;
        EXPECT_EQ(hit, c.hit) << c.what;
    }
}

TEST(ArtPath, MarqueeSelectsItWholeOrItsPoints)
{
    // The first rectangle holds only the start anchor. Modes 5 and 6 pick the same things as 1 and
    // 2 but toggle them. A segment stays selected while either of its anchors is, so taking off
    // the start gives "o=*=*". The rectangle that misses lies within the bounds, but it touches
    // neither segment, only the line that would close the contour.
    const struct {
        const char* what;
        const char* before;
        Rect2D rect;
        int mode;
        bool hit;
        const char* after;
    } cases[] = {
        {"whole", "o-o-o", {-1, -1, 1, 1}, 1, true, "*=*=*"},
        {"points", "o-o-o", {-1, -1, 1, 1}, 2, true, "*=o-o"},
        {"toggled off", "*=*=*", {-1, -1, 1, 1}, 5, true, "o-o-o"},
        {"a point toggled off", "*=*=*", {-1, -1, 1, 1}, 6, true, "o=*=*"},
        {"missed", "o-o-o", {2, 2, 5, 9}, 1, false, "o-o-o"},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<ArtPath> path(NewPath("0 0 m 10 0 L 10 10 L"));
        SetSelected(path->path, c.before);
        path->path.SelectPoints(0, nullptr);
        EXPECT_EQ(path->SelectInRect(c.rect, c.mode), c.hit) << c.what;
        EXPECT_EQ(GetSelected(path->path), c.after) << c.what;
    }
}

} // namespace
