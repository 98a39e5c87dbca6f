/*
 * One list holds both histories, split by `cursor`: commands up to it are done, those after it can
 * be redone. Undo and redo move the cursor only once the command has succeeded. Adding first
 * deletes everything after the cursor, so the new command becomes the last.
 */
#include "App/Commands/UndoList.h"

#include "App/Commands/Workspace.h"

#include <algorithm>

Command* UndoList::FindLastWithId(int16_t nameId) const
{
    Command* const last = RedoCommand() ? nullptr : UndoCommand();
    return last && last->GetNameId() == nameId ? last : nullptr;
}

int32_t UndoList::Trim()
{
    const int32_t levels = workspace->GetUndoLevels();
    int32_t deleted = 0;
    // Positions shift with each deletion. With 5 commands, cursor 4 and 2 levels, three go and the
    // cursor ends at 1; a mark of 1 falls to -2, since its state can't be reached any more.
    for (; Count() > levels && cursor >= 1; deleted++) {
        --cursor;
        mark = std::max(mark - 1, kNowhere);
        delete commands.PopFront();
    }
    return deleted;
}

void UndoList::Clear()
{
    DeleteUndone();
    mark = IsAtMark() ? -1 : kNowhere;
    cursor = -1;
    while (!commands.IsEmpty())
        delete commands.PopFront();
}

// The newest first: it may look at objects that an older one has made, and deletes.
void UndoList::DeleteUndone()
{
    if (mark > cursor)
        ForgetMark();
    while (RedoCommand()) {
        commands.SetCursor(Count() - 1);
        delete commands.RemoveAtCursor();
    }
}

void UndoList::Add(Command* command)
{
    DeleteUndone();
    commands.Append(command);
    ++cursor;
    ++addedSoFar;
}

int UndoList::Undo()
{
    Command* const command = UndoCommand();
    if (const int failure = command ? command->Undo() : 1)
        return failure;
    command->ClearFlags(kCmdDone);
    --cursor;
    return 0;
}

int UndoList::Redo()
{
    Command* const command = RedoCommand();
    if (const int failure = command ? command->Redo() : 1)
        return failure;
    command->SetFlags(kCmdDone);
    ++cursor;
    return 0;
}
