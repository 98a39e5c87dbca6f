#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Groups/PaintChildren.h"

static bool IsMask(const Art& child)
{
    const int type = child.GetType();
    return (type == kTypeArtCompound || type == kTypeArtPath) && (child.flags & kArtMask);
}

int ArtGroup::OutlineToPort(GfxPort& port)
{
    OutlineChildren(*this, port);
    return 0;
}

int ArtGroup::DrawToPort(GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode, ViewMapping* guides)
{
    return PaintChildren(*this, port, attributes, mode, guides, IsMask);
}
