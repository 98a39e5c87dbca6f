/*
 * Checks how dialogs take keys, clicks, focus and activation, and how modal ones start and end.
 * Input goes into the screen's script before it is played, by Play for a dialog from Open, or
 * inside Run, which returns once the dialog has ended. Through onMessage a test has its say in the
 * dialog procedure, and an empty answer leaves the message to the fixture. The template in source
 * is built anew for each test, which may still change it before opening.
 */
#include "Tests/Platform/User/Dialogs/DialogFixture.h"

using Log = std::vector<std::string>;

namespace {

constexpr int32_t kName = 3, kSize = 4, kLeft = 5, kRight = 6, kLabel = 7, kShaded = 8;

class Dialogs : public DialogFixture {
protected:
    Dialogs()
    {
        // The order of the controls is the order of the Tab key. The label has no Tab stop, so its
        // letter leads to the field after it. WS_GROUP bounds the arrow keys: Left and Right are
        // one group, which Shaded ends by starting the next.
        source.Add("EDIT", kName, {5, 5, 95, 17}, "Cube")
            .Add("STATIC", kLabel, {5, 20, 45, 30}, "&Size:", 0)
            .Add("EDIT", kSize, {50, 20, 95, 32}, "12")
            .Add("BUTTON", kLeft, {5, 40, 95, 50}, "&Left", BS_AUTORADIOBUTTON | WS_GROUP | WS_TABSTOP)
            .Add("BUTTON", kRight, {5, 52, 95, 62}, "&Right", BS_AUTORADIOBUTTON)
            .Add("BUTTON", kShaded, {5, 64, 95, 74}, "S&haded", BS_AUTOCHECKBOX | WS_GROUP | WS_TABSTOP)
            .Add("BUTTON", IDOK, {100, 5, 140, 19}, "OK", BS_DEFPUSHBUTTON | WS_GROUP | WS_TABSTOP)
            .Add("BUTTON", IDCANCEL, {100, 25, 140, 39}, "&Cancel");
    }

    static bool EndsWithButton(uint32_t message, WPARAM wParam)
    {
        return message == WM_COMMAND && (LowWord(wParam) == IDOK || LowWord(wParam) == IDCANCEL);
    }

    DialogSource source{{150, 80}};
};

} // namespace

TEST_F(Dialogs, GiveTheFocusAsTheirFirstAnswerSays)
{
    Open(source);
    EXPECT_EQ(FocusedItem(), kName);
    // "Cube" has four characters, so a full selection runs from 0 to 4.
    EXPECT_EQ(Send(kName, EM_GETSEL), PackHalves(0, 4)) << "a field that gets the focus is selected";

    onMessage = [&](WindowHandle window, uint32_t message, WPARAM first, LPARAM) -> std::optional<intptr_t> {
        if (message != WM_INITDIALOG)
            return {};
        // WM_INITDIALOG brings the control that would get the focus by default.
        EXPECT_EQ(FromParam<WindowHandle>(first), GetDlgItem(window, kName));
        SetFocus(GetDlgItem(window, IDCANCEL));
        // False is an answer here, unlike the empty optional: it tells the system that the
        // procedure has set the focus itself. With true the default control would get it.
        return false;
    };
    Open(source);
    EXPECT_EQ(FocusedItem(), IDCANCEL);
}

