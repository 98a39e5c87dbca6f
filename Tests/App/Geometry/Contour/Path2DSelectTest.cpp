/*
 * Checks how a contour's selection is changed, summed up in flags, hit by a point or rectangle,
 * and recorded and restored. Selections are written as pictures in which anchors and segments
 * alternate: * is a selected anchor and o another, = is a selected segment and - another.
 * SetSelected puts such a picture onto a contour, SelectPoints settles neighbours, summary bits
 * and handles and tells the owner, and GetSelected and GetSummary read the outcome. Art stands in
 * as the owner and keeps the mode it was told.
 */
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/PathOwner.h"
#include "App/Geometry/Selection.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Geometry/Contour/TextContour.h"
#include "Tests/App/Geometry/View/RecordingPort.h"

#include <gtest/gtest.h>

namespace {

// Three segments have four anchors, so pictures of kOpen take 7 characters. kClosed has four
// segments and takes 9; its first and last anchor are the same place and have to agree.
constexpr char kOpen[] = "10 10 m 40 10 l 40 20 60 20 60 10 c 90 10 l";
constexpr char kClosed[] = "10 10 m 90 10 l 90 90 l 10 90 l 10 10 l z";

class Art : public BaseObject, public PathOwner {
public:
    explicit Art(const char* text) : contour(text) { contour.owner = this; }

    int GetType() const override { return kTypeArtPath; }
    void Changed(int) override {}
    // The answer 5 is there to be recognised, as SelectPoints must hand it back to its caller.
    int ChildSelectionChanged(int mode, BaseObject* child) override
    {
        EXPECT_EQ(child, this);
        noticedMode = mode;
        return 5;
    }
    void Select(int, int) override {}
    bool IsSelected() const override { return false; }
    bool IsFullySelected() const override { return false; }
    BaseObject& GetObject() override { return *this; }
    Path2D& GetContour() override { return contour; }
    void GetOwnerBounds(BBox3D& bounds) override { bounds = BBox3D(contour.GetBounds()); }
    PathOwner* NewOwner() const override { return nullptr; }
    int OutlineContour(GfxPort&) override { return 0; }

    TextContour contour;
    // Stays at -1 until the owner is told of a change, which no mode in these tests equals.
    int noticedMode = -1;
};

// Which summary bits and handles are on: s(ome) a(ll) 1, < and > for the contour's own handles, then
// for each segment its handles.
std::string GetSummary(const Path2D& contour)
{
    std::string summary;
    const struct {
        PathFlag flag;
        char letter;
    } letters[] = {{kPathSomeSelected, 's'},
                   {kPathAllSelected, 'a'},
                   {kPathOneSelected, '1'},
                   {kPathStartHandleShown, '<'},
                   {kPathEndHandleShown, '>'}};
    for (const auto& l : letters)
        if (contour.flags & l.flag)
            summary += l.letter;
    // Each segment adds a space and two places, so three segments with nothing on give " .. ..
    // ..", with the space in front.
    for (const Segment2D* segment : contour.segments) {
        summary += ' ';
        summary += segment->flags & kSegHandle1Shown ? '(' : '.';
        summary += segment->flags & kSegHandle2Shown ? ')' : '.';
    }
    return summary;
}

} // namespace

