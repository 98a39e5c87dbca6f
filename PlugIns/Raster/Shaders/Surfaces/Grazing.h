#pragma once

#include <cmath>

// A see-through surface grows opaque where it is seen from the side, and under its highlights.
inline float NiGrazingOpacity(float opacity, float NdotV, float highlights)
{
    const float grazing = std::fmax(1 - std::abs(NdotV), 0.0f);
    return opacity == 1 ? 1 : std::fmin((1 - opacity) * grazing * grazing + highlights + opacity, 1.0f);
}
