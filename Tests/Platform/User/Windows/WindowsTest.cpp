/*
 * Checks the life of windows and what is stored with them: the order of creation and destruction
 * messages, refused creation, limits on size, attached values, text and class registration. The
 * tests go through the fixture's recording class, except the last, which registers a class of its
 * own. Handlers that capture locals by reference are used only while those locals exist, because
 * the windows are gone before the scope ends.
 */
#include "Tests/Platform/User/Windows/WindowFixture.h"

using Log = std::vector<std::string>;

class Windows : public WindowFixture {};

TEST_F(Windows, HearOfTheirCreationAndEndInOrder)
{
    const WindowHandle main = MakeMain();
    const std::vector<uint32_t> life = {WM_NCCREATE, WM_NCCALCSIZE, WM_CREATE,  WM_SIZE,
                                        WM_MOVE,     WM_SHOWWINDOW, WM_DESTROY, WM_NCDESTROY};
    const WindowHandle panel = Make("panel", WS_POPUP | WS_CAPTION, {10, 20, 210, 120}, main);
    // The panel lacks WS_VISIBLE, so no SHOWWINDOW is expected, neither here nor when it is
    // destroyed.
    EXPECT_EQ(Told(life), (Log{"panel NCCREATE", "panel NCCALCSIZE", "panel CREATE", "panel SIZE", "panel MOVE"}));

    Make("field", WS_CHILD, {0, 0, 10, 10}, panel);
    Told(life);
    DestroyWindow(main);
    // The owned panel goes before its owner. WM_DESTROY runs from parent to child and WM_NCDESTROY
    // from child to parent; only the main window was visible and is told that it is hidden.
    EXPECT_EQ(Told(life), (Log{"panel DESTROY", "field DESTROY", "field NCDESTROY", "panel NCDESTROY",
                               "main SHOWWINDOW", "main DESTROY", "main NCDESTROY"}));
    EXPECT_FALSE(IsWindow(panel));
}

TEST_F(Windows, AreNotMadeWhenAMessageRefuses)
{
    for (const uint32_t refusing : {WM_NCCREATE, WM_CREATE}) {
        const auto refuse = [&](WindowHandle, uint32_t message, WPARAM, LPARAM) -> std::optional<LRESULT> {
            // The two messages refuse differently: WM_NCCREATE with 0, WM_CREATE with -1.
            if (message == refusing)
                return refusing == WM_CREATE ? -1 : 0;
            return {};
        };
        EXPECT_EQ(Make("refused", WS_POPUP, {0, 0, 10, 10}, nullptr, refuse), nullptr) << MessageName(refusing);
        // No main window is made in this test, so a top-level window found here would be a
        // leftover of the refused one.
        EXPECT_EQ(GetTopWindow(nullptr), nullptr);
    }
}

TEST_F(Windows, TakeNoChildrenWhileTheyGo)
{
    for (const uint32_t last : {WM_DESTROY, WM_NCDESTROY}) {
        WindowHandle late = nullptr;
        const WindowHandle parent =
            Make("parent", WS_POPUP, {0, 0, 90, 90}, nullptr,
                 [&](WindowHandle window, uint32_t message, WPARAM, LPARAM) -> std::optional<LRESULT> {
                     // Calls back into creation from inside DestroyWindow, when a new child would
                     // come too late to be destroyed with its parent.
                     if (message == last)
                         late = Make("late", WS_CHILD, {0, 0, 10, 10}, window);
                     return {};
                 });
        DestroyWindow(parent);
        EXPECT_EQ(late, nullptr) << MessageName(last);
    }
}

