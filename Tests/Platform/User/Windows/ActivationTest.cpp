/*
 * Checks how activation and keyboard focus pass between a main window and the popups it owns, and
 * in which order the windows hear of it. The fixture leaves the focus in a palette's field and the
 * message log empty. Tests then call the window functions or queue events on `screen`, let
 * RunUntilIdle deliver them, and compare the log, filtered by Told, with the expected order.
 * SetActiveWindow takes effect at once, but the focus follows when messages are next fetched, so
 * the place of RunUntilIdle matters.
 */
#include "Tests/Platform/User/Windows/WindowFixture.h"

using Log = std::vector<std::string>;

// With WS_POPUP the `main` passed to Make is the owner, not a parent; being created visible, such
// a window takes the activation at once.
constexpr uint32_t kPalette = WS_POPUP | WS_VISIBLE | WS_CAPTION | WS_SYSMENU;

class Activation : public WindowFixture {
protected:
    // A frame with a view and a palette with a field, which has the focus.
    Activation()
    {
        main = MakeMain();
        view = Make("view", WS_CHILD | WS_VISIBLE, {0, 0, 400, 400}, main);
        palette = Make("palette", kPalette, {500, 100, 700, 300}, main, {}, WS_EX_TOOLWINDOW);
        field = Make("field", WS_CHILD | WS_VISIBLE, {10, 10, 100, 30}, palette);
        SetFocus(field);
        // Lets the messages of creation run out before the log is emptied, so that a test finds
        // just what it caused.
        RunUntilIdle();
        Told({});
    }

    const std::vector<uint32_t> focusMessages = {WM_SETFOCUS, WM_KILLFOCUS};
    WindowHandle main, view, palette, field;
};

TEST_F(Activation, GoesToTheFrameAndBackWithoutLeavingTheField)
{
    EXPECT_EQ(SetActiveWindow(main), palette);
    EXPECT_EQ(GetActiveWindow(), main);
    EXPECT_EQ(SetActiveWindow(palette), main);
    // The focus would follow here, but the palette is active again by now, so nothing is left to
    // move.
    RunUntilIdle();
    EXPECT_EQ(Told(focusMessages), Log());
    EXPECT_EQ(GetFocus(), field);
}

// As the program does: the frame's accelerators are tried for each message while a palette is active, and the frame
// looks active all the time.
TEST_F(Activation, SwitchesForEveryKeyTypedInAPalette)
{
    bool isSwitching = false;
    const auto quiet = [&](WindowHandle, uint32_t message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        return message == WM_NCACTIVATE && isSwitching ? std::optional<LRESULT>(0) : std::nullopt;
    };
    const auto visitFrame = [&] {
        isSwitching = true;
        // SetActiveWindow returns the window that was active, which is then put back, so the visit
        // leaves the activation as it found it.
        const WindowHandle before = SetActiveWindow(main);
        SetActiveWindow(before);
        isSwitching = false;
    };
    Answer("palette", quiet);
    Answer("main", [&](WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam) {
        if (message == WM_NCPAINT && GetActiveWindow() == palette)
            visitFrame();
        return quiet(window, message, wParam, lParam);
    });
    std::string typed;
    Answer("field", [&](WindowHandle, uint32_t message, WPARAM character, LPARAM) -> std::optional<LRESULT> {
        if (message == WM_CHAR)
            typed += static_cast<char>(character);
        return {};
    });
    SendMessageA(main, WM_NCPAINT, 0, 0);
    screen.After(10).Type("12.5");
    for (WindowMessage message; GetMessageA(&message, nullptr, 0, 0);) {
        // The activation leaves and returns between fetching a key and translating it; the WM_CHAR
        // made from it must still reach the field.
        visitFrame();
        TranslateMessage(&message);
        DispatchMessageA(&message);
    }
    EXPECT_EQ(typed, "12.5");
    EXPECT_EQ(Told(focusMessages), Log());
    EXPECT_EQ(GetActiveWindow(), palette);
}

TEST_F(Activation, TakesTheFocusAlongAtTheNextMessage)
{
    SetActiveWindow(main);
    EXPECT_EQ(GetFocus(), field);
    RunUntilIdle();
    EXPECT_EQ(Told(focusMessages), (Log{"field KILLFOCUS", "main SETFOCUS"}));
    EXPECT_EQ(GetFocus(), main);
}

