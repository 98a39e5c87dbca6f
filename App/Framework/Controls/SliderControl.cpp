/*
 * Runs one slider window as a dialog item. The window holds the value and the range, so the
 * getters ask it by message and no copy is kept here. Attach sets up the window and subclasses it
 * last; from then on OnMessage sees its messages and can add a scale to the background.
 */
#include "App/Framework/Controls/SliderControl.h"

#include "App/Framework/Controls/Slider.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Platform/Gdi/Drawing.h"

#include <algorithm>

constexpr int32_t kFirstMaximum = 100, kFirstValue = 50;
constexpr int32_t kTrackInset = 5; // pixels
// The low half 0 means the first thumb, and the high half 1 keeps the parent from hearing of a
// value that the program sets.
constexpr LPARAM kFirstThumbSilently = PackHalves(0, true);

static void DrawDialogBackground(WindowHandle slider, DeviceContext dc)
{
    const PixelRect area = ClientRectOf(slider);
    FillRect(dc, &area, GetSysColorBrush(COLOR_BTNFACE));
    // One pixel high: an area of 100 by 20 gives a track from (5, 10) to (95, 11).
    const PixelRect track = {kTrackInset, area.Height() / 2, area.right - kTrackInset, area.Height() / 2 + 1};
    FrameRect(dc, &track, GetStockObject(BLACK_BRUSH));
}

bool SliderControl::Attach(WindowHandle child)
{
    if (!Control::Attach(child))
        return false;
    kind = kItemRange;
    Send(kSliderSetBackground, AsParam(DrawDialogBackground));
    Send(kSliderSetRange, PackHalves(0, kFirstMaximum));
    SetValue(kFirstValue);
    Subclass();
    return true;
}

LRESULT SliderControl::OnMessage(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    // The old procedure goes first, since its erasing would otherwise wipe out the scale.
    const LRESULT answer = CallOldProc(message, wParam, lParam);
    if (message == WM_ERASEBKGND && scalePainter) {
        const PixelRect area = ClientRectOf(window);
        scalePainter(FromParam<DeviceContext>(wParam), {kTrackInset, 1, area.right - kTrackInset, area.Height() / 2});
    }
    return answer;
}

void SliderControl::SetValue(int32_t value)
{
    // A value has 16 bits, so 40000 is sent as 32767.
    Send(kSliderSetValue, std::clamp<int32_t>(value, INT16_MIN, INT16_MAX), kFirstThumbSilently);
}

int32_t SliderControl::GetValue() const
{
    return static_cast<int32_t>(Send(kSliderGetValue));
}

void SliderControl::SetMin(int32_t value)
{
    // The message sets both ends at once, so the other end is read back and sent along.
    Send(kSliderSetRange, PackHalves(value, GetMax()));
}

int32_t SliderControl::GetMin() const
{
    return LowHalf(Send(kSliderGetRange));
}

void SliderControl::SetMax(int32_t value)
{
    Send(kSliderSetRange, PackHalves(GetMin(), value));
}

int32_t SliderControl::GetMax() const
{
    return HighHalf(Send(kSliderGetRange));
}
