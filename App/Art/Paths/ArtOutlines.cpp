/*
 * Lists the contours of an art object by address, without copying them, so the object must outlive
 * the list and keep its contours in place.
 */
#include "App/Art/Paths/ArtOutlines.h"

#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/ArtPath.h"

static bool IsSingleContour(const Art& art)
{
    return art.GetType() == kTypeArtPath || art.GetType() == kTypeRasterArt;
}

ArtOutlines::ArtOutlines(const Art& art) : art(art)
{
    if (IsSingleContour(art))
        outlines.push_back(&static_cast<const ArtPath&>(art).path);
    if (art.GetType() != kTypeArtCompound)
        return;
    // Children that are not single contours are passed over.
    for (const Art* child : static_cast<const ArtCompound&>(art).children)
        if (IsSingleContour(*child))
            outlines.push_back(&static_cast<const ArtPath*>(child)->path);
}

int ArtOutlines::GetType() const
{
    return art.GetType();
}

Rect2D ArtOutlines::ExactBounds() const
{
    return art.ExactBounds();
}
