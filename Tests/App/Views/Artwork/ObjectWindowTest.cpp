/*
 * Follows a drawing from its own window into the document and back: applying, closing, editing
 * again and emptying it. The other tests change the art with tools, keys and menu commands. Each
 * starts with one selected rectangle of 80 by 40 about the page's origin. Where memory is refused,
 * object and window must either both change or both stay as they were.
 */
#include "App/System/AllocationFault.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

class ArtworkWindow : public ObjectWindowFixture {
public:
    void SetUp() override
    {
        ObjectWindowFixture::SetUp();
        OpenNewArtwork();
        Draw(kRectangleTool, {-40, 20}, {40, -20});
    }
};

TEST_F(ArtworkWindow, AnApplyThatFailsKeepsTheDrawing)
{
    int failures = 0;
    // Each turn grants one more request than the last, until applying succeeds and the object
    // exists. So the failure moves step by step through the whole operation.
    for (int successes = 0; ObjectCount() == 0; ++successes) {
        AnswerAlert(kAlertYes);
        // The fault ends with the lambda, so the checks after it can allocate freely.
        const int answer = [&] {
            const AllocationFault fault(successes, 1);
            return Front().ApplyToDocument();
        }();
        // A turn that fails early may not have used its answer, which must not be left for the
        // next turn.
        ForgetAnswers();
        failures += answer != 0;
        ASSERT_EQ(answer == 0, ObjectCount() == 1) << successes;
        // After a failure the drawing must still count as changed, or its work could be lost on
        // closing.
        ASSERT_EQ(Front().IsDirty(), answer != 0) << successes;
        ASSERT_EQ(Extent(), "-40 -20 40 20");
    }
    // Makes sure that the loop has really met refusals in several places and did not succeed at
    // once.
    EXPECT_GT(failures, 5);
}

TEST_F(ArtworkWindow, UngroupingAndLockingAreWorkToApply)
{
    Draw(kEllipseTool, {0, 0}, {80, 60});
    Choose(kMenuSelectAll);
    Choose(kMenuGroup);
    for (const MenuCommandId item : {kMenuUngroup, kMenuLockSelection}) {
        // Applying clears the mark for changes, so only the command chosen next can set it again.
        ASSERT_EQ(Front().ApplyToDocument(), 0);
        Choose(item);
        EXPECT_TRUE(Front().IsDirty()) << item;
    }
}

TEST_F(ArtworkWindow, WhatIsLockedInTheDrawingDoesNotKeepItFromBeingAppliedAgain)
{
    for (const bool locksAll : {false, true}) {
        // In the first pass the rectangle is locked and an open ellipse lies beside it; in the
        // second everything is locked when applying begins.
        Choose(kMenuLockSelection);
        if (!locksAll)
            Draw(kEllipseTool, {0, 0}, {80, 60});
        for (const int times : {1, 2, 3}) {
            EXPECT_EQ(Front().ApplyToDocument(), 0) << times;
            Draw(kEllipseTool, {-80, 0}, {0, 60});
        }
        // Kept by reference, because Front() means the current window, and the next line brings
        // the document forward.
        ObjectWindow& window = Front();
        Doc().Select();
        // Unlocking first removes a lock that came from the drawing, so the one set next is the
        // user's own and has to stop the window from applying.
        Choose(kMenuUnlockAll);
        Choose(kMenuLockSelection);
        AnswerAlert(kAlertYes);
        EXPECT_NE(window.ApplyToDocument(), 0) << "the user has locked the object";
        window.Select();
        // The ellipse drawn last was never applied; clearing the mark lets the window close
        // without a question.
        window.ClearChanged();
        Choose(kMenuClose);
        OpenNewArtwork();
        Draw(kRectangleTool, {-40, 20}, {40, -20});
    }
}

