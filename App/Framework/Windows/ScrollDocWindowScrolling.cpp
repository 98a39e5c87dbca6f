/*
 * Arranges the child windows around the view and turns bar messages and drags near the view's edge
 * into scrolling. OnScrollBar and AutoScroll both hand a distance to ScrollTo, which limits it to
 * the bar's range and passes it to ScrollViewBy. That moves the pixels, has the subclass mark the
 * strips laid bare and changes scrollX and scrollY; then the bars follow. The range and position
 * held by the bars decide how far a scroll may go, so UpdateScrollBars has to run after the view
 * or its content changes size.
 */
#include "App/Framework/Windows/ScrollDocWindow.h"

#include "App/Commands/Notices.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/Framework/Drawing/OwnedGdiObject.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Platform/Gdi/Gdi.h"
#include "Platform/User/User.h"

namespace {

constexpr int32_t kAutoScrollMargin = 5; // pixels inside the view's edge

// Three quarters of the view less the overlap, so that a view of 416 pixels pages by 300. Below 16
// pixels the product is negative, and the limit of 0 keeps the cast from turning it into a huge
// step.
uint16_t PageStep(int32_t viewSize)
{
    constexpr int32_t kOverlap = 16;
    return static_cast<uint16_t>(std::max(3 * (viewSize - kOverlap) / 4, 0));
}

// Keeps the offset within what there is to scroll to, and shows it.
void SetPosition(WindowHandle bar, int16_t& offset, int32_t range)
{
    // The range is negative where the content is smaller than the view, so the upper limit is
    // applied first and 0 has the last word: offset 120 with range -40 gives -40, then 0.
    // std::clamp would not allow such limits.
    offset = static_cast<int16_t>(std::max(std::min<int32_t>(offset, range), 0));
    SetScrollPos(bar, offset, true);
}

} // namespace

// The scroll bars overlap the frame and the view by a pixel.
void ScrollDocWindow::Layout()
{
    if (!handle)
        return;
    const int32_t barWidth = GetSystemMetrics(SM_CYHSCROLL), barHeight = GetSystemMetrics(SM_CXVSCROLL);
    const PixelRect client = ClientRectOf(handle);
    // With a client width of 800 and bars of 17, `right` is 784. The vertical bar then spans 784
    // to 801, its last column lying outside the client area.
    const int32_t right = client.right - barWidth + 1, bottom = client.bottom - barHeight + 1; // of the view
    const Dialog* const bar = GetViewBar();
    const int32_t top = bar ? ClientRectOf(bar->handle).Height() : 0;
    const int32_t infoWidth = InfoBoxWidth();

    MoveWindow(viewHandle, 0, top, right, bottom - top, true);
    if (bar)
        MoveWindow(bar->handle, 0, 0, client.right, top, true);
    MoveWindow(infoHandle, 0, bottom, infoWidth, barHeight, true);
    MoveWindow(vBarHandle, right, top - 1, barWidth, bottom - top + 2, true);
    MoveWindow(hBarHandle, infoWidth, bottom, right - infoWidth + 1, barHeight, true);
    // Starting a pixel inside the corner and two pixels smaller than the bars, the box ends
    // exactly at the client's right and bottom edges.
    MoveWindow(growHandle, right + 1, bottom + 1, barWidth - 2, barHeight - 2, true);
}

// The maximum is the largest offset and not the size of the content: 1000 pixels in a view of 400
// give 600.
void ScrollDocWindow::SetScrollRanges()
{
    const IntRect view = GetViewRect();
    SetScrollRange(vBarHandle, 0, std::max(ScrollHeight() - view.bottom, 0), true);
    SetScrollRange(hBarHandle, 0, std::max(ScrollWidth() - view.right, 0), true);
}

// Changes scrollX and scrollY as well as the bars. If a view over 1000 pixels grows from 400 to
// 700, an offset of 500 drops to 300.
void ScrollDocWindow::SetScrollPositions()
{
    const IntRect view = GetViewRect();
    SetPosition(hBarHandle, scrollX, ScrollWidth() - view.right);
    SetPosition(vBarHandle, scrollY, ScrollHeight() - view.bottom);
}

// Ranges come first, since a bar holds a new position within the range it has. The port comes last
// because its geometry depends on the offsets, which SetScrollPositions may just have reduced.
void ScrollDocWindow::UpdateScrollBars()
{
    SetScrollRanges();
    SetScrollPositions();
    UpdatePortGeometry();
}

uint16_t ScrollDocWindow::PageStepX() const
{
    return PageStep(GetViewRect().right);
}

uint16_t ScrollDocWindow::PageStepY() const
{
    return PageStep(GetViewRect().bottom);
}

