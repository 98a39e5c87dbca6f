/*
 * Checks documents in an MDI frame: who is activated, how they are tiled, cascaded, maximized and
 * dragged, and which keys reach them. The frame creates the MDICLIENT window while it is being
 * created itself and hands its other messages to DefFrameProcA; Open adds documents, whose
 * messages end in DefMDIChildProcA. Tests steer by messages to `client` or by events queued on
 * `screen`, then look at places, titles, the message log or the recorded activations. Those that
 * need a menu bar attach one themselves.
 */
#include "Platform/User/Menus/Menus.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"

#include <set>

using Log = std::vector<std::string>;

// A frame with a menu bar, whose client window fills it, and documents in it.
class Documents : public WindowFixture {
protected:
    Documents()
    {
        // Messages that come before WM_CREATE, such as WM_NCCREATE, pass through here while
        // `client` is still null, so its initializer is needed.
        const auto frame = [this](WindowHandle window, uint32_t message, WPARAM wParam,
                                  LPARAM lParam) -> std::optional<LRESULT> {
            if (message == WM_CREATE) {
                // No window menu is named, and the documents get child ids from 100 on.
                CLIENTCREATESTRUCT creation = {nullptr, 100};
                // The size may be zero, since DefFrameProcA fits the client window to the frame on
                // WM_SIZE. MDIS_ALLCHILDSTYLES lets documents have the very styles that Open asks
                // for.
                client = CreateWindowExA(0, "MDICLIENT", nullptr,
                                         WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN | MDIS_ALLCHILDSTYLES, 0, 0, 0, 0,
                                         window, 1, &creation);
                // An answer of -1 to WM_CREATE makes the creation of the frame fail as well.
                return client ? 0 : -1;
            }
            return DefFrameProcA(window, client, message, wParam, lParam);
        };
        main = MakeMain(frame);
    }

    WindowHandle Open(const char* title)
    {
        // Set up before the window exists, because its creation already sends messages. Handlers
        // are found by title, so documents open together need different titles.
        Answer(title, [this](WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam) {
            if (message == WM_MDIACTIVATE)
                activations.push_back({wParam, static_cast<WPARAM>(lParam)});
            return DefMDIChildProcA(window, message, wParam, lParam);
        });
        MdiCreationRecord creation;
        creation.className = kClass;
        creation.title = title;
        // WS_VISIBLE is left out; Open activates the document and then shows it.
        creation.style = WS_CHILD | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | WS_OVERLAPPEDWINDOW;
        const auto document = FromParam<WindowHandle>(SendMessageA(client, WM_MDICREATE, 0, AsParam(&creation)));
        Tell(WM_MDIACTIVATE, document);
        ShowWindow(document, SW_SHOW);
        return document;
    }

    // Sends with lParam 0. The document travels in wParam, where WM_MDIACTIVATE, WM_MDIMAXIMIZE
    // and the like expect it; without one, wParam is 0, which for WM_MDITILE means side by side.
    LRESULT Tell(uint32_t message, WindowHandle document = nullptr)
    {
        return SendMessageA(client, message, reinterpret_cast<WPARAM>(document), 0);
    }

    WindowHandle Active() { return FromParam<WindowHandle>(Tell(WM_MDIGETACTIVE)); }

    // Turns the screen rectangle into client coordinates by taking off the client's corner: a left
    // edge at 130 with the client at 100 gives 30.
    PixelRect InClient(WindowHandle document) const
    {
        PixelRect rect;
        GetWindowRect(document, &rect);
        PixelPoint corner;
        ClientToScreen(client, &corner);
        return rect.Moved(PixelPoint{} - corner);
    }

    WindowHandle client = nullptr, main;
    std::vector<std::pair<WPARAM, WPARAM>> activations; // the old one, the new one
};

TEST_F(Documents, HearWhoLosesAndWhoGetsTheActivation)
{
    const auto value = [](WindowHandle window) { return reinterpret_cast<WPARAM>(window); };
    using Pairs = std::vector<std::pair<WPARAM, WPARAM>>;
    const WindowHandle first = Open("first");
    EXPECT_EQ(std::exchange(activations, {}), (Pairs{{0, value(first)}}));
    const WindowHandle second = Open("second");
    // Both the loser and the winner are told, with the same pair, so one switch is recorded twice.
    // The first document had no loser and gave a single pair.
    EXPECT_EQ(std::exchange(activations, {}), Pairs(2, {value(first), value(second)}));
    EXPECT_EQ(Active(), second);
    EXPECT_EQ(GetFocus(), second);

    Tell(WM_MDIDESTROY, second);
    EXPECT_EQ(std::exchange(activations, {}), Pairs(2, {value(second), value(first)}));
    DestroyWindow(first);
    EXPECT_EQ(std::exchange(activations, {}), (Pairs{{value(first), 0}})) << "no window at all is being activated";
    EXPECT_EQ(Active(), nullptr);
}

