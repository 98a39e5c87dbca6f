/*
 * Checks how scripted keys and pointer events turn into messages, key states and pointer shapes.
 * The screen's clock moves on when the program polls, so a test can let time pass by calling
 * GetTickCount, or play the whole script with a message loop. Some tests read messages straight
 * from the queue, while others let the windows take them and ask Told afterwards which ones
 * arrived, in order.
 */
#include "Platform/Kernel/Clock.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"

class Input : public WindowFixture {
protected:
    WindowHandle main = MakeMain();
    WindowMessage message;

    // Lets the script go on by that time, as a loop does that only watches the clock.
    static void Pass(uint32_t milliseconds)
    {
        // Each call moves the script on by one millisecond.
        for (uint32_t i = 0; i < milliseconds; ++i)
            GetTickCount();
    }
};

TEST_F(Input, ShowsThreeViewsOfTheKeyboard)
{
    screen.After(5).KeyDown(VK_SHIFT);
    // The first view is the key as it is now, the second is the key as of the last keyboard
    // message taken from the queue.
    const auto views = [] { return std::pair(GetAsyncKeyState(VK_SHIFT) < 0, GetKeyState(VK_SHIFT) < 0); };
    EXPECT_EQ(views(), std::pair(false, false));
    Pass(10);
    EXPECT_EQ(views(), std::pair(true, false)) << "its message still waits";
    // The range holds the keyboard messages only, so nothing else in the queue is taken by
    // accident.
    EXPECT_TRUE(PeekMessageA(&message, nullptr, 0x100, 0x108, PM_NOREMOVE));
    EXPECT_EQ(views(), std::pair(true, false)) << "a look changes nothing";
    EXPECT_TRUE(PeekMessageA(&message, nullptr, 0x100, 0x108, PM_REMOVE));
    EXPECT_EQ(views(), std::pair(true, true));
    screen.After(1).KeyUp(VK_SHIFT);
    Pass(5);
    // The release has happened, but its message hasn't been taken, so the second view still shows
    // the key down.
    EXPECT_EQ(views(), std::pair(false, true));
}

TEST_F(Input, GoesOnWithEachCallThatPolls)
{
    PixelPoint point;
    const struct {
        const char* what;
        std::function<void()> poll;
    } cases[] = {
        {"GetTickCount", [] { GetTickCount(); }},
        {"GetAsyncKeyState", [] { GetAsyncKeyState(VK_LBUTTON); }},
        {"GetCursorPos", [&] { GetCursorPos(&point); }},
        {"PeekMessageA", [&] { PeekMessageA(&message, nullptr, WM_COMMAND, WM_COMMAND, PM_REMOVE); }},
    };
    for (const auto& c : cases) {
        const uint32_t start = screen.Milliseconds();
        for (int32_t i = 0; i < 20; ++i)
            c.poll();
        // A poll that finds nothing costs a millisecond, so 20 polls take 20; without that, a loop
        // that only polls would wait forever for the script.
        EXPECT_EQ(screen.Milliseconds() - start, 20u) << c.what;
    }
    PostMessageA(main, WM_COMMAND, 0, 0);
    const uint32_t start = screen.Milliseconds();
    cases[3].poll();
    EXPECT_EQ(screen.Milliseconds(), start) << "a message was found";
}

TEST_F(Input, LetsADragFollowThePointerByPollingAlone)
{
    screen.After(10).Move({100, 100}).Press().After(20).Move({150, 120}).After(20).Move({200, 140}).After(5).Release();
    // Waits for the press, which comes because each look itself moves the script on.
    while (GetAsyncKeyState(VK_LBUTTON) >= 0) {
    }
    std::vector<int32_t> places;
    // A round has two polls and takes 2 ms, so each place, held for 20 ms, is seen several times
    // and noted once. The last is held for only 5 ms and must still be seen.
    while (GetAsyncKeyState(VK_LBUTTON) < 0) {
        PixelPoint point;
        GetCursorPos(&point);
        if (places.empty() || places.back() != point.x)
            places.push_back(point.x);
    }
    EXPECT_EQ(places, (std::vector<int32_t>{100, 150, 200}));
}

