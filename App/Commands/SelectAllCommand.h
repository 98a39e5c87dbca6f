#pragma once

#include "App/Commands/NamedCommand.h"
#include "App/Geometry/BaseObject.h"

// Selects everything in a scene or an artwork. It cannot be undone.
class SelectAllCommand : public NamedCommand {
public:
    explicit SelectAllCommand(BaseObject& root) : NamedCommand(kUndoSelectAll, 0), root(root) {}

    int Do() override
    {
        root.Select(1, 0);
        return 0;
    }

private:
    BaseObject& root;
};
