#include "App/Commands/CommandProcessor.h"

#include "App/Art/Artwork.h"
#include "App/Commands/CommandWindow.h"
#include "App/Commands/Notices.h"
#include "App/Geometry/CountedSelection.h"
#include "App/Scene/Objects/Scene3D.h"

#include <memory>
#include <utility>

namespace {

// Keeps a record alive while the command and the processor exchange theirs.
class HeldRecord {
public:
    explicit HeldRecord(CountedSelection* record) : record(record) { record->AddReference(); }
    ~HeldRecord() { record->Release(); }
    HeldRecord(const HeldRecord&) = delete;
    HeldRecord& operator=(const HeldRecord&) = delete;

    CountedSelection* const record;
};

void ExchangeStamps(Command& command)
{
    const HeldRecord before(command.GetBefore());
    command.SetBefore(command.GetAfter());
    command.SetAfter(before.record);
}

} // namespace

CommandProcessor* CommandProcessor::Create(CommandWindow& window)
{
    CountedSelection* const base = new CountedSelection;
    if (!base)
        return nullptr;
    const HeldRecord held(base);
    return new CommandProcessor(window, base);
}

CommandProcessor::CommandProcessor(CommandWindow& window, CountedSelection* base)
    : window(window),
      base(base),
      current(base)
{
    base->AddReference();
    current->AddReference();
}

CommandProcessor::~CommandProcessor()
{
    current->Release();
    base->Release();
}

// --- Commands

int CommandProcessor::DoCommand(Command* command)
{
    std::unique_ptr<Command> owned(command);
    if (!command)
        return 0;
    const bool deselectsFirst = command->TestFlags(kCmdDeselectFirst);
    if (deselectsFirst && CaptureSelection())
        return 1;
    const HeldRecord selected(current); // which is to come back with Undo, though the command begins without it
    if (const int failure = deselectsFirst ? Deselect() : 0)
        return failure;

    const bool isUndoable = command->TestFlags(kCmdUndoable);
    if (isUndoable && (Reserve() || CaptureSelection())) // there may have been no memory for the last change of it
        return 1;
    command->SetBefore(current);
    if (const int failure = Perform(*command)) {
        Select(deselectsFirst ? selected.record : command->GetBefore());
        if (deselectsFirst)
            NotifyOfSelection();
        return failure;
    }
    command->SetAfter(current);
    if (deselectsFirst)
        command->SetBefore(selected.record);
    if (isUndoable)
        Add(owned.release());
    NotifyWindow(*command);
    return 0;
}

// A command whose selection cannot be recorded is taken back. When even that fails it stands, with nothing selected.
int CommandProcessor::Perform(Command& command)
{
    if (const int failure = command.Do())
        return failure;
    command.SetFlags(kCmdDone);
    const int failure = CaptureSelection();
    if (!failure)
        return 0;
    if (command.Undo() != 0)
        return Select(base);
    command.ClearFlags(kCmdDone);
    return failure;
}

int CommandProcessor::Undo()
{
    Command* const command = UndoCommand();
    if (!command || !command->TestFlags(kCmdUndoable))
        return 0;
    bool isKept = false;
    if (const int failure = SelectForStep(*command->GetAfter(), isKept))
        return failure;
    if (const int failure = UndoList::Undo()) {
        if (!isKept)
            NotifyOfSelection();
        return failure;
    }
    SelectAfterStep(*command, command->GetBefore());

    ExchangeStamps(*command);
    NotifyOfStep(*command, isKept);
    ExchangeStamps(*command);
    return 0;
}

int CommandProcessor::Redo()
{
    Command* const command = RedoCommand();
    if (!command || !command->TestFlags(kCmdUndoable))
        return 0;
    bool isKept = false;
    if (const int failure = SelectForStep(*command->GetBefore(), isKept))
        return failure;
    if (const int failure = UndoList::Redo()) {
        Select(command->GetBefore());
        if (!isKept)
            NotifyOfSelection();
        return failure;
    }
    SelectAfterStep(*command, command->GetAfter());
    NotifyOfStep(*command, isKept);
    return 0;
}

