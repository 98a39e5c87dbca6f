/*
 * Runs and paints a horizontal slider. Arrow keys, clicks beside the thumb and drags all reach
 * Move, which clamps the position, repaints and then sends WM_HSCROLL to the parent. A drag goes
 * from Press through Drag to LetGo and holds the mouse capture meanwhile. PlaceOf turns a position
 * into pixels and Drag does the reverse, so their arithmetic must stay in step. What the program
 * sets goes through Set, which sends the parent nothing.
 */
#include "Platform/Gdi/Drawing.h"
#include "Platform/User/Controls/ControlBase.h"
#include "Platform/User/Controls/ScrollBar.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/MessageLoop.h"

#include <utility>

namespace {

constexpr int32_t kThumbWidth = 10;
constexpr int32_t kPagesInRange = 5;

// It moves its thumb itself and then tells of it; the parent may put it elsewhere.
class Trackbar : public ControlBase {
public:
    using ControlBase::ControlBase;
    LRESULT Take(uint32_t message, WPARAM wParam, LPARAM lParam) override;

private:
    int32_t PlaceOf(int32_t value) const; // of the thumb's middle
    PixelRect Thumb() const;

    void Press(PixelPoint point);
    void Drag(PixelPoint point);
    void LetGo();
    void Scroll(uint32_t code);
    void Move(uint32_t code, int32_t to);
    void Tell(uint32_t code) const;
    LRESULT Set(int32_t& value, int32_t to, bool redraw);

    void Paint(DeviceContext dc, const PixelRect& area) override;

    int32_t minimum = 0, maximum = 100, position = 0;
    int32_t thumbLength = 20; // down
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
    // Unlike the others, this has its value in wParam, and so it has no redraw flag.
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
        if (const std::optional<uint32_t> code = ScrollCodeOf(static_cast<int32_t>(wParam)))
            Scroll(*code);
        // The base class sees the key too, even when it has scrolled.
        break;
    case WM_GETDLGCODE:
        // Without this a dialog would take the arrow keys to move through the group.
        return DLGC_WANTARROWS;
    }
    return ControlBase::Take(message, wParam, lParam);
}

LRESULT Trackbar::Set(int32_t& value, int32_t to, bool redraw)
{
    value = to;
    // Also corrects `value` when that is the position itself. std::clamp needs ordered bounds, and
    // the minimum may pass the maximum until both are set: with 200 and 100 the position becomes
    // 200.
    position = std::clamp(position, minimum, std::max(minimum, maximum));
    if (redraw)
        RedrawNow();
    return 0;
}

int32_t Trackbar::PlaceOf(int32_t value) const
{
    // The thumb covers kThumbWidth + 1 pixels, which its middle can't travel. Half the span rounds
    // to the nearest pixel: width 111, range 0 to 100 and value 50 give (100 * 50 + 50) / 100 =
    // 50, plus 5 is 55. An empty range counts as 1, against division by zero.
    const int64_t room = std::max(0, Area().Width() - kThumbWidth - 1), span = std::max(1, maximum - minimum);
    return kThumbWidth / 2 + static_cast<int32_t>((room * (int64_t{value} - minimum) + span / 2) / span);
}

PixelRect Trackbar::Thumb() const
{
    const int32_t height = Area().Height(), length = std::min(thumbLength, height);
    return RectAt({PlaceOf(position) - kThumbWidth / 2, (height - length) / 2}, {kThumbWidth + 1, length});
}

void Trackbar::Tell(uint32_t code) const
{
    // Other codes carry 0; the parent can ask for the position, which has already changed.
    const int32_t value = code == SB_THUMBTRACK || code == SB_THUMBPOSITION ? position : 0;
    SendMessageA(GetParent(window), WM_HSCROLL, static_cast<WPARAM>(PackHalves(code, value)), AsParam(window));
}

void Trackbar::Move(uint32_t code, int32_t to)
{
    const int32_t target = std::clamp(to, minimum, std::max(minimum, maximum));
    // A drag within the same step stays silent.
    if (std::exchange(position, target) == target)
        return;
    RedrawNow();
    Tell(code);
}

void Trackbar::Scroll(uint32_t code)
{
    // 0 to 100 gives pages of 20; a range under 5 would give 0 and never move.
    const int32_t page = std::max(1, (maximum - minimum) / kPagesInRange);
    Move(code, ScrolledPlace(code, position, page, minimum, maximum));
    // Sent even when the thumb was already at the end.
    Tell(SB_ENDSCROLL);
}

void Trackbar::Press(PixelPoint point)
{
    if (!Thumb().Contains(point))
        return Scroll(point.x < PlaceOf(position) ? SB_PAGEUP : SB_PAGEDOWN);
    isDragged = true;
    // Drag subtracts this, so the thumb doesn't jump to centre itself under the pointer.
    grip = point.x - PlaceOf(position);
    SetCapture(window);
}

void Trackbar::Drag(PixelPoint point)
{
    const int64_t room = std::max(1, Area().Width() - kThumbWidth - 1);
    // Where the thumb's left edge would be, kept within its travel: a pointer beyond either end
    // gives the minimum or maximum.
    const int64_t along = std::clamp<int64_t>(point.x - grip - kThumbWidth / 2, 0, room);
    Move(SB_THUMBTRACK, minimum + static_cast<int32_t>((along * (int64_t{maximum} - minimum) + room / 2) / room));
}

void Trackbar::LetGo()
{
    // ReleaseCapture brings WM_CAPTURECHANGED back here. The flag is cleared first, so the parent
    // hears of the end once.
    if (!std::exchange(isDragged, false))
        return;
    if (GetCapture() == window)
        ReleaseCapture();
    Tell(SB_THUMBPOSITION);
    Tell(SB_ENDSCROLL);
}

void Trackbar::Paint(DeviceContext dc, const PixelRect& area)
{
    FillRect(dc, &area, AskForBackground(dc, WM_CTLCOLORSTATIC, COLOR_BTNFACE));
    const int32_t middle = area.Height() / 2;
    PixelRect groove = {kThumbWidth / 2 - 2, middle - 2, area.Width() - kThumbWidth / 2 + 2, middle + 2};
    DrawEdge(dc, &groove, EDGE_SUNKEN, BF_RECT);
    PixelRect thumb = Thumb();
    DrawEdge(dc, &thumb, IsEnabled() ? EDGE_RAISED : BDR_RAISEDINNER, BF_RECT | BF_MIDDLE);
    if (GetFocus() == window)
        DrawFocusRect(dc, &area);
}

} // namespace

void RegisterTrackbarClass()
{
    RegisterControlClass<Trackbar>("msctls_trackbar32", 0);
}
