/*
 * Opens dialogs, alerts, reports and palettes in turn and checks their layout and keyboard use.
 * Inspect does the common work: it gathers the visible controls, compares their rectangles pair by
 * pair and then walks through them with Tab. For modal windows InspectNext is queued before the
 * call that opens the window, and its Esc lets that call return. Palettes are not modal, so they
 * are opened first and inspected directly. The last test closes the documents and clicks through
 * the palettes that remain.
 */
#include "App/Dialog/Export/ExportOptionsDialog.h"
#include "App/Dialog/Export/RasterSizeDialog.h"
#include "App/Dialog/Paint/ShadeOptionsDialog.h"
#include "App/Document/Files/WarningsDialog.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Dialogs/Progress.h"
#include "App/Framework/Dialogs/ProgressDialog.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/IO/Import/ReadingWarnings.h"
#include "App/Shell/PaletteTable.h"
#include "Resources/Dialogs/PaintItems.h"
#include "Resources/ResourceIds.h"
#include "Tests/App/Dialog/Solids/PaletteFixture.h"
#include "Tests/Platform/Screen/PngFile.h"

#include <set>

namespace {

// What holds for them all. With VERTISCAPE_PICTURES each leaves a picture, for a sheet.
class EveryDialog : public PaletteFixture {
public:
    // Leaves one selected box, so that the dialogs and palettes have an object to work on.
    void SetUp() override
    {
        PaletteFixture::SetUp();
        AddBox({0, 0, 0});
        SelectOnly(&Object(0));
    }

