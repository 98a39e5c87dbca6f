/*
 * Tests how a contour takes over, copies, measures, reshapes and writes out its segments.
 * TextContour builds one from a short text and ToText turns it back, so most results are compared
 * as text, where a capital letter marks a segment with the corner flag. Bounds are cached behind
 * flags, and several tests measure before a change so that a stale value would show. Ownership is
 * checked by counting geometry objects before and after, also while allocations fail.
 */
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/View/PathOutput.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

constexpr char kSquare[] = "0 0 m 8 0 l 8 8 l 0 8 l 0 0 l z";

// Returns the control point next to the chosen end, as a reference into the curve, which has to
// outlive it.
const Point2D& LastControl(const Bezier2D& curve, bool atEnd)
{
    return atEnd ? curve.p2 : curve.p1;
}

} // namespace

TEST(Path2D, TakesOverSegmentsThatHaveALength)
{
    const unsigned objects = CountGeometryObjects();
    {
        TextContour contour("0 0 m 4 0 l");
        contour.endHandle = {1, 1};
        contour.GetBounds();
        contour.GetExactBounds();
        // The line ends where the contour already ends and has no length. It is taken and freed
        // but not added, so the end handle and both valid bounds stay.
        EXPECT_EQ(contour.AppendSegment(new LineSegment2D({4, 0})), 0);
        EXPECT_EQ(ToText(contour), "0 0 m 4 0 l");
        EXPECT_EQ(contour.endHandle, Point2D(1, 1));
        EXPECT_EQ(contour.flags, kPathAnyBoundsValid);

        LineSegment2D* const line = new LineSegment2D({4, 4});
        line->flags |= kSegNoStroke;
        EXPECT_EQ(contour.AppendSegment(line), 0);
        EXPECT_EQ(line->owner, &contour);
        // A segment that is really added makes the end handle obsolete and the bounds invalid, and
        // passes its missing stroke on to the contour's flags.
        EXPECT_EQ(contour.endHandle, Point2D());
        EXPECT_EQ(contour.flags, kPathHasNoStroke);

        EXPECT_EQ(contour.AppendSegment(new BezierSegment2D({5, 5}, {6, 4}, {4, 4})), 0) << "a loop has a length";
        EXPECT_EQ(contour.segments.Count(), 3);
    }
    EXPECT_EQ(CountGeometryObjects(), objects);
}

TEST(Path2D, AppendsAnotherBehindAStraightJoint)
{
    // Where the ends differ, a line closes the gap and both its ends become corners: 4 0 and 6 0
    // give "4 0 L 6 0 L". A contour without segments has none to mark, so its own kPathStartCorner
    // takes the corner instead.
    const struct {
        const char *contour, *other, *joined;
        bool startCorner;
    } cases[] = {
        {"0 0 m 4 0 l", "4 0 m 4 4 l", "0 0 m 4 0 l 4 4 l", false},
        {"0 0 m 4 0 l", "6 0 m 6 4 l", "0 0 m 4 0 L 6 0 L 6 4 l", false},
        {"0 0 m", "6 0 m 6 4 l", "0 0 m 6 0 L 6 4 l", true},
        {"0 0 m 4 0 l", "4 0 m", "0 0 m 4 0 l", false},
    };
    for (const auto& c : cases) {
        TextContour contour(c.contour);
        const TextContour other(c.other);
        EXPECT_EQ(contour.AppendPath(&other), 0);
        EXPECT_EQ(ToText(contour), c.joined);
        EXPECT_EQ(static_cast<bool>(contour.flags & kPathStartCorner), c.startCorner);
    }
    TextContour contour("0 0 m 4 0 l");
    EXPECT_EQ(contour.AppendPath(nullptr), 0);
    EXPECT_EQ(ToText(contour), "0 0 m 4 0 l");
}

