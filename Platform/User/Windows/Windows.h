#pragma once

#include "Platform/Gdi/GdiObjects.h"
#include "Platform/User/Messages.h"

#include <cstddef>

// Windows form a tree. Top-level ones lie on the desktop window; an owned one stays above its owner and goes with it.
// The program's main window, the first top-level one without an owner that has a frame to size and is no popup, takes
// the place of the native window: the desktop draws its caption and border, and its client area with the menu bar above
// is all that the program knows as the screen. Handles of destroyed windows are never used again: every call takes them
// and fails.
using WindowHandle = struct WindowTag*;
using MenuHandle = struct MenuTag*;
using WindowProcedure = LRESULT (*)(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam);

// Classes.
constexpr uint32_t CS_VREDRAW = 0x1, CS_HREDRAW = 0x2; // a new size paints the whole window
constexpr uint32_t CS_DBLCLKS = 0x8;                   // wants ...DBLCLK in place of the second press
constexpr int kDialogClass = 0x8002;                   // the system's dialog class, to be copied
struct WindowClass {
    const char* name = nullptr; // matched without regard to case
    uint32_t style = 0;
    WindowProcedure procedure = nullptr;
    int32_t extraBytes = 0;
    IconHandle icon = nullptr;
    CursorHandle cursor = nullptr;    // null: the class sets its own
    BrushHandle background = nullptr; // null: the class erases its own
};
bool RegisterClassA(const WindowClass* windowClass); // false when the name is taken
bool UnregisterClassA(const char* name);             // false while it has windows
bool GetClassInfoA(NameOrNumber name, WindowClass* windowClass);

// Styles. The low 16 bits belong to the class.
constexpr uint32_t WS_OVERLAPPED = 0, WS_POPUP = 0x80000000, WS_CHILD = 0x40000000, WS_MINIMIZE = 0x20000000,
                   WS_VISIBLE = 0x10000000, WS_DISABLED = 0x08000000, WS_CLIPSIBLINGS = 0x04000000,
                   WS_CLIPCHILDREN = 0x02000000, WS_MAXIMIZE = 0x01000000, WS_BORDER = 0x00800000,
                   WS_DLGFRAME = 0x00400000, WS_CAPTION = WS_BORDER | WS_DLGFRAME, WS_VSCROLL = 0x00200000,
                   WS_HSCROLL = 0x00100000, WS_SYSMENU = 0x00080000, WS_THICKFRAME = 0x00040000;
// For top-level windows with a caption; for controls, the same bits begin a group and stop the Tab key.
constexpr uint32_t WS_MINIMIZEBOX = 0x00020000, WS_MAXIMIZEBOX = 0x00010000, WS_GROUP = 0x00020000,
                   WS_TABSTOP = 0x00010000;
constexpr uint32_t WS_OVERLAPPEDWINDOW =
    WS_OVERLAPPED | WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_MINIMIZEBOX | WS_MAXIMIZEBOX;
constexpr uint32_t WS_EX_DLGMODALFRAME = 0x1, WS_EX_TOPMOST = 0x8, WS_EX_MDICHILD = 0x40,
                   WS_EX_TOOLWINDOW = 0x80, // a palette: a small caption with a close box
    WS_EX_WINDOWEDGE = 0x100, WS_EX_CLIENTEDGE = 0x200;

constexpr int32_t CW_USEDEFAULT = INT32_MIN;

// A menu for top-level windows, an id for children.
class MenuOrId {
public:
    MenuOrId(MenuHandle menu) : value(reinterpret_cast<intptr_t>(menu)) {}
    MenuOrId(std::nullptr_t) : value(0) {}
    MenuOrId(int id) : value(id) {}

    MenuHandle Menu() const { return reinterpret_cast<MenuHandle>(value); }
    int32_t Id() const { return static_cast<int32_t>(value); }

private:
    intptr_t value;
};

struct CreationRecord {
    void* parameter = nullptr; // for an MDI child the MdiCreationRecord
    const char* className = nullptr;
    const char* title = nullptr;
    uint32_t style = 0, exStyle = 0;
    int32_t x = 0, y = 0, width = 0, height = 0;
    WindowHandle parent = nullptr;
    MenuOrId menu = nullptr;
};

// WM_NCCREATE, WM_NCCALCSIZE, WM_CREATE, WM_SIZE, WM_MOVE, and when it is visible WM_SHOWWINDOW and activation.
// `parent` is the owner of a window without WS_CHILD. Null when a message refuses.
WindowHandle CreateWindowExA(uint32_t exStyle, NameOrNumber className, const char* title, uint32_t style, int32_t x,
                             int32_t y, int32_t width, int32_t height, WindowHandle parent, MenuOrId menu,
                             void* parameter);
// Owned windows first; then WM_DESTROY from the window down, WM_NCDESTROY from the leaves up.
bool DestroyWindow(WindowHandle window);
bool IsWindow(WindowHandle window);

// Show and place.
constexpr int32_t SW_HIDE = 0, SW_SHOWNORMAL = 1, SW_SHOWMINIMIZED = 2, SW_SHOWMAXIMIZED = 3, SW_SHOW = 5,
                  SW_MINIMIZE = 6, SW_SHOWNA = 8, SW_RESTORE = 9;
