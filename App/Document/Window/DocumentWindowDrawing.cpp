/*
 * Draws the window by handing its contents to the active view handler, and objects and selection
 * marks to the scene, with cameraMapping as the shared projection.
 */
#include "App/Document/Window/DocumentWindow.h"

#include "App/Framework/Application/Preferences.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/Scene/ModelMatrixGuard.h"

void DocumentWindow::DrawContents(const IntRect& update, PaintRecord* paint)
{
    if (!viewHandlers)
        return;
    const ModelMatrixGuard keepsItsMatrix(GetCamera(), GetCamera().GetModelMatrix());
    // The view type is reapplied after a failed drawing unless the fallback itself failed, which
    // would otherwise be tried again at each repaint.
    if (!DrawWithViewHandler(update, paint) && viewHandlers->ActiveIndex() != viewHandlers->FallbackIndex())
        ReapplyViewType();
}

void DocumentWindow::DrawOverContents(const IntRect& rect)
{
    if (preferences.viewOption)
        DrawAxes(rect, false);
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
    // The rectangle is written even without a selection, so callers go by the result.
    rect = scene->GetScreenRect(*cameraMapping, true);
    return HasSelection();
}
