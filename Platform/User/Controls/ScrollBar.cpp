/*
 * Implements the SCROLLBAR control and the functions with which programs read and set it. Press,
 * Follow, Repeat and LetGo turn the mouse into scroll codes that Tell sends to the parent; `held`
 * says which part is in use between them. Input does not change `position`: the parent answers a
 * code by calling SetScrollPos, and until then only a dragged thumb moves. Painting and hit
 * testing both rest on Measure, so they agree on where the parts are. ScrollCodeOf and
 * ScrolledPlace serve other controls that scroll too.
 */
#include "Platform/User/Controls/ScrollBar.h"

#include "Platform/Gdi/Drawing.h"
#include "Platform/User/Controls/ControlBase.h"
#include "Platform/User/Controls/ControlGlyphs.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/MessageLoop.h"

#include <utility>

namespace {

constexpr uintptr_t kRepeatTimer = 1;
constexpr uint32_t kFirstRepeat = 400, kRepeat = 50;  // milliseconds that a part is held
constexpr int32_t kShortestThumb = 8, kFarAway = 150; // pixels; further away a dragged thumb goes back

// In the order of the parts along the bar. PartRect uses the values as indexes, so a new part must
// be put in its place both here and there.
enum class BarPart { kNone, kLineUp, kPageUp, kThumb, kPageDown, kLineDown };

// Lengths along the bar.
struct BarMeasures {
    int32_t length = 0, arrow = 0;
    int32_t thumbStart = 0, thumbEnd = 0; // equal when there is no room for a thumb
    // The way the thumb can move: a length of 200 with arrows of 16 and a thumb of 56 leaves 112.
    int32_t Track() const { return length - 2 * arrow - (thumbEnd - thumbStart); }
};

class ScrollBar : public ControlBase {
public:
    using ControlBase::ControlBase;
    LRESULT Take(uint32_t message, WPARAM wParam, LPARAM lParam) override;

    int32_t SetPosition(int32_t value, bool redraw);
    void SetRange(int32_t from, int32_t to, bool redraw);
    void SetPage(int32_t value);
    void SetOff(bool off);

    int32_t minimum = 0, maximum = 0, position = 0, page = 0;

private:
    bool IsUpright() const { return Style() & SBS_VERT; }
    int32_t Along(PixelPoint point) const { return IsUpright() ? point.y : point.x; }
    BarMeasures Measure() const;
    PixelRect PartRect(BarPart part) const;
    BarPart PartAt(PixelPoint point) const;

    void Press(PixelPoint point);
    void Follow(PixelPoint point);
    void Repeat();
    void LetGo();
    void Tell(uint32_t code, int32_t value = 0) const;
    void Show(bool redraw) const;
    void Use() const;

    void Paint(DeviceContext dc, const PixelRect& area) override;

    bool isOff = false;   // the program disabled it
    // Kept apart from `isOff`, so that a program enabling the bar does not bring an empty one to
    // life.
    bool isEmpty = false; // it was given a range with nothing to scroll
    BarPart held = BarPart::kNone;
    // Repeat tests it against the held part, and Paint uses it to show an arrow pressed or not.
    PixelPoint pointer;  // while a part is held
    int32_t grip = 0;    // from the start of the thumb to the pointer that drags it
    int32_t dragged = 0; // where the thumb is dragged to
};

LRESULT ScrollBar::Take(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_LBUTTONDOWN:
        // A bar that is no tab stop works without taking the focus from the control that has it.
        if (!(Style() & WS_TABSTOP) || TakeFocus())
            Press(PointOf(lParam));
        return 0;
    case WM_MOUSEMOVE:
        if (wParam & MK_LBUTTON)
            Follow(PointOf(lParam));
        else
            LetGo(); // a loop of the parent's has taken the release
        return 0;
    case WM_LBUTTONUP:
    case WM_CAPTURECHANGED:
        LetGo();
        return 0;
    case WM_TIMER:
        Repeat();
        return 0;
    case WM_KEYDOWN:
        if (const std::optional<uint32_t> code = ScrollCodeOf(static_cast<int32_t>(wParam))) {
            Tell(*code);
            // A key press counts as a whole scroll, so its end follows at once.
            Tell(SB_ENDSCROLL);
        }
        break;
    case WM_GETDLGCODE:
        return DLGC_WANTARROWS;
    }
    return ControlBase::Take(message, wParam, lParam);
}

