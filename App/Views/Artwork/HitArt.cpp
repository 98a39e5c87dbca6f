#include "App/Views/Artwork/HitArt.h"

#include "App/Art/Groups/PaintChildren.h"
#include "App/PlugIn/Views/ViewHandlerSet.h"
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
    ViewHitTest test(window, point);
    return IsMasked(art, test.port);
}
