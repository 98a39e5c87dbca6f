/*
 * Puts small squares, groups and texts into an ArtList and checks what the list sums up about them
 * and what it does to them. Describe turns a list into text: * marks what is selected, L what is
 * locked, H what is hidden and M a mask, and parentheses enclose a group. NewSquare(x, y) makes a
 * square of side 10 at that place, from which the expected bounds follow. Where a test selects
 * objects directly and needs the list's counts, it calls ChildSelectionChanged afterwards. The
 * memory tests let more allocations succeed in each round, until one passes without a failure.
 */
#include "App/Art/Lists/ArtList.h"

#include "App/Art/Artwork.h"
#include "App/Art/Text/ArtText.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/View/RecordingPort.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

// Its maximum lies below its minimum, so no square or union of squares gives this value. Getting
// it back shows that the list had nothing to measure and left the caller's rectangle as it was.
constexpr Rect2D kUntouched(-1, -2, -3, -4);

// The list takes the objects over: the callers keep at most a plain pointer for later use and do
// not delete what they passed.
void Fill(ArtList& list, std::initializer_list<Art*> objects)
{
    for (Art* art : objects)
        list.Append(art);
}

Rect2D BoundsOf(const ArtList& list, bool selectedOnly = false)
{
    Rect2D bounds = kUntouched;
    list.GetBounds(bounds, selectedOnly, nullptr);
    return bounds;
}

Rect2D ExactBoundsOf(const ArtList& list)
{
    Rect2D bounds = kUntouched;
    list.GetBoundsExact(bounds, false, nullptr);
    return bounds;
}

// Answers a stop code when it is drawn.
class StoppingPath : public ArtPath {
public:
    StoppingPath(int answer, int& drawn) : answer(answer), drawn(drawn) {}
    int DrawFiltered(ViewMapping&, int, const Matrix4*) override
    {
        // Counted before answering, so the object that stops the drawing is included. The objects
        // of one list share the counter by reference.
        drawn++;
        return answer;
    }

private:
    int answer;
    int& drawn;
};

TEST(ArtList, SharedListsLiveAsLongAsTheirLastHolder)
{
    const unsigned before = CountArtObjects();
    ArtList* const list = new ArtList;
    Fill(*list, {NewSquare(0, 0)});
    // The list now has two holders, its creator and this one. The first Release leaves it usable,
    // the second ends it, and the pointer must not be used after that.
    list->AddReference();
    // The clone has objects of its own and can therefore still be described when the first list is
    // gone.
    ArtList* const copy = list->Clone();

    list->Release();
    EXPECT_EQ(Describe(*list), "0,0");
    list->Release();
    EXPECT_EQ(Describe(*copy), "0,0");
    copy->Release();
    EXPECT_EQ(CountArtObjects(), before);
}

TEST(ArtList, BoundsSkipWhatIsEmptyOrNotSelected)
{
    ArtPath* const selected = NewSquare(20, 0);
    ArtList list;
    EXPECT_EQ(BoundsOf(list), kUntouched);
    Fill(list, {NewGroup(), NewGroup({NewGroup()})});
    EXPECT_EQ(BoundsOf(list), kUntouched) << "empty groups lie nowhere";

    // The square inside the group reaches from 50 to 60 and sets the upper corner, so bounds look
    // into groups. The empty groups added before still contribute nothing.
    Fill(list, {NewSquare(0, 0), selected, NewGroup({NewSquare(50, 50)})});
    EXPECT_EQ(BoundsOf(list), Rect2D(0, 0, 60, 60));
    EXPECT_EQ(BoundsOf(list, true), kUntouched);
    // Only the object is told, not the list. The bounds of the selection must still find it.
    selected->Select(1, 0);
    EXPECT_EQ(BoundsOf(list, true), Rect2D(20, 0, 30, 10));
    // Asking for the bounds of the selection must not replace the bounds of the whole list.
    EXPECT_EQ(BoundsOf(list), Rect2D(0, 0, 60, 60));
}

