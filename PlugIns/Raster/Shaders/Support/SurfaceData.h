#pragma once

#include "PlugIns/Raster/Shaders/Support/ProcData.h"

using NiColorSamples = NiPerSample<NiColorSample>;

// A procedure that gives colour samples, and has no one colour of its own.
struct NiSurfaceData : NiProcData {
    using Result = NiColorSample;

    static constexpr NiColor kNotSet = {-1, -1, -1, -1};

    NiStatus GetColor(NiColorSample& out, NiSurfaceColor which) const { return GetColorOr(nullptr, out, which); }

    // The shadow or line colour where that is set, else the intrinsic colour, which may be null.
    NiStatus GetColorOr(const NiColorSample* intrinsic, NiColorSample& out, NiSurfaceColor which) const;

    NiColorSample shadowColor = NiSampleOf(kNotSet);
    NiColorSample lineColor = NiSampleOf(kNotSet);
};

// One with a "color", which a procedure linked to "userDef" may change for the batch in hand.
struct NiColoredSurfaceData : NiSurfaceData {
    void GetInfo(NiNeeds& needs);
    NiStatus GetColor(NiColorSample& out, NiSurfaceColor which) const;

    // For Shade, when it has read the colours: the next batch starts from the parameter's own again.
    void UndoUserDef(int count);

    NiColorSamples color = NiSampleOf(kNiRed);
    NiLinkable userDef;
    int16_t twosided = 1;
    NiColorSample givenColor = {};
};
