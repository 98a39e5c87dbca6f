#pragma once

#include "PlugIns/Interface/KVTypes.h"

// A suite is a table of plain functions that is published under a name and a version. This one comes with every
// message, and gives the others.
struct KVBasicSuite {
    static constexpr char kName[] = "KV Basic Suite";
    static constexpr int32_t kVersion = 4;

    KVErr (*AcquireSuite)(const char* name, int32_t version, const void** procs);
    KVErr (*ReleaseSuite)(const char* name, int32_t version);
    int32_t (*IsEqual)(const char* a, const char* b);
    KVErr (*AllocateBlock)(int32_t size, void** block);
    KVErr (*FreeBlock)(void* block);
    KVErr (*ReallocateBlock)(void* block, int32_t newSize, void** result);
    KVErr (*SuiteUnloaded)(); // stands in for the functions of a suite whose provider is gone
    void* unused = nullptr;

    // The same by the suite's type; `suite` is null after a failure.
    template<class Suite>
    KVErr Acquire(const Suite*& suite) const
    {
        const void* procs = nullptr;
        const KVErr error = AcquireSuite(Suite::kName, Suite::kVersion, &procs);
        suite = static_cast<const Suite*>(procs);
        return error;
    }

    // Does nothing for null, and leaves null.
    template<class Suite>
    KVErr Release(const Suite*& suite) const
    {
        const bool isHeld = suite;
        suite = nullptr;
        return isHeld ? ReleaseSuite(Suite::kName, Suite::kVersion) : kKVNoError;
    }
};