TEST(Path2DSelect, CarriesAChangeOverToTheNeighbours)
{
    enum Reference { kStart, kOwner, kFirst, kSecond, kLast };
    // The picture before already holds the change at the reference, and SelectPoints carries it
    // on. In "o-o=*-o" the second segment and its anchor are on, so the segment behind that anchor
    // follows: "o-o=*=o". A segment that is off while its anchor is on, as in "*=*-*=o", means
    // that the anchor goes: it turns to o, the segment comes back because its other anchor is
    // selected, and the segment behind goes off.
    const struct {
        const char* what;
        const char *contour, *before;
        int mode;
        Reference reference;
        const char *after, *summary;
    } cases[] = {
        {"an anchor selected", kOpen, "o-o=*-o", 6, kSecond, "o-o=*=o", "s1 .. () .."},
        {"an anchor selected, the others not any more", kOpen, "*=o=*-o", 2, kSecond, "o-o=*=o", "s1 .. () .."},
        {"an anchor deselected", kOpen, "*=*-*=o", 6, kSecond, "*=*=o-o", "s .. .) .."},
        {"the segment deselected", kOpen, "o=*-o-o", 6, kSecond, "o=o-o-o", "s .. .. .."},
        {"a segment picked", kOpen, "o-o=o-o", 6, kSecond, "o-o=o-o", "s .. () .."},
        {"the start selected", kOpen, "*-o-o-o", 6, kStart, "*=o-o-o", "s1 .. .. .."},
        {"the start deselected", kOpen, "o=*=o-o", 6, kStart, "o=*=o-o", "s1 .. () .."},
        {"the closing anchor selected", kClosed, "o-o-o-o=*", 6, kLast, "*=o-o-o=*", "s1 .. .. .. .."},
        {"the closing anchor deselected", kClosed, "*=o-o-o-*", 6, kLast, "o-o-o-o-o", " .. .. .. .."},
        {"the start of a closed contour selected", kClosed, "*-o-o-o-o", 6, kStart, "*=o-o-o=*", "s1 .. .. .. .."},
        {"the start of a closed contour deselected", kClosed, "o=o-o-o=*", 6, kStart, "o-o-o-o-o", " .. .. .. .."},
        {"all by a segment", kOpen, "o-o=o-o", 1, kSecond, "*=*=*=*", "sa .. .. .."},
        {"all by the owner", kOpen, "*-o-o-o", 5, kOwner, "*=*=*=*", "sa .. .. .."},
        {"none by the owner", kOpen, "o=*=o-o", 7, kOwner, "o-o-o-o", " .. .. .."},
        {"a recount", kClosed, "*-o-*-o-o", 0, kStart, "*=o=*=o=*", "s .. .. .. .."},
        {"a notice alone", kOpen, "*-o-o-o", 4, kStart, "*-o-o-o", " .. .. .."},
    };
    for (const auto& c : cases) {
        Art art(c.contour);
        Path2D& contour = art.contour;
        SetSelected(contour, c.before);
        // Indexed by Reference, so both must keep the same order. A null reference stands for the
        // contour's start; kSecond is characters 3 and 4 of a picture, counted from 0.
        const BaseObject* const references[] = {nullptr, &art, contour.segments[0], contour.segments[1],
                                                contour.segments[contour.segments.Count() - 1]};
        EXPECT_EQ(contour.SelectPoints(c.mode, references[c.reference]), 5) << "the owner's answer";
        // The mode reaches the owner unchanged, even 4, which leaves the summary as it was
        // although an anchor is selected.
        EXPECT_EQ(art.noticedMode, c.mode);
        EXPECT_EQ(GetSelected(contour), c.after) << c.what;
        EXPECT_EQ(GetSummary(contour), c.summary) << c.what;
    }
}

TEST(Path2DSelect, ShowsTheHandlesThatCanBeEdited)
{
    TextContour contour("0 0 m 1 1 2 1 3 0 c 4 1 5 1 6 0 c 7 1 8 1 9 0 c");
    contour.startHandle = {-1, 0};
    contour.endHandle = {1, 0};
    // With one anchor selected, both handles of the segments beside it show, and at an end of the
    // contour its outer handle too. With several, a segment shows just the handle at its
    // unselected end: "o-*-*-o" gives "(." for the first segment, ".." between the two anchors and
    // ".)" for the last.
    const struct {
        const char *selected, *summary;
    } cases[] = {
        {"*=o-o-o", "s1< () .. .."}, {"o-o-o=*", "s1> .. .. ()"}, {"o=*=o-o", "s1 () () .."},
        {"o-*-*-o", "s (. .. .)"},   {"o-o=o-o", "s .. () .."},   {"*-*-*-*", "sa .. .. .."},
    };
    for (const auto& c : cases) {
        SetSelected(contour, c.selected);
        contour.SelectPoints(0, nullptr);
        EXPECT_EQ(GetSummary(contour), c.summary) << c.selected;
    }
    SetSelected(contour, "*=o-o-o");
    contour.SelectPoints(0, nullptr);
    // Takes the handles away, while the bits for some and one selected stay on.
    contour.ClearPointSelection(0);
    EXPECT_EQ(GetSummary(contour), "s1 .. .. ..");
}

