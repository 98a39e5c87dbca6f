#include "App/Shell/MainApplication.h"

#include "App/Dialog/Objects/ObjectsPalette.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/Keyboard.h"
#include "App/Framework/Windows/PaletteFrame.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "Platform/User/User.h"
#include "Resources/MenuCommandId.h"

namespace {

constexpr std::string_view kMenuAccessKeys = "FEOVRWHD ";
constexpr std::string_view kFieldShortcuts = "XCVAZ"; // with Ctrl

bool IsPress(const WindowMessage& message)
{
    return message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN;
}

bool IsKeyMessage(const WindowMessage& message)
{
    return IsPress(message) || message.message == WM_KEYUP || message.message == WM_SYSKEYUP;
}

bool IsPressOf(const WindowMessage& message, WPARAM key)
{
    return IsPress(message) && message.wParam == key;
}

bool IsPressOfAny(const WindowMessage& message, std::string_view keys)
{
    return IsPress(message) && keys.find(static_cast<char>(message.wParam)) != std::string_view::npos;
}

bool IsAltAlone()
{
    return WasKeyDown(VK_MENU) && !WasKeyDown(VK_CONTROL);
}

bool IsRepeated(const WindowMessage& message)
{
    return message.lParam & kKeyWasDown;
}

// A key that is held already has begun as something else: Space as a tool.
bool OpensMenu(const WindowMessage& message)
{
    return IsAltAlone() && IsPressOfAny(message, kMenuAccessKeys) && !IsRepeated(message);
}

bool IsInPalette(WindowHandle window)
{
    return IsPaletteWindow(window) || IsPaletteWindow(GetParent(window));
}

bool IsInViewBar(WindowHandle window)
{
    const ViewWindow* const view = AsViewWindow(application->currentWindow);
    const Dialog* const bar = view ? view->GetViewBar() : nullptr;
    return bar && (window == bar->handle || IsChild(bar->handle, window));
}

bool IsTextOpen()
{
    const ViewWindow* const view = AsViewWindow(application->currentWindow);
    return view && view->IsEditingText();
}

bool IsTypingText()
{
    return IsTextOpen() && AsViewWindow(application->currentWindow)->HasFocus();
}

// A menu takes the release of the Alt that has opened it, so the view would keep the tool that Alt stands for.
void DropTemporaryTool()
{
    if (ViewWindow* const view = AsViewWindow(application->currentWindow))
        view->UpdateTemporaryTool(0, 0, 0);
    application->ShowToolName(Application::kCurrentToolName);
}

void GoOnTyping(WindowHandle field)
{
    if (IsWindowVisible(field))
        SetFocus(field);
    else
        ObjectsPalette::GoOnRenaming(field);
}

// Only in an open text does it differ from Backspace.
KeyCharacter CharacterOfDelete()
{
    return IsTextOpen() ? kDeleteKey : kBackspaceKey;
}

// Outside their fields, palettes and bars leave deleting to the view.
bool DeleteInView(const WindowMessage& message)
{
    if ((!IsPressOf(message, VK_DELETE) && !IsPressOf(message, VK_BACK)) || IsEditControl(message.window) ||
        (!IsInPalette(message.window) && !IsInViewBar(message.window)))
        return false;
    const uint8_t character = message.wParam == VK_DELETE ? CharacterOfDelete() : kBackspaceKey;
    SendMessageA(currentViewHandle, WM_CHAR, character, message.lParam);
    return true;
}

// Keys without a character get one when they are for the view. True when nobody else is to see the key.
bool TypeInView(const WindowMessage& message)
{
    const bool isForView =
        currentViewHandle && (message.window == currentViewHandle || message.window == GetParent(currentViewHandle));
    bool eat = false;
    // In a text, Alt with an arrow changes the tracking.
    const bool isTyped = message.message == WM_KEYDOWN || (IsPress(message) && IsTypingText());
    uint8_t character = isTyped ? TranslateKey(message.wParam, message.lParam, eat, false) : 0;
    if (character == kBackspaceKey) // of Delete: Backspace comes with its own
        character = CharacterOfDelete();
    if (!isForView || character == 0)
        return false;
    PostMessageA(currentViewHandle, WM_CHAR, character, message.lParam);
    return eat;
}

} // namespace

