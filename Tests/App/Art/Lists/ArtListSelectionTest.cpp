/*
 * Saves which parts of an artwork are selected, changes the selection, restores it and compares
 * the text that Describe makes of the tree. Page builds the same small tree for each test: a group
 * of three squares, one wholly selected square and one unselected square. The last test lets a
 * later allocation fail in each round, until a save gets through.
 */
#include "App/Art/Artwork.h"
#include "App/Geometry/Selection.h"
#include "App/System/AllocationFault.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Geometry/Contour/TextContour.h"

#include <gtest/gtest.h>

#include <memory>

namespace {

class Page {
public:
    Page()
    {
        SetSelected(partly->path, "o-o=*=o-o");
        partly->path.SelectPoints(0, nullptr);
        for (ArtPath* path : {inner, whole})
            path->Select(1, 0);
        // The group counts its children again before the artwork counts the group, because the
        // artwork's count depends on the group's state.
        group->ChildSelectionChanged(0, inner);
        for (Art* child : {static_cast<Art*>(group), static_cast<Art*>(whole), static_cast<Art*>(NewSquare(40, 0))})
            artwork.AppendChild(child);
        artwork.ChildSelectionChanged(0, nullptr);
    }

    ArtPath* inner = NewSquare(0, 0);
    ArtPath* partly = NewSquare(10, 0);
    ArtPath* whole = NewSquare(30, 0);
    ArtGroup* group = NewGroup({inner, partly, NewSquare(20, 0)});
    Artwork artwork;
};

TEST(ArtListSelection, IsRestoredToTheLastPoint)
{
    Page page;
    const std::string before = Describe(page.artwork);
    Selection saved;
    EXPECT_EQ(page.artwork.SaveSelection(saved), 0);
    EXPECT_EQ(saved.entries[0]->bounds.max.x, 50) << "of all the artwork";

    // Starting once from nothing selected and once from everything selected shows that restoring
    // both adds and takes away selection.
    for (const bool selected : {false, true}) {
        page.artwork.Select(selected, 0);
        page.artwork.RestoreSelection(saved);
        EXPECT_EQ(Describe(page.artwork), before);
        EXPECT_EQ(GetSelected(page.partly->path), "o-o=*=o-o");
        EXPECT_EQ(page.artwork.SelectedCount(), 2);
    }
    Selection again;
    page.artwork.SaveSelection(again);
    EXPECT_TRUE(again.EqualsWithBounds(saved));
}

TEST(ArtListSelection, NamesTheArtworksChildrenEvenWhenAllAreSelected)
{
    Page page;
    Selection all, none;
    page.artwork.Select(1, 0);
    page.artwork.SaveSelection(all);
    // The first entry stands for the artwork. Its three children are the group, the square at 30
    // and the square at 40.
    ASSERT_TRUE(all.entries[0]->children);
    EXPECT_EQ(all.entries[0]->children->entries.Count(), 3);
    EXPECT_EQ(all.entries[0]->children->entries[0]->children, nullptr) << "a group is recorded as a whole";
    page.artwork.Select(0, 0);
    page.artwork.SaveSelection(none);
    EXPECT_TRUE(none.entries.IsEmpty());
}

TEST(ArtListSelection, WhatIsNotNamedIsDeselected)
{
    // Both pages look alike but hold different objects. The other page's selection names none of
    // the objects here, so restoring it leaves nothing selected.
    Page page, other;
    Selection saved;
    other.artwork.SaveSelection(saved);
    page.artwork.RestoreSelection(saved);
    EXPECT_EQ(Describe(page.artwork), "((0,0 10,0 20,0) 30,0 40,0)");
}

TEST(ArtListSelection, CanBeOfWhatHasAFlag)
{
    const struct {
        const char* what;
        bool selectedOnly;
        const char* restored;
    } cases[] = {
        {"all that have it", false, "((0,0 10,0 20,0*)+ 30,0* 40,0)+"},
        {"the selected ones", true, "((0,0 10,0 20,0) 30,0* 40,0)+"},
    };
    for (const auto& c : cases) {
        Page page;
        // The square at 30 is flagged and selected, the one at 20 is only flagged. So both come
        // back in the first case and only the one at 30 in the second, while the unflagged squares
        // lose their selection.
        page.whole->SetFlags(kArtGuide);
        page.group->children[2]->SetFlags(kArtGuide);
        Selection saved;
        EXPECT_EQ(page.artwork.SaveSelectionFlagged(saved, kArtGuide, c.selectedOnly), 0);
        page.artwork.RestoreSelection(saved);
        EXPECT_EQ(Describe(page.artwork), c.restored) << c.what;
    }
}

TEST(ArtListSelection, IsSavedWholeOrNotAtAll)
{
    Page page;
    for (int successes = 0;; successes++) {
        // Counted while the page exists and before the save, so that an object left over from a
        // failed save would show.
        const unsigned objects = CountArtObjects();
        AllocationFault fault(successes);
        Selection saved;
        const int answer = page.artwork.SaveSelection(saved);
        if (!fault.Struck())
            break;
        ASSERT_EQ(answer, 1) << successes;
        ASSERT_TRUE(saved.entries.IsEmpty()) << successes;
        ASSERT_EQ(CountArtObjects(), objects) << successes;
    }
}

} // namespace
