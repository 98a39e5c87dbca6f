/*
 * Ties an object to one window of the platform and turns its messages into virtual calls. Create
 * passes the object along with the request; ClassProc stores it in the window's extra bytes during
 * WM_NCCREATE and from then on sends the messages to WindowProc. What WindowProc doesn't finish
 * goes on to the default procedure. The window class goes through classUse, which the constructor
 * and the destructor use as a pair. The other methods keep the focus, activation and visibility
 * flags, and pass menu commands to methods that derived classes override.
 */
#include "App/Framework/Windows/Window.h"

#include "App/Art/Command.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/PaletteFrame.h"
#include "App/Framework/Windows/WindowClassUse.h"
#include "Platform/User/User.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"

#include <utility>

namespace {

constexpr char kClassName[] = "SkerrowDocument";
// Two words of four bytes: the object's pointer, then the word behind kMsgGetUserLong and
// kMsgSetUserLong.
constexpr int32_t kObjectLong = 0, kUserLong = 4, kExtraBytes = 8;

WindowClassUse classUse;

LRESULT ClassProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_NCCREATE) {
        auto* const created = static_cast<Window*>(FromParam<const CreationRecord*>(lParam)->parameter);
        // Set here and not only in Create, so that handlers called before CreateWindowExA returns
        // already have the handle. Messages that come before WM_NCCREATE find a null pointer and
        // are answered 0.
        created->handle = window;
        SetWindowLongA(window, kObjectLong, AsParam(created));
    }
    auto* const object = FromParam<Window*>(GetWindowLongA(window, kObjectLong));
    return object ? object->WindowProc(window, message, wParam, lParam) : 0;
}

} // namespace

Window::Window(Application* owner, WindowKindCode kindCode) : owner(owner), kindCode(kindCode)
{
    classUse.Add({.name = kClassName,
                  .style = CS_HREDRAW | CS_VREDRAW,
                  .procedure = ClassProc,
                  .extraBytes = kExtraBytes,
                  .cursor = LoadCursorA(nullptr, IDC_ARROW),
                  .background = GetSysColorBrush(COLOR_BTNFACE)});
}

Window::~Window()
{
    // The handle is cleared before DestroyWindow runs, so the messages that it sends find an
    // object without a window; by now they reach only this class's own methods, as the derived
    // part is gone. The class use is given up after that, because a class can't be unregistered
    // while a window of it exists.
    if (handle)
        DestroyWindow(std::exchange(handle, nullptr));
    classUse.Remove();
    if (owner->currentWindow == this)
        owner->currentWindow = nullptr;
    if (owner->focusWindow == this)
        owner->focusWindow = nullptr;
}

bool Window::Create(WindowHandle)
{
    handle = CreateWindowExA(0, kClassName, "", WS_POPUP | WS_VISIBLE | WS_CAPTION | WS_SYSMENU, CW_USEDEFAULT,
                             CW_USEDEFAULT, CW_USEDEFAULT, CW_USEDEFAULT, owner->frameWindow, nullptr, this);
    // A false from OnCreate leaves the window standing, and the destructor takes it down.
    return handle && OnCreate();
}

LRESULT Window::WindowProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    // A break lets the default procedure see the message too, a return doesn't. WM_CLOSE must
    // return, because the default would destroy the window itself.
    switch (message) {
    case WM_PAINT:
        PaintWindow(window);
        return 0;
    case WM_MOVE:
        OnMove();
        break;
    case WM_SIZE:
        OnSize(LowWord(lParam), HighWord(lParam));
        break;
    case WM_CLOSE:
        owner->CloseWindow(this);
        return 0;
    case WM_DISPLAYCHANGE:
        KeepOnScreenAfterDisplayChange(LowWord(lParam), HighWord(lParam));
        return 0;
    case WM_EXITSIZEMOVE:
        KeepOnScreenAfterMove();
        return 0;
    case WM_MOUSEMOVE:
        if (ShowHelpCursor())
            return 0;
        break;
    case WM_LBUTTONDOWN:
        MouseDown(MouseDownEvent(wParam, lParam));
        return 0;
    case kMsgGetUserLong:
        return GetWindowLongA(window, kUserLong);
    case kMsgSetUserLong:
        return SetWindowLongA(window, kUserLong, lParam);
    case kMsgSetupWindowMenu:
    case kMsgWindowMenuCommand:
    case kMsgGetWindowObject:
        return AnswerFrameworkMessage(message, wParam);
    }
    return PaletteDefProc(DefWindowProcA, window, message, wParam, lParam);
}

