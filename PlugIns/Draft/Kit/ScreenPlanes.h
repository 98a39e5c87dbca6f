#pragma once

#include "PlugIns/Draft/Kit/Clump.h"

#include <cmath>

// A vertex in the image, with what is linear there.
struct ScreenVertex {
    enum Value { kNearness, kLight, kW, kUTimesW, kVTimesW, kValueCount }; // a light of 1 gives the full colour
    using Values = std::array<float, kValueCount>;

    float x, y;
    Values values;
};

inline float DoubleArea(const ScreenVertex& a, const ScreenVertex& b, const ScreenVertex& c)
{
    return (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
}

// By how much nearer something has to be to show before what is there. Rounding keeps planes that are one, as of a
// label on a box, just apart.
inline float SlackAt(float nearness)
{
    constexpr float kShare = 1.f / (1 << 17);
    return std::abs(nearness) * kShare;
}

// The values of a flat polygon's vertices, everywhere in the image, and what it is painted with.
struct ScreenPlanes {
    // False when the three enclose no area.
    bool LayThrough(const ScreenVertex& a, const ScreenVertex& b, const ScreenVertex& c)
    {
        const float perArea = 1 / DoubleArea(a, b, c);
        const ScreenVertex::Values &atA = a.values, &atB = b.values, &atC = c.values;
        const float acrossB = (b.x - a.x) * perArea, acrossC = (c.x - a.x) * perArea;
        const float downB = (b.y - a.y) * perArea, downC = (c.y - a.y) * perArea;
        ScreenVertex::Values across, down;
#pragma GCC unroll 5
        for (size_t i = 0; i < across.size(); ++i) {
            across[i] = (atB[i] - atA[i]) * downC - (atC[i] - atA[i]) * downB;
            down[i] = (atC[i] - atA[i]) * acrossB - (atB[i] - atA[i]) * acrossC;
        }
        origin = a;
        perColumn = across;
        perRow = down;
        slack = SlackAt(atA[ScreenVertex::kNearness]);
        return std::isfinite(perArea);
    }

    ScreenVertex origin;
    ScreenVertex::Values perColumn, perRow;
    float slack;
    const KitLook* look;
};