TEST_F(Input, CarriesTheBitsOfRealKeys)
{
    struct Key {
        uint32_t message;
        WPARAM key;
        uint32_t bits;
        bool operator==(const Key&) const = default;
    };
    // The low word is the repeat count and bits 16 to 23 are the scan code. Bit 24 marks an
    // extended key, bit 29 that Alt is down, and bits 30 and 31 a release. So 0x014B0001 is the
    // extended key 4B going down, and 0xC14B0001 the same key going up.
    const struct {
        const char* keys;
        const char* text;
        std::vector<Key> messages;
    } cases[] = {
        {"A", "", {{WM_KEYDOWN, 'A', 0x001E0001}, {WM_CHAR, 'a', 0x001E0001}, {WM_KEYUP, 'A', 0xC01E0001}}},
        {"Left", "", {{WM_KEYDOWN, VK_LEFT, 0x014B0001}, {WM_KEYUP, VK_LEFT, 0xC14B0001}}},
        {"Ctrl+C",
         "",
         {{WM_KEYDOWN, VK_CONTROL, 0x001D0001},
          {WM_KEYDOWN, 'C', 0x002E0001},
          {WM_CHAR, 3, 0x002E0001},
          {WM_KEYUP, 'C', 0xC02E0001},
          {WM_KEYUP, VK_CONTROL, 0xC01D0001}}},
        {"Alt+F",
         "",
         {{WM_SYSKEYDOWN, VK_MENU, 0x20380001},
          {WM_SYSKEYDOWN, 'F', 0x20210001},
          {WM_SYSCHAR, 'f', 0x20210001},
          {WM_SYSKEYUP, 'F', 0xE0210001},
          {WM_SYSKEYUP, VK_MENU, 0xE0380001}}},
        // The left Ctrl and the extended Alt, and no system key.
        {"AltGr+Q",
         "@",
         {{WM_KEYDOWN, VK_CONTROL, 0x001D0001},
          {WM_KEYDOWN, VK_MENU, 0x21380001},
          {WM_KEYDOWN, 'Q', 0x20100001},
          {WM_CHAR, '@', 0x20100001},
          {WM_KEYUP, 'Q', 0xE0100001}}},
    };
    for (const auto& c : cases) {
        screen.After(10).Key(c.keys, c.text);
        std::vector<Key> messages;
        while (GetMessageA(&message, nullptr, 0, 0)) {
            if (message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST)
                messages.push_back({message.message, message.wParam, static_cast<uint32_t>(message.lParam)});
            // Translating puts the character message into the queue, where the next round finds
            // it. Nothing is dispatched, as only the messages matter.
            TranslateMessage(&message);
        }
        // A row may leave out the last messages, as the one for AltGr does with the releases of
        // its modifiers. Taking the smaller size keeps a list that is too short from being filled
        // up with empty keys.
        messages.resize(std::min(messages.size(), c.messages.size()));
        EXPECT_EQ(messages, c.messages) << c.keys;
    }
}

TEST_F(Input, TakesWhatTheDesktopComposed)
{
    std::string typed;
    const auto type = [&](WindowHandle, uint32_t message, WPARAM character, LPARAM) -> std::optional<LRESULT> {
        if (message == WM_CHAR)
            typed += static_cast<char>(character);
        return {};
    };
    SetFocus(Make("text", WS_CHILD | WS_VISIBLE, {0, 0, 100, 20}, main, type));
    // Characters arrive as single bytes of the Windows code page: the i with two dots as EF and
    // the euro sign as 80. One key may also bring several characters, as "^x" does.
    screen.After(10).Type("na\u00EFve \u20AC").KeyDown('X', "^x").KeyUp('X');
    RunUntilIdle();
    EXPECT_EQ(typed, "na\xEFve \x80^x");
}

TEST_F(Input, CountsQuickPressesAtOnePlaceAsDouble)
{
    const struct {
        const char* what;
        uint32_t pause;
        int32_t apart;
        uint32_t second;
    } cases[] = {
        {"quick", 200, 1, WM_LBUTTONDBLCLK},
        {"slow", 600, 0, WM_LBUTTONDOWN},
        {"elsewhere", 200, 10, WM_LBUTTONDOWN},
    };
    for (const auto& c : cases) {
        // Drops what earlier rounds have recorded.
        Told({});
        // Two seconds separate the rounds, so that the first click of one can't be a double click
        // with the last of the round before.
        screen.After(2000).Click({100, 100}).After(c.pause).Click({100 + c.apart, 100});
        RunUntilIdle();
        EXPECT_EQ(Told({WM_LBUTTONDOWN, WM_LBUTTONDBLCLK}),
                  (std::vector<std::string>{"main LBUTTONDOWN", "main " + MessageName(c.second)}))
            << c.what;
    }
}

TEST_F(Input, GoesToTheCaptureWhereverThePointerIs)
{
    const WindowHandle panel = Make("panel", WS_CHILD | WS_VISIBLE, {100, 100, 200, 200}, main);
    const WindowHandle other = Make("other", WS_CHILD | WS_VISIBLE, {300, 100, 400, 200}, main);
    EXPECT_EQ(SetCapture(other), nullptr);
    EXPECT_EQ(SetCapture(panel), other);
    screen.Move({50, 350});
    ASSERT_TRUE(GetMessageA(&message, nullptr, WM_MOUSEFIRST, WM_MOUSELAST));
    EXPECT_EQ(message.window, panel);
    // Relative to the panel, whose corner is at (100, 100): 50 - 100 = -50 and 350 - 100 = 250.
    // Positions left of or above the window are negative, so the halves are read as signed.
    EXPECT_EQ(std::pair(LowHalf(message.lParam), HighHalf(message.lParam)), std::pair(-50, 250));
    ReleaseCapture();
    // The first window hears of it when the panel takes the capture, the panel when it is
    // released.
    EXPECT_EQ(Told({WM_CAPTURECHANGED}), (std::vector<std::string>{"other CAPTURECHANGED", "panel CAPTURECHANGED"}));
}

