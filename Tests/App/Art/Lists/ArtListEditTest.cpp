/*
 * Checks how an artwork gives up its selected parts and takes them back. CutSelected removes whole
 * objects and notes their positions, while SplitSelected also divides paths and groups and keeps
 * records. RestoreChildren and UndoRestoreChildren then go back and forth on the holder, pieces
 * and records of that same split, so these have to stay together, as they do in Page. Text from
 * Describe shows the shape of the result, and lists of pointers show that the very same objects
 * come back.
 */
#include "App/Art/Artwork.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

#include <memory>
#include <vector>

namespace {

// An open path of five points and four segments, which the selection pictures below spell out in
// turn: a star or an equals sign for a selected point or segment, an o or a dash for one that is
// not.
const char* const kFourLines = "0 0 m 0 9 L 9 9 L 9 0 L 5 0 L";

ArtPath* NewSelected(const char* picture, float x)
{
    ArtPath* const path = NewPath(kFourLines);
    path->Translate({x, 0}, false);
    SetSelected(path->path, picture);
    path->path.SelectPoints(0, nullptr);
    return path;
}

ArtPath* NewWhole(float x)
{
    return NewSelected("*=*=*=*=*", x);
}

// Tells the container about its children's selection once, after the last is in. Inner containers
// are arguments of the outer call and so are filled first, with their own state settled by then.
template<class Container>
Container* Fill(Container* container, std::initializer_list<Art*> children)
{
    for (Art* child : children)
        container->AppendChild(child);
    container->ChildSelectionChanged(0, children.size() ? *children.begin() : nullptr);
    return container;
}

// Every object of a tree in order, after a look at its place in it.
std::vector<const Art*> ObjectsOf(const ArtComplex& container)
{
    // A container comes before its contents, so a group of two paths gives group, path, path.
    // Comparing such lists compares identity and order, not looks.
    std::vector<const Art*> objects;
    for (const Art* child : container.children) {
        EXPECT_EQ(child->parent, &container) << Describe(*child);
        objects.push_back(child);
        if (const ArtComplex* const inner = AsInnerContainer(child))
            for (const Art* object : ObjectsOf(*inner))
                objects.push_back(object);
    }
    return objects;
}

// An artwork with everything that a split can meet, and what belongs to the command that splits it.
class Page {
public:
    Page()
    {
        // One selected contour among three: the compound must stay with the other two.
        ArtCompound* const compound = Fill(new ArtCompound, {NewWhole(200), NewSquare(210, 0), NewSquare(220, 0)});
        ArtGroup* const inner = Fill(new ArtGroup, {NewWhole(300), NewSelected("o-o=*=o-o", 310), NewSquare(320, 0)});
        // Selected throughout, so that a split leaves nothing of this group.
        ArtGroup* const lost = Fill(new ArtGroup, {NewSelected("*=*=*=*=*", 400), NewSelected("*=*=*=*=*", 410)});
        Fill(&artwork,
             {NewSquare(0, 0), NewWhole(10), NewSelected("o-o=*=o-o", 20), NewSelected("*=*=o-o-o", 30), compound,
              Fill(new ArtGroup, {NewSquare(290, 0), inner, NewWhole(330)}), lost, NewSquare(500, 0), NewWhole(510)});
        artwork.ChildSelectionChanged(0, nullptr);
    }

    int Split(int type = 0, bool skipLocked = true)
    {
        return artwork.SplitSelected(nullptr, holder.children, recordsA, recordsB, type, skipLocked);
    }

