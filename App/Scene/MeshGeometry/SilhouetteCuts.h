#pragma once

#include "App/Geometry/Plane.h"
#include "App/System/PtrList.h"

#include <vector>

class Camera;
class PatMesh;
class Path2D;

// What passes through a mesh may lie before one of its regions and behind the next, and then has no place in
// their order. Answers the planes that part it: one through each two points in which the curves, given in the
// mesh's parameters, cross the outline of a region. Runs inside a FailureTrap.
std::vector<Plane> PlanesAtSilhouetteCrossings(PatMesh& mesh, const PtrList<Path2D>& curves, const Camera& camera,
                                               bool cullsBack);
