/*
 * Does what windows leave to the system: text and font, erasing, the frame, system commands and
 * keys. DefWindowProcA takes the general messages and hands the rest to TakeFrameMessage, which
 * hands what it does not know to TakeKeyMessage, where unknown ones give 0. Many answers are
 * messages again, so that the window's own procedure can step in at each stage: a press on the
 * close box becomes WM_SYSCOMMAND, then WM_CLOSE, and only then is the window destroyed.
 */
#include "Platform/Gdi/Drawing.h"
#include "Platform/Kernel/TextCode.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/Menus/MenuBar.h"
#include "Platform/User/Windows/FrameParts.h"
#include "Platform/User/Windows/MoveSize.h"
#include "Platform/User/Windows/NativeFrame.h"
#include "Platform/User/Windows/WindowContexts.h"
#include "Platform/User/Windows/WindowData.h"
#include "Platform/User/Windows/WindowPainting.h"
#include "Platform/User/Windows/WindowTree.h"

// What windows do with the messages that their own procedure leaves to the system.

static WindowHandle TopHandleOf(WindowHandle window)
{
    // The handle must have a record; DefWindowProcA has checked this for the messages it passes
    // on.
    return TopLevelOf(*RecordOf(window)).handle;
}

static LRESULT SetText(WindowRecord& window, const char* text)
{
    window.text = text ? text : "";
    if (window.isMain || (window.exStyle & WS_EX_MDICHILD))
        UpdateNativeTitle();
    // Without a caption the frame does not show the text, so it need not be painted.
    if (CaptionHeight(window))
        SendMessageA(window.handle, WM_NCPAINT, 0, 0);
    return true;
}

static LRESULT EraseBackground(WindowHandle window, DeviceContext dc)
{
    const BrushHandle brush = RecordOf(window)->windowClass->values.background;
    PixelRect area;
    // False tells the sender that the background is still to be drawn; BeginPaint passes this on
    // in the paint record's erase.
    if (!brush || !GetClientRect(window, &area))
        return false;
    // Fills the whole client area; the clipping of the context keeps it to what waits to be
    // painted.
    FillRect(dc, &area, brush);
    return true;
}

static LRESULT SetRedraw(WindowRecord& window, bool redraws)
{
    window.redraws = redraws;
    // Open contexts lose or regain their visible area at once. What was drawn in between is lost,
    // so turning it on again invalidates the whole window.
    RefreshContexts();
    if (redraws)
        InvalidateWindow(window);
    return 0;
}

// The parents come first: a mode of the whole program shows its own pointer. Then the window's class has its say.
static LRESULT SetPointerShape(WindowHandle window, WindowHandle below, int32_t hit)
{
    const WindowRecord& record = *RecordOf(window);
    const bool isSizing = hit >= HTLEFT && hit <= HTBOTTOMRIGHT;
    // Each parent's default does the same, so the question climbs up to the top-level window
    // before anyone answers. On a sizing edge the window decides alone.
    if (!isSizing && record.parent && !IsTopLevel(record) &&
        SendMessageA(record.parent->handle, WM_SETCURSOR, reinterpret_cast<WPARAM>(below), PackHalves(hit, 0)))
        return true;
    const WindowRecord* belowRecord = RecordOf(below);
    if (hit == HTCLIENT) {
        // The class of the window below the pointer counts, even when it is a parent that answers
        // here.
        const CursorHandle cursor = belowRecord ? belowRecord->windowClass->values.cursor : nullptr;
        if (cursor)
            SetCursor(cursor);
        // False lets the window that asked its parent go on with its own answer.
        return cursor != nullptr;
    }
    // In the order of the hit codes from HTLEFT (10) to HTBOTTOMRIGHT (17): HTTOPLEFT is 13, so
    // entry 3, IDC_SIZENWSE, is taken.
    constexpr int kShapes[] = {IDC_SIZEWE,   IDC_SIZEWE, IDC_SIZENS,   IDC_SIZENWSE,
                               IDC_SIZENESW, IDC_SIZENS, IDC_SIZENESW, IDC_SIZENWSE};
    SetCursor(LoadCursorA(nullptr, isSizing ? kShapes[hit - HTLEFT] : IDC_ARROW));
    return true;
}

// The frame.

// Below the caption, where its icon is; above it when there is no room.
static void OpenSystemMenu(WindowHandle window)
{
    PixelPoint corner;
    PixelRect frame;
    ClientToScreen(window, &corner);
    GetWindowRect(window, &frame);
    TrackSystemMenu(window, corner, {frame.left, frame.top, frame.right, corner.y});
}

static void OpenMenuFor(WindowHandle window, uint8_t character)
{
    // The space opens the system menu. Other characters go to the menu bar, and a beep follows
    // only if the window still exists, has a menu and found nothing for the key.
    if (character == ' ')
        OpenSystemMenu(window);
    else if (!OpenMenuByKey(window, character) && RecordOf(window) && RecordOf(window)->menu)
        MessageBeep(0);
}

