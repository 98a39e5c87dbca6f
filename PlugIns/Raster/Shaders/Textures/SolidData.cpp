/*
 * Tells what a solid material asks of the renderer, and turns a sample into a point of its
 * pattern, in object space or relative to the view box.
 */
#include "PlugIns/Raster/Shaders/Textures/SolidData.h"

#include "PlugIns/Raster/Library/Geometry/ViewBox.h"

NiNeeds NiSolidData::NeedsOf(std::span<const NiColorSamples> colors) const
{
    const bool isOpaque = std::ranges::all_of(colors, [](const NiColorSamples& one) { return one[0].color.a >= 1; });
    return PROC_ACTIVE | (useXYZ == 1 ? NEED_POINT : NEED_OBJECT_POINT) | (isOpaque ? 0 : PROC_TRANSPARENT);
}

NiVector NiSolidData::PointOf(const NiShadeContext& context, int sample) const
{
    if (useXYZ != 1)
        return Scaled(context.Pobj[sample] + offset);
    const NiVector world = NiXformPoint(*context.trace->pointMatrix, context.P[sample]);
    const NiBox& view = context.trace->viewBox->range;
    // The view's size becomes the unit: in a view 20 wide, x = 5 gives 0.25 before offset and
    // scale.
    const NiVector extent = view.max - view.min;
    return Scaled(NiVector{world.x / extent.x, world.y / extent.y, world.z / extent.z} + offset);
}