void ScrollDocWindow::OnScrollBar(WindowHandle bar, int32_t code, int32_t position)
{
    const int32_t line = bar == vBarHandle ? LineStepY() : LineStepX();
    const int32_t page = bar == vBarHandle ? PageStepY() : PageStepX();
    const int32_t now = GetScrollPos(bar);
    int32_t minimum = 0, maximum = 0;
    GetScrollRange(bar, &minimum, &maximum);

    // Windows gives the codes for left and right the same values as those for up and down, so one
    // table serves both bars. A code without an entry scrolls nothing.
    const std::pair<int32_t, int32_t> deltas[] = {
        {SB_LINEUP, -line},
        {SB_LINEDOWN, line},
        {SB_PAGEUP, -page},
        {SB_PAGEDOWN, page},
        {SB_TOP, minimum - now},
        {SB_BOTTOM, maximum - now},
        {SB_THUMBPOSITION, position - now},
    };
    for (const auto& [deltaCode, delta] : deltas)
        if (deltaCode == code && delta != 0)
            ScrollTo(bar, static_cast<int16_t>(delta), true);
}

int32_t ScrollDocWindow::ScrollTo(WindowHandle bar, int16_t delta, bool updateNow)
{
    int32_t minimum = 0, maximum = 0;
    GetScrollRange(bar, &minimum, &maximum);
    const int32_t now = GetScrollPos(bar);
    // The sign turns here, as the picture moves against the bar. At 580 of 600 a delta of 50 is
    // cut to 20 and gives -20; at the end of the range it gives 0, and nothing is drawn or
    // announced.
    const int32_t distance = now - std::clamp(now + delta, minimum, maximum);
    if (distance == 0)
        return 0;

    DrawingPortState interrupted;
    // ScrollViewBy sets rectangles of the port, so a caller that is using it gets its own state
    // back afterwards.
    viewPort->SaveState(interrupted);
    ScrollViewBy(bar == hBarHandle ? distance : 0, bar == hBarHandle ? 0 : distance, updateNow);
    SetScrollPositions();
    viewPort->RestoreState(interrupted);
    return distance;
}

// The order matters: ExposeScrolledStrips works from the offsets before the move, while the
// visible rectangle, the notice and the immediate painting need those after it. A positive dx
// moves the picture right and so lowers scrollX.
void ScrollDocWindow::ScrollViewBy(int32_t dx, int32_t dy, bool updateNow)
{
    ScrollPixels(dx, dy);
    ExposeScrolledStrips(dx, dy, updateNow);
    scrollX = static_cast<int16_t>(scrollX - dx);
    scrollY = static_cast<int16_t>(scrollY - dy);
    viewPort->SetVisibleRect(GetClientRect());
    DoCommand(new ScrollNotice);
    if (updateNow)
        UpdateWindow(viewHandle);
}

// What waits to be painted moves with the pixels.
void ScrollDocWindow::ScrollPixels(int32_t dx, int32_t dy)
{
    const OwnedGdiObject waiting(CreateRectRgn(0, 0, 0, 0)), uncovered(CreateRectRgn(0, 0, 0, 0));
    // Pixels not yet repainted are stale, and the scroll carries them along. Were the region left
    // in place, they would stay on screen at their new position.
    if (GetUpdateRgn(viewHandle, waiting.get())) {
        ValidateRgn(viewHandle, waiting.get());
        OffsetRgn(waiting.get(), dx, dy);
        InvalidateRgn(viewHandle, waiting.get(), false);
    }

    const DeviceContext dc = GetDC(viewHandle);
    ScrollDC(dc, dx, dy, nullptr, uncovered.get());
    // The erase message paints through this context. Without the clip it would wipe out the pixels
    // that have just been moved.
    SelectClipRgn(dc, uncovered.get());
    SendMessageA(viewHandle, WM_ERASEBKGND, AsParam(dc), 0);
    ReleaseDC(viewHandle, dc);
    // No erasing is asked for, since the message above has done it.
    InvalidateRgn(viewHandle, uncovered.get(), false);
}

int ScrollDocWindow::AutoScroll(int32_t x, int32_t y, bool flagA, bool flagB)
{
    // With 0 to 400 visible, 395 and beyond scrolls forward and 5 or less scrolls back; points
    // outside the view count too. It answers true near an edge even if the bar is at its end and
    // nothing moves.
    const auto follow = [this](WindowHandle bar, int32_t at, int32_t from, int32_t to, int16_t step) {
        const int direction = at >= to - kAutoScrollMargin ? 1 : at <= from + kAutoScrollMargin ? -1 : 0;
        if (direction != 0)
            ScrollTo(bar, static_cast<int16_t>(direction * step), true);
        return direction != 0;
    };
    const IntRect visible = GetClientRect();
    // The swap leaves the old flags in the parameters, from which they are restored below.
    // ScrollTo paints at once, so the drawing happens while the caller's flags are in force.
    std::swap(drawFlagA, flagA);
    std::swap(drawFlagB, flagB);
    int axes = follow(vBarHandle, y, visible.top, visible.bottom, static_cast<int16_t>(LineStepY()));
    axes += follow(hBarHandle, x, visible.left, visible.right, static_cast<int16_t>(LineStepX()));
    drawFlagA = flagA;
    drawFlagB = flagB;
    return axes;
}