TEST(Path2DSelect, HitsAnchorsBeforeHandlesBeforeStrokes)
{
    RecordingPort port(101, 101);
    ViewMapping mapping(&port);
    mapping.SetPageRect({0, 0}, {100, 100});
    TextContour contour("10 50 m 40 50 l 40 80 60 80 60 50 c");
    // Outer handles are offsets from their anchors: the start 10 50 gives a handle at 10 70 and
    // the end 60 50 one at 90 50.
    contour.startHandle = {0, 20};
    contour.endHandle = {30, 0};
    const struct {
        const char* what;
        // Hits have some play: 42 49 is two units beside its anchor, and 50 72 is half a unit
        // below the curve's middle at 50 + 0.75 * 30 = 72.5.
        Point2D point;
        PathHit hit, hitWithHandles;
        // The segment reported with the hit; -1 stands for null, which goes for the start and the
        // outer handles as well as for a miss.
        int segment;
    } cases[] = {
        {"the start, which the first line touches", {11, 51}, kHitAnchor, kHitAnchor, -1},
        {"an anchor", {42, 49}, kHitAnchor, kHitAnchor, 0},
        {"a line", {25, 52}, kHitStroke, kHitStroke, 0},
        {"a curve", {50, 72}, kHitStroke, kHitStroke, 1},
        {"the curve's first handle", {40, 80}, kHitNothing, kHitOutgoingHandle, 1},
        {"its second handle", {60, 80}, kHitNothing, kHitIncomingHandle, 1},
        {"the handle before the start", {10, 70}, kHitNothing, kHitIncomingHandle, -1},
        {"the handle behind the end", {90, 50}, kHitNothing, kHitOutgoingHandle, -1},
        {"nothing", {25, 80}, kHitNothing, kHitNothing, -1},
    };
    // The flags set in the second round are not taken back, so the round without handles has to
    // come first.
    for (bool handles : {false, true}) {
        if (handles) {
            contour.flags |= kPathStartHandleShown | kPathEndHandleShown;
            contour.segments[1]->flags |= kSegHandle1Shown | kSegHandle2Shown;
        }
        for (const auto& c : cases) {
            const PathHit expected = handles ? c.hitWithHandles : c.hit;
            // Handles that aren't shown are missed, and then no segment may be reported although
            // the case names one.
            Segment2D* const segment = expected && c.segment >= 0 ? contour.segments[c.segment] : nullptr;
            // Starts out as a real segment, so a call that leaves it alone on a miss is noticed.
            Segment2D* hit = contour.segments[0];
            EXPECT_EQ(contour.HitTestPoint(mapping, c.point, &hit), expected) << c.what;
            EXPECT_EQ(hit, segment) << c.what;
            EXPECT_EQ(contour.HitTestPoint(mapping, c.point, nullptr), expected) << c.what;
        }
    }
}

