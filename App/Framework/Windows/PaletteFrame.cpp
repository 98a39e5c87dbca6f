/*
 * Makes the main frame and its palettes look active or inactive together, though the system
 * activates one window at a time. PaletteDefProc and FrameDefProc stand before the default
 * procedures and answer activation and caption painting themselves, so that a switch within the
 * group changes no caption. The list paletteChain, filled at WM_NCCREATE and cleared at
 * WM_NCDESTROY, serves the calls that reach all palettes. Where newShell is set the system paints
 * the small captions; otherwise DrawnCaptionProc does.
 */
#include "App/Framework/Windows/PaletteFrame.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Drawing/OwnedGdiObject.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/DrawnCaption.h"
#include "App/Framework/Windows/Window.h"
#include "Platform/Gdi/Regions.h"
#include "Platform/User/User.h"
#include "Resources/StringIds.h"

#include <vector>

namespace {

std::vector<WindowHandle> paletteChain; // the newest first

// A copy, since what a palette is told may close it.
std::vector<WindowHandle> Palettes()
{
    std::erase_if(paletteChain, [](WindowHandle palette) { return !IsWindow(palette); });
    return paletteChain;
}

bool IsModalWindow(WindowHandle window)
{
    const Window* const listed = application->FindWindow(window);
    // Without the test for null, no window at all would match a currentAlertWindow that is null.
    return window && (window == currentAlertWindow || (listed && listed->modal));
}

// Calls `paint` with the region of WM_NCPAINT, where 0 stands for the whole window.
template<class Paint>
LRESULT WithFrameRegion(WindowHandle window, WPARAM region, Paint paint)
{
    const PixelRect rect = WindowRectOf(window);
    // WM_NCPAINT takes its region in screen coordinates, as this rectangle is. The object must
    // live until `paint` has returned.
    const OwnedGdiObject whole(region ? nullptr : CreateRectRgn(rect.left, rect.top, rect.right, rect.bottom));
    return paint(region ? region : static_cast<WPARAM>(AsParam(whole.get())));
}

// The system paints the caption of a disabled window as inactive.
LRESULT PaintSmallCaption(WindowProcedure defaultProc, WindowHandle window, WPARAM region)
{
    const uint32_t style = StyleOf(window);
    const bool looksActive = IsAppActive() && !IsModalWindow(GetActiveWindow());
    // Only the style bit changes, and only for the length of the paint. EnableWindow would send
    // WM_ENABLE and really switch the palette's input.
    SetWindowLongA(window, GWL_STYLE, looksActive ? style & ~WS_DISABLED : style | WS_DISABLED);
    WithFrameRegion(window, region, [=](WPARAM area) { return defaultProc(window, WM_NCPAINT, area, 0); });
    SetWindowLongA(window, GWL_STYLE, style);
    return 0;
}

void BuildSystemMenu(WindowHandle window)
{
    const MenuHandle menu = GetSystemMenu(window, false);
    // The items behind a deleted one move up, so position 0 is the next each time.
    while (GetMenuItemCount(menu) > 0)
        DeleteMenu(menu, 0, MF_BYPOSITION);
    AppendMenuA(menu, MF_STRING, SC_MOVE, LoadResourceString(kMovePaletteString).c_str());
    AppendCloseItems(window, menu);
}

LRESULT BeginPalette(WindowProcedure defaultProc, WindowHandle window, WPARAM wParam, LPARAM lParam)
{
    if (application->newShell)
        SetWindowLongA(window, GWL_EXSTYLE, GetWindowLongA(window, GWL_EXSTYLE) | WS_EX_TOOLWINDOW | WS_EX_WINDOWEDGE);
    paletteChain.insert(paletteChain.begin(), window);
    const LRESULT answer = defaultProc(window, WM_NCCREATE, wParam, lParam);
    // AppendCloseItems sends kMsgSetupWindowMenu to the palette while WM_NCCREATE is still
    // running, so its procedure must be able to take that message before WM_CREATE.
    if (application->newShell)
        BuildSystemMenu(window);
    return answer;
}

LRESULT ShareActivation(WindowHandle palette, bool active, WindowHandle other)
{
    const WindowHandle frame = GetParent(palette);
    if (ActivationGuard::IsSet())
        return 0;
    // The activation stays within the group, so the default procedure isn't asked and no caption
    // is repainted.
    if (other == frame || IsPaletteWindow(other))
        return 1;
    // The whole group changes its look: the frame gets the message in the palette's place, and
    // FrameDefProc redraws the palettes after it.
    if (active || IsModalWindow(other))
        return SendMessageA(frame, WM_NCACTIVATE, active, AsParam(other));

    if (application->currentWindow)
        SendMessageA(application->currentWindow->handle, WM_NCPAINT, 0, 0);
    SendMessageA(frame, WM_NCPAINT, 0, 0);
    RedrawPaletteCaptions(frame, false);
    return 0;
}

// True when it was one for the palette itself or for all of them.
bool DoSystemCommand(WindowHandle window, WPARAM command)
{
    if (command == kCloseAllPalettes || (IsCloseCommand(command) && WasKeyDown(VK_CONTROL))) {
        ClosePalettes();
        return true;
    }
    // System commands begin at SC_SIZE, 0xF000. Lower ones belong to the palette's own menu items
    // and go back to it; Close All, 0xE000, has been dealt with above.
    if (command < SC_SIZE)
        SendMessageA(window, kMsgWindowMenuCommand, command, 0);
    return command < SC_SIZE;
}

// The default procedure paints the frame's caption by whether the frame is the active window. When
// a palette is, the frame borrows the activation for the length of the paint.
LRESULT PaintFrameAsActive(WindowHandle frame, WindowHandle mdiClient, WPARAM region)
{
    const auto paint = [=](WPARAM area) { return DefFrameProcA(frame, mdiClient, WM_NCPAINT, area, 0); };
    const WindowHandle active = GetActiveWindow();
    if (!IsPaletteWindow(active))
        return WithFrameRegion(frame, region, paint);

    // Must exist before the first change and outlast the second, or both would be answered as real
    // ones and repaint the captions.
    const ActivationGuard guard;
    SetActiveWindow(frame);
    WithFrameRegion(frame, region, paint);
    SetActiveWindow(active);
    return 0;
}

} // namespace

