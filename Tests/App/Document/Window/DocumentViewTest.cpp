/*
 * Checks what the document window shows: its camera, axes, wireframe, shaded preview and info box.
 * The tests change the view through menu commands, messages or settings and then compare pixels,
 * either with an earlier picture or through the count of stale ones. The preview is costly to
 * make, so several tests are about when it is made anew, when it is kept and what is left when the
 * user refuses it. Settings and the current tool are global state, so their changes have to be
 * announced or undone.
 */
#include "App/Commands/Structure/DropCommand.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Dialogs/ProgressDialog.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Scene/Light.h"

#include "App/System/ScopedValue.h"
#include "Tests/App/Document/DocumentFixture.h"

namespace {

constexpr uint32_t kWhite = 0xFFFFFF;

class DocumentView : public DocumentFixture {
public:
    void SetUp() override
    {
        DocumentFixture::SetUp();
        AddBox({-100, 0, 0});
        AddSphere({100, 0, 0}, 150);
    }

    // The mask drops the top byte, so that colours compare as plain 24-bit values.
    uint32_t ColorAt(const Vector3& point) { return screen->PixelAt(OnScreen(point)) & kWhite; }

    void ChangeSettings(const std::function<void()>& change)
    {
        // The old values have to be copied before the change, because they are handed to the
        // windows together with the news.
        const Preferences previous = preferences;
        change();
        app->BroadcastScrolled(previous);
        Wait();
    }
};

TEST_F(DocumentView, ANewDocumentHasOneLightAndTheUsualCamera)
{
    Choose(kMenuNew);
    EXPECT_FALSE(Doc().IsDirty());
    EXPECT_FALSE(Doc().GetCamera().IsPerspective());
    EXPECT_EQ(Doc().GetCamera().GetViewAngles().horizontal, preferences.viewAngles.horizontal);
    ASSERT_EQ(Doc().scene->lights->Count(), 1);
    EXPECT_NEAR((*Doc().scene->lights)[0]->direction.y, 0.6476, 0.0001);
    // The middle of the view is a whole pixel, so it meets the scene's origin only within 1.5.
    EXPECT_LT(Doc().DeviceToScene(Doc().CenterPoint()).Length(), 1.5);
    SavePicture("new-document");
}

TEST_F(DocumentView, ViewsLensesZoomAndScrollingLeaveNoStalePixel)
{
    Choose(kMenuSelectAll);
    for (const int type : {kViewNameWireframe, kViewNameVector}) {
        ChooseViewType(type);
        // The plus signs turn the enumerators into int, so that the list has one element type
        // together with the sums.
        for (const int command : {+kMenuFirstStandardView, +kMenuOffAxisView, kMenuFirstLens + 1, +kMenuZoomIn,
                                  +kMenuZoomToFit, +kMenuZoomOut, +kMenuFirstLens, +kMenuZoomActual}) {
            Choose(static_cast<int16_t>(command));
            EXPECT_EQ(StalePixels(), 0) << "type " << type << ", command " << command;
        }
        SavePicture("view-type-" + std::to_string(type));
        for (const auto& [bar, step] : {std::pair{WM_HSCROLL, SB_LINEDOWN}, {WM_VSCROLL, SB_PAGEUP}}) {
            const std::vector<uint32_t> before = ViewPixels();
            SendMessageA(Doc().handle, bar, step, 0);
            Wait();
            EXPECT_NE(ViewPixels(), before);
            EXPECT_EQ(StalePixels(), 0) << "type " << type << ", bar " << bar;
        }
        // Ends with this round of the loop, so the next view type starts with the former tool
        // again.
        const ScopedValue<int32_t> hand(CurrentTool, kHandTool);
        Drag({500, 500}, {420, 380});
        EXPECT_EQ(StalePixels(), 0) << "type " << type << ", the hand";
    }
}

TEST_F(DocumentView, AWindowOfAnotherSizeScrollsAsFarAsItsContentGoes)
{
    // At the smallest zoom, with the window then made smaller in two steps, the scroll range has
    // to follow both before the bars are sent to their ends.
    while (Doc().zoomIndex > 0)
        Choose(kMenuZoomOut);
    ShowWindow(Doc().handle, SW_RESTORE);
    for (const int size : {700, 600})
        MoveWindow(Doc().handle, 0, 0, size, size, true);
    for (const int bar : {WM_HSCROLL, WM_VSCROLL}) {
        SendMessageA(Doc().handle, bar, SB_BOTTOM, 0);
        Wait();
        EXPECT_EQ(StalePixels(), 0) << "bar " << bar;
    }
}

TEST_F(DocumentView, TheViewThatItHasAlreadyChangesNothing)
{
    // The objects added in SetUp count as changes, so the slate is wiped before the commands that
    // should change nothing.
    Doc().ClearUndo();
    Doc().ClearChanged();
    Choose(kMenuFirstStandardView);
    Choose(kMenuFirstLens);
    EXPECT_FALSE(Doc().IsDirty());

    Doc().ApplyPreset(50, Doc().viewAngles, 0);
    EXPECT_TRUE(Doc().IsDirty());
    // The custom lens keeps the 50 of the preset while the menu's lens of 18 is in use, and brings
    // it back.
    for (const auto& [item, lens] : {std::pair<int, float>{kMenuFirstLens + 2, 18}, {kMenuCustomLens, 50}}) {
        Choose(static_cast<int16_t>(item));
        EXPECT_EQ(Doc().GetCamera().GetPerspectiveAngle(), lens);
    }
}

TEST_F(DocumentView, CentresOnWhatIsAskedFor)
{
    // Rounded to steps of 5, as the middle is a whole pixel: -98.7 counts as -100.
    const auto middle = [this] { return std::lround(Doc().DeviceToScene(Doc().CenterPoint()).x / 5) * 5; };
    Doc().CenterView(kCenterOnSelection);
    EXPECT_EQ(middle(), 0) << "nothing is selected";
    Click(OnScreen({-100, 50, 0}));
    Doc().CenterView(kCenterOnSelection);
    EXPECT_EQ(middle(), -100);
    // Centring on the view keeps the point that is already in the middle, here the box at -100.
    Doc().CenterView(kCenterOnView);
    EXPECT_EQ(middle(), -100);
}

TEST_F(DocumentView, TheAxesKeepTheirSizeAndFollowTheSettings)
{
    // Counts the pixels that change when the axes are switched off, then switches them on again
    // and makes sure that the first picture is back.
    const auto marked = [this] {
        const std::vector<uint32_t> with = ViewPixels();
        ChangeSettings([] { preferences.viewOption = 0; });
        const int count = PixelsUnlike(with);
        ChangeSettings([] { preferences.viewOption = 1; });
        EXPECT_EQ(ViewPixels(), with);
        return count;
    };
    // With the objects gone, nothing but the axes can make a difference to the count.
    Choose(kMenuSelectAll);
    Choose(kMenuClear);
    const int atActualSize = marked();
    EXPECT_GT(atActualSize, 40);
    for (int step = 0; step < 3; ++step)
        Choose(kMenuZoomIn);
    // Three steps closer the count is nearly the same, which it would not be if the axes grew with
    // the scene.
    EXPECT_NEAR(marked(), atActualSize, 10);
}

TEST_F(DocumentView, ThePreviewIsShadedAndFollowsChanges)
{
    // In the wireframe this point lies inside the box's outline and is blank; in the preview the
    // same point is part of a face.
    EXPECT_EQ(ColorAt({-120, 20, 0}), kWhite);
    ChooseViewType(kViewNameVector);
    EXPECT_NE(ColorAt({-120, 20, 0}), kWhite);
    EXPECT_NE(ColorAt({100, 60, 0}), ColorAt({100, -60, 0}));
    EXPECT_FALSE(Doc().needsRender);

    // A finished render beeps, so the number of beeps tells whether the preview was made again.
    const int32_t renders = screen->Beeps();
    Choose(kMenuZoomOut);
    Choose(kMenuZoomActual);
    Click(OnScreen({-120, 20, 0}));
    EXPECT_EQ(Selected(), "0");
    EXPECT_EQ(screen->Beeps(), renders) << "neither needs a new one";

    // The box moves up by 150 and then spans y = 100 to 200, so the point at 20 is blank and the
    // one at 170 is covered.
    HoldAndDrag(OnScreen({-120, 20, 0}), OnScreen({-120, 170, 0}));
    EXPECT_EQ(ColorAt({-120, 20, 0}), kWhite);
    EXPECT_NE(ColorAt({-120, 170, 0}), kWhite);
    EXPECT_EQ(StalePixels(), 0);

    const int32_t later = screen->Beeps();
    ChangeSettings([] { preferences.renderSetting = 3; });
    EXPECT_EQ(screen->Beeps(), later + 1);
}

TEST_F(DocumentView, ThePreviewFindsWhatWasDraggedToAnotherPlaceInTheTree)
{
    ChooseViewType(kViewNameVector);
    Click(OnScreen({-120, 20, 0}));
    ASSERT_EQ(Selected(), "0");
    // The box goes behind the sphere in the tree and its index changes from 0 to 1, though it
    // stays in place on the screen. The click below has to find it under the new index.
    ASSERT_EQ(Doc().DoCommand(new DropCommand(Doc(), &Object(1), kPlaceAfter)), 0);
    Choose(kMenuDeselectAll);
    Click(OnScreen({-120, 20, 0}));
    EXPECT_EQ(Selected(), "1");
}

// Presses Cancel as soon as the renderer asks.
class ImpatientUser : public UserInterface {
    bool ProgressPollCancel() override
    {
        // The button is pressed first, and only then is the program's own poll asked, so it can
        // see the cancellation at once.
        ProgressDialog::Current()->ItemHit(kCancelButton, 0, 0, 0);
        return program->ProgressPollCancel();
    }
    static constexpr int kCancelButton = 3;
    // Takes the interface in force when the object is made. It has to be made before it is
    // installed, or it would forward to itself without end.
    UserInterface* const program = userInterface;
};

TEST_F(DocumentView, AMarqueeThatChangesNothingLeavesTheWireframeItsMarks)
{
    preferences.renderOptionA = 1; // inner patch lines, which have marks of their own
    AddSphere({50, 30, 20});
    Choose(kMenuSelectAll);
    // The frame is handed over directly and is only 10 pixels wide, so the marks drawn for the
    // full selection must stay as they are.
    Doc().scene->SelectInRect(*Doc().cameraMapping, {300, 300, 310, 310}, kModeToggleGroup);
    Wait();
    EXPECT_EQ(StalePixels(), 0);
}

TEST_F(DocumentView, ACancelledPreviewGivesWayToTheWireframe)
{
    const std::vector<uint32_t> wireframe = ViewPixels();
    ImpatientUser user;
    const ScopedValue<UserInterface*> playing(userInterface, &user);
    ChooseViewType(kViewNameVector);
    EXPECT_TRUE(Doc().IsViewType(kViewNameWireframe));
    // Nothing of the unfinished picture may be kept, and the progress dialog has to be gone too.
    EXPECT_FALSE(Doc().artwork || Doc().artworkAttributes || ProgressDialog::Current());
    EXPECT_EQ(ViewPixels(), wireframe);
}

TEST_F(DocumentView, PaintThatLightCannotChangeIsAskedAbout)
{
    PaintAttribute& paint = Doc().scene->attributeTable->Edit(Object(0).GetAttrIndex());
    paint.SetShader(kShadeDiffuse);
    paint.fillColor = ColorValue::Gray(0);
    paint.shadeColor = ColorValue::Process(0, 0, 0, 1);
    // Cancel at the question means no preview, and the view stays a wireframe.
    AnswerAlert(kAlertCancel);
    ChooseViewType(kViewNameVector);
    EXPECT_TRUE(WasTold(kStringsQuestions, kAskRenderFlatShaded));
    EXPECT_TRUE(Doc().IsViewType(kViewNameWireframe));

    // One answer is queued for the whole of what follows, though the nudge changes the scene while
    // the preview is shown.
    AnswerAlert(kAlertYes);
    ChooseViewType(kViewNameVector);
    Choose(kMenuSelectAll);
    Press("Up");
    Wait(100);
    EXPECT_TRUE(WasTold(kStringsQuestions, kAskRenderFlatShaded)) << "once, not after every change";

    // Hidden objects do not count, so the paint raises no question while its only user is hidden.
    Choose(kMenuHideSelection);
    EXPECT_FALSE(HasFlatShadedAttribute(*Doc().scene, false));
    Choose(kMenuShowAll);
    Doc().scene->attributeTable->Edit(Object(0).GetAttrIndex()).shadeColor = ColorValue();
    EXPECT_FALSE(HasFlatShadedAttribute(*Doc().scene, false));
}

TEST_F(DocumentView, TheInfoBoxStillNamesTheSelectionWhenAMoveIsUndone)
{
    const auto hasArrow = [this] {
        const PixelRect box = WindowRectOf(Doc().infoHandle);
        // The arrow is recognised by one black pixel, 7 to the left of the box's right edge and
        // halfway down.
        return (screen->PixelAt({box.right - 7, box.top + box.Height() / 2}) & kWhite) == 0;
    };
    EXPECT_FALSE(hasArrow());
    Choose(kMenuSelectAll);
    Press("Right");
    for (const int16_t step : {kMenuUndo, kMenuRedo}) {
        Choose(step);
        EXPECT_TRUE(hasArrow()) << step;
    }
}

TEST_F(DocumentView, TheInfoBoxHasItsWidthFromTheStartAndGivesWayInANarrowWindow)
{
    const auto width = [this] { return WindowRectOf(Doc().infoHandle).Width(); };
    SendMessageA(app->mdiClient, WM_MDIRESTORE, AsParam(Doc().handle), 0);
    Choose(kMenuNew);
    EXPECT_EQ(width(), 250);
    Doc().SetRect({0, 0, 300, 300});
    // Here the usual 250 no longer fit, so the box gets what the client area leaves beside the
    // minimum width.
    EXPECT_EQ(width(), WidthOf(Doc().GetClientRect()) - Doc().MinWidth());
}

} // namespace
