/*
 * Tests the windows in which the profile of an extrusion, its bevel or the profile of a revolved
 * solid is drawn. A button in a palette opens the window, closing it with the answer yes builds or
 * rebuilds the solid, and the width of object 0 shows the result. The same button pressed again
 * must bring the profile back for editing. Undo in the document takes these steps back one by one.
 */
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "Resources/Dialogs/SolidsItems.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

constexpr int kDrawInsteadButton = 1024; // of the dialog that asks for a bevel's file
constexpr int kDontApplyButton = 3;      // of the question about changes

class ProfileWindows : public ObjectWindowFixture {
public:
    // The palette is out of the way in between.
    void ClickInPalette(int16_t menuItem, int index, int item)
    {
        Choose(menuItem);
        ClickItem(app->FindPalette(index)->handle, item);
        Choose(menuItem);
    }

    void ApplyAndClose()
    {
        AnswerAlert(kAlertYes);
        Choose(kMenuClose);
    }

    long Width() { return std::lround(Object(0).Bounds().max.x - Object(0).Bounds().min.x); }
};

TEST_F(ProfileWindows, HaveNothingToApplyOnceAllIsUndoneNorLeaveWorkBehindWhenTheyAreDropped)
{
    // The window, the palette's OK button and the document must agree on whether there is
    // something to apply.
    const auto expectWork = [this](bool isThere) {
        const Window* const palette = app->FindPalette(kExtrudePalette);
        EXPECT_EQ(Front().IsDirty(), isThere);
        EXPECT_EQ(IsWindowEnabled(GetDlgItem(palette->handle, Dialog::kOkItem)), isThere);
        EXPECT_EQ(Doc().IsDirty(), isThere);
    };
    ClickInPalette(kMenuExtrudePalette, kExtrudePalette, kExtrudeProfileButton);
    Draw(kRectangleTool, {-40, 30}, {40, -30});
    Draw(kRectangleTool, {-140, 30}, {-100, -30});
    expectWork(true);
    Choose(kMenuUndo);
    Choose(kMenuUndo);
    expectWork(false);
    Choose(kMenuRedo);
    expectWork(true);
    Choose(kMenuUndo);
    // Drawing after an undo is work again, although a step that could be redone was there.
    Draw(kRectangleTool, {-40, 30}, {40, -30});
    expectWork(true);

    AnswerAlert(kDontApplyButton);
    Choose(kMenuClose);
    EXPECT_FALSE(Doc().IsDirty());
    // No answer is laid ready here: the dropped profile must not have left the document changed.
    Choose(kMenuClose); // without a question
    EXPECT_FALSE(app->CurrentDocument());
}

TEST_F(ProfileWindows, AnExtrusionIsDrawnEditedAndGivenABevel)
{
    ClickInPalette(kMenuExtrudePalette, kExtrudePalette, kExtrudeProfileButton);
    Draw(kRectangleTool, {-40, 30}, {40, -30});
    ApplyAndClose();
    ASSERT_EQ(ObjectCount(), 1);
    EXPECT_EQ(Width(), 80);
    EXPECT_NEAR(Object(0).Bounds().GetCenter().x, 0, 1) << "the middle of the view";
    EXPECT_NEAR(Object(0).Bounds().GetCenter().y, 0, 1);

    ClickInPalette(kMenuExtrudePalette, kExtrudePalette, kExtrudeProfileButton);
    ASSERT_EQ(Items().Count(), 1);
    Choose(kMenuSelectAll);
    Use(kScaleTool);
    const Point2D centre = Front().artwork->Bounds().GetCenter();
    // The drag begins at the right edge, 40 from the centre, and ends at 80, which doubles the
    // width from 80 to 160.
    DragOnPage(centre + Point2D(40, 0), centre + Point2D(80, 0));
    ApplyAndClose();
    EXPECT_EQ(Width(), 160);
    const std::string plain = Describe(Object(0).Bounds());

    // Set before the click that opens the dialog. The button lies in one of the dialog's child
    // windows, so these are gone through until one has it.
    InNextDialog([this](WindowHandle dialog) {
        for (WindowHandle part = GetTopWindow(dialog); part; part = GetWindow(part, GW_HWNDNEXT))
            if (GetDlgItem(part, kDrawInsteadButton))
                return ClickItem(part, kDrawInsteadButton);
    });
    ClickInPalette(kMenuExtrudePalette, kExtrudePalette, kExtrudeBevelButton);
    ASSERT_EQ(Front().WindowType(), kExtrudeBevelWindow);
    Use(kPenTool);
    ClickAt({0, 8});
    ClickAt({8, 0});
    ApplyAndClose();
    EXPECT_NE(Describe(Object(0).Bounds()), plain);
    Choose(kMenuOffAxisView);
    SavePicture("bevel");
    ClickInPalette(kMenuExtrudePalette, kExtrudePalette, kExtrudeBevelButton);
    EXPECT_EQ(Anchors(0), "0,8 8,0");
    Choose(kMenuClose);
    // One undo for the bevel and one for the doubled profile lead back to the first width of 80.
    Choose(kMenuUndo);
    Choose(kMenuUndo);
    EXPECT_EQ(Width(), 80);
}

TEST_F(ProfileWindows, ARevolvedSolidIsDrawnAndEdited)
{
    ClickInPalette(kMenuRevolvePalette, kRevolvePalette, kRevolveProfileButton);
    Draw(kRectangleTool, {0, 30}, {40, -30});
    ApplyAndClose();
    ASSERT_EQ(ObjectCount(), 1);
    const long first = Width();

    ClickInPalette(kMenuRevolvePalette, kRevolvePalette, kRevolveProfileButton);
    ASSERT_EQ(Items().Count(), 1);
    const Point2D corner = Front().artwork->Bounds().MaxCorner();
    Use(kDirectSelectionTool);
    // Only one corner moves, from 40 to 80 across. The width of the solid follows the farthest
    // point from the axis, so this is enough to double it.
    DragOnPage(corner, corner + Point2D(40, 0));
    ApplyAndClose();
    EXPECT_NEAR(Width(), 2 * first, 2);
    Choose(kMenuUndo);
    EXPECT_EQ(Width(), first);
}

} // namespace
