#pragma once

#include "App/Commands/Structure/ReleaseCommand.h"

class ArtPath;

// The path that art is, or begins with; null when it begins with anything else.
const ArtPath* FindFirstPath(const Art& art);

// Replaces the selected art by one compound of its paths, which lies on top and is painted like the lowest of them.
// What lies in the largest is a hole in it. When the lowest is a clipped picture, the compound clips a copy of that.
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
