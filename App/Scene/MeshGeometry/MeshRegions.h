#pragma once

#include "App/PlanarMap/FaceRecordList.h"

#include <vector>

class BezierPatch;
class Camera;
class PatMesh;

// Regions of a mesh, and the faces cut out of them, are face records in its parameters. The flags of the
// outline tell which side of the surface the camera sees there.
enum Facing : uint32_t { kRegionFront = kPathSideMark1, kRegionBack = kPathSideMark2 };

constexpr float kMinRegionArea = 1.0f / 32767; // anything smaller is dropped

inline Facing FacingOf(const FaceRecord& face)
{
    return face.outline->flags & kRegionBack ? kRegionBack : kRegionFront;
}

inline void SetFacing(Path2D& outline, Facing facing)
{
    outline.flags = (outline.flags & ~(kRegionFront | kRegionBack)) | facing;
}

// The side of the mesh's lists of art that is seen.
inline int SideOf(const FaceRecord& face)
{
    return FacingOf(face) == kRegionBack ? 1 : 0;
}

struct InnerCircle {
    Point2D centre;
    double radius = 0;
};

// A large circle inside the face, if not the largest. For a face without area, the start of the outline. Runs inside a
// FailureTrap.
InnerCircle InnerCircleOf(const FaceRecord& face);

// A point well inside the face, since near its outline, which only approximates a silhouette or a cut, the surface may
// be like that of its neighbour.
inline Point2D PointOfFace(const FaceRecord& face)
{
    return InnerCircleOf(face).centre;
}

// The cosine between the normal and the line of sight, in view space: negative for what faces the eye.
double FacingAt(const PatMesh& mesh, const Camera& camera, const Point2D& parameters);
double FacingAt(const BezierPatch& patch, const Camera& camera, const Point2D& parameters);
double FacingAt(const Vector3& normal, const Camera& camera, const Vector3& point);

// How a mesh faces at the points of a grid, to check its regions against.
class FacingSamples {
public:
    FacingSamples(const PatMesh& mesh, const Camera& camera);

    // Roughly how many patches' worth of the mesh lies in no region, in several, or in one that faces the other way.
    // 0 when the regions are right but for the close surroundings of silhouettes.
    double FlawOf(const FaceRecordList& regions) const;

private:
    int32_t CountWrongInRow(int32_t row, const FaceRecordList& regions) const;

    int32_t columns; // of samples
    int32_t rows;
    std::vector<uint8_t> facings; // the side that is clearly seen, if any
};
