#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paint/PaintFlags.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Render/Items/RenderItem.h"

namespace {

// As kArtStroked and kArtFilled.
uint32_t PaintMode(uint32_t itemFlags, const PaintAttribute& paint)
{
    if (itemFlags & kItemAlwaysStroked)
        return kArtStroked;
    if (itemFlags & kItemPainted)
        return PaintFlagsOf(paint) & kArtPainted;
    return itemFlags & kItemStrokeOnly ? PaintFlagsOf(paint) & kArtStroked : 0u;
}

// Of copies: what the planar map has made would outlive a failure of the render.
ArtPath* NewArtFrom(const Path2D& contour, uint32_t pathFlags)
{
    ArtPath* const art = new ArtPath;
    art->SetPath(contour);
    art->path.flags |= pathFlags;
    art->flags |= kArtUnclipped | kArtPathArt;
    return art;
}

// One path, or a compound of all contours; not painted yet. The faces are used up.
std::unique_ptr<Art> TakeFaceArt(FaceRecordList& faces)
{
    std::unique_ptr<Art> art;
    if (faces.Count() == 1 && faces[0]->holes.IsEmpty()) {
        art.reset(NewArtFrom(*faces[0]->outline, kPathClosed));
    } else {
        ArtCompound* const compound = new ArtCompound;
        art.reset(compound);
        compound->flags |= kArtUnclipped;
        for (const FaceRecord* face : faces) {
            compound->AppendNew(NewArtFrom(*face->outline, kPathClosed));
            for (const Path2D* hole : face->holes)
                compound->AppendNew(NewArtFrom(*hole, kPathClosed));
        }
    }
    faces.DeleteAll();
    return art;
}

// Applying a mask smooths all that lies behind it, and would round the blunt corners of a flat face.
void MarkCorners(FaceRecordList& faces)
{
    for (FaceRecord* face : faces) {
        face->outline->MarkCorners();
        for (Path2D* hole : face->holes)
            hole->MarkCorners();
    }
}

// Moves all art of the list into a group behind a mask of that shape, and leaves the group in the list.
ArtGroup& MaskArt(ArtList& art, const Art& shape, uint32_t itemFlags, uint32_t maskFlags)
{
    std::unique_ptr<ArtGroup> group(new ArtGroup);
    Art* const mask = shape.Clone();
    mask->SetFlags(kArtMask);
    mask->SetFlagsDeep(maskFlags);
    mask->ClearFlagsDeep(kArtPainted);
    group->AppendNew(mask);
    group->MoveAllFrom(art);
    group->flags |= kArtMask | (itemFlags & kItemClipsArt ? kArtClippingGroup : 0u) |
                    (itemFlags & kItemKeepsMask ? kArtKeepMask : 0u);
    ArtGroup& kept = *group;
    art.AppendNew(group.release());
    return kept;
}

} // namespace

bool RenderItem::HasWideStroke(const PaintAttributeTable& attributes) const
{
    const PaintAttribute& paint = attributes[attrIndex];
    return (PaintMode(flags, paint) & kArtStroked) && paint.lineWidth > 0;
}

void RenderItem::BuildArt(const PaintAttributeTable& attributes)
{
    if (faces.IsEmpty() || isHidden) { // cut away or covered: nothing is left for the art to lie on
        mappedArt.DeleteAll();
        return;
    }
    if ((flags & kItemNoArt) && !(flags & kItemAlwaysStroked))
        return;

    // A wide stroke is masked too, so that only its inner half shows and it covers no neighbour.
    const PaintAttribute& paint = attributes[attrIndex];
    const uint32_t mode = PaintMode(flags, paint);
    const bool masksStroke = HasWideStroke(attributes);
    if (masksStroke)
        flags |= kItemHasArt | kItemKeepsMask | (Kind() == kItemPlanar ? kItemClipsArt : 0u);

    const bool hasMappedArt = !mappedArt.IsEmpty();
    if (flags & kItemNoRefit)
        MarkCorners(faces);
    std::unique_ptr<Art> face = TakeFaceArt(faces);
    const uint32_t maskFlags = IsPlacedArt() ? kArtMask | kArtFrame : kArtMask;
    ArtGroup* const group = hasMappedArt || masksStroke ? &MaskArt(mappedArt, *face, flags, maskFlags) : nullptr;
    if (mode == 0)
        return;
    face->SetAttrIndex(&attributes, attrIndex, false);
    StampWithSource(*face);

    if (hasMappedArt) { // it lies between fill and stroke
        if ((face->flags & kArtFilled) && (Kind() == kItemPlanar || (mode & kArtFilled))) // else bands fill it
            PutFillBelowArt(*face, masksStroke ? group : nullptr);
        face->ClearFlagsDeep(kArtFilled);
    }
    if (!(face->flags & kArtPainted))
        return;
    if (masksStroke) {
        face->SetFlagsDeep(kArtInnerStroke);
        group->AppendNew(face.release());
        AddLinesBeside(*group, attributes);
    } else {
        mappedArt.AppendNew(face.release());
    }
}

void RenderItem::AddLinesBeside(ArtGroup& group, const PaintAttributeTable& attributes) const
{
    for (const Path2D* line : linesBeside) {
        std::unique_ptr<Art> art(NewArtFrom(*line, 0));
        art->SetAttrIndex(&attributes, attrIndex, false);
        art->ClearFlagsDeep(kArtFilled);
        art->flags |= kArtInnerStroke;
        StampWithSource(*art);
        group.AppendNew(art.release());
    }
}

// Into the group, right behind its mask; without a group in front of everything.
void RenderItem::PutFillBelowArt(const Art& face, ArtGroup* group)
{
    std::unique_ptr<Art> fill(face.Clone());
    fill->ClearFlagsDeep(kArtStroked);
    StampWithSource(*fill);
    if (group) {
        group->children.SetCursor(0);
        group->InsertChildAfterCursor(fill.release());
    } else {
        mappedArt.Prepend(fill.release());
    }
}
