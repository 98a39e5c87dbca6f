#pragma once

#include "PlugIns/Raster/Library/Core/Bound.h"
#include "PlugIns/Raster/Library/Core/Matrix.h"

#include <span>

// For an application that lets the renderer ask for its scene. Each callback gets the application's data first.

enum class NiReply { Abort = -2, Stop = -1, Done = 0, None = 1 };

template<class... Arguments>
NiReply NiReplyNone(Arguments...)
{
    return NiReply::None;
}

// The application's until `Release` gets it back.
struct NiDescriptorBatch {
    std::span<const char* const> texts;
    std::span<const uint16_t> indices; // where each group begins; without them the batch is one group
    uint16_t kind = 0;
};

struct NiDescriptorCallbacks {
    NiReply (*Begin)(void* data, void* object) = NiReplyNone;
    NiReply (*Get)(void* data, void* object, NiDescriptorBatch& batch) = NiReplyNone; // None after the last
    NiReply (*Release)(void* data, void* object, const NiDescriptorBatch& batch) = NiReplyNone;
};

// An object's polygons, one after the other, and each one's vertices likewise. None follows the last.
struct NiGeometryCallbacks {
    NiReply (*HasGeometry)(void* data, void* object) = NiReplyNone;
    // `polygon` is 0 before the first; the callback advances it.
    NiReply (*NextPolygon)(void* data, void* object, intptr_t& polygon, uint32_t& flags,
                           uint16_t& attribute) = NiReplyNone;
    NiReply (*BeginVertices)(void* data, void* object, intptr_t polygon, uint16_t& layout,
                             uint16_t& floatsPerVertex) = NiReplyNone;
    NiReply (*NextVertex)(void* data, void* object, intptr_t polygon, float* vertex) = NiReplyNone;
};

struct NiAppCallbacks {
    NiReply (*GetRoot)(void* data, void*& object) = NiReplyNone;
    NiReply (*GetBound)(void* data, void* object, NiBox& bound) = NiReplyNone;
    NiReply (*GetTransform)(void* data, void* object, NiMatrix& transform) = NiReplyNone;
    NiReply (*HasChildren)(void* data, void* object) = NiReplyNone;
    // `child` is the one before, null at first.
    NiReply (*NextChild)(void* data, void* object, void*& child) = NiReplyNone;
    NiGeometryCallbacks geometry;
    NiDescriptorCallbacks attributes;
    NiDescriptorCallbacks lights;
};

// Adds the primitives of a deferred object; anything but 0 stops the render.
using NiSupplyProc = int32_t (*)(void* object);