void MainApplication::Run()
{
    for (WindowMessage message; GetMessageA(&message, nullptr, 0, 0);)
        HandleMessage(message);
}

void MainApplication::HandleMessage(WindowMessage& message)
{
    Dispatch(message);
    OpenWaitingFiles();
}

void MainApplication::Dispatch(WindowMessage& message)
{
    const bool isKey = IsKeyMessage(message);
    if (isKey && FilterKey(message))
        return;
    const bool isAltGr = isKey ? IsAltGrKey(message.wParam, message.lParam) : AltGrDown;
    if (!isAltGr && PreTranslateMessage(message))
        return;
    TranslateMessage(&message);
    DispatchMessageA(&message);
}

bool MainApplication::FilterKey(const WindowMessage& message)
{
    if (!IsPress(message) && !(WasKeyDown(VK_CONTROL) && WasKeyDown(VK_MENU)))
        AltGrDown = false;
    if (DoFrameKey(message) || DeleteInView(message) || TypeInView(message))
        return true;

    // The view follows the keys with its temporary tool, whoever has the focus.
    const bool wasAltGrDown = AltGrDown;
    if (currentViewHandle)
        SendMessageA(currentViewHandle, message.message, message.wParam, message.lParam);
    if (AltGrDown && !wasAltGrDown)
        DropTemporaryTool(); // that of the Ctrl with which AltGr begins
    // Alt belongs to the tools, and must not open the menu bar.
    return message.wParam == VK_MENU || (IsAltAlone() && message.wParam != VK_TAB && message.wParam != VK_F4);
}

// The keys that mean the same wherever the focus is.
bool MainApplication::DoFrameKey(const WindowMessage& message)
{
    if (OpensMenu(message)) {
        DropTemporaryTool();
        SetActiveWindow(frameWindow);
        SendMessageA(frameWindow, WM_SYSCHAR, message.wParam, message.lParam);
    } else if (IsAltAlone() && IsPressOf(message, VK_F4) && !IsInPalette(message.window)) {
        SendMessageA(frameWindow, WM_SYSCOMMAND, SC_CLOSE, 0);
    } else if (WasKeyDown(VK_SHIFT) && IsPressOf(message, VK_F1)) {
        EnterHelpMode();
    } else if (helpMode && IsPressOf(message, VK_ESCAPE)) {
        LeaveHelpMode();
    } else if (WasKeyDown(VK_CONTROL) && IsPressOf(message, VK_TAB)) {
        if (!IsRepeated(message))
            SendMessageA(frameWindow, WM_COMMAND, kMenuToggleSelectionTool, 0);
    } else if (!WasKeyDown(VK_MENU) && IsPressOf(message, VK_TAB) && !IsInPalette(message.window) && !IsTypingText()) {
        if (!IsRepeated(message))
            TogglePalettes();
    } else {
        return false;
    }
    return true;
}

bool MainApplication::PreTranslateMessage(const WindowMessage& message)
{
    return TranslateShortcut(message) || (infoBar && IsDialogMessageA(infoBar->handle, &message)) ||
           IsPaletteDialogMessage(message);
}

bool MainApplication::TranslateShortcut(const WindowMessage& message)
{
    if (message.message < WM_KEYFIRST || message.message > WM_KEYLAST)
        return false;
    const auto translate = [&] {
        return TranslateMDISysAccel(mdiClient, &message) || TranslateAcceleratorA(frameWindow, accelerators, &message);
    };
    const WindowHandle active = GetActiveWindow();
    if (!IsPaletteWindow(active))
        return translate();
    if (WasKeyDown(VK_CONTROL) && IsPressOfAny(message, kFieldShortcuts) && IsEditControl(message.window))
        return false;

    const auto activate = [](WindowHandle window) {
        const ActivationGuard guard; // not for longer: the shortcut may open a dialog
        SetActiveWindow(window);
    };
    const Window* const document = currentWindow;
    activate(frameWindow);
    const bool isDone = translate();
    if (!isDone)
        activate(active);
    else if (IsEditControl(message.window) && currentWindow == document &&
             (GetActiveWindow() == frameWindow || IsPaletteWindow(GetFocus())))
        GoOnTyping(message.window); // unless the shortcut has led to another document or field
    return isDone;
}
