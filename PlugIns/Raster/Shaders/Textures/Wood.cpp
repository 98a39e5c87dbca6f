/*
 * Draws wood as rings around an axis. For each sample PointOf gives a place in the pattern,
 * SeasonAt turns it into a place within a ring, and Shade mixes the dark and light colours by it.
 * Prepare has to fill the noise table before shading, or the rings come out perfectly regular.
 */
#include "PlugIns/Raster/Shaders/Textures/SolidData.h"

namespace {

enum Grain : int16_t { kAlongX, kAlongY, kAlongZ };

// Places in a year's ring, from 0 to 1.
constexpr float kLatestDarkening = 0.55f;
constexpr float kDarkFrom = 0.75f;
constexpr float kDarkUntil = 0.85f;
constexpr float kLightFrom = 0.95f;

constexpr float kLeastExponent = 0.1f;
constexpr float kExponentRange = 3;

// `from` and `to` must differ. Halfway, t = 0.5 gives 0.25 * 2 = 0.5, and the slope is 0 at both
// ends.
float SmoothStep(float from, float to, float value)
{
    const float t = NiLimit((value - from) / (to - from));
    return t * t * (3 - 2 * t);
}

// Rings around an axis, bent and spaced by noise.
struct NiWoodData : NiSolidData {
    enum { kDark, kLight };

    NiStatus Create()
    {
        return NiNewParamTable(*instance, {kNiBefore,
                                           {"useXYZ", useXYZ},
                                           {"scale", scale},
                                           {"offset", offset},
                                           {"center", center},
                                           {"darkColor", colors[kDark], PARAM_BEFORE},
                                           {"lightColor", colors[kLight], PARAM_BEFORE},
                                           {"grain", grain},
                                           {"lightDarkRatio", lightDarkRatio},
                                           {"ringDensity", ringDensity},
                                           {"ringShapeVariation", ringShapeVariation},
                                           {"ringWidthVariation", ringWidthVariation},
                                           {"seed", seed},
                                           {"flag", flag},
                                           {"shadowColor", shadowColor},
                                           {"lineColor", lineColor},
                                           kNiAfter});
    }

    void GetInfo(NiNeeds& needs) { needs |= NeedsOf(colors); }

    void Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        const float ratio = NiLimit(lightDarkRatio);
        // At the default ratio of 0.5, darkening starts at 0.55 * 0.25 = 0.1375 and the exponent
        // is 1.6. Even ratio 1 starts it at 0.55, below kDarkFrom, so the step keeps some width.
        const float darkThreshold = kLatestDarkening * ratio * ratio;
        const float exponent = kLeastExponent + kExponentRange * ratio;
        for (int i = 0; i < count; ++i) {
            const float season = SeasonAt(PointOf(context, i));
            // Darkness grows until 0.75, stays full until 0.85 and is gone at 0.95, so a ring
            // darkens slowly and ends sharply.
            const float dark =
                SmoothStep(darkThreshold, kDarkFrom, season) * (1 - SmoothStep(kDarkUntil, kLightFrom, season));
            out[i] = NiSampleOf(NiMix(colors[kLight][i].color, colors[kDark][i].color, std::pow(dark, exponent)));
        }
    }

    float SeasonAt(const NiVector& point) const
    {
        const float bend = NiNoise(noise, point) * ringShapeVariation;
        // The centre is scaled like the point, so it is given in unscaled units.
        NiVector fromAxis = point + NiVector{bend, bend, bend} - Scaled(center);
        // Without the part along the grain, the length is the distance from the axis. An unknown
        // grain counts as Y, which also keeps the index in range.
        fromAxis[grain == kAlongX || grain == kAlongZ ? grain : int16_t(kAlongY)] = 0;
        const float rings = ringDensity * NiVecLength(fromAxis);
        // This noise depends on `rings` alone, so equal distances are shifted equally. With 2.3
        // rings, noise 0.5 and variation 0.4, `years` is 2.5 and the season 0.5.
        const float years = rings + NiNoise(noise, {rings, 0, 0}) * ringWidthVariation;
        return years - std::floor(years);
    }

    NiVector center = {};
    NiColorSamples colors[2] = {NiSampleOf({0.3f, 0.2f, 0, 1}), NiSampleOf({0.8f, 0.6f, 0.2f, 1})};
    int16_t grain = kAlongY;
    float lightDarkRatio = 0.5f;
    float ringDensity = 6;
    float ringShapeVariation = 0.2f;
    float ringWidthVariation = 0.4f;
};

} // namespace

constinit const NiProcClass kNiWoodClass = NiClassOf<NiWoodData>("wood");
