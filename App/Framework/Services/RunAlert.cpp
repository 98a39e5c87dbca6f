#include "App/Framework/Services/Alerts.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Controls/StaticControl.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/PlaceWindow.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/Window.h"
#include "App/System/Scratch.h"
#include "Platform/Gdi/Gdi.h"
#include "Platform/Kernel/Modules/Resources.h"
#include "Platform/User/User.h"

namespace {

struct AlertRequest {
    const std::string& text;
    int focusButton;
};

bool IsTextItem(WindowHandle item)
{
    const uint32_t type = StyleOf(item) & SS_TYPEMASK;
    return IsOfClass(item, "static") &&
           (type == SS_LEFT || type == SS_CENTER || type == SS_RIGHT || type == SS_LEFTNOWORDWRAP);
}

void ShowText(WindowHandle alert, const std::string& text)
{
    WindowHandle item = GetTopWindow(alert);
    while (item && !IsTextItem(item))
        item = GetWindow(item, GW_HWNDNEXT);
    const std::string format = TextOf(item);
    SetWindowTextA(item, (format.empty() ? text : FillInText(format, {text})).c_str());
}

WindowProcedure systemStaticProc = nullptr;

// A simple static whose text is a number shows that icon or bitmap.
LRESULT AlertStaticProc(WindowHandle item, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_PAINT && PaintStaticByStyle(item))
        return 0;
    return CallWindowProcA(systemStaticProc, item, message, wParam, lParam);
}

void ShowPictures(WindowHandle alert)
{
    for (WindowHandle item = GetTopWindow(alert); item; item = GetWindow(item, GW_HWNDNEXT))
        if (IsOfClass(item, "static") && (StyleOf(item) & SS_TYPEMASK) == SS_SIMPLE)
            systemStaticProc = FromParam<WindowProcedure>(SetWindowLongA(item, GWL_WNDPROC, AsParam(AlertStaticProc)));
}

// Answers whether the system is to choose the focus.
bool SetUp(WindowHandle alert, const AlertRequest& request)
{
    ShowText(alert, request.text);
    ShowPictures(alert);
    MessageBeep0();
    PlaceWindow(alert, 0, 0);
    currentAlertWindow = alert;

    const WindowHandle button = GetDlgItem(alert, request.focusButton);
    if (button)
        SetFocus(button);
    return !button;
}

intptr_t AlertProc(WindowHandle alert, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_INITDIALOG:
        return SetUp(alert, *FromParam<const AlertRequest*>(lParam));
    case WM_COMMAND:
        if (HighWord(wParam) == BN_CLICKED && IsOfClass(FromParam<WindowHandle>(lParam), "button"))
            EndDialog(alert, LowWord(wParam));
        else if (wParam == IDCANCEL) // Esc, where there is no such button
            EndDialog(alert, kAlertClosed);
        return 0;
    case WM_CTLCOLORBTN:
    case WM_CTLCOLORDLG:
    case WM_CTLCOLORSTATIC:
        if (FontHandle font; IsJapaneseSystem() && GetUIFont(kTextFont, font))
            SelectObject(FromParam<DeviceContext>(wParam), font);
        return AnswerControlColors(message, wParam, lParam);
    case WM_CLOSE:
        return EndDialog(alert, kAlertClosed);
    default:
        return 0;
    }
}

} // namespace

WindowHandle AlertOwner()
{
    const WindowHandle foreground = GetActiveWindow();
    const Window* const window = application->FindWindow(foreground);
    if (window && !window->autoHide)
        return foreground;
    return application->frameWindow ? GetTopWindow(application->frameWindow) : nullptr;
}

int RunAlert(uint16_t templateId, const std::string& text, int focusButton)
{
    const ModuleHandle resources = application->resourceModule;
    const void* const layout = LockResource(LoadResource(resources, FindResourceA(resources, templateId, RT_DIALOG)));
    if (!layout)
        return kAlertCancel;

    const ScratchSuspension lasting; // other windows paint meanwhile, and keep what they allocate
    const WindowHandle owner = IsIconic(application->frameWindow) ? GetDesktopWindow() : AlertOwner();
    const WindowHandle outerAlert = currentAlertWindow;
    const AlertRequest request{text, focusButton};
    const intptr_t button = DialogBoxIndirectParamA(layout, owner, AlertProc, AsParam(&request));
    currentAlertWindow = outerAlert;
    return button < 0 ? kAlertCancel : static_cast<int>(button);
}
