#pragma once

#include <cstdint>

// How bright a highlight is, from 0 to 1, where the mirrored view makes an angle of that cosine with the light.
// The size runs from 0, wide, to 100, tight; below 0 the answer is the cosine itself.
float HighlightStrength(float cosine, int32_t size);
