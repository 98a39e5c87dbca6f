/*
 * Converts and joins bounds by their kind. Infinity is dealt with first: asking for it succeeds
 * whatever the input, and in a union one infinite part makes the result infinite. Finite unions
 * are worked out for boxes alone.
 */
#include "PlugIns/Raster/Library/Core/Bound.h"

using enum NiBoundKind;

NiStatus NiBoundConvert(const NiBound& bound, NiBound& out, NiBoundKind kind)
{
    if (kind == Infinite) {
        out = {};
        return NI_OK;
    }
    if (bound.kind == Infinite)
        return FAILURE;
    if ((kind != Box && kind != Sphere) || (bound.kind != Box && bound.kind != Sphere))
        return UNKNOWN_BOUND_TYPE;
    if (bound.kind == Box && kind == Sphere) {
        out.kind = Sphere;
        return NOT_SUPPORTED;
    }
    const NiVector reach = {bound.Radius(), bound.Radius(), bound.Radius()};
    // A sphere becomes the cube around it: centre (1, 2, 3) and radius 2 give (-1, 0, 1) to (3, 4,
    // 5).
    out = bound.kind == kind ? bound : NiBound::OfBox({bound.Center() - reach, bound.Center() + reach});
    return NI_OK;
}

NiStatus NiBoundUnion(const NiBound& a, const NiBound& b, NiBound& out, NiBoundKind kind)
{
    const auto involves = [&](NiBoundKind some) { return a.kind == some || b.kind == some || kind == some; };
    if (involves(Infinite))
        out = {};
    else if (a.kind == Box && b.kind == Box && kind == Box)
        out = NiBound::OfBox(NiBoxUnion(a.box, b.box));
    else
        return involves(Sphere) ? NOT_SUPPORTED : UNKNOWN_BOUND_TYPE;
    return NI_OK;
}