// Where things are.

BarMeasures ScrollBar::Measure() const
{
    const PixelSize size = Area().Size();
    const int32_t thickness = IsUpright() ? size.width : size.height;
    BarMeasures bar;
    bar.length = IsUpright() ? size.height : size.width;
    // In a bar too short for two square arrows, each takes half.
    bar.arrow = std::min(thickness, bar.length / 2);
    const int64_t track = bar.length - 2 * bar.arrow, span = int64_t{maximum} - minimum;
    // The range holds the possible starts of a page, so the whole is span + page. For 30 lines
    // with 10 to a page the range is 0 to 20; a bar 200 long and 16 thick has a track of 168 and a
    // thumb of 168 * 10 / 30 = 56.
    const int64_t thumb = page > 0 ? track * page / (span + page) : thickness;
    const auto length = static_cast<int32_t>(std::max<int64_t>(thumb, kShortestThumb));
    // Both ends of the thumb stay 0 here, by which PartAt and Paint know that there is none.
    if (!IsEnabled() || span <= 0 || length >= track)
        return bar;
    // While dragged, the thumb follows the pointer even if the parent does not set the position
    // until the release.
    const int32_t shown = held == BarPart::kThumb ? dragged : position;
    // Continuing the example, position 10 of 0 to 20 puts the thumb at 16 + 112 * 10 / 20 = 72.
    bar.thumbStart = bar.arrow + static_cast<int32_t>((track - length) * (int64_t{shown} - minimum) / span);
    bar.thumbEnd = bar.thumbStart + length;
    return bar;
}

// Must not be called with kNone, whose index would be -1. Without a thumb the rectangles of the
// page parts mean nothing, so PartAt does not ask for them then.
PixelRect ScrollBar::PartRect(BarPart part) const
{
    const BarMeasures bar = Measure();
    const int32_t ends[] = {0, bar.arrow, bar.thumbStart, bar.thumbEnd, bar.length - bar.arrow, bar.length};
    const int32_t index = static_cast<int32_t>(part) - 1;
    PixelRect rect = Area();
    (IsUpright() ? rect.top : rect.left) = ends[index];
    (IsUpright() ? rect.bottom : rect.right) = ends[index + 1];
    return rect;
}

BarPart ScrollBar::PartAt(PixelPoint point) const
{
    const BarMeasures bar = Measure();
    const bool hasThumb = bar.thumbEnd > bar.thumbStart;
    for (const BarPart part :
         {BarPart::kLineUp, BarPart::kLineDown, BarPart::kThumb, BarPart::kPageUp, BarPart::kPageDown})
        if ((hasThumb || part == BarPart::kLineUp || part == BarPart::kLineDown) && PartRect(part).Contains(point))
            return part;
    return BarPart::kNone;
}

// Use.

void ScrollBar::Tell(uint32_t code, int32_t value) const
{
    SendMessageA(GetParent(window), IsUpright() ? WM_VSCROLL : WM_HSCROLL, static_cast<WPARAM>(PackHalves(code, value)),
                 AsParam(window));
}

void ScrollBar::Press(PixelPoint point)
{
    // Ends a hold whose release never came, so that the parent still gets its SB_ENDSCROLL.
    LetGo();
    held = PartAt(point);
    if (held == BarPart::kNone)
        return;
    pointer = point;
    SetCapture(window);
    if (held == BarPart::kThumb) {
        // Set before Measure, which places a held thumb by `dragged`; an old value would give a
        // wrong grip. A thumb at 72 pressed at 80 gives 8.
        dragged = position;
        grip = Along(point) - Measure().thumbStart;
        RedrawNow();
        return;
    }
    RedrawNow();
    // Started before Use, whose message may lead to LetGo: the timer that it kills must not be
    // started again afterwards.
    SetTimer(window, kRepeatTimer, kFirstRepeat, nullptr);
    Use();
}