TEST_F(Documents, GetTheFocusOfTheirFrame)
{
    const WindowHandle document = Open("document");
    const WindowHandle view = Make("view", WS_CHILD | WS_VISIBLE, {0, 0, 10, 10}, document);
    SetFocus(view);
    SetFocus(main);
    // The frame passes the focus on to its active document, not to the view inside it that had the
    // focus before.
    EXPECT_EQ(GetFocus(), document);
}

TEST_F(Documents, AreActivatedByAPressInThem)
{
    const WindowHandle first = Open("first"), second = Open("second");
    // Laid side by side, the first document is no longer covered by the second and can be pressed.
    // Its place is read after this for the same reason.
    Tell(WM_MDITILE);
    Make("view", WS_CHILD | WS_VISIBLE, {0, 0, 600, 600}, first);
    const PixelRect place = InClient(first);
    RunUntilIdle();
    Told({});
    // 100 pixels in from the corner is past border and caption, so the press falls on the view,
    // and the document is activated through its child.
    screen.After(10).Click({place.left + 100, place.top + 100});
    RunUntilIdle();
    EXPECT_EQ(Told({WM_MDIACTIVATE, WM_LBUTTONDOWN}),
              (Log{"second MDIACTIVATE", "first MDIACTIVATE", "view LBUTTONDOWN"}));
    EXPECT_EQ(GetTopWindow(client), first);
    EXPECT_NE(Active(), second);
}

TEST_F(Documents, FillTheClientWindowWhenMaximized)
{
    const WindowHandle first = Open("first"), second = Open("second");
    // Kept from before maximizing, as the first document has to return to it when the second takes
    // over the maximized state.
    const PixelRect before = InClient(first);
    Tell(WM_MDIMAXIMIZE, first);
    PixelRect all, inside;
    GetClientRect(client, &all);
    GetClientRect(first, &inside);
    EXPECT_EQ(inside, all);
    EXPECT_EQ(screen.Title(), "main - [first]");

    Tell(WM_MDIACTIVATE, second);
    EXPECT_TRUE(IsZoomed(second)) << "the next one takes over";
    EXPECT_FALSE(IsZoomed(first));
    EXPECT_EQ(InClient(first), before);

    screen.After(10).Add({.kind = ScreenEvent::kResized, .point = {900, 650}});
    RunUntilIdle();
    GetClientRect(client, &all);
    GetClientRect(second, &inside);
    EXPECT_EQ(inside, all);

    Tell(WM_MDIRESTORE, second);
    EXPECT_EQ(screen.Title(), "main");
}

TEST_F(Documents, ShowTheirBoxesInTheMenuBarWhenMaximized)
{
    const MenuHandle bar = CreatePopupMenu();
    AppendMenuA(bar, MF_STRING, 1, "&File");
    SetMenu(main, bar);
    const WindowHandle document = Open("document");
    Tell(WM_MDIMAXIMIZE, document);
    // Asks at y = 11, within the menu bar. The main window starts at the screen's corner and is
    // 1024 wide, so x = 1012 is 12 pixels from its right edge.
    const auto hit = [&](int32_t x) { return SendMessageA(main, WM_NCHITTEST, 0, PackHalves(x, 11)); };
    EXPECT_EQ(hit(500), HTMENU);
    EXPECT_EQ(hit(1012), HTCLOSE);
    EXPECT_EQ(hit(992), HTMAXBUTTON);
    screen.After(10).Click({992, 11});
    RunUntilIdle();
    EXPECT_FALSE(IsZoomed(document));
    // Once the document is restored, the same point is plain menu bar again.
    EXPECT_EQ(hit(1012), HTMENU);
    Tell(WM_MDIMAXIMIZE, document);
    screen.After(1000).Click({1012, 11});
    RunUntilIdle();
    EXPECT_FALSE(IsWindow(document));
    EXPECT_TRUE(IsWindow(main));
}

TEST_F(Documents, ShowTheirIconBeforeTheMenuBarWhenMaximized)
{
    const MenuHandle bar = CreatePopupMenu();
    AppendMenuA(bar, MF_STRING, 1, "&File");
    SetMenu(main, bar);
    const auto colorsAtIcon = [&] {
        // Painting must be finished before pixels are read; the 16 x 16 square from (3, 3) is then
        // gathered into a set, so the test depends on a color being there, not on its position.
        RunUntilIdle();
        std::set<uint32_t> colors;
        for (int32_t y = 3; y < 19; ++y)
            for (int32_t x = 3; x < 19; ++x)
                colors.insert(screen.PixelAt({x, y}));
        return colors;
    };
    Tell(WM_MDIMAXIMIZE, Open("document"));
    EXPECT_TRUE(colorsAtIcon().contains(0x2C6BBD)) << "its class has none: the one that stands for a program";
}

