#pragma once

#include "App/Geometry/Plane.h"
#include "App/Render/Items/PlanarRenderItem.h"

class Camera;
class FlatSurface;

// Where a flat face lies in view space. Outlines may be long: each face has this found once, for all that it meets.
struct FlatShape {
    explicit FlatShape(const FlatSurface& face);

    std::vector<Vector3> points; // the corners, and some along the curves
    Plane plane;
};

// Where a flat face reaches through the plane of another, the ground, and both meet there. In view space; lengths are
// in points of the page.
struct Meeting {
    Plane ground;       // its front is towards the eye
    LineSegment3D line; // on the face, from one side to the other

    double below = 0, above = 0; // the depth of the face behind the ground, and its height in front of it
    double belowOnPage = 0;      // how wide the part behind the ground looks
    double beyond = 0;           // how far the line goes on where the ground has ended
};

// The face lies wholly beyond the near plane. The ground may end at the face, as that of a step does.
std::optional<Meeting> FindMeeting(const FlatShape& face, const FlatShape& ground, const Camera& camera);

// That of the face, with its front towards the eye.
Plane PlaneTowardsEye(const FlatShape& face, const Camera& camera);

// How long a unit of view space is on the page, at the depth of the point.
double PointsPerUnit(const Camera& camera, const Vector3& point);
