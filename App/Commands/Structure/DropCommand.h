#pragma once

#include "App/Commands/NamedCommand.h"
#include "App/Commands/Placement.h"

#include <memory>

class BaseObject;
class CommandWindow;

// Moves a window's selection to another place in its tree, as a cut and a paste. It is refused when the target
// would be cut itself.
class DropCommand : public NamedCommand {
public:
    // The target is a 3D object of a document window, or art of an object window; null is the top of the tree.
    DropCommand(CommandWindow& window, BaseObject* target, Placement placement)
        : NamedCommand(kUndoDrop, kCmdEdits | kCmdRearranged),
          window(window),
          target(target),
          placement(placement)
    {
    }

    int Do() override;
    int Undo() override;
    int Redo() override;

private:
    int MakeCommands();

    CommandWindow& window;
    BaseObject* const target;
    const Placement placement;
    std::unique_ptr<Command> cut;
    std::unique_ptr<Command> paste;
};
