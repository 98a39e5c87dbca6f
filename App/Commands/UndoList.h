#pragma once

#include "App/Art/Command.h"
#include "App/System/PtrList.h"

// The undoable commands of one window, which it owns, oldest first: those that are done, then those that were
// undone. It is cleared while what they work on still exists.
class UndoList : public Allocated {
public:
    ~UndoList() { Clear(); }

    int32_t Count() const { return commands.Count(); }
    Command* UndoCommand() const { return cursor >= 0 ? commands[cursor] : nullptr; }
    Command* RedoCommand() const { return cursor + 1 < Count() ? commands[cursor + 1] : nullptr; }
    // The last command, when it is done and has that name; a further edit may be folded into it.
    Command* FindLastWithId(int16_t nameId) const;

    // Deletes the oldest commands down to the undo levels, but never the last that was done, and answers how many.
    // Any request for memory may come here, also one of a running command.
    int32_t Trim();
    void Clear();

    // Whether what is done now is what was done when the mark was set, at first when the list was made.
    bool IsAtMark() const { return cursor == mark; }
    void SetMark() { mark = cursor; }
    void ForgetMark() { mark = kNowhere; }

    static uint64_t AddedSoFar() { return addedSoFar; } // to the lists of all windows

protected:
    int Reserve() { return commands.Reserve(1); }
    void Add(Command* command); // in the place of those that were undone; room was reserved

    // Both answer what the command does, or 1 when there is none. After a failure it stays what it was.
    int Undo();
    int Redo();

private:
    void DeleteUndone();

    static constexpr int32_t kNowhere = -2;
    static inline uint64_t addedSoFar = 0;

    PtrList<Command> commands;
    int32_t cursor = -1; // the last command that is done
    int32_t mark = -1;
};
