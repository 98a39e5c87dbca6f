#include "App/Render/Mesh/MeshFooting.h"

#include "App/Geometry/View/Camera.h"
#include "App/Render/Flat/Meeting.h"
#include "App/Render/Mesh/MeshCuts.h"
#include "App/Render/RenderJob.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/MeshGeometry/MeshIntersector.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <algorithm>
#include <cmath>

namespace {

// Whether the mesh reaches behind the plane with an upright border, and by less than the line. What is round there, as
// a ball is, has no outline to lose.
bool StandsOn(const PatMesh& mesh, const Plane& plane, double line, const Camera& camera)
{
    constexpr double kUpright = 0.7; // the cosine between the normals
    double lowest = 0, highest = 0;
    Vector3 foot;
    bool hasBorder = false;
    for (const BezierPatch* patch : mesh.Patches()) {
        for (const Vector3& point : patch->controlPoints) {
            const double height = plane.SignedDistance(point);
            highest = std::max(highest, height);
            if (height < lowest) {
                lowest = height;
                foot = point;
            }
        }
        for (const Point2D corner : {Point2D(0, 0), Point2D(0, 1), Point2D(1, 0), Point2D(1, 1)}) {
            if (plane.SignedDistance(patch->PointAt(corner)) > -kInPlane)
                continue;
            hasBorder = true;
            if (std::fabs(Dot(Normalized(patch->NormalAt(corner.x, corner.y)), plane.normal)) > kUpright)
                return false;
        }
    }
    return hasBorder && -lowest < highest && -lowest * PointsPerUnit(camera, foot) < kStandingDepth * line;
}

} // namespace

PlanarMapFaces CutAtGrounds(const PatMesh& mesh, const FaceRecordList& regions, const RenderJob& job,
                            std::vector<const Surface3D*>& grounds)
{
    PlanarMapFaces parts;
    const double line = InnerHalfOfLine(mesh, job.shading);
    const BBox3D bounds = mesh.GetBounds();
    if (!(line > 0) || bounds.ClassifyCameraDepth(job.camera) != kDepthVisible)
        return parts;
    for (const CutterList* list : {&job.cutters.polygons, &job.cutters.regions})
        for (const Cutter& cutter : *list) {
            const Surface3D& ground = *cutter.surface;
            if (!cutter.bounds.Overlaps(bounds) || ground.owner == mesh.owner || HidesNothing(ground, job.shading))
                continue;
            const Plane plane = PlaneTowardsEye(*cutter.shape, job.camera);
            if (!StandsOn(mesh, plane, line, job.camera))
                continue;
            PtrListOfPath2D curves;
            MeshIntersector intersector(mesh, curves);
            if (ground.GetType() == kTypePolygon3D)
                intersector.IntersectPolygon(static_cast<const Polygon3D&>(ground));
            else
                intersector.IntersectRegion(static_cast<const Region3D&>(ground));
            if (curves.IsEmpty())
                continue;
            if (PlanarMapFaces left = PartsInFrontOf(mesh, parts ? *parts : regions, plane, curves)) {
                parts = std::move(left);
                grounds.push_back(&ground);
            }
        }
    return parts;
}
