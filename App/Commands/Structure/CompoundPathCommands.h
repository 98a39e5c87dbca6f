#pragma once

#include "App/Commands/Structure/ReleaseCommand.h"

class ArtPath;

// The path that art is, or begins with; null when it begins with anything else.
const ArtPath* FindFirstPath(const Art& art);

// Replaces the selected art by one compound of its paths, which lies on top; the first is the outline, the others
// run against it. When the first is a clipped picture, the compound clips a copy of that picture.
class MakeCompoundPathCommand : public ArtEditCommand {
public:
    MakeCompoundPathCommand(Artwork& artwork, const PaintAttributeTable& attributes)
        : ArtEditCommand(kUndoMakeCompoundPath),
          artwork(artwork),
          attributes(attributes)
    {
    }

    int Do() override;

private:
    Artwork& artwork;
    const PaintAttributeTable& attributes;
};

// Breaks the selected compounds into their paths, which come to lie on top.
class ReleaseCompoundPathCommand : public ReleaseCommand {
public:
    explicit ReleaseCompoundPathCommand(Artwork& artwork)
        : ReleaseCommand(kUndoReleaseCompoundPath, artwork, kArtCompoundMember)
    {
    }

    int Do() override;
};
