/*
 * Gives each point in space one of four colours, that of the mineral whose noise, weighted by its
 * share, is the strongest. Prepare derives the shares from the amounts and must run before Shade.
 * Shade looks for a coarse grain first and then, depending on the sharpness, blends its colour
 * with the mean of all four or with that of a finer grain at the same point.
 */
#include "PlugIns/Raster/Shaders/Textures/SolidData.h"

#include <optional>

namespace {

constexpr int kMinerals = 4;
constexpr float kCoarseFrequency = 10;
constexpr float kFineFrequency = 40;
// That is a sum of 6 for the coarse grains and 1.5 for the fine ones, which therefore leave more
// gaps.
constexpr float kGrainLimit = 60;    // over the frequency: the sum of noise from which on there is no grain
constexpr float kPureSpeckle = 0.5f; // the sharpness at which the coarse grains show as they are

// Grains of four colours. Sharper, it gains fine grains among them; softer, it fades to their mean.
struct NiGraniteData : NiSolidData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {kNiBefore,
                                           {"useXYZ", useXYZ},
                                           {"scale", scale},
                                           {"offset", offset},
                                           {"color1", colors[0], PARAM_BEFORE},
                                           {"color2", colors[1], PARAM_BEFORE},
                                           {"color3", colors[2], PARAM_BEFORE},
                                           {"color4", colors[3], PARAM_BEFORE},
                                           {"amount1", amounts[0]},
                                           {"amount2", amounts[1]},
                                           {"amount3", amounts[2]},
                                           {"amount4", amounts[3]},
                                           {"sharpness", sharpness},
                                           {"seed", seed},
                                           {"flag", flag},
                                           {"shadowColor", shadowColor},
                                           {"lineColor", lineColor},
                                           kNiAfter});
    }

    void GetInfo(NiNeeds& needs) { needs |= NeedsOf(colors); }

    void Prepare(NiNeeds offered)
    {
        // This method hides that of the base, which has to be called by name.
        NiSolidData::Prepare(offered);
        const float most = std::ranges::max(amounts);
        // Amounts of 2, 1, 1 and 0 become 1, 0.5, 0.5 and 0. If the largest is 0 they are kept,
        // which avoids 0 / 0.
        std::ranges::transform(amounts, shares, [&](float amount) { return most != 0 ? amount / most : amount; });
    }

    void Shade(NiShadeContext& context, NiColorSample* out, int count)
    {
        for (int i = 0; i < count; ++i) {
            const NiVector point = PointOf(context, i);
            // Where there is no coarse grain, the first colour is the ground.
            const int coarse = MineralAt(point, kCoarseFrequency).value_or(0);
            const NiColor& speckle = colors[coarse][i].color;
            if (sharpness < kPureSpeckle) {
                // At sharpness 0 this is the mean alone, at 0.25 half mean and half grain.
                out[i] = NiSampleOf(NiMix(MeanColor(i), speckle, sharpness / kPureSpeckle));
            } else {
                // Without a fine grain both colours are the same and the coarse one shows
                // unchanged. Otherwise sharpness 0.75 gives the fine grain a weight of 0.5, and 1
                // gives it all.
                const int fine = MineralAt(point, kFineFrequency).value_or(coarse);
                out[i] = NiSampleOf(NiMix(speckle, colors[fine][i].color, sharpness / kPureSpeckle - 1));
            }
        }
    }

    // Each has its own noise. The last one takes the places where no other is ahead alone.
    std::optional<int> MineralAt(const NiVector& point, float frequency) const
    {
        const auto [a, b, c] = point * frequency;
        // One noise serves for three, as the coordinates are passed in rotated order.
        float weights[kMinerals] = {NiNoise(noise, {a, b, c}), NiNoise(noise, {c, a, b}), NiNoise(noise, {b, c, a})};
        // Decided by the unweighted noise, so the amounts do not affect where grains are missing.
        if (weights[0] + weights[1] + weights[2] >= kGrainLimit / frequency)
            return std::nullopt;
        weights[3] = NiNoise(noise, NiVector{a + b, a + c, b + c} * 0.5f);
        std::ranges::transform(weights, shares, weights, std::multiplies());
        const float* const most = std::ranges::max_element(weights);
        // Weights of 0.2, 0.6, 0.6 and 0.1 have two at the top, so the last mineral is taken. The
        // same happens if all shares are 0.
        return std::ranges::count(weights, *most) == 1 ? int(most - weights) : kMinerals - 1;
    }

    // Where the shares come to nothing, all count alike.
    NiColor MeanColor(int sample) const
    {
        const float total = shares[0] + shares[1] + shares[2] + shares[3];
        NiColor mean = {};
        // Shares of 1, 0.5, 0.5 and 0 weigh 0.5, 0.25, 0.25 and 0; with a total of 0 each weighs
        // 0.25.
        for (int mineral = 0; mineral < kMinerals; ++mineral)
            mean = mean + colors[mineral][sample].color * (total != 0 ? shares[mineral] / total : 1.0f / kMinerals);
        return mean;
    }

    NiColorSamples colors[kMinerals] = {NiSampleOf(kNiWhite), NiSampleOf({0.5f, 0.5f, 0.5f, 1}), NiSampleOf(kNiBlack),
                                        NiSampleOf({0.7f, 0.7f, 0.7f, 1})};
    float amounts[kMinerals] = {1, 1, 1, 1};
    float sharpness = 1;

    float shares[kMinerals] = {}; // the amounts, of which the largest is 1
};

} // namespace

constinit const NiProcClass kNiGraniteClass = NiClassOf<NiGraniteData>("granite");