TEST(ArtList, BoundsFollowEveryChange)
{
    ArtList list;
    Fill(list, {NewSquare(0, 0), NewSquare(20, 0)});
    // Asks for both kinds of bounds after each step. Since they have been asked for before the
    // next change as well, a result kept from the earlier step would show up as a wrong place.
    const auto lies = [&](const Rect2D& place, const char* after) {
        EXPECT_EQ(BoundsOf(list), place) << after;
        EXPECT_EQ(ExactBoundsOf(list), place) << after;
    };
    lies({0, 0, 30, 10}, "the beginning");
    list.TranslateSelected({5, 5}, false);
    lies({5, 5, 35, 15}, "a move");
    // Scaling works from the origin and not from the list's own corner: 5,5,35,15 times 2 and 4
    // becomes 10,20,70,60.
    list.ScaleAll({2, 4});
    lies({10, 20, 70, 60}, "scaling");
    Matrix4 matrix;
    matrix.Translate(-10, -20, 0);
    list.TransformSelected(matrix, false);
    lies({0, 0, 60, 40}, "a transformation");
    list.Prepend(NewSquare(-10, 0));
    lies({-10, 0, 60, 40}, "an insertion");
    // The cursor picks what is deleted, here the square just prepended at -10. Without it the
    // bounds shrink back to where they began.
    list.SetCursor(0);
    list.DeleteAtCursor(nullptr);
    lies({0, 0, 60, 40}, "a removal");
}

TEST(ArtList, OnlySelectedUnlockedObjectsMove)
{
    ArtPath* const locked = NewSquare(20, 0);
    ArtPath* const hidden = NewSquare(40, 0);
    ArtList list;
    Fill(list, {NewSquare(0, 0), locked, hidden, NewSquare(60, 0)});
    locked->SetFlags(kArtLocked);
    hidden->SetFlags(kArtHidden);
    list.SelectAll(true);
    // The last square stays behind because it is not selected, the two in the middle although they
    // are. That leaves the first as the only one to move.
    list[3]->Select(0, 0);

    list.TranslateSelected({0, 5}, true);
    EXPECT_EQ(Describe(list), "0,5* 20,0*L 40,0*H 60,0");
    Matrix4 matrix;
    matrix.Translate(0, 5, 0);
    list.TransformSelected(matrix, true);
    EXPECT_EQ(Describe(list), "0,10* 20,0*L 40,0*H 60,0");
}

TEST(ArtList, TheSelectionOfOneObjectCountsForTheOthers)
{
    // The squares at 0 and 20 are selected, the one at 40 is not, and the one at 20 is passed as
    // the object that changed. Modes 1 and 5 carry its state over to the others, 2 and 3 leave it
    // as the only one selected, and 0 and 6 just count. Mode 4 changes neither the objects nor the
    // count, which is still 0 because the list has not been told of the two direct selections.
    const struct {
        const char* what;
        int mode;
        const char* expected;
        int32_t selected;
    } cases[] = {
        {"a recount", 0, "0,0* 20,0* 40,0", 2},
        {"one for all", 1, "0,0* 20,0* 40,0*", 3},
        {"one alone", 2, "0,0 20,0* 40,0", 1},
        {"one alone, too", 3, "0,0 20,0* 40,0", 1},
        {"nothing", 4, "0,0* 20,0* 40,0", 0},
        {"a toggled one for all", 5, "0,0* 20,0* 40,0*", 3},
        {"points were toggled", 6, "0,0* 20,0* 40,0", 2},
    };
    for (const auto& c : cases) {
        ArtList list;
        Fill(list, {NewSquare(0, 0), NewSquare(20, 0), NewSquare(40, 0)});
        list[0]->Select(1, 0);
        list[1]->Select(1, 0);
        list.ChildSelectionChanged(c.mode, list[1]);
        EXPECT_EQ(Describe(list), c.expected) << c.what;
        EXPECT_EQ(list.SelectedCount(), c.selected) << c.what;
        EXPECT_EQ(list.FullySelectedCount(), c.selected) << c.what;
    }
}

TEST(ArtList, TogglingDeselectsEverythingOnceAnythingIsSelected)
{
    ArtList list;
    Fill(list, {NewSquare(0, 0), NewSquare(20, 0)});
    list[0]->Select(1, 0);
    // Brings the list's count up to date after the direct selection, before the toggle is decided.
    list.ChildSelectionChanged(0, list[0]);
    // One of two is selected, so the first toggle clears both. The second finds nothing selected
    // and selects both.
    list.SelectAll(false, true);
    EXPECT_EQ(Describe(list), "0,0 20,0");
    list.SelectAll(false, true);
    EXPECT_EQ(Describe(list), "0,0* 20,0*");
    EXPECT_TRUE(list.AllSelected());
}

