/*
 * Changes the zoom and scrolls the view by hand. zoomIndex picks a step from kZoomSteps, the
 * margins surround the content, and the scroll offsets say which part is seen. The order matters:
 * SetZoom comes first, because it changes the factor and the margins; CentreOn then works out the
 * scroll offsets from them; FitToWindow comes last and brings the scroll bars, the drawing and the
 * title up to date. The tools answer null because they make no command.
 */
#include "App/Framework/Windows/ViewWindow.h"

#include "App/Framework/Services/Cursors.h"
#include "App/Framework/Services/Input.h"
#include "App/Geometry/Saturate.h"
#include "Resources/ResourceIds.h"

#include <utility>

namespace {

constexpr float kZoomSteps[] = {1 / 16.0f, 1 / 12.0f, 1 / 8.0f, 1 / 6.0f, 1 / 4.0f, 1 / 3.0f, 1 / 2.0f, 2 / 3.0f, 1,
                                1.5f,      2,         3,        4,        6,        8,        12,       16};
static_assert(std::size(kZoomSteps) == ViewWindow::kLargestZoom + 1 && kZoomSteps[ViewWindow::kActualSize] == 1);

constexpr int32_t kLargestClick = 2;     // pixels that the mouse may slip
constexpr uint32_t kTicksUntilHand = 15; // of holding the zoom-out tool

IntPoint Scaled(const IntPoint& point, double factor)
{
    return {SaturatingInt(point.x * factor), SaturatingInt(point.y * factor)};
}

int16_t ToScrollOffset(int32_t offset)
{
    return static_cast<int16_t>(std::clamp<int32_t>(offset, 0, INT16_MAX));
}

} // namespace

float ViewWindow::ZoomFactor() const
{
    return kZoomSteps[std::clamp(zoomIndex, kSmallestZoom, kLargestZoom)];
}

void ViewWindow::ComputeMargins()
{
    // The scroll offset moves with the margin, which keeps the same content in view: when the
    // margin grows from 40 to 100, an offset of 30 becomes 90. Where the content is larger than
    // the view, spare is negative and kSmallestMargin is the floor.
    const auto adjust = [](int32_t& margin, int16_t& scroll, int32_t spare) {
        const int32_t wanted = std::max(kSmallestMargin, (spare >> 1) + kLineStep);
        scroll = ToScrollOffset(scroll + wanted - std::exchange(margin, wanted));
    };
    const IntRect view = GetViewRect();
    adjust(hMargin, scrollX, view.right - ContentWidth());
    adjust(vMargin, scrollY, view.bottom - ContentHeight());
}

void ViewWindow::FitToWindow()
{
    UpdateScrollBars();
    viewPort->SetVisibleRect(GetClientRect());
    viewPort->InvalidateAll();
    SetTitleFromName();
    NoteViewChange();
}

void ViewWindow::SetZoom(int index)
{
    zoomIndex = index;
    ComputeMargins();
}

// The point is measured from the pasteboard's edge, without the margin.
void ViewWindow::CentreOn(const IntPoint& point)
{
    const IntRect view = GetViewRect();
    scrollX = ToScrollOffset(point.x - view.right / 2 + hMargin);
    scrollY = ToScrollOffset(point.y - view.bottom / 2 + vMargin);
}

void ViewWindow::CentrePasteboard()
{
    CentreOn({ContentWidth() / 2, ContentHeight() / 2});
}

// What lies at the point comes to the middle of the view.
void ViewWindow::ZoomAround(const IntPoint& point, int newIndex)
{
    // Both values must be taken before SetZoom changes margin and factor. From zoom 1 to 2, a
    // point at 340 with a margin of 40 lies at 300 and moves to 600.
    const IntPoint onPasteboard = {point.x - hMargin, point.y - vMargin};
    const double before = ZoomFactor();
    SetZoom(newIndex);
    CentreOn(Scaled(onPasteboard, ZoomFactor() / before));
    FitToWindow();
}

// kSmallestZoom is the answer when nothing fits; fits isn't asked about it.
int ViewWindow::LargestZoomThat(const std::function<bool(double zoom)>& fits) const
{
    int index = kLargestZoom;
    while (index > kSmallestZoom && !fits(kZoomSteps[index]))
        --index;
    return index;
}

