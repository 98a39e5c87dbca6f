#pragma once

#include "App/System/Allocation.h"
#include "App/System/BlockMgr.h"

// The base of a class whose objects come from a pool of their own:
//     class Path2D : public Pooled<Path2D, 100, 500> { ... };
// Arrays, and objects of derived classes that are larger, come from the common allocator. A class that
// is deleted through a pointer to its base needs a virtual destructor, as ever. A class that has a
// pooled base and a pool of its own names the one that counts:
//     using Pooled<Special, 50, 500>::operator new;
//     using Pooled<Special, 50, 500>::operator delete;
template<class Class, unsigned initialCount, unsigned growthCount>
class Pooled {
public:
    static void* operator new(std::size_t size) { return size == sizeof(Class) ? pool.Alloc() : AllocateBlock(size); }
    static void* operator new[](std::size_t size) { return AllocateBlock(size); }
    static void* operator new(std::size_t, void* place) { return place; }
    static void operator delete(void* object, std::size_t size)
    {
        if (!object)
            return;
        if (size == sizeof(Class))
            pool.Free(object);
        else
            ReleaseBlock(object);
    }
    static void operator delete[](void* objects) { ReleaseBlock(objects); }
    static void operator delete(void*, void*) {}

    static BlockMgr& Pool() { return pool; }

private:
    static inline constinit BlockMgr pool{sizeof(Class), initialCount, growthCount};
};
