#include "Platform/Gdi/Drawing.h"
#include "Platform/User/Controls/ControlBase.h"
#include "Platform/User/Controls/SystemClasses.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/MessageLoop.h"

#include <utility>

namespace {

constexpr int32_t kThumbWidth = 10; // along the bar
constexpr int32_t kPagesInRange = 5;

// It moves its thumb itself and then tells of it; the parent may put it elsewhere.
class Trackbar : public ControlBase {
public:
    using ControlBase::ControlBase;
    LRESULT Take(uint32_t message, WPARAM wParam, LPARAM lParam) override;

private:
    bool IsUpright() const { return Style() & TBS_VERT; }
    int32_t Along(PixelPoint point) const { return IsUpright() ? point.y : point.x; }
    int32_t Length() const { return IsUpright() ? Area().Height() : Area().Width(); }
    // A rectangle by where it lies along and across the bar.
    PixelRect Turned(const PixelRect& rect) const;
    int32_t PlaceOf(int32_t value) const; // of the thumb's middle
    PixelRect Thumb() const;

    void Press(PixelPoint point);
    void Drag(PixelPoint point);
    void LetGo();
    void TakeKey(int32_t key);
    void Move(uint32_t code, int32_t to);
    void Tell(uint32_t code) const;
    LRESULT Set(int32_t& value, int32_t to, bool redraw);

    void Paint(DeviceContext dc, const PixelRect& area) override;

    int32_t minimum = 0, maximum = 100, position = 0;
    int32_t thumbLength = 20; // across the bar
    bool isDragged = false;
    int32_t grip = 0; // from the thumb's middle to the pointer
};

LRESULT Trackbar::Take(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case TBM_GETPOS:
        return position;
    case TBM_GETRANGEMIN:
        return minimum;
    case TBM_GETRANGEMAX:
        return maximum;
    case TBM_SETPOS:
        return Set(position, static_cast<int32_t>(lParam), wParam);
    case TBM_SETRANGEMIN:
        return Set(minimum, static_cast<int32_t>(lParam), wParam);
    case TBM_SETRANGEMAX:
        return Set(maximum, static_cast<int32_t>(lParam), wParam);
    case TBM_SETTHUMBLENGTH:
        return Set(thumbLength, static_cast<int32_t>(wParam), true);

    case WM_LBUTTONDOWN:
        if (TakeFocus())
            Press(PointOf(lParam));
        return 0;
    case WM_MOUSEMOVE:
        if (isDragged)
            Drag(PointOf(lParam));
        return 0;
    case WM_LBUTTONUP:
    case WM_CAPTURECHANGED:
        LetGo();
        return 0;
    case WM_KEYDOWN:
        TakeKey(static_cast<int32_t>(wParam));
        break;
    case WM_GETDLGCODE:
        return DLGC_WANTARROWS;
    }
    return ControlBase::Take(message, wParam, lParam);
}

LRESULT Trackbar::Set(int32_t& value, int32_t to, bool redraw)
{
    value = to;
    position = std::clamp(position, minimum, std::max(minimum, maximum));
    if (redraw)
        RedrawNow();
    return 0;
}

PixelRect Trackbar::Turned(const PixelRect& rect) const
{
    return IsUpright() ? PixelRect{rect.top, rect.left, rect.bottom, rect.right} : rect;
}

int32_t Trackbar::PlaceOf(int32_t value) const
{
    const int64_t room = std::max(0, Length() - kThumbWidth - 1), span = std::max(1, maximum - minimum);
    return kThumbWidth / 2 + static_cast<int32_t>((room * (int64_t{value} - minimum) + span / 2) / span);
}

PixelRect Trackbar::Thumb() const
{
    const int32_t across = IsUpright() ? Area().Width() : Area().Height();
    const int32_t length = std::min(thumbLength, across), middle = PlaceOf(position);
    const int32_t start = (across - length) / 2;
    return Turned({middle - kThumbWidth / 2, start, middle + kThumbWidth / 2 + 1, start + length});
}

