/*
 * Renders an object by handing its surfaces, in their order, to the RenderToFaces of their type,
 * while the object's matrix is set on the camera. Before each surface it polls for a cancel, and
 * hidden art is taken out of what is mapped on the surface.
 */
#include "App/Art/Lists/ArtList.h"
#include "App/Art/UserInterface.h"
#include "App/Render/RenderJob.h"
#include "App/Render/RenderProgress.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/ModelMatrixGuard.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

// Exported files would show what is hidden.
static void LeaveOutHiddenArt(Surface3D& surface)
{
    const ArtList* const art = surface.GetArtB(0);
    // This changes the surface itself, so the art is copied and replaced only if something in it
    // is hidden.
    if (art && (art->GetFlagsUnion() & kArtHidden))
        surface.SetArtB(art->CloneFiltered(false, true), 0)->Release();
}

static void RenderSurface(Surface3D& surface, const RenderJob& job, int32_t index)
{
    LeaveOutHiddenArt(surface);
    switch (surface.GetType()) {
    case kTypePatMesh:
        return static_cast<PatMesh&>(surface).RenderToFaces(job, index);
    case kTypePolygon3D:
        return static_cast<Polygon3D&>(surface).RenderToFaces(job, index);
    case kTypeRegion3D:
        return static_cast<Region3D&>(surface).RenderToFaces(job, index);
    }
}

void GObject::RenderToFaces(const RenderJob& given)
{
    const ModelMatrixGuard model(given.camera, matrix);
    userInterface->ProgressSetMessage(kProgressMessageSurfaces);

    // Through a see-through object its far side shows as well, so faces turned away mustn't be
    // culled. This holds for all its surfaces.
    const RenderJob job =
        given.WithFlags(IsSeeThrough(*this, given.shading) ? given.flags & ~kRenderCullBack : given.flags);
    for (int32_t index = 0; index < surfaces.Count(); index++) {
        PollRenderCancel();
        RenderSurface(*surfaces[index], job, index);
        userInterface->SpinBusyCursor();
    }
}