TEST(ArtList, RemovedObjectsAreNoLongerCounted)
{
    ArtGroup* const partly = NewGroup({NewSquare(0, 0), NewSquare(20, 0)});
    ArtList list;
    Fill(list, {partly, NewSquare(40, 0), NewSquare(60, 0)});
    list.SelectAll(true);
    // Takes one of the group's two squares out of the selection. The group still counts as
    // selected but no longer as fully selected, hence 3 against 2.
    partly->children[0]->ToggleSelection();
    list.ChildSelectionChanged(0, partly);
    ASSERT_EQ(list.SelectedCount(), 3);
    ASSERT_EQ(list.FullySelectedCount(), 2);

    list.SetCursor(0);
    // Deleting the partly selected group lowers only the first count, from 3 to 2. The count of
    // fully selected objects did not include it.
    list.DeleteAtCursor(nullptr);
    EXPECT_EQ(list.SelectedCount(), 2);
    EXPECT_EQ(list.FullySelectedCount(), 2);

    // Removing an object does not delete it, so this pointer owns it from then on. The first call
    // answers 1, which is its index here, and the second -1 because it is no longer in the list.
    const std::unique_ptr<Art> last(list[1]);
    EXPECT_EQ(list.RemoveItem(nullptr, last.get()), 1);
    EXPECT_EQ(list.RemoveItem(nullptr, last.get()), -1);
    EXPECT_EQ(list.SelectedCount(), 1);
    EXPECT_EQ(Describe(list), "40,0*");
}

TEST(ArtList, AMarqueeThatHitsNothingForgetsNoSelection)
{
    Artwork artwork;
    ArtList& list = artwork.children;
    artwork.AppendChild(NewSquare(0, 0));
    artwork.AppendChild(NewGroup({NewSquare(40, 0), NewSquare(60, 0)}));
    list[0]->Select(1, 0);
    list.ChildSelectionChanged(0, list[0]);
    // The cases share one artwork, so a selection lost in one of them would also spoil the next.
    // The third rectangle, from 52 to 55, lies within the group's bounds of 40 to 70 but between
    // its squares, which end at 50 and begin at 60. The last one crosses the edge of the first
    // square: mode 0 reports the hit and selects nothing.
    const struct {
        const char* what;
        Rect2D rect;
        int mode;
        bool answer;
    } cases[] = {
        {"between the objects", {20, 2, 25, 4}, 5, false},
        {"beside all of them", {20, 50, 25, 60}, 5, false},
        {"between the objects of a group", {52, 2, 55, 4}, 5, false},
        {"only a test", {2, -2, 5, 4}, 0, true},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(list.SelectInRect(c.rect, c.mode), c.answer) << c.what;
        EXPECT_EQ(list.SelectedCount(), 1) << c.what;
        EXPECT_EQ(Describe(list), "0,0* (40,0 60,0)") << c.what;
    }
}

// Counts how often it is asked whether it is selected.
class AskedPath : public ArtPath {
public:
    // The objects all lie on the same place, so one marquee over a corner catches them together.
    explicit AskedPath(int& asked) : asked(asked) { SetRectangle(0, 0, 10, 10); }
    bool IsSelected() const override
    {
        asked++;
        return ArtPath::IsSelected();
    }

private:
    int& asked;
};

TEST(ArtList, ChangesOfManyObjectsAreCountedTogether)
{
    constexpr int kObjects = 100;
    int asked = 0;
    Artwork artwork;
    ArtGroup* const group = new ArtGroup;
    artwork.AppendChild(group);
    for (int i = 0; i < kObjects; i++)
        group->AppendChild(new AskedPath(asked));

    // The order matters, because each case starts from what the one before has left: the marquee
    // selects all 100, the toggle clears them, and hiding and showing them selects them again.
    const struct {
        const char* what;
        void (*change)(Artwork& artwork);
        int selected;
    } cases[] = {
        {"a marquee",
         [](Artwork& art) {
             art.SelectInRect({-5, -5, 5, 5}, 2);
         },
         kObjects},
        {"toggled", [](Artwork& art) { art.ToggleSelection(); }, 0},
        {"shown again",
         [](Artwork& art) {
             art.SetFlagsDeep(kArtHidden);
             art.ClearFlagsAndSelect(kArtHidden);
         },
         kObjects},
    };
    for (const auto& c : cases) {
        asked = 0;
        c.change(artwork);
        EXPECT_EQ(group->children.SelectedCount(), c.selected) << c.what;
        EXPECT_EQ(artwork.IsSelected(), c.selected > 0) << c.what;
        // If the group counted its children anew for each changed child, 100 objects would be
        // asked 100 times, which makes 10000. The limit of 1000 allows a few passes over the whole
        // group but not one for each object.
        EXPECT_LT(asked, 10 * kObjects) << c.what;
    }
}