LRESULT PaletteDefProc(WindowProcedure defaultProc, WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_NCCREATE:
        return BeginPalette(defaultProc, window, wParam, lParam);
    case WM_NCDESTROY:
        std::erase(paletteChain, window);
        break;
    case WM_NCACTIVATE:
        return ShareActivation(window, wParam != 0, FromParam<WindowHandle>(lParam));
    case WM_NCLBUTTONDOWN:
        if (wParam >= HTLEFT && wParam <= HTBOTTOMRIGHT)
            return SendMessageA(window, WM_SYSCOMMAND, SC_SIZE + wParam - (HTLEFT - 1), lParam);
        break;
    case WM_SYSCOMMAND:
        if (DoSystemCommand(window, wParam))
            return 0;
        break;
    case WM_NCPAINT:
        if (application->newShell)
            return PaintSmallCaption(defaultProc, window, wParam);
        break;
    }
    return application->newShell ? defaultProc(window, message, wParam, lParam)
                                 : DrawnCaptionProc(defaultProc, window, message, wParam, lParam);
}

LRESULT FrameDefProc(WindowHandle frame, WindowHandle mdiClient, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_NCPAINT)
        return PaintFrameAsActive(frame, mdiClient, wParam);
    if (message == WM_NCACTIVATE && (ActivationGuard::IsSet() || IsPaletteWindow(FromParam<WindowHandle>(lParam))))
        return !ActivationGuard::IsSet();
    if (message == WM_ENABLE)
        EnablePalettes(wParam != 0);

    const LRESULT answer = DefFrameProcA(frame, mdiClient, message, wParam, lParam);
    if (message == WM_NCACTIVATE || (message == WM_ACTIVATEAPP && !IsIconic(frame)))
        RedrawPaletteCaptions(frame, wParam != 0);
    return answer;
}

bool IsCloseCommand(WPARAM systemCommand)
{
    // The low four bits of a system command carry details of its origin, so 0xF063 still counts as
    // SC_CLOSE, 0xF060.
    constexpr WPARAM kWithoutDetails = 0xFFF0;
    return (systemCommand & kWithoutDetails) == SC_CLOSE;
}

// Knows a palette by its shape, not by paletteChain: what lies above the client area, less the
// caption, must be exactly one border. A client area 22 below the top under a caption of 18 leaves
// 4, which must match one of the system's border heights. Changing a palette's frame or caption
// height therefore changes the answer here.
bool IsPaletteWindow(WindowHandle window)
{
    PixelPoint client;
    if (!window || !ClientToScreen(window, &client))
        return false;
    const int32_t border = client.y - WindowRectOf(window).top - PaletteCaptionHeight();
    if (!application->newShell)
        return border == GetSystemMetrics(SM_CYBORDER);
    return border == GetSystemMetrics(SM_CYDLGFRAME) || border == GetSystemMetrics(SM_CYFRAME);
}

bool IsAppActive()
{
    const WindowHandle active = GetActiveWindow();
    // GetActiveWindow gives null while another program is active.
    return active && (active == application->frameWindow || IsPaletteWindow(active));
}

bool IsPaletteDialogMessage(const WindowMessage& message)
{
    // The newest palette is asked first, and the first that takes the message ends the search.
    return std::ranges::any_of(Palettes(), [&](WindowHandle palette) { return IsDialogMessageA(palette, &message); });
}

int32_t PaletteCaptionHeight()
{
    return application->newShell ? GetSystemMetrics(SM_CYSMCAPTION) : DrawnCaptionHeight();
}

// With Ctrl still held, SC_CLOSE would come here again from each of them.
void ClosePalettes()
{
    for (const WindowHandle palette : Palettes())
        if (IsWindowVisible(palette) && IsPaletteWindow(palette))
            PostMessageA(palette, WM_CLOSE, 0, 0);
}

void EnablePalettes(bool enable)
{
    for (const WindowHandle palette : Palettes())
        EnableWindow(palette, enable);
}

void RedrawPaletteCaptions(WindowHandle, bool active)
{
    for (const WindowHandle palette : Palettes()) {
        // `active` matters only for drawn captions; PaintSmallCaption works out the look by
        // itself.
        if (!application->newShell)
            DrawPaletteCaption(palette, active);
        else if (IsWindowVisible(palette))
            SendMessageA(palette, WM_NCPAINT, 0, 0);
    }
}