void ViewWindow::ZoomToRect(const IntRect& rect)
{
    // The size at zoom 1, to be multiplied by each step: 100 pixels at zoom 0.5 are 200 here, and
    // a view 800 wide takes them at up to 4.
    const IntPoint size = Scaled({WidthOf(rect), HeightOf(rect)}, 1.0 / ZoomFactor());
    const IntRect view = GetViewRect();
    const int index = LargestZoomThat([&](double zoom) {
        const IntPoint zoomed = Scaled(size, zoom);
        return zoomed.x <= view.right && zoomed.y <= view.bottom;
    });
    ZoomAround({rect.left + WidthOf(rect) / 2, rect.top + HeightOf(rect) / 2}, index);
}

IntRect ViewWindow::TrackRubberBand(const IntPoint& start)
{
    IntRect rect = {start.x, start.y, start.x, start.y};
    for (IntPoint last = start, mouse; viewPort->GetMouseStillDown(mouse); last = mouse) {
        if (mouse == last)
            continue;
        viewPort->InvertFrame(rect);
        AutoScroll(mouse.x, mouse.y, true, true);
        rect = IntRectFromPoints(start.x, start.y, mouse.x, mouse.y);
        viewPort->InvertFrame(rect);
    }
    viewPort->InvertFrame(rect);
    return rect;
}

Command* ViewWindow::ZoomIn(const IntPoint& point)
{
    // With the button up the rectangle is empty and counts as a click; so does a drag of up to 2
    // pixels each way. At the largest zoom a click changes nothing.
    const IntRect dragged = IsPrimaryButtonDown() ? TrackRubberBand(point) : IntRect();
    if (WidthOf(dragged) > kLargestClick || HeightOf(dragged) > kLargestClick)
        ZoomToRect(dragged);
    else if (zoomIndex < kLargestZoom)
        ZoomAround(point, zoomIndex + 1);
    return nullptr;
}

Command* ViewWindow::ZoomOut(const IntPoint& point)
{
    if (zoomIndex > kSmallestZoom)
        ZoomAround(point, zoomIndex - 1);

    for (const uint32_t start = TickCount(); IsPrimaryButtonDown() && viewPort->StillDown();) {
        // The unsigned difference stays right when the tick count wraps round to 0.
        if (TickCount() - start >= kTicksUntilHand) {
            IntPoint mouse; // the point of the press has moved with the zoom
            viewPort->GetMouse(mouse);
            return HandTool(mouse);
        }
    }
    return nullptr;
}

// By as many whole lines as the distance holds; answers that much.
int16_t ViewWindow::ScrollByLines(WindowHandle bar, int32_t distance, int32_t lineStep)
{
    // The division drops the part of a line: with a step of 16, distances of 37 and -37 give 32
    // and -32. HandTool keeps its starting point, so the remainder counts again in the next round.
    const auto delta = static_cast<int16_t>(distance / lineStep * lineStep);
    return static_cast<int16_t>(-ScrollTo(bar, delta, false));
}

Command* ViewWindow::HandTool(const IntPoint& point)
{
    SetCursorById(kCursorClosedHand);
    for (IntPoint mouse; viewPort->GetMouseStillDown(mouse);) {
        const int16_t across = ScrollByLines(hBarHandle, point.x - mouse.x, LineStepX());
        const int16_t down = ScrollByLines(vBarHandle, point.y - mouse.y, LineStepY());
        if (across == 0 && down == 0)
            continue;
        // Only the outlines follow; the contents wait for the release.
        const ScreenDrawing drawing(*viewPort);
        viewPort->SetClipRect(GetClientRect());
        viewPort->FrameRect(Enlarged(GetContentRect(), 1));
        DrawPageMarks(GetClientRect());
    }
    SetCursorById(kCursorOpenHand);
    // The area that scrolling uncovered is handed back only now, after the drag.
    if (IntRect uncovered; viewPort->TakeInvalidRect(uncovered))
        viewPort->InvalidateContent(uncovered);
    NoteViewChange();
    return nullptr;
}

void ViewWindow::ZoomActual(bool keepCentre)
{
    if (keepCentre)
        return ZoomAround(CenterPoint(), kActualSize);
    SetZoom(kActualSize);
    CentrePasteboard();
    FitToWindow();
}

void ViewWindow::ZoomToFit()
{
    const IntRect view = GetViewRect();
    SetZoom(LargestZoomThat([&](double zoom) {
        const IntPoint page = Scaled({WidthOf(pageRect), HeightOf(pageRect)}, zoom);
        return page.x < view.right && page.y < view.bottom;
    }));
    // Asked after SetZoom, since the result depends on the new factor and margins. CentreOn adds
    // the margins itself, so they come off below.
    const IntRect page = GetPageRect();
    CentreOn({(page.left + page.right) / 2 - hMargin, (page.top + page.bottom) / 2 - vMargin});
    FitToWindow();
}
