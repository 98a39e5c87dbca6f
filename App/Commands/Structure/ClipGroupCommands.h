#pragma once

#include "App/Commands/Structure/ReleaseCommand.h"

class FlagChange;

// Plans that what clips others in the group becomes ordinary art.
void PlanUnmasked(FlagChange& masks, Art& group);

// Makes a group, on top, in which the topmost of the wholly selected objects has become the mask of the others.
class MakeClipGroupCommand : public ArtEditCommand {
public:
    explicit MakeClipGroupCommand(Artwork& artwork) : ArtEditCommand(kUndoMakeClipGroup), artwork(artwork) {}

    int Do() override;

private:
    Artwork& artwork;
};

// Dissolves the wholly selected clip groups. The first mask of each becomes ordinary art, over what it clipped.
class ReleaseClipGroupCommand : public ReleaseCommand {
public:
    explicit ReleaseClipGroupCommand(Artwork& artwork) : ReleaseCommand(kUndoReleaseClipGroup, artwork, kArtMask) {}

    int Do() override;
};
