#pragma once

#include "PlugIns/Raster/Library/Core/Bound.h"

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

struct NiAppCallbacks {
    NiReply (*GetRoot)(void* data, void*& object) = NiReplyNone;
    NiReply (*GetBound)(void* data, void* object, NiBox& bound) = NiReplyNone;
    NiDescriptorCallbacks attributes;
    NiDescriptorCallbacks lights;
};

// Adds the primitives of a deferred object; anything but 0 stops the render.
using NiSupplyProc = int32_t (*)(void* object);