TEST(Path2D, CopiesKeepEverythingButTheOwner)
{
    TextContour contour("0 0 m 4 0 L 4 4 0 4 0 0 c z");
    LineSegment2D owner;
    contour.owner = &owner;
    contour.startHandle = {1, 2};
    contour.endHandle = {3, 4};
    contour.GetBounds();

    const Path2D copy(contour);
    const std::unique_ptr<Path2D> clone(contour.Clone());
    for (const Path2D* other : {&copy, static_cast<const Path2D*>(clone.get())}) {
        EXPECT_EQ(ToText(*other), ToText(contour));
        EXPECT_EQ(other->flags, contour.flags);
        EXPECT_EQ(other->startHandle, Point2D(1, 2));
        EXPECT_EQ(other->endHandle, Point2D(3, 4));
        EXPECT_EQ(other->bounds, contour.bounds);
        EXPECT_EQ(other->owner, nullptr);
        // The segments are copied too and point to their new contour, while the contour's own
        // owner is not taken along.
        EXPECT_EQ(other->segments[0]->owner, other);
    }
}

TEST(Path2D, CloneIntoAnotherContourMeasuresTheWhole)
{
    TextContour contour("0 0 m 4 0 l");
    // Measured first, so the source holds valid bounds of 0 0 4 0, which would be wrong for the
    // joined contour.
    contour.GetBounds();
    TextContour longer("0 9 m 0 0 l");
    EXPECT_EQ(contour.Clone(&longer), &longer);
    EXPECT_EQ(ToText(longer), "0 9 m 0 0 l 4 0 l");
    EXPECT_EQ(longer.GetBounds(), Rect2D(0, 0, 4, 9));
}

TEST(Path2D, BoundsHoldControlPointsAndHandlesOrJustTheCurve)
{
    TextContour contour("0 0 m 0 4 8 4 8 0 c");
    EXPECT_EQ(contour.GetBounds(), Rect2D(0, 0, 8, 4));
    const Rect2D& exact = contour.GetExactBounds();
    EXPECT_EQ(exact.x1, 8);
    // The curve rises to 0.75 * 4 = 3, while the control points reach 4.
    EXPECT_NEAR(exact.y1, 3, 0.05);

    // Writing through the reference tells the contour nothing. It goes on answering with the
    // cached bounds until Changed is called on the segment.
    contour.segments[0]->GetPoint(2) = {8, -1};
    EXPECT_EQ(contour.GetBounds(), Rect2D(0, 0, 8, 4)) << "until told";
    contour.segments[0]->Changed(kBoundsChanged);
    EXPECT_EQ(contour.GetBounds(), Rect2D(0, -1, 8, 4));
    EXPECT_LT(contour.GetExactBounds().y0, -0.9f);

    // The height is 27 * t * (1 - t)^2, greatest at t = 1/3 with 27 / 3 * 4 / 9 = 4. The three
    // sizes make sure that the search is as exact for tiny curves as for large ones.
    for (const float size : {0.01f, 1.0f, 1000.0f}) {
        Path2D wave;
        wave.AppendNew(new BezierSegment2D(Point2D(5, 9) * size, Point2D(10, 0) * size, Point2D(15, 0) * size));
        EXPECT_FLOAT_EQ(wave.GetExactBounds().y1, 4 * size);
    }

    Path2D point({1, 1});
    // Handles are offsets and count for the bounds: from 1 1 they reach -2 1 and 1 6.
    point.startHandle = {-3, 0};
    point.endHandle = {0, 5};
    EXPECT_EQ(point.GetBounds(), Rect2D(-2, 1, 1, 6));
}

