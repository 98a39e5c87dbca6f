#pragma once

#include "App/Art/Groups/ArtComplex.h"
#include "App/Commands/Structure/TreeEdit.h"

// A command whose whole change is one edit of the tree of art, which its Do plans and applies.
class ArtEditCommand : public NamedCommand {
public:
    int Undo() override { return edit.Revert(); }
    int Redo() override { return edit.IsEmpty() ? kCommandRefused : edit.Apply(); }

protected:
    explicit ArtEditCommand(CommandName name, uint32_t moreFlags = 0) : NamedCommand(name, kCmdEdits | moreFlags) {}

    ArtEdit edit;
};
