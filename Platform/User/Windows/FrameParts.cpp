/*
 * Measures, hit-tests and paints what surrounds a window's client area: border, caption, boxes,
 * icon and menu bar. Hit testing and painting take their rectangles from the same helpers,
 * measured from the frame's top left corner, so a change there moves what is seen and what is
 * clicked together. A press on a box runs a modal loop that repaints the frame through two shared
 * variables naming the pressed window and box. The boxes in a menu bar may belong to a maximized
 * document instead of the window itself.
 */
#include "Platform/User/Windows/FrameParts.h"

#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Drawing.h"
#include "Platform/Gdi/Text/TextDrawing.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/ModalLoop.h"
#include "Platform/User/Menus/MenuBar.h"
#include "Platform/User/Windows/Documents.h"
#include "Platform/User/Windows/WindowTree.h"

#include <utility>

// Measures.

int32_t BorderWidth(const WindowRecord& window)
{
    if (window.isMain)
        return 0;
    if (window.Has(WS_THICKFRAME))
        return GetSystemMetrics(SM_CXFRAME);
    if (window.exStyle & WS_EX_DLGMODALFRAME)
        return GetSystemMetrics(SM_CXDLGFRAME);
    // WS_CAPTION is WS_BORDER and WS_DLGFRAME together, so it has to be tested before either of
    // them alone.
    if (window.Has(WS_CAPTION)) {
        // Programs that draw their palettes' captions themselves count on a thin border.
        SystemVersion version;
        GetVersionExA(&version);
        return GetSystemMetrics(version.majorVersion < 4 ? SM_CXBORDER : SM_CXDLGFRAME);
    }
    return window.Has(WS_DLGFRAME) ? GetSystemMetrics(SM_CXDLGFRAME)
           : window.Has(WS_BORDER) ? GetSystemMetrics(SM_CXBORDER)
                                   : 0;
}

int32_t CaptionHeight(const WindowRecord& window)
{
    if (window.isMain || !window.Has(WS_CAPTION))
        return 0;
    return GetSystemMetrics(window.exStyle & WS_EX_TOOLWINDOW ? SM_CYSMCAPTION : SM_CYCAPTION);
}

static int32_t EdgeWidth(const WindowRecord& window)
{
    return window.exStyle & WS_EX_CLIENTEDGE ? 2 : 0;
}

PixelRect MeasureFrame(WindowHandle handle, const PixelRect& frame)
{
    const WindowRecord& window = *RecordOf(handle);
    const int32_t border = BorderWidth(window);
    // Works from the outside in. The border comes off first, because the height of the menu bar is
    // asked for the width that remains; the sunken edge comes last, so it surrounds only the
    // client area and not the menu.
    PixelRect client = frame.Inset(border, border);
    client.top += CaptionHeight(window);
    if (window.menu)
        client.top += MenuBarHeight(handle, client.Width());
    client = client.Inset(EdgeWidth(window), EdgeWidth(window));
    return client;
}

PixelRect FrameAround(const WindowRecord& window, const PixelRect& client)
{
    // Reverses MeasureFrame except for the menu bar, which is not added. With a border of 4 and a
    // caption of 19, a client area of 100 by 50 at the origin gives a frame from (-4, -23) to
    // (104, 54).
    const int32_t border = BorderWidth(window) + EdgeWidth(window);
    PixelRect frame = client.Inset(-border, -border);
    frame.top -= CaptionHeight(window);
    return frame;
}

// Where things lie, seen from the top left of the frame.

namespace {

enum class Glyph { kMinimize, kMaximize, kRestore, kClose };

struct CaptionBox {
    int32_t hit;
    Glyph glyph;
    PixelRect rect;
};

} // namespace

// Without a caption this has no height but still marks where the menu bar begins, which MenuBarOf
// relies on.
static PixelRect CaptionOf(const WindowRecord& window)
{
    const int32_t border = BorderWidth(window);
    return {border, border, window.frame.Width() - border, border + CaptionHeight(window)};
}

PixelRect MenuBarOf(const WindowRecord& window)
{
    PixelRect bar = CaptionOf(window);
    bar.top = bar.bottom;
    bar.bottom += window.menu ? MenuBarHeight(window.handle, bar.Width()) : 0;
    return bar;
}

