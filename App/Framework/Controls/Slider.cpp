/*
 * Implements a slider window with up to four thumbs on one track. SliderProc creates a Slider with
 * the window, keeps it in the window's extra bytes and passes messages to Take. Each thumb holds a
 * value and the pixel position worked out from it; SetThumbValue goes from value to pixel and
 * MoveThumbTo from pixel to value. Drag runs its own loop while the button is down, and the parent
 * hears of changes through WM_COMMAND.
 */
#include "App/Framework/Controls/Slider.h"

#include "App/Framework/Controls/BitmapTable.h"
#include "App/Framework/Controls/Control.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Platform/Gdi/Gdi.h"
#include "Platform/User/User.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace {

constexpr size_t kMostThumbs = 4;
constexpr int32_t kSliderSlot = 0; // of the window's extra bytes

struct Thumb {
    int bitmap = 0;
    PixelSize size;
    int32_t position = 0; // of its centre along the track, in pixels
    int32_t value = 0;
    // Numbers count from 1, so that 0 can mean no partner; the thumb itself is at partner - 1 in
    // the vector.
    size_t partner = 0; // a number, or 0
    bool isApart = false;
};

// What a slider's window knows and does.
class Slider {
public:
    explicit Slider(WindowHandle window);

    LRESULT Take(uint32_t message, WPARAM wParam, LPARAM lParam);

private:
    // --- Measures

    uint32_t Style() const { return StyleOf(window); }
    bool IsVertical() const { return Style() & kSliderVertical; }
    int32_t Along(PixelSize size) const { return IsVertical() ? size.height : size.width; }
    int32_t Along(PixelPoint point) const { return IsVertical() ? point.y : point.x; }
    PixelRect Area() const { return ClientRectOf(window); }
    int32_t Margin(const Thumb& thumb) const { return Along(thumb.size) / 2; } // before its first position
    // On a track of 101 pixels a thumb 11 long has a margin of 5 and a travel of 101 - 1 - 10 =
    // 90, so its centre goes from 5 to 95. The result is never negative, which MoveThumbTo needs
    // for its clamp.
    int32_t Travel(const Thumb& thumb) const { return std::max(0, Along(Area().Size()) - 1 - 2 * Margin(thumb)); }
    PixelRect RectOf(const Thumb& thumb) const;

    // --- Thumbs

    void AddThumb(int bitmap, size_t partner);
    void SetBitmap(size_t index, int bitmap);
    void SetRange(int32_t low, int32_t high);
    void SetValue(size_t number, int32_t value, bool isSilent);
    void SetThumbValue(Thumb& thumb, int32_t value);
    void MoveThumbTo(Thumb& thumb, int32_t position);
    void Place(Thumb& thumb, int32_t position);
    void PlaceAll();

    // --- The user

    bool IsDragged() const { return GetCapture() == window; }
    void Drag(PixelPoint point);
    void TellParent(LPARAM news) const { SendMessageA(GetParent(window), WM_COMMAND, GetDlgCtrlID(window), news); }
    void Redraw() const { InvalidateRect(window, nullptr, true); }
    void Erase(DeviceContext dc) const;
    void Paint() const;
    void DrawTrack(DeviceContext dc) const;

    WindowHandle window;
    std::vector<Thumb> thumbs; // the user drags the first
    int32_t minimum = 0;
    int32_t maximum = 0;
    SliderBackground background = nullptr;
};

Slider::Slider(WindowHandle window) : window(window)
{
    // Until a range is set, the values run from 0 to the last pixel. This must come before
    // AddThumb, which limits the new thumb's value to the range.
    maximum = Along(Area().Size()) - 1;
    AddThumb(Style() & kSliderThumbMask, 0);
}

LRESULT Slider::Take(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case kSliderGetValue:
        // Here and in kSliderSetBitmap thumbs count from 0, but in kSliderIsApart and
        // kSliderSetValue from 1.
        return wParam < thumbs.size() ? thumbs[wParam].value : 0;
    case kSliderGetRange:
        return PackHalves(minimum, maximum);
    case kSliderGetBackground:
        return AsParam(background);
    case kSliderIsApart:
        return wParam >= 1 && wParam <= thumbs.size() && thumbs[wParam - 1].isApart ? kSliderThumbApart : 0;
    case kSliderSetValue:
        // The high word of lParam, when not 0, keeps the parent from being told.
        SetValue(LowWord(lParam), LowHalf(wParam), HighWord(lParam) != 0);
        return true;
    case kSliderSetRange:
        SetRange(LowHalf(wParam), HighHalf(wParam));
        return true;
    case kSliderSetBackground:
        background = FromParam<SliderBackground>(wParam);
        return true;
    case kSliderSetBitmap:
        SetBitmap(LowWord(lParam), LowWord(wParam));
        return 0;
    case kSliderAddThumb:
        AddThumb(LowWord(wParam), LowWord(lParam));
        return 0;

    case WM_SIZE:
        PlaceAll();
        return 0;
    case WM_ENABLE:
        Redraw();
        return 0;
    case WM_ERASEBKGND:
        Erase(FromParam<DeviceContext>(wParam));
        return true;
    case WM_PAINT:
        Paint();
        return 0;
    case WM_LBUTTONDOWN:
    // With CS_DBLCLKS the second of two quick presses arrives as a double click, and would
    // otherwise start no drag.
    case WM_LBUTTONDBLCLK:
        Drag({LowHalf(lParam), HighHalf(lParam)});
        return 0;
    case WM_LBUTTONUP:
        // Releasing the capture brings WM_CAPTURECHANGED, which tells the parent, so nothing is
        // sent here.
        if (IsDragged())
            ReleaseCapture();
        return 0;
    case WM_CAPTURECHANGED: // also by an alert in the middle of a drag
        TellParent(PackHalves(kSliderReleased, thumbs.front().value));
        return 0;
    default:
        return DefWindowProcA(window, message, wParam, lParam);
    }
}

