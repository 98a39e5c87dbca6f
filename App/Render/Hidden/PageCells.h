#pragma once

#include "App/Geometry/Rect2D.h"

#include <span>
#include <unordered_map>
#include <vector>

class Camera;
class PatMesh;
class PatchCell;
class PatchRenderItem;
class PlanarRenderItem;
class RenderItem;

// What is known of the depths of an item in one cell of the page.
struct DepthsInCell {
    int32_t cell;
    bool isFilled; // by the item's face, all over
    float nearest; // or nearer than that
    float farthest;
};

// Ascending by their cells: all that the item's face reaches into. None where nothing is known.
using ItemDepths = std::vector<DepthsInCell>;

// Unknown also where those of one item are.
enum class DepthOrder { kApart, kFirstBehind, kSecondBehind, kUnknown };
DepthOrder CompareDepths(std::span<const DepthsInCell> first, std::span<const DepthsInCell> second);

// Divides the page into square cells. In a crowded scene they tell what lies behind what far more quickly than outlines
// do, and what can't be seen at all. Nothing here is guessed: the surfaces lie between the depths.
class PageCells {
public:
    PageCells(std::span<const RenderItem* const> items, const Camera& camera);

    ItemDepths DepthsOf(const RenderItem& item);

    void Cover(std::span<const DepthsInCell> opaque);
    bool IsCovered(std::span<const DepthsInCell> item) const; // by what Cover was told
    bool IsCovered(const PatMesh& mesh);

private:
    struct Block { // of whole cells
        int32_t left, top, right, bottom;
    };
    // A part of a mesh.
    struct MeshPart {
        Rect2D parameters;
        Rect2D onPage;
        float nearest, farthest;
    };

    Block BlockAround(const Rect2D& rect) const;
    void FindDepthsOfPlane(const PlanarRenderItem& item, ItemDepths& depths) const;
    void FindDepthsOfMesh(const PatchRenderItem& item, ItemDepths& depths);
    const std::vector<MeshPart>& PartsOf(const PatMesh& mesh);
    MeshPart PartIn(const PatchCell& cell) const;

    const Camera& camera;
    Point2D origin;
    float side;
    int32_t columns;
    std::vector<float> covers; // of each cell: the depth behind which nothing shows
    std::unordered_map<const PatMesh*, std::vector<MeshPart>> partsOfMeshes;
};
