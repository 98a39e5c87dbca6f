#pragma once

#include "App/Commands/Structure/ArtEditCommand.h"

class ArtPath;

// The path that art is, or begins with; null when it begins with anything else.
const ArtPath* FindFirstPath(const Art& art);

// Replaces the selected art by one compound of its paths, which lies on top and is painted like the lowest of them.
// What lies in the largest is a hole in it. When the lowest is a clipped picture, the compound clips a copy of that.
class MakeCompoundPathCommand : public ArtEditCommand {
public:
    MakeCompoundPathCommand(Artwork& artwork, const PaintAttributeTable& attributes)
        : ArtEditCommand(kUndoMakeCompoundPath, artwork),
          attributes(attributes)
    {
    }

    int Do() override;

private:
    const PaintAttributeTable& attributes;
};

// Breaks the selected compounds into their paths, which come to lie on top.
class ReleaseCompoundPathCommand : public ArtEditCommand {
public:
    explicit ReleaseCompoundPathCommand(Artwork& artwork)
        : ArtEditCommand(kUndoReleaseCompoundPath, artwork, 0, kArtCompoundMember)
    {
    }

    int Do() override;
};
