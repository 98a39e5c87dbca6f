/*
 * Provides what the control classes share: registration, the painting frame, redrawing, focus,
 * notices to the parent and text measuring. A control's Take handles its own messages and passes
 * the rest to ControlBase::Take, which prepares a device context and calls the control's Paint.
 * TextRuler measures with the control's font on the screen's device context, so it also works
 * outside painting.
 */
#include "Platform/User/Controls/ControlBase.h"

#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Text/TextDrawing.h"
#include "Platform/Kernel/Files/FileNames.h"
#include "Platform/User/Input/MessageLoop.h"

#include <algorithm>
#include <vector>

void RegisterControlClasses()
{
    RegisterButtonClass();
    RegisterStaticClass();
    RegisterEditClass();
    RegisterComboBoxClass();
    RegisterListBoxClass();
    RegisterScrollBarClass();
    RegisterTrackbarClass();
    RegisterProgressBarClass();
}

static FontHandle FontOf(WindowHandle control)
{
    const WindowRecord* record = RecordOf(control);
    return record && record->font ? record->font : GetStockObject(DEFAULT_GUI_FONT);
}

LRESULT ControlBase::Take(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_PAINT: {
        PaintRecord paint;
        const DeviceContext dc = BeginPaint(window, &paint);
        // Without a device context there is nothing to paint or to end.
        if (!dc)
            return 0;
        const GdiHandle font = SelectObject(dc, FontOf(window));
        SetBkMode(dc, TRANSPARENT);
        Paint(dc, Area());
        // The earlier font goes back in before EndPaint gives up the device context.
        SelectObject(dc, font);
        EndPaint(window, &paint);
        return 0;
    }
    case WM_ERASEBKGND:
        return true; // painting covers it
    case WM_SETTEXT: {
        // The text is stored first, then drawn.
        const LRESULT result = DefWindowProcA(window, message, wParam, lParam);
        Redraw();
        return result;
    }
    case WM_SETFOCUS:
    case WM_KILLFOCUS:
    case WM_ENABLE:
    case WM_SIZE:
        Redraw();
        break;
    }
    return DefWindowProcA(window, message, wParam, lParam);
}

PixelRect ControlBase::Area() const
{
    PixelRect area;
    GetClientRect(window, &area);
    return area;
}

LRESULT ControlBase::HandOut(const std::string& text, LPARAM buffer)
{
    // Copies the closing zero too: "abc" takes 4 bytes of the buffer and answers 3. The caller
    // must have made it large enough.
    std::copy_n(text.c_str(), text.size() + 1, FromParam<char*>(buffer));
    return static_cast<LRESULT>(text.size());
}

std::string ControlBase::Text() const
{
    const WindowRecord* record = RecordOf(window);
    return record ? record->text : "";
}

int32_t ControlBase::LineHeight() const
{
    return TextRuler(window).LineHeight();
}

void ControlBase::RedrawNow() const
{
    Redraw();
    UpdateWindow(window);
}

void ControlBase::SinkBorder() const
{
    // Child controls trade the flat border for a sunken edge; popups keep theirs.
    if (!(Style() & WS_BORDER) || !(Style() & WS_CHILD))
        return;
    SetWindowLongA(window, GWL_STYLE, Style() & ~WS_BORDER);
    SetWindowLongA(window, GWL_EXSTYLE, GetWindowLongA(window, GWL_EXSTYLE) | WS_EX_CLIENTEDGE);
}

void ControlBase::TellParent(uint32_t code) const
{
    // The identifier is in the low half and the code in the high one: control 5 with code 1 sends
    // 0x10005.
    SendMessageA(GetParent(window), WM_COMMAND, LowWord(Id()) | code << 16, AsParam(window));
}

bool ControlBase::TakeFocus() const
{
    SetFocus(window);
    // Handlers that run during SetFocus may have moved the focus on.
    return GetFocus() == window;
}

BrushHandle ControlBase::AskForBackground(DeviceContext dc, uint32_t message, int32_t usualColor) const
{
    // The usual colors are set before asking, so that the parent can replace them in its handler.
    // If it returns no brush, the usual one is used.
    SetTextColor(dc, GetSysColor(IsEnabled() ? COLOR_BTNTEXT : COLOR_GRAYTEXT));
    SetBkColor(dc, GetSysColor(usualColor));
    const LRESULT brush = SendMessageA(GetParent(window), message, reinterpret_cast<WPARAM>(dc), AsParam(window));
    return brush ? FromParam<BrushHandle>(brush) : GetSysColorBrush(usualColor);
}

TextRuler::TextRuler(WindowHandle control) : dc(GetDC(nullptr)), before(SelectObject(dc, FontOf(control)))
{
}

TextRuler::~TextRuler()
{
    // The font must be out of the device context before that is released.
    SelectObject(dc, before);
    ReleaseDC(nullptr, dc);
}

int32_t TextRuler::WidthOf(std::string_view text) const
{
    PixelSize size;
    GetTextExtentPoint32A(dc, text.data(), static_cast<int32_t>(text.size()), &size);
    return size.width;
}

int32_t TextRuler::LineHeight() const
{
    TextMetrics metrics;
    GetTextMetricsA(dc, &metrics);
    return metrics.height;
}

int32_t TextRuler::PlaceAt(std::string_view text, int32_t x) const
{
    // Offsets in bytes, but between whole characters, so that the answer never splits one.
    std::vector<size_t> places = {0}; // between the characters
    for (std::string_view rest = text; !rest.empty(); places.push_back(text.size() - rest.size()))
        TakeNameCharacter(rest);
    const auto xOf = [&](size_t place) { return WidthOf(text.substr(0, place)); };
    // The last place is left out of the search, so `after` can be read even when x lies beyond the
    // text.
    const auto after = std::ranges::upper_bound(places.begin(), places.end() - 1, x, {}, xOf);
    const size_t before = after == places.begin() ? 0 : after[-1];
    // The nearer side wins, the left one at a tie. With two characters 6 wide, x = 8 lies between
    // 6 and 12 and gives place 1; x = 20 gives 2.
    return static_cast<int32_t>(x - xOf(before) <= xOf(*after) - x ? before : *after);
}
