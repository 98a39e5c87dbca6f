#include "App/Render/Mesh/BatchMapping.h"

#include "App/Art/Clip/ClipFaces.h"
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Paths/ArtOutlines.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/Sweep/PathSet.h"
#include "App/PlanarMap/PlanarMapRuns.h"
#include "App/Render/Items/PatchRenderItem.h"
#include "App/Render/Mesh/MeshArtMapping.h"
#include "App/Render/Mesh/MeshProgress.h"
#include "App/Scene/Solids/ContourPieces.h"

#include <algorithm>

namespace {

constexpr int32_t kBatchFlatness = 50;
constexpr int32_t kUnitsOfFlattening = 5; // of progress
constexpr int32_t kMostHoles = 13;        // of a region that art can be clipped to at once

using Items = std::span<PatchRenderItem* const>;

// A part of the path, with this contour.
ArtPath* NewPieceOf(const ArtPath& source, const Path2D& contour)
{
    ArtPath* const piece = source.NewPiece();
    piece->SetPath(contour);
    piece->TakeFlags(source.flags);
    piece->shadeLevel = source.shadeLevel;
    piece->path.flags |= (source.path.flags & kPathRect ? 0u : kPathWarped) | (source.path.flags & kPathHasNoStroke);
    return piece;
}

// What of a path, a picture or a compound lies in that face of the planar map.
std::unique_ptr<Art> MakePiece(const Art& art, const FaceRecord& shape)
{
    const ArtComplex* const compound = AsInnerContainer(&art);
    const ArtPath& source = static_cast<const ArtPath&>(compound ? *compound->children[0] : art);
    if (shape.holes.IsEmpty() || source.GetType() == kTypeRasterArt)
        return std::unique_ptr<Art>(NewPieceOf(source, *shape.outline));

    auto piece = std::make_unique<ArtCompound>();
    piece->AppendChild(NewPieceOf(source, *shape.outline));
    for (const Path2D* hole : shape.holes)
        piece->AppendChild(NewPieceOf(source, *hole));
    piece->SetAttrIndex(nullptr, art.GetAttrIndex(), false);
    piece->flags = art.flags;
    return piece;
}

using Shapes = std::vector<FaceRecord*>;

// What the art has in each face. The inputs of a run are the faces, and behind them the art.
std::vector<Shapes> ShapesInFaces(const FaceRecordList& shapes, int32_t faceCount)
{
    std::vector<Shapes> inFaces(static_cast<std::size_t>(faceCount));
    for (FaceRecord* shape : shapes)
        if (std::ranges::count(shape->faceIds, faceCount))
            for (const int32_t face : shape->faceIds)
                if (face < faceCount)
                    inFaces[static_cast<std::size_t>(face)].push_back(shape);
    return inFaces;
}

// Art that crosses itself is divided there too, which must not show.
PlanarMapFaces Joined(const Shapes& shapes)
{
    PtrList<FaceRecord> parts;
    for (FaceRecord* shape : shapes)
        parts.Append(shape);
    return PlanarMapRunTwoFaceLists(parts, {}, kPlanarUnion, 0, kBatchFlatness);
}

void CutToFaces(const MeshArtMapper& mapper, Items items, ArtList& batch)
{
    batch.FlattenCollect();
    AdvanceMeshProgress(kUnitsOfFlattening);
    PtrList<FaceRecord> faces;
    for (const PatchRenderItem* item : items)
        faces.Append(item->paramFace.get());

    for (const Art* art : batch) {
        KeepInTouch();
        AdvanceMeshProgress(1);
        const Rect2D bounds = art->Bounds();
        if (std::ranges::none_of(faces,
                                 [&bounds](const FaceRecord* face) { return face->GetBounds().Intersects(bounds); }))
            continue;
        const PlanarMapFaces shapes = PlanarMapRunPatchFaces(faces, ArtOutlines(*art), kPlanarFaces, 0, kBatchFlatness);
        if (!shapes)
            continue;
        const std::vector<Shapes> inFaces = ShapesInFaces(*shapes, faces.Count());
        for (std::size_t i = 0; i < inFaces.size(); i++) {
            const PlanarMapFaces joined = inFaces[i].size() > 1 ? Joined(inFaces[i]) : nullptr;
            for (const FaceRecord* shape : joined ? std::span(joined->begin(), joined->end()) : std::span(inFaces[i]))
                if (Art* const warped = mapper.Warp(*MakePiece(*art, *shape), bounds, *items[i]->paramFace->outline))
                    items[i]->AddMappedArt(warped);
        }
    }
    AdvanceMeshProgress(faces.Count());
}

// What a mask shows, in the parameters of the mesh.
PlanarMapFaces FacesOfMask(Art& mask)
{
    PtrList<Path2D> contours;
    for (ArtPath* path : PathsOf(mask))
        contours.Append(&path->path);
    if (contours.Count() != 1 || !IsPaintedOutline(*contours[0]))
        return FindPaintedFaces(contours);
    auto faces = std::make_unique<FaceRecordList>();
    faces->Append(new FaceRecord(new Path2D(*contours[0])));
    return faces;
}

// The bands that are rectangles: stripes, or what the others leave free. From then on they are shapes like any other.
void TakeRectangles(ArtGroup& shaded, ArtList& rectangles)
{
    ArtComplex* const bands = shaded.children.IsEmpty() ? nullptr : AsInnerContainer(shaded.children[0]);
    while (bands && !bands->children.IsEmpty() && (bands->children[0]->flags & (kArtTakesRegion | kArtNoRefit))) {
        ArtPath* const band = static_cast<ArtPath*>(bands->children.PopFront());
        rectangles.AppendNew(band);
        band->ClearFlags(kArtTakesRegion | kArtNoRefit | kArtShading);
        band->path.flags &= ~kPathRect;
    }
}

// Appends what of the shape lies in the face, whose curves stay curves.
void CutToFace(const ArtPath& shape, const FaceRecord& face, ArtList& pieces)
{
    const FaceRecord area(new Path2D(shape.path));
    if (const PlanarMapFaces parts = PlanarMapRunFaceDepth(area, face, kPlanarIntersection, 0, kBatchFlatness))
        for (const FaceRecord* part : *parts)
            pieces.AppendNew(MakePiece(shape, *part).release());
}

// Shaded art loses its masks, which come first in their groups, and keeps its bands as round as they are.
void CutToMasks(Art& art)
{
    if (art.GetType() != kTypeArtGroup)
        return;
    ArtGroup& group = static_cast<ArtGroup&>(art);
    for (Art* child : group.children)
        CutToMasks(*child);
    if (!(group.flags & kArtMask))
        return;
    const PlanarMapFaces faces = FacesOfMask(*group.children[0]);
    if (std::ranges::any_of(*faces, [](const FaceRecord* face) { return face->holes.Count() > kMostHoles; }))
        return;

    delete group.children.PopFront();
    group.ClearFlags(kArtMask);
    ArtList rectangles, pieces;
    TakeRectangles(group, rectangles);
    for (const FaceRecord* face : *faces) {
        for (const Art* rectangle : rectangles)
            if (rectangle->Bounds().Intersects(face->GetBounds()))
                CutToFace(static_cast<const ArtPath&>(*rectangle), *face, pieces);
        PathSet area;
        AddAreaOf(*face, area);
        for (Art* child : group.children)
            if (child->Bounds().Intersects(face->GetBounds()))
                if (Art* const piece = child->ClipToRegion(*face->outline, &area, nullptr, false))
                    pieces.AppendNew(piece);
    }
    group.children.DeleteAll();
    group.MoveAllFrom(pieces);
}

void MapUnderMasks(MeshArtMapper mapper, Items items, const ArtList& batch)
{
    for (PatchRenderItem* item : items) {
        KeepInTouch();
        AdvanceMeshProgress(1);
        mapper.MapArt(*item, batch);
    }
}

} // namespace

void MapArtInBatches(PatMesh& mesh, const RenderJob& job, Items items, const ArtList* art)
{
    if (!art || items.empty())
        return;
    // Strokes are no areas: cut to faces, they would run along the cuts. Bands of shading would become angular.
    const auto staysUnderMasks = [art](int32_t index) {
        const uint32_t flagsDeep = (*art)[index]->GetFlagsDeep();
        return ((*art)[index]->flags & kArtCountedGroup) || (flagsDeep & (kArtStroked | kArtShading));
    };
    for (int32_t next = 0; next < art->Count();) {
        const bool isUnderMasks = staysUnderMasks(next);
        ArtList batch;
        while (next < art->Count() && staysUnderMasks(next) == isUnderMasks)
            batch.AppendNew((*art)[next++]->Clone());
        for (Art* shaded : batch)
            if ((shaded->GetFlagsDeep() & (kArtShading | kArtStroked)) == kArtShading)
                CutToMasks(*shaded);
        if (isUnderMasks)
            MapUnderMasks(MeshArtMapper(mesh, job), items, batch);
        else
            CutToFaces(MeshArtMapper(mesh, job), items, batch);
    }
}