TEST(Path2D, HitsARectangleWithItsOutlineOrFromAround)
{
    // A rectangle hits when the outline touches it or the contour surrounds it. The curve's top is
    // at y = 3, so one from 3.6 to 3.9 misses although the control points lie at 4.
    const struct {
        const char* what;
        const char* contour;
        Rect2D rect;
        bool hits;
    } cases[] = {
        {"a side", kSquare, {7, 3, 9, 4}, true},
        {"the square surrounds it", kSquare, {3, 3, 4, 4}, true},
        {"beside the square", kSquare, {9, 3, 10, 4}, false},
        {"the curve", "0 0 m 0 4 8 4 8 0 c", {3.5f, 2.5f, 4.5f, 3.5f}, true},
        {"between the curve and its control points", "0 0 m 0 4 8 4 8 0 c", {3.5f, 3.6f, 4.5f, 3.9f}, false},
        {"a point has no outline", "0 0 m", {-1, -1, 1, 1}, false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(TextContour(c.contour).HitsRect(c.rect), c.hits) << c.what;
}

TEST(Path2D, ClearKeepsTheStartOnly)
{
    TextContour contour(kSquare);
    contour.start = {0, 1};
    // Clear drops this flag too, along with the one for closed.
    contour.flags |= kPathLocked;
    contour.Clear();
    EXPECT_EQ(ToText(contour), "0 1 m");
    EXPECT_EQ(contour.flags, 0u);
}

TEST(Path2D, InsertsBesideTheCursor)
{
    TextContour contour("0 0 m 4 0 l 4 4 l");
    contour.segments.SetCursor(0);
    EXPECT_EQ(contour.PrevSegment(), nullptr);
    EXPECT_EQ(contour.NextSegment(), contour.segments[1]);
    // Measured before each insertion, so both must make the cached bounds invalid to come out
    // right.
    contour.GetBounds();
    EXPECT_EQ(contour.InsertAfterCursor(new LineSegment2D({9, 0})), 0);
    EXPECT_EQ(contour.GetBounds(), Rect2D(0, 0, 9, 4));
    EXPECT_EQ(contour.Prepend(new LineSegment2D({0, -7})), 0);
    EXPECT_EQ(contour.GetBounds(), Rect2D(0, -7, 9, 4));
    EXPECT_EQ(ToText(contour), "0 0 m 0 -7 l 4 0 l 9 0 l 4 4 l");
}

TEST(Path2D, BendsACurveThroughANewMiddle)
{
    // The middle is (p0 + 3 * p1 + 3 * p2 + p3) / 8 and can move just as far as the handles'
    // directions allow. The first case goes from (4, 1.5) by (1, 3) to (5, 4.5), while the arch
    // has upright handles and keeps x = 4. A handle that would have to turn round ends with length
    // 0: in the last case the end handle vanishes, the start's becomes (6, 6), and the middle is
    // (50 / 8, 18 / 8).
    const struct {
        const char* what;
        Bezier2D curve;
        Point2D offset;
        Point2D middle; // afterwards
    } cases[] = {
        {"handles that meet", {{0, 0}, {1, 2}, {7, 2}, {8, 0}}, {1, 3}, {5, 4.5f}},
        {"one handle long", {{0, 0}, {6, 6}, {8, 1}, {8, 0}}, {-1, 0}, {5.25f, 2.625f}},
        {"an arch moves along its handles", {{0, 0}, {0, 4}, {8, 4}, {8, 0}}, {2, 4}, {4, 6}},
        {"no handle at the start", {{0, 0}, {0, 0}, {8, 4}, {8, 0}}, {2, 4}, {4, 3}},
        {"none but for rounding", {{0, 0}, {7e-7f, 0}, {8, 4}, {8, 0}}, {2, 4}, {4, 3}},
        {"no offset", {{0, 0}, {0, 4}, {8, 4}, {8, 0}}, {0, 0}, {4, 3}},
        {"an arch is flat when it is pulled through", {{0, 0}, {0, 4}, {8, 4}, {8, 0}}, {0, -9}, {4, 0}},
        {"and so are handles that meet", {{0, 0}, {1, 2}, {7, 2}, {8, 0}}, {0, -9}, {4, 0}},
        {"one of them alone", {{0, 0}, {4, 4}, {8, 4}, {8, 0}}, {3, -3}, {6.25f, 2.25f}},
    };
    for (const auto& c : cases) {
        Bezier2D curve = c.curve;
        Path2D::ReshapeBezierThrough(curve, c.offset);
        EXPECT_NEAR((curve.PointAt(0.5) - c.middle).Length(), 0, 1e-5) << c.what;
        EXPECT_EQ(curve.p0, c.curve.p0);
        EXPECT_EQ(curve.p3, c.curve.p3);
        for (bool atEnd : {false, true}) {
            const Point2D& anchor = atEnd ? curve.p3 : curve.p0;
            const Point2D before = LastControl(c.curve, atEnd) - anchor;
            const Point2D after = LastControl(curve, atEnd) - anchor;
            // Handles keep their direction: no cross product means parallel, and a dot product of
            // at least 0 means not reversed, with 0 for one that has vanished.
            EXPECT_NEAR(Cross(before, after), 0, 1e-4) << c.what << atEnd;
            EXPECT_GE(Dot(before, after), 0) << c.what << atEnd;
        }
    }
}

TEST(Path2D, WritesItselfAsPostScript)
{
    // Builds a contour again from the calls it receives, so the text that comes back shows points,
    // order and corners at once.
    struct Recorder : PathOutput {
        void MoveTo(const Point2D& p) override { contour.start = p; }
        void LineTo(const Point2D& end, bool corner) override { Append(new LineSegment2D(end), corner); }
        void CurveTo(const Point2D& c1, const Point2D& c2, const Point2D& end, bool corner) override
        {
            Append(new BezierSegment2D(c1, c2, end), corner);
        }
        void Append(Segment2D* segment, bool corner)
        {
            segment->flags |= corner ? uint32_t{kSegCorner} : 0;
            contour.AppendNew(segment);
        }
        Path2D contour;
    } recorder;
    constexpr char kText[] = "1 2 m 4.5 0 L 4 4 0 4 0 0 c 1 1 l 1 1 2 2 3 4 C";
    TextContour(kText).WritePostScript(recorder);
    EXPECT_EQ(ToText(recorder.contour), kText);
}

// Whatever allocation fails: nothing is lost or leaked, and the contour can be used.
TEST(Path2D, SurvivesWantOfMemory)
{
    const TextContour other("9 9 m 4 0 L 4 4 0 4 0 0 c 1 1 l 2 2 l 3 3 l 4 4 l");
    const unsigned objects = CountGeometryObjects();
    for (int successes = 0;; ++successes) {
        TextContour contour("0 0 m 4 0 l 5 0 l 6 0 l");
        const unsigned held = CountGeometryObjects();
        AllocationFault fault(successes);
        const bool appended = contour.AppendPath(&other) == 0;
        EXPECT_EQ(appended, !fault.Struck());
        // The contour began with three segments, so each further object must be one of its
        // segments. A half-finished append may leave some, but none outside the list.
        EXPECT_EQ(CountGeometryObjects() - held, static_cast<unsigned>(contour.segments.Count()) - 3);
        EXPECT_EQ(contour.GetBounds().x0, appended ? 0 : contour.bounds.x0);
        if (!fault.Struck())
            break;
    }
    for (int successes = 0;; ++successes) {
        AllocationFault fault(successes);
        const std::unique_ptr<Path2D> clone(other.Clone());
        const Path2D copy(other);
        // A constructor can't answer with an error, so a copy that failed is empty; it may not
        // hold a part of the segments.
        EXPECT_TRUE(copy.segments.IsEmpty() || ToText(copy) == ToText(other));
        if (!fault.Struck())
            break;
        // One fault covers both the clone and the copy, so if it struck, at least one of them has
        // to show it.
        EXPECT_TRUE(!clone || copy.segments.IsEmpty());
    }
    EXPECT_EQ(CountGeometryObjects(), objects);

    TextContour full("0 0 m 1 0 l 2 0 l 3 0 l 4 0 l 5 0 l"); // the next one needs a larger list
    full.endHandle = {1, 1};
    // Kept in a unique_ptr because an append that fails doesn't take the segment over; the test
    // still has to free it.
    const std::unique_ptr<Segment2D> line(new LineSegment2D({6, 0}));
    AllocationFault fault(0);
    EXPECT_EQ(full.AppendSegment(line.get()), 1);
    EXPECT_EQ(line->owner, nullptr) << "it stays the caller's";
    // A successful append would have cleared the handle, so it may be touched just after the list
    // has grown.
    EXPECT_EQ(full.endHandle, Point2D(1, 1));
}
