#pragma once

#include "App/Commands/Structure/TreeEditCommand.h"

// A command whose whole change is one edit of the tree of art; a scene has none like it.
class ArtEditCommand : public TreeEditCommand {
protected:
    ArtEditCommand(CommandName name, Artwork& artwork, uint32_t moreFlags = 0, uint32_t role = kArtMask)
        : TreeEditCommand(name, kCmdEdits | moreFlags, artwork, role),
          artwork(artwork)
    {
    }

    Artwork& artwork;
};
