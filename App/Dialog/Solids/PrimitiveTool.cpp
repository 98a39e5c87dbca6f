/*
 * Turns the press of a primitive tool into a build command, or into the size dialog when nothing
 * was dragged out.
 */
#include "App/Dialog/Solids/PrimitiveTool.h"

#include "App/Commands/Notices.h"
#include "App/Dialog/Solids/PrimitiveDialog.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Input.h"
#include "App/PlugIn/Views/ViewHandlerAdapter.h"
#include "Resources/StringIds.h"

Command* PrimitiveTool::Create(int32_t tool, DocumentWindow& document, const IntPoint& press)
{
    const PrimitiveForm& form = PrimitiveForm::OfTool(tool);
    // When the button is already up there is nothing to follow, and the press counts as a click.
    const auto dragged = IsPrimaryButtonDown() ? form.drag(document, press) : std::nullopt;
    if (!dragged) {
        AskForSize(tool, document, press);
        return nullptr;
    }
    // The mode goes into the record, and a later edit opens the dialog in it. Equal extents of a
    // box therefore come up as one cube size.
    if (form.isLargeEnough(dragged->size))
        return form.NewCommand(document, form.ModeFor(dragged->size), *dragged, nullptr, {});

    document.owner->ErrorAlert(kStringsFailures, kFailureDragTooSmall);
    DocumentChangeNotice notice; // the view type may still show the preview
    document.GetViewHandlers()->Notify(notice);
    document.FlushView();
    return nullptr;
}

void PrimitiveTool::AskForSize(int32_t tool, DocumentWindow& document, const IntPoint& centre)
{
    PrimitiveDialog::OpenForNew(PrimitiveForm::OfTool(tool), document, document.DeviceToScene(centre));
}
