/*
 * Checks the message order over a window's life and that creation stops when a handler refuses it,
 * using the log and handlers of the window fixture.
 */
#include "Tests/Platform/User/WindowFixture.h"

using Log = std::vector<std::string>;

class Windows : public WindowFixture {};

TEST_F(Windows, HearOfTheirCreationAndEndInOrder)
{
    const WindowHandle main = MakeMain();
    const std::vector<uint32_t> life = {WM_NCCREATE, WM_NCCALCSIZE, WM_CREATE,  WM_SIZE,
                                        WM_MOVE,     WM_SHOWWINDOW, WM_DESTROY, WM_NCDESTROY};
    const WindowHandle panel = Make("panel", WS_POPUP | WS_CAPTION, {10, 20, 210, 120}, main);
    EXPECT_EQ(Told(life), (Log{"panel NCCREATE", "panel NCCALCSIZE", "panel CREATE", "panel SIZE", "panel MOVE"}));

    Make("field", WS_CHILD, {0, 0, 10, 10}, panel);
    // Drops the creation messages of the field, so that the next list holds only the destruction.
    Told(life);
    DestroyWindow(main);
    // Owned windows end before their owner, and a child gets its WM_NCDESTROY before its parent
    // does.
    EXPECT_EQ(Told(life), (Log{"panel DESTROY", "field DESTROY", "field NCDESTROY", "panel NCDESTROY",
                               "main SHOWWINDOW", "main DESTROY", "main NCDESTROY"}));
    EXPECT_FALSE(IsWindow(panel));
}

TEST_F(Windows, AreNotMadeWhenAMessageRefuses)
{
    for (const uint32_t refusing : {WM_NCCREATE, WM_CREATE}) {
        // Captures the loop variable by reference, which is fine while Make runs within the same
        // round.
        const auto refuse = [&](WindowHandle, uint32_t message, WPARAM, LPARAM) -> std::optional<LRESULT> {
            if (message == refusing)
                return refusing == WM_CREATE ? -1 : 0;
            return {};
        };
        EXPECT_EQ(Make("refused", WS_POPUP, {0, 0, 10, 10}, nullptr, refuse), nullptr) << MessageName(refusing);
        EXPECT_EQ(GetTopWindow(nullptr), nullptr);
    }
}
