#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Groups/PaintChildren.h"

#include <algorithm>
#include <cfloat>
#include <functional>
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

// The bounds of a leaf that counts.
using Measure = std::function<std::optional<Rect2D>(const Art& art, bool isMask)>;

static void AddShown(const ArtList& list, bool hasMasks, Rect2D clip, const Measure& measure,
                     std::optional<Rect2D>& shown)
{
    for (const Art* art : list) {
        if ((art->flags & kArtHidden) || !art->HasLeaves())
            continue;
        if (art->GetType() == kTypeArtGroup) {
            AddShown(AsInnerContainer(art)->children, art->flags & kArtMask, clip, measure, shown);
            continue;
        }
        const bool isMask = hasMasks && IsMaskOutline(*art);
        const std::optional<Rect2D> whole = measure(*art, isMask);
        if (!whole)
            continue;
        const Rect2D bounds = Clipped(*whole, clip);
        if (isMask)
            clip = bounds;
        if (bounds.x0 > bounds.x1 || bounds.y0 > bounds.y1)
            continue;
        if (!shown)
            shown = bounds;
        shown->Union(bounds);
    }
}

static std::optional<Rect2D> ShownOf(const ArtList& list, bool hasMasks, const Measure& measure)
{
    std::optional<Rect2D> shown;
    AddShown(list, hasMasks, {-FLT_MAX, -FLT_MAX, FLT_MAX, FLT_MAX}, measure, shown);
    return shown;
}

Rect2D ShownBoundsOf(const ArtList& list, const PaintAttributeTable& attributes)
{
    const auto measure = [&](const Art& art, bool isMask) -> std::optional<Rect2D> {
        if ((art.flags & kArtGuide) && !isMask)
            return {};
        Rect2D bounds;
        art.GetBoundsExact(bounds, false, &attributes);
        return bounds;
    };
    return ShownOf(list, false, measure).value_or(Rect2D());
}

Point2D CentreOfShape(const Art& art)
{
    if (art.GetType() != kTypeArtGroup)
        return art.ExactBounds().GetCenter();
    const auto measure = [](const Art& part, bool) { return part.ExactBounds(); };
    const auto shown = ShownOf(AsInnerContainer(&art)->children, art.flags & kArtMask, measure);
    return shown.value_or(art.Bounds()).GetCenter();
}

Point2D CentreOfMovable(const ArtComplex& container)
{
    const auto measure = [](const Art& art, bool) -> std::optional<Rect2D> {
        if (!art.IsSelected() || art.IsLocked())
            return {};
        Rect2D bounds;
        art.GetBoundsExact(bounds, true, nullptr);
        return bounds;
    };
    if (const auto shown = ShownOf(container.children, container.flags & kArtMask, measure))
        return shown->GetCenter();
    Rect2D bounds;
    container.GetBounds(bounds, true, nullptr);
    return bounds.GetCenter();
}
