/*
 * Describes surfaces that may cut each other and decides from their paint whether a cut is needed.
 * A surface whose attribute index is negative stands for placed art: it always counts as hiding
 * something and has no lines of its own.
 */
#include "App/Render/Cutters.h"

#include "App/Render/Flat/Meeting.h"
#include "App/Render/Shading/ShadeContext.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Surfaces/FlatSurface.h"

#include <algorithm>

Cutter::Cutter(Surface3D& surface, bool showsInside)
    : surface(&surface),
      bounds(surface.GetBounds()),
      shape(surface.IsPatchMesh() ? nullptr : std::make_shared<FlatShape>(static_cast<FlatSurface&>(surface))),
      showsInside(showsInside)
{
}

bool HidesNothing(const Surface3D& surface, const ShadeContext& shading)
{
    const bool standsForPlacedArt = surface.attrIndex < 0;
    // The index is tested first, so that no fill is looked up for a negative one.
    return !standsForPlacedArt && shading.FillColorOf(surface.attrIndex).kind == kColorNone && surface.CountArt(0) == 0;
}

double InnerHalfOfLine(const Surface3D& surface, const ShadeContext& shading)
{
    constexpr double kThinnest = 0.5; // of a hairline, in a view at 100 %
    if (surface.attrIndex < 0)        // it stands for placed art
        return 0;
    const PaintAttribute& paint = shading.AttributeAt(surface.attrIndex);
    return paint.strokeColor.kind == kColorNone ? 0 : std::max(kThinnest, paint.lineWidth / 2.0);
}

bool MustBeCut(const Surface3D& a, const Surface3D& b, const ShadeContext& shading)
{
    // One surface that hides something is enough; two that show only lines can cross uncut.
    return !HidesNothing(a, shading) || !HidesNothing(b, shading);
}

bool IsSeeThrough(const GObject& solid, const ShadeContext& shading)
{
    return std::ranges::any_of(solid.surfaces, [&shading](const Surface3D* surface) {
        return shading.FillColorOf(surface->attrIndex).kind == kColorNone;
    });
}

void StopWaiting(CutterList& waiting, const Object3D* owner)
{
    std::erase_if(waiting, [owner](const Cutter& cutter) { return cutter.surface->owner == owner; });
}
