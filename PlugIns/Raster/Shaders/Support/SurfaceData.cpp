/*
 * Answers questions about a surface's colours outside of shading, and restores colours after a
 * batch.
 */
#include "PlugIns/Raster/Shaders/Support/SurfaceData.h"

NiStatus NiSurfaceData::GetColorOr(const NiColorSample* intrinsic, NiColorSample& out, NiSurfaceColor which) const
{
    if (which == NiSurfaceColor::Intrinsic) {
        if (!intrinsic)
            return NO_INTRINSIC_COLOR;
        out = *intrinsic;
    } else if (which == NiSurfaceColor::Shadow || which == NiSurfaceColor::Line) {
        const NiColorSample& own = which == NiSurfaceColor::Shadow ? shadowColor : lineColor;
        // The red component alone tells whether a colour of its own was set; otherwise the
        // intrinsic one serves, then white.
        out = own.color.r != kNotSet.r ? own : intrinsic ? *intrinsic : NiSampleOf(kNiWhite);
    }
    return NI_OK;
}

void NiColoredSurfaceData::GetInfo(NiNeeds& needs)
{
    // Sample 0 stands for the whole batch; GetColor and UndoUserDef rely on this copy.
    givenColor = color[0];
    if (givenColor.color.a < 1)
        needs |= PROC_TRANSPARENT;
    if (!twosided)
        needs |= PROC_ONE_SIDED;
}

NiStatus NiColoredSurfaceData::GetColor(NiColorSample& out, NiSurfaceColor which) const
{
    // A linked colour has no single value, so asking for the intrinsic one gives
    // NO_INTRINSIC_COLOR.
    return GetColorOr(color.IsLinked() ? nullptr : &givenColor, out, which);
}

void NiColoredSurfaceData::UndoUserDef(int count)
{
    if (userDef.IsLinked())
        std::fill_n(color.values.begin(), count, givenColor);
}
