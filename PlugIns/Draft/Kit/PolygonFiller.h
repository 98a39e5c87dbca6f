#pragma once

#include "PlugIns/Draft/Kit/Clump.h"

#include <cstddef>
#include <span>

// Pixels from the top row down; they stay their owner's.
struct KitImage {
    KitColor* pixels = nullptr;
    int32_t width = 0, height = 0;
    ptrdiff_t stride = 0; // in pixels
};

// A vertex in the image, with what is linear there.
struct ScreenVertex {
    enum Value { kNearness, kLight, kW, kUTimesW, kVTimesW, kValueCount };
    using Values = std::array<float, kValueCount>;

    float x, y;
    Values values;
};

// Draws the pixels whose middles lie in a polygon, where it is nearer than what is there.
class PolygonFiller {
public:
    void Begin(const KitImage& image, KitColor background);
    void FillTriangle(const ScreenVertex& a, const ScreenVertex& b, const ScreenVertex& c, const KitLook& look);
    void FillPolygon(std::span<const ScreenVertex> vertices, const KitLook& look); // flat; by the even-odd rule

    float FirstNearness() const { return nearness.front(); } // of the top left pixel

private:
    struct Crossing {
        int32_t y, x;
        auto operator<=>(const Crossing&) const = default;
    };

    bool TakePlanes(const ScreenVertex& a, const ScreenVertex& b, const ScreenVertex& c); // false without an area
    void FillSpan(int32_t y, int32_t left, int32_t right, const KitLook& look);

    KitImage image;
    std::vector<float> nearness;
    std::vector<Crossing> crossings;
    ScreenVertex origin;
    ScreenVertex::Values perColumn, perRow;
};
