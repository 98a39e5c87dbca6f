#pragma once

#include "PlugIns/Common/Facets/MeshPatches.h"

#include <span>
#include <vector>

// Neighbours among the columns or the rows of a mesh, which share that part of a texture evenly.
struct TextureRun {
    int32_t firstPatch, endPatch;
    float start, end; // from 0 to 1
};

// Gives each its share by its length. Few runs come of it: neighbours of much the same length are taken together, and
// so are those that are tiny.
std::vector<TextureRun> ShareTexture(std::span<const float> lengths);

// How wide the columns of a mesh and how high its rows are, where they are largest.
std::array<std::vector<float>, 2> LengthsOfPatches(const MeshPatches& mesh, const ZVMatrix& transform = {});

// Where the patches of a mesh lie in its texture. Artwork is as sharp on a large one as it is on a small one.
class MeshTexture {
public:
    struct Part {
        ZVBox2D inMap, inTexture; // the latter from 0 to 1
    };

    explicit MeshTexture(const MeshPatches& mesh);

    std::vector<Part> Parts() const; // in which one grows evenly with the other
    ZVPoint2D At(const MeshPatches::Place& place, float s, float t) const;

private:
    std::array<std::vector<TextureRun>, 2> runs; // of columns and of rows
    std::array<std::vector<float>, 2> borders;   // of the patches
};