TEST(Path2DSelect, SelectsWhatARectangleTouches)
{
    // The first two rectangles hold one corner of kClosed each, with parts of the sides that meet
    // there. kRightSide touches the side at x = 90 between y = 40 and 60, away from its anchors.
    constexpr Rect2D kStartOnly(0, 0, 20, 20);
    constexpr Rect2D kCorner2(80, 80, 100, 100);
    constexpr Rect2D kRightSide(80, 40, 100, 60);
    constexpr Rect2D kAll(0, 0, 100, 100);
    // Anchors go before segments: a side is picked by itself just when no anchor is inside. Mode 1
    // adds, while 5 turns off what was on. In "o-o=*=*=o" the middle anchor goes off, yet the
    // segment behind it stays on because its other anchor is still selected. An anchor hit again
    // with mode 1 counts as a change although the picture stays the same.
    const struct {
        const char* what;
        const char* before;
        Rect2D rect;
        int mode;
        bool changed;
        const char* after;
    } cases[] = {
        {"an anchor", "o-o-o-o-o", kCorner2, 1, true, "o-o=*=o-o"},
        {"an anchor more", "*=o-o-o=*", kCorner2, 1, true, "*=o=*=o=*"},
        {"an anchor again", "o-o=*=o-o", kCorner2, 1, true, "o-o=*=o-o"},
        {"an anchor toggled off", "o-o=*=o-o", kCorner2, 5, true, "o-o-o-o-o"},
        {"an anchor toggled off beside another", "o-o=*=*=o", kCorner2, 5, true, "o-o-o=*=o"},
        {"the closing anchor", "o-o-o-o-o", kStartOnly, 1, true, "*=o-o-o=*"},
        {"the closing anchor toggled off", "*=o-o-o=*", kStartOnly, 5, true, "o-o-o-o-o"},
        {"a side without its anchors", "o-o-o-o-o", kRightSide, 1, true, "o-o=o-o-o"},
        {"a side toggled off", "o-o=o-o-o", kRightSide, 5, true, "o-o-o-o-o"},
        {"everything", "o-o-o-o-o", kAll, 1, true, "*=*=*=*=*"},
        {"everything toggled off", "*=*=*=*=*", kAll, 6, true, "o-o-o-o-o"},
        {"nothing", "o-o=*=o-o", {30, 30, 60, 60}, 5, false, "o-o=*=o-o"},
    };
    for (const auto& c : cases) {
        Art art(kClosed);
        SetSelected(art.contour, c.before);
        EXPECT_EQ(art.contour.SelectPointsInRect(c.rect, c.mode), c.changed) << c.what;
        EXPECT_EQ(GetSelected(art.contour), c.after) << c.what;
        // The owner is told with mode 0, whatever mode the rectangle was used with, and isn't told
        // at all when nothing was hit.
        EXPECT_EQ(art.noticedMode, c.changed ? 0 : -1) << c.what;
    }
    TextContour curve("10 10 m 10 50 90 50 90 10 c");
    // The curve's middle is (50, 10 + 0.75 * 40) = (50, 40), inside the rectangle, while both
    // anchors are outside.
    EXPECT_TRUE(curve.SelectPointsInRect({45, 35, 55, 45}, 1));
    EXPECT_EQ(GetSelected(curve), "o=o");
}

TEST(Path2DSelect, RecordsAndRestoresEverySelection)
{
    const unsigned objects = CountGeometryObjects();
    for (const char* text : {kOpen, kClosed})
        for (unsigned bits = 0; bits < 512; bits++) {
            Art art(text);
            Path2D& contour = art.contour;
            std::string picture = GetSelected(contour);
            for (unsigned i = 0; i < picture.size(); i++)
                if (bits >> i & 1)
                    picture[i] = i % 2 ? '=' : '*';
            SetSelected(contour, picture.c_str());
            // Settles the picture first, since arbitrary bits may leave a segment off beside a
            // selected anchor, and a restored selection comes back settled.
            contour.SelectPoints(0, nullptr);
            const std::string selected = GetSelected(contour);
            const std::string summary = GetSummary(contour);

            Selection record;
            ASSERT_EQ(contour.BuildPointSelection(art, record), 0);
            const bool any = contour.flags & kPathSomeSelected;
            // Nothing selected leaves the record empty, and restoring from it must still clear the
            // selection made below.
            ASSERT_EQ(record.entries.Count(), any ? 1 : 0);
            if (any) {
                EXPECT_EQ(record.entries[0]->bounds, BBox3D(contour.GetBounds()));
                // An entry without children stands for the whole contour; a partial selection
                // needs them.
                EXPECT_EQ(!record.entries[0]->children, static_cast<bool>(contour.flags & kPathAllSelected));
            }

            // From another selection, whose handles must not stay.
            SetSelected(contour, "o=*=o-o");
            contour.SelectPoints(0, nullptr);
            record.entries.SetCursor(0);
            contour.SelectFromEntry(art, record);
            ASSERT_EQ(GetSelected(contour), selected);
            ASSERT_EQ(GetSummary(contour), summary) << selected;
        }
    EXPECT_EQ(CountGeometryObjects(), objects);
}