bool ShowWindow(WindowHandle window, int32_t command); // true when it was visible before
bool IsWindowVisible(WindowHandle window);             // with all its parents
bool IsIconic(WindowHandle window);
bool IsZoomed(WindowHandle window);
bool EnableWindow(WindowHandle window, bool enable); // true when it was disabled before
bool IsWindowEnabled(WindowHandle window);
// What shows is always painted, whatever `repaint` says.
bool MoveWindow(WindowHandle window, int32_t x, int32_t y, int32_t width, int32_t height, bool repaint);
constexpr uint32_t SWP_NOSIZE = 0x1, SWP_NOMOVE = 0x2, SWP_NOZORDER = 0x4, SWP_NOACTIVATE = 0x10,
                   SWP_FRAMECHANGED = 0x20, // asks for the client area again
    SWP_SHOWWINDOW = 0x40;
inline const WindowHandle HWND_TOP = nullptr;
extern const WindowHandle HWND_BOTTOM;
bool SetWindowPos(WindowHandle window, WindowHandle above, int32_t x, int32_t y, int32_t width, int32_t height,
                  uint32_t flags);
bool BringWindowToTop(WindowHandle window);
bool GetWindowRect(WindowHandle window, PixelRect* rect); // on the screen
bool GetClientRect(WindowHandle window, PixelRect* rect); // its top left is (0, 0)
bool ClientToScreen(WindowHandle window, PixelPoint* point);
bool ScreenToClient(WindowHandle window, PixelPoint* point);
WindowHandle WindowFromPoint(PixelPoint point); // the innermost one there that takes the mouse

// The tree.
WindowHandle GetDesktopWindow();
WindowHandle GetParent(WindowHandle window);            // of a child its parent, of others the owner
bool IsChild(WindowHandle parent, WindowHandle window); // at any depth
WindowHandle GetTopWindow(WindowHandle parent);         // null: of the desktop
constexpr uint32_t GW_HWNDFIRST = 0, GW_HWNDNEXT = 2, GW_HWNDPREV = 3, GW_CHILD = 5;
WindowHandle GetWindow(WindowHandle window, uint32_t relation); // siblings from the topmost down
// A top-level window of that class and title (null: any), in this program or in another running instance of it. What
// the other instance takes: SetForegroundWindow, ShowWindow, SendMessageA and IsWindow.
WindowHandle FindWindowA(const char* className, const char* title);

// What a window keeps. Extra bytes from offset 0 on, each holding a whole 64-bit value; GWL_... are below 0.
constexpr int32_t GWL_WNDPROC = -4, GWL_ID = -12, GWL_STYLE = -16, GWL_EXSTYLE = -20;
intptr_t GetWindowLongA(WindowHandle window, int32_t offset);
intptr_t SetWindowLongA(WindowHandle window, int32_t offset, intptr_t value); // the value before
bool SetWindowTextA(WindowHandle window, const char* text);
int32_t GetWindowTextA(WindowHandle window, char* buffer, int32_t size);
int32_t GetClassNameA(WindowHandle window, char* buffer, int32_t size);
bool SetPropA(WindowHandle window, const char* name, void* value);
void* GetPropA(WindowHandle window, const char* name);
void* RemovePropA(WindowHandle window, const char* name);

// Procedures.
LRESULT DefWindowProcA(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam);
LRESULT CallWindowProcA(WindowProcedure procedure, WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam);

// Activation moves only the activation. The focus follows when the window is still the active one at the next
// GetMessageA, so that going to another window and back within one message costs nothing and leaves no field.
WindowHandle SetActiveWindow(WindowHandle window); // the one before; null when it is disabled
WindowHandle GetActiveWindow();                    // null while another program is active
WindowHandle SetFocus(WindowHandle window);        // activates its top-level window first; the one before
WindowHandle GetFocus();
bool SetForegroundWindow(WindowHandle window); // brings the program to the front as well

// Painting. The context of BeginPaint is clipped to what waits to be painted, which then counts as painted; it has been
// erased with the class's brush unless `erase` says that this is left to do.
struct PaintRecord {
    DeviceContext dc = nullptr; // first: drawing ports read it there
    bool erase = false;
    PixelRect rect;
};
DeviceContext BeginPaint(WindowHandle window, PaintRecord* paint);
bool EndPaint(WindowHandle window, const PaintRecord* paint);
bool InvalidateRect(WindowHandle window, const PixelRect* rect, bool erase); // null: all of it
bool InvalidateRgn(WindowHandle window, RegionHandle region, bool erase);
bool ValidateRect(WindowHandle window, const PixelRect* rect);
bool ValidateRgn(WindowHandle window, RegionHandle region);
bool GetUpdateRgn(WindowHandle window, RegionHandle region); // whether anything waits
bool UpdateWindow(WindowHandle window); // WM_PAINT now, also for its children, when something waits

DeviceContext GetDC(WindowHandle window); // its client area; null: the screen, only to ask and to be compatible with
DeviceContext GetWindowDC(WindowHandle window); // with its frame
bool ReleaseDC(WindowHandle window, DeviceContext dc);

// Documents in a frame.
constexpr uint32_t MDIS_ALLCHILDSTYLES = 0x1; // a client style: children have exactly the styles they ask for
struct CLIENTCREATESTRUCT {
    MenuHandle windowMenu = nullptr; // would list the children
    uint32_t firstChildId = 0;
};
struct MdiCreationRecord {
    const char* className = nullptr;
    const char* title = nullptr;
    int32_t x = CW_USEDEFAULT, y = CW_USEDEFAULT, width = CW_USEDEFAULT, height = CW_USEDEFAULT;
    uint32_t style = 0;
    void* parameter = nullptr;
};
LRESULT DefFrameProcA(WindowHandle frame, WindowHandle client, uint32_t message, WPARAM wParam, LPARAM lParam);
LRESULT DefMDIChildProcA(WindowHandle child, uint32_t message, WPARAM wParam, LPARAM lParam);
bool TranslateMDISysAccel(WindowHandle client, const struct WindowMessage* message);