// From right to left in a strip of the frame.
static std::vector<CaptionBox> BoxesIn(const PixelRect& strip, const WindowRecord& of)
{
    if (!of.Has(WS_SYSMENU))
        return {};
    // A strip 19 high gives boxes of 17 by 15. If it ends at x = 200, close spans 181 to 198,
    // maximize 162 to 179 and minimize 145 to 162.
    const int32_t height = std::min(strip.Height() - 4, 15), width = height + 2;
    PixelRect box = RectAt({strip.right - 2 - width, strip.top + (strip.Height() - height) / 2}, {width, height});
    std::vector<CaptionBox> boxes = {{HTCLOSE, Glyph::kClose, box}};
    if (of.exStyle & WS_EX_TOOLWINDOW)
        return boxes;
    const auto add = [&](int32_t hit, Glyph glyph, int32_t gap) {
        box = box.Moved({-width - gap, 0});
        boxes.push_back({hit, glyph, box});
    };
    if (of.Has(WS_MAXIMIZEBOX))
        add(HTMAXBUTTON, of.Has(WS_MAXIMIZE) ? Glyph::kRestore : Glyph::kMaximize, 2);
    if (of.Has(WS_MINIMIZEBOX))
        add(HTMINBUTTON, of.Has(WS_MINIMIZE) ? Glyph::kRestore : Glyph::kMinimize, 0);
    return boxes;
}

static std::vector<CaptionBox> BoxesOf(const WindowRecord& window)
{
    if (CaptionHeight(window))
        return BoxesIn(CaptionOf(window), window);
    // A window without a caption shows the boxes of its maximized document at the right end of its
    // menu bar. The hit codes stay the same, so whoever handles the press must find out whose box
    // it is.
    const WindowRecord* document = RecordOf(MaximizedDocumentIn(window));
    return document && window.menu ? BoxesIn(MenuBarOf(window), *document) : std::vector<CaptionBox>();
}

static PixelRect IconOf(const WindowRecord& window, const PixelRect& caption)
{
    // The empty rectangle contains no point and tells PaintCaption to leave out the icon.
    if (!window.Has(WS_SYSMENU) || (window.exStyle & WS_EX_TOOLWINDOW) || !window.windowClass->values.icon)
        return {};
    return RectAt({caption.left + 2, caption.top + (caption.Height() - kSmallIcon) / 2}, {kSmallIcon, kSmallIcon});
}

// Hits.

static int32_t HitBorder(const WindowRecord& window, PixelPoint point)
{
    // Corners reach further along the edges than the border is thick, which makes them easier to
    // grab: with a border of 4 and a caption of 19 it is 13 pixels.
    const int32_t border = BorderWidth(window), corner = border + GetSystemMetrics(SM_CYCAPTION) / 2;
    const PixelSize size = window.frame.Size();
    if (RectAt({}, size).Inset(border, border).Contains(point))
        return HTNOWHERE;
    if (!window.Has(WS_THICKFRAME) || (window.style & (WS_MINIMIZE | WS_MAXIMIZE)))
        return HTBORDER;
    const int32_t column = point.x < corner ? 0 : point.x >= size.width - corner ? 2 : 1;
    const int32_t row = point.y < corner ? 0 : point.y >= size.height - corner ? 2 : 1;
    // The middle entry is not reached, since a point on the border lies in an outer row or column.
    constexpr int32_t kHits[3][3] = {
        {HTTOPLEFT, HTTOP, HTTOPRIGHT}, {HTLEFT, HTBORDER, HTRIGHT}, {HTBOTTOMLEFT, HTBOTTOM, HTBOTTOMRIGHT}};
    return kHits[row][column];
}

int32_t HitFrame(WindowHandle handle, PixelPoint onScreen)
{
    const WindowRecord& window = *RecordOf(handle);
    const PixelRect frame = FrameOnScreen(window);
    const PixelPoint point = onScreen - frame.TopLeft();
    if (!frame.Contains(onScreen))
        return HTNOWHERE;
    if (window.client.Contains(point))
        return HTCLIENT;
    if (const int32_t hit = HitBorder(window, point); hit != HTNOWHERE)
        return hit;
    // Boxes go before the menu bar, because those of a maximized document lie inside it and would
    // otherwise be reported as HTMENU.
    for (const CaptionBox& box : BoxesOf(window))
        if (box.rect.Contains(point))
            return box.hit;
    if (IconOf(window, CaptionOf(window)).Contains(point))
        return HTSYSMENU;
    return MenuBarOf(window).Contains(point) ? HTMENU : CaptionOf(window).Contains(point) ? HTCAPTION : HTBORDER;
}

// Painting.

static WindowHandle pressedWindow = nullptr;
// TrackCaptionBox sets both and PaintFrame reads them. HTNOWHERE means that no box looks pressed,
// also while the mouse is held but has left the box.
static int32_t pressedHit = HTNOWHERE;

