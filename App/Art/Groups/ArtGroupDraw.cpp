#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Groups/PaintChildren.h"

#include <algorithm>
#include <cfloat>
#include <optional>

int ArtGroup::OutlineToPort(GfxPort& port)
{
    OutlineChildren(*this, port);
    return 0;
}

int ArtGroup::DrawToPort(GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode, ViewMapping* guides)
{
    return PaintChildren(*this, port, attributes, mode, guides, IsMaskOutline);
}

// --- What that covers

static Rect2D Clipped(const Rect2D& rect, const Rect2D& clip)
{
    return {std::max(rect.x0, clip.x0), std::max(rect.y0, clip.y0), std::min(rect.x1, clip.x1),
            std::min(rect.y1, clip.y1)};
}

static void AddShown(const ArtList& list, bool hasMasks, Rect2D clip, const PaintAttributeTable& attributes,
                     std::optional<Rect2D>& shown)
{
    for (const Art* art : list) {
        if ((art->flags & kArtHidden) || !art->HasLeaves())
            continue;
        if (art->GetType() == kTypeArtGroup) {
            AddShown(AsInnerContainer(art)->children, art->flags & kArtMask, clip, attributes, shown);
            continue;
        }
        Rect2D bounds;
        art->GetBoundsExact(bounds, false, &attributes);
        bounds = Clipped(bounds, clip);
        const bool isMask = hasMasks && IsMaskOutline(*art);
        if (isMask)
            clip = bounds;
        else if (art->flags & kArtGuide)
            continue;
        if (bounds.x0 > bounds.x1 || bounds.y0 > bounds.y1)
            continue;
        if (!shown)
            shown = bounds;
        shown->Union(bounds);
    }
}

Rect2D ShownBoundsOf(const ArtList& list, const PaintAttributeTable& attributes)
{
    std::optional<Rect2D> shown;
    AddShown(list, false, {-FLT_MAX, -FLT_MAX, FLT_MAX, FLT_MAX}, attributes, shown);
    return shown.value_or(Rect2D());
}