void Trackbar::Tell(uint32_t code) const
{
    const int32_t value = code == SB_THUMBTRACK || code == SB_THUMBPOSITION ? position : 0;
    SendMessageA(GetParent(window), IsUpright() ? WM_VSCROLL : WM_HSCROLL, static_cast<WPARAM>(PackHalves(code, value)),
                 AsParam(window));
}

void Trackbar::Move(uint32_t code, int32_t to)
{
    const int32_t target = std::clamp(to, minimum, std::max(minimum, maximum));
    if (std::exchange(position, target) == target)
        return;
    RedrawNow();
    Tell(code);
}

void Trackbar::Press(PixelPoint point)
{
    const int32_t page = std::max(1, (maximum - minimum) / kPagesInRange);
    if (!Thumb().Contains(point)) {
        const bool isBefore = Along(point) < PlaceOf(position);
        Move(isBefore ? SB_PAGEUP : SB_PAGEDOWN, position + (isBefore ? -page : page));
        return Tell(SB_ENDSCROLL);
    }
    isDragged = true;
    grip = Along(point) - PlaceOf(position);
    SetCapture(window);
}

void Trackbar::Drag(PixelPoint point)
{
    const int64_t room = std::max(1, Length() - kThumbWidth - 1);
    const int64_t along = std::clamp<int64_t>(Along(point) - grip - kThumbWidth / 2, 0, room);
    Move(SB_THUMBTRACK, minimum + static_cast<int32_t>((along * (int64_t{maximum} - minimum) + room / 2) / room));
}

void Trackbar::LetGo()
{
    if (!std::exchange(isDragged, false))
        return;
    if (GetCapture() == window)
        ReleaseCapture();
    Tell(SB_THUMBPOSITION);
    Tell(SB_ENDSCROLL);
}

void Trackbar::TakeKey(int32_t key)
{
    const int32_t page = std::max(1, (maximum - minimum) / kPagesInRange);
    const struct {
        int32_t key;
        uint32_t code;
        int32_t to;
    } moves[] = {
        {VK_LEFT, SB_LINEUP, position - 1},
        {VK_UP, SB_LINEUP, position - 1},
        {VK_RIGHT, SB_LINEDOWN, position + 1},
        {VK_DOWN, SB_LINEDOWN, position + 1},
        {VK_PRIOR, SB_PAGEUP, position - page},
        {VK_NEXT, SB_PAGEDOWN, position + page},
        {VK_HOME, SB_TOP, minimum},
        {VK_END, SB_BOTTOM, maximum},
    };
    for (const auto& move : moves)
        if (move.key == key) {
            Move(move.code, move.to);
            Tell(SB_ENDSCROLL);
            return;
        }
}

void Trackbar::Paint(DeviceContext dc, const PixelRect& area)
{
    constexpr int32_t kTicks = 10, kTickLength = 3;
    FillRect(dc, &area, AskForBackground(dc, WM_CTLCOLORSTATIC, COLOR_BTNFACE));
    const int32_t middle = (IsUpright() ? area.Width() : area.Height()) / 2;
    PixelRect groove = Turned({kThumbWidth / 2 - 2, middle - 2, Length() - kThumbWidth / 2 + 2, middle + 2});
    DrawEdge(dc, &groove, EDGE_SUNKEN, BF_RECT);

    PixelRect thumb = Thumb();
    const int32_t below = IsUpright() ? thumb.right : thumb.bottom;
    for (int32_t i = 0; i <= kTicks && !(Style() & TBS_NOTICKS); ++i) {
        const int32_t at = kThumbWidth / 2 + (Length() - kThumbWidth - 1) * i / kTicks;
        const PixelRect tick = Turned({at, below, at + 1, below + kTickLength});
        FillRect(dc, &tick, GetSysColorBrush(COLOR_BTNSHADOW));
    }
    DrawEdge(dc, &thumb, IsEnabled() ? EDGE_RAISED : BDR_RAISEDINNER, BF_RECT | BF_MIDDLE);
    if (GetFocus() == window)
        DrawFocusRect(dc, &area);
}

} // namespace

void RegisterTrackbarClass()
{
    RegisterSystemClass({.name = "msctls_trackbar32",
                         .procedure = ControlProcedure<Trackbar>,
                         .cursor = LoadCursorA(nullptr, IDC_ARROW)});
}
