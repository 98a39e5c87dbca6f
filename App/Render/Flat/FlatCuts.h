#pragma once

#include "App/Geometry/BBox3D.h"
#include "App/Geometry/Matrix4.h"
#include "App/PlanarMap/PlanarMapRuns.h"
#include "App/Render/Items/CutMarks.h"
#include "App/Render/Items/PlanarRenderItem.h"

#include <vector>

// A flat face in view space, laid into the plane z = 0 to be cut along lines.
class FlatCuts {
public:
    explicit FlatCuts(const PlanarRenderItem& item);

    bool Reaches(const Path3D& path) const;           // into the box around the face
    void AddLine(const Vector3& p, const Vector3& q); // through both points, across all of the face
    bool HasLines() const { return !lines.IsEmpty(); }

    // What the operation makes of the face and the lines, in view space again.
    std::vector<PlanarItem> Pieces(PlanarMapOperation operation, Cuts cuts) const;

private:
    Point2D Flat(const Vector3& point) const;

    const PlanarRenderItem& item;
    Matrix4 matrix; // takes the plane of the face to z = 0
    BBox3D bounds;
    PtrListOfPath2D lines;
};

// What of the face lies in front of the plane. It ends there, with a line.
std::vector<PlanarItem> PartsInFrontOf(const PlanarRenderItem& item, const Plane& plane);

// The pieces into which `split` cuts each of the parts; it answers none for a part that stays whole.
template<class Split>
std::vector<PlanarItem> SplitEach(std::vector<PlanarItem> parts, const Split& split)
{
    std::vector<PlanarItem> all;
    for (PlanarItem& part : parts) {
        std::vector<PlanarItem> pieces = split(*part);
        if (pieces.empty())
            pieces.push_back(std::move(part));
        std::ranges::move(pieces, std::back_inserter(all));
    }
    return all;
}