TEST_F(Windows, StayWithinWhatCanBeHad)
{
    constexpr int32_t kMuch = INT32_MAX;
    const WindowHandle window = Make("window", WS_POPUP | WS_VISIBLE, {0, 0, kMuch, kMuch});
    const WindowHandle child = Make("child", WS_CHILD | WS_VISIBLE, {0, 0, kMuch, kMuch}, window);
    PixelRect frame;
    GetWindowRect(window, &frame);
    EXPECT_EQ(frame, (PixelRect{0, 0, 2048, 1536}));
    // Position plus width would be 4294967294 here, more than an int32_t holds, so edges have to
    // be limited before they are added. The idle run takes painting through the same extremes.
    for (const int32_t place : {kMuch, -kMuch}) {
        MoveWindow(window, place, place, kMuch, 10, true);
        MoveWindow(child, place, place, kMuch, 10, true);
        RunUntilIdle();
        GetWindowRect(window, &frame);
        EXPECT_EQ(frame.Width(), 2048);
    }
}

TEST_F(Windows, KeepAWholeAddressAtEachOffset)
{
    const WindowHandle window = Make("window", WS_POPUP, {0, 0, 10, 10});
    const intptr_t object = AsParam(&screen), user = AsParam(this);
    EXPECT_EQ(SetWindowLongA(window, 0, object), 0);
    // The offsets are only 4 apart while an address may take 8 bytes, so each offset needs a value
    // of its own; in packed memory the second would overwrite half of the first. Setting returns
    // the former value, 0 at first.
    EXPECT_EQ(SetWindowLongA(window, 4, user), 0);
    EXPECT_EQ(GetWindowLongA(window, 0), object);
    EXPECT_EQ(GetWindowLongA(window, 4), user);
    EXPECT_EQ(SetWindowLongA(window, 0, 0), object);
    SetPropA(window, "DRL", this);
    EXPECT_EQ(RemovePropA(window, "DRL"), this);
    EXPECT_EQ(GetPropA(window, "DRL"), nullptr);
}

TEST_F(Windows, CutTheirTextToTheRoomThereIs)
{
    const WindowHandle window = Make("A long title", WS_POPUP, {0, 0, 10, 10});
    char text[] = "untouched";
    // Room for 7 includes the terminator: six characters are copied, the zero goes to index 6, and
    // the 'e' of "untouched" at index 7 must survive.
    EXPECT_EQ(GetWindowTextA(window, text, 7), 6);
    EXPECT_STREQ(text, "A long");
    EXPECT_EQ(text[7], 'e');
    SetWindowTextA(window, "Short");
    EXPECT_EQ(GetWindowTextA(window, text, sizeof text), 5);
    // Titles are found without regard to case.
    EXPECT_EQ(FindWindowA(kClass, "short"), window);
    EXPECT_EQ(FindWindowA(kClass, "other"), nullptr);
    DestroyWindow(window);
    // A window that is gone still empties the buffer, so the caller does not read the old text.
    EXPECT_EQ(GetWindowTextA(window, text, sizeof text), 0);
    EXPECT_STREQ(text, "");
}

TEST_F(Windows, KeepTheirClassFromGoingAway)
{
    WindowClass copy;
    ASSERT_TRUE(GetClassInfoA(kDialogClass, &copy));
    copy.name = "OwnDialogClass";
    EXPECT_TRUE(RegisterClassA(&copy));
    EXPECT_FALSE(RegisterClassA(&copy)) << "the name is taken";
    // Class names ignore case as well. This window is what blocks the first UnregisterClassA; once
    // it is destroyed the class can go, and creation by that name fails.
    const WindowHandle window =
        CreateWindowExA(0, "owndialogCLASS", "", WS_POPUP, 0, 0, 10, 10, nullptr, nullptr, nullptr);
    ASSERT_TRUE(window);
    EXPECT_FALSE(UnregisterClassA("OwnDialogClass"));
    DestroyWindow(window);
    EXPECT_TRUE(UnregisterClassA("OwnDialogClass"));
    EXPECT_EQ(CreateWindowExA(0, "OwnDialogClass", "", WS_POPUP, 0, 0, 1, 1, nullptr, nullptr, nullptr), nullptr);
}
