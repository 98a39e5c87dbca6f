/*
 * Guards unsaved work when a window closes, and saves it. Close asks when there are changes or the
 * file is gone, and a cancelled question or a failed Save keeps the window open. Save leaves
 * untitled documents to SaveAs.
 */
#include "App/Framework/Windows/Window.h"

#include "App/Framework/Services/Alerts.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Shell/CommonDialogs.h"
#include "Resources/ResourceIds.h"

int Window::AskSaveChanges()
{
    return RunAlert(kTemplateSaveChanges, GetTitle(), kAlertYes);
}

bool Window::Close()
{
    if (changed || fileSpec.IsGone()) {
        const int answer = AskSaveChanges();
        if (answer == kAlertClosed || answer == kAlertCancel)
            return false;
        if (answer == kAlertYes && !Save())
            return false;
    }
    return true;
}

bool Window::Save()
{
    if (untitled)
        return SaveAs();

    if (fileSpec.IsAnothersWork() &&
        !AskToReplace(AlertOwner(), "Somebody else has saved the file \"" + NamePart(fileSpec.FileSystemName()) +
                                        "\" since you opened or saved it."))
        return false;
    if (!WriteFile(fileSpec, fileType ? fileType : GetKind()))
        return false;
    // Cleared only after the file was written, so that after a failure Close asks again.
    changed = untitled = viewStateChanged = false;
    return true;
}
