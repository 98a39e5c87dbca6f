/*
 * Works the Extrude and Revolve palettes together with the windows in which outlines, bevels and
 * profiles are drawn. Flat art is added or drawn, settings are entered in the palette, and Apply
 * turns the art into a solid whose extension is then inspected. The palette shows the settings of
 * whatever is in front, be it the document's selection or an outline window, so the tests switch
 * windows and check that settings stay with their owner. Answers to alerts and file dialogs must
 * be queued before the step that raises them.
 */
#include "App/Art/RefExtension.h"
#include "App/Commands/State/RenameCommand.h"
#include "App/Dialog/Solids/ExtrudePalette.h"
#include "App/Dialog/Solids/RevolvePalette.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Scene/ArtExtension.h"
#include "Resources/Dialogs/ArtworkItems.h"
#include "Resources/Dialogs/SolidsItems.h"
#include "Tests/App/Dialog/Solids/PaletteFixture.h"

namespace {

// A closed contour 80 by 80. The solid made from it is centred, so its bounds run from -40 to 40
// in x and y.
constexpr char kSquare[] = "10 0 m 90 0 L 90 80 L 10 80 L 10 0 L z";
// Two points and no closing, which is what a bevel needs.
constexpr char kSlant[] = "0 5 m 5 0 L";
constexpr int kDrawInsteadButton = 1024;                                 // of the dialog that asks for a bevel's file
constexpr int kApplyButton = 1, kKeepOpenButton = 2, kDiscardButton = 3; // of the question at a window's closing

class Extruding : public PaletteFixture {
public:
    void SetUp() override
    {
        PaletteFixture::SetUp();
        OpenPalette(kMenuExtrudePalette, kExtrudePalette);
    }
    // The cast is unchecked, so this is for objects that have already been extruded.
    const RefExtension& Record(int index = 0) { return static_cast<RefExtension&>(*Object(index).extension); }
    void AddSlab(const char* name, const char* depth)
    {
        AddFlatArt(name, kSquare);
        Enter(kExtrudeDepth, depth);
        ClickOn(kExtrudeApply);
    }
    // Leaves a new, empty bevel window open in front. The button sits in a panel nested inside the
    // file dialog, so each direct child of the dialog is searched for it, and the loop ends at the
    // first one found.
    void AddBevelToDraw()
    {
        InNextDialog([this](WindowHandle dialog) {
            for (WindowHandle part = GetTopWindow(dialog); part; part = GetWindow(part, GW_HWNDNEXT))
                if (GetDlgItem(part, kDrawInsteadButton))
                    return ClickItem(part, kDrawInsteadButton);
        });
        ClickOn(kExtrudeBevelButton);
    }
};

TEST_F(Extruding, FlatArtBecomesASolidThatCanBeChangedAndUndone)
{
    EXPECT_FALSE(IsEnabled(kExtrudeApply));
    AddSlab("Slab", "30");
    ASSERT_EQ(ObjectCount(), 1);
    EXPECT_STREQ(Object(0).GetName(), "Slab");
    EXPECT_EQ(Describe(Object(0).Bounds()), "-40 -40 0 to 40 40 30");
    // Palette and solid now agree, so there is nothing to apply until another entry is made.
    EXPECT_FALSE(IsEnabled(kExtrudeApply));
    EXPECT_TRUE(Doc().HasFocus());

    ClickOn(kExtrudeOpenPicture);
    Enter(kExtrudeName, "Tube");
    SavePicture("extrude");
    Press("Enter");
    EXPECT_STREQ(Object(0).GetName(), "Tube");
    // A 0 here means open ends, and 1 means capped.
    EXPECT_EQ(Record().setting1, 0);

    // Undo and redo change the object behind the palette's back, and its buttons and name must
    // follow.
    Choose(kMenuUndo);
    EXPECT_TRUE(IsChecked(kExtrudeCapped));
    EXPECT_EQ(TextIn(kExtrudeName), "Slab");
    Choose(kMenuRedo);
    EXPECT_TRUE(IsChecked(kExtrudeOpen));
}

TEST_F(Extruding, ThePaletteFollowsTheSelectionAndOutlivesTheDocument)
{
    AddSlab("Thin", "10");
    AddSlab("Thick", "70");
    SelectOnly(&Object(0));
    EXPECT_EQ(TextIn(kExtrudeDepth), "10 " + preferences.GetUnitName());
    // The name is changed by a command from outside the palette, which has to pick it up.
    Doc().DoCommand(new RenameCommand(Object(0), "Sheet"));
    EXPECT_EQ(TextIn(kExtrudeName), "Sheet");

    Choose(kMenuLockSelection);
    SelectOnly(&Object(0));
    for (const int item : {kExtrudeDepth, kExtrudeCapped, kExtrudeDefaults, kExtrudeProfileButton, kExtrudeBevelButton})
        EXPECT_FALSE(IsEnabled(item)) << item;
    SelectOnly(nullptr);
    EXPECT_EQ(TextIn(kExtrudeProfileButton), "Draw Outline");
    EXPECT_TRUE(IsEnabled(kExtrudeDepth));

    SelectOnly(&Object(1));
    ClickOn(kExtrudeDefaults);
    EXPECT_TRUE(IsChecked(kExtrudeInward));
    // Clears the changed state so that closing does not stop to ask about saving.
    Doc().ClearChanged();
    Choose(kMenuClose);
    EXPECT_FALSE(IsEnabled(kExtrudeApply));
    EXPECT_FALSE(IsEnabled(kExtrudeProfileButton));
    // With no document left, an entry and a click in the palette must pass without effect.
    Enter(kExtrudeName, "Nobody");
    ClickOn(kExtrudeOpen);

    Choose(kMenuExtrudePalette);
    EXPECT_FALSE(IsWindowVisible(palette));
}

TEST_F(Extruding, WrongEntriesAreCorrectedAndKeepTheFocus)
{
    AddBox({200, 0, 0});
    AddFlatArt("Slab", kSquare);
    const std::string unit = ' ' + preferences.GetUnitName();
    const struct {
        int field;
        std::string typed, after;
    } cases[] = {{kExtrudeDepth, "0.2", "1" + unit},
                 {kExtrudeDepth, "2000", "1000" + unit},
                 {kExtrudeName, Object(0).GetName(), "Slab"},
                 {kExtrudeName, "\b", "Slab"}};
    for (const auto& c : cases) {
        Enter(c.field, c.typed);
        AnswerAlert(kAlertYes);
        Press("Enter");
        EXPECT_EQ(TextIn(c.field), c.after);
        EXPECT_EQ(GetFocus(), GetDlgItem(palette, c.field)) << c.typed;
        // The box is object 0 and the art object 1. A refused entry must also stop Enter from
        // extruding, so the art is still flat.
        EXPECT_EQ(Object(1).GetType(), kTypeArtGObject);
    }
    // Exactly one alert for each case: a correction must not raise a second one.
    EXPECT_EQ(Alerts().size(), std::size(cases));
}

TEST_F(Extruding, TheDepthFollowsTheUnitAndItsCorrectionIsAccepted)
{
    AddFlatArt("Slab", kSquare);
    app->BroadcastUnitsChanged(kUnitMillimetres);
    preferences.unit = kUnitMillimetres;
    // The depth starts at 50 pt, and 50 / 72 * 25.4 is about 17.64 mm, shown with one decimal.
    EXPECT_EQ(TextIn(kExtrudeDepth), "17.6 " + Units::GetName(kUnitMillimetres));
    Enter(kExtrudeDepth, "0.2");
    AnswerAlert(kAlertYes);
    Press("Enter");
    // The first Enter only corrects the entry, and the second applies it. The corrected text has
    // one decimal, so reading it back gives 0.9 and not the full 1 pt of the lower limit, and that
    // must not be refused again.
    Press("Enter");
    ASSERT_TRUE(Object(0).extension);
    EXPECT_EQ(Record().depth, 0.9f);
}

TEST_F(Extruding, ANewObjectKeepsItsSettingsWhileItIsDrawn)
{
    AddSlab("Other", "10");
    SelectOnly(nullptr);
    ClickOn(kExtrudeProfileButton);
    ObjectWindow* const outline = Front();
    ASSERT_TRUE(outline);
    const std::string name = TextIn(kExtrudeName);
    Enter(kExtrudeDepth, "80");
    // Tab leaves the field, so the 80 is taken over before the drawing starts.
    Press("Tab");
    Draw(kSquare);

    Activate(Doc());
    SelectOnly(&Object(0));
    // The document in front shows the selected object's settings, while those of the unfinished
    // outline wait in its window.
    EXPECT_EQ(TextIn(kExtrudeName), "Other");
    Activate(*outline);
    SavePicture("extrude-outline");
    ClickOn(kExtrudeApply);
    ASSERT_EQ(ObjectCount(), 2);
    EXPECT_EQ(Record(1).depth, 80);
    EXPECT_EQ(Object(1).GetName(), name);
    // The window now belongs to the object it has just made, so a later Apply would change that
    // object and not add another.
    EXPECT_EQ(outline->object, &Object(1));
    EXPECT_FALSE(outline->IsDirty());
    EXPECT_FALSE(IsEnabled(kExtrudeApply));
}

TEST_F(Extruding, EachDocumentHasItsOwnNewOutline)
{
    ClickOn(kExtrudeProfileButton);
    ObjectWindow* const first = Front();
    DocumentWindow& firstDocument = Doc();
    Draw(kSlant);
    Choose(kMenuNew);
    DocumentWindow& secondDocument = Doc();
    ASSERT_NE(&secondDocument, &firstDocument);
    ClickOn(kExtrudeProfileButton);
    ObjectWindow* const second = Front();
    ASSERT_TRUE(second && second != first);
    Enter(kExtrudeDepth, "80");
    Press("Tab");
    Draw(kSquare);

    Activate(*first);
    // The 80 entered for the second outline must not reach the first, which still has the initial
    // depth.
    EXPECT_EQ(TextIn(kExtrudeDepth), "50 pt");
    Activate(secondDocument);
    ClickOn(kExtrudeProfileButton);
    EXPECT_EQ(Front(), second) << "which is still being drawn";
    ClickOn(kExtrudeApply);
    // The first outline was never applied, so its document stays empty.
    EXPECT_EQ(firstDocument.scene->children.Count(), 0);
    ASSERT_EQ(secondDocument.scene->children.Count(), 1);
    EXPECT_EQ(Record().depth, 80);
}

TEST_F(Extruding, AnOutlineThatOutlivesItsObjectKeepsThatOnesSettings)
{
    AddSlab("Thin", "10");
    ClickOn(kExtrudeProfileButton);
    ObjectWindow* const outline = Front();
    // A second shape makes the window differ from its object, so it still has work to keep when
    // the object is cleared.
    Draw("200 0 m 240 0 L 240 40 L 200 0 L z");
    Activate(Doc());
    Choose(kMenuClear);
    ASSERT_EQ(ObjectCount(), 0);
    AddSlab("Thick", "70");
    // Thick gets open ends, so the capped ends expected of Thin below cannot come from the
    // settings used last.
    ClickOn(kExtrudeOpen);
    ClickOn(kExtrudeApply);

    SelectOnly(nullptr);
    ClickOn(kExtrudeProfileButton);
    // With nothing selected the button starts a new outline and must not reuse the orphaned
    // window.
    EXPECT_NE(Front(), outline);
    EXPECT_NE(TextIn(kExtrudeName), "Thin");
    Activate(*outline);
    EXPECT_EQ(TextIn(kExtrudeName), "Thin");
    ClickOn(kExtrudeApply);
    // The orphan's Apply adds a new object after Thick, as the one it was opened on is gone.
    ASSERT_EQ(ObjectCount(), 2);
    EXPECT_STREQ(Object(1).GetName(), "Thin");
    EXPECT_EQ(Record(1).depth, 10);
    EXPECT_TRUE(Record(1).setting1) << "capped";
}

TEST_F(Extruding, AnEntryStaysWhileSomethingElseIsUndone)
{
    AddSlab("Slab", "30");
    Choose(kMenuDuplicate);
    Choose(kMenuSendToBack);
    Enter(kExtrudeDepth, "45");
    Press("Tab");
    // This takes back Send to Back, not the entry: the 45 has not been applied and so is no step
    // in the history.
    Choose(kMenuUndo);
    EXPECT_EQ(std::stof(TextIn(kExtrudeDepth)), 45);
    EXPECT_TRUE(IsEnabled(kExtrudeApply));
}

TEST_F(Extruding, TextThatIsStillBeingTypedIsExtruded)
{
    ClickOn(kExtrudeProfileButton);
    app->SelectPaletteTool(kTextTool, true);
    // The text is left open on purpose, so Apply itself has to finish the typing before it can
    // extrude the letters.
    Click(MiddleOf(Front()->viewHandle));
    Type("Vo");
    ClickOn(kExtrudeApply);
    ASSERT_EQ(ObjectCount(), 1);
    EXPECT_EQ(Object(0).GetType(), kTypeGGroup);
    EXPECT_EQ(Front()->object, &Object(0));

    Enter(kExtrudeDepth, "5");
    Press("Enter");
    // Rebuilding must replace the object, not add one, and the window has to move over to the
    // replacement.
    ASSERT_EQ(ObjectCount(), 1);
    EXPECT_EQ(Record().depth, 5);
    ASSERT_TRUE(Front());
    EXPECT_EQ(Front()->object, &Object(0));
}

TEST_F(Extruding, ArtThatIsAppliedAsItsWindowClosesIsExtrudedToo)
{
    AddFlatArt("Slab", kSquare);
    Choose(kMenuEditArtwork);
    Draw("200 0 m 240 0 L 240 40 L 200 0 L z");
    // Apply first has to close the artwork window, which asks about its unapplied triangle.
    // Keeping it open calls the extrusion off.
    AnswerAlert(kKeepOpenButton);
    ClickOn(kExtrudeApply);
    EXPECT_EQ(Object(0).GetType(), kTypeArtGObject);
    AnswerAlert(kApplyButton);
    ClickOn(kExtrudeApply);
    ASSERT_TRUE(Object(0).extension);
    // The square and the triangle drawn later are both in the solid.
    EXPECT_EQ(Record().artList->Count(), 2);
    EXPECT_EQ(ObjectWindowCount(), 0);
}

TEST_F(Extruding, AWindowThatClosesInTheBackgroundIsBuiltWithItsOwnSettings)
{
    AddSlab("Thin", "10");
    ClickOn(kExtrudeProfileButton);
    ObjectWindow* const outline = Front();
    Draw("200 0 m 240 0 L 240 40 L 200 0 L z");
    Activate(Doc());
    // The palette now shows 70 for Thick. The background window must still build with its own 10.
    AddSlab("Thick", "70");

    AnswerAlert(kApplyButton);
    EXPECT_TRUE(app->CloseWindow(outline));
    EXPECT_STREQ(Object(0).GetName(), "Thin");
    EXPECT_EQ(Record(0).depth, 10);
    EXPECT_EQ(Record(0).artList->Count(), 2);
}

TEST_F(Extruding, ASolidThatIsNotSelectedLeavesNothingBehindWhenItShrinks)
{
    ChooseViewType(kViewNameWireframe);
    AddSlab("Slab", "10");
    ClickOn(kExtrudeProfileButton);
    // Tiling keeps the document visible beside the outline window, so that its redrawing can be
    // checked.
    Choose(kMenuTile);
    SelectOnly(nullptr);
    Choose(kMenuSelectAll);
    Choose(kMenuClear);
    Draw("40 40 m 45 40 L 45 45 L 40 40 L z");
    // The outline shrinks from 80 by 80 to a triangle 5 by 5. The document has to repaint the
    // larger old area too, although the object is not selected there.
    ClickOn(kExtrudeApply);
    EXPECT_EQ(Record().artList->Count(), 1);
    Activate(Doc());
    EXPECT_EQ(StalePixels(), 0);
}

TEST_F(Extruding, AnEmptiedOutlineTakesItsObjectAndItsWindowsAway)
{
    // The first pass empties an outline that never became an object, and the second one that
    // belongs to an existing slab. Both must end with no object and no window, the bevel's
    // included.
    for (const bool exists : {false, true}) {
        if (exists)
            AddSlab("Slab", "10");
        ClickOn(kExtrudeProfileButton);
        ObjectWindow* const outline = Front();
        AddBevelToDraw();
        ASSERT_EQ(ObjectWindowCount(), 2);
        Activate(*outline);
        Draw(kSquare);
        Choose(kMenuSelectAll);
        Choose(kMenuClear);
        ClickOn(kExtrudeApply);
        EXPECT_EQ(ObjectWindowCount(), 0);
        EXPECT_EQ(ObjectCount(), 0);
        EXPECT_EQ(TextIn(kExtrudeProfileButton), "Draw Outline");
    }
}

TEST_F(Extruding, ANameThatIsBeingTypedOutlivesItsDocument)
{
    Choose(kMenuNewArtwork); // its window has other tools, and takes the focus when it comes to the front
    Choose(kMenuNew);
    // No Tab follows, so the name is still an unfinished entry when its document closes.
    Enter(kExtrudeName, "Slab");
    app->CloseWindow(&Doc());
    EXPECT_EQ(ObjectWindowCount(), 1);
    EXPECT_NE(TextIn(kExtrudeName), "Slab");
}

TEST_F(Extruding, ABevelIsOneOpenPath)
{
    AddSlab("Slab", "30");
    // The empty answer stands for a cancelled file dialog, after which there must be no bevel
    // window and no choice of its direction.
    shell.fileAnswers.emplace_back(); // Cancel
    ClickOn(kExtrudeBevelButton);
    EXPECT_EQ(ObjectWindowCount(), 0);
    EXPECT_FALSE(IsEnabled(kExtrudeInward));

    AddBevelToDraw();
    const struct {
        std::vector<const char*> paths;
        int group, message;
    } refused[] = {{{kSquare}, kStringsFailures, kFailureBevelClosed},
                   {{kSlant, kSlant}, kStringsErrors, kErrorSeveralBevelPaths}};
    for (const auto& c : refused) {
        for (const char* const path : c.paths)
            Draw(path);
        AnswerAlert(kAlertYes);
        ClickOn(kExtrudeApply);
        EXPECT_TRUE(WasTold(c.group, c.message));
        EXPECT_FALSE(Record().art);
        // Empties the bevel window, so the refused paths do not count towards the next case.
        Choose(kMenuSelectAll);
        Choose(kMenuClear);
    }
    Draw(kSlant);
    ClickOn(kExtrudeInward);
    SavePicture("extrude-bevel");
    ClickOn(kExtrudeApply);
    EXPECT_TRUE(Record().art);
    EXPECT_EQ(Record().setting2, 1);
    Choose(kMenuClose);
    EXPECT_EQ(TextIn(kExtrudeBevelButton), "Edit Bevel");
}

TEST_F(Extruding, TheBevelOfANewObjectGoesWithItsOutline)
{
    ClickOn(kExtrudeProfileButton);
    ObjectWindow* const outline = Front();
    Draw(kSquare);
    AddBevelToDraw();
    // Keeping the outline open must keep its bevel window too, hence the count of 2. Discarding it
    // below takes both away.
    AnswerAlert(kKeepOpenButton);
    app->CloseWindow(outline);
    EXPECT_EQ(ObjectWindowCount(), 2);
    outline->Select(); // so that the bevel's window goes just as it comes to the front
    AnswerAlert(kDiscardButton);
    app->CloseWindow(outline);
    EXPECT_EQ(ObjectWindowCount(), 0);
    EXPECT_EQ(app->currentWindow, &Doc());
    EXPECT_FALSE(IsEnabled(kExtrudeBevelButton));
}

class Revolving : public PaletteFixture {
public:
    void SetUp() override
    {
        PaletteFixture::SetUp();
        OpenPalette(kMenuRevolvePalette, kRevolvePalette);
    }
    // The cast is unchecked, so object 0 must already have been revolved.
    const ArtExtension& Record() { return static_cast<ArtExtension&>(*Object(0).extension); }
};

TEST_F(Revolving, AnglesBeyondTheLimitsAreCorrected)
{
    const struct {
        // An angle that is too small becomes a full turn, while one beyond the range stops at the
        // limit and keeps its sign.
        const char *typed, *after;
        int error;
    } cases[] = {{"0.5", "360", kErrorAngleTooSmall}, {"-400", "-360", kErrorAngleRange}};
    for (const auto& c : cases) {
        Enter(kRevolveAngle, c.typed);
        AnswerAlert(kAlertYes);
        Press("Tab");
        EXPECT_TRUE(WasTold(kStringsErrors, c.error));
        EXPECT_EQ(TextIn(kRevolveAngle), c.after);
        EXPECT_EQ(GetFocus(), GetDlgItem(palette, kRevolveAngle));
    }
}

TEST_F(Revolving, ASolidIsRebuiltFromItsOwnProfile)
{
    AddFlatArt("Drum", kSquare);
    ClickOn(kRevolveApply);
    const std::string whole = Describe(Object(0).Bounds());
    ClickOn(kRevolveOpen);
    Enter(kRevolveAngle, "90");
    SavePicture("revolve");
    Press("Enter");
    EXPECT_EQ(Record().angle, 90);
    EXPECT_EQ(Record().caps, 0);
    // Any difference will do: a quarter turn cannot fill the bounds of the full one.
    EXPECT_NE(Describe(Object(0).Bounds()), whole);

    ClickOn(kRevolveDefaults);
    ClickOn(kRevolveApply);
    // The defaults bring back the full turn, and the bounds match because the profile itself was
    // kept.
    EXPECT_EQ(Describe(Object(0).Bounds()), whole);

    // Hides the palette, so that editing the object has to show it again.
    Choose(kMenuRevolvePalette);
    Object(0).extension->Edit(Doc(), Object(0));
    EXPECT_TRUE(IsWindowVisible(palette));
}

TEST_F(Revolving, AProfileIsDrawnInItsWindowAndAppliedFromThere)
{
    ClickOn(kRevolveProfileButton);
    ASSERT_TRUE(Front());
    EXPECT_FALSE(IsEnabled(kRevolveApply));
    Draw(kSquare);
    EXPECT_TRUE(IsEnabled(kRevolveApply));
    ClickItem(Front()->GetViewBar()->handle, kObjectBarApply);
    ASSERT_EQ(ObjectCount(), 1);
    EXPECT_EQ(Record().angle, 360);

    Choose(kMenuClose);
    // The window was closed, so a new one must open on the finished object, not on an empty
    // outline.
    RevolvePalette::EditProfile();
    ASSERT_TRUE(Front());
    EXPECT_EQ(Front()->object, &Object(0));
}

TEST_F(Revolving, FlatArtBelongsToThePaletteThatHasAWindowOnIt)
{
    AddFlatArt("Drum", kSquare);
    EXPECT_TRUE(IsEnabled(kRevolveApply));
    ExtrudePalette::OpenProfileWindow();
    Wait();
    ASSERT_TRUE(Front());
    // Nothing has been drawn, yet the window counts as changed, since the flat art still has to be
    // extruded.
    EXPECT_TRUE(Front()->IsDirty());
    EXPECT_FALSE(IsEnabled(kRevolveApply));
}

} // namespace
