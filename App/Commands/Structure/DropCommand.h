#pragma once

#include "App/Commands/Placement.h"
#include "App/Commands/Structure/TreeEditCommand.h"

class CommandWindow;

// Moves a window's selection to another place in its tree, and its windows stay with it. It is refused when the target
// would move itself.
class DropCommand : public TreeEditCommand {
public:
    // The target is a 3D object of a document window, or art of an object window. Null, or the root of the tree, stands
    // for the end of it.
    DropCommand(CommandWindow& window, BaseObject* target, Placement placement);

    int Do() override;

private:
    BaseObject* const reference;
    const Placement placement;
};
