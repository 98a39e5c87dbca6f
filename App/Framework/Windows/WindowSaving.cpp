#include "App/Framework/Windows/Window.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Windows/FileBackup.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

int Window::AskSaveChanges()
{
    return RunAlert(kTemplateSaveChanges, GetTitle(), kAlertYes);
}

bool Window::Close()
{
    if (changed) {
        const int answer = AskSaveChanges();
        if (answer == kAlertClosed || answer == kAlertCancel)
            return false;
        ClearUndo(); // which leaves more memory for saving
        if (answer == kAlertYes && !Save())
            return false;
    }
    ClearUndo();
    return true;
}

bool Window::Save()
{
    if (untitled)
        return SaveAs();

    FileBackup backup(fileSpec.FileSystemName());
    if (!WriteFile(fileSpec, fileType ? fileType : GetKind()))
        return false;
    if (!backup.Commit()) {
        owner->ErrorAlert(kStringsFailures, kFailureCannotWrite);
        return false;
    }
    changed = untitled = viewStateChanged = false;
    return true;
}
