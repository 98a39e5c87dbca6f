#pragma once

#include "PlugIns/Common/Facets/TextureSheet.h"

#include <array>
#include <cstddef>
#include <memory>
#include <vector>

// What the kit draws. It is a small renderer of polygons, which knows nothing of the host but its plain values.

using KitColor = uint32_t; // 0xRRGGBB

// Pixels from the top row down; they stay their owner's.
struct KitImage {
    KitColor* pixels = nullptr;
    int32_t width = 0, height = 0;
    ptrdiff_t stride = 0; // in pixels
};

// A texel has five bits each of red, green and blue below kPainted; one of 0 has no paint. Fetching them is most of the
// time of a frame, so they are small.
struct KitTexture {
    static constexpr int32_t kSide = 256;
    static constexpr SheetAxis kAxis{kSide}; // both of them
    static constexpr int32_t kSheetSide = kAxis.Length();
    static constexpr uint16_t kPainted = 0x8000;

    static constexpr uint16_t TexelOf(uint8_t red, uint8_t green, uint8_t blue)
    {
        return kPainted | (red >> 3) << 10 | (green >> 3) << 5 | blue >> 3;
    }

    std::array<uint16_t, kSheetSide * kSheetSide> texels; // a sheet; row 0 is v = 0
};

// Colour x (ka + the sum of kd x intensity x max(0, normal . light)), and at most the colour itself
struct KitLook {
    KitColor color = 0;
    float ka = 0, kd = 0;
    bool isFilled = false; // the colour shows wherever the texture has no paint
    std::shared_ptr<const KitTexture> texture;
};

struct KitVertex {
    ZVPoint3D point, normal; // the normal may have any length
    ZVPoint2D uv;
};

using KitTriangle = std::array<uint32_t, 3>; // indexes of vertices

// Both sides are drawn.
struct KitSurface {
    std::vector<KitVertex> vertices;
    // Without them the vertices go round one flat polygon, which may be concave and have bridges to holes.
    std::vector<KitTriangle> triangles;
    KitLook look;
};

struct Clump {
    std::vector<KitSurface> surfaces;
    ZVMatrix transform;
    ZVObject* owner = nullptr; // the kit only keeps it
};

struct KitLight {
    ZVPoint3D direction; // towards the light
    float intensity = 0;
};
