#pragma once

#include "App/PlanarMap/PlanarMapRuns.h"
#include "App/Render/Items/CutMarks.h"

#include <span>

class Camera;
class PatMesh;
class Plane;
class Surface3D;
struct RenderJob;

// The regions of a mesh in view space are cut where it leaves the camera's sight, and where other surfaces pass
// through it. All this runs inside a FailureTrap.

// The hole of a region may enclose its outline on the page: the far side of a sphere lies around the near one in the
// parameters, when it holds all of the seam. Answers the regions cut through such holes; null when there are none.
PlanarMapFaces CutThroughOuterHoles(const PatMesh& mesh, const FaceRecordList& regions, const Camera& camera);

// What of the regions lies in front of the plane, which meets the mesh in these curves. It ends there, with a line.
// Null when the planar map fails.
PlanarMapFaces PartsInFrontOf(const PatMesh& mesh, const FaceRecordList& regions, const Plane& plane,
                              PtrListOfPath2D& curves);

// What of the regions lies at the near plane or beyond it. Null when nothing needs to be cut, or can be.
PlanarMapFaces CutAtNearPlane(const PatMesh& mesh, const FaceRecordList& regions, const Camera& camera);

// A region may lie behind itself on the page, without a silhouette in between: the brim of an open vase can hide its
// belly. Answers the regions with such ones cut, so that their parts can be put in order; null when there are none.
PlanarMapFaces CutWhatOverlapsItself(const PatMesh& mesh, const FaceRecordList& regions, const Camera& camera);

// Appends the curves in which the surfaces of other objects cross the mesh, as closed loops. Of two meshes only the
// first is cut: those of this mesh's object leave the job's cutters. What the mesh stands on doesn't cut it.
void CollectIntersectionCurves(PatMesh& mesh, const RenderJob& job, std::span<const Surface3D* const> grounds,
                               PtrListOfPath2D& curves);

// The faces that closed curves make of the regions, each with its region for its parent, and facing like it. Null
// when the planar map fails.
PlanarMapFaces CutRegions(const FaceRecordList& regions, const PtrListOfPath2D& curves, Cuts cuts);