    // Walks the direct children only, so the inner windows of a combo box are not listed. Group
    // boxes are left out because they surround other controls and would count as overlapping them.
    static std::vector<WindowHandle> VisibleControlsOf(WindowHandle dialog)
    {
        std::vector<WindowHandle> controls;
        for (WindowHandle child = GetWindow(dialog, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
            if (IsWindowVisible(child) && !(Is(child, "BUTTON") && (StyleOf(child) & BS_TYPEMASK) == BS_GROUPBOX))
                controls.push_back(child);
        return controls;
    }

    // Windows treats class names without regard to case, hence strcasecmp. If the call fails, the
    // name stays empty and matches none of the classes asked for.
    static bool Is(WindowHandle control, const char* className)
    {
        char name[32] = "";
        GetClassNameA(control, name, sizeof name);
        return strcasecmp(name, className) == 0;
    }

    void Inspect(WindowHandle dialog)
    {
        SCOPED_TRACE(TextOf(dialog));
        Wait();
        SavePictureOf(dialog);
        const std::vector<WindowHandle> controls = VisibleControlsOf(dialog);
        // The inner loop stops before the outer item, so a control is not compared with itself and
        // a pair is tested once: four controls give six comparisons.
        for (auto one = controls.begin(); one != controls.end(); ++one)
            for (auto other = controls.begin(); other != one; ++other)
                EXPECT_TRUE(Intersection(WindowRectOf(*one), WindowRectOf(*other)).IsEmpty())
                    << "items " << GetDlgCtrlID(*one) << " and " << GetDlgCtrlID(*other) << " overlap";
        ExpectTabToReachEveryControl(controls);
    }

    // A modal dialog, which Esc ends.
    void InspectNext()
    {
        InNextDialog([this](WindowHandle dialog) {
            Inspect(dialog);
            Press("Esc");
        });
    }

    void SavePictureOf(WindowHandle window)
    {
        // The counter is static, so pictures from different tests in one run get different
        // numbers. It is raised before use, so the first is sheet-11, and two digits keep the
        // files in order by name.
        static int count = 10;
        const PixelRect rect = WindowRectOf(window);
        const ScreenPicture& all = screen->Picture();
        // The picture is a window into the screen's own pixels: it starts at the left edge of the
        // rectangle and steps by the full screen row. Nothing is written, and the counter stands
        // still, when the variable is not set.
        if (const char* const pictures = std::getenv("VERTISCAPE_PICTURES"))
            WritePng({all.Row(rect.top) + rect.left, all.rowPixels, rect.Size()},
                     pictures + ("/sheet-" + std::to_string(++count)) + ".png");
    }

private:
    // Arrow keys lead to the radio buttons that Tab passes over.
    void ExpectTabToReachEveryControl(const std::vector<WindowHandle>& controls)
    {
        // Holds the item numbers that Tab has yet to reach. What is left at the end is named in
        // the failure message.
        std::set<int> unreached;
        for (const WindowHandle control : controls) {
            const bool isButton = Is(control, "BUTTON") && (StyleOf(control) & BS_TYPEMASK) != BS_RADIOBUTTON;
            const bool isField = Is(control, "EDIT") || Is(control, "COMBOBOX") || Is(control, "LISTBOX");
            if (IsWindowEnabled(control) && (isButton || isField)) {
                unreached.insert(GetDlgCtrlID(control));
                // The focus ends on the last control that qualifies, so the first Tab has to wrap
                // round to the beginning.
                SetFocus(control);
            }
        }
        // One Tab per visible control is enough for a full round, and the bound ends the loop when
        // a control cannot be reached.
        for (std::size_t step = 0; step < controls.size() && !unreached.empty(); ++step) {
            Press("Tab");
            unreached.erase(GetDlgCtrlID(GetFocus()));
        }
        EXPECT_EQ(unreached, std::set<int>());
    }
};

TEST_F(EveryDialog, ThatIsModalIsTidyAndEndsWithEscape)
{
    for (const int16_t command : {kMenuCreateBox, kMenuCreateSphere, kMenuCreateCone, kMenuCreateCylinder, kMenuCamera,
                                  kMenuCustomColors, kMenuPreferences}) {
        // Queued first, because Choose does not come back until the dialog has ended.
        InspectNext();
        Choose(command);
    }
    for (PreviewKind preview : {kPlainFile, kNoPreview}) {
        WriteMode mode = kWriteLM6;
        InspectNext();
        // Escape must report false, so that a caller does not go on with the export.
        EXPECT_FALSE(ExportOptionsDialog::Run(mode, preview));
    }
    PictureSize size = {640, 480};
    InspectNext();
    EXPECT_FALSE(RasterSizeDialog::Run(3, size));
    InspectNext();
    EXPECT_FALSE(ShadeOptionsDialog::Run(app.get(), {ColorValue::Gray(0.5f), ColorValue::Gray(0), 0.2f, 0}));

    // The first choice of this command meets one alert. The second meets a question and then the
    // dialog, so the answers are queued in that order.
    AnswerAlert(kAlertYes);
    Choose(kMenuSequence);
    AnswerAlert(kAlertYes); // although nothing has moved
    InspectNext();
    Choose(kMenuSequence);

    // Averaging needs selected points, which the box does not offer, so a path is drawn in an
    // artwork window and selected.
    Choose(kMenuNewArtwork);
    Draw("0 0 m 40 0 L 40 40 L");
    Choose(kMenuSelectAll);
    InspectNext();
    Choose(kMenuAveragePoints);
}

TEST_F(EveryDialog, ThatIsAnAlertIsTidyAndEndsWithEscape)
{
    const std::pair<uint16_t, std::string> alerts[] = {
        {kTemplateMessage, LoadUIString(kStringsErrors, kErrorObjectNameTaken)},
        {kTemplateNote, LoadUIString(kStringsErrors, kErrorHighlightNotShown)},
        {kTemplateConfirm, LoadUIString(kStringsQuestions, kAskSequenceWithoutMotion)},
        {kTemplateSaveChanges, "Vase"},
        {kTemplateApplyChanges, "Vase"},
        {kTemplateRevert, "Vase"},
        {kTemplateReplaceFrames, ""},
    };
    for (const auto& [alert, text] : alerts) {
        InspectNext();
        // The default passed is Yes, and Escape must still give another answer, or leaving an
        // alert would confirm it.
        EXPECT_NE(RunAlert(alert, text, kAlertYes), kAlertYes);
        Wait();
        // Once the script has run out, the remaining alerts would have nobody to close them, so
        // the test stops here.
        ASSERT_FALSE(HasQuit()) << "alert " << alert << " has waited to the end of the script";
    }
}

TEST_F(EveryDialog, ThatReportsIsTidy)
{
    // The warning has to be on record before ReportReadingWarnings is called, or there would be
    // nothing to report.
    AddReadingWarning(LoadUIString(kStringsText, kReadingTextIncomplete).c_str());
    InNextDialog([this](WindowHandle dialog) {
        Inspect(dialog);
        Press("Enter");
    });
    ReportReadingWarnings();

    InNextDialog([this](WindowHandle about) {
        Wait(5000); // for the credits
        SavePictureOf(about);
        Press("Esc");
    });
    Choose(kMenuAbout);

    // A named object keeps the progress going until the test ends, so the dialog still exists when
    // its picture is taken.
    const ProgressScope progress(kProgressMessageRendering, 3, true);
    ProgressStep();
    Wait();
    SavePictureOf(ProgressDialog::Current()->handle);
}

TEST_F(EveryDialog, ThatIsAPaletteIsTidy)
{
    for (const PaletteEntry& entry : PaletteTable()) {
        // The text palette is opened over an artwork window instead of the scene.
        if (entry.index == kTextPalette)
            Choose(kMenuNewArtwork);
        OpenPalette(entry.command, entry.index);
        Inspect(palette);
        if (entry.index == kColorPalette) {
            // The plus signs turn the enumerators into int, since a braced list in a loop needs a
            // single type. Shading comes twice, once after the kind at offset 4 and once after the
            // first kind, so it is inspected under both.
            for (const int page : {kPaintFirstKind + 3, kPaintFirstKind + 4, +kPaintShading, +kPaintPhong, +kPaintFill,
                                   +kPaintFirstKind, +kPaintShading, +kPaintStroke}) {
                ClickOn(page);
                Inspect(palette);
            }
        }
        // The same command puts the palette away again before the next one opens.
        Choose(entry.command);
    }
}

TEST_F(EveryDialog, ThatIsAPaletteOutlivesTheLastDocument)
{
    for (const PaletteEntry& entry : PaletteTable()) {
        SCOPED_TRACE(entry.index);
        KeepScriptRunning();
        if (entry.index == kTextPalette)
            Choose(kMenuNewArtwork);
        OpenPalette(entry.command, entry.index);
        // A document without changes closes without asking to be saved, and no answer is queued
        // for such a question.
        Doc().ClearChanged();
        Choose(kMenuCloseAll);
        ASSERT_FALSE(app->currentWindow);
        // Buttons, fields and lists must bear a click with no document behind them. Combo boxes
        // are passed over, because a click would drop their lists down over other controls.
        for (const WindowHandle control : VisibleControlsOf(palette))
            if (!Is(control, "COMBOBOX"))
                Click(MiddleOf(control));
        Press("Enter");
        EXPECT_FALSE(app->currentWindow);

        // Restores what SetUp provided, since the next palette again expects a document with a
        // selected box.
        Choose(kMenuNew);
        AddBox({0, 0, 0});
        SelectOnly(&Object(0));
        app->FindPalette(entry.index)->Hide();
    }
}

} // namespace