    Artwork artwork;
    ArtGroup holder;
    // Empty again whenever a restored split has been taken out once more.
    ArtList pieces;
    RecordList recordsA, recordsB;
};

TEST(ArtListEdit, CutsWholeObjectsAndSaysWhereTheyWere)
{
    // Positions are indices in the list as it was before the cut, not shifted by earlier removals:
    // 10, the group and 40 stood at 1, 3 and 4. The type is compared with the object itself, so
    // asking for paths leaves the group with its selected path alone.
    const struct {
        const char* what;
        int type;
        bool skipLocked;
        const char *cut, *rest;
        std::vector<int> positions;
    } cases[] = {
        {"all", 0, false, "10,0* (30,0*)* 40,0*L", "0,0 20,0", {1, 3, 4}},
        {"paths", kTypeArtPath, false, "10,0* 40,0*L", "0,0 20,0 (30,0*)*", {1, 4}},
        {"unlocked ones", 0, true, "10,0* (30,0*)*", "0,0 20,0 40,0*L", {1, 3}},
    };
    for (const auto& c : cases) {
        Artwork artwork;
        ArtPath* const locked = NewWhole(40);
        locked->SetFlags(kArtLocked);
        Fill(&artwork, {NewSquare(0, 0), NewWhole(10), NewSquare(20, 0), Fill(new ArtGroup, {NewWhole(30)}), locked});
        ArtList cut;
        IntList positions;
        EXPECT_EQ(artwork.CutSelected(nullptr, cut, positions, c.type, c.skipLocked), 0);
        EXPECT_EQ(Describe(cut), c.cut) << c.what;
        EXPECT_EQ(Describe(artwork.children), c.rest) << c.what;
        EXPECT_EQ(std::vector<int>(positions.begin(), positions.end()), c.positions) << c.what;
        EXPECT_EQ(artwork.SelectedCount(), 0) << c.what;
    }
}

TEST(ArtListEdit, ASplitTakesTheSelectedParts)
{
    Page page;
    EXPECT_EQ(page.Split(), 0);
    // Of groups only the selected parts go, in new groups; a group that would be empty goes itself.
    EXPECT_EQ(Describe(page.holder.children),
              "10,0* 20,0+ 30,0+ (200,0*)* ((300,0* 310,0+)+ 330,0*)+ (400,0* 410,0*)* 510,0*");
    // The path at 20 had its two middle segments selected, so its first and last segments stay as
    // two paths, at 20 and 25, in the old place. The contour from the compound went into a plain
    // group of its own above, while the compound remains one.
    EXPECT_EQ(Describe(page.artwork.children),
              "0,0 20,0* 25,0* 35,0* {210,0 220,0} (290,0 (310,0* 315,0* 320,0)+)+ 500,0");
    // Called only for its check that each child points to the container it is in.
    ObjectsOf(page.artwork);
}

TEST(ArtListEdit, SplitsAreUndoneAndRedoneExactly)
{
    for (const int type : {0, int{kTypeArtPath}, int{kTypeArtGroup}}) {
        Page page;
        const std::vector<const Art*> whole = ObjectsOf(page.artwork);
        EXPECT_EQ(page.Split(type), 0);
        const std::vector<const Art*> split = ObjectsOf(page.artwork);
        EXPECT_NE(split, whole);
        // A second round shows that undoing and redoing leave the records fit for use again. Both
        // states are compared by pointer, so objects must be kept and put back, not made anew.
        for (int round = 0; round < 2; round++) {
            EXPECT_EQ(page.artwork.RestoreChildren(page.holder, page.pieces, page.recordsA, &page.recordsB), 0);
            EXPECT_EQ(ObjectsOf(page.artwork), whole) << type;
            EXPECT_EQ(
                page.artwork.UndoRestoreChildren(page.holder.children, page.pieces, page.recordsA, &page.recordsB), 0);
            EXPECT_EQ(ObjectsOf(page.artwork), split) << type;
            EXPECT_TRUE(page.pieces.IsEmpty());
        }
    }
}

TEST(ArtListEdit, WithoutMemoryNothingIsSplitRestoredOrTakenOutAgain)
{
    using Step = int (*)(Page&);
    const Step split = [](Page& page) { return page.Split(); };
    const Step restore = [](Page& page) {
        return page.artwork.RestoreChildren(page.holder, page.pieces, page.recordsA, &page.recordsB);
    };
    const Step undoRestore = [](Page& page) {
        return page.artwork.UndoRestoreChildren(page.holder.children, page.pieces, page.recordsA, &page.recordsB);
    };
    // The steps in before run without a fault to reach the starting state; only the last step
    // meets it. The final column says whether the parts are back in the artwork once that step
    // succeeds.
    const struct {
        const char* what;
        std::vector<Step> before;
        Step step;
        bool isPutBack;
    } cases[] = {
        {"split", {}, split, false},
        {"restored", {split}, restore, true},
        {"taken out again", {split, restore}, undoRestore, false},
    };
    for (const auto& c : cases) {
        for (int successes = 0;; successes++) {
            Page page;
            for (const Step before : c.before)
                before(page);
            const std::vector<const Art*> objects = ObjectsOf(page.artwork);
            const std::string text = Describe(page.artwork);
            const unsigned count = CountArtObjects();
            AllocationFault fault(successes);
            const int answer = c.step(page);
            // A step that was struck has changed nothing, so the state is the one that the earlier
            // steps left: restored only where there were two of them, a split and a restore.
            const bool isPutBack = fault.Struck() ? c.before.size() == 2 : c.isPutBack;
            if (fault.Struck()) {
                ASSERT_EQ(answer, 1) << c.what << successes;
                ASSERT_EQ(ObjectsOf(page.artwork), objects) << c.what << successes;
                ASSERT_EQ(Describe(page.artwork), text) << c.what << successes;
                ASSERT_EQ(CountArtObjects(), count) << c.what << successes;
            }
            // In the restored state the parts belong to the artwork again, so the holder's list
            // has to forget them before the page is destroyed.
            if (isPutBack)
                page.holder.children.ForgetRestored(page.recordsA, &page.recordsB);
            if (!fault.Struck())
                break;
        }
    }
}

TEST(ArtListEdit, RecordsThatDoNotFitChangeNothing)
{
    Page page;
    page.Split();
    const std::vector<const Art*> split = ObjectsOf(page.artwork);
    // Takes the last and the first child out of the split artwork, so that the recorded places no
    // longer match. RemoveChild and PopFront only unlink, hence the deletes.
    Art* const last = page.artwork.children[page.artwork.children.Count() - 1];
    page.artwork.RemoveChild(nullptr, last);
    delete last;
    delete page.artwork.children.PopFront();
    const std::string text = Describe(page.artwork);
    EXPECT_EQ(page.artwork.RestoreChildren(page.holder, page.pieces, page.recordsA, &page.recordsB), 1);
    // Now the holder is short of a part as well, and both directions must refuse with 1.
    delete page.holder.children.PopFront();
    EXPECT_EQ(page.artwork.RestoreChildren(page.holder, page.pieces, page.recordsA, &page.recordsB), 1);
    EXPECT_EQ(page.artwork.UndoRestoreChildren(page.holder.children, page.pieces, page.recordsA, &page.recordsB), 1);
    EXPECT_EQ(Describe(page.artwork), text);
}

TEST(ArtListEdit, LockedPartsStayWhereTheyAre)
{
    Artwork artwork;
    ArtPath* const locked = NewWhole(10);
    locked->SetFlags(kArtLocked);
    Fill(&artwork, {Fill(new ArtGroup, {NewSquare(0, 0), locked}), NewWhole(20)});
    ArtGroup holder;
    RecordList recordsA, recordsB;
    // This form fills the holder as a group and not just its list, so the parts have it as their
    // parent and its own selection is up to date. The locked path stays although it is selected,
    // and therefore its group and the artwork still count as partly selected.
    EXPECT_EQ(artwork.SplitSelectedInto(nullptr, holder, recordsA, recordsB), 0);
    EXPECT_EQ(Describe(holder), "(20,0*)*");
    EXPECT_EQ(Describe(artwork), "((0,0 10,0*L)+)+") << "and what is left of the selection is known";
    EXPECT_EQ(holder.children[0]->parent, &holder);
}

} // namespace