static LRESULT PressFrame(WindowHandle window, int32_t hit, LPARAM at)
{
    const PixelPoint point = {LowHalf(at), HighHalf(at)};
    const auto command = [&](uint32_t what) { SendMessageA(window, WM_SYSCOMMAND, what, at); };
    switch (hit) {
    case HTCAPTION:
        // The low four bits of the command tell where the press was; DoSystemCommand cuts them off
        // to find the command.
        command(SC_MOVE | HTCAPTION);
        break;
    case HTMENU:
        TrackMenuBar(window, point);
        break;
    case HTSYSMENU:
        OpenSystemMenu(window);
        break;
    case HTMINBUTTON:
    case HTMAXBUTTON:
    case HTCLOSE:
        // The window may be gone after the tracking. The boxes work both ways: a maximized
        // window's maximize box and a minimized window's minimize box restore it.
        if (TrackCaptionBox(window, hit) && IsWindow(window))
            command(hit == HTCLOSE                                               ? SC_CLOSE
                    : (hit == HTMAXBUTTON ? IsZoomed(window) : IsIconic(window)) ? SC_RESTORE
                    : hit == HTMAXBUTTON                                         ? SC_MAXIMIZE
                                                                                 : SC_MINIMIZE);
        break;
    default:
        // The edges become directions 1 to 8: HTLEFT is 10 and gives SC_SIZE + 1, HTBOTTOMRIGHT is
        // 17 and gives SC_SIZE + 8.
        if (hit >= HTLEFT && hit <= HTBOTTOMRIGHT)
            command(SC_SIZE + static_cast<uint32_t>(hit - 9));
    }
    return 0;
}

static LRESULT DoublePressFrame(WindowHandle window, int32_t hit, LPARAM at)
{
    const WindowRecord& record = *RecordOf(window);
    // The second press on the icon closes the window and on the caption switches its size.
    // Anywhere else it counts as one more single press, so quick presses on a box are not lost.
    if (hit == HTSYSMENU)
        SendMessageA(window, WM_SYSCOMMAND, SC_CLOSE, at);
    else if (hit == HTCAPTION && record.Has(WS_MAXIMIZEBOX) && !(record.exStyle & WS_EX_TOOLWINDOW))
        SendMessageA(window, WM_SYSCOMMAND, record.style & (WS_MINIMIZE | WS_MAXIMIZE) ? SC_RESTORE : SC_MAXIMIZE, at);
    else
        PressFrame(window, hit, at);
    return 0;
}

static LRESULT DoSystemCommand(WindowHandle window, uint32_t command, LPARAM lParam)
{
    // SC_SIZE + 8 is 0xF008, and the mask makes it 0xF000, which is SC_SIZE. MoveOrSize gets the
    // whole command, as it needs the direction.
    switch (command & 0xFFF0) {
    case SC_CLOSE:
        SendMessageA(window, WM_CLOSE, 0, 0);
        break;
    case SC_MOVE:
    case SC_SIZE:
        MoveOrSize(window, command);
        break;
    case SC_MINIMIZE:
        ShowWindow(window, SW_MINIMIZE);
        break;
    case SC_MAXIMIZE:
        ShowWindow(window, SW_SHOWMAXIMIZED);
        break;
    case SC_RESTORE:
        ShowWindow(window, SW_RESTORE);
        break;
    case SC_KEYMENU:
        OpenMenuFor(window, static_cast<uint8_t>(lParam));
        break;
    }
    return 0;
}

// Keys.

constexpr LPARAM kWithAlt = 1 << 29, kWasDown = 1 << 30; // of a key message

static bool menuFollows = false; // Alt or F10 went down, and nothing else happened since

static LRESULT TakeSystemKeyDown(WindowHandle window, int32_t key, LPARAM bits)
{
    // Any other system key clears this, and so does the repeat of a held Alt, so the menu opens
    // only after a short press of the key alone.
    menuFollows = (key == VK_MENU || key == VK_F10) && !(bits & kWasDown);
    // Posted, so that the key is dealt with before the window closes. A disabled top-level window,
    // such as one behind a dialog, is not closed.
    if (key == VK_F4 && (bits & kWithAlt) && !RecordOf(TopHandleOf(window))->Has(WS_DISABLED))
        PostMessageA(TopHandleOf(window), WM_SYSCOMMAND, SC_CLOSE, 0);
    return 0;
}

static LRESULT TakeSystemKeyUp(WindowHandle window, int32_t key)
{
    if ((key == VK_MENU || key == VK_F10) && menuFollows)
        SendMessageA(TopHandleOf(window), WM_SYSCOMMAND, SC_KEYMENU, 0);
    menuFollows = false;
    return 0;
}

static LRESULT AskForHelp(WindowHandle window, LPARAM lParam)
{
    const WindowRecord& record = *RecordOf(window);
    // The question climbs from parent to parent until one answers it itself; the top-level
    // window's default ends it with 0.
    return record.parent && !IsTopLevel(record) ? SendMessageA(record.parent->handle, WM_HELP, 0, lParam) : 0;
}