TEST_F(Dialogs, AreUsedByKeys)
{
    Open(source);
    // Each step starts where the one before left the focus, so the order of the rows matters. In
    // the notes 256 is EN_SETFOCUS, 512 is EN_KILLFOCUS and 0 is a click: "3 512" followed by "4
    // 256" is the focus going from the name to the size.
    const struct {
        const char* key;
        int32_t focus;
        Log notes;
    } steps[] = {
        {"Tab", kSize, {"3 512", "4 256"}},
        {"Tab", kLeft, {"4 512"}},
        {"Down", kRight, {"6 0"}},
        {"Down", kLeft, {"5 0"}},
        {"Tab", kShaded, {}},
        {"Space", kShaded, {"8 0"}},
        {"Up", kShaded, {}},
        {"Tab", IDOK, {}},
        {"Tab", IDCANCEL, {}},
        {"Enter", IDCANCEL, {"2 0"}},
        {"Tab", kName, {"3 256"}},
        {"Shift+Tab", IDCANCEL, {"3 512"}},
        {"Alt+S", kSize, {"4 256"}},
        {"Enter", kSize, {"1 0"}},
        {"Esc", kSize, {}},
        {"Alt+H", kShaded, {"4 512", "8 0"}},
        {"c", IDCANCEL, {"2 0"}},
    };
    for (const auto& step : steps) {
        ASSERT_TRUE(screen.After(20).Key(step.key)) << step.key;
        Play();
        EXPECT_EQ(FocusedItem(), step.focus) << step.key;
        EXPECT_EQ(Notes(), step.notes) << step.key;
    }
    // Down went to Right and then wrapped round to Left within the group. Shaded was switched
    // twice, by Space and by Alt+H, and is off again.
    EXPECT_EQ(Send(kLeft, BM_GETCHECK), 1);
    EXPECT_EQ(Send(kShaded, BM_GETCHECK), 0);
}

TEST_F(Dialogs, CanBePartsOfOthers)
{
    const WindowHandle outer = Open(source);
    DialogSource part({100, 20}, WS_CHILD | WS_VISIBLE | DS_CONTROL);
    part.Add("BUTTON", 30, {0, 0, 50, 10}, "Inner");
    // With a procedure of its own the inner dialog doesn't replace the fixture's dialog, so Item
    // still looks in the outer one.
    const DialogProcedure procedure = [](WindowHandle, uint32_t, WPARAM, LPARAM) -> intptr_t { return false; };
    const WindowHandle inner = CreateDialogIndirectParamA(part.Data(), outer, procedure, 0);
    SetFocus(Item(IDCANCEL));
    screen.After(20).Key("Tab");
    Play();
    // Tab goes from the last control of the outer dialog into the inner one, and from there round
    // to the first field.
    EXPECT_EQ(GetFocus(), GetDlgItem(inner, 30));
    screen.After(20).Key("Tab");
    Play();
    EXPECT_EQ(FocusedItem(), kName);
}

TEST_F(Dialogs, PassTheButtonThatAKeyPresses)
{
    for (const auto& [key, id] : {std::pair("Enter", IDOK), std::pair("Esc", IDCANCEL)}) {
        WindowHandle pressed = nullptr;
        onMessage = [&](WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam) {
            if (EndsWithButton(message, wParam)) {
                // A command from a key carries the button's handle in lParam, just as one from a
                // click does.
                pressed = FromParam<WindowHandle>(lParam);
                EXPECT_EQ(pressed, GetDlgItem(window, id)) << key;
                EndDialog(window, id);
            }
            return std::optional<intptr_t>();
        };
        screen.After(50).Key(key);
        EXPECT_EQ(Run(source), id);
        EXPECT_TRUE(pressed) << key;
    }
}

// With a harmful button in every place where a blind key could meet it.
TEST_F(Dialogs, ThatAskAreNotAnsweredByWhoGoesOnTyping)
{
    // Zero is what Run gives when the script is over and no button has ended the dialog.
    constexpr int32_t kDontSave = 3, kNobody = 0;
    DialogSource question({150, 40}, WS_POPUP | WS_CAPTION | DS_QUESTION);
    question.Add("BUTTON", kDontSave, {5, 5, 45, 19}, "&Don't Save", BS_DEFPUSHBUTTON | WS_TABSTOP)
        .Add("BUTTON", IDCANCEL, {50, 5, 90, 19}, "Cancel");
    onMessage = [](WindowHandle window, uint32_t message, WPARAM wParam, LPARAM) {
        if (message == WM_COMMAND)
            EndDialog(window, LowWord(wParam));
        return std::optional<intptr_t>();
    };
    // Each pause counts from the step before. Keys at 400 to 430 ms after opening press nothing,
    // while one at 600 ms does. A typed letter starts a new wait: Space 600 ms after it is still
    // ignored, Enter 1100 ms after it is taken. The mouse has no such wait, as the click at 50 ms
    // shows.
    const struct {
        const char* what;
        std::string script;
        intptr_t answer;
    } users[] = {
        {"types a name", "+50 type Dach\n+700 type Dach\n+300 key Enter", kNobody},
        {"types two words", "+450 type d\n+600 key Space", kNobody},
        {"presses too early", "+400 key Enter\n+10 key Esc\n+10 key Alt+D\n+10 key Space", kNobody},
        {"has read it, and presses a letter with Alt", "+600 key Alt+D", kDontSave},
        {"has read it, and presses Enter", "+600 key Enter", kDontSave},
        {"has read it, and presses Esc", "+600 key Esc", IDCANCEL},
        {"has found that letters press nothing", "+600 type d\n+1100 key Enter", kDontSave},
        {"clicks at once", "+50 click 30 40", kDontSave},
    };
    for (const auto& user : users) {
        screen.After(0);
        std::string problem;
        ASSERT_TRUE(screen.ReadScript(user.script, &problem)) << problem;
        EXPECT_EQ(Run(question), user.answer) << user.what;
        Play(); // what the dialog has left
    }
}

