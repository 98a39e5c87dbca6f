/*
 * Tells whether the document has unsaved work, asks about it and saves it under a new name.
 */
#include "App/Framework/Windows/ViewWindow.h"

#include "App/Art/Command.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/UIStrings.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

bool ViewWindow::IsDirty()
{
    const Command* const last = commandProcessor ? commandProcessor->UndoCommand() : nullptr;
    // A file that is gone counts as unsaved work even without an edit, and so does a last command
    // that says so.
    return changed || fileSpec.IsGone() || (last && last->LeavesWorkToSave());
}

// With several windows the title alone may not tell which one it is.
int ViewWindow::AskInFront(uint16_t templateId)
{
    if (owner->FrontmostChildWindow() != this || IsIconic(handle))
        owner->BringToFront(*this);
    return RunAlert(templateId, GetTitle(), kAlertYes);
}

int ViewWindow::AskSaveChanges()
{
    return AskInFront(kTemplateSaveChanges);
}

bool ViewWindow::SaveAs()
{
    FileSpec file = fileSpec;
    file.SetName(GetTitle().c_str());
    FourCharCode variant = GetKind();
    if (!owner->AskWhereToWrite(file, variant, LoadUIString(kStringsFileDialogs, kPromptSaveAs), this) ||
        !WriteFile(file, variant))
        return false;
    // Reached only after the file is written: a cancelled dialog or a failed write leaves these
    // flags and the title as they were.
    changed = untitled = viewStateChanged = false;
    SetTitle(file.GetName());
    return true;
}
