/*
 * Works the light palette as a user would and compares it with the lights of the document. The
 * palette edits its own set of lights: new, drag, dim, flip and delete stay there until Apply
 * hands them over as one undoable step, and Revert drops them. Whether Apply is enabled therefore
 * tells if an edit is pending. To find a marker on the screen, the tests build a LightSphere of
 * the same size and matrix and ask it where a light is drawn.
 */
#include "App/Dialog/Lighting/LightSphere.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Resources/Dialogs/LightingItems.h"
#include "Tests/App/Document/DocumentFixture.h"

namespace {

class LightPaletteTest : public DocumentFixture {
public:
    void SetUp() override
    {
        DocumentFixture::SetUp();
        Choose(kMenuLightPalette);
    }

    // Looked up at each call, which works because SetUp opens the palette.
    WindowHandle Palette() { return app->FindPalette(kLightPalette)->handle; }
    WindowHandle Item(int item) { return GetDlgItem(Palette(), item); }
    void Hit(int item) { ClickItem(Palette(), item); }
    PtrList<Light>& Lights() { return *Doc().scene->lights; }
};

TEST_F(LightPaletteTest, ALightIsAddedAimedDimmedAndUndone)
{
    const int32_t before = Lights().Count();
    // With a turned view, a mistake between view and scene directions would show in the result.
    Choose(kMenuOffAxisView);
    Hit(kLightsNew);
    // The sphere is 4 pixels smaller than its item and starts 2 pixels in, so 2 is added to a
    // marker's place to get a point in the item.
    LightSphere sphere(ClientRectOf(Item(kLightsSphere)).Width() - 4);
    sphere.paletteMatrix = Doc().lightMatrix;
    const IntPoint marker = sphere.MapToPreview(sphere.LightToView(Light()));
    const PixelPoint middle = MiddleOf(Item(kLightsSphere));
    // A new light has the direction of a default Light, so its marker is found from one. 25 pixels
    // on a radius of about 50 give 0.5 to the right and, as y points up in the view, -0.5.
    Drag(PointIn(Item(kLightsSphere), {marker.x + 2, marker.y + 2}), {middle.x + 25, middle.y + 25});
    FillIn(Palette(), kLightsIntensity, "40");
    SavePicture("Lights");
    Hit(kLightsFlip);
    EXPECT_EQ(TextOf(Item(kLightsFlip)), "To Front");
    SavePicture("LightBehind");
    // Four edits have been made, and the document still has its old lights.
    EXPECT_EQ(Lights().Count(), before);

    Hit(kLightsApply);
    ASSERT_EQ(Lights().Count(), before + 1);
    const Vector3 view = sphere.LightToView(*Lights()[before]);
    EXPECT_NEAR(view.x, 0.5, 0.05);
    EXPECT_NEAR(view.y, -0.5, 0.05);
    // Flipping changed the sign of z: positive means behind the sphere.
    EXPECT_GT(view.z, 0);
    EXPECT_FLOAT_EQ(Lights()[before]->color.z, 0.4f);

    Choose(kMenuUndo);
    EXPECT_EQ(Lights().Count(), before);
    // The last light cannot be deleted, so the button depends on how many there were before.
    EXPECT_EQ(IsWindowEnabled(Item(kLightsDelete)), before > 1);
    Choose(kMenuRedo);
    Hit(kLightsDelete);
    Hit(kLightsRevert);
    EXPECT_TRUE(IsWindowEnabled(Item(kLightsDelete)));
}

TEST_F(LightPaletteTest, KeepsItsLightsWhileTheViewChangesAndOtherThingsAreUndone)
{
    const int32_t before = Lights().Count();
    AddBox({});
    Hit(kLightsNew);
    Choose(kMenuOffAxisView);
    // Neither this nor the change of view type touches the lights, so the new light must still be
    // waiting for Apply.
    Choose(kMenuUndo);
    ChooseViewType(kViewNameVector);
    ASSERT_TRUE(IsWindowEnabled(Item(kLightsApply)));
    Hit(kLightsApply);
    EXPECT_EQ(Lights().Count(), before + 1);

    Hit(kLightsNew);
    // This time the step undone is the applied light itself, so the pending edit is given up with
    // it.
    Choose(kMenuUndo);
    EXPECT_FALSE(IsWindowEnabled(Item(kLightsApply))) << "the lights themselves were undone";
}

TEST_F(LightPaletteTest, OnlyAnEditOffersApply)
{
    // The corner lies outside the sphere, so this click edits nothing.
    Click(PointIn(Item(kLightsSphere), {4, 4}));
    FillIn(Palette(), kLightsIntensity, "150");
    AnswerAlert(kAlertYes);
    Press("Tab");
    EXPECT_TRUE(WasTold(kStringsErrors, kErrorIntensityRange));
    // 150 is corrected to 100 and the focus stays in the field.
    EXPECT_EQ(std::stof(TextOf(Item(kLightsIntensity))), 100);
    EXPECT_EQ(GetFocus(), Item(kLightsIntensity));
    Hit(kLightsRevert);
    Click(MiddleOf(Item(kLightsSphere)));
    EXPECT_FALSE(IsWindowEnabled(Item(kLightsApply)));
}

TEST_F(LightPaletteTest, AClickLeavesItsLightInPlaceWhenThePointerHasMovedOn)
{
    LightSphere sphere(ClientRectOf(Item(kLightsSphere)).Width() - 4);
    sphere.paletteMatrix = Doc().lightMatrix;
    const IntPoint marker = sphere.MapToPreview(sphere.LightToView(*Lights()[0]));
    const PixelPoint at = PointIn(Item(kLightsSphere), {marker.x + 2, marker.y + 2});
    // The whole movement is queued before Wait lets the palette see it. The press and release are
    // one pixel apart, which is too little for a drag, and the pointer's later place must not
    // count as one.
    screen->Move(at).Press().Move(at + PixelPoint{1, 0}).Release().Move(MiddleOf(Item(kLightsIntensity)));
    Wait();
    EXPECT_FALSE(IsWindowEnabled(Item(kLightsApply)));
}

TEST_F(LightPaletteTest, FollowsADocumentThatIsReverted)
{
    // Reverting needs a saved file to go back to.
    SaveAs("lit.vsc");
    Hit(kLightsNew);
    Hit(kLightsApply);
    AnswerAlert(kAlertYes);
    Choose(kMenuRevert);
    EXPECT_EQ(Lights().Count(), 1);
    EXPECT_FALSE(IsWindowEnabled(Item(kLightsDelete)));
}

TEST_F(LightPaletteTest, IsEmptyWithoutADocument)
{
    Hit(kLightsNew);
    // Spares the question about saving; the new light is still pending when the document closes.
    Doc().ClearChanged();
    Choose(kMenuClose);
    EXPECT_TRUE(IsWindowVisible(Palette()));
    for (const int item : {kLightsApply, kLightsNew, kLightsDelete, kLightsFlip, kLightsRevert})
        EXPECT_FALSE(IsWindowEnabled(Item(item))) << item;
    Click(MiddleOf(Item(kLightsSphere)));
    Choose(kMenuNew);
    EXPECT_TRUE(IsWindowEnabled(Item(kLightsNew)));
}

TEST(LightSphere, APressTakesTheFirstMarkerWithinFourPixels)
{
    const LightSphere sphere(100);
    Light first, second;
    second.direction = {0.1f, 0, -1};
    PtrList<Light> lights;
    lights.Append(&first);
    lights.Append(&second);
    // The markers lie at 50 and about 55 across, both 50 down. This point is 4 away from the first
    // on both axes, so the distance counts per axis, and the first wins although the second is
    // nearer. In the next two checks 5 pixels are too many.
    EXPECT_EQ(sphere.LightAt(lights, {54, 54}), 0);
    EXPECT_EQ(sphere.LightAt(lights, {55, 50}), 1);
    EXPECT_EQ(sphere.LightAt(lights, {50, 55}), -1);
    EXPECT_GT(sphere.DraggedTo({60, 50}, {1, 0, 0}).z, 0) << "from the silhouette it goes behind";
}

} // namespace
