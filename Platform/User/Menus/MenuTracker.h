#pragma once

#include "Platform/User/Menus/MenuBarEntries.h"
#include "Platform/User/Menus/MenuWindow.h"

#include <optional>

// Follows the user through a window's menu bar, or through one menu that pops up, until a command is chosen or the
// menus are left. With the mouse it is press, drag and release, or click after click; a press elsewhere closes the
// menus and still reaches what lies there.
class MenuTracker {
public:
    // Only one at a time. The owner has the mouse until Run is over, and hears that its menu is about to be used.
    MenuTracker(WindowHandle owner, MenuHandle menu);
    ~MenuTracker();
    MenuTracker(const MenuTracker&) = delete;
    void operator=(const MenuTracker&) = delete;

    static bool IsBusy();

    // How it begins; false when there is no such menu.
    bool PressBar(PixelPoint point);
    bool OpenBarByKey(uint8_t character); // 0: only marks the first entry
    bool PopUp(PixelPoint at, const PixelRect& keepClear);
    void AlsoTakeRightButton() { takesRightButton = true; }

    std::optional<uint32_t> Run(); // the command

private:
    // Menus lie on levels: the bar, then what is open from the outermost to the last, which has the keyboard.
    static constexpr int32_t kBar = -1, kOutside = -2;
    struct Spot {
        int32_t level = kOutside;
        int32_t item = kNoItem; // of the bar the entry's position
    };

    int32_t LastLevel() const { return static_cast<int32_t>(windows.size()) - 1; }
    OpenMenu* At(int32_t level) const; // null for the bar
    Spot SpotAt(PixelPoint point) const;
    bool IsOver();

    MenuHandle MenuOfEntry(int32_t position) const;
    void OpenEntry(int32_t position, bool byKey);
    void OpenLevel(MenuHandle menu, PixelPoint at, const PixelRect& keepClear, bool byKey);
    bool OpenSubmenu(int32_t level, bool byKey);
    void CloseBeyond(int32_t level);
    void Choose(const MenuItem* item);
    void Use(Spot spot, bool byKey);

    bool Take(const WindowMessage& message);
    bool IsForOthers(const WindowMessage& message) const;
    void TakeMouse(const WindowMessage& message);
    void FollowPointer(PixelPoint point);
    void Press(const WindowMessage& message);
    void Release(PixelPoint point);
    void SettleSubmenu(int32_t level);

    void TakeKey(const WindowMessage& message);
    void Step(int32_t by);
    void GoSideways(int32_t by);
    void GoAlongBar(int32_t by);
    void GoBack();
    std::vector<int32_t> ItemsFor(char character) const;
    void TakeCharacter(char character);
    void TakeLetter(const WindowMessage& message);

    const WindowHandle owner;
    const MenuHandle menu;
    WindowHandle active = nullptr;
    std::vector<WindowHandle> windows; // of the open menus
    bool hasBar = false;
    bool takesRightButton = false;
    int32_t entry = kNoBarEntry; // of the bar, at which the user is
    bool opensEntries = false;   // as the user moves along the bar

    PixelPoint lastPoint;
    bool isHeld = false;          // a button went down on the menus
    bool hasEntered = false;      // the pointer has been on the menus since the button went down
    bool closesOnRelease = false; // the press was on the entry whose menu is open
    uint32_t entryOpened = 0;     // when

    bool isOver = false;
    std::optional<uint32_t> chosen;
};
