#pragma once

#include "App/Art/SelectObjectCommand.h"
#include "App/Commands/CommandTarget.h"
#include "App/Commands/NamedCommand.h"

// Both work on all of a scene or an artwork, and pass over what is hidden. They cannot be undone.

class SelectAllCommand : public NamedCommand {
public:
    explicit SelectAllCommand(CommandTarget target) : NamedCommand(kUndoSelectAll, 0), target(target) {}
    int Do() override;

private:
    const CommandTarget target;
};

class InvertSelectionCommand : public SelectObjectCommand {
public:
    explicit InvertSelectionCommand(CommandTarget target);
    int Do() override;

private:
    const CommandTarget target;
};
