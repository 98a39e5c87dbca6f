/*
 * Renders placed art by way of a polygon that lives only during the call. The corners of the art's
 * rectangle are transformed by the object's matrix, a filtered copy of the art is mapped onto the
 * polygon, and the polygon renders its faces with kRenderPlacedArt added to the job's flags.
 */
#include "App/Art/Clip/ClipProgress.h"
#include "App/Art/Lists/ArtList.h"
#include "App/Render/Objects/ArtQuad.h"
#include "App/Render/RenderJob.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/System/ScopedValue.h"

std::unique_ptr<Polygon3D> NewArtQuad(const ArtGObject& copy, const Rect2D& rect)
{
    // Only a point is refused. A rectangle without width or without height still gives a polygon.
    if (rect.MinCorner() == rect.MaxCorner())
        return nullptr;
    Vector3 corners[] = {{rect.x0, rect.y0, 0}, {rect.x0, rect.y1, 0}, {rect.x1, rect.y1, 0}, {rect.x1, rect.y0, 0}};
    for (Vector3& corner : corners)
        corner = TransformPoint3(corner, copy.matrix);

    std::unique_ptr<Polygon3D> quad(new Polygon3D);
    quad->SetVertices(std::size(corners), corners);
    quad->flags &= ~kSurfaceSingleSided;
    quad->owner = copy.renderSource;
    quad->attrIndex = -1; // without a material, it leaves pictures their colours
    return quad;
}

// The art is mapped onto a polygon that is not painted itself.
void ArtGObject::RenderToFaces(const RenderJob& job)
{
    if (IsHidden() || !sourceArt || sourceArt->IsEmpty())
        return;
    const Rect2D rect = GetArtRect();
    const std::unique_ptr<Polygon3D> quad = NewArtQuad(*this, rect);
    if (!quad)
        return;

    // A width of 200 gives a scale of 0.005; a size of 0 gives 1, which avoids a division by zero.
    const auto scaleOf = [](float size) { return size > 0 ? 1 / size : 1; };
    quad->SetMapOffset(-rect.MinCorner());
    quad->SetMapScale({scaleOf(rect.x1 - rect.x0), scaleOf(rect.y1 - rect.y0)});
    {
        const ScopedValue canBeCancelled(ClipProgress.active, true);
        quad->SetArtB(sourceArt->CloneFiltered(false, true), 0)->Release();
    }
    quad->CountMappedArt(job.camera, job.flags, job.shading);
    quad->RenderToFaces(job.WithFlags(job.flags | kRenderPlacedArt), 0);
}
