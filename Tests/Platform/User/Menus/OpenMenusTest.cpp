#include "Platform/Gdi/Drawing.h"
#include "Platform/User/Controls/Controls.h"
#include "Platform/User/Menus/MenuBarEntries.h"
#include "Platform/User/Menus/MenuLayout.h"
#include "Tests/Platform/User/Menus/MenuSource.h"
#include "Tests/Platform/User/Windows/WindowFixture.h"

using Ids = std::vector<uint32_t>;

// A main window with a menu bar that writes down its commands.
class OpenMenus : public WindowFixture {
protected:
    OpenMenus()
    {
        main = MakeMain([this](WindowHandle, uint32_t message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
            if (message == WM_COMMAND)
                commands.push_back(static_cast<uint32_t>(wParam));
            const auto found = answers.find(message);
            if (found != answers.end())
                found->second();
            return {};
        });
        bar = MakeBar();
        SetMenu(main, bar);
        RunUntilIdle();
    }

    static MenuHandle MakeBar()
    {
        return MakeMenu({{"&File", 0, 0, {{"&New", 200}, {"&Close", 203, MF_GRAYED}, {"-"}, {"E&xit", 212}}},
                         {"&Edit", 0, MF_GRAYED, {{"&Undo", 300}}},
                         {"&View",
                          0,
                          0,
                          {{"&Palette", 401},
                           {"&Tool", 0, 0, {{"&Square", 1001}, {"&Ellipse", 1002}}},
                           {"Zoom &in", 450},
                           {"Zoom out, &inverse", 451},
                           {"Plan", 452},
                           {"Outlines", 453}}},
                         {"&About", 100}});
    }

    PixelPoint Title(int32_t position) const { return Middle(BarEntriesOf(main)[position].place); }
    // An item of the menu that the bar opens there.
    PixelPoint Item(int32_t position, int32_t item) const { return Middle(ItemPlace(position, item)); }
    PixelPoint ToolItem(int32_t item) const
    {
        const PixelRect tool = ItemPlace(2, 1);
        const MenuLayout layout = LayOutMenu(GetSubMenu(GetSubMenu(bar, 2), 1), main);
        return Middle(layout.items[item].place.Moved({tool.right, tool.top - kMenuEdge}));
    }
    void Keys(const std::vector<std::string>& keys)
    {
        for (const std::string& key : keys)
            EXPECT_TRUE(screen.After(10).Key(key)) << key;
    }

    // What the user's actions lead to, with nothing left open.
    Ids Choose(const std::function<void()>& act)
    {
        commands.clear();
        screen.At(screen.Milliseconds() + 1000);
        act();
        RunUntilIdle();
        EXPECT_EQ(GetCapture(), nullptr);
        EXPECT_EQ(GetTopWindow(nullptr), main);
        return commands;
    }