// --- Measures

PixelRect Slider::RectOf(const Thumb& thumb) const
{
    const PixelRect area = Area();
    // The position applies along the track; across it the thumb is centred.
    const PixelPoint centre =
        IsVertical() ? PixelPoint{area.Width() / 2, thumb.position} : PixelPoint{thumb.position, area.Height() / 2};
    return RectAt(centre - PixelPoint{thumb.size.width / 2, thumb.size.height / 2}, thumb.size);
}

// --- Thumbs

void Slider::AddThumb(int bitmap, size_t partner)
{
    if (thumbs.size() == kMostThumbs)
        return;
    // A partner has to exist already, so a thumb can't be its own.
    if (partner > thumbs.size())
        partner = 0;
    thumbs.push_back({.bitmap = bitmap, .size = BitmapTableSize(bitmap), .partner = partner});
    if (partner)
        thumbs[partner - 1].partner = thumbs.size();
    SetThumbValue(thumbs.back(), 0);
}

void Slider::SetBitmap(size_t index, int bitmap)
{
    const PixelSize size = BitmapTableSize(bitmap);
    // A bitmap without a size is refused, and the thumb keeps the one it has.
    if (index >= thumbs.size() || size == PixelSize())
        return;
    thumbs[index].bitmap = bitmap;
    thumbs[index].size = size;
    Redraw();
}

void Slider::SetRange(int32_t low, int32_t high)
{
    minimum = low;
    maximum = high;
    // Values outside the new range move to its nearest end: 80 becomes 50 in a range of 0 to 50.
    // The parent is not told, and a wider range later does not bring 80 back.
    PlaceAll();
}

void Slider::SetValue(size_t number, int32_t value, bool isSilent)
{
    // Both 0 and 1 mean the first thumb.
    number = std::max<size_t>(number, 1);
    // While the user drags, the program's values are ignored, so a parent that answers a report by
    // setting one can't pull the thumb away.
    if (IsDragged() || number > thumbs.size())
        return;
    Thumb& thumb = thumbs[number - 1];
    if (value != thumb.value) {
        SetThumbValue(thumb, value);
        if (thumb.partner) {
            Thumb& partner = thumbs[thumb.partner - 1];
            thumb.isApart = partner.isApart = partner.value != value;
        }
    }
    if (!isSilent)
        TellParent(PackHalves(thumbs.size() > 1 ? number : 0, thumb.value));
    // Paints at once instead of when the queue is otherwise empty.
    UpdateWindow(window);
}

void Slider::SetThumbValue(Thumb& thumb, int32_t value)
{
    // The order of min and max matters when the range is empty: a window of no length starts with
    // a maximum of -1, and this then gives the minimum, where std::clamp would be undefined.
    thumb.value = std::max(minimum, std::min(value, maximum));
    const int32_t span = maximum - minimum;
    // Half the span is added to round to the nearest pixel. For 33 in a range of 0 to 100 with a
    // travel of 90, (50 + 2970) / 100 gives 30; a margin of 5 puts the centre at 35.
    Place(thumb, Margin(thumb) + (span > 0 ? (span / 2 + (thumb.value - minimum) * Travel(thumb)) / span : 0));
}

// A press on the thumb's very centre leaves the value alone, also where many values share a pixel.
void Slider::MoveThumbTo(Thumb& thumb, int32_t position)
{
    const int32_t travel = Travel(thumb), offset = std::clamp(position - Margin(thumb), 0, travel);
    // With a range of 0 to 1000 and a travel of 90, the value 335 sits at offset 30, which would
    // read back as 333. A travel of 0 must leave here too, as it is the divisor below.
    if (travel == 0 || Margin(thumb) + offset == thumb.position)
        return;
    thumb.value = minimum + (travel / 2 + (maximum - minimum) * offset) / travel;
    Place(thumb, Margin(thumb) + offset);
}

