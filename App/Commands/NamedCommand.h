#pragma once

#include "App/Art/Command.h"
#include "App/Commands/CommandNames.h"
#include "App/Geometry/BaseObject.h"

// What Do, Undo and Redo answer, besides 0 and 1, when the selection or the click does not allow the change, or
// the user has given it up. Windows show nothing for it.
constexpr int kCommandRefused = 4;

// The flags of most commands that edit, and of those that only move things.
constexpr uint32_t kCmdEdits = kCmdUndoable | kCmdObjectsChanged;
constexpr uint32_t kCmdMoves = kCmdUndoable | kCmdTransformed;

// To be added when an object changes in place: those who show the document look for it where the selection is.
inline uint32_t RedrawOf(const BaseObject& object)
{
    return object.IsFullySelected() ? 0u : kCmdRedrawView;
}

// A command that is given its name and its flags when it is made.
class NamedCommand : public Command {
public:
    int16_t GetNameId() const override { return nameId; }

protected:
    NamedCommand(CommandName name, uint32_t flags) : nameId(name) { SetFlags(flags); }

private:
    const CommandName nameId;
};
