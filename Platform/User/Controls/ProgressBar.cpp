/*
 * Draws a bar filled in proportion to a position within a range, both set by PBM_ messages. Take
 * measures the filled part before and after a change and repaints only if its pixels differ, so
 * frequent small steps cost little.
 */
#include "Platform/Gdi/Drawing.h"
#include "Platform/User/Controls/ControlBase.h"

namespace {

class ProgressBar : public ControlBase {
public:
    using ControlBase::ControlBase;
    LRESULT Take(uint32_t message, WPARAM wParam, LPARAM lParam) override;

private:
    PixelRect DonePart() const;
    void Paint(DeviceContext dc, const PixelRect& area) override;

    int32_t minimum = 0, maximum = 100, position = 0;
};

LRESULT ProgressBar::Take(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    const PixelRect before = DonePart();
    LRESULT result = 0;
    switch (message) {
    case WM_NCCREATE: // it draws a border of its own
        SetWindowLongA(window, GWL_STYLE, Style() & ~WS_BORDER);
        return ControlBase::Take(message, wParam, lParam);
    case PBM_SETRANGE:
        result = PackHalves(minimum, maximum);
        minimum = LowWord(lParam);
        maximum = HighWord(lParam);
        break;
    case PBM_SETPOS:
        result = position;
        // Kept as given, even outside the range; DonePart clamps it, so a range set later still
        // applies to it.
        position = static_cast<int32_t>(wParam);
        break;
    default:
        return ControlBase::Take(message, wParam, lParam);
    }
    if (DonePart() != before)
        RedrawNow(); // it is there for programs that compute
    return result;
}

// A bar 104 wide has 100 pixels inside its edge, so 25 of 0 to 100 fills 25. The span is at least
// 1 to avoid dividing by zero, and the product needs 64 bits for large ranges.
PixelRect ProgressBar::DonePart() const
{
    PixelRect part = Area().Inset(2, 2);
    const int64_t span = std::max(1, maximum - minimum);
    const int64_t done = std::clamp<int64_t>(int64_t{position} - minimum, 0, span);
    part.right = part.left + static_cast<int32_t>(std::max(0, part.Width()) * done / span);
    return part;
}

void ProgressBar::Paint(DeviceContext dc, const PixelRect& area)
{
    FillRect(dc, &area, GetSysColorBrush(COLOR_SCROLLBAR));
    PixelRect edge = area;
    DrawEdge(dc, &edge, BDR_SUNKENOUTER, BF_RECT);
    const PixelRect done = DonePart();
    FillRect(dc, &done, GetSysColorBrush(COLOR_HIGHLIGHT));
}

} // namespace

void RegisterProgressBarClass()
{
    RegisterControlClass<ProgressBar>("msctls_progress32", 0);
}
