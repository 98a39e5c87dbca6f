/*
 * Edits the custom colours of a document in their dialog and checks that the dictionary, the paint
 * of the objects and the list in the palette stay in step. The fixture first paints object 0 with
 * the colour at the top of the list, so one colour is in use from the start. InDialog prepares the
 * steps and then opens the dialog from the menu; OK puts the changes into the document and Cancel
 * drops them. The last test writes a colour file without any dialog.
 */
#include "App/Dialog/Paint/ColorFile.h"
#include "App/Dialog/Paint/CustomColorsEdit.h"
#include "App/Framework/Application/DataFiles.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/IO/Streams/FileStreams.h"
#include "Tests/App/Dialog/Paint/PaintFixture.h"

#include <sstream>

namespace {

class CustomColorsTest : public PaintFixture {
public:
    // The first box gets the first colour.
    void SetUp() override
    {
        PaintFixture::SetUp();
        SelectOnly(0);
        Hit(kCustom);
        Click(RowOf(Palette(), kPaintCustomList, 0));
        Hit(kPaintApply);
        first = PaintOf(0).fillColor;
        // Later steps type this name, and a failed assertion in SetUp keeps the test body from
        // running without one.
        ASSERT_TRUE(first.GetName());
        count = Colors().entries.Count();
    }

    // Asks for the document at each call, because some tests open a new one along the way.
    CCDict& Colors() { return *Doc().GetColorDictionary(); }

    // Runs act in the dialog and then clicks lastButton. The callback has to be in place before
    // the menu command opens the dialog.
    void InDialog(int lastButton, const std::function<void(WindowHandle)>& act)
    {
        InNextDialog([=, this](WindowHandle dialog) {
            act(dialog);
            ClickItem(dialog, lastButton);
        });
        Choose(kMenuCustomColors);
    }

