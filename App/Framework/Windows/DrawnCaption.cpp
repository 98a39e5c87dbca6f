/*
 * Lays out, hit-tests and paints a palette's frame by hand and answers the non-client messages
 * that go with it. DrawnCaptionProc is the entry: it makes room for the caption in WM_NCCALCSIZE,
 * names the part under the pointer in WM_NCHITTEST, and acts on that name when a press follows.
 * Painting and hit-testing both build a CaptionLayout anew from the window's present size, so they
 * agree without shared state. They differ in the corner: zero for a window DC, the window's place
 * on the screen for the pointer.
 */
#include "App/Framework/Windows/DrawnCaption.h"

#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/PaletteFrame.h"
#include "App/Framework/Windows/Window.h"
#include "Platform/Gdi/Gdi.h"
#include "Platform/User/User.h"
#include "Resources/StringIds.h"

namespace {

// The parts of a palette's frame, with its top left at `corner`.
struct CaptionLayout {
    CaptionLayout(WindowHandle window, PixelPoint corner) : whole(RectAt(corner, WindowRectOf(window).Size()))
    {
        // A sizable palette has a border at both sides, so half of what the client area lacks in
        // width is one of them: 200 outside and 192 inside give 4.
        const int32_t border = StyleOf(window) & WS_THICKFRAME ? (whole.Width() - ClientRectOf(window).Width()) / 2 : 1;
        inner = whole.Inset(border, border);
        caption = RectAt(inner.TopLeft(), {inner.Width(), DrawnCaptionHeight()});
        closeBox = RectAt(inner.TopLeft(), {caption.Height(), caption.Height()});
    }

    PixelRect whole, inner, caption, closeBox;
};

int32_t HitOnBorder(const CaptionLayout& layout, PixelPoint point)
{
    constexpr int32_t kHits[3][3] = {
        {HTTOPLEFT, HTTOP, HTTOPRIGHT}, {HTLEFT, HTNOWHERE, HTRIGHT}, {HTBOTTOMLEFT, HTBOTTOM, HTBOTTOMRIGHT}};
    // Corners reach a caption's height along each side, further than the border is thick. With a
    // whole from 0 to 200 and a caption of 14, x below 14 is the left third, 14 to 185 the middle,
    // and 186 onwards the right one.
    const PixelRect middle = layout.whole.Inset(layout.caption.Height(), layout.caption.Height());
    const auto third = [](int32_t at, int32_t from, int32_t to) { return at < from ? 0 : at < to ? 1 : 2; };
    return kHits[third(point.y, middle.top, middle.bottom)][third(point.x, middle.left, middle.right)];
}

int32_t HitTest(WindowHandle window, LPARAM screenPoint)
{
    const PixelPoint point = {LowHalf(screenPoint), HighHalf(screenPoint)};
    const CaptionLayout layout(window, WindowRectOf(window).TopLeft());
    PixelPoint inClient = point;
    ScreenToClient(window, &inClient);
    if (ClientRectOf(window).Contains(inClient))
        return HTCLIENT;
    // The close box lies within the caption, so it is told apart only here. Its HTSYSMENU is what
    // makes a later press open the menu.
    if (layout.caption.Contains(point))
        return layout.closeBox.Contains(point) ? HTSYSMENU : HTCAPTION;
    return layout.whole.Contains(point) && !layout.inner.Contains(point) ? HitOnBorder(layout, point) : HTNOWHERE;
}

void DrawCloseBox(DeviceContext dc, const PixelRect& box)
{
    // A box of 14 by 14 is inset by 3 and 5, which leaves a bar 8 wide and 4 high. The shadow goes
    // under it, one pixel to the right and down.
    const PixelRect bar = box.Inset(box.Width() / 4, box.Height() / 2 - 2);
    const PixelRect shadow = bar.Moved({1, 1});
    FillRect(dc, &box, GetStockObject(WHITE_BRUSH));
    FillRect(dc, &shadow, GetStockObject(GRAY_BRUSH));
    FillRect(dc, &bar, GetStockObject(WHITE_BRUSH));
    FrameRect(dc, &bar, GetStockObject(BLACK_BRUSH));
}

void DrawTitle(DeviceContext dc, PixelRect area, const std::string& title, bool active)
{
    FillRect(dc, &area, GetSysColorBrush(active ? COLOR_ACTIVECAPTION : COLOR_INACTIVECAPTION));
    SelectObject(dc, GetStockObject(ANSI_VAR_FONT));
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, GetSysColor(active ? COLOR_CAPTIONTEXT : COLOR_INACTIVECAPTIONTEXT));
    PixelSize size;
    GetTextExtentPoint32A(dc, title.c_str(), -1, &size);
    // A title too wide for its area starts at the left, so that its beginning stays readable;
    // centred, it would lose both ends.
    const uint32_t alignment = size.width < area.Width() ? DT_CENTER : DT_LEFT;
    DrawTextA(dc, title.c_str(), -1, &area, alignment | DT_SINGLELINE | DT_NOPREFIX);
}