TEST(ArtList, SumsUpFlags)
{
    // An empty list answers that the flag is nowhere, although it would also be true that no
    // object lacks it. Another flag, such as hidden in the third case, does not count.
    const struct {
        const char* what;
        std::initializer_list<uint32_t> flags;
        FlagState state;
    } cases[] = {
        {"no objects", {}, kFlagsNowhere},
        {"on all", {kArtLocked, kArtLocked}, kFlagsEverywhere},
        {"on none", {0, kArtHidden}, kFlagsNowhere},
        {"on some", {kArtLocked, 0}, kFlagsMixed},
    };
    for (const auto& c : cases) {
        ArtList list;
        for (const uint32_t flags : c.flags) {
            list.Append(NewSquare(0, 0));
            list[list.Count() - 1]->SetFlags(flags);
        }
        EXPECT_EQ(list.TestFlagsAll(kArtLocked), c.state) << c.what;
    }
}

TEST(ArtList, CopiesWhatIsSelectedOrWhatIsNot)
{
    ArtPath* const locked = NewSquare(60, 0);
    // The text is locked and the square in it is not. When locked objects are skipped, the square
    // must not be copied on its own.
    ArtText* const lockedText = new ArtText; // whose outlines are not
    lockedText->AppendChild(NewSquare(80, 0));
    ArtList list;
    Fill(list, {NewSquare(0, 0), NewGroup(), NewGroup({NewSquare(20, 0), NewSquare(40, 0)}), locked, lockedText});
    for (Art* art : {static_cast<Art*>(locked), static_cast<Art*>(lockedText)}) {
        art->SetFlags(kArtLocked);
        art->Select(1, 0);
    }
    list[0]->Select(1, 0);
    // Selects only the square at 40, which leaves its group partly selected. Such a group is not
    // copied itself: its parts go singly into the copy they belong to, 40 among the selected and
    // 20 among the rest.
    static_cast<ArtGroup*>(list[2])->children[1]->ToggleSelection();

    const struct {
        const char* what;
        int (ArtList::*copy)(ArtList&, bool) const;
        bool skipLocked;
        const char* copies;
    } cases[] = {
        {"selected", &ArtList::CopySelectedInto, false, "0,0* 40,0* 60,0*L \"80,0*\"*L"},
        {"selected and unlocked", &ArtList::CopySelectedInto, true, "0,0* 40,0*"},
        {"not selected", &ArtList::CopyUnselectedInto, false, "() 20,0"},
    };
    for (const auto& c : cases) {
        ArtList copies;
        EXPECT_EQ((list.*c.copy)(copies, c.skipLocked), 0) << c.what;
        EXPECT_EQ(Describe(copies), c.copies) << c.what;
    }
}

TEST(ArtList, FilteredCopiesHaveTheirOwnSummary)
{
    ArtList list;
    Fill(list, {NewSquare(0, 0), NewSquare(20, 0), NewSquare(40, 0)});
    list[1]->SetFlags(kArtLocked);
    list[2]->SetFlags(kArtHidden);
    list.SelectAll(true);
    // The result is not used. Asking makes the list work out its bounds before it is copied, so
    // that a copy that took them over would answer 0 to 50 even without the square at 40.
    BoundsOf(list);
    const struct {
        bool withHidden, withLocked;
        const char* copy;
        Rect2D bounds;
    } cases[] = {
        {true, true, "0,0* 20,0*L 40,0*H", {0, 0, 50, 10}},
        {false, true, "0,0* 20,0*L", {0, 0, 30, 10}},
        {true, false, "0,0* 40,0*H", {0, 0, 50, 10}},
        {false, false, "0,0*", {0, 0, 10, 10}},
    };
    for (const auto& c : cases) {
        const std::unique_ptr<ArtList> copy(list.CloneFiltered(c.withHidden, c.withLocked));
        EXPECT_EQ(Describe(*copy), c.copy);
        EXPECT_EQ(BoundsOf(*copy), c.bounds) << c.copy;
        EXPECT_TRUE(copy->AllSelected()) << c.copy;
    }
}

