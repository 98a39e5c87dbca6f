#include "App/Views/Artwork/ObjectWindow.h"

#include "App/Dialog/Artwork/ObjectWindowBar.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "App/PlugIn/Views/ViewHandlerSet.h"

// --- The bar

Dialog* ObjectWindow::CreateViewBar()
{
    bar.reset(new ObjectWindowBar(owner, *this));
    return bar.get();
}

Dialog* ObjectWindow::GetViewBar() const
{
    return bar.get();
}

void ObjectWindow::SetDrawMode(int mode)
{
    if (bar)
        bar->SetEntryPopup(mode);
    ViewWindow::SetDrawMode(mode);
}

void ObjectWindow::SelectViewType(int index)
{
    viewHandlers->Activate(index);
    SetDrawMode(kNormalDrawMode);
    FlushView();
    owner->BroadcastDocumentClosed(kNormalDrawMode);
}

// --- Layout

Point2D ObjectWindow::DeviceToPage(const IntPoint& point) const
{
    return viewMapping->DeviceToPage(point);
}

void ObjectWindow::ScrollToMiddleOf(const IntRect& area)
{
    const IntRect visible = GetClientRect();
    const auto offset = [](int32_t start, int32_t size, int32_t shown) {
        return static_cast<int16_t>(std::clamp<int32_t>(start + size / 2 - shown / 2, 0, INT16_MAX));
    };
    scrollX = offset(area.left, WidthOf(area), WidthOf(visible));
    scrollY = offset(area.top, HeightOf(area), HeightOf(visible));
}

bool ObjectWindow::PrepareView()
{
    UpdatePageFromPrinter();
    ComputeMargins();
    ScrollToMiddleOf(artwork->HasLeaves() ? artwork->GetDeviceBounds(*viewMapping, false, nullptr) : GetContentRect());
    UpdateScrollBars();
    UpdatePortGeometry();
    FlushView();
    return true;
}

void ObjectWindow::CenterView(int target)
{
    IntRect area = GetContentRect();
    if (target == kCenterOnView)
        area = GetClientRect();
    else if ((target == kCenterOnScene && artwork->HasLeaves()) ||
             (target == kCenterOnSelection && artwork->IsSelected()))
        area = artwork->GetDeviceBounds(*viewMapping, target == kCenterOnSelection, nullptr);
    ScrollToMiddleOf(area);
    FitToWindow();
}

void ObjectWindow::ComputeMargins()
{
    ViewWindow::ComputeMargins();
    const IntRect content = GetContentRect();
    if (viewMapping)
        viewMapping->SetDeviceRect({content.left, content.top}, {content.right, content.bottom});
}

void ObjectWindow::ViewSizeChanged(int32_t, int32_t)
{
    if (!viewHandlers)
        return;
    ComputeMargins();
    const IntRect visible = GetClientRect();
    viewPort->SetVisibleRect(visible);
    viewHandlers->Resize(WidthOf(visible), HeightOf(visible));
    viewPort->InvalidateContent(visible);
}

// --- Drawing

void ObjectWindow::DrawContents(const IntRect& update, PaintRecord* paint)
{
    if (!viewHandlers)
        return;
    viewPort->SetVisibleRect(GetClientRect());
    viewPort->SetExternalDC(paint);
    IntRect served;
    viewPort->TakeInvalidRectB(served);
    {
        const ScreenDrawing drawing(*viewPort);
        viewPort->SetClipRect(update);
        viewHandlers->Draw(update);
        viewPort->SetClipRect(GetClientRect());
    }
    viewPort->ClearExternalDC();
}

int ObjectWindow::DrawHighlight(const IntRect& rect)
{
    if (rect.IsEmpty())
        return 0;
    viewPort->BeginAlpha();
    viewPort->SetContentRect(rect);
    const int result = DrawObjectsInRect(rect, kDrawAll);
    DrawPageMarks(rect);
    viewPort->SetContentRect(GetClientRect());
    viewPort->EndAlpha();
    return result;
}

int ObjectWindow::DrawObjectsInRect(const IntRect& rect, uint32_t drawFlags)
{
    return artwork->EraseAndDraw(*viewMapping, rect, static_cast<int>(drawFlags));
}

void ObjectWindow::DrawSelectionMarks(bool alsoSelectedParts)
{
    artwork->DrawSelectionMarks(*viewMapping, alsoSelectedParts);
}

bool ObjectWindow::GetSelectionRect(IntRect& rect)
{
    rect = artwork->children.GetBoundsInView(*viewMapping, true, nullptr);
    return artwork->IsSelected();
}

int ObjectWindow::HitArt(const Point2D& pagePoint, BaseObject*& hit)
{
    return artwork->HitTestTopmost(*viewMapping, pagePoint, &hit);
}
