/*
 * Chooses the attribute for a solid and gathers the art that its caps show. TakePicture has to run
 * before TakePattern: the tiles then replace the picture, and `drawn` matches what is shown. PutOn
 * gives a cap fresh copies, so that one gathered result can serve several caps.
 */
#include "App/Scene/Solids/CapArt.h"

#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Scene/Solids/CapNotices.h"
#include "App/Scene/Surfaces/Surface3D.h"

namespace {

struct ListReleaser {
    void operator()(ArtList* list) const { list->Release(); }
};
using ListReference = std::unique_ptr<ArtList, ListReleaser>;

ListReference NewListWithCopy(const Art& art)
{
    ListReference list(new ArtList);
    list->AppendNew(art.Clone());
    return list;
}

PaintAttributeTable* ActiveAttributes()
{
    return GetActiveAttributes ? GetActiveAttributes() : nullptr;
}

} // namespace

int32_t PickAttrIndex(const Art& art)
{
    const int32_t index = art.GetAttrIndex();
    const PaintAttributeTable* const attributes = ActiveAttributes();
    // Without a table a pattern cannot be looked up, so the art's own index stands.
    if (!attributes)
        return index;
    const PaintAttribute& paint = (*attributes)[index];
    return paint.HasPattern() ? 0 : index;
}

void CapArt::TakePicture(const ArtPath& outline)
{
    if (!(outline.flags & kArtRaster))
        return;
    shown.reset(outline.Clone());
    RasterArtNotice = true;
}

void CapArt::TakePattern(Art& item)
{
    PaintAttributeTable* const attributes = ActiveAttributes();
    if (Art* const tiles = attributes ? item.Expand(*attributes, ExpandedArtNotice) : nullptr) {
        shown.reset(tiles);
        // A plain pointer: the item has to live until the last PutOn.
        drawn = &item;
    }
}

void CapArt::PutOn(Surface3D& cap) const
{
    if (!shown)
        return;
    cap.SetArtB(NewListWithCopy(*shown).get(), 0);
    if (drawn)
        cap.SetArtC(NewListWithCopy(*drawn).get(), 0);

    // Tiles are measured by the item that they were made from. If that is 50 wide and the map 200,
    // the scale is 4; without width or height the scale is left alone, as it would be a division
    // by 0.
    const Rect2D bounds = (drawn ? *drawn : *shown).Bounds();
    const Point2D size = bounds.MaxCorner() - bounds.MinCorner();
    const Point2D extent = cap.GetMapExtent();
    if (size.x > 0 && size.y > 0)
        cap.SetMapScale({extent.x / size.x, extent.y / size.y});
    cap.SetMapOffset(-bounds.MinCorner());
}
