#pragma once

#include "App/Commands/NamedCommand.h"
#include "App/Commands/Paths/SavedGeometry.h"

// Moves the selected anchors, with the handles of their curves, onto their average.
class ApplyPathModeCommand : public NamedCommand {
public:
    enum Choice { kSameY = 0, kSameX = 1, kSamePlace = 2 };

    ApplyPathModeCommand(Artwork& artwork, Choice choice)
        : NamedCommand(kUndoAverage, kCmdEdits),
          artwork(artwork),
          choice(choice)
    {
    }

    int Do() override;
    int Undo() override;

private:
    Artwork& artwork;
    const Choice choice;
    SavedGeometry saved;
};
