/*
 * Runs the Move, Rotate and Scale palettes on boxes in a document and on drawn art on a page. Each
 * test opens a palette on a selection, types into its fields, applies by Enter or a button, and
 * compares the resulting bounds as text. Other tests change the selection or the object from
 * outside and check that the palette follows. The boxes are centred on the place they are given,
 * which is what makes the expected bounds easy to work out.
 */
#include "App/Art/Artwork.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Resources/Dialogs/TransformItems.h"
#include "Tests/App/Document/DocumentFixture.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

namespace {

class TransformPalettes : public DocumentFixture {
protected:
    // The box spans 60 to 140 in x, -20 to 20 in y and -10 to 10 in z, the start for the bounds in
    // the tests. The menu command toggles a palette, so it must be closed beforehand.
    void OpenOnABox(int16_t command, int index)
    {
        AddBox({100, 0, 0}, {80, 40, 20});
        Choose(kMenuSelectAll);
        Choose(command);
        palette = static_cast<Dialog*>(app->FindPalette(index));
        ASSERT_TRUE(palette && palette->IsVisible());
    }

    void Enter(int field, const std::string& text) { FillIn(palette->handle, field, text); }
    void Hit(int item) { ClickItem(palette->handle, item); }
    bool IsOn(int item) { return IsWindowEnabled(palette->GetItem(item)->window); }
    std::string Text(int item) { return palette->GetItem(item)->GetText(); }
    std::string Box(int object = 0) { return Describe(Object(object).Bounds()); }

    // Transforms the selection by a command of its own, without the palette knowing beforehand.
    void Change(const Matrix4& matrix)
    {
        Doc().DoCommand(Doc().NewCommand<TransformCommand>(*Doc().scene, matrix, false, false));
    }