TEST_F(Input, ForgetsAPressWhoseReleaseWentToTheQuestionThatItBroughtUp)
{
    const auto ask = [this](WindowHandle, uint32_t message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
        WindowMessage inQuestion;
        // The click on the main window makes the form inactive, and the form then runs a loop of
        // its own, as a question would, that swallows the release.
        while (message == WM_ACTIVATE && wParam == WA_INACTIVE && GetMessageA(&inQuestion, nullptr, 0, 0))
            if (inQuestion.message == WM_LBUTTONUP)
                break;
        return std::nullopt;
    };
    Make("form", WS_POPUP | WS_VISIBLE, {300, 300, 400, 400}, nullptr, ask);
    screen.After(10).Click({50, 50});
    RunUntilIdle();
    screen.After(10).Click({60, 60});
    RunUntilIdle();
    // These two come from the second click. The first press must neither reach the main window nor
    // leave the button held, or the second click would go astray.
    EXPECT_EQ(Told({WM_LBUTTONDOWN, WM_LBUTTONUP}),
              (std::vector<std::string>{"main LBUTTONDOWN", "main LBUTTONUP"}));
}

TEST_F(Input, PassesDisabledAndTransparentWindows)
{
    const auto transparent = [](WindowHandle, uint32_t message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        return message == WM_NCHITTEST ? std::optional<LRESULT>(HTTRANSPARENT) : std::nullopt;
    };
    Make("label", WS_CHILD | WS_VISIBLE, {0, 0, 100, 100}, main, transparent);
    const WindowHandle below = Make("below", WS_CHILD | WS_VISIBLE, {0, 0, 50, 100}, main);
    EnableWindow(Make("gray", WS_CHILD | WS_VISIBLE, {200, 0, 300, 100}, main), false);
    // The label covers this point too but reports itself as transparent, so the search goes on. At
    // (70, 10) only the main window is left, and at (250, 10) the disabled window is passed as
    // well.
    EXPECT_EQ(WindowFromPoint({10, 10}), below);
    EXPECT_EQ(WindowFromPoint({70, 10}), main);
    EXPECT_EQ(WindowFromPoint({250, 10}), main);
}

TEST_F(Input, SetsThePointerOfTheWindowBelowIt)
{
    Make("panel", WS_POPUP | WS_VISIBLE | WS_THICKFRAME | WS_CAPTION, {100, 100, 300, 300}, main);
    // The panel spans 100 to 300 both ways, so 101 and 299 lie on its sizing border, and the
    // middle has the plain arrow.
    const struct {
        PixelPoint point;
        PointerShape::Standard shape;
    } cases[] = {
        {{200, 101}, PointerShape::kSizeNS},   {{101, 200}, PointerShape::kSizeWE},
        {{299, 299}, PointerShape::kSizeNWSE}, {{299, 101}, PointerShape::kSizeNESW},
        {{200, 200}, PointerShape::kArrow},
    };
    for (const auto& c : cases) {
        screen.After(10).Move(c.point);
        RunUntilIdle();
        EXPECT_EQ(screen.Pointer().standard, c.shape) << c.point.x << ", " << c.point.y;
    }
}

TEST_F(Input, IsFollowedAtOnceByNewsThatComeWithIt)
{
    MakeMain();
    const WindowHandle palette = Make("palette", WS_POPUP | WS_VISIBLE | WS_DISABLED, {0, 0, 100, 100});
    RunUntilIdle();
    Told({});
    screen.After(10).Click({50, 50}).Add(
        {.kind = ScreenEvent::kResized, .point = {900, 700}}); // nobody takes the click
    const uint32_t start = screen.Milliseconds();
    uint32_t told = 0;
    // The time is taken from the script's clock as the news arrives; it stays 0 if none does,
    // which fails the comparison below.
    Answer("palette", [&](WindowHandle, uint32_t message, WPARAM, LPARAM) -> std::optional<LRESULT> {
        if (message == WM_DISPLAYCHANGE)
            told = screen.Milliseconds();
        return {};
    });
    RunUntilIdle();
    EXPECT_TRUE(IsWindow(palette));
    EXPECT_NEAR(told, start + 20, 5);
}

TEST_F(Input, SwapsTheButtonsOfMessagesOnly)
{
    SetSystemMetric(SM_SWAPBUTTON, 1);
    screen.Move({100, 100}).Press(VK_RBUTTON);
    Pass(2);
    // The key state names the button that was really pressed, the right one, while the message
    // below already speaks of the left.
    EXPECT_LT(GetAsyncKeyState(VK_RBUTTON), 0);
    ASSERT_TRUE(PeekMessageA(&message, nullptr, WM_LBUTTONDOWN, WM_LBUTTONDOWN, PM_REMOVE));
    EXPECT_EQ(message.wParam, MK_LBUTTON);
}
