#pragma once

#include "App/Commands/Structure/ArtEditCommand.h"

// Makes a group, on top, in which the topmost of the wholly selected objects has become the mask of the others.
class MakeClipGroupCommand : public ArtEditCommand {
public:
    explicit MakeClipGroupCommand(Artwork& artwork) : ArtEditCommand(kUndoMakeClipGroup, artwork) {}

    int Do() override;
};

// Dissolves the wholly selected clip groups. The first mask of each becomes ordinary art, over what it clipped.
class ReleaseClipGroupCommand : public ArtEditCommand {
public:
    explicit ReleaseClipGroupCommand(Artwork& artwork) : ArtEditCommand(kUndoReleaseClipGroup, artwork) {}

    int Do() override;
};
