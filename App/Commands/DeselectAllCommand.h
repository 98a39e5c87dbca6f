#pragma once

#include "App/Commands/NamedCommand.h"
#include "App/Geometry/BaseObject.h"

// Deselects everything in a scene or an artwork. It cannot be undone.
class DeselectAllCommand : public NamedCommand {
public:
    explicit DeselectAllCommand(BaseObject& root) : NamedCommand(kUndoDeselectAll, 0), root(root) {}

    int Do() override
    {
        root.Select(0, 0);
        return 0;
    }

private:
    BaseObject& root;
};