TEST(ArtList, FilteredCopiesLeaveOutPartsOfGroups)
{
    ArtList list;
    Fill(list, {NewGroup({NewSquare(0, 0), NewSquare(20, 0), NewGroup({NewSquare(40, 0), NewSquare(60, 0)})}),
                NewGroup({NewSquare(80, 0), NewSquare(100, 0)})});
    // The elements of a list are plain Art pointers, and the children are reached only after the
    // cast. It must therefore be used on groups alone.
    const auto partsOf = [](Art* group) -> ArtList& { return static_cast<ArtComplex*>(group)->children; };
    partsOf(list[0])[0]->SetFlags(kArtHidden);
    partsOf(partsOf(list[0])[2])[1]->SetFlags(kArtHidden);
    // Hidden parts are left out of the copy, but this one is also a mask. Dropping it would change
    // how its neighbour is seen.
    partsOf(list[1])[0]->SetFlags(kArtHidden | kArtMask);
    const std::unique_ptr<ArtList> copy(list.CloneFiltered(false, true));
    EXPECT_EQ(partsOf((*copy)[0]).Count(), 2);
    EXPECT_EQ(Describe(*(*copy)[1]), "(80,0M 100,0)") << "a mask goes on clipping";
    // The square at 0 is left out, so the bounds begin at 20. They end at 110, the far side of the
    // square at 100.
    EXPECT_EQ(BoundsOf(*copy), Rect2D(20, 0, 110, 10));
}

TEST(ArtList, DrawingStopsAtTheFirstAnswer)
{
    int drawn = 0;
    ArtList list;
    // The second object answers 100, which ends the walk and becomes the list's answer. The third,
    // with its 7, is not reached.
    Fill(list, {new StoppingPath(0, drawn), new StoppingPath(100, drawn), new StoppingPath(7, drawn)});
    ViewMapping mapping(nullptr);
    list.SetCursor(1);
    EXPECT_EQ(list.DrawFiltered(mapping, kDrawAll, nullptr), 100);
    EXPECT_EQ(drawn, 2);
    EXPECT_EQ(list.Cursor(), 1) << "a walk around this one goes on where it was";

    // Now only the first square is selected. Drawing the selection meets just that one and answers
    // 0, while drawing the rest begins with the second, which stops it at once.
    list[0]->Select(1, 0);
    drawn = 0;
    EXPECT_EQ(list.DrawFiltered(mapping, kDrawSelected, nullptr), 0);
    EXPECT_EQ(drawn, 1);
    drawn = 0;
    EXPECT_EQ(list.DrawFiltered(mapping, kDrawNotSelected, nullptr), 100);
    EXPECT_EQ(drawn, 1);
}

// Writes down which areas wait to be redrawn.
class InvalidPort : public RecordingPort {
public:
    void InvalidateContent(const IntRect& rect) override { areas.push_back(rect); }
    std::vector<IntRect> areas;
};

TEST(ArtList, AMoveRedrawsTheOldAndTheNewPlace)
{
    InvalidPort port;
    ViewMapping mapping(&port);
    mapping.SetPageRect({0, 0}, {512, 512});
    ArtList list;
    Fill(list, {NewSquare(0, 0), NewSquare(100, 100)});
    list[1]->Select(1, 0);
    // The selected square moves from 100 to 150, and both places are expected as a single area in
    // device coordinates. The unselected square must not add one of its own.
    const IntRect whole =
        IntRectUnion(mapping.PageRectToDevice({100, 100, 110, 110}), mapping.PageRectToDevice({150, 100, 160, 110}));
    list.TransformAndRedraw(mapping, {50, 0}, true);
    EXPECT_EQ(port.areas, std::vector<IntRect>{whole});
}

