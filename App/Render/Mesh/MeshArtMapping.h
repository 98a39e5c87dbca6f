#pragma once

#include "App/Art/Lists/ArtList.h"

#include <deque>

class FaceRecord;
class PatMesh;
class PatchRenderItem;
class PathSet;
struct RenderJob;

// The inside of a face as a region that art can be clipped to.
void AddAreaOf(const FaceRecord& face, PathSet& area);

// Brings art in the parameters of a mesh onto the page: cut to a region or a face, and warped. Lists of art may be
// null, and stay as they are. Runs inside a FailureTrap.
class MeshArtMapper {
public:
    MeshArtMapper(PatMesh& mesh, const RenderJob& job) : mesh(mesh), job(job) {}

    // Gives the item the art that lies on its face.
    void MapArtOntoFace(PatchRenderItem& item, const ArtList* art) const;

    // For faces that were cut out of regions: art is warped once for the region, and each face takes a copy of what
    // comes near it, which its mask then cuts.
    void MapArtOntoRegion(const FaceRecord& region, const ArtList* art);
    void DistributeMappedArt(PatchRenderItem& item, const ArtList* art) const;

    // New art that shows a piece, which was cut by that outline from art with those bounds; or null.
    Art* Warp(Art& piece, const Rect2D& wholeBounds, const Path2D& outline) const;

private:
    struct MappedArtRecord {
        const FaceRecord* region = nullptr;
        const ArtList* source = nullptr;
        ArtList clipped;
        ArtList warped; // item by item
    };

    template<class Take>
    void ClipAndWarp(const FaceRecord& face, const ArtList& art, const Take& take) const;

    PatMesh& mesh;
    const RenderJob& job;
    std::deque<MappedArtRecord> records;
};
