#pragma once

#include "App/System/Allocation.h"
#include "App/System/BlockMgr.h"

// The base of a class whose objects come from a pool of their own:
//     class Path2D : public Pooled<Path2D, 100, 500> { ... };
// Objects of classes derived from it that are larger come from the common allocator.
template<class Class, unsigned initialCount, unsigned growthCount>
class Pooled {
public:
    static void* operator new(std::size_t size) { return size == sizeof(Class) ? Pool().Alloc() : AllocateBlock(size); }
    static void operator delete(void* object, std::size_t size)
    {
        if (!object)
            return;
        if (size == sizeof(Class))
            Pool().Free(object);
        else
            ReleaseBlock(object);
    }

    static BlockMgr& Pool()
    {
        static BlockMgr pool(sizeof(Class), initialCount, growthCount);
        return pool;
    }
};
