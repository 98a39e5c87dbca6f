/*
 * Lays out, scrolls and draws the contents. The view type does the main drawing between the start
 * and end of a screen pass, and DrawHighlight fills the alpha buffer in a pass of its own. Layout
 * starts from the content rectangle: ComputeMargins passes it to the mapping, so it must run
 * before anything that converts points.
 */
#include "App/Views/Editor/EditorWindow.h"

#include "App/Art/Art.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/PlugIn/Views/ViewHandlerAdapter.h"
#include "App/System/BusyTicker.h"

#include <algorithm>

void EditorWindow::SelectViewType(int index)
{
    GetViewHandlers()->Activate(index);
    SetDrawMode(kNormalDrawMode);
    FlushView();
}

// --- Layout

void EditorWindow::ScrollToMiddleOf(int target)
{
    const IntRect visible = GetClientRect();
    IntRect area = target == kCenterOnView ? visible : GetContentRect();
    // Without contents or a selection, the area stays the whole content rectangle.
    if (target == kCenterOnScene || target == kCenterOnSelection)
        area = GetContentsRect(target == kCenterOnSelection).value_or(area);

    // Puts the middle of the area in the middle of the window. An area from 400, 200 long, in a
    // window of 300 gives 400 + 100 - 150 = 350. One from 0, 100 long, would give -100 and becomes
    // 0; the upper bound is what the 16-bit scroll position holds.
    const auto offset = [](int32_t start, int32_t size, int32_t shown) {
        return static_cast<int16_t>(std::clamp<int32_t>(start + size / 2 - shown / 2, 0, INT16_MAX));
    };
    scrollX = offset(area.left, WidthOf(area), WidthOf(visible));
    scrollY = offset(area.top, HeightOf(area), HeightOf(visible));
}

void EditorWindow::CenterView(int target)
{
    ScrollToMiddleOf(target);
    FitToWindow();
}

void EditorWindow::ComputeMargins()
{
    ViewWindow::ComputeMargins();
    const IntRect content = GetContentRect();
    // Margins can be computed before there is a mapping.
    if (viewMapping)
        viewMapping->SetDeviceRect({content.left, content.top}, {content.right, content.bottom});
}

void EditorWindow::ViewSizeChanged(int32_t, int32_t)
{
    // Without a port there is nothing to lay out or redraw yet.
    if (!viewPort)
        return;
    ComputeMargins();
    UpdateScrollBars();
    const IntRect visible = GetClientRect();
    viewPort->SetVisibleRect(visible);
    if (ViewHandlerAdapter* const handlers = GetViewHandlers())
        handlers->Resize(WidthOf(visible), HeightOf(visible));
    viewPort->InvalidateContent(visible);
}

// --- Drawing

void EditorWindow::DrawContents(const IntRect& update, PaintRecord* paint)
{
    if (GetViewHandlers())
        DrawWithViewHandler(update, paint);
}

bool EditorWindow::DrawWithViewHandler(const IntRect& update, PaintRecord* paint)
{
    viewPort->SetVisibleRect(GetClientRect());
    IntRect served;
    viewPort->TakeInvalidRectB(served);

    viewPort->SetExternalDC(paint);
    viewPort->BeginScreen();
    viewPort->SetClipRect(update);
    // The result is kept until the end, so clip, screen pass and device context are restored even
    // when the view type fails.
    const bool isDrawn = GetViewHandlers()->Draw(update);
    viewPort->SetClipRect(GetClientRect());
    viewPort->EndScreen();
    viewPort->ClearExternalDC();
    return isDrawn;
}

int EditorWindow::DrawHighlight(const IntRect& rect)
{
    if (rect.IsEmpty())
        return 0;
    viewPort->BeginAlpha();
    viewPort->SetContentRect(rect);
    // The ticker runs for the objects alone and is stopped before the overlays and page marks,
    // which go on top.
    BusyTickerStartUntimed(this);
    const int result = DrawObjectsInRect(rect, kDrawAll);
    BusyTickerStop();
    DrawOverContents(rect);
    DrawPageMarks(rect);
    viewPort->SetContentRect(GetClientRect());
    viewPort->EndAlpha();
    return result;
}