static LRESULT TypeNearest(WindowHandle window, char32_t codePoint, LPARAM lParam)
{
    std::string utf8;
    AppendUtf8(utf8, codePoint);
    // One code point may become several characters, each with a WM_CHAR of its own. The cast keeps
    // those above 127 positive: 0xE9 arrives as 233, not as -23.
    for (const char character : NearestFromUtf8(utf8))
        SendMessageA(window, WM_CHAR, static_cast<uint8_t>(character), lParam);
    return 0;
}

static LRESULT TakeKeyMessage(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_SYSKEYDOWN:
        return TakeSystemKeyDown(window, static_cast<int32_t>(wParam), lParam);
    case WM_SYSKEYUP:
        return TakeSystemKeyUp(window, static_cast<int32_t>(wParam));
    case WM_UNICHAR:
        return TypeNearest(window, static_cast<char32_t>(wParam), lParam);
    case WM_SYSCHAR:
        if (lParam & kWasDown) // a key that is held has begun with something else
            return 0;
        // OpenMenuFor gets the character in the end. It goes to the top-level window, whichever
        // window inside has the focus.
        return SendMessageA(TopHandleOf(window), WM_SYSCOMMAND, SC_KEYMENU, static_cast<LPARAM>(wParam));
    case WM_KEYDOWN:
        // Sent to the window itself first, so it can show its own help before its parents are
        // asked.
        return wParam == VK_F1 ? SendMessageA(window, WM_HELP, 0, 0) : 0;
    case WM_HELP:
        return AskForHelp(window, lParam);
    default:
        return 0;
    }
}

static LRESULT TakeFrameMessage(WindowRecord& record, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    const WindowHandle window = record.handle;
    switch (message) {
    // The same rectangle serves as input and result: it is replaced by what MeasureFrame makes of
    // it.
    case WM_NCCALCSIZE:
        *FromParam<PixelRect*>(lParam) = MeasureFrame(window, *FromParam<PixelRect*>(lParam));
        return 0;
    case WM_NCPAINT:
        PaintFrame(window);
        return 0;
    case WM_NCACTIVATE:
        // Must be set before the frame is painted, which happens at once.
        record.looksActive = wParam != 0;
        SendMessageA(window, WM_NCPAINT, 0, 0);
        return true;
    case WM_NCHITTEST:
        return HitFrame(window, {LowHalf(lParam), HighHalf(lParam)});
    case WM_NCLBUTTONDOWN:
        return PressFrame(window, static_cast<int32_t>(wParam), lParam);
    case WM_NCLBUTTONDBLCLK:
        return DoublePressFrame(window, static_cast<int32_t>(wParam), lParam);
    case WM_NCRBUTTONUP:
        if (wParam == HTCAPTION || wParam == HTSYSMENU)
            TrackSystemMenu(window, {LowHalf(lParam), HighHalf(lParam)});
        return 0;
    case WM_SYSCOMMAND:
        return DoSystemCommand(window, static_cast<uint32_t>(wParam), lParam);
    case WM_SETCURSOR:
        return SetPointerShape(window, FromParam<WindowHandle>(wParam), LowHalf(lParam));
    default:
        return TakeKeyMessage(window, message, wParam, lParam);
    }
}

LRESULT DefWindowProcA(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    WindowRecord* const record = RecordOf(window);
    if (!record || !record->parent)
        return 0;
    switch (message) {
    case WM_NCCREATE:
    case WM_QUERYENDSESSION:
        return true;
    case WM_CLOSE:
        // The record may be gone after this, so nothing below may use it.
        DestroyWindow(window);
        return 0;
    case WM_CANCELMODE:
        ReleaseCapture();
        return 0;

    case WM_SETTEXT:
        return SetText(*record, FromParam<const char*>(lParam));
    case WM_GETTEXT:
        return CopyText(record->text, FromParam<char*>(lParam), static_cast<int32_t>(wParam));
    case WM_GETTEXTLENGTH:
        return static_cast<LRESULT>(record->text.size());
    case WM_SETFONT:
        record->font = FromParam<FontHandle>(wParam);
        // The font is only noted and given back by WM_GETFONT; nothing here deletes it. The sender
        // decides with lParam whether the window is painted again.
        return lParam && InvalidateRect(window, nullptr, true);
    case WM_GETFONT:
        return AsParam(record->font);
    case WM_SETREDRAW:
        return SetRedraw(*record, wParam != 0);

    case WM_PAINT: {
        // Even a window that draws nothing must begin its painting: this takes the update region
        // away and erases the background. Otherwise WindowToPaint would return the same window
        // again and again.
        PaintRecord paint;
        if (BeginPaint(window, &paint))
            EndPaint(window, &paint);
        return 0;
    }
    case WM_ERASEBKGND:
        return EraseBackground(window, FromParam<DeviceContext>(wParam));
    default:
        return TakeFrameMessage(*record, message, wParam, lParam);
    }
}