TEST_F(Documents, OpenTheirMenuByAltAndMinus)
{
    const MenuHandle bar = CreatePopupMenu();
    AppendMenuA(bar, MF_STRING, 1, "&File");
    SetMenu(main, bar);
    const WindowHandle document = Open("document");
    SetFocus(Make("view", WS_CHILD | WS_VISIBLE, {0, 0, 10, 10}, document));
    // X picks Maximize and R picks Restore. The second round thus opens the menu of a maximized
    // document. The absence of beeps shows that the letters found their items.
    for (const bool maximizes : {true, false}) {
        screen.After(10).Key("Alt+-");
        screen.After(10).Key(maximizes ? "X" : "R");
        RunUntilIdle();
        EXPECT_EQ(IsZoomed(document), maximizes);
    }
    EXPECT_EQ(screen.Beeps(), 0);

    ShowWindow(document, SW_MINIMIZE);
    PixelRect caption;
    GetWindowRect(document, &caption);
    screen.After(10).Key("Alt+-");
    screen.After(10).Click({caption.left + 40, caption.top + 12});
    RunUntilIdle();
    EXPECT_TRUE(IsWindow(document)) << "its menu leaves the caption of a minimized one free";
}

TEST_F(Documents, LieSideBySideOrInSteps)
{
    std::vector<WindowHandle> documents;
    for (const char* title : {"a", "b", "c"})
        documents.push_back(Open(title));
    PixelRect all;
    GetClientRect(client, &all);
    const int32_t width = all.Width(), height = all.Height();

    Tell(WM_MDITILE);
    // Tiles are dealt from front to back: c, opened last, is leftmost and a rightmost. With a
    // width of 1024, c ends at 341 and a begins at 682.
    EXPECT_EQ(InClient(documents[2]), (PixelRect{0, 0, width / 3, height}));
    EXPECT_EQ(InClient(documents[0]), (PixelRect{width * 2 / 3, 0, width, height}));
    SendMessageA(client, WM_MDITILE, MDITILE_HORIZONTAL, 0);
    EXPECT_EQ(InClient(documents[2]), (PixelRect{0, 0, width, height / 3}));

    ShowWindow(documents[0], SW_MINIMIZE);
    const PixelRect icon = InClient(documents[0]);
    EXPECT_EQ(icon.left, 0);
    EXPECT_EQ(icon.bottom, height);
    Tell(WM_MDITILE);
    EXPECT_EQ(InClient(documents[1]).bottom, icon.top) << "minimized ones keep their row";

    Tell(WM_MDICASCADE);
    // Cascading goes from back to front, so c lies one step right of and below b.
    const PixelPoint step = InClient(documents[2]).TopLeft() - InClient(documents[1]).TopLeft();
    EXPECT_EQ(step, (PixelPoint{24, 24})) << "the active one lies in front";
}

TEST_F(Documents, UncoverWhatTheyAreDraggedAwayFromAtEveryStep)
{
    Open("behind");
    const WindowHandle front = Open("front");
    PixelRect frame;
    GetWindowRect(front, &frame);
    const PixelPoint grip = frame.TopLeft() + PixelPoint{60, 12};
    RunUntilIdle();
    Told({});
    screen.After(10).Move(grip).Press();
    // The key follows the mouse move without a pause, so the second step is already waiting when
    // the first is done. The document behind must be painted between them all the same.
    screen.After(50).Move(grip + PixelPoint{40, 60}).KeyDown(VK_RIGHT).KeyUp(VK_RIGHT);
    screen.After(50).Release();
    RunUntilIdle();
    const Log told = Told({WM_MOVE, WM_PAINT});
    // Stops the test here if the log is too short, since the next line reads three entries from
    // it.
    ASSERT_GE(told.size(), 3u);
    EXPECT_EQ(Log(told.begin(), told.begin() + 3), (Log{"front MOVE", "behind PAINT", "front MOVE"}));
}

TEST_F(Documents, AreGoneThroughByKeys)
{
    const WindowHandle first = Open("first"), second = Open("second"), third = Open("third");
    const auto press = [&](const char* keys) {
        screen.After(10).Key(keys);
        WindowMessage message;
        // The accelerator check comes before dispatching, and a message it takes is not
        // dispatched. The loop needs GetMessageA to return 0 once the queued keys are used up.
        while (GetMessageA(&message, nullptr, 0, 0))
            if (!TranslateMDISysAccel(client, &message))
                DispatchMessageA(&message);
    };
    // The third document is active at first; two steps lead to the second and the first, and Shift
    // goes one back.
    press("Ctrl+F6");
    EXPECT_EQ(Active(), second);
    press("Ctrl+F6");
    EXPECT_EQ(Active(), first);
    press("Ctrl+Shift+F6");
    EXPECT_EQ(Active(), second);
    press("Ctrl+F4");
    EXPECT_FALSE(IsWindow(second));
    EXPECT_TRUE(IsWindow(third));
}