static void PaintGlyph(DeviceContext dc, Glyph glyph, PixelRect box, int32_t color)
{
    const BrushHandle brush = GetSysColorBrush(color);
    const auto fill = [&](int32_t x, int32_t y, int32_t width, int32_t height) {
        const PixelRect rect = RectAt({box.left + x, box.top + y}, {width, height});
        FillRect(dc, &rect, brush);
    };
    const auto window = [&](int32_t x, int32_t y, int32_t width, int32_t height) {
        fill(x, y, width, 2);
        fill(x, y, 1, height);
        fill(x + width - 1, y, 1, height);
        fill(x, y + height - 1, width, 1);
    };
    // A box of 17 by 15 gets a glyph of 9, starting at x = 4.
    const int32_t size = box.Height() - 6; // of the glyph, which lies in the middle
    const int32_t x = (box.Width() - size) / 2, y = 3;
    switch (glyph) {
    case Glyph::kClose:
        for (int32_t i = 0; i < size - 1; ++i) {
            fill(x + i, y + i, 2, 1);
            fill(x + size - 2 - i, y + i, 2, 1);
        }
        break;
    case Glyph::kMinimize:
        fill(x, y + size - 2, size - 2, 2);
        break;
    case Glyph::kMaximize:
        window(x, y - 1, size, size);
        break;
    case Glyph::kRestore:
        // The back window is drawn first; the filled rectangle then wipes out the part that the
        // front one covers.
        window(x + 2, y - 1, size - 2, size - 3);
        const PixelRect front = RectAt({box.left + x, box.top + y + 2}, {size - 2, size - 3});
        FillRect(dc, &front, GetSysColorBrush(COLOR_BTNFACE));
        window(x, y + 2, size - 2, size - 3);
    }
}

static void PaintBox(DeviceContext dc, const CaptionBox& box, bool isPressed)
{
    PixelRect rect = box.rect;
    FillRect(dc, &rect, GetSysColorBrush(COLOR_BTNFACE));
    DrawEdge(dc, &rect, isPressed ? EDGE_SUNKEN : EDGE_RAISED, BF_RECT);
    PaintGlyph(dc, box.glyph, isPressed ? rect.Moved({1, 1}) : rect, COLOR_BTNTEXT);
}

static void PaintBorder(DeviceContext dc, const WindowRecord& window)
{
    PixelRect rect = RectAt({}, window.frame.Size());
    const int32_t border = BorderWidth(window);
    if (border == 1) {
        FrameRect(dc, &rect, GetSysColorBrush(COLOR_WINDOWFRAME));
    } else if (border > 1) {
        DrawEdge(dc, &rect, EDGE_RAISED, BF_RECT);
        // DrawEdge has drawn the outer two pixels; the rest is filled ring by ring, for a border
        // of 4 at 2 and 3.
        for (int32_t i = 2; i < border; ++i) {
            const PixelRect inner = rect.Inset(i, i);
            FrameRect(dc, &inner, GetSysColorBrush(COLOR_BTNFACE));
        }
    }
    if (EdgeWidth(window)) {
        PixelRect edge = window.client.Inset(-2, -2);
        DrawEdge(dc, &edge, EDGE_SUNKEN, BF_RECT);
    }
}

// A palette looks as active as the program; who wants it to look otherwise disables it while it is painted.
static bool LooksActive(const WindowRecord& window)
{
    return window.exStyle & WS_EX_TOOLWINDOW ? !window.Has(WS_DISABLED) : window.looksActive;
}

static FontHandle CaptionFont(bool isSmall)
{
    // Created on the first call and kept, so callers must not delete them. The index is 0 for the
    // usual caption and 1 for the small one.
    static const FontHandle fonts[] = {CreateFontA(-12, FW_BOLD, ""), CreateFontA(-11, FW_BOLD, "")};
    return fonts[isSmall];
}

// Each pixel is the mean of those that it stands for.
static IconPicture Reduced(const IconPicture& icon)
{
    IconPicture result;
    result.size = {kSmallIcon, kSmallIcon};
    for (int32_t y = 0; y < kSmallIcon; ++y)
        for (int32_t x = 0; x < kSmallIcon; ++x) {
            // Weighting keeps the colours of transparent pixels from bleeding in. One opaque red
            // pixel among three transparent ones stays pure red, 255 * 255 / 255, with an alpha of
            // 255 / 4 = 63.
            uint32_t sums[4] = {}, count = 0; // blue, green and red weighted by alpha
            for (int32_t v = y * icon.size.height / kSmallIcon; v < (y + 1) * icon.size.height / kSmallIcon; ++v)
                for (int32_t u = x * icon.size.width / kSmallIcon; u < (x + 1) * icon.size.width / kSmallIcon; ++u) {
                    const uint32_t pixel = icon.pixels[static_cast<size_t>(v) * icon.size.width + u];
                    for (int32_t i = 0; i < 3; ++i)
                        sums[i] += (pixel >> 8 * i & 0xFF) * (pixel >> 24);
                    sums[3] += pixel >> 24;
                    ++count;
                }
            // At least 1, so that a fully transparent block does not divide by zero.
            const uint32_t alpha = std::max(1u, sums[3]);
            result.pixels.push_back(sums[0] / alpha | sums[1] / alpha << 8 | sums[2] / alpha << 16 |
                                    sums[3] / std::max(1u, count) << 24);
        }
    return result;
}

