#pragma once

#include "App/Commands/Structure/ArtEditCommand.h"

// Replaces each selected text of the top level by a group of its outlines, which lies on top.
class CreateOutlinesCommand : public ArtEditCommand {
public:
    explicit CreateOutlinesCommand(Artwork& artwork) : ArtEditCommand(kUndoCreateOutlines, artwork) {}

    int Do() override;
};
