#pragma once

#include "App/Art/Lists/ArtList.h"

#include <map>

class FaceRecord;
class PatMesh;
class PatchRenderItem;
class PathSet;
struct RenderJob;

// The inside of a face as a region that art can be clipped to.
void AddAreaOf(const FaceRecord& face, PathSet& area);

// Brings art in the parameters of a mesh onto the page: cut to a region or a face, and warped. Lists of art stay as
// they are. Runs inside a FailureTrap.
class MeshArtMapper {
public:
    MeshArtMapper(PatMesh& mesh, const RenderJob& job) : mesh(mesh), job(job) {}

    // Gives the item the art that lies on its face. For faces that were cut out of a region, art is warped once for all
    // of that, and each takes a copy of what comes near it, which its mask then cuts.
    void MapArt(PatchRenderItem& item, const ArtList& art);

    // New art that shows a piece, which was cut by that outline from art with those bounds; or null.
    Art* Warp(Art& piece, const Rect2D& wholeBounds, const Path2D& outline) const;

private:
    struct MappedArtRecord {
        ArtList clipped;
        ArtList warped; // item by item
    };

    void MapArtOntoFace(PatchRenderItem& item, const ArtList& art) const;
    const MappedArtRecord& MapArtOntoRegion(const FaceRecord& region, const ArtList& art);
    static void DistributeMappedArt(PatchRenderItem& item, const MappedArtRecord& record);
    template<class Take>
    void ClipAndWarp(const FaceRecord& face, const ArtList& art, const Take& take) const;

    PatMesh& mesh;
    const RenderJob& job;
    std::map<std::pair<const FaceRecord*, const ArtList*>, MappedArtRecord> records;
};
