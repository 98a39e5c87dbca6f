#pragma once

#include "App/Commands/Structure/ArtEditCommand.h"

class Artwork;

// Replaces each selected text of the top level by a group of its outlines, which lies on top.
class CreateOutlinesCommand : public ArtEditCommand {
public:
    explicit CreateOutlinesCommand(Artwork& artwork) : ArtEditCommand(kUndoCreateOutlines), artwork(artwork) {}

    int Do() override;

private:
    Artwork& artwork;
};
