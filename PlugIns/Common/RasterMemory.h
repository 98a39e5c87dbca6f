#pragma once

#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Interface/ZVServiceSuites.h"

#include <memory>

// The host's memory: it can make room by giving up undo steps, which the system's can't.

inline void* RasterMemAlloc(uintptr_t size)
{
    return Host<ZVMemorySuite>().Allocate(size);
}

inline void RasterMemFree(void* block)
{
    Host<ZVMemorySuite>().Free(block);
}

template<class Value>
using RasterArray = std::unique_ptr<Value[], decltype(&RasterMemFree)>;

// Of zeros; null without memory.
template<class Value>
RasterArray<Value> NewRasterArray(size_t count)
{
    RasterArray<Value> array(static_cast<Value*>(RasterMemAlloc(count * sizeof(Value))), RasterMemFree);
    if (array)
        std::uninitialized_value_construct_n(array.get(), count);
    return array;
}