LRESULT Window::AnswerFrameworkMessage(uint32_t message, WPARAM wParam)
{
    if (message == kMsgSetupWindowMenu) {
        Menu menu(FromParam<MenuHandle>(wParam));
        SetupWindowMenu(menu);
    } else if (message == kMsgWindowMenuCommand) {
        return DoWindowMenuCommand(static_cast<int16_t>(wParam));
    }
    return message == kMsgGetWindowObject ? AsParam(this) : 0;
}

void Window::PaintWindow(WindowHandle window)
{
    PaintRecord paint;
    // BeginPaint marks the area as drawn; without it WM_PAINT would keep coming.
    BeginPaint(window, &paint);
    Paint(ToIntRect(paint.rect), paint);
    EndPaint(window, &paint);
}

void Window::SetTitle(const std::string& text)
{
    if (!handle)
        return;
    SetWindowTextA(handle, text.c_str());
    owner->OnWindowRenamed(this);
}

std::string Window::GetTitle() const
{
    return TextOf(handle);
}

RgbaColor Window::GetSelectionColor()
{
    const GdiColor color = GetSysColor(COLOR_HIGHLIGHT);
    return {RedOf(color), GreenOf(color), BlueOf(color), 0};
}

int32_t Window::GetScrollBarHeight()
{
    return GetSystemMetrics(SM_CYHSCROLL);
}

void Window::Show()
{
    ShowWindow(handle, SW_SHOWNA);
    TakeFocus();
}

void Window::Hide()
{
    LoseFocus();
    ShowWindow(handle, SW_HIDE);
}

bool Window::IsVisible() const
{
    return IsWindowVisible(handle);
}

bool Window::HideForApp()
{
    const bool wasVisible = IsVisible();
    if (wasVisible && autoHide) {
        // The mark lets RestoreForApp show just the windows that were hidden here, not those that
        // were hidden already.
        hiddenForApp = true;
        Hide();
    }
    return wasVisible;
}

void Window::RestoreForApp()
{
    // The exchange comes first, so the mark is cleared even when the window isn't shown.
    if (std::exchange(hiddenForApp, false) && autoHide && !IsVisible())
        SetWindowPos(handle, nullptr, 0, 0, 0, 0,
                     SWP_NOSIZE | SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_SHOWWINDOW);
}

bool Window::TakeFocus()
{
    if (handle)
        SetFocus(handle);
    hasFocus = true;
    return true;
}

bool Window::LoseFocus()
{
    hasFocus = false;
    return true;
}

void Window::Activate(const EventRecord&)
{
    owner->currentWindow = this;
    if (!handle)
        return;
    // OnActivateChange still sees the old value of active, OnActivate the new one. Deactivate
    // keeps the same order.
    OnActivateChange();
    active = true;
    OnActivate();
}

void Window::Deactivate(const EventRecord&)
{
    if (!handle)
        return;
    OnActivateChange();
    active = false;
    OnDeactivate();
}

void Window::Select()
{
    if (!handle)
        return;
    SetActiveWindow(handle);
    TakeFocus();
}

int Window::DoCommand(Command* command)
{
    // There is no undo list at this level: the command belongs to the window once it is handed
    // over, and is deleted without being run.
    delete command;
    return 0;
}

void Window::CommandDone(Command& command)
{
    if (command.SelectionChanged())
        SelectionChanged(owner->currentWindow);
}

bool Window::DoMenuCommand(int16_t id)
{
    if (id != kMenuSave && id != kMenuSaveAs && id != kMenuClear && id != kMenuSelectAll)
        return false;
    // In help mode the item is explained instead of carried out, and still counts as handled.
    if (owner->ExplainInHelpMode(kCommandTopicBase + id))
        return true;

    if (id == kMenuSave)
        Save();
    else if (id == kMenuSaveAs)
        SaveAs();
    else if (Command* const command = id == kMenuClear ? NewClearCommand() : NewSelectAllCommand())
        DoCommand(command);
    return true;
}

void Window::EnableMenuCommands(Menu& menu)
{
    menu.EnableItem(kMenuClose, CanClose());
    menu.EnableItem(kMenuSave, IsChanged());
    menu.EnableItem(kMenuSaveAs, CanSaveAs());
    menu.EnableItem(kMenuUndo, CanUndo());
    menu.EnableItem(kMenuSelectAll, CanSelectAll());
    const bool hasSelection = HasSelection();
    for (const uint16_t command : {kMenuCut, kMenuCopy, kMenuClear})
        menu.EnableItem(command, hasSelection);
}