// The part that is held, once.
void ScrollBar::Use() const
{
    Tell(held == BarPart::kLineUp     ? SB_LINEUP
         : held == BarPart::kLineDown ? SB_LINEDOWN
         : held == BarPart::kPageUp   ? SB_PAGEUP
                                      : SB_PAGEDOWN);
}

// Only while the pointer is on the part: the thumb stops where it meets the pointer.
void ScrollBar::Repeat()
{
    if (held == BarPart::kNone || held == BarPart::kThumb)
        return;
    // Setting the same timer again replaces the long first delay with the short one. It runs on
    // while the pointer is off the part, so scrolling resumes when the pointer returns.
    SetTimer(window, kRepeatTimer, kRepeat, nullptr);
    if (PartAt(pointer) == held)
        Use();
}

void ScrollBar::Follow(PixelPoint point)
{
    pointer = point;
    if (held == BarPart::kNone)
        return;
    // An arrow changes its look as the pointer leaves or enters it.
    if (held != BarPart::kThumb)
        return RedrawNow();
    const BarMeasures bar = Measure();
    const int32_t track = std::max(1, bar.Track());
    const int64_t moved = std::clamp(Along(point) - grip - bar.arrow, 0, track);
    // Rounds to the nearest value: with a track of 112, a range of 0 to 20 and a grip of 8, a
    // pointer at 100 has moved the thumb by 76, which gives (1520 + 56) / 112 = 14.
    int32_t target = minimum + static_cast<int32_t>((moved * (int64_t{maximum} - minimum) + track / 2) / track);
    if (!Area().Inset(-kFarAway, -kFarAway).Contains(point))
        target = position;
    // Several pixels can mean the same value; the parent hears only of a new one.
    if (std::exchange(dragged, target) == target)
        return;
    RedrawNow();
    Tell(SB_THUMBTRACK, target);
}

void ScrollBar::LetGo()
{
    // Cleared first, since ReleaseCapture leads back here through WM_CAPTURECHANGED. From now on
    // Measure uses `position` again, so the last redraw puts the thumb where the parent has set
    // it.
    const BarPart part = std::exchange(held, BarPart::kNone);
    if (part == BarPart::kNone)
        return;
    KillTimer(window, kRepeatTimer);
    if (GetCapture() == window)
        ReleaseCapture();
    if (part == BarPart::kThumb)
        Tell(SB_THUMBPOSITION, dragged);
    Tell(SB_ENDSCROLL);
    RedrawNow();
}

// Values.

void ScrollBar::Show(bool redraw) const
{
    if (redraw)
        RedrawNow();
}

int32_t ScrollBar::SetPosition(int32_t value, bool redraw)
{
    // The upper bound is never below the lower one, as std::clamp requires, even for a range such
    // as 0 to -1. During a drag the new position shows only after the release.
    const int32_t before = std::exchange(position, std::clamp(value, minimum, std::max(minimum, maximum)));
    Show(redraw && before != position);
    return before;
}

void ScrollBar::SetRange(int32_t from, int32_t to, bool redraw)
{
    const bool changes = from != minimum || to != maximum;
    minimum = from;
    maximum = to;
    // Pulls the position into the new range, so callers must set the range before a position that
    // only fits the new one.
    position = std::clamp(position, minimum, std::max(minimum, maximum));
    if (std::exchange(isEmpty, maximum <= minimum) != isEmpty)
        EnableWindow(window, !isEmpty && !isOff);
    Show(redraw && changes);
}

void ScrollBar::SetPage(int32_t value)
{
    if (std::exchange(page, value) != value)
        Redraw();
}

void ScrollBar::SetOff(bool off)
{
    isOff = off;
    EnableWindow(window, !isOff && !isEmpty);
}

