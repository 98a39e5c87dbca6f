#pragma once

#include "App/PlugIn/Core/KVCore.h"

#include <new>

// The core's two allocators: blocks for plug-ins, and records for itself. With block debugging on, each carries its
// name and stands in a list.

extern const KVBlocksSuite kKVBlocks;
extern const KVBlockDebugSuite kKVBlockDebug;

// Filled with zeros. The tag names the record's class.
KVErr KVAllocateObject(int32_t size, const char* tag, void** record);
KVErr KVFreeObject(void* record);

template<class Record>
KVErr KVNew(Record** record)
{
    void* place = nullptr;
    const KVErr error = KVAllocateObject(sizeof(Record), Record::kTag, &place);
    *record = place ? new (place) Record() : nullptr;
    return error;
}