TEST_F(ArtworkWindow, ADrawingWithSomethingLockedInItCanBeOpenedAndAppliedAgain)
{
    Choose(kMenuLockSelection);
    Draw(kEllipseTool, {0, 0}, {80, 60});
    // Two items are applied and one is drawn after reopening, which makes three; the next turn
    // begins with those and ends with four.
    for (const int items : {3, 4}) {
        ASSERT_EQ(Front().ApplyToDocument(), 0);
        Choose(kMenuClose);
        // The object counts as locked because something in its drawing is, yet it can still be
        // opened as long as not all of it is locked.
        ASSERT_TRUE(Object(0).IsLocked());
        Choose(kMenuEditArtwork);
        Draw(kEllipseTool, {-80, 0}, {0, 60});
        EXPECT_EQ(Items().Count(), items);
    }
    // The rectangle is locked already, so locking the rest leaves nothing open in the drawing, and
    // the object can no longer be edited.
    Choose(kMenuSelectAll);
    Choose(kMenuLockSelection);
    ASSERT_EQ(Front().ApplyToDocument(), 0);
    Choose(kMenuClose);
    EXPECT_FALSE(CanChoose(kMenuEditArtwork)) << "as when the user locks the object";
}

TEST_F(ArtworkWindow, ApplyingMakesAnObjectAndThenChangesIt)
{
    ASSERT_EQ(Front().ApplyToDocument(), 0);
    ASSERT_EQ(ObjectCount(), 1);
    // From now on the window is tied to the object it made, so applying again changes that one
    // instead of adding another.
    EXPECT_EQ(Front().object, &Object(0));
    EXPECT_FALSE(Front().IsDirty());
    const std::string first = Describe(Object(0).Bounds());

    Draw(kEllipseTool, {0, 0}, {80, 60});
    // Cancelling the question on closing keeps the window; answering yes applies the ellipse and
    // then closes it.
    AnswerAlert(kAlertCancel);
    Choose(kMenuClose);
    ASSERT_TRUE(AsObjectWindow(app->currentWindow));
    AnswerAlert(kAlertYes);
    Choose(kMenuClose);
    ASSERT_FALSE(AsObjectWindow(app->currentWindow));
    EXPECT_NE(Describe(Object(0).Bounds()), first);
    Choose(kMenuUndo);
    EXPECT_EQ(Describe(Object(0).Bounds()), first);
}

TEST_F(ArtworkWindow, ApplyingNothingRemovesObjectAndWindow)
{
    Front().ApplyToDocument();
    // The object exists by now, so applying the emptied drawing on closing has to remove it
    // together with the window.
    Choose(kMenuClear);
    AnswerAlert(kAlertYes);
    Choose(kMenuClose);
    EXPECT_FALSE(AsObjectWindow(app->currentWindow));
    EXPECT_EQ(ObjectCount(), 0);
}

TEST_F(ArtworkWindow, ArtIsMovedScaledAndTurned)
{
    Use(kSelectionTool);
    // The drag of 10,10 moves the rectangle from -40 -20 40 20 to -30 -10 50 30.
    DragOnPage({0, 20}, {10, 30});
    EXPECT_EQ(Extent(), "-30 -10 50 30");
    Choose(kMenuUndo);
    Use(kScaleTool);
    // The corner goes from 40 to 80 and from 20 to 30, so the art is doubled in width and made
    // half as high again about its centre.
    DragOnPage({40, 20}, {80, 30});
    EXPECT_EQ(Extent(), "-80 -30 80 30");
    EXPECT_EQ(StalePixelsInFront(), 0);
    Choose(kMenuUndo);
    Use(kRotate2DTool);
    // The click sets the centre of the turn for the drag that follows.
    ClickAt({40, 20});
    Hold("Shift");
    // Seen from 40,20 the drag ends at 5,40, about 83 degrees round; Shift makes it 90.
    DragOnPage({80, 20}, {45, 60});
    LetGo("Shift");
    EXPECT_EQ(Extent(), "40 -60 80 20") << "by a quarter turn about the point that was clicked";
    Choose(kMenuTransformAgain);
    EXPECT_EQ(Extent(), "40 20 120 60");
}

