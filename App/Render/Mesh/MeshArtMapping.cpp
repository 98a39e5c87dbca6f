/*
 * Clips art to faces in the parameters of a mesh and warps the pieces onto the page. MapArt
 * chooses between two ways: a face without a parent gets its art clipped and warped for itself,
 * while faces with a parent share one result for the whole parent region and take copies from it.
 * Both ways run through ClipAndWarp, which differs only in what its callback does with a piece and
 * its warped form.
 */
#include "App/Render/Mesh/MeshArtMapping.h"

#include "App/Art/Groups/ArtComplex.h"
#include "App/Geometry/Sweep/PathSet.h"
#include "App/Render/Items/PatchRenderItem.h"
#include "App/Render/Mesh/MeshProgress.h"
#include "App/Render/RenderJob.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/System/ScopedValue.h"

// Clipping and warping leave an empty group in the place of whatever they leave out. Most bands of a mesh lie beside
// each of its faces.
static void DropEmptyGroups(ArtComplex& container)
{
    // Children are cleaned before they are judged, so a group that held nothing but empty groups
    // goes too. What is kept stays in its order; the rest is deleted with `child`.
    ArtList kept;
    while (!container.children.IsEmpty()) {
        std::unique_ptr<Art> child(container.children.PopFront());
        if (child->GetType() == kTypeArtGroup)
            DropEmptyGroups(static_cast<ArtComplex&>(*child));
        if (child->GetType() != kTypeArtGroup || !static_cast<ArtComplex&>(*child).children.IsEmpty())
            kept.AppendNew(child.release());
    }
    container.MoveAllFrom(kept);
}

void AddAreaOf(const FaceRecord& face, PathSet& area)
{
    area.Add(FlattenPathToContour(*face.outline, kVertexOfRegion));
    for (const Path2D* hole : face.holes)
        area.Add(FlattenPathToContour(*hole, kVertexOfRegion));
}

Art* MeshArtMapper::Warp(Art& piece, const Rect2D& wholeBounds, const Path2D& outline) const
{
    piece.SetMapBounds(wholeBounds);
    piece.SetMapOutline(outline);
    return piece.WarpThroughPatchMesh(mesh, job.camera, &job.attributes, nullptr);
}

// Hands each piece, and what it looks like on the page, over to `take`.
template<class Take>
void MeshArtMapper::ClipAndWarp(const FaceRecord& face, const ArtList& art, const Take& take) const
{
    PathSet area;
    AddAreaOf(face, area);

    const ScopedValue artCountsProgress(ClipProgress.active, true);
    for (Art* whole : art) {
        // The bounds are those of the uncut art, and Warp hands them to the piece as its map
        // bounds in place of the smaller ones it has after clipping.
        const Rect2D bounds = whole->Bounds();
        if (!bounds.Intersects(face.GetBounds())) {
            // Art beside the face is never clipped, so its leaves are added to the progress here.
            AdvanceMeshProgress(whole->CountLeaves(0, false));
            continue;
        }
        std::unique_ptr<Art> piece(whole->ClipToRegion(*face.outline, &area, nullptr, false));
        PollRenderCancel();
        if (std::unique_ptr<Art> warped(piece ? Warp(*piece, bounds, *face.outline) : nullptr); warped)
            take(std::move(piece), std::move(warped));
    }
}

void MeshArtMapper::MapArt(PatchRenderItem& item, const ArtList& art)
{
    if (art.TestFlagsAll(kArtHasWidth) != kFlagsNowhere) // a wide stroke reaches beyond the outline that it was cut by
        item.flags |= kItemHasArt | kItemKeepsMask;
    if (const FaceRecord* const region = item.paramFace->parent)
        DistributeMappedArt(item, MapArtOntoRegion(*region, art));
    else
        MapArtOntoFace(item, art);
}

void MeshArtMapper::MapArtOntoFace(PatchRenderItem& item, const ArtList& art) const
{
    ClipAndWarp(*item.paramFace, art, [&item](auto, auto warped) {
        if (warped->GetType() == kTypeArtGroup)
            DropEmptyGroups(static_cast<ArtComplex&>(*warped));
        item.AddMappedArt(warped.release());
    });
}

const MeshArtMapper::MappedArtRecord& MeshArtMapper::MapArtOntoRegion(const FaceRecord& region, const ArtList& art)
{
    // The key is two addresses, so region and list must live, unchanged, as long as the mapper.
    // The first face of a region fills the record; later ones find it ready, even if it is empty.
    const auto [found, isNew] = records.try_emplace({&region, &art});
    MappedArtRecord& record = found->second;
    if (isNew)
        ClipAndWarp(region, art, [&record](auto piece, auto warped) {
            record.clipped.AppendNew(piece.release());
            record.warped.AppendNew(warped.release());
        });
    return record;
}

void MeshArtMapper::DistributeMappedArt(PatchRenderItem& item, const MappedArtRecord& record)
{
    const FaceRecord& face = *item.paramFace;
    // Both lists were filled in pairs, and only when warping gave something, so index i means the
    // same piece in each.
    for (int32_t i = 0; i < record.warped.Count(); i++)
        if (Art* const share = record.warped[i]->CloneIfOverlaps(record.clipped[i], *face.outline, face.GetBounds()))
            item.AddMappedArt(share);
}