    ColorValue first;
    int32_t count = 0;
};

TEST_F(CustomColorsTest, MaterialsFollowAColorThatIsEditedAndThenRenamed)
{
    InDialog(Dialog::kOkItem, [&](WindowHandle dialog) {
        SavePicture("CustomColors");
        ClickItem(dialog, kCustomGrayForm);
        FillIn(dialog, kCustomGray + 1, "30");
        FillIn(dialog, kCustomName, "Zinc :) with a name that is too long"); // the field takes 31
    });
    EXPECT_STREQ(PaintOf(0).fillColor.GetName(), "Zinc :) with a name that is too");
    EXPECT_NEAR(PaintOf(0).fillColor.k, 0.3, 1e-6);
    // The colours are sorted by name, so the Z moves this one from row 0 to the last, and the
    // selected row of the palette moves along.
    EXPECT_EQ(Colors().Find(PaintOf(0).fillColor), count - 1);
    EXPECT_EQ(SendMessageA(GetDlgItem(Palette(), kPaintCustomList), LB_GETCURSEL, 0, 0), count - 1);

    Choose(kMenuUndo);
    EXPECT_TRUE(PaintOf(0).fillColor.Equals(first));
    EXPECT_EQ(Colors().Find(first), 0);
    Choose(kMenuRedo);
    EXPECT_EQ(Colors().Find(PaintOf(0).fillColor), count - 1);
}

TEST_F(CustomColorsTest, MaterialsLoseAColorThatIsRenamedAndThenDeleted)
{
    const auto renameAndDelete = [&](WindowHandle dialog) {
        FillIn(dialog, kCustomName, "Zinc");
        ClickItem(dialog, kCustomDelete);
    };
    // Cancel has to leave the colour in the document; after OK the material that used it falls
    // back to gray.
    InDialog(Dialog::kCancelItem, renameAndDelete);
    EXPECT_EQ(Colors().Find(first), 0);
    InDialog(Dialog::kOkItem, renameAndDelete);
    EXPECT_EQ(PaintOf(0).fillColor.kind, kColorGray);
    EXPECT_EQ(Colors().entries.Count(), count - 1);
}

TEST_F(CustomColorsTest, ADoubleClickInThePaletteOpensThem)
{
    InNextDialog([&](WindowHandle dialog) {
        EXPECT_EQ(TextOf(GetDlgItem(dialog, kCustomName)), Colors().entries[2]->GetName());
        FillIn(dialog, kCustomBlack + 1, "55");
        ClickItem(dialog, Dialog::kOkItem);
    });
    DoubleClick(RowOf(Palette(), kPaintCustomList, 2));
    Hit(kPaintApply);
    EXPECT_TRUE(PaintOf(0).fillColor.SameCustom(*Colors().entries[2]));
    EXPECT_FLOAT_EQ(PaintOf(0).fillColor.k, 0.55f);

    InNextDialog([&](WindowHandle dialog) { ClickItem(dialog, Dialog::kCancelItem); });
    DoubleClick(MiddleOf(GetDlgItem(Palette(), kCustom)));
}

TEST_F(CustomColorsTest, RefusesANameThatIsTaken)
{
    InDialog(Dialog::kOkItem, [&](WindowHandle dialog) {
        ClickItem(dialog, kCustomNew);
        // Typed without choosing a field, so New has to leave the focus in the name, ready to be
        // replaced.
        Type(first.GetName());
        AnswerAlert(kAlertYes);
        Press("Enter");
        EXPECT_TRUE(WasTold(kStringsErrors, kErrorColorNameTaken));
        EXPECT_EQ(TextOf(GetDlgItem(dialog, kCustomName)), "New Color 1");
    });
    EXPECT_EQ(Colors().entries.Count(), count + 1);
}

TEST_F(CustomColorsTest, DeletesSeveralColorsAtOnce)
{
    InDialog(Dialog::kOkItem, [&](WindowHandle dialog) {
        Click(RowOf(dialog, kCustomList, 1));
        // Shift extends the selection from row 1 to rows 1 to 4 and Ctrl takes row 2 out again.
        // Rows 1, 3 and 4 remain, hence three colours fewer.
        for (const auto& [key, row] : {std::pair{"Shift", 4}, {"Ctrl", 2}}) {
            Hold(key);
            Click(RowOf(dialog, kCustomList, row));
            LetGo(key);
        }
        SavePicture("CustomColorsSeveral");
        ClickItem(dialog, kCustomDelete);
    });
    EXPECT_EQ(Colors().entries.Count(), count - 3);

    InDialog(Dialog::kOkItem, [&](WindowHandle dialog) {
        FillIn(dialog, kCustomName, "Used all the same");
        ClickItem(dialog, kCustomSelectUnused);
        ClickItem(dialog, kCustomDelete);
    });
    ASSERT_EQ(Colors().entries.Count(), 1);
    EXPECT_EQ(Colors().Find(PaintOf(0).fillColor), 0);
}

TEST_F(CustomColorsTest, ADrawingThatIsNotAppliedYetUsesItsColors)
{
    const ColorValue second = *Colors().entries[1];
    OpenNewArtwork();
    Draw(kRectangleTool, {0, 0}, {50, 50});
    Hit(kCustom);
    Click(RowOf(Palette(), kPaintCustomList, 1));
    Hit(kPaintApply);
    // Object 0 uses row 0 and the new rectangle row 1, so both must be spared when the unused
    // colours go.
    InDialog(Dialog::kOkItem, [&](WindowHandle dialog) {
        ClickItem(dialog, kCustomSelectUnused);
        ClickItem(dialog, kCustomDelete);
    });
    ASSERT_EQ(Colors().entries.Count(), 2);
    EXPECT_EQ(Colors().Find(second), 1);
}

TEST_F(CustomColorsTest, ExportedColorsComeBackWhateverTheirNames)
{
    // The export holds the edits made in the dialog so far, so they survive in the file although
    // Cancel drops them from the document.
    InDialog(Dialog::kCancelItem, [&](WindowHandle dialog) {
        FillIn(dialog, kCustomCyan + 1, "77");
        ClickItem(dialog, kCustomNew);
        Type("A (sad :(");
        AnswerFileDialog("Mine.lm");
        ClickItem(dialog, kCustomExport);
    });
    InDialog(Dialog::kOkItem, [&](WindowHandle dialog) {
        AnswerFileDialog("Mine.lm", 0);
        ClickItem(dialog, kCustomImport);
    });
    EXPECT_EQ(Colors().entries.Count(), count + 1);
    EXPECT_STREQ(Colors().entries[0]->GetName(), "A (sad :(");
    // The imported inks replace those of the colour with the same name, and the material follows.
    EXPECT_NEAR(PaintOf(0).fillColor.c, 0.77, 1e-4);
}

TEST_F(CustomColorsTest, TheUsersFileIsRestoredWholeOrNotAtAll)
{
    // A new document takes its colours from the user's file if there is one, so their number tells
    // which set is in force.
    const auto colorsOfNewDocument = [&] {
        Choose(kMenuNew);
        return Colors().entries.Count();
    };
    RestoreUserColorFile(*app);
    EXPECT_FALSE(FileSpecExists(dataFiles.userColors));

    CCDict one;
    one.InsertSorted(first.Clone());
    shell.fileAnswers.push_back({.path = dataFiles.userColors.FileSystemName(), .filterIndex = 1});
    ExportColors(*app, one);
    AnswerAlert(kAlertYes);
    {
        // The disk is full until the closing brace. The failed attempt must leave the file with
        // its one colour, and the next one brings back the whole set.
        const FullDisk full(1000);
        RestoreUserColorFile(*app);
    }
    EXPECT_TRUE(WasTold(kStringsFailures, kFailureCannotWrite));
    EXPECT_EQ(colorsOfNewDocument(), 1);
    RestoreUserColorFile(*app);
    EXPECT_EQ(colorsOfNewDocument(), count);
}

TEST(ColorFile, DeclaresTheColorsInTheOrderOfTheirNames)
{
    CCDict none;
    CustomColorsEdit edit(none);
    edit.SetInks(edit.NewColor("B"), ColorValue::Gray(0.75f));
    // The %d becomes a number, giving A1, which is written before B although it was added later.
    // The gray of 0.75 comes out as 1 - 0.75 = 0.25 black.
    edit.SetInks(edit.NewColor("A%d"), ColorValue::Process(0, 1, 0.5f, 0));
    std::ostringstream file;
    WriteColorFile(file, edit.Colors());
    EXPECT_NE(file.str().find("Color\n%%CMYKCustomColor: 0.0000 1.0000 0.5000 0.0000 (A1)\n"
                              "%%+ 0.0000 0.0000 0.0000 0.2500 (B)\n%%EndComments\n"),
              std::string::npos);
    EXPECT_NE(file.str().find("\nf\nLB\n"), std::string::npos);
}

} // namespace
