/*
 * Draws a group through the helpers shared by containers; when painting, IsMaskOutline decides
 * which children act as masks.
 */
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Groups/PaintChildren.h"

int ArtGroup::OutlineToPort(GfxPort& port)
{
    OutlineChildren(*this, port);
    return 0;
}

int ArtGroup::DrawToPort(GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode, ViewMapping* guides)
{
    return PaintChildren(*this, port, attributes, mode, guides, IsMaskOutline);
}
