#include "App/Document/Window/DocumentWindow.h"

#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/Scene/ModelMatrixGuard.h"
#include "App/System/BusyTicker.h"
#include "App/System/Scratch.h"

namespace {

IntRect Common(const IntRect& a, const IntRect& b)
{
    IntRect common;
    IntRectIntersect(a, b, common);
    return common;
}

} // namespace

void DocumentWindow::DrawContents(const IntRect& update, PaintRecord* paint)
{
    if (!scene)
        return;
    const ModelMatrixGuard keepsItsMatrix(GetCamera(), GetCamera().GetModelMatrix());
    viewPort->SetVisibleRect(GetClientRect());
    viewPort->SetExternalDC(paint);
    IntRect served;
    viewPort->TakeInvalidRectB(served);

    bool isDrawn = true;
    if (viewHandlers)
        isDrawn = DrawWithViewHandler(update);
    else
        DrawWithoutViewHandler(Common(update, GetClientRect()));
    viewPort->ClearExternalDC();
    if (!isDrawn && viewHandlers->ActiveIndex() != viewHandlers->FallbackIndex())
        ReapplyViewType();
}

bool DocumentWindow::DrawWithViewHandler(const IntRect& update)
{
    const ScreenDrawing drawing(*viewPort);
    viewPort->SetClipRect(update);
    const bool isDrawn = viewHandlers->Draw(update);
    viewPort->SetClipRect(GetClientRect());
    return isDrawn;
}

// The alpha buffer keeps the objects, and the beta buffer gets them with their marks.
void DocumentWindow::DrawWithoutViewHandler(const IntRect& update)
{
    const IntRect visible = GetClientRect(), page = Common(GetContentRect(), update);
    if (IntRect damaged; GetScratchLevel() == 0 && viewPort->TakeInvalidRect(damaged))
        DrawHighlight(Common(Common(damaged, visible), GetContentRect()));

    viewPort->CopyAlphaToBeta(page);
    if (drawFlagA && !page.IsEmpty()) {
        viewPort->BeginBeta();
        viewPort->SetContentRect(page);
        BusyTickerStartUntimed(this);
        scene->DrawSelection(*cameraMapping);
        BusyTickerStop();
        viewPort->SetContentRect(visible);
        viewPort->EndBeta();
    }

    const ScreenDrawing drawing(*viewPort);
    viewPort->SetClipRect(update);
    DrawPageFrame(update);
    viewPort->SetClipRect(visible);
    viewPort->CopyBetaToScreen(page);
}

int DocumentWindow::DrawHighlight(const IntRect& rect)
{
    if (!scene || rect.IsEmpty())
        return 0;
    viewPort->BeginAlpha();
    viewPort->SetContentRect(rect);
    BusyTickerStartUntimed(this);
    const int result = DrawObjectsInRect(rect, 0);
    BusyTickerStop();
    if (preferences.viewOption)
        DrawAxes(rect, false);
    DrawPageMarks(rect);
    viewPort->SetContentRect(GetClientRect());
    viewPort->EndAlpha();
    return result;
}

int DocumentWindow::DrawObjectsInRect(const IntRect& rect, uint32_t drawFlags)
{
    return scene->DrawArea(*cameraMapping, rect, drawFlags);
}

void DocumentWindow::DrawSelectionMarks(bool)
{
    scene->DrawSelection(*cameraMapping);
}

bool DocumentWindow::GetSelectionRect(IntRect& rect)
{
    rect = scene->GetScreenRect(*cameraMapping, true);
    return HasSelection();
}
