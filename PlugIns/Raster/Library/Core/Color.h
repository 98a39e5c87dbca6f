#pragma once

struct NiColor {
    float r, g, b, a; // 0 to 1; an `a` of 1 is opaque

    bool operator==(const NiColor&) const = default;
};

// What a surface gives for a sample: its colour, and the colour by which light from behind it is multiplied.
struct NiColorSample {
    NiColor color;
    NiColor filter;

    bool operator==(const NiColorSample&) const = default;
};

// Lays `front` over `back`; `out` may be either. Its filter is written only where `back` is not opaque.
using NiCombineProc = void (*)(const NiColorSample& front, const NiColorSample& back, NiColorSample& out);

// For a `back` whose colour is already multiplied by its opacity.
void NiCombine(const NiColorSample& front, const NiColorSample& back, NiColorSample& out);
// For one whose colour is not. A negative opacity weighs the colour and covers nothing.
void NiCombineWeighted(const NiColorSample& front, const NiColorSample& back, NiColorSample& out);