TEST(ArtList, WithoutMemoryNothingChangesAndNothingLeaks)
{
    ArtList list;
    Fill(list, {NewSquare(0, 0), NewGroup({NewSquare(20, 0), NewSquare(40, 0)})});
    list[1]->SetName("pair");
    const std::string before = Describe(list);
    const unsigned objects = CountArtObjects();
    // Moved away from the start, so that a clone that changed the cursor of its source would show.
    list.SetCursor(1);
    for (int successes = 0;; successes++) {
        AllocationFault fault(successes);
        std::unique_ptr<ArtList> copy(list.Clone());
        if (!fault.Struck()) {
            EXPECT_EQ(Describe(*copy), before);
            break;
        }
        // A clone is complete or null. After a failure the copies made so far are deleted again,
        // which the object count confirms.
        EXPECT_EQ(copy, nullptr) << successes;
        EXPECT_EQ(CountArtObjects(), objects) << successes;
        EXPECT_EQ(Describe(list), before) << successes;
        EXPECT_EQ(list.Cursor(), 1);
    }
}

TEST(ArtList, FlatteningLeavesTheLeavesInTheContainersPlace)
{
    const std::unique_ptr<ArtGroup> page(
        NewGroup({NewSquare(0, 0), NewGroup({NewSquare(20, 0), NewGroup({NewSquare(40, 0)})}), NewSquare(60, 0)}));
    // The groups are dissolved at both depths, and their squares take the place the group had, so
    // the order from left to right is kept.
    EXPECT_EQ(page->children.Flatten(), 0);
    EXPECT_EQ(Describe(*page), "(0,0 20,0 40,0 60,0)");
    // The page is the parent of each square now. A pointer to one of the dissolved groups would
    // lead to a deleted object.
    for (const Art* leaf : page->children)
        EXPECT_EQ(leaf->parent, page.get()) << "the groups between are gone";
}

TEST(ArtList, FlatteningLosesNothingWithoutMemory)
{
    for (int successes = 0;; successes++) {
        // Built anew in each round because flattening changes the list, and before the fault is
        // set, so that only Flatten runs out of memory.
        ArtPath* const mask = NewSquare(20, 0);
        mask->SetFlags(kArtMask);
        ArtList list;
        Fill(list, {NewSquare(0, 0), NewGroup({mask, NewSquare(40, 0)}), NewGroup({NewSquare(60, 0)})});
        AllocationFault fault(successes);
        const int failure = list.Flatten();
        EXPECT_EQ(failure != 0, fault.Struck()) << successes;
        EXPECT_EQ(BoundsOf(list), Rect2D(0, 0, 70, 10)) << successes;
        // An interrupted run need not leave the list as it was, unlike a failed clone. It only has
        // to keep the four squares and their place, and more than four leaves are accepted.
        EXPECT_GE(list.CountLeavesAll(0), 4) << successes;
        if (!fault.Struck())
            break;
    }
}

TEST(ArtList, FlatteningByMasksLosesNothingWithoutMemory)
{
    // Tries every fifth allocation as the one that fails.
    for (int successes = 0;; successes += 5) {
        ArtPath* const mask = NewSquare(5, 0);
        mask->SetFlags(kArtMask);
        ArtPath* const first = NewSquare(0, 0);
        ArtPath* const masked = NewSquare(0, 0);
        const std::unique_ptr<ArtGroup> page(
            NewGroup({first, NewGroup({mask, masked, NewSquare(20, 0)}), NewGroup({NewSquare(40, 0)})}));
        const std::string before = Describe(*page);
        const unsigned objects = CountArtObjects();
        AllocationFault fault(successes);
        const int failure = page->children.FlattenCollect();
        if (!fault.Struck()) {
            // The mask reaches from 5 to 15. It cuts the square at 0 down to the part from 5 to
            // 10, described as 5,0, and hides the one at 20 completely. The mask itself is not
            // left as an object.
            EXPECT_EQ(Describe(*page), "(0,0 5,0 40,0)");
            EXPECT_EQ(page->children[0], first) << "what is seen as it is stays the same object";
            EXPECT_EQ(page->children[1], masked) << "and so does what is seen in one piece";
            for (const Art* piece : page->children)
                EXPECT_EQ(piece->parent, page.get());
            break;
        }
        // A failure must leave the tree untouched. The fault can also strike without being
        // reported, and then only the place of the whole is certain.
        if (failure) {
            ASSERT_EQ(Describe(*page), before) << successes;
            ASSERT_EQ(CountArtObjects(), objects) << successes;
        } else { // only the planar map failed: what it should have cut is there as it was
            ASSERT_EQ(page->Bounds(), Rect2D(0, 0, 50, 10)) << successes;
        }
    }
}

} // namespace