TEST_F(Dialogs, LoseAPressWhenAFieldTakesTheFocusBack)
{
    Open(source);
    int32_t refusals = 1;
    onMessage = [&](WindowHandle, uint32_t message, WPARAM wParam, LPARAM) -> std::optional<intptr_t> {
        // A command has the control's id in the low half and the code in the high half, here
        // 0x02000003. The counter is tested last, so that only losses of this field's focus use it
        // up: the first is refused, the next one stands.
        if (message == WM_COMMAND && wParam == (kName | EN_KILLFOCUS << 16) && refusals-- > 0)
            SetFocus(Item(kName));
        return {};
    };
    // The press moves the focus to the check box, whose field takes it back at once, so the
    // release must not switch the box.
    screen.After(20).Click(Middle(kShaded));
    Play();
    EXPECT_EQ(FocusedItem(), kName);
    EXPECT_EQ(Send(kShaded, BM_GETCHECK), 0);

    // The long pause keeps this click from being the second half of a double click.
    screen.After(900).Click(Middle(kShaded));
    Play();
    EXPECT_EQ(FocusedItem(), kShaded);
    EXPECT_EQ(Send(kShaded, BM_GETCHECK), 1);
}

TEST_F(Dialogs, MayRunAnAlertAboutTheFieldThatIsLeft)
{
    DialogSource alert({100, 40});
    alert.Add("BUTTON", IDOK, {20, 20, 60, 34}, "OK", BS_DEFPUSHBUTTON | WS_TABSTOP);
    // The alert doesn't use the fixture's procedure, as that would make it the fixture's dialog,
    // and Item(kName) below would then search a window that is gone.
    const DialogProcedure alertProcedure = [](WindowHandle window, uint32_t message, WPARAM, LPARAM) -> intptr_t {
        if (message == WM_COMMAND)
            EndDialog(window, 1);
        return message == WM_INITDIALOG;
    };
    Open(source);
    int32_t alerts = 0;
    onMessage = [&](WindowHandle window, uint32_t message, WPARAM wParam, LPARAM) -> std::optional<intptr_t> {
        // The count goes up before the alert runs, so a loss of focus during the alert can't open
        // another. It also goes up at every later loss, which is why 1 at the end means that the
        // field lost its focus once.
        if (message == WM_COMMAND && wParam == (kName | EN_KILLFOCUS << 16) && !alerts++) {
            EXPECT_EQ(DialogBoxIndirectParamA(alert.Data(), window, alertProcedure, 0), 1);
            SetFocus(Item(kName));
        }
        return {};
    };
    screen.After(20).Click(Middle(kShaded)).After(500).Key("Enter");
    Play();
    EXPECT_EQ(alerts, 1);
    EXPECT_EQ(FocusedItem(), kName);
    EXPECT_EQ(Send(kShaded, BM_GETCHECK), 0);
}

