/*
 * Makes colour samples from what the vertices carry: their colours, their further variables or the
 * tangents. The shaders that read further variables compare `extraCount` with what they are about
 * to read and return INSUFFICIENT_EXTRAS before they write any output. The two Gouraud classes and
 * the flat one share SampleOfVariables, which fills in for variables that are not there. The ramp
 * reads a single variable, and the tangent view reads none.
 */
#include "PlugIns/Raster/Shaders/Support/SurfaceData.h"

// The surfaces that show what is interpolated from the vertices.

namespace {

struct NiCinterpData : NiSurfaceData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance,
                               {kNiBefore, {"shadowColor", shadowColor}, {"lineColor", lineColor}, kNiAfter});
    }
    void GetInfo(NiNeeds& needs) { needs |= NEED_VERTEX_COLOR | PROC_ACTIVE | PROC_TRANSPARENT; }

    void Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        std::transform(context.vertexColor, context.vertexColor + count, out, NiSampleOf);
    }
};

// The further variables of a vertex, taken as a colour sample.
enum Variable { kRed, kGreen, kBlue, kOpacity, kFilterRed, kFilterGreen, kFilterBlue, kVariableCount };

// Of the first `known` variables; the others count as 1.
NiColorSample SampleOfVariables(const NiShadeContext& context, int sample, int known)
{
    // The test comes before the read, so a variable from `known` on is not looked up. With 3
    // known, the colour comes from the vertices, while the opacity and the whole filter are 1.
    const auto at = [&](Variable variable) { return variable < known ? context.Extra(variable, sample) : 1; };
    return {{at(kRed), at(kGreen), at(kBlue), at(kOpacity)}, {at(kFilterRed), at(kFilterGreen), at(kFilterBlue), 1}};
}

// The parameter is both the number of variables that must be there and the number that is used;
// further ones are ignored.
template<int variables>
struct NiTrueGouraudData : NiProcData {
    using Result = NiColorSample;

    void GetInfo(NiNeeds& needs) { needs |= PROC_ACTIVE; }

    NiStatus Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        if (context.extraCount < variables)
            return INSUFFICIENT_EXTRAS;
        for (int i = 0; i < count; ++i)
            out[i] = SampleOfVariables(context, i, variables);
        return NI_OK;
    }
};

// The first sample's colour for the whole batch.
struct NiTrueFlatData : NiTrueGouraudData<kVariableCount> {
    // This hides the inherited Shade, which is not virtual, so the class has to be registered by
    // its own type to get it.
    NiStatus Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        // One variable is enough here, whereas the base with the same parameter insists on all
        // seven.
        if (context.extraCount < 1)
            return INSUFFICIENT_EXTRAS;
        // The count may exceed seven, as SampleOfVariables asks for no more than its seven. With
        // 4, the filter is 1.
        NiColorSample first = SampleOfVariables(context, 0, context.extraCount);
        // Only the upper end is limited, and only here; the Gouraud shaders pass the opacity on as
        // it is.
        first.color.a = std::min(first.color.a, 1.0f);
        std::fill_n(out, count, first);
        return NI_OK;
    }
};

// One variable, as grey and opacity that rise between two of 256 steps.
struct NiRampData : NiSurfaceData {
    static constexpr int32_t kLastStep = 255;

    NiStatus Create()
    {
        return NiNewParamTable(*instance, {kNiBefore,
                                           {"name", name},
                                           {"ramp", ramp},
                                           {"slot", slot},
                                           {"shadowColor", shadowColor},
                                           {"lineColor", lineColor},
                                           kNiAfter});
    }

    void GetInfo(NiNeeds& needs) { needs |= NEED_EXTRAS | PROC_ACTIVE | PROC_TRANSPARENT; }

    NiStatus Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        if (slot < 0 || slot >= context.extraCount)
            return INSUFFICIENT_EXTRAS;
        // Each end is limited by itself, and they may still be equal or in reverse order.
        const int32_t low = std::clamp(ramp[0], 0, kLastStep), high = std::clamp(ramp[1], 0, kLastStep);
        for (int i = 0; i < count; ++i) {
            // The cast drops the fraction: 0.5 gives 127.5 and so step 127.
            const int32_t step = int32_t(NiLimit(context.Extra(slot, i)) * double(kLastStep));
            // The test against `high` must come first. The division is then reached only with low
            // <= step < high, so it cannot be by zero. A ramp of 64 to 192 turns step 128 into 64
            // / 128 = 0.5, and one of 100 to 100 is a hard edge, 0 below step 100 and 1 from there
            // on.
            const float level = step >= high ? 1 : step < low ? 0 : float(step - low) / float(high - low);
            out[i] = NiSampleOf(kNiWhite * level);
        }
        return NI_OK;
    }

    NiName name = {}; // accepted, without effect
    std::array<int32_t, 2> ramp = {0, kLastStep};
    int32_t slot = 0;
};

// One component of a tangent, to see what bump maps go by: green where it is positive, red where it is negative.
struct NiBvecData : NiProcData {
    using Result = NiColorSample;

    NiStatus Create() { return NiNewParamTable(*instance, {kNiBefore, {"uOrV", uOrV}, {"xyz", xyz}, kNiAfter}); }
    void GetInfo(NiNeeds& needs) { needs |= NEED_POINT | NEED_NORMAL | NEED_UV | NEED_TANGENTS | PROC_ACTIVE; }

    void Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        for (int i = 0; i < count; ++i) {
            const float part = (uOrV ? context.dPdv : context.dPdu)[i][xyz];
            // The sign moves into the choice of channel, so that no colour is negative: -0.25
            // shows as red 0.25, and 0 as opaque black.
            out[i] = NiSampleOf(part < 0 ? NiColor{-part, 0, 0, 1} : NiColor{0, part, 0, 1});
        }
    }

    int32_t uOrV = 0;
    int32_t xyz = 0;
};

} // namespace

constinit const NiProcClass kNiCinterpClass = NiClassOf<NiCinterpData>("cinterp");
// kBlue + 1 is 3: red, green and blue, with opacity and filter left at 1.
constinit const NiProcClass kNiTrueGouraudRClass = NiClassOf<NiTrueGouraudData<kBlue + 1>>("trueGouraudR");
constinit const NiProcClass kNiTrueGouraudRTClass = NiClassOf<NiTrueGouraudData<kVariableCount>>("trueGouraudRT");
constinit const NiProcClass kNiTrueFlatClass = NiClassOf<NiTrueFlatData>("trueFlat");
constinit const NiProcClass kNiRampClass = NiClassOf<NiRampData>("ramp");
constinit const NiProcClass kNiBvecClass = NiClassOf<NiBvecData>("bvec");