TEST_F(ArtworkWindow, KeysLeaveHiddenArtAlone)
{
    Draw(kRectangleTool, {0, 0}, {100, 50});
    const int count = Items().Count();
    const std::string place = Anchors(count - 1);
    // The shape drawn last is the selected one, and hiding it must also keep the keys from moving
    // or deleting it.
    Choose(kMenuHideSelection);
    for (const char* key : {"Right", "Delete"})
        Press(key);
    ASSERT_EQ(Items().Count(), count);
    EXPECT_EQ(Anchors(count - 1), place);
}

TEST_F(ArtworkWindow, WhatAGroupStillShowsCanBeSelected)
{
    Draw(kEllipseTool, {60, 20}, {90, -20});
    Choose(kMenuSelectAll);
    Choose(kMenuGroup);
    const ArtList& members = AsInnerContainer(Items()[0])->children;
    // Takes one member out of the selection, so that the command hides only the other one.
    members[0]->Select(0, 0);
    members[0]->ChildSelectionChanged(kModeRecount, nullptr);
    Choose(kMenuHideSelection);
    Choose(kMenuSelectAll);
    // The hidden member cannot be selected and must not keep the group from counting as fully
    // selected.
    EXPECT_TRUE(Items()[0]->IsFullySelected());
}

TEST_F(ArtworkWindow, ClicksAndTheRubberBandSelect)
{
    Draw(kEllipseTool, {60, 20}, {90, -20});
    Use(kSelectionTool);
    // A click on an empty place clears the selection.
    ClickAt({0, 70});
    EXPECT_EQ(Items().SelectedCount(), 0);
    // The band covers only part of the rectangle and of the ellipse, which is enough to select
    // both completely.
    DragOnPage({-70, 50}, {75, 0});
    EXPECT_EQ(Items().FullySelectedCount(), 2);
    Hold("Shift");
    // With Shift held, clicking the corner of the selected rectangle takes it out of the selection
    // and leaves the ellipse in it.
    ClickAt({-40, 20});
    LetGo("Shift");
    EXPECT_FALSE(Items()[0]->IsSelected());
    EXPECT_TRUE(Items()[1]->IsFullySelected());
    EXPECT_EQ(StalePixelsInFront(), 0);
}

TEST_F(ArtworkWindow, WhatTheMenusMakeTheyRelease)
{
    // Gives the commands two items to work on; after each release there must be two again.
    Choose(kMenuDuplicate);
    const std::pair<int16_t, int16_t> cases[] = {{kMenuGroup, kMenuUngroup},
                                                 {kMenuMakeCompound, kMenuReleaseCompound},
                                                 {kMenuMakeGuides, kMenuReleaseGuides},
                                                 {kMenuMakeClipGroup, kMenuReleaseClipGroup}};
    for (const auto& [make, release] : cases) {
        // The command is not available at times, for example when all is selected already.
        if (CanChoose(kMenuSelectAll))
            Choose(kMenuSelectAll);
        EXPECT_FALSE(CanChoose(release)) << release;
        Choose(make);
        EXPECT_FALSE(CanChoose(make)) << make;
        Choose(release);
        EXPECT_EQ(Items().Count(), 2) << release;
    }
}

TEST_F(ArtworkWindow, ARemovalThatFailsKeepsObjectAndWindow)
{
    Front().ApplyToDocument();
    Choose(kMenuClear);
    int successes = 0;
    // Grants one more request each turn until the object is gone. Until then the window must stay
    // too, and the answer must not be kEmptied.
    for (; ObjectCount() == 1; ++successes) {
        AnswerAlert(kAlertYes);
        const int answer = [&] {
            const AllocationFault fault(successes, 1);
            return Front().ApplyToDocument();
        }();
        ForgetAnswers();
        ASSERT_EQ(answer == ObjectWindow::kEmptied, ObjectCount() == 0) << successes;
        ASSERT_EQ(AsObjectWindow(app->currentWindow) == nullptr, ObjectCount() == 0) << successes;
    }
    // At least the first turn must have failed, or the refusals would not have been tested.
    EXPECT_GT(successes, 1);
}

} // namespace
