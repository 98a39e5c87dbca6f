/*
 * Passes commands through the window and keeps its changed state in step with them. DoCommand
 * closes an open text where the command calls for it and hands the command on; CommandDone updates
 * the changed state, tells the view handlers and then the rest of the application. The changed
 * state leans on a mark in the undo list, which ClearChanged sets and SetChanged forgets. The
 * other notices keep the open text, the pen and the document's selection in line with focus, tool
 * and activation.
 */
#include "App/Views/Artwork/ObjectWindow.h"

#include "App/Art/Text/ArtText.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Commands/Notices.h"
#include "App/Dialog/Artwork/ObjectWindowBar.h"
#include "App/Dialog/Artwork/TextPalette.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "App/PlugIn/Views/ViewHandlerSet.h"
#include "App/System/Failure.h"
#include "App/System/ScopedValue.h"
#include "App/Views/Drawing/PenTool.h"
#include "App/Views/Typing/TextCommand.h"
#include "App/Views/Typing/TextEditState.h"

namespace {

// What the palettes do as they follow a command is not reported to them again.
bool commandDoneActive = false;

// Tells the commands that may run while a text is open. The typing commands are tested as a range,
// so their names must stay consecutive from kCreate to kType.
bool LeavesTextOpen(int16_t name)
{
    return name == kUndoCopy || name == kUndoCut || name == kUndoPaste || name == kUndoViewChange ||
           (name >= TextCommand::kCreate && name <= TextCommand::kType);
}

} // namespace

// --- Commands

int ObjectWindow::DoCommand(Command* command)
{
    // Owned from the first line, so that a command refused below is deleted; the caller must not
    // touch it after the call.
    std::unique_ptr<Command> owned(command);
    if (!command || !penTool)
        return 0;
    if (!LeavesTextOpen(command->GetNameId()) && !FinishTextEdit())
        return kFailOutOfMemory;
    return ViewWindow::DoCommand(owned.release());
}

void ObjectWindow::CommandDone(Command& command)
{
    // Stands before the test of commandDoneActive, so a command done during a broadcast still
    // counts as a change and reaches the handlers; only a second broadcast is held back.
    if (command.LeavesWorkToSave())
        FollowChange(command);
    if (viewHandlers)
        viewHandlers->Notify(command);
    if (commandDoneActive)
        return;
    const ScopedValue following(commandDoneActive, true);
    ObjectChanged(command);
}

void ObjectWindow::ObjectChanged(Command& command)
{
    if (!command.SelectionChanged() && !command.TestFlags(kCmdObjectsChanged | kCmdNamesChanged))
        return;
    owner->BroadcastCommandDone(command, this);
}

// When all is undone that was done since the window was last applied, there is nothing to apply.
void ObjectWindow::FollowChange(const Command& command)
{
    // What cannot be undone cannot lead back to the applied state, so it counts as a change
    // without comparing.
    if (!command.TestFlags(kCmdUndoable))
        SetChanged();
    else
        ShowChanged(DiffersFromDocument());
}

void ObjectWindow::SetChanged()
{
    if (commandProcessor)
        commandProcessor->ForgetMark(); // no undo leads back
    ShowChanged(true);
}

void ObjectWindow::ClearChanged()
{
    // The present place in the undo list becomes the one that matches the document, so undoing
    // back to it later shows nothing to apply.
    if (commandProcessor)
        commandProcessor->SetMark();
    undoneApplies = 0;
    ShowChanged(false);
}

void ObjectWindow::ShowChanged(bool isChanged)
{
    changed = isChanged;
    if (bar)
        bar->SetApplyEnabled(isChanged);
}

// --- Notices

bool ObjectWindow::TakeFocus()
{
    const bool isTaken = ViewWindow::TakeFocus();
    if (IsEditingText()) {
        TextPalette::ShowText(textEdit->textArt->textFont);
        textEdit->TellTextPlace();
        textEdit->Redraw();
    }
    return isTaken;
}

bool ObjectWindow::LoseFocus()
{
    if (IsEditingText())
        textEdit->Redraw();
    return ViewWindow::LoseFocus();
}

void ObjectWindow::OnActivate()
{
    ViewWindow::OnActivate();
    // The object may be null or have left the scene. The select commands go to the document window
    // because they concern its scene, not this artwork.
    if (owner->IsListed(this) && object && object->GetScene() == GetScene())
        GetScene()->PostSelectCommands([this](Command* select) { documentWindow.DoCommand(select); }, object);
}

// Until it is listed, its place is not the user's choice.
void ObjectWindow::OnRectChanged(const IntRect& rect)
{
    if (IntRect* const remembered = RememberedRect(); remembered && owner->IsListed(this)) {
        *remembered = rect;
        preferences.changed = true;
    }
}

void ObjectWindow::OnTimer()
{
    if (IsEditingText())
        textEdit->BlinkCaret();
}

void ObjectWindow::PreferencesChanged(int32_t tool)
{
    // The answer is not looked at: a text that cannot be closed stays open although the tool has
    // changed.
    if (!ServesTyping(tool))
        FinishTextEdit();
    // Done for typing tools as well. It needs the pen, which exists only once the window has been
    // created.
    penTool->ClearCurrentPath();
}

void ObjectWindow::Scrolled(const Preferences& previous)
{
    // Of all the preferences only this one calls for a flush here.
    if (previous.showPageMarks != preferences.showPageMarks)
        FlushView();
}
