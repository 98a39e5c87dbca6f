/*
 * Blends a vein and a stone colour by the sine of one coordinate, which a sum of noises shifts so
 * that the veins waver. Shade derives the exponent from the sharpness once for the batch and then
 * handles each point by itself.
 */
#include "PlugIns/Raster/Shaders/Textures/SolidData.h"

namespace {

// The order matters, as the parameter holds the number: 0 is y, 1 is x and 2 is z.
enum Grain : int16_t { kAcrossY, kAcrossX, kAcrossZ };

constexpr int kMostOctaves = 10;
constexpr float kSoftestExponent = 3.1f;
constexpr float kExponentRange = 3;

// Parallel veins, stirred by turbulence.
struct NiMarbleData : NiSolidData {
    enum { kVein, kStone };

    NiStatus Create()
    {
        return NiNewParamTable(*instance, {kNiBefore,
                                           {"useXYZ", useXYZ},
                                           {"scale", scale},
                                           {"offset", offset},
                                           {"veinColor", colors[kVein], PARAM_BEFORE},
                                           {"stoneColor", colors[kStone], PARAM_BEFORE},
                                           {"turbulence", turbulence},
                                           {"grain", grain},
                                           {"sharpness", sharpness},
                                           {"seed", seed},
                                           {"flag", flag},
                                           {"shadowColor", shadowColor},
                                           {"lineColor", lineColor},
                                           kNiAfter});
    }

    void GetInfo(NiNeeds& needs) { needs |= NeedsOf(colors); }

    void Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        // Sharpness 0 gives 3.1, 0.5 gives 1.6 and 1 gives 0.1. It stays above 0, so a sine of 0
        // is still pure vein. The lower it is, the faster stone takes over: at 0.1 a sine of 0.01
        // is already 0.63 stone.
        const float exponent = kSoftestExponent - kExponentRange * NiLimit(sharpness);
        for (int i = 0; i < count; ++i) {
            const NiVector p = PointOf(context, i);
            // Any other number counts as x.
            const float across = grain == kAcrossY ? p.y : grain == kAcrossZ ? p.z : p.x;
            const float stone = std::pow(std::abs(std::sin(across + TurbulenceAt(p))), exponent);
            out[i] = NiSampleOf(NiMix(colors[kVein][i].color, colors[kStone][i].color, stone));
        }
    }

    float TurbulenceAt(const NiVector& point) const
    {
        float sum = 0, frequency = 1;
        // Each octave has twice the frequency and half the weight: 3 octaves use 1, 2 and 4 with
        // weights 1, 1/2 and 1/4. With 0 or less the sum is 0 and the veins are straight.
        for (int octave = 0; octave < std::min<int>(turbulence, kMostOctaves); ++octave, frequency *= 2)
            sum += NiNoise(noise, point * frequency) / frequency;
        return sum;
    }

    NiColorSamples colors[2] = {NiSampleOf(kNiBlack), NiSampleOf(kNiWhite)};
    int16_t turbulence = 3; // octaves
    int16_t grain = kAcrossX;
    float sharpness = 0.5f;
};

} // namespace

constinit const NiProcClass kNiMarbleClass = NiClassOf<NiMarbleData>("marble");