// Through the window, which takes the marks of the selection off the screen.
int CommandProcessor::Deselect()
{
    Command* const deselect = window.NewDeselectCommand();
    return deselect ? window.DoCommand(deselect) : 0;
}

// Another selection leaves through the window, which takes its marks off the screen. When the record's own is there
// already it is kept: nobody hears of it, and what the user has entered for it in a palette stays.
int CommandProcessor::SelectForStep(CountedSelection& record, bool& isKept)
{
    isKept = !CaptureSelection() && current->Equals(record);
    Command* const deselect = window.NewDeselectCommand(); // which puts an open text's caret to its end by itself
    if (isKept)
        delete deselect;
    else if (deselect)
        window.DoCommand(deselect);
    return Select(&record);
}

// What was only moved is selected still, which spares a walk through all of its points and faces.
void CommandProcessor::SelectAfterStep(const Command& command, CountedSelection* record)
{
    if ((command.GetFlags() & kCmdAnyDocumentChange) == kCmdTransformed && !command.SelectionChanged())
        MakeCurrent(record);
    else
        Select(record);
}

void CommandProcessor::NotifyOfStep(Command& command, bool isSelectionKept)
{
    NotifyWindow(command);
    if (!isSelectionKept && !command.SelectionChanged())
        NotifyOfSelection();
}

// The window has last heard that nothing is selected, which a step that keeps the selection, or fails, does not put
// right.
void CommandProcessor::NotifyOfSelection()
{
    if (current == base)
        return;
    SelectCommand notice;
    notice.SetBefore(base);
    notice.SetAfter(current);
    NotifyWindow(notice);
}

void CommandProcessor::NotifyWindow(Command& command)
{
    window.CommandDone(command);
}

// --- The selection

int CommandProcessor::CaptureSelection()
{
    Scene3D* const scene = window.GetEditedScene();
    Artwork* const artwork = window.GetEditedArtwork();
    if (!scene && !artwork)
        return 1;

    CountedSelection* const record =
        (scene ? scene->IsSelected() : artwork->IsSelected()) ? new CountedSelection : base;
    if (!record)
        return 1;
    const HeldRecord held(record);
    if (record != base)
        if (const int failure = scene ? scene->SaveSelection(*record) : artwork->SaveSelection(*record))
            return failure;
    if (!record->EqualsWithBounds(*current)) // otherwise commands share the record
        MakeCurrent(record);
    return 0;
}

CountedSelection* CommandProcessor::GetState()
{
    current->AddReference();
    return lent = current;
}

int CommandProcessor::ApplyState(CountedSelection* record)
{
    const int failure = record == current ? 0 : Select(record);
    if (record == lent)
        std::exchange(lent, nullptr)->Release();
    return failure;
}

void CommandProcessor::SetCommandState(Command& command, Stamp before, Stamp after)
{
    CaptureSelection();
    if (before == kStampCurrent || before == kStampNothing)
        command.SetBefore(before == kStampCurrent ? current : base);
    if (after == kStampCurrent || after == kStampNothing)
        command.SetAfter(after == kStampCurrent ? current : base);
}

void CommandProcessor::ResetToBase()
{
    MakeCurrent(base);
}

void CommandProcessor::MakeCurrent(CountedSelection* record)
{
    record->AddReference();
    std::exchange(current, record)->Release();
}

// Also when the record is the current one: what a command has brought back is selected as it was when it went.
int CommandProcessor::Select(CountedSelection* record)
{
    MakeCurrent(record);
    if (Scene3D* const scene = window.GetEditedScene())
        scene->ApplySelectionEntry(*record);
    else if (Artwork* const artwork = window.GetEditedArtwork())
        artwork->RestoreSelection(*record);
    else
        return 1;
    return 0;
}
