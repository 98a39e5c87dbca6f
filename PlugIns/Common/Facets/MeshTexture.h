#pragma once

#include "PlugIns/Common/Facets/MeshPatches.h"

#include <span>
#include <vector>

// Pieces of a mesh that follow one another along a side of its texture, and share that part of it evenly.
struct TextureRun {
    int32_t first, end;
    float from, to; // from 0 to 1
};

// Gives each piece its share by its length, as nearly as few runs can: artwork is painted anew for each.
std::vector<TextureRun> ShareTexture(std::span<const float> lengths);

// How wide the columns of a mesh and how high its rows are, where they are largest. Every patch is measured in pieces,
// since curves slow down beside points without a handle.
std::array<std::vector<float>, 2> LengthsOfPieces(const MeshPatches& mesh, const ZVMatrix& transform = {});

// Where the patches of a mesh lie in its texture: as large as they are, so that artwork is equally sharp all over.
// Without artwork there is none.
class MeshTexture {
public:
    struct Part {
        ZVBox2D inMap, inTexture; // the latter from 0 to 1
    };

    explicit MeshTexture(ZVObject* mesh);

    std::vector<Part> Parts() const; // in which one grows evenly with the other
    ZVPoint2D At(const MeshPatches::Place& place, float s, float t) const;

private:
    std::array<std::vector<TextureRun>, 2> runs; // of columns and of rows
    std::array<std::vector<float>, 2> borders;   // of the pieces; none without artwork
};
