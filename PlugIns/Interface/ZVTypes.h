#pragma once

#include <cstdint>

// What the host's suites hand back and forth. Their functions do nothing, and answer 0 unless they say otherwise, when
// a pointer is null.

constexpr int32_t kZVSuiteVersion = 100;

// --- The host's own; plug-ins only hand them back
struct ZVObject; // anything of a document that has a type code: art, 3D objects, surfaces
struct ZVArtList;
struct ZVAttrDict;
struct ZVAttrDictEntry;
struct ZVCamera;
struct ZVColor;
struct ZVCommand;
struct ZVLight;
struct ZVLightList;
struct ZVPatch;
struct ZVPath2D;
struct ZVPath3D;
struct ZVPixelWorld;
struct ZVSelection;
struct ZVSelectionState;
struct ZVStream;
struct ZVView; // a window's set of view handlers

// --- Values
struct ZVPoint2D {
    float x = 0, y = 0;
};

struct ZVPoint3D {
    float x = 0, y = 0, z = 0;
};

struct ZVBox2D {
    float x0 = 0, y0 = 0, x1 = 0, y1 = 0; // the smallest corner first
};

// The corners are built when they are asked for; those of a transformed box are the turned ones.
struct ZVBox3D {
    ZVPoint3D corners[8];
    ZVPoint3D min, max;
    bool cornersValid = false;
};

// Row by row. Points are rows, so the translation is m[12], m[13], m[14].
struct ZVMatrix {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
};

// In pixels, y growing downwards.
struct ZVPoint {
    int32_t x = 0, y = 0;
};

struct ZVRect {
    int32_t left = 0, top = 0, right = 0, bottom = 0;
};

// What a walk calls for each item. No exception may leave it.
template<class Item>
using ZVVisitor = int32_t (*)(Item* item, void* reference);

// What the visitors of trees answer.
enum ZVVisit : int32_t { kZVVisitParts = 0, kZVVisitNext = 1, kZVVisitStop = 2 };
