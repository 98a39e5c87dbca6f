#pragma once

#include "PlugIns/Metafile/Library/MetafileObject.h"

struct MetafileUns64 {
    static constexpr MetafileUns64 Of(uint64_t value)
    {
        return {static_cast<uint32_t>(value >> 32), static_cast<uint32_t>(value)};
    }
    constexpr uint64_t Value() const { return uint64_t{high} << 32 | low; }

    uint32_t high = 0, low = 0;
};

// All that the library knows of a file. Each answers 0 or a code.
struct MetafileStreamProcs {
    int32_t (*Open)(MetafileEncoding encoding, void* user, void** handle); // at the file's start
    // All of the bytes, or kMetafileStreamFailed; a Seek makes the stream usable again.
    int32_t (*Read)(void* handle, uint32_t length, void* buffer);
    int32_t (*Write)(void* handle, uint32_t length, const void* buffer);
    int32_t (*Tell)(void* handle, MetafileUns64* position);
    int32_t (*Seek)(void* handle, uint32_t high, uint32_t low);
    int32_t (*Close)(void* handle);
};
