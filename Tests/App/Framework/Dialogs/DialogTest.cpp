/*
 * Checks dialogs from creation to deletion, and how input becomes hits, help, scrolling, focus and
 * menu commands. The sample dialog writes its hits, help requests and deletions into a record that
 * outlives it, so the tests can look at them after a modal dialog is gone. A modal run blocks the
 * test, and so its keys, timers and alert answers are prepared beforehand. A palette stays open
 * instead, and the test alternates between input and Run.
 */
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Resources/MenuCommandId.h"
#include "Resources/StringIds.h"
#include "Tests/App/Framework/Dialogs/SampleDialog.h"

namespace {

class Dialogs : public SampleFixture {};

TEST_F(Dialogs, WrapEachControlByItsClassInTheOrderOfTheIds)
{
    const SampleDialog& palette = OpenPalette();
    const DialogItemKind kinds[] = {kItemButton, kItemButton,   kItemText,    kItemField, kItemField, kItemField,
                                    kItemRange,  kItemCheckBox, kItemPopup,   kItemRange, kItemRange, kItemRange,
                                    kItemList,   kItemFrame,    kItemGrowBox, kItemFrame};
    ASSERT_EQ(palette.ItemCount(), std::ssize(kinds));
    for (int item = 1; item <= palette.ItemCount(); ++item)
        EXPECT_EQ(palette.GetItem(item)->kind, kinds[item - 1]) << item;
    // Items are numbered from 1, so 0 and the number after the last one have to give null.
    EXPECT_FALSE(palette.GetItem(0) || palette.GetItem(palette.ItemCount() + 1));
    EXPECT_EQ(palette.GetItem(kSampleCheckBox)->flags, kItemVisible);
    EXPECT_TRUE(palette.GetItem(kSampleOk)->flags & kItemIsDefault);

    const DialogItem& slider = *palette.GetItem(kSampleSlider); // in its placeholder's place and turn
    EXPECT_EQ(ToPixelRect(slider.GetRect()), RectAt({15, 72}, {101, 18}));
    // The window before the slider in the sibling order is the name field, which keeps the
    // slider's turn for the Tab key.
    EXPECT_EQ(GetDlgCtrlID(GetWindow(slider.window, GW_HWNDPREV)), kSampleName);
    EXPECT_EQ(screen->Beeps(), 0);
}

TEST_F(Dialogs, AModalOneRunsUntilAHitEndsItAndIsDeletedThen)
{
    // Esc is a hit on Cancel, for which ItemHit returns false, so the dialog goes on until Enter
    // hits OK.
    screen->After(50).Type("2 in").After(10).Key("Esc");
    screen->After(10).Key("Enter");
    EXPECT_TRUE(RunDialog(new SampleDialog(kSampleModal, record)));
    // Typing into the length reports hits as well, and they are not the point here.
    std::erase(record.hits, kSampleLength);
    EXPECT_EQ(record.hits, (std::vector<int>{kSampleCancel, kSampleOk}));
    EXPECT_EQ(record.deletions, 1);
    EXPECT_TRUE(app.windows.empty());
    EXPECT_FALSE(Dialog::FocusedEditField());
    EXPECT_TRUE(IsWindowEnabled(app.frameWindow));
}

TEST_F(Dialogs, AModalOneWithAParentStaysItsCreators)
{
    // It lives on the stack, so a dialog that deleted itself after its modal run would free memory
    // it does not own.
    SampleDialog dialog(kSampleModal, record);
    screen->After(50).Key("Enter");
    EXPECT_TRUE(dialog.Create(app.frameWindow));
    EXPECT_EQ(record.deletions, 0);
    EXPECT_FALSE(dialog.handle);
}

TEST_F(Dialogs, TheCloseBoxIsCancelAndEndsItWhateverTheFieldHolds)
{
    screen->After(20).Type("no number");
    // The dialog does not exist yet, so the timer looks for the active window once the modal loop
    // is running. It stops itself first, or it would go on posting.
    SetTimer(app.frameWindow, 1, 500, [](WindowHandle frame, uint32_t, uintptr_t timer, uint32_t) {
        KillTimer(frame, timer);
        PostMessageA(GetActiveWindow(), WM_SYSCOMMAND, SC_CLOSE, 0);
    });
    // Ready only in case an alert does come up; the last check demands that none did.
    AnswerAlerts({1});
    EXPECT_TRUE(RunDialog(new SampleDialog(kSampleModal, record)));
    EXPECT_EQ(record.hits.back(), kSampleCancel);
    EXPECT_EQ(record.deletions, 1);
    EXPECT_TRUE(alerts.empty());
}

TEST_F(Dialogs, OneThatCannotBeginIsNeverListedAndDeletedOnce)
{
    const struct {
        const char* what;
        SampleTemplate id;
        bool canBeCreated;
        int beeps; // besides the alert's
    } cases[] = {
        {"a gap in the ids", kSampleWithGap, true, 1},
        {"no template", kSampleMissing, true, 0},
        {"a modal one refuses", kSampleModal, false, 0},
        {"a palette refuses", kSamplePalette, false, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // The dialog of the previous round is deleted by now, so nothing else refers to the record
        // while it is reset.
        record = {};
        record.canBeCreated = c.canBeCreated;
        alerts.clear();
        AnswerAlerts({1});
        // The count goes on through all rounds, so each one compares with its own start.
        const int beeps = screen->Beeps();
        EXPECT_FALSE(RunDialog(new SampleDialog(c.id, record)));
        // Gives a deletion that was put off the time to happen, so that a second one would be
        // counted.
        Run();
        EXPECT_EQ(record.deletions, 1);
        EXPECT_TRUE(app.windows.empty());
        EXPECT_EQ(alerts.size(), 1u);
        EXPECT_EQ(screen->Beeps() - beeps, c.beeps + 1);
    }
}

TEST_F(Dialogs, APaletteOpensWhereItWasAndOnlyHidesWhenClosed)
{
    preferences.SetPalettePosition(kMovePalette, 300, 200);
    SampleDialog& palette = OpenPalette();
    EXPECT_EQ(WindowRectOf(palette.handle).TopLeft(), (PixelPoint{300, 200}));

    const int32_t width = WindowRectOf(palette.handle).Width();
    // Leaves 5 pixels of the palette on the screen. The end of the move, which the message below
    // reports, pushes it back until 20 are visible.
    palette.MoveTo(5 - width, 210);
    SendMessageA(palette.handle, WM_EXITSIZEMOVE, 0, 0);
    EXPECT_EQ(WindowRectOf(palette.handle).right, 20);
    EXPECT_EQ(preferences.GetPalettePosition(kMovePalette).y, 210);

    SendMessageA(palette.handle, WM_CLOSE, 0, 0);
    EXPECT_FALSE(palette.IsVisible());
    // Closing only hides a palette, so the application keeps it in its list.
    EXPECT_TRUE(app.IsListed(&palette));
}

TEST_F(Dialogs, TheGrowBoxSizesItsDialog)
{
    SampleDialog& palette = OpenPalette();
    const PixelRect before = WindowRectOf(palette.handle);
    screen->Drag(palette.Middle(kSampleGrowBox), palette.Middle(kSampleGrowBox) + PixelPoint{40, 30});
    Run(500);
    EXPECT_EQ(WindowRectOf(palette.handle),
              (PixelRect{before.left, before.top, before.right + 40, before.bottom + 30}));
}

TEST_F(Dialogs, F1ExplainsAModalOneOnce)
{
    screen->After(50).Key("F1");
    screen->After(10).Key("Enter");
    RunDialog(new SampleDialog(kSampleModal, record));
    // Windows sends WM_HELP for F1 besides the key message itself, so one press could easily ask
    // twice.
    EXPECT_EQ(record.helpRequests, 1);
}

TEST_F(Dialogs, ClicksOnButtonsTextsAndPicturesAreHits)
{
    SampleDialog& palette = OpenPalette();
    screen->Click(palette.Middle(kSampleCheckBox)); // it is disabled
    for (const int item : {kSampleLabel, kSamplePicture, kSampleCancel})
        screen->After(10).Click(palette.Middle(item));
    // The clicks have to be handled before the check box is enabled, or the first one would count
    // as a hit too.
    Run(300);
    palette.EnableItem(kSampleCheckBox, true);
    screen->Click(palette.Middle(kSampleCheckBox));
    Run();
    EXPECT_EQ(TakeHits(), (std::vector<int>{kSampleLabel, kSamplePicture, kSampleCancel, kSampleCheckBox}));
}

TEST_F(Dialogs, InHelpModeAClickOnAnyItemExplainsTheDialog)
{
    SampleDialog& palette = OpenPalette();
    for (const int item : {kSampleLabel, kSampleName, kSampleSlider, kSampleOk}) {
        record = {};
        // One click ends help mode, so it is entered anew for each item.
        app.EnterHelpMode();
        screen->Click(palette.Middle(item));
        Run();
        EXPECT_EQ(record.helpRequests, 1) << item;
        EXPECT_TRUE(record.hits.empty()) << item;
        EXPECT_FALSE(app.helpMode) << item;
    }
}

TEST_F(Dialogs, ScrollingStaysInRangeAndADragIsOneHit)
{
    // The callback follows a change of the value, and a hit marks a finished action. So dragging
    // to -7 is told without a hit, and letting go at -7 is a hit without a change.
    const struct {
        const char* what;
        int32_t from;
        uint32_t code;
        int32_t position, value;
        bool isHit;
    } cases[] = {
        {"a line", 5, SB_LINEUP, 0, 4, true},
        {"a line beyond the end", 20, SB_LINEDOWN, 0, 20, false},
        {"a page to the end", 15, SB_PAGEDOWN, 0, 20, true},
        {"the top", 5, SB_TOP, 0, -20, true},
        {"dragging", 5, SB_THUMBTRACK, -7, -7, false},
        {"let go where it is", -7, SB_THUMBPOSITION, -7, -7, true},
        {"the end of scrolling", 5, SB_ENDSCROLL, 0, 5, false},
    };
    SampleDialog& palette = OpenPalette();
    for (const int item : {kSampleScrollBar, kSampleTrackbar}) {
        DialogItem& bar = *palette.GetItem(item);
        bar.SetMax(20);
        bar.SetMin(-20);
        for (const auto& c : cases) {
            bool wasTold = false;
            bar.callback = [&](DialogItem&) { wasTold = true; };
            // The callback is already set, which shows that a value set by code is not told: in
            // the second row the bar goes from 4 to 20 without a call.
            bar.SetValue(c.from);
            // The position travels in 16 bits, so -7 arrives as 65529 unless its sign is restored.
            SendMessageA(palette.handle, WM_HSCROLL, PackHalves(c.code, c.position), AsParam(bar.window));
            EXPECT_EQ(bar.GetValue(), c.value) << c.what;
            EXPECT_EQ(wasTold, c.value != c.from) << c.what;
            EXPECT_EQ(TakeHits().size(), c.isHit) << c.what;
        }
    }
}

TEST_F(Dialogs, APaletteAndTheCurrentWindowTakeTurnsWithTheKeyboard)
{
    PlainView& view = NewView();
    SampleDialog& palette = OpenPalette();
    EXPECT_TRUE(palette.HasFocus() && palette.CanTakeFocus() && palette.IsFocusedField(kSampleLength));
    EXPECT_FALSE(view.HasFocus());

    palette.ReleaseFocus();
    Run();
    EXPECT_TRUE(view.HasFocus());
    EXPECT_FALSE(palette.HasFocus() || Dialog::FocusedEditField());

    palette.FocusItem(kSampleCount, true);
    EXPECT_TRUE(palette.IsFocusedField(kSampleCount));
    // A disabled field cannot keep the keyboard, so the focus has to leave it.
    palette.EnableItem(kSampleCount, false);
    EXPECT_FALSE(palette.IsFocusedField(kSampleCount));
}

TEST_F(Dialogs, TheEditMenuActsOnTheFocusedField)
{
    SampleDialog& palette = OpenPalette();
    palette.FocusItem(kSampleCount, true);
    // Taking the focus selected the whole 3, so this empties the field, and the two pastes make
    // 33.
    EXPECT_TRUE(palette.DoMenuCommand(kMenuCut));
    EXPECT_EQ(TakeHits(), std::vector<int>{kSampleCount});
    EXPECT_TRUE(palette.DoMenuCommand(kMenuPaste) && palette.DoMenuCommand(kMenuPaste));
    EXPECT_EQ(palette.Field(kSampleCount).GetFloat(), 33);
    EXPECT_FALSE(palette.DoMenuCommand(kMenuSave));
    palette.FocusItem(kSampleCount, false);
    EXPECT_FALSE(palette.DoMenuCommand(kMenuCut));
}

TEST_F(Dialogs, ASizeOutOfRangeBecomesTheLimitThatItsUnitCanShow)
{
    // The limits are 1 and 1000 points, and each is rounded inwards so that the number shown is
    // itself allowed. 1000 points are 13.888 in, shown as 13.88, because 13.89 in would be 1000.08
    // points. One point is 0.353 mm and goes up to 0.4. An excess too small for two decimals, as
    // in 1000.001, is cut without an alert.
    const struct {
        int32_t unit;
        const char *typed, *shown, *alert;
    } cases[] = {
        {kUnitPoints, "1000", "1000", nullptr},
        {kUnitPoints, "1000.001", "1000 pt", nullptr},
        {kUnitPoints, "0.5", "1 pt", "Enter a width from 1.00 to 1000.00 pt."},
        {kUnitInches, "14", "13.88 in", "Enter a width from 0.02 to 13.88 in."},
        {kUnitMillimetres, "0", "0.4 mm", "Enter a width from 0.4 to 352.7 mm."},
    };
    SampleDialog& palette = OpenPalette();
    for (const auto& c : cases) {
        preferences.unit = c.unit;
        palette.Field(kSampleLength).SetText(c.typed);
        alerts.clear();
        AnswerAlerts({1});
        EXPECT_EQ(palette.GetItemValueChecked(kSampleLength, kRangeWidth), !c.alert) << c.typed;
        EXPECT_EQ(palette.Field(kSampleLength).GetText(), c.shown);
        EXPECT_EQ(alerts, c.alert ? std::vector<std::string>{c.alert} : std::vector<std::string>());
        EXPECT_TRUE(palette.IsFocusedField(kSampleLength));
    }
    palette.FocusItem(kSampleCount, true);
    palette.Field(kSampleLength).SetPointValue(5000);
    EXPECT_TRUE(palette.GetItemValueChecked(kSampleLength, kRangeWidth)) << "only the focused field is checked";
}

} // namespace