TEST(Path2DSelect, EntriesOfOthersDeselect)
{
    Art art(kOpen), other(kOpen);
    SetSelected(art.contour, "*=o-o-o");
    Selection record;
    // With 1 as the last argument an unselected contour is passed over; with 0 it is recorded as a
    // whole, which is why restoring it below selects everything.
    EXPECT_EQ(other.contour.AddPointSelection(other, record, 1), 0);
    EXPECT_EQ(record.entries.Count(), 0) << "it isn't selected";
    EXPECT_EQ(other.contour.AddPointSelection(other, record, 0), 0);
    EXPECT_EQ(record.entries.Count(), 1);
    // The entry belongs to the other art, so this contour loses the selection it had.
    art.contour.SelectFromEntry(art, record);
    EXPECT_EQ(GetSelected(art.contour), "o-o-o-o");
    other.contour.SelectFromEntry(other, record);
    EXPECT_EQ(GetSelected(other.contour), "*=*=*=*");
}

TEST(Path2DSelect, RecordsNothingWithoutMemory)
{
    Art art(kOpen);
    // A partial selection makes the entry carry children, so there is more than the entry itself
    // to fail and to free.
    SetSelected(art.contour, "*=*=o-o");
    art.contour.SelectPoints(0, nullptr);
    const unsigned objects = CountGeometryObjects();
    for (int successes = 0;; ++successes) {
        Selection record;
        AllocationFault fault(successes);
        const int failed = art.contour.BuildPointSelection(art, record);
        EXPECT_EQ(failed, fault.Struck() ? 1 : 0);
        EXPECT_EQ(record.entries.Count(), fault.Struck() ? 0 : 1);
        if (!fault.Struck())
            break;
        // Checked after failures alone, because a record that succeeded still holds its objects
        // here.
        EXPECT_EQ(CountGeometryObjects(), objects) << successes;
    }
}

TEST(Path2DSelect, DraggingAHandleBendsOrStraightensItsSegment)
{
    const struct {
        const char* what;
        const char* contour;
        Point2D handle;
        const char* after;
    } cases[] = {
        {"out of a line", "0 0 m 4 0 l 8 0 l", {5, 3}, "0 0 m 4 0 l 5 3 8 0 8 0 C"},
        {"back onto a line's anchor", "0 0 m 4 0 l 8 0 l", {4, 0}, "0 0 m 4 0 l 8 0 l"},
        {"of a curve", "0 0 m 4 0 l 5 5 7 5 8 0 c", {5, 3}, "0 0 m 4 0 l 5 3 7 5 8 0 c"},
        {"back into a curve", "0 0 m 4 0 l 5 5 7 5 8 0 c", {4, 0}, "0 0 m 4 0 l 4 0 7 5 8 0 c"},
        {"the last one back", "0 0 m 4 0 l 5 5 8 0 8 0 c", {4, 0}, "0 0 m 4 0 l 8 0 L"},
    };
    for (const auto& c : cases) {
        TextContour contour(c.contour);
        contour.segments.SetCursor(1);
        // Caches the bounds, so the comparison at the end fails if a changed handle leaves the old
        // ones valid.
        contour.GetBounds();
        {
            AllocationFault fault(0);
            contour.SetOutHandleAtCursor(c.handle);
            // Cases that need no new segment aren't struck; they are changed here already, and the
            // second call repeats the same handle.
            if (fault.Struck()) {
                EXPECT_EQ(ToText(contour), c.contour) << c.what;
            }
        }
        contour.SetOutHandleAtCursor(c.handle);
        EXPECT_EQ(ToText(contour), c.after) << c.what;
        EXPECT_EQ(contour.segments.Current()->owner, &contour);
        EXPECT_EQ(contour.GetBounds(), TextContour(c.after).GetBounds()) << c.what;
    }
}
