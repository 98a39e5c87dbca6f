#pragma once

#include "App/Commands/Structure/TreeEditCommand.h"

// Puts the wholly selected objects of the top level into a new group, which lies on top. It is refused without any.
class GroupCommand : public TreeEditCommand {
public:
    explicit GroupCommand(CommandTarget target) : TreeEditCommand(kUndoGroup, kCmdEdits, target) {}

    int Do() override;
};
