/*
 * Blends a fog color into results that a surface has already shaded. The amount follows a straight
 * line over depth between two distances and is held at its end values beyond them.
 */
#include "PlugIns/Raster/Shaders/Support/ProcData.h"

namespace {

constexpr float kLeastDepth = 0.0004f; // of fog that thickens

// Runs after a surface, and fades its results by their depth.
struct NiFogData : NiProcData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {kNiBefore,
                                           {"nearDist", nearDist},
                                           {"farDist", farDist},
                                           {"nearPct", nearPct},
                                           {"farPct", farPct},
                                           {"color", color},
                                           kNiAfter});
    }

    void GetInfo(NiNeeds& needs) { needs |= NEED_POINT; }

    void Shade(NiShadeContext& context, int count)
    {
        // A span too short to divide by gets a slope of 0. With fog from 0 at 100 to 1 at 300, the
        // slope is 0.005, and a depth of 150 gets 0.25.
        const float slope = farDist - nearDist < kLeastDepth ? 0 : (farPct - nearPct) / (farDist - nearDist);
        for (int i = 0; i < count; ++i) {
            const float unlimited = (context.P[i].z - nearDist) * slope + nearPct;
            if (const float amount = unlimited < nearPct ? nearPct : std::min(unlimited, farPct); amount > 0)
                Cover(context.results[i], amount);
        }
    }

    void Cover(NiColorSample& sample, float amount) const
    {
        // What shows through must pass both surface and fog: 0.5 and 0.5 leave 0.25, an opacity of
        // 0.75. A negative alpha is left out of this.
        const float opacity = sample.color.a >= 0 ? 1 - (1 - sample.color.a) * (1 - amount) : amount;
        sample = {NiWithAlpha(NiMix(sample.color, color, amount), opacity), sample.filter * NiWithAlpha(color, 1)};
    }

    float nearDist = 100;
    float farDist = 32768;
    float nearPct = 0; // the amounts there, from 0 to 1
    float farPct = 1;
    NiColor color = {0.7f, 0.7f, 0.7f, 1};
};

} // namespace

constinit const NiProcClass kNiFogClass = NiClassOf<NiFogData>("fog");
