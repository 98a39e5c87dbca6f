#include "App/Art/Groups/PaintChildren.h"

#include "App/Art/SavedGState.h"
#include "App/Geometry/View/GfxPort.h"
#include "Graphics/PVX.h"

namespace {

int ClipTo(Art& mask, GfxPort& port, PaintAttributeTable& attributes, ViewMapping* guides)
{
    DrawMode mode = kDrawClip;
    PVXNewPath(port.port);
    const int answer = mask.DrawToPort(port, attributes, mode, guides);
    PVXClip(port.port);
    return answer;
}

} // namespace

bool IsPainted(const Art& art, const GfxPort& port)
{
    return !(art.flags & kArtHidden) && !(port.selectedOnly && !art.IsSelected());
}

int PaintChildren(ArtComplex& container, GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode,
                  ViewMapping* guides, bool (*isMask)(const Art& child))
{
    if (!IsPainted(container, port))
        return 0;
    const auto paint = [&](Art& child) { return child.DrawToPort(port, attributes, mode, guides); };
    if (!(container.flags & kArtMask) || mode != kDrawPaint)
        return container.children.FirstAnswer(paint);

    const SavedGState saved(port);
    return container.children.FirstAnswer([&](Art& child) {
        const int answer = isMask(child) ? ClipTo(child, port, attributes, guides) : 0;
        return answer ? answer : paint(child);
    });
}

void OutlineChildren(ArtComplex& container, GfxPort& port)
{
    for (Art* child : container.children)
        child->OutlineToPort(port);
}
