/*
 * Drives the colour palette with menu choices, clicks, drags and typing, then compares what its
 * fields show with the paint held by the objects numbered 0 and 1. Typed values wait in the
 * palette until Apply or Enter hands them to the selection, so a test selects, picks a page and a
 * kind, enters numbers, applies and looks. For an ink, the plain item constant is the slider and
 * the constant plus 1 its number field. The tests near the end put small tables and colour ranges
 * straight into MaterialEdit and ShadedRange.
 */
#include "App/Art/Paint/Pattern.h"
#include "App/Dialog/Paint/MaterialEdit.h"
#include "App/Dialog/Paint/ShadeOptionsDialog.h"
#include "Resources/Dialogs/SettingsItems.h"
#include "Tests/App/Dialog/Paint/PaintFixture.h"

namespace {

using ColorPaletteTest = PaintFixture;

TEST_F(ColorPaletteTest, AppliesOneEditAfterTheOtherAndFollowsUndo)
{
    Choose(kMenuSelectAll);
    EXPECT_FALSE(Offers(kPaintApply));
    SavePicture("ColorGray");
    Hit(kProcess);
    Enter(kPaintMagenta + 1, "62.5");
    const WindowHandle slider = GetDlgItem(Palette(), kPaintYellow);
    Drag(PointIn(slider, {6, 9}), PointIn(slider, {200, 9}));
    SavePicture("ColorProcess");
    // Neither the new kind nor its inks reach the objects before Enter, so the fill is still gray.
    EXPECT_EQ(PaintOf(0).fillColor.kind, kColorGray);
    Press("Enter");
    EXPECT_TRUE(PaintOf(1).fillColor.Equals(ColorValue::Process(0, 0.625f, 1, 0)));

    Hit(kPaintStroke);
    EXPECT_FALSE(Offers(kPaintWidth));
    Hit(kGray);
    Enter(kPaintWidth, "3");
    SavePicture("ColorStroke");
    Hit(kPaintApply);
    EXPECT_EQ(PaintOf(0).lineWidth, 3);
    EXPECT_EQ(PaintOf(0).fillColor.m, 0.625f);

    // The palette has to follow the document by itself, back to None and on to Gray, with no click
    // in between.
    Choose(kMenuUndo);
    EXPECT_EQ(Text(kPaintKindCaption), "None");
    Choose(kMenuRedo);
    EXPECT_EQ(Text(kPaintKindCaption), "Gray");
}

TEST_F(ColorPaletteTest, LeavesWhatDiffersInTheSelectionAlone)
{
    SelectOnly(0);
    Hit(kProcess);
    Enter(kPaintCyan + 1, "80");
    Hit(kPaintApply);
    Choose(kMenuSelectAll);
    SavePicture("ColorMixed");
    EXPECT_TRUE(Shows(kPaintFillUnknown));
    EXPECT_EQ(Text(kPaintCyan + 1), "");
    // Visiting the blank field without typing must not count as an entry of 0, or Apply would wipe
    // out the 80 percent of object 0.
    Hit(kPaintCyan + 1);
    Hit(kPaintShade);
    EXPECT_FALSE(Offers(kPaintApply));
    EXPECT_NE(Text(kPaintGray + 1), "") << "the shades are the same";

    // Only the shade is edited now, so both objects get a white one and keep their two different
    // fills.
    Hit(kWhite);
    Hit(kPaintApply);
    EXPECT_EQ(PaintOf(0).fillColor.c, 0.8f);
    EXPECT_EQ(PaintOf(1).fillColor.kind, kColorGray);
    EXPECT_TRUE(PaintOf(0).shadeColor.IsWhite() && PaintOf(1).shadeColor.IsWhite());

    Hit(kPaintFillUnknown);
    Enter(kPaintCyan + 1, "0");
    EXPECT_TRUE(Offers(kPaintApply)) << "typing counts, though 0 is what it holds";
}

TEST_F(ColorPaletteTest, AnEntryForSeveralLeavesTheOtherInksOfEachAlone)
{
    const auto select = [&](int index) {
        Doc().DoCommand(Doc().NewDeselectCommand());
        SelectOnly(index);
    };
    const auto applyTo = [&](int index, int kind, int field, const std::string& text) {
        select(index);
        Hit(kind);
        Enter(field, text);
        Hit(kPaintApply);
    };
    const auto applyToAll = [&](int field, const std::string& shown, const std::string& text) {
        if (CanChoose(kMenuSelectAll))
            Choose(kMenuSelectAll);
        EXPECT_EQ(Text(field), shown);
        Enter(field, text);
        EXPECT_TRUE(Offers(kPaintApply));
        Hit(kPaintApply);
        EXPECT_NE(Text(field), "") << "all have it now";
    };
    applyTo(0, kProcess, kPaintMagenta + 1, "80");
    applyTo(1, kProcess, kPaintYellow + 1, "40");
    Choose(kMenuSelectAll);
    Enter(kPaintBlack + 1, "10");
    EXPECT_TRUE(Shows(kPaintFillUnknown));
    Hit(kPaintApply);
    EXPECT_EQ(Text(kPaintBlack + 1), "10") << "all have it now";
    EXPECT_EQ(Text(kPaintMagenta + 1), "");
    EXPECT_TRUE(PaintOf(0).fillColor.Equals(ColorValue::Process(0, 0.8f, 0, 0.1f)));
    EXPECT_TRUE(PaintOf(1).fillColor.Equals(ColorValue::Process(0, 0, 0.4f, 0.1f)));

    // The index picks both the object and the row of the list, which the check after the tint
    // relies on.
    for (const int index : {0, 1}) {
        select(index);
        Hit(kCustom);
        Click(RowOf(Palette(), kPaintCustomList, index));
        Hit(kPaintApply);
    }
    // Both tints are 100 although the colours differ, so the field is not blank. Entering 50 must
    // not exchange either colour.
    applyToAll(kPaintTint + 1, "100", "50");
    for (const int index : {0, 1}) {
        EXPECT_TRUE(PaintOf(index).fillColor.SameCustom(*Doc().GetColorDictionary()->entries[index]));
        EXPECT_EQ(PaintOf(index).fillColor.tint, 0.5f);
    }

    Hit(kPaintStroke);
    applyTo(0, kGray, kPaintWidth, "3");
    applyTo(1, kGray, kPaintWidth, "5");
    Choose(kMenuSelectAll);
    // With widths of 3 and 5 the field must stay blank through a change of units rather than show
    // one of them.
    app->BroadcastUnitsChanged(kUnitPoints);
    applyToAll(kPaintWidth, "", "3");
    EXPECT_EQ(PaintOf(1).lineWidth, 3);
}

// Undoing and redoing the step to the front leaves the same objects selected, so the typed 55
// survives. The loop ends on redo; of the two undos after it, the first takes back the step to the
// front and the second the duplicate, which changes the selection and drops the entry.
TEST_F(ColorPaletteTest, KeepsWhatIsNotAppliedWhileSomethingElseIsUndone)
{
    Choose(kMenuSelectAll);
    Choose(kMenuDuplicate);
    Choose(kMenuBringToFront);
    Hit(kProcess);
    Enter(kPaintCyan + 1, "55");
    for (const int16_t step : {kMenuUndo, kMenuRedo}) {
        Choose(step);
        EXPECT_EQ(Text(kPaintCyan + 1), "55");
        EXPECT_TRUE(Offers(kPaintApply));
    }
    Choose(kMenuUndo);
    Choose(kMenuUndo);
    EXPECT_FALSE(Offers(kPaintApply)) << "others are selected again";
}

TEST_F(ColorPaletteTest, ShowsThePaintOfWhatIsLockedButAppliesNone)
{
    SelectOnly(0);
    Hit(kProcess);
    Enter(kPaintCyan + 1, "80");
    Hit(kPaintApply);
    Choose(kMenuLockSelection);
    EXPECT_EQ(Text(kPaintCyan + 1), "80");
    Enter(kPaintCyan + 1, "20");
    EXPECT_FALSE(Offers(kPaintApply));
}

TEST_F(ColorPaletteTest, ShowsThinStrokesInEveryUnit)
{
    Choose(kMenuSelectAll);
    Hit(kPaintStroke);
    Hit(kGray);
    // Indexed by the unit constants, so the order has to follow theirs. Half a point is 0.5 / 72 =
    // 0.00694 inch, 0.0176 cm or 0.176 mm before rounding.
    const char* const texts[kUnitCount] = {"0.5 pt", "0.007 in", "0.02 cm", "0.18 mm"};
    Enter(kPaintWidth, "0.5");
    Hit(kPaintApply);
    // Points come last to show that no rounded text replaced the width: 0.02 cm read back would be
    // 0.57 pt.
    for (const int unit : {kUnitInches, kUnitCentimetres, kUnitMillimetres, kUnitPoints}) {
        app->BroadcastUnitsChanged(unit);
        EXPECT_EQ(Text(kPaintWidth), texts[unit]);
    }
}

TEST_F(ColorPaletteTest, MultipliesACustomColorOutByItsTint)
{
    Choose(kMenuSelectAll);
    Hit(kCustom);
    EXPECT_FALSE(Offers(kPaintApply));
    Click(RowOf(Palette(), kPaintCustomList, 0));
    Click(RowOf(Palette(), kPaintCustomList, 2));
    Enter(kPaintTint + 1, "50");
    SavePicture("ColorCustom");
    Hit(kPaintApply);
    const ColorValue entry = *Doc().GetColorDictionary()->entries[2];
    EXPECT_TRUE(PaintOf(0).fillColor.SameCustom(entry));
    // Going from Custom to Process turns the colour into plain inks weighted by its tint, so at 50
    // percent a cyan of 0.8 would become 0.4.
    Hit(kProcess);
    Hit(kPaintApply);
    EXPECT_TRUE(PaintOf(0).fillColor.Equals(ColorValue::Process(entry.c / 2, entry.m / 2, entry.y / 2, entry.k / 2)));
}

TEST_F(ColorPaletteTest, EditsTheShadingAndComputesItsSteps)
{
    Choose(kMenuSelectAll);
    SetFocus(GetDlgItem(Palette(), kPaintShading));
    Press("Space");
    EXPECT_EQ(Text(kPaintMatte + 1), "40");
    EXPECT_FALSE(Offers(kPaintGloss + 1));
    Hit(kPaintPhong);
    // Matte and gloss share one whole, so 70 percent here leaves 1 - 0.7 = 0.3 for ks.
    Enter(kPaintMatte + 1, "70");
    SavePicture("ColorShading");
    InNextDialog([&](WindowHandle dialog) {
        // A resolution of 0 is refused and the dialog stays open, so 600 can follow in the same
        // run.
        FillIn(dialog, kStepsResolution, "0");
        AnswerAlert(kAlertYes);
        Press("Enter");
        EXPECT_TRUE(WasTold(kStringsErrors, kErrorResolutionRange));
        FillIn(dialog, kStepsResolution, "600");
        SavePicture("BlendSteps");
        ClickItem(dialog, Dialog::kOkItem);
    });
    Hit(kPaintComputeSteps);
    Hit(kPaintApply);
    EXPECT_EQ(PaintOf(0).GetShader(), kShadePhong);
    EXPECT_FLOAT_EQ(PaintOf(0).ks, 0.3f);
    EXPECT_EQ(PaintOf(0).GetBlends(), 50);
    EXPECT_EQ(preferences.viewSetting1, 600);
}

// The field follows the preferences, 25 and then 40, until a number is typed into it. The 12 is
// not even applied, yet it already keeps the later 60 from showing.
TEST_F(ColorPaletteTest, ShowsTheStepsOfThePreferencesUntilOthersAreChosen)
{
    const auto enterInPreferences = [this](const char* steps) {
        InNextDialog([=, this](WindowHandle dialog) {
            FillIn(dialog, kSettingsBlendSteps, steps);
            Press("Enter");
        });
        Choose(kMenuPreferences);
    };
    Choose(kMenuSelectAll);
    Hit(kPaintShading);
    EXPECT_EQ(Text(kPaintSteps), "25");
    enterInPreferences("40");
    EXPECT_EQ(Text(kPaintSteps), "40");
    Enter(kPaintSteps, "12");
    enterInPreferences("60");
    EXPECT_EQ(Text(kPaintSteps), "12");
}

TEST_F(ColorPaletteTest, CorrectsAWrongNumberAndKeepsTheFocus)
{
    // Percentages and too many steps are cut to the limit they pass, while 0 steps become 25, the
    // number the palette starts with in the test above.
    const struct {
        int page, field;
        const char *typed, *corrected;
        int error;
    } cases[] = {
        {kPaintFill, kPaintGray + 1, "150", "100", kErrorPercentRange},
        {kPaintFill, kPaintGray + 1, "-3", "0", kErrorPercentRange},
        {kPaintShading, kPaintSteps, "300", "256", kErrorTooManyBlendSteps},
        {kPaintShading, kPaintSteps, "0", "25", kErrorTooFewBlendSteps},
    };
    Choose(kMenuSelectAll);
    for (const auto& c : cases) {
        Hit(c.page);
        Enter(c.field, c.typed);
        AnswerAlert(kAlertYes);
        Press("Enter");
        EXPECT_TRUE(WasTold(kStringsErrors, c.error)) << c.typed;
        // stof reads the leading number and ignores what follows, so a unit or more decimals do
        // not matter.
        EXPECT_EQ(std::stof(Text(c.field)), std::stof(c.corrected));
        EXPECT_EQ(GetFocus(), GetDlgItem(Palette(), c.field)) << c.typed;
    }
    Hit(kPaintStroke);
    Hit(kGray);
    Enter(kPaintWidth, "2000");
    AnswerAlert(kAlertYes);
    Press("Enter");
    Hit(kPaintApply);
    EXPECT_EQ(PaintOf(0).lineWidth, 1000);
}

// Hidden or not, the palette has to let go of the colours of a closed document. Shown again
// without one, its list is empty and Apply is off until a new document fills it.
TEST_F(ColorPaletteTest, OutlivesItsDocumentEvenWhileHidden)
{
    Choose(kMenuSelectAll);
    Hit(kCustom);
    Choose(kMenuColorPalette);
    Doc().ClearChanged();
    Choose(kMenuClose);
    Choose(kMenuColorPalette);
    Hit(kCustom);
    EXPECT_EQ(SendMessageA(GetDlgItem(Palette(), kPaintCustomList), LB_GETCOUNT, 0, 0), 0);
    EXPECT_FALSE(Offers(kPaintApply));
    Choose(kMenuNew);
    EXPECT_GT(SendMessageA(GetDlgItem(Palette(), kPaintCustomList), LB_GETCOUNT, 0, 0), 0);
}

TEST_F(ColorPaletteTest, AppliesTheLimitOfAShareThatIsTooLarge)
{
    Choose(kMenuSelectAll);
    Hit(kPaintShading);
    Hit(kPaintPhong);
    Enter(kPaintMatte + 1, "120");
    AnswerAlert(kAlertYes);
    // Enter both cuts 120 to 100 and applies it, with no click on Apply; kd = 1 then leaves
    // nothing for ks.
    Press("Enter");
    EXPECT_TRUE(WasTold(kStringsErrors, kErrorDiffuseRange));
    EXPECT_EQ(PaintOf(0).kd, 1);
    EXPECT_EQ(PaintOf(0).ks, 0);
}

TEST(MaterialEdit, AValueIsMixedOnlyWhereTheModelsUseIt)
{
    // moreAmbient goes to the second material. The first two rows enclose the tolerance: 0.0001
    // still counts as equal, 0.001 as mixed. Where the models differ, the richer one is shown,
    // Diffuse before Flat and Phong before both.
    const struct {
        Shader first, second;
        float moreAmbient;
        Shader shown;
        bool isAmbientMixed, isGlossMixed;
    } cases[] = {
        {kShadeDiffuse, kShadeDiffuse, 0.0001f, kShadeDiffuse, false, false},
        {kShadeDiffuse, kShadeDiffuse, 0.001f, kShadeDiffuse, true, false},
        {kShadeDiffuse, kShadeFlat, 0.5f, kShadeDiffuse, false, false},
        {kShadeDiffuse, kShadePhong, 0, kShadePhong, false, true},
        {kShadeFlat, kShadePhong, 0, kShadePhong, true, true},
    };
    for (int row = 0; const auto& c : cases) {
        PaintAttributeTable table;
        IntList both;
        for (const Shader model : {c.first, c.second}) {
            both.Append(table.Count());
            table.AppendNew(new PaintAttribute);
            table.Edit(table.Count() - 1).SetShader(model);
        }
        table.Edit(1).ka += c.moreAmbient;
        const MaterialEdit edit(table, both);
        SCOPED_TRACE(row++);
        EXPECT_EQ(edit.material.GetShader(), c.shown);
        EXPECT_EQ(edit.IsMixed(kMaterialAmbient), c.isAmbientMixed);
        EXPECT_EQ(edit.IsMixed(kMaterialExponent), c.isGlossMixed);
    }
}

TEST(MaterialEdit, AMixtureHandsNoPatternOn)
{
    ColorValue tiled = ColorValue::Gray(0.5f);
    Pattern* const bricks = new Pattern("bricks");
    tiled.SetPattern(bricks);
    // The colour holds a reference of its own, so the one from new is given up here and the
    // pattern lives on in tiled.
    bricks->Release();
    PaintAttributeTable table;
    IntList both;
    for (const ColorValue& fill : {tiled, ColorValue()}) {
        both.Append(table.Count());
        table.AddFillStroke(fill, ColorValue::Gray(0), 1);
    }
    MaterialEdit edit(table, both);
    // One fill has the bricks and the other has none, so a tone entered for both must not spread
    // the pattern.
    edit.SetInk(kFillSlot, Ink::kTone, 0.75f);
    EXPECT_EQ(edit.ColorIn(kFillSlot).pattern, nullptr);
}

TEST(ShadedRange, NeedsAsManyStepsAsThePrinterCanShow)
{
    const ColorValue black = ColorValue::Gray(0), white = ColorValue::Gray(1), cyan = ColorValue::Process(1, 0, 0, 0);
    // Equal colours need a single step, and black to white at 1200 needs 256. Cyan that changes by
    // half needs 129, about half as many, and the coarser 400 brings black to white down to 27.
    const struct {
        ShadedRange range;
        int32_t resolution, steps;
    } cases[] = {
        {{cyan, cyan, 0, 0}, 1200, 1},      {{black, white, 1, 0}, 1200, 1}, {{black, white, 0, 0}, 1200, 256},
        {{cyan, cyan, 0, 0.5f}, 1200, 129}, {{black, white, 0, 0}, 400, 27},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.range.ComputeSteps(c.resolution, 75), c.steps);
}

} // namespace
