#pragma once

#include <cstdint>

// What a table holds. The codes between these have a size, but neither sampler nor file format.
enum class NiDataType : int32_t {
    RGBA8 = 0,
    RGBA8Run = 2,
    Byte = 3,
    Bump = 8,
    Depth = 10,
    RGB8 = 11,
};
constexpr int32_t kNiDataTypeCount = 12;

constexpr uint8_t kNiOpaqueAlpha = 255;

struct NiRGBA8 {
    uint8_t r, g, b, a;

    bool operator==(const NiRGBA8&) const = default;
};

struct NiRGB8 {
    uint8_t r, g, b;
};

struct NiRGBA8Run {
    int16_t count;
    NiRGBA8 color;

    bool operator==(const NiRGBA8Run&) const = default;
};

// The slopes of a surface along its two texture coordinates.
struct NiBumpTexel {
    float u, v;
};

struct NiDepthTexel {
    float depth; // 0: nothing was seen here
    int16_t slopeX, slopeY;
};

// The view from which a depth map was rendered. Files hold these sixteen words in this order.
struct NiDepthRecord {
    float hither, yon;
    float minDepth, maxDepth;
    int32_t x0, y0;        // where the table's first texel lies in the window
    int32_t width, height; // of the window, of which the table may be a part
    int32_t firstColumn, lastColumn, firstRow, lastRow;
    float planeSize;
    float eye[3];
};
