#pragma once

#include "App/Commands/Structure/TreeEditCommand.h"

// The same for those that only an artwork has.
class ArtEditCommand : public TreeEditCommand {
protected:
    ArtEditCommand(CommandName name, Artwork& artwork, uint32_t moreFlags = 0, uint32_t role = kArtMask)
        : TreeEditCommand(name, kCmdEdits | moreFlags, artwork, role),
          artwork(artwork)
    {
    }

    Artwork& artwork;
};
