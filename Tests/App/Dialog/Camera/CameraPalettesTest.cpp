/*
 * Drives the camera dialog and the view rotation palette with clicks and keys, then reads the
 * document's camera to see what was kept. Dialog tests hand a function to InCameraDialog, which
 * runs it in the open dialog and then clicks the item that ends it. Palette tests work on a window
 * that stays open, so they check the camera and the fields straight after each input. An expected
 * alert has its answer queued before the key that raises it.
 */
#include "App/Dialog/Camera/CameraValues.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Tests/App/Document/DocumentFixture.h"

namespace {

constexpr int kAdd = 3, kDelete = 4, kName = 6, kViews = 7, kLensField = 9, kAroundField = 11;

class CameraPalettes : public DocumentFixture {
protected:
    // The function is registered before the menu command, because Choose opens the dialog and the
    // script must already know what to do in it.
    void InCameraDialog(const std::function<void(WindowHandle)>& act, int ending)
    {
        InNextDialog([&](WindowHandle dialog) {
            act(dialog);
            ClickItem(dialog, ending);
        });
        Choose(kMenuCamera);
    }

    void Add(WindowHandle dialog, const char* name, const char* around)
    {
        FillIn(dialog, kName, name);
        FillIn(dialog, kAroundField, around);
        ClickItem(dialog, kAdd);
    }

    void ClickFirstView(WindowHandle dialog)
    {
        // Seven pixels below the top edge lies within the first entry of the list.
        const PixelRect list = WindowRectOf(GetDlgItem(dialog, kViews));
        Click({list.left + 20, list.top + 7});
    }

    // Joins name and whole number for each view in stored order, so "side" added with 90 reads
    // "side90 ".
    std::string Views()
    {
        std::string text;
        for (const NamedView* const view : Doc().GetCamera().GetViews()) {
            char name[NamedView::kNameSize];
            view->GetName(name);
            text += name + std::to_string(static_cast<int>(view->GetB())) + ' ';
        }
        return text;
    }

    float Value(CameraValue value) { return ValuesOf(Doc().GetCamera())[value]; }
};

TEST_F(CameraPalettes, ViewsAreKeptByNameAndOnlyByOk)
{
    InCameraDialog(
        [&](WindowHandle dialog) {
            Add(dialog, "side", "90");
            Add(dialog, "back", "10");
            // The second "back" replaces the first, so 180 remains and 10 is gone. "back" also
            // comes out before "side", although "side" was added first.
            Add(dialog, "back", "180");
            EXPECT_EQ(GetFocus(), GetDlgItem(dialog, kName));
            SavePicture("CameraViews");
        },
        Dialog::kOkItem);
    EXPECT_EQ(Views(), "back180 side90 ");
    EXPECT_TRUE(Doc().IsDirty());
    EXPECT_EQ(Value(kAzimuth), 0) << "what is typed is not applied";

    InCameraDialog(
        [&](WindowHandle dialog) {
            ClickFirstView(dialog);
            // Picking a view turns the document's camera at once, while the dialog is still open.
            // Cancel must therefore undo two things: the turn to 180 and the deletion.
            EXPECT_EQ(Value(kAzimuth), 180);
            ClickItem(dialog, kDelete);
        },
        Dialog::kCancelItem);
    EXPECT_EQ(Views(), "back180 side90 ");
    EXPECT_EQ(Value(kAzimuth), 0);

    InCameraDialog(
        [&](WindowHandle dialog) {
            ClickFirstView(dialog);
            // Adding a view clears the selection, so the next Delete does nothing. "above" then
            // stands first by name, and the second click and Delete remove just that one.
            Add(dialog, "above", "5");
            ClickItem(dialog, kDelete); // nothing is selected any more
            ClickFirstView(dialog);
            ClickItem(dialog, kDelete);
        },
        Dialog::kOkItem);
    EXPECT_EQ(Views(), "back180 side90 ");
}

TEST_F(CameraPalettes, ANameThatEnterEndsIsKeptUnlessItsViewWasDeleted)
{
    // The name is typed but Add is not clicked; Ok itself stores the view, with the camera's
    // present angle of 0.
    InCameraDialog([&](WindowHandle dialog) { FillIn(dialog, kName, "side"); }, Dialog::kOkItem);
    EXPECT_EQ(Views(), "side0 ");
    InCameraDialog(
        [&](WindowHandle dialog) {
            // Ok would store a name left in the field, so deleting the view must also keep Ok from
            // bringing it back.
            ClickFirstView(dialog);
            ClickItem(dialog, kDelete);
        },
        Dialog::kOkItem);
    EXPECT_EQ(Views(), "");
}

TEST_F(CameraPalettes, ATypingMistakeCostsNoView)
{
    InCameraDialog(
        [&](WindowHandle dialog) {
            Add(dialog, "side", "90");
            FillIn(dialog, kLensField, "200");
            AnswerAlert(kAlertYes);
            Press("Alt+A");
            // 200 is too high and is corrected to the limit of 160, while the view added before
            // the mistake stays.
            EXPECT_EQ(TextOf(GetDlgItem(dialog, kLensField)), "160");
        },
        Dialog::kOkItem);
    EXPECT_EQ(Views(), "side90 ");
}

TEST_F(CameraPalettes, AFieldThatIsOnlyVisitedLeavesTheViewAsItIs)
{
    constexpr int kAbove = 12;
    Choose(kMenuViewRotatePalette);
    // The elevation has three decimals, and the exact comparison below fails if visiting the field
    // writes a rounded number back.
    Doc().ApplyPreset(0, {45, 35.264f}, 0);
    const float before = Value(kElevation);
    ClickItem(app->FindPalette(kViewRotatePalette)->handle, kAbove);
    app->ActivateWindow(nullptr);
    EXPECT_EQ(Value(kElevation), before);
}

TEST_F(CameraPalettes, TheViewFollowsSlidersAndFieldsAndTheyFollowIt)
{
    constexpr int kAroundSlider = 7, kAbove = 12;
    AddBox({-100, -100, 0});
    Choose(kMenuViewRotatePalette);
    const WindowHandle palette = app->FindPalette(kViewRotatePalette)->handle;
    for (const int viewType : {kViewNameWireframe, kViewNameVector, kViewNameDraft}) {
        ChooseViewType(viewType);
        Choose(kMenuFirstStandardView);
        const PixelPoint thumb = MiddleOf(GetDlgItem(palette, kAroundSlider));
        // Each view type starts from the same standard view, so a drag of 20 pixels gives about
        // the same angle; the tolerance of 8 allows for pixel steps.
        HoldAndDrag(thumb, {thumb.x + 20, thumb.y});
        EXPECT_NEAR(Value(kAzimuth), 53, 8);
        EXPECT_EQ(StalePixels(), 0) << viewType;
    }
    SavePicture("ViewRotation");

    FillIn(palette, kAbove, "95");
    AnswerAlert(kAlertYes);
    Press("Enter");
    // 95 is beyond the range, and after the alert the camera gets the limit of 90.
    EXPECT_EQ(Value(kElevation), 90);
    Choose(kMenuNew);
    // The palette stays open across the new document, so its old handle must now show the new
    // camera.
    Doc().ApplyPreset(0, {10, -12.5f}, 0);
    EXPECT_EQ(TextOf(GetDlgItem(palette, kAbove)), "-12.5");
}

} // namespace