void Slider::Place(Thumb& thumb, int32_t position)
{
    const PixelRect before = RectOf(thumb);
    thumb.position = position;
    // The old place is included so that the thumb is erased there.
    const PixelRect changed = Union(before, RectOf(thumb));
    InvalidateRect(window, &changed, true);
}

void Slider::PlaceAll()
{
    for (Thumb& thumb : thumbs)
        SetThumbValue(thumb, thumb.value);
}

// --- The user

// The button's release is left in the queue, and ends the drag when it arrives.
void Slider::Drag(PixelPoint point)
{
    // The capture marks the drag for IsDragged and brings in the button's release even outside the
    // window. It is still held when this method returns after a release.
    SetCapture(window);
    // last starts empty, so the press itself counts as a move and is reported.
    for (std::optional<int32_t> last;;) {
        if (Along(point) != last) {
            last = Along(point);
            MoveThumbTo(thumbs.front(), *last);
            // The thumb is painted before the parent is told, so it keeps up even if the parent
            // takes long.
            UpdateWindow(window);
            TellParent(0);
        } else if (Style() & kSliderReportsRest) {
            // With this style the parent also hears from a pointer that rests, or moves just
            // across the track.
            TellParent(0);
        }
        WindowMessage move; // waiting for one leaves the processor to others while the pointer rests
        PeekMessageA(&move, window, WM_MOUSEMOVE, WM_MOUSEMOVE, PM_REMOVE);
        // Losing the capture ends the loop too, even with the button still down.
        if (!IsPrimaryButtonDown() || !IsDragged())
            return;
        // The pointer's present place is used and not the message's, so moves that have piled up
        // are not replayed one by one.
        GetCursorPos(&point);
        ScreenToClient(window, &point);
    }
}

void Slider::Erase(DeviceContext dc) const
{
    if (background)
        return background(window, dc);
    const PixelRect area = Area();
    // Without a background of its own the slider asks its parent for a brush, as a static control
    // does, and falls back on the window colour if it gets none.
    const LRESULT brush = SendMessageA(GetParent(window), WM_CTLCOLORSTATIC, AsParam(dc), AsParam(window));
    FillRect(dc, &area, brush ? FromParam<BrushHandle>(brush) : GetSysColorBrush(COLOR_WINDOW));
}

void Slider::Paint() const
{
    PaintRecord paint;
    const DeviceContext dc = BeginPaint(window, &paint);
    if (Style() & kSliderDrawsTrack)
        DrawTrack(dc);
    for (const Thumb& thumb : thumbs) {
        // A disabled slider shows no thumbs, which is why WM_ENABLE redraws it. Later thumbs are
        // drawn over earlier ones.
        if (const PixelRect rect = RectOf(thumb); IsWindowEnabled(window) && rect.Meets(paint.rect))
            DrawTableBitmap(thumb.bitmap, dc, rect.left, rect.top);
    }
    EndPaint(window, &paint);
}

void Slider::DrawTrack(DeviceContext dc) const
{
    const PixelRect area = Area();
    // The line spans the first thumb's centres: with 101 pixels and a margin of 5 it runs from 5
    // up to, but not including, 96.
    const int32_t from = Margin(thumbs.front()), to = Along(area.Size()) - from;
    const int32_t across = Style() & kSliderTrackInMiddle ? (IsVertical() ? area.Width() : area.Height()) / 2 - 1 : 0;
    const PixelRect line =
        IsVertical() ? PixelRect{across, from, across + 1, to} : PixelRect{from, across, to, across + 1};
    FillRect(dc, &line, GetStockObject(BLACK_BRUSH));
}

LRESULT SliderProc(WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    // Creation and deletion come before the help mode is asked, so that it can't keep either from
    // happening.
    if (message == WM_CREATE)
        SetWindowLongA(window, kSliderSlot, AsParam(new Slider(window)));
    // The slot is cleared as the slider is deleted, so messages that come after WM_DESTROY go to
    // DefWindowProcA, like those before WM_CREATE.
    if (message == WM_DESTROY)
        delete FromParam<Slider*>(SetWindowLongA(window, kSliderSlot, 0));
    if (AnswerHelpMode(window, message, wParam))
        return true;
    auto* slider = FromParam<Slider*>(GetWindowLongA(window, kSliderSlot));
    return slider ? slider->Take(message, wParam, lParam) : DefWindowProcA(window, message, wParam, lParam);
}

} // namespace

bool RegisterSliderClass()
{
    // The extra bytes hold the pointer to the Slider, which SliderProc looks up for each message.
    const WindowClass slider = {.name = kSliderClass,
                                .style = CS_DBLCLKS,
                                .procedure = SliderProc,
                                .extraBytes = sizeof(Slider*),
                                .cursor = LoadCursorA(nullptr, IDC_ARROW)};
    return RegisterClassA(&slider);
}
