#pragma once

#include "App/Commands/State/FlagChange.h"
#include "App/Commands/Structure/ArtEditCommand.h"

class Artwork;

// Dissolves containers, whose children lose the flag that they had in them.
class ReleaseCommand : public ArtEditCommand {
public:
    int Undo() override { return role.FlipUnless(edit.Revert()); }
    int Redo() override { return role.IsComplete() ? role.FlipUnless(ArtEditCommand::Redo()) : 1; }

protected:
    ReleaseCommand(CommandName name, Artwork& artwork, uint32_t flag)
        : ArtEditCommand(name),
          artwork(artwork),
          role(flag, 0)
    {
    }

    Artwork& artwork;
    FlagChange role;
};