void RunCaptionMenu(WindowHandle window)
{
    // The box stays inverted while the menu is open; the repaint at the end of this function
    // restores it.
    const PixelRect box = CaptionLayout(window, {}).closeBox;
    const DeviceContext dc = GetWindowDC(window);
    InvertRect(dc, &box);
    ReleaseDC(window, dc);

    const MenuHandle menu = CreatePopupMenu();
    AppendCloseItems(window, menu);
    const PixelRect onScreen = box.Moved(WindowRectOf(window).TopLeft());
    TrackPopupMenu(menu, onScreen.left, onScreen.bottom, window, &onScreen);
    DestroyMenu(menu);

    // The press on the box that has closed the menu must not open it again.
    WindowMessage queued;
    // A look without removal comes first, so that a press on another part of the frame stays in
    // the queue.
    if (PeekMessageA(&queued, window, WM_NCLBUTTONDOWN, WM_NCLBUTTONDOWN, PM_NOREMOVE) && queued.wParam == HTSYSMENU)
        PeekMessageA(&queued, window, WM_NCLBUTTONDOWN, WM_NCLBUTTONDOWN, PM_REMOVE);
    // The choice waits in the queue as WM_COMMAND and goes on as a system command, the same path
    // that the system menu takes. It is posted, so the repaint below is done before a close can
    // destroy the window.
    if (PeekMessageA(&queued, window, WM_COMMAND, WM_COMMAND, PM_REMOVE))
        PostMessageA(window, WM_SYSCOMMAND, LowWord(queued.wParam), 0);
    DrawPaletteCaption(window, IsAppActive());
}

} // namespace

void AppendCloseItems(WindowHandle palette, MenuHandle menu)
{
    // The ids are system commands. Those that the palette adds must lie below SC_SIZE, since
    // DoSystemCommand hands back only such ones.
    AppendMenuA(menu, MF_STRING, SC_CLOSE, LoadResourceString(kClosePaletteString).c_str());
    AppendMenuA(menu, MF_STRING, kCloseAllPalettes, LoadResourceString(kCloseAllPalettesString).c_str());
    SendMessageA(palette, kMsgSetupWindowMenu, AsParam(menu), 0);
}

int32_t DrawnCaptionHeight()
{
    constexpr int32_t kUsualHeight = 14;
    const DeviceContext dc = GetDC(nullptr);
    if (!dc)
        return kUsualHeight;
    TextMetrics metrics;
    SelectObject(dc, GetStockObject(ANSI_VAR_FONT));
    GetTextMetricsA(dc, &metrics);
    ReleaseDC(nullptr, dc);
    // The extra pixel holds the caption's bottom line: a font 13 high gives 14.
    return metrics.height + 1;
}

void DrawPaletteCaption(WindowHandle window, bool active)
{
    const CaptionLayout layout(window, {});
    const DeviceContext dc = GetWindowDC(window);
    // Grows outward from the inner edge to the window's own. With a border of 4 the rings at 3, 2
    // and 1 are white and the one at 0 is black; a border of 1 gets just the black one.
    for (PixelRect ring = layout.inner; ring.left > 0;) {
        ring = ring.Inset(-1, -1);
        FrameRect(dc, &ring, GetStockObject(ring.left == 0 ? BLACK_BRUSH : WHITE_BRUSH));
    }
    DrawCloseBox(dc, layout.closeBox);
    DrawTitle(dc, {layout.closeBox.right, layout.caption.top, layout.caption.right, layout.caption.bottom},
              TextOf(window), active);
    for (const PixelRect& part : {layout.caption, layout.closeBox}) {
        // Left, top and right lines fall just outside the part, but the bottom one on its last
        // row, so this must follow the fills that would cover it.
        const PixelRect outline = {part.left - 1, part.top - 1, part.right + 1, part.bottom};
        FrameRect(dc, &outline, GetStockObject(BLACK_BRUSH));
    }
    ReleaseDC(window, dc);
}

LRESULT DrawnCaptionProc(WindowProcedure defaultProc, WindowHandle window, uint32_t message, WPARAM wParam,
                         LPARAM lParam)
{
    switch (message) {
    case WM_NCCALCSIZE: // the system leaves room for a full caption
        // Moving the top up by the difference before the default procedure runs cancels the
        // excess: with a system caption of 23 and one of 14 here, it rises by 9 and 14 remain.
        FromParam<PixelRect*>(lParam)->top -= GetSystemMetrics(SM_CYCAPTION) - DrawnCaptionHeight();
        break;
    case WM_NCHITTEST:
        return HitTest(window, lParam);
    case WM_NCPAINT:
        DrawPaletteCaption(window, IsAppActive());
        return 0;
    case WM_NCLBUTTONDOWN:
        if (wParam == HTCAPTION)
            return SendMessageA(window, WM_SYSCOMMAND, SC_MOVE | HTCAPTION, lParam);
        if (wParam != HTSYSMENU)
            break;
        RunCaptionMenu(window);
        return 0;
    case WM_NCLBUTTONDBLCLK:
        if (wParam == HTSYSMENU)
            PostMessageA(window, WM_SYSCOMMAND, WasKeyDown(VK_CONTROL) ? kCloseAllPalettes : SC_CLOSE, 0);
        return 0;
    }
    // WM_NCLBUTTONDOWN lies just below this range, so a press on a part not handled above still
    // reaches the default procedure.
    const bool isOtherClick = message >= WM_NCLBUTTONUP && message <= WM_NCMBUTTONDBLCLK;
    return isOtherClick ? 0 : defaultProc(window, message, wParam, lParam);
}
