/*
 * Bends a batch's normals by bump slopes and keeps the values computed from them in step.
 * NiBumpPerturb ends in NiUserRecomputeView for the same samples, while NiKeptNormals holds copies
 * of all three arrays to start over from.
 */
#include "PlugIns/Raster/Shaders/Support/Normals.h"

#include "PlugIns/Raster/Library/Scene/ShadeEnv.h"
#include "PlugIns/Raster/Shaders/Support/Arithmetic.h"

void NiBumpPerturb(NiShadeContext& context, const NiVector2* slopes, float factor, int first, int count)
{
    // `slopes` begins with the entry for sample `first`, not for sample 0.
    for (int i = first; i < first + count; ++i, ++slopes)
        context.N[i] =
            NiVecUnit(context.N[i] + context.dPdv[i] * (factor * slopes->u) - context.dPdu[i] * (factor * slopes->v));
    NiUserRecomputeView(context, NEED_REFLECT | NEED_NDOTV, first, count);
}

void NiUserRecomputeView(NiShadeContext& context, NiNeeds needs, int first, int count)
{
    for (int i = first; i < first + count; ++i) {
        // The view runs from the eye to the point, hence the minus below: view (0, 0, 1) and
        // normal (0, 0, -1) give NdotV 1.
        const NiVector view = context.trace->perspective ? NiVecUnit(context.P[i]) : NiVector{0, 0, 1};
        if (needs & NEED_NDOTV)
            context.NdotV[i] = -NiVecDot(view, context.N[i]);
        if (needs & NEED_REFLECT)
            context.R[i] = NiReflectDir(context.N[i], view);
    }
}

// A count of 0 turns these copies and PutBack into no-ops.
NiKeptNormals::NiKeptNormals(NiShadeContext& context, NiNeeds needs, int samples)
    : context(context),
      count(needs & NEED_TANGENTS ? samples : 0)
{
    std::copy_n(context.N, count, N);
    std::copy_n(context.R, count, R);
    std::copy_n(context.NdotV, count, NdotV);
}

void NiKeptNormals::PutBack() const
{
    std::copy_n(N, count, context.N);
    std::copy_n(R, count, context.R);
    std::copy_n(NdotV, count, context.NdotV);
}