TEST_F(Dialogs, DisableTheirOwnerWhileTheyRun)
{
    const WindowHandle main = MakeMain();
    // EndDialog sets the result and destroying alone gives 0. When both happen, the result given
    // to EndDialog stays: 8, not 0.
    const struct {
        const char* what;
        std::function<void(WindowHandle)> end;
        intptr_t result;
    } ends[] = {
        {"ended", [](WindowHandle window) { EndDialog(window, 7); }, 7},
        {"destroyed", [](WindowHandle window) { DestroyWindow(window); }, 0},
        {"ended and destroyed", [](WindowHandle window) { EndDialog(window, 8), DestroyWindow(window); }, 8},
    };
    for (const auto& each : ends) {
        onMessage = [&](WindowHandle window, uint32_t message, WPARAM wParam, LPARAM) {
            if (EndsWithButton(message, wParam)) {
                EXPECT_FALSE(IsWindowEnabled(main)) << each.what;
                each.end(window);
            }
            return std::optional<intptr_t>();
        };
        screen.After(50).Key("Enter");
        EXPECT_EQ(Run(source, main), each.result) << each.what;
        // The handle is still the one kept at WM_INITDIALOG, so this asks whether the window
        // itself is gone.
        EXPECT_FALSE(IsWindow(dialog)) << each.what;
        EXPECT_TRUE(IsWindowEnabled(main)) << each.what;
        EXPECT_EQ(GetActiveWindow(), main) << each.what;
    }
}

TEST_F(Dialogs, GetTheClicksThatADragWouldHaveHad)
{
    const WindowHandle main = MakeMain();
    onMessage = [](WindowHandle window, uint32_t message, WPARAM wParam, LPARAM) {
        if (EndsWithButton(message, wParam))
            EndDialog(window, LowWord(wParam));
        return std::optional<intptr_t>();
    };
    // The main window holds the mouse as it would during a drag; unless the dialog ends that, the
    // click on OK goes to the wrong window.
    SetCapture(main);
    // Middle needs the dialog, which exists only once Run has opened it, so the click is worked
    // out from within the script. Esc is the way out if the click is lost: Run then returns
    // IDCANCEL and the test fails rather than waits.
    screen.After(50).Call([&] { screen.Click(Middle(IDOK)).After(500).Key("Esc"); });
    EXPECT_EQ(Run(source, main), IDOK);
}

TEST_F(Dialogs, DisableTheDialogThatTheyCameFromWhoeverOwnsThem)
{
    const WindowHandle main = MakeMain();
    WindowHandle outer = nullptr;
    // This handler serves both dialogs. The first Enter reaches the outer one, which keeps its
    // handle and runs a second dialog with the same owner; the second Enter comes back here with
    // outer set and ends the inner one.
    onMessage = [&](WindowHandle window, uint32_t message, WPARAM wParam, LPARAM) {
        if (!EndsWithButton(message, wParam))
            return std::optional<intptr_t>();
        if (outer) {
            EXPECT_FALSE(IsWindowEnabled(outer));
        } else {
            outer = window;
            screen.After(50).Key("Enter");
            EXPECT_EQ(Run(source, main), 1);
            EXPECT_EQ(GetActiveWindow(), outer);
            // The outer dialog still runs, so the end of the inner one must not enable the owner
            // that they share.
            EXPECT_FALSE(IsWindowEnabled(main));
        }
        return std::optional<intptr_t>(EndDialog(window, 1));
    };
    screen.After(50).Key("Enter");
    EXPECT_EQ(Run(source, main), 1);
    EXPECT_TRUE(IsWindowEnabled(main));
}

TEST_F(Dialogs, ThatOpenAsTheUserLeavesTheProgramLeaveItsKeyboardWorking)
{
    bool hasAsked = false;
    const WindowHandle main = MakeMain([&](WindowHandle window, uint32_t message, WPARAM, LPARAM) {
        // The flag is set before the dialog runs, because the focus may be lost again while it is
        // open, and a second Run would nest in the first.
        if (message == WM_KILLFOCUS && !std::exchange(hasAsked, true))
            Run(source, window);
        return std::optional<LRESULT>();
    });
    onMessage = [](WindowHandle window, uint32_t message, WPARAM wParam, LPARAM) {
        if (EndsWithButton(message, wParam))
            EndDialog(window, 1);
        return std::optional<intptr_t>();
    };
    SetFocus(main);
    // The dialog opens while the program is being left. It must take Enter after the return and
    // then give the focus back to the main window.
    screen.After(10).Add({.kind = ScreenEvent::kDeactivated});
    screen.After(10).Add({.kind = ScreenEvent::kActivated}).After(10).Key("Enter");
    RunUntilIdle();
    EXPECT_TRUE(hasAsked);
    EXPECT_EQ(GetFocus(), main);
}