void ScrollBar::Paint(DeviceContext dc, const PixelRect& area)
{
    FillRect(dc, &area, GetSysColorBrush(COLOR_SCROLLBAR));
    const auto paintArrow = [&](BarPart part, ArrowDirection direction) {
        const PixelRect rect = PartRect(part);
        // The arrow comes up while the pointer is off it, though it is still held.
        const bool isDown = held == part && rect.Contains(pointer);
        DrawRaisedButton(dc, rect, isDown);
        const PixelRect arrow = isDown ? rect.Moved({1, 1}) : rect;
        // The light copy, one pixel down and right beneath the dark one, makes a disabled arrow
        // look engraved.
        if (!IsEnabled())
            DrawArrow(dc, arrow.Moved({1, 1}), direction, COLOR_BTNHIGHLIGHT);
        DrawArrow(dc, arrow, direction, IsEnabled() ? COLOR_BTNTEXT : COLOR_BTNSHADOW);
    };
    paintArrow(BarPart::kLineUp, IsUpright() ? ArrowDirection::kUp : ArrowDirection::kLeft);
    paintArrow(BarPart::kLineDown, IsUpright() ? ArrowDirection::kDown : ArrowDirection::kRight);
    if (const PixelRect thumb = PartRect(BarPart::kThumb); !thumb.IsEmpty())
        DrawRaisedButton(dc, thumb, false);
    if (GetFocus() == window) {
        const PixelRect focus = PartRect(BarPart::kThumb).Inset(3, 3);
        DrawFocusRect(dc, &focus);
    }
}

// Null for windows of another class.
ScrollBar* BarOf(WindowHandle window)
{
    const WindowRecord* record = RecordOf(window);
    return record ? dynamic_cast<ScrollBar*>(record->state.get()) : nullptr;
}

} // namespace

int32_t GetScrollPos(WindowHandle bar)
{
    const ScrollBar* control = BarOf(bar);
    return control ? control->position : 0;
}

int32_t SetScrollPos(WindowHandle bar, int32_t position, bool redraw)
{
    ScrollBar* control = BarOf(bar);
    return control ? control->SetPosition(position, redraw) : 0;
}

bool GetScrollRange(WindowHandle bar, int32_t* minimum, int32_t* maximum)
{
    // Both results are written even if the window is no scroll bar, so neither pointer may be
    // null.
    const ScrollBar* control = BarOf(bar);
    *minimum = control ? control->minimum : 0;
    *maximum = control ? control->maximum : 0;
    return control;
}

bool SetScrollRange(WindowHandle bar, int32_t minimum, int32_t maximum, bool redraw)
{
    ScrollBar* control = BarOf(bar);
    if (control)
        control->SetRange(minimum, maximum, redraw);
    return control;
}

bool EnableScrollBar(WindowHandle bar, uint32_t arrows)
{
    ScrollBar* control = BarOf(bar);
    // The arrows have no separate states: any value but ESB_DISABLE_BOTH lets the whole bar work,
    // unless its range is empty.
    if (control)
        control->SetOff(arrows == ESB_DISABLE_BOTH);
    return control;
}

void SetScrollPage(WindowHandle bar, int32_t page)
{
    if (ScrollBar* control = BarOf(bar))
        control->SetPage(page);
}

std::optional<uint32_t> ScrollCodeOf(int32_t key)
{
    // Both pairs of arrow keys work for either direction of a bar.
    constexpr std::pair<int32_t, uint32_t> kCodes[] = {
        {VK_UP, SB_LINEUP},    {VK_LEFT, SB_LINEUP},   {VK_DOWN, SB_LINEDOWN}, {VK_RIGHT, SB_LINEDOWN},
        {VK_PRIOR, SB_PAGEUP}, {VK_NEXT, SB_PAGEDOWN}, {VK_HOME, SB_TOP},      {VK_END, SB_BOTTOM}};
    for (const auto& [each, code] : kCodes)
        if (each == key)
            return code;
    return {};
}

int32_t ScrolledPlace(uint32_t code, int32_t position, int32_t page, int32_t minimum, int32_t maximum)
{
    switch (code) {
    case SB_LINEUP:
        return position - 1;
    case SB_LINEDOWN:
        return position + 1;
    case SB_PAGEUP:
        return position - page;
    case SB_PAGEDOWN:
        return position + page;
    case SB_TOP:
        return minimum;
    case SB_BOTTOM:
        return maximum;
    default:
        return position;
    }
}

void RegisterScrollBarClass()
{
    RegisterControlClass<ScrollBar>("SCROLLBAR", 0);
}
