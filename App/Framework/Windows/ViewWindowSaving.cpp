#include "App/Framework/Windows/ViewWindow.h"

#include "App/Art/Command.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/UIStrings.h"
#include "Resources/StringIds.h"

bool ViewWindow::IsDirty()
{
    const Command* const last = commandProcessor ? commandProcessor->UndoCommand() : nullptr;
    return changed || (last && last->LeavesWorkToSave());
}

bool ViewWindow::SaveAs()
{
    FileSpec file = fileSpec;
    file.SetName(GetTitle().c_str());
    FourCharCode variant = GetKind();
    if (!owner->AskSaveFile(file, variant, LoadUIString(kStringsFileDialogs, kPromptSaveAs)) ||
        !WriteFile(file, variant))
        return false;
    changed = untitled = viewStateChanged = false;
    SetTitle(file.GetName());
    return true;
}
