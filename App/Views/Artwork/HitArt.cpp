#include "App/Views/Artwork/HitArt.h"

#include "App/Art/Groups/PaintChildren.h"
#include "App/Art/SavedGState.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/PlugIn/Views/ViewHandlerSet.h"
#include "App/PlugIn/Views/WorldDrawing.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "App/Views/Feedback/HitTestPort.h"
#include "Resources/StringIds.h"

#include <algorithm>

static bool IsInMaskedGroup(const Art& art)
{
    return art.parent && ((art.parent->flags & kArtMask) || IsInMaskedGroup(*art.parent));
}

static bool IsMasked(const Art& art, HitPort& port)
{
    if (!art.parent)
        return false;
    const ArtList& siblings = art.parent->children;
    const auto index = std::ranges::find(siblings, &art) - siblings.begin();
    return index >= CountUnmasked(*art.parent, port) || IsMasked(*art.parent, port);
}

bool IsMaskedAt(const IntPoint& point, const Art& art, ObjectWindow& window)
{
    const ViewHandlerSet& viewers = *window.viewHandlers;
    if (art.IsSelected() || !IsInMaskedGroup(art) || !viewers.IsNamed(viewers.ActiveIndex(), kViewNameArtwork))
        return false;
    const OnScreen open(*window.viewPort);
    HitTestPort port(*window.gfxPort, *window.GetArtworkAttributes());
    const SavedGState saved(port);
    port.SetTestRect(point);
    port.ClipRect(window.GetClientRect());
    port.SetMatrix(window.viewMapping->GetMatrix());
    return IsMasked(art, port);
}