TEST_F(Dialogs, ComeBackIntoViewWhenTheScreenShrinks)
{
    MakeMain();
    Open(source);
    MoveWindow(dialog, 900, 700, 150, 100, true);
    screen.Resize({800, 600}, false);
    Play();
    PixelRect frame;
    GetWindowRect(dialog, &frame);
    // The dialog keeps its size of 150 by 100 and moves only as far as needed: 800 - 150 = 650 and
    // 600 - 100 = 500.
    EXPECT_EQ(frame, (PixelRect{650, 500, 800, 600}));
}

TEST_F(Dialogs, CanEndBeforeTheyShow)
{
    onMessage = [](WindowHandle window, uint32_t message, WPARAM, LPARAM) -> std::optional<intptr_t> {
        // Ended during WM_INITDIALOG, the dialog must never get as far as painting, and Run still
        // returns its result.
        EXPECT_NE(message, WM_PAINT);
        if (message == WM_INITDIALOG)
            EndDialog(window, 5);
        return {};
    };
    EXPECT_EQ(Run(source), 5);
}

TEST_F(Dialogs, AreNotRunWithoutAllTheirControls)
{
    source.Add("NoSuchClass", 20, {0, 0, 5, 5});
    EXPECT_EQ(Run(source), -1);
    EXPECT_EQ(DialogBoxIndirectParamA(nullptr, nullptr, nullptr, 0), -1);
    // The failed dialog must not leave a half-made window behind.
    EXPECT_EQ(GetTopWindow(nullptr), nullptr);
}

TEST_F(Dialogs, AreNoOtherWindowsOfTheSystem)
{
    // A template may name a class, but a control's or a menu's doesn't make a dialog; "#32770" is
    // the system's own dialog class.
    for (const char* const name : {"EDIT", "BUTTON", "MDICLIENT", "#32768", "NoSuchClass"}) {
        source.className = name;
        EXPECT_EQ(Open(source), nullptr) << name;
    }
    source.className = "#32770";
    EXPECT_NE(Open(source), nullptr);
}

TEST_F(Dialogs, KeepTheirFocusWhileAnotherWindowIsActive)
{
    const WindowHandle main = MakeMain();
    Open(source);
    SetFocus(Item(kSize));
    // Drops the notes that SetFocus has just caused, so that the next ones come from the
    // activation alone.
    Notes();
    SetActiveWindow(main);
    SetActiveWindow(dialog);
    Play();
    EXPECT_EQ(Notes(), Log{}) << "there and back within one message";

    SetActiveWindow(main);
    Play();
    // This time the script is played in between, so the field hears that it has lost the focus.
    // The dialog still remembers it and returns to it below.
    EXPECT_EQ(Notes(), (Log{"4 512"}));
    SetActiveWindow(dialog);
    Play();
    EXPECT_EQ(FocusedItem(), kSize);
}

// The answer to a question is what the program says; for everything else it says whether it has handled it.
TEST_F(Dialogs, AnswerWhatTheirProcedureSays)
{
    Open(source);
    onMessage = [](WindowHandle window, uint32_t message, WPARAM, LPARAM) -> std::optional<intptr_t> {
        // For the colour messages the returned number is itself the answer. For others true only
        // says that the message was handled, and the answer is taken from DWL_MSGRESULT: 42 for
        // WM_USER, while the unhandled WM_USER + 1 gets 0.
        if (message == WM_CTLCOLORSTATIC)
            return 77;
        if (message == WM_USER)
            SetWindowLongA(window, DWL_MSGRESULT, 42);
        return message == WM_USER;
    };
    EXPECT_EQ(SendMessageA(dialog, WM_CTLCOLORSTATIC, 0, 0), 77);
    EXPECT_EQ(SendMessageA(dialog, WM_USER, 0, 0), 42);
    EXPECT_EQ(SendMessageA(dialog, WM_USER + 1, 0, 0), 0);
}