    Dialog* palette = nullptr;
};

TEST_F(TransformPalettes, AClickOnALabelDoesNotLetAWrongNumberPass)
{
    OpenOnABox(kMenuMovePalette, kMovePalette);
    Enter(3, "99999");
    AnswerAlert(kAlertYes);
    // Clicking a label also has to check the entry: 99999 is cut to the limit and the field keeps
    // the focus.
    Hit(4);
    EXPECT_EQ(Text(3), "10000 pt");
    EXPECT_TRUE(palette->IsFocusedField(3));
}

TEST_F(TransformPalettes, MovesByOffsetsToAPlaceAndACopy)
{
    OpenOnABox(kMenuMovePalette, kMovePalette);
    SavePicture("MovePalette");
    // An inch is 72 points, so y goes from -20..20 to 52..92.
    Enter(5, "1 in");
    Press("Enter");
    EXPECT_EQ(Box(), "60 52 -10 to 140 92 10");
    EXPECT_FALSE(IsOn(1));
    Choose(kMenuUndo);

    Hit(8);
    // Now the field shows where the centre is, and no longer an offset.
    EXPECT_EQ(Text(3), "100 pt");
    Enter(3, "-50");
    Hit(10);
    ASSERT_EQ(ObjectCount(), 2);
    EXPECT_EQ(Box(0), "60 -20 -10 to 140 20 10");
    // The copy's centre goes to -50, which with a half width of 40 gives -90 to -10. The original
    // stays, and the selection passes to the copy.
    EXPECT_EQ(Box(1), "-90 -20 -10 to -10 20 10");
    EXPECT_EQ(Selected(), "1");
}

TEST_F(TransformPalettes, WhatIsHiddenOrLockedDoesNotShiftTheCentreOfTheOthers)
{
    AddBox({-300, 0, 0});
    Choose(kMenuSelectAll);
    Choose(kMenuHideSelection);
    AddBox({0, 300, 0});
    Object(1).Select(1, 0);
    Object(1).SetFlags(kObjectLocked);
    OpenOnABox(kMenuRotatePalette, kRotatePalette);
    Object(0).Select(1, 0); // as the Objects palette can
    // Select was called directly on the object, so the palette has to be told of it.
    app->BroadcastSelectionChanged(&Doc());
    ASSERT_EQ(Selected(), "012");
    Enter(kRotateFieldZ, "90");
    Hit(1);
    // A quarter turn about the box's own centre at x = 100 swaps its half sizes of 40 and 20. Had
    // the hidden or the locked box counted, the centre would lie elsewhere and the box would swing
    // away.
    EXPECT_EQ(Box(2), "80 -40 -10 to 120 40 10");
}

TEST_F(TransformPalettes, ThePlaceFollowsWhateverMovesTheSelection)
{
    OpenOnABox(kMenuMovePalette, kMovePalette);
    Hit(kMoveToPosition);
    Matrix4 fromOrigin;
    fromOrigin.Scale(2, 2, 2);
    Change(fromOrigin);
    // Scaling from the origin moves the centre from 100 to 200, and the box now spans 120 to 280.
    EXPECT_EQ(Text(kMoveFieldX), "200 pt");

    AddBox({0, 0, 0});
    Choose(kMenuSelectAll);
    Choose(kMenuAlignCenters);
    EXPECT_EQ(Text(kMoveFieldX), "100 pt");
    Choose(kMenuUndo);
    // The place is the middle of the common bounds, here -50 to 280, which gives 115. The two
    // centres, 0 and 200, would average 100.
    EXPECT_EQ(Text(kMoveFieldX), "115 pt");
}

TEST_F(TransformPalettes, TheKeysAloneMoveACopyToAPlace)
{
    OpenOnABox(kMenuMovePalette, kMovePalette);
    palette->FocusItem(kMoveFieldZ, true);
    // Tab goes on to the buttons for the mode, Down moves to the other one and Space chooses it.
    for (const char* const key : {"Tab", "Down", "Space"})
        Press(key);
    ASSERT_TRUE(palette->GetItem(kMoveToPosition)->GetValue());
    palette->FocusItem(kMoveFieldZ, true);
    Type("50");
    for (const char* const key : {"Tab", "Tab", "Tab", "Space"})
        Press(key);
    ASSERT_EQ(ObjectCount(), 2);
    // The copy's centre goes to z = 50, so with a half depth of 10 it spans 40 to 60.
    EXPECT_EQ(Box(1), "60 -20 40 to 140 20 60");
}

TEST_F(TransformPalettes, OwnAxesTurnWithTheObjectAndNeverDeformIt)
{
    OpenOnABox(kMenuRotatePalette, kRotatePalette);
    SavePicture("RotatePalette");
    Matrix4 turnedAndStretched;
    turnedAndStretched.RotateZ(90);
    turnedAndStretched.Scale(1, 2, 1);
    Change(turnedAndStretched);
    // The turn puts the long side along y at 60 to 140, and the stretch doubles that to 120 to
    // 280.
    ASSERT_EQ(Box(), "-20 120 -10 to 20 280 10");
    Enter(3, "90"); // its x lies along the scene's y
    Hit(1);
    // The turn about its own x leaves the length along y as it is and swaps the half sizes 20 and
    // 10 across it.
    EXPECT_EQ(Box(), "-10 120 -20 to 10 280 20");
    Choose(kMenuUndo);
    Hit(11);
    Enter(3, "90");
    Hit(1);
    // About the scene's x the length of 160 swings from y into z, around the centre at y = 200. No
    // side changes its length.
    EXPECT_EQ(Box(), "-20 190 -80 to 20 210 80");
}

TEST_F(TransformPalettes, TheChoiceOfAxesOutlastsSeveralObjects)
{
    OpenOnABox(kMenuRotatePalette, kRotatePalette);
    AddBox({-100, 0, 0});
    EXPECT_FALSE(IsOn(1));
    Choose(kMenuSelectAll);
    EXPECT_TRUE(IsOn(1));
    // Several objects have no common axes of their own, so the button is off and unchecked. The
    // choice must still come back once a single object is selected.
    EXPECT_FALSE(IsOn(12) || palette->GetItem(12)->GetValue());
    Choose(kMenuUndo); // the first is selected again
    EXPECT_TRUE(IsOn(12) && palette->GetItem(12)->GetValue());

    Doc().ClearChanged();
    Choose(kMenuClose);
    EXPECT_FALSE(IsOn(1));
}

TEST_F(TransformPalettes, ScalesAlikeOrAlongOneAxisButNotToNothing)
{
    OpenOnABox(kMenuScalePalette, kScalePalette);
    SavePicture("ScalePalette");
    Enter(13, "150");
    EXPECT_EQ(Text(10) + ' ' + Text(16), "150 150");
    Hit(1);
    // The three fields are still linked, so all half sizes grow by half: 40 to 60, 20 to 30, 10 to
    // 15.
    EXPECT_EQ(Box(), "40 -30 -15 to 160 30 15");
    Hit(3);
    Hit(6);
    Enter(10, "50");
    Hit(1);
    // Now the 50 works on x alone, taking its half size from 60 back to 30.
    EXPECT_EQ(Box(), "70 -30 -15 to 130 30 15");
    Enter(10, "0");
    AnswerAlert(kAlertYes);
    Hit(1);
    // A scale of 0 would flatten the box, so it is refused and the bounds stay.
    EXPECT_EQ(Box(), "70 -30 -15 to 130 30 15");
}

TEST_F(TransformPalettes, ATurnOrAScaleByNothingIsNotWhatTransformAgainRepeats)
{
    OpenOnABox(kMenuRotatePalette, kRotatePalette);
    Matrix4 tilt;
    tilt.RotateX(31);
    tilt.RotateZ(17);
    Change(tilt);
    Hit(1);
    Choose(kMenuScalePalette);
    palette = static_cast<Dialog*>(app->FindPalette(kScalePalette));
    Hit(1);
    // Neither palette may add a command for its neutral values, so the last step is still the
    // tilt, and the matrix kept for repeating is still that one.
    EXPECT_EQ(MenuText(kMenuUndo), "Undo Transform");
    EXPECT_EQ(Doc().scene->worldMatrix, tilt);
}

TEST_F(TransformPalettes, InASequenceTransformAgainGoesAroundAsOften)
{
    OpenOnABox(kMenuRotatePalette, kRotatePalette);
    AnswerAlert(kAlertYes);
    Choose(kMenuSequence);
    // The totals run on through the loop: 360 twice makes 720, and -270 twice takes off 540, which
    // leaves 180. Whole turns must not be dropped.
    for (const auto& [degrees, inAll] : {std::pair{"360", 720}, {"-270", 180}}) {
        Enter(kRotateFieldY, degrees);
        Hit(1);
        Choose(kMenuTransformAgain);
        EXPECT_NEAR(Object(0).motion->turns.y, inAll, 0.01);
    }
}

TEST_F(TransformPalettes, AWrongNumberIsToldAndKeepsTheFocus)
{
    const struct {
        int16_t command;
        int index, field;
        const char *typed, *left;
    } cases[] = {{kMenuMovePalette, kMovePalette, 7, "-20000", "-10000 pt"},
                 {kMenuRotatePalette, kRotatePalette, 5, "400", "360"},
                 {kMenuScalePalette, kScalePalette, 13, "20000", "10000"}};
    for (const auto& c : cases) {
        OpenOnABox(c.command, c.index);
        Enter(c.field, c.typed);
        AnswerAlert(kAlertYes);
        Press("Enter");
        EXPECT_EQ(Text(c.field), c.left);
        EXPECT_EQ(GetFocus(), palette->GetItem(c.field)->window);
        // Each pass adds another box, but object 0 is the first one, and no refused number may
        // have moved it.
        EXPECT_EQ(Box(), "60 -20 -10 to 140 20 10");
        Choose(c.command);
        EXPECT_FALSE(palette->IsVisible());
    }
}

TEST_F(TransformPalettes, ADragShowsHowFarItHasGone)
{
    OpenOnABox(kMenuMovePalette, kMovePalette);
    HoldAndDrag(OnScreen({140, -10, -10}), OnScreen({170, -110, -10}));
    // The fields show the drag's offsets, 170 - 140 = 30 and -110 - -10 = -100.
    EXPECT_EQ(Text(3) + ' ' + Text(5), "30 pt -100 pt");
}

using TransformingArt = ObjectWindowFixture;

TEST_F(TransformingArt, AllThreeWorkOnThePage)
{
    OpenNewArtwork();
    Draw(kRectangleTool, {-200, -200}, {-120, -160});
    // Each step starts from the result of the one before, so their order matters. The 80 by 40
    // rectangle is turned around its centre at (-160, -180), then halved around it, then moved by
    // 30.
    const struct {
        int16_t command;
        int index, field;
        const char *typed, *extent;
    } steps[] = {{kMenuRotatePalette, kRotatePalette, 7, "90", "-180 -220 -140 -140"},
                 {kMenuScalePalette, kScalePalette, 10, "50", "-170 -200 -150 -160"},
                 {kMenuMovePalette, kMovePalette, 3, "30", "-140 -200 -120 -160"}};
    for (const auto& step : steps) {
        Choose(step.command);
        FillIn(app->FindPalette(step.index)->handle, step.field, step.typed);
        Press("Enter");
        EXPECT_EQ(Extent(), step.extent);
        Choose(step.command);
    }
}

TEST_F(TransformingArt, APointIsPutWhereItsNumbersSay)
{
    OpenNewArtwork();
    Draw(kRectangleTool, {-200, -200}, {-120, -160});
    Choose(kMenuDeselectAll);
    Use(kDirectSelectionTool);
    // Picks the single corner point, so the palette's place is that point and not the centre of
    // the rectangle.
    ClickAt({-120, -160});
    Choose(kMenuMovePalette);
    const WindowHandle palette = app->FindPalette(kMovePalette)->handle;
    ClickItem(palette, kMoveToPosition);
    EXPECT_EQ(TextOf(GetDlgItem(palette, kMoveFieldY)), "-160 pt");
    FillIn(palette, kMoveFieldX, "-100");
    Press("Enter");
    // Moving that corner to x = -100 pulls out the right edge alone, and the other sides stay.
    EXPECT_EQ(Extent(), "-200 -200 -100 -160");
    Choose(kMenuUndo);
    EXPECT_EQ(Extent(), "-200 -200 -120 -160");
}

TEST_F(TransformingArt, TheCopyOfAnOpenTextHasItsLetters)
{
    OpenNewArtwork();
    Use(kTextTool);
    ClickAt({-250, 150});
    // The text is still open for typing when it is copied, so the letters must reach both the
    // original and the copy.
    Type("Hi");
    Choose(kMenuRotatePalette);
    ClickItem(app->FindPalette(kRotatePalette)->handle, kRotateCopy);
    ASSERT_EQ(Items().Count(), 2);
    for (Art* const text : Items())
        EXPECT_EQ(AsInnerContainer(text)->children.Count(), 2);
}

} // namespace