IconHandle SmallIcon(IconHandle icon)
{
    // Each icon is reduced only once, however often captions are painted. An icon that is small
    // enough already stands for itself.
    static std::map<IconHandle, IconHandle> smallIcons;
    IconHandle& small = smallIcons[icon];
    if (!small) {
        const IconPicture& picture = PictureOf(icon);
        small = picture.size.width > kSmallIcon ? CreateIconFrom(Reduced(picture)) : icon;
    }
    return small;
}

static void PaintCaption(DeviceContext dc, const WindowRecord& window, const std::vector<CaptionBox>& boxes)
{
    PixelRect caption = CaptionOf(window);
    const PixelRect line = {caption.left, caption.bottom - 1, caption.right, caption.bottom};
    FillRect(dc, &line, GetSysColorBrush(COLOR_BTNFACE));
    // The bottom line is painted separately, so the caption shrinks before the background, icon
    // and text are laid out in it.
    --caption.bottom;
    const bool isActive = LooksActive(window);
    FillRect(dc, &caption, GetSysColorBrush(isActive ? COLOR_ACTIVECAPTION : COLOR_INACTIVECAPTION));

    PixelRect text = caption;
    if (const PixelRect icon = IconOf(window, caption); !icon.IsEmpty()) {
        DrawIcon(dc, icon.left, icon.top, SmallIcon(window.windowClass->values.icon));
        text.left = icon.right;
    }
    text.left += 3;
    // Boxes run from right to left, so the last one is the leftmost and limits the text.
    text.right = boxes.empty() ? text.right : boxes.back().rect.left - 2;
    const GdiHandle font = SelectObject(dc, CaptionFont(window.exStyle & WS_EX_TOOLWINDOW));
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, GetSysColor(isActive ? COLOR_CAPTIONTEXT : COLOR_INACTIVECAPTIONTEXT));
    DrawTextA(dc, window.text.c_str(), -1, &text, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
    SelectObject(dc, font);
}

void PaintFrame(WindowHandle handle)
{
    const WindowRecord& window = *RecordOf(handle);
    if (!IsShown(window))
        return;
    const DeviceContext dc = GetWindowDC(handle);
    const std::vector<CaptionBox> boxes = BoxesOf(window);
    PaintBorder(dc, window);
    if (CaptionHeight(window))
        PaintCaption(dc, window, boxes);
    if (PixelRect bar = MenuBarOf(window); !bar.IsEmpty()) {
        PaintMenuBar(handle, dc, bar);
    }
    // Painted last, as they lie on top of the caption or the menu bar.
    for (const CaptionBox& box : boxes)
        PaintBox(dc, box, handle == pressedWindow && box.hit == pressedHit);
    ReleaseDC(handle, dc);
}

// Follows the mouse from the press until the button is up and returns whether it was let go over
// the same box. The caller carries out the command.
bool TrackCaptionBox(WindowHandle window, int32_t hit)
{
    const auto show = [&](int32_t pressed) {
        // Repaints only on a change, not on each mouse move. The new value is stored even if the
        // window is gone.
        if (std::exchange(pressedHit, pressed) != pressed && IsWindow(window))
            PaintFrame(window);
    };
    // Has to be set before the first show, since PaintFrame compares it with the window that it
    // paints.
    pressedWindow = window;
    show(hit);
    // With the capture, moves and the release arrive even when the mouse is outside the window.
    // Losing it to another window ends the loop.
    SetCapture(window);
    bool isUp = false, isInside = false;
    RunModalLoop([&] { return isUp || GetCapture() != window; },
                 [&](const WindowMessage& message) {
                     if (message.message != WM_MOUSEMOVE && message.message != WM_LBUTTONUP)
                         return message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST;
                     isInside = HitFrame(window, message.point) == hit;
                     isUp = message.message == WM_LBUTTONUP;
                     show(isInside && !isUp ? hit : HTNOWHERE);
                     return true;
                 });
    // Needed when the capture was lost with the box still drawn as pressed; after a normal release
    // nothing changes and nothing is painted.
    show(HTNOWHERE);
    pressedWindow = nullptr;
    if (GetCapture() == window)
        ReleaseCapture();
    // Without a release, as when the capture was lost, the press counts as cancelled even if the
    // mouse was last over the box.
    return isUp && isInside;
}
