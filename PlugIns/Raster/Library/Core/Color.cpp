/*
 * Lays one colour sample over another. Both ways of combining share Layer and differ in the weight
 * given to the back colour and in the resulting opacity.
 */
#include "PlugIns/Raster/Library/Core/Color.h"

#include <cmath>

static void Layer(const NiColorSample& front, const NiColorSample& back, float weight, float opacity,
                  NiColorSample& out)
{
    const NiColor& through = front.filter;
    // Worked out in full before anything is written, since `out` may be `front` or `back`.
    const NiColor color = {front.color.r + through.r * back.color.r * weight,
                           front.color.g + through.g * back.color.g * weight,
                           front.color.b + through.b * back.color.b * weight, opacity};
    if (back.color.a < 1)
        out.filter = {back.filter.r * through.r, back.filter.g * through.g, back.filter.b * through.b, out.filter.a};
    out.color = color;
}

static float OpacityOfBoth(const NiColorSample& front, const NiColorSample& back)
{
    // What both let through is multiplied: two opacities of 0.5 give 0.75.
    return 1 - (1 - back.color.a) * (1 - front.color.a);
}

void NiCombine(const NiColorSample& front, const NiColorSample& back, NiColorSample& out)
{
    Layer(front, back, 1 - front.color.a, OpacityOfBoth(front, back), out);
}

void NiCombineWeighted(const NiColorSample& front, const NiColorSample& back, NiColorSample& out)
{
    if (front.color.a >= 1) {
        out.color = front.color;
        return;
    }
    // With 0.25 in front and -0.5 behind, the back colour weighs 0.75 * 0.5 = 0.375 and the
    // opacity stays 0.25.
    const float opacity = back.color.a < 0 ? front.color.a : OpacityOfBoth(front, back);
    Layer(front, back, (1 - front.color.a) * std::abs(back.color.a), opacity, out);
}