TEST_F(Activation, IsTakenOverWhateverTheWindowThatIsLeftAnswers)
{
    // Zero for WM_NCACTIVATE is how a window refuses to be deactivated; here the switch goes ahead
    // regardless.
    const auto guard = [](WindowHandle, uint32_t message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        return message == WM_NCACTIVATE ? std::optional<LRESULT>(0) : std::nullopt;
    };
    const WindowHandle guarded = Make("guarded", kPalette, {0, 0, 100, 100}, main, guard);
    EXPECT_EQ(GetActiveWindow(), guarded);
    SetActiveWindow(main);
    EXPECT_EQ(GetActiveWindow(), main);
}

TEST_F(Activation, ComesWithTheFocusAndBeforeIt)
{
    EXPECT_EQ(SetFocus(view), field);
    EXPECT_EQ(Told({WM_NCACTIVATE, WM_ACTIVATE, WM_SETFOCUS, WM_KILLFOCUS}),
              (Log{"palette NCACTIVATE", "palette ACTIVATE", "main NCACTIVATE", "main ACTIVATE", "field KILLFOCUS",
                   "view SETFOCUS"}));
}

TEST_F(Activation, ComesBeforeThePressThatCausesIt)
{
    screen.Click({200, 200});
    RunUntilIdle();
    EXPECT_EQ(Told({WM_ACTIVATE, WM_LBUTTONDOWN}), (Log{"palette ACTIVATE", "main ACTIVATE", "view LBUTTONDOWN"}));
}

TEST_F(Activation, FallsToTheOwnerOfAWindowThatGoesAway)
{
    const WindowHandle alert = Make("alert", kPalette, {0, 0, 100, 100}, main);
    EXPECT_EQ(GetActiveWindow(), alert);
    // The activation goes to the owner, although the palette, which was active before the alert,
    // is still visible.
    DestroyWindow(alert);
    EXPECT_EQ(GetActiveWindow(), main);
    ShowWindow(palette, SW_SHOW);
    ShowWindow(palette, SW_HIDE);
    EXPECT_EQ(GetActiveWindow(), main);
}

TEST_F(Activation, FollowsTheDesktop)
{
    screen.After(10).Add({.kind = ScreenEvent::kDeactivated});
    RunUntilIdle();
    EXPECT_EQ(GetActiveWindow(), nullptr);
    EXPECT_EQ(GetFocus(), nullptr);
    EXPECT_EQ(Told({WM_ACTIVATE, WM_ACTIVATEAPP, WM_KILLFOCUS}),
              (Log{"palette ACTIVATE", "palette ACTIVATEAPP", "main ACTIVATEAPP", "field KILLFOCUS"}));

    screen.After(10).Add({.kind = ScreenEvent::kActivated});
    RunUntilIdle();
    // The focus comes back to the palette itself, not to the field that had it.
    EXPECT_EQ(Told({WM_ACTIVATE, WM_ACTIVATEAPP, WM_SETFOCUS}),
              (Log{"palette ACTIVATEAPP", "main ACTIVATEAPP", "palette ACTIVATE", "palette SETFOCUS"}));
}

TEST_F(Activation, OfADisabledFrameGoesToTheDialogThatDisabledIt)
{
    const WindowHandle dialog = Make("dialog", kPalette, {0, 0, 100, 100}, main);
    EnableWindow(main, false);
    EnableWindow(palette, false);
    EXPECT_EQ(SetActiveWindow(main), nullptr);
    // The point is on the disabled main window, outside the dialog's 100 x 100: it brings one beep
    // and no button message.
    screen.Click({300, 300});
    RunUntilIdle();
    EXPECT_EQ(GetActiveWindow(), dialog);
    EXPECT_EQ(screen.Beeps(), 1);
    EXPECT_EQ(Told({WM_LBUTTONDOWN, WM_NCLBUTTONDOWN}), Log());

    screen.After(10).Add({.kind = ScreenEvent::kClose});
    RunUntilIdle();
    EXPECT_EQ(Told({WM_CLOSE}), Log()) << "the native close button does nothing meanwhile";
}

TEST_F(Activation, MayBeTakenBackByTheFieldThatIsLeft)
{
    const auto stubborn = [](WindowHandle window, uint32_t message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        // Runs inside the SetFocus that takes the focus away. This inner call wins, so the outer
        // one must not go on to give the field the focus.
        if (message == WM_KILLFOCUS)
            SetFocus(window);
        return {};
    };
    const WindowHandle wrong = Make("wrong", WS_CHILD | WS_VISIBLE, {10, 40, 100, 60}, palette, stubborn);
    SetFocus(wrong);
    SetFocus(field);
    EXPECT_EQ(GetFocus(), wrong);
    EnableWindow(palette, false); // lets go in the end
}