    static PixelPoint Middle(const PixelRect& rect)
    {
        return {(rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2};
    }

    WindowHandle main = nullptr;
    MenuHandle bar = nullptr;
    Ids commands;
    std::map<uint32_t, std::function<void()>> answers; // to messages of the main window

private:
    PixelRect ItemPlace(int32_t position, int32_t item) const
    {
        const PixelRect title = BarEntriesOf(main)[position].place;
        const MenuLayout layout = LayOutMenu(GetSubMenu(bar, position), main);
        return layout.items[item].place.Moved({title.left, title.bottom});
    }
};

TEST_F(OpenMenus, FollowTheMouse)
{
    const struct {
        const char* what;
        std::function<void()> act;
        Ids chosen;
    } cases[] = {
        {"press, drag and release", [&] { screen.Drag(Title(0), Item(0, 3)); }, {212}},
        {"click after click", [&] { screen.Click(Title(0)).After(20).Click(Item(0, 0)); }, {200}},
        {"a disabled item keeps it open",
         [&] { screen.Click(Title(0)).After(20).Click(Item(0, 1)).After(20).Click(Item(0, 0)); },
         {200}},
        {"let go beside the menus",
         [&] {
             screen.Drag(Title(0), {500, 500});
         },
         {}},
        {"a second click on the title closes", [&] { screen.Click(Title(0)).After(20).Click(Title(0)); }, {}},
        {"along the bar", [&] { screen.Click(Title(0)).After(20).Move(Title(2)).After(20).Click(Item(2, 0)); }, {401}},
        {"a disabled menu stays closed",
         [&] {
             screen.Click(Title(1)).After(20).Click(Item(0, 0)).After(20).Click({500, 500});
         },
         {}},
        {"a command in the bar", [&] { screen.Click(Title(3)); }, {100}},
        {"a submenu opens by a click",
         [&] { screen.Click(Title(2)).After(20).Click(Item(2, 1)).After(20).Click(ToolItem(1)); },
         {1002}},
        {"and under a pointer that rests",
         [&] {
             screen.Click(Title(2)).After(20).Move(Item(2, 1)).After(500);
             screen.Move(Item(2, 2)).After(20).Move(ToolItem(0)).After(500).Press().Release();
         },
         {1001}},
        {"another item closes it",
         [&] {
             screen.Click(Title(2)).After(20).Click(Item(2, 1)).After(20).Move(Item(2, 2)).After(500);
             screen.Click(ToolItem(0));
         },
         {}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Choose(c.act), c.chosen) << c.what;
}

TEST_F(OpenMenus, FollowTheKeyboard)
{
    const struct {
        const char* what;
        std::vector<std::string> keys;
        Ids chosen;
    } cases[] = {
        {"access keys", {"Alt+F", "X"}, {212}},
        {"Enter takes the first item", {"Alt+F", "Enter"}, {200}},
        {"lines are passed over, disabled items are not chosen", {"Alt+F", "Down", "Enter", "Down", "Enter"}, {212}},
        {"round the end", {"Alt+F", "Up", "Enter"}, {212}},
        {"F10 and along the bar", {"F10", "Left", "Left", "Down", "Enter"}, {401}},
        {"Alt on its own", {"Alt", "Right", "Right", "Enter", "Enter"}, {401}},
        {"from menu to menu", {"Alt+F", "Right", "Right", "Enter"}, {401}},
        {"into a submenu and out of it", {"Alt+V", "Down", "Right", "Left", "Right", "Down", "Enter"}, {1002}},
        {"Escape goes back one level", {"Alt+V", "T", "Esc", "P"}, {401}},
        {"and at last out", {"Alt+V", "T", "Esc", "Esc", "P"}, {}},
        {"the same key again takes the next item", {"Alt+V", "I", "I", "Enter"}, {451}},
        {"an item without a key has its first letter", {"Alt+V", "O"}, {453}},
        {"unless that is another's key", {"Alt+V", "P"}, {401}},
        {"F10 closes and opens nothing new", {"F10", "Down", "F10", "Down", "Enter"}, {}},
        {"a disabled menu has no key", {"Alt+E", "U"}, {}},
        {"a command in the bar", {"Alt+A"}, {100}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Choose([&] { Keys(c.keys); }), c.chosen) << c.what;
}

TEST_F(OpenMenus, KnowTheirLettersByPlaceOnKeyboardsWithOthers)
{
    EXPECT_EQ(Choose([&] {
                  screen.Key("Alt+F", "а");
                  screen.After(10).Key("X", "ч");
              }),
              Ids{212});
}

TEST_F(OpenMenus, AKeyThatIsHeldAlreadyOpensNone)
{
    EXPECT_EQ(Choose([&] {
                  screen.KeyDown(VK_CONTROL).KeyDown(VK_MENU).KeyDown(VK_SPACE, " ").KeyUp(VK_CONTROL);
                  screen.After(100).KeyDown(VK_SPACE, " ").After(100).Call([this] {
                      EXPECT_EQ(GetCapture(), nullptr);
                      EXPECT_EQ(GetTopWindow(nullptr), main);
                  });
                  screen.After(10).KeyUp(VK_SPACE).KeyUp(VK_MENU);
              }),
              Ids{});
}

TEST_F(OpenMenus, ShowWhatTheProgramMakesOfThem)
{
    answers[WM_INITMENU] = [&] {
        SetFocus(main);
        EnableMenuItem(bar, 200, MF_GRAYED);
        EnableMenuItem(bar, 203, MF_ENABLED);
    };
    EXPECT_EQ(Choose([&] { Keys({"Alt+F", "N", "C"}); }), Ids{203}) << "before they open";

    answers[WM_TIMER] = [&] {
        KillTimer(main, 1);
        InsertMenuA(bar, 212, 0, 206, "&Save");
    };
    SetTimer(main, 1, 1500, nullptr);
    EXPECT_EQ(Choose([&] {
                  Keys({"Alt+F"});
                  screen.After(1000).Key("S");
              }),
              Ids{206})
        << "while they are open";

    answers[WM_TIMER] = [&] {
        KillTimer(main, 1);
        DeleteMenu(bar, 206, MF_BYCOMMAND);
        DeleteMenu(bar, 212, MF_BYCOMMAND);
    };
    SetTimer(main, 1, 1500, nullptr);
    EXPECT_EQ(Choose([&] {
                  Keys({"Alt+F", "Up"});
                  screen.After(1000).Key("Right");
                  Keys({"Right", "P"});
              }),
              Ids{401})
        << "without the item that was selected";
}

TEST_F(OpenMenus, EndWithWhatTheyStandOn)
{
    const WindowHandle panel = Make("panel", WS_POPUP, {300, 300, 400, 400}, main);
    const struct {
        const char* what;
        std::function<void()> happens;
    } cases[] = {
        {"the submenu is destroyed", [&] { DeleteMenu(GetSubMenu(bar, 2), 1, MF_BYPOSITION); }},
        {"another window is active", [&] { SetActiveWindow(panel); }},
        {"another window takes the mouse", [&] { SetCapture(panel); }},
        {"the bar is another one", [&] { SetMenu(main, MakeBar()); }},
        {"the bar is destroyed", [&] { DestroyMenu(GetMenu(main)); }},
        {"the window is destroyed", [&] { DestroyWindow(main); }},
    };
    for (const auto& c : cases) {
        commands.clear();
        answers[WM_TIMER] = [&] {
            KillTimer(main, 1);
            c.happens();
        };
        SetTimer(main, 1, 1500, nullptr);
        screen.At(screen.Milliseconds() + 1000);
        Keys({"Alt+V", "T"});
        screen.After(1000).Key("Enter");
        RunUntilIdle();
        EXPECT_EQ(commands, Ids{}) << c.what;
        for (WindowHandle window = GetTopWindow(nullptr); window; window = GetWindow(window, GW_HWNDNEXT))
            EXPECT_TRUE(window == main || window == panel) << c.what;
        ReleaseCapture();
        SetActiveWindow(main);
    }
}

TEST_F(OpenMenus, EndWhenTheUserGoesToAnotherProgram)
{
    screen.After(10).Key("Alt+V");
    screen.After(10).Add({.kind = ScreenEvent::kDeactivated});
    answers[WM_TIMER] = [&] {
        KillTimer(main, 1);
        EXPECT_EQ(GetTopWindow(nullptr), main);
    };
    SetTimer(main, 1, 1000, nullptr);
    RunUntilIdle();

    screen.At(screen.Milliseconds()).Add({.kind = ScreenEvent::kActivated});
    EXPECT_EQ(Choose([&] {
                  screen.After(10).Key("F10");
                  screen.Add({.kind = ScreenEvent::kDeactivated}).Add({.kind = ScreenEvent::kActivated});
                  screen.Click(Title(3));
              }),
              Ids{100});
}

TEST_F(OpenMenus, GiveWayToTheDesktopsCloseButton)
{
    answers[WM_CLOSE] = [&] { EXPECT_EQ(GetTopWindow(nullptr), main); };
    screen.After(10).Key("Alt+V");
    screen.After(10).Add({.kind = ScreenEvent::kClose});
    RunUntilIdle();
    EXPECT_FALSE(IsWindow(main));
}

TEST_F(OpenMenus, AreClosedBeforeTheSessionEnds)
{
    bool wasAsked = false;
    answers[WM_QUERYENDSESSION] = [&] {
        wasAsked = true;
        EXPECT_EQ(GetTopWindow(nullptr), main);
    };
    screen.After(10).Key("Alt+V");
    screen.After(10).Add({.kind = ScreenEvent::kSessionEnds});
    RunUntilIdle();
    EXPECT_TRUE(wasAsked);
}

TEST_F(OpenMenus, HangFromABarOfAsManyLinesAsItNeeds)
{
    PixelRect before, after;
    GetClientRect(main, &before);
    for (uint32_t i = 0; i < 9; ++i)
        AppendMenuA(bar, 0, 900 + i, "A long text in the menu bar");
    DrawMenuBar(main);
    GetClientRect(main, &after);
    EXPECT_EQ(before.Height() - after.Height(), GetSystemMetrics(SM_CYMENU));
    EXPECT_EQ(Choose([&] { screen.Click(Title(12)); }), Ids{908});
}

TEST_F(OpenMenus, GiveWayToAPressElsewhere)
{
    const WindowHandle panel = Make("panel", WS_POPUP | WS_VISIBLE, {300, 300, 400, 400}, main);
    Told({});
    screen.Click(Title(0)).After(20).Click({350, 350});
    RunUntilIdle();
    EXPECT_EQ(Told({WM_LBUTTONDOWN, WM_LBUTTONUP}), (std::vector<std::string>{"panel LBUTTONDOWN", "panel LBUTTONUP"}));
    EXPECT_EQ(commands, Ids{});
    DestroyWindow(panel);
}

// A menu that pops up.

TEST_F(OpenMenus, PostTheCommandAndLeaveItToTheCaller)
{
    const MenuHandle menu = MakeMenu({{"One", 1}, {"Two", 2}});
    screen.After(50).Move({120, 110}).After(10).Press().Release();
    EXPECT_TRUE(TrackPopupMenu(menu, 100, 100, main, nullptr));
    WindowMessage message;
    ASSERT_TRUE(PeekMessageA(&message, main, WM_COMMAND, WM_COMMAND, PM_REMOVE));
    EXPECT_EQ(message.wParam, 1u);
    EXPECT_EQ(commands, Ids{});

    screen.After(50).Key("Esc");
    EXPECT_TRUE(TrackPopupMenu(menu, 100, 100, main, nullptr));
    EXPECT_FALSE(PeekMessageA(&message, main, WM_COMMAND, WM_COMMAND, PM_REMOVE));
    EXPECT_FALSE(TrackPopupMenu(nullptr, 100, 100, main, nullptr));
    DestroyMenu(menu);
}

TEST_F(OpenMenus, StayOpenAfterTheClickThatOpenedThem)
{
    const MenuHandle menu = MakeMenu({{"One", 1}, {"Two", 2}});
    answers[WM_LBUTTONDOWN] = [&] { TrackPopupMenu(menu, 300, 300, main, nullptr); };
    EXPECT_EQ(Choose([&] { screen.Click({300, 300}).After(50).Click({320, 310}); }), Ids{1}) << "under the pointer";
    EXPECT_EQ(Choose([&] { screen.Click({200, 200}).After(50).Click({320, 310}); }), Ids{1}) << "beside it";
    EXPECT_EQ(Choose([&] { screen.Drag({200, 200}, {320, 310}); }), Ids{1}) << "or in one go";
    DestroyMenu(menu);
}

TEST_F(OpenMenus, OpenFromACommandOfAMenu)
{
    const MenuHandle menu = MakeMenu({{"&One", 1}, {"&Two", 2}});
    answers[WM_COMMAND] = [&] {
        if (commands.back() == 401)
            TrackPopupMenu(menu, 300, 300, main, nullptr);
    };
    EXPECT_EQ(Choose([&] { Keys({"Alt+V", "P", "T"}); }), (Ids{401, 2}));
    DestroyMenu(menu);
}

TEST_F(OpenMenus, KeepClearAndOnTheScreen)
{
    const MenuHandle menu = MakeMenu({{"One", 1}, {"Two", 2}});
    const PixelSize size = LayOutMenu(menu, main).size;
    const int32_t right = 1024 - size.width, bottom = 768 - size.height;
    const struct {
        const char* what;
        PixelPoint at;
        PixelRect clear;
        PixelPoint placed;
    } cases[] = {
        {"room enough", {100, 100}, {}, {100, 100}},
        {"the screen ends", {1000, 760}, {}, {right, bottom}},
        {"above a box that it would cover", {100, 450}, {90, 480, 300, 500}, {100, 480 - size.height}},
        {"above at the lower edge", {100, 760}, {100, 740, 200, 768}, {100, 740 - size.height}},
        {"below at the upper edge", {100, 0}, {100, 0, 200, 20}, {100, 20}},
    };
    for (const auto& c : cases) {
        PixelRect frame;
        answers[WM_TIMER] = [&] {
            KillTimer(main, 1);
            GetWindowRect(GetTopWindow(nullptr), &frame);
        };
        SetTimer(main, 1, 100, nullptr);
        screen.At(screen.Milliseconds() + 200).Key("Esc");
        TrackPopupMenu(menu, c.at.x, c.at.y, main, &c.clear);
        EXPECT_EQ(frame.TopLeft(), c.placed) << c.what << ": " << frame.left << ", " << frame.top;
    }
    DestroyMenu(menu);
}

TEST_F(OpenMenus, LetTheirOwnerDraw)
{
    std::vector<std::string> drawn;
    const WindowHandle palette =
        Make("palette", WS_POPUP, {}, main,
             [&](WindowHandle, uint32_t message, WPARAM, LPARAM lParam) -> std::optional<LRESULT> {
                 if (message == WM_MEASUREITEM) {
                     auto* item = FromParam<MeasureItemRecord*>(lParam);
                     item->width = 24 - GetSystemMetrics(SM_CXMENUCHECK);
                     item->height = item->data == 'a' ? 20 : 30;
                     return true;
                 }
                 if (message == WM_DRAWITEM) {
                     const auto* item = FromParam<const DRAWITEMSTRUCT*>(lParam);
                     const PixelRect& rect = item->rect;
                     drawn.push_back(std::string(1, static_cast<char>(item->data)) + std::to_string(item->itemId) +
                                     (item->state & ODS_SELECTED ? " selected " : " ") + std::to_string(rect.left) +
                                     "," + std::to_string(rect.top) + " " + std::to_string(rect.Width()) + "x" +
                                     std::to_string(rect.Height()));
                     FillRect(item->dc, &rect, GetStockObject(BLACK_BRUSH));
                     return true;
                 }
                 return {};
             });
    const MenuHandle menu = CreatePopupMenu();
    AppendMenuA(menu, MF_OWNERDRAW, 1, reinterpret_cast<void*>('a'));
    AppendMenuA(menu, MF_OWNERDRAW | MF_MENUBREAK, 2, reinterpret_cast<void*>('b'));
    screen.After(10).Key("Down");
    screen.After(40).Key("Right");
    uint32_t pixel = 0;
    SetTimer(main, 1, 80, nullptr);
    answers[WM_TIMER] = [&] { pixel = screen.PixelAt({105, 105}); };
    screen.After(100).Key("Enter");
    EXPECT_TRUE(TrackPopupMenu(menu, 100, 100, palette, nullptr));
    WindowMessage message;
    EXPECT_TRUE(PeekMessageA(&message, palette, WM_COMMAND, WM_COMMAND, PM_REMOVE) && message.wParam == 2);
    EXPECT_EQ(drawn, (std::vector<std::string>{"a1 3,3 24x20", "b2 31,3 24x30", "a1 selected 3,3 24x20",
                                               "b2 31,3 24x30", "a1 3,3 24x20", "b2 selected 31,3 24x30"}));
    EXPECT_EQ(pixel & 0xFFFFFF, 0u);
    DestroyMenu(menu);
}

TEST_F(OpenMenus, BehindACaptionSendSystemCommands)
{
    Ids system;
    const WindowHandle palette = Make(
        "palette", WS_POPUP | WS_CAPTION | WS_SYSMENU | WS_VISIBLE, {300, 300, 400, 400}, main,
        [&](WindowHandle, uint32_t message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
            if (message == WM_SYSCOMMAND)
                system.push_back(static_cast<uint32_t>(wParam));
            return message == WM_SYSCOMMAND ? std::optional<LRESULT>(0) : std::nullopt;
        },
        WS_EX_TOOLWINDOW);
    const MenuHandle menu = GetSystemMenu(palette, false);
    EXPECT_EQ(Describe(menu), "&Move=61456 - &Close\tAlt+F4=61536");
    while (GetMenuItemCount(menu))
        RemoveMenu(menu, 0, MF_BYPOSITION);
    AppendMenuA(menu, 0, SC_CLOSE, "&Close");
    AppendMenuA(menu, 0, 0xE000, "Close &All");
    screen.After(10).Click({340, 308}, VK_RBUTTON);
    screen.After(10).Key("A");
    RunUntilIdle();
    EXPECT_EQ(system, Ids{0xE000});
    EXPECT_EQ(GetSystemMenu(palette, true), nullptr);
    EXPECT_EQ(GetMenuItemCount(GetSystemMenu(palette, false)), 3);
    DestroyWindow(palette);
}

TEST_F(OpenMenus, HoldTheMenuOfAMaximizedDocument)
{
    WindowHandle client = nullptr;
    DestroyWindow(main);
    main = MakeMain([&](WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam) -> std::optional<LRESULT> {
        return DefFrameProcA(window, client, message, wParam, lParam);
    });
    SetMenu(main, MakeBar());
    CLIENTCREATESTRUCT creation;
    client = CreateWindowExA(0, "MDICLIENT", "", WS_CHILD | WS_VISIBLE, 0, 0, 800, 600, main, 1, &creation);
    const auto open = [&] {
        MdiCreationRecord record;
        record.className = kClass;
        record.title = "document";
        const WPARAM document = SendMessageA(client, WM_MDICREATE, 0, AsParam(&record));
        SendMessageA(client, WM_MDIMAXIMIZE, document, 0);
        return FromParam<WindowHandle>(document);
    };
    Answer("document", [](WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam) {
        return DefMDIChildProcA(window, message, wParam, lParam);
    });

    const WindowHandle document = open();
    ASSERT_TRUE(IsZoomed(document));
    EXPECT_EQ(BarEntriesOf(main).size(), 5u);
    Choose([&] { Keys({"Alt+-", "R"}); });
    EXPECT_FALSE(IsZoomed(document));
    EXPECT_EQ(BarEntriesOf(main).size(), 4u);
    SendMessageA(client, WM_MDIMAXIMIZE, reinterpret_cast<WPARAM>(document), 0);
    Choose([&] { screen.Click(Title(0)).After(100).Click(Title(0)); });
    EXPECT_FALSE(IsWindow(document)) << "a double click closes it";
    DestroyWindow(main);
}
