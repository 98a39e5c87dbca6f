/*
 * Draws the art mapped onto a mesh into a camera's view, and finds which point of the mesh lies
 * under a place on the page. Drawing descends through containers to single paths, clips those that
 * reach beyond the mesh's parameters, and hands each to ProjectMappedPathClipped; 0 means success
 * throughout. Picking works patch by patch in view space and projects the nearest hit at the end.
 */
#include "App/Art/Clip/ClipRegion.h"
#include "App/Art/Groups/ArtComplex.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/Ray3D.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/MeshGeometry/PatchCell.h"
#include "App/Scene/ModelMatrixGuard.h"
#include "App/Scene/Objects/Object3D.h"
#include "App/System/Failure.h"

namespace {

constexpr float kOverhang = 0.001f; // art that reaches no farther beyond the mesh is not clipped
constexpr int kStepsInViews = 10;

// `domain` is the outline of the mesh's parameters, or null for art that is known to lie in it.
int DrawMappedArtItem(const PatMesh& mesh, CameraMapping& view, Art& art, const Path2D* domain)
{
    if (const ArtComplex* const container = AsInnerContainer(&art))
        return container->children.FirstAnswer(
            [&](Art& child) { return DrawMappedArtItem(mesh, view, child, domain); });

    const Rect2D room(-kOverhang, -kOverhang, mesh.extentU + kOverhang, mesh.extentV + kOverhang);
    if (!domain || LiesWithin(art.Bounds(), room))
        return mesh.ProjectMappedPathClipped(view, art.flags & kArtShading, kStepsInViews,
                                             static_cast<ArtPath&>(art).path);

    // The clip may raise a failure, so it runs in a trap. If it leaves nothing, the answer is 0,
    // as art wholly outside is no error. What remains goes round again with a null domain, which
    // keeps it from being clipped twice.
    Art* inside = nullptr;
    if (const int failure = FailureTrap::Run([&] { inside = art.ClipToRegion(*domain, nullptr, nullptr, true); }))
        return failure;
    const std::unique_ptr<Art> clipped(inside);
    return clipped ? DrawMappedArtItem(mesh, view, *clipped, nullptr) : 0;
}

} // namespace

int PatMesh::DrawMappedArt(CameraMapping& view)
{
    if (!artB[0])
        return 0;
    ArtPath domain;
    if (domain.SetRectangle(0, 0, extentU, extentV))
        return 1;
    domain.path.flags |= kPathRect;
    return artB[0]->FirstAnswer([&](Art& art) { return DrawMappedArtItem(*this, view, art, &domain.path); });
}

bool PatMesh::PickPoint(Camera& camera, const Point2D& pagePoint, Vector3& point) const
{
    const Ray3D ray = camera.RayThrough(pagePoint);
    const ModelMatrixGuard placed(camera, owner ? owner->GetMatrix() : Matrix4());
    bool isHit = false;
    PatchCell cell;
    for (const BezierPatch* patch : Patches()) {
        cell.SetFromPatch(*patch);
        cell.TransformPoints(camera.GetViewMatrix());
        Vector3 hit;
        // The smallest z wins whatever the order of the patches: hits at 5, 3 and 4 leave 3. They
        // must be compared before the projection below.
        if (cell.Intersect(ray, hit, nullptr) && (!isHit || hit.z < point.z)) {
            point = hit;
            isHit = true;
        }
    }
    point = camera.Project(point);
    return isHit;
}
