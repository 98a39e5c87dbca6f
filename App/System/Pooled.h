#pragma once

#include "App/System/Allocation.h"
#include "App/System/BlockMgr.h"

struct NoBase {};

// The base of a class whose objects come from a pool of their own:
//     class Path2D : public Pooled<Path2D, 100, 500> { ... };
// A class whose base is allocated in a way of its own is derived through the pool, which passes the
// constructors on:
//     class ArtPath : public Pooled<ArtPath, 50, 500, Art> { ... };
// Arrays, and objects of derived classes that are larger, come from the common allocator.
template<class Class, unsigned initialCount, unsigned growthCount, class Base = NoBase>
class Pooled : public Base {
public:
    using Base::Base;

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
