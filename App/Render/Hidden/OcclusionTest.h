#pragma once

#include "App/Render/Items/RenderItem.h"

#include <span>
#include <vector>

// The outlines of a projected item, laid out for being compared with many others. The item must outlive them.
class ItemEdges {
public:
    struct Edge {
        Vector3 PointAt(double t) const { return knot->Lerp(*from, t); }
        bool IsStraight() const { return knot->flags & kSegStraight; }

        Rect2D box; // handles included
        const Vector3* from;
        const PathElem3D* knot;
    };
    struct Outline {
        Rect2D box;
        std::vector<Edge> edges;
    };

    explicit ItemEdges(const RenderItem& item);

    const RenderItem* item;
    const BaseObject* object;      // that the item's surface belongs to
    std::vector<Outline> outlines; // the outer one first
};

enum Occlusion {
    kOcclusionNoCrossing = 0,
    kOcclusionABehind = 1,
    kOcclusionBBehind = 2,
    kOcclusionUndecided = 3, // the crossings tell nothing, or one thing here and the other there
};

// Which face lies behind the other where their outlines cross on the page. Between flat faces the first crossing
// that tells decides; with a curved one, whose outline only comes near the surface, the one that tells most clearly.
Occlusion RenderItemOcclusionTest(const Camera& camera, const ItemEdges& a, const ItemEdges& b);
