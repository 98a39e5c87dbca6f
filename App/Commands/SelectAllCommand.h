#pragma once

#include "App/Commands/CommandTarget.h"
#include "App/Commands/NamedCommand.h"

// Selects everything in a scene or an artwork but what is hidden. It cannot be undone.
class SelectAllCommand : public NamedCommand {
public:
    explicit SelectAllCommand(CommandTarget target) : NamedCommand(kUndoSelectAll, 0), target(target) {}
    int Do() override;

private:
    const CommandTarget target;
};
