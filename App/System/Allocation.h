#pragma once

#include <cstddef>
#include <memory>
#include <new>
#include <type_traits>

// The program's allocator: 1 to 192 bytes come from eight size-class pools, anything else from the
// heap. A failed request answers null, or raises kFailOutOfMemory in scratch mode.
void* AllocateBlock(std::size_t size);
void ReleaseBlock(void* block);              // null is ignored
std::size_t GetBlockSize(const void* block); // as requested; 0 for null

// Owns a block of the allocator; what lies in it needs no destructor.
struct BlockReleaser {
    void operator()(void* block) const { ReleaseBlock(block); }
};
template<class T>
using BlockArray = std::unique_ptr<T[], BlockReleaser>;

// Room for that many items, which the caller fills in; null without memory.
template<class T>
BlockArray<T> AllocateArray(std::size_t count)
{
    static_assert(std::is_trivially_copyable_v<T>);
    return BlockArray<T>(static_cast<T*>(AllocateBlock(count * sizeof(T))));
}

// Set while the main function runs; before and after it every block comes from the heap.
extern int PoolsEnabled;

// The base of the program's own classes: new and delete go through the allocator above.
class Allocated {
public:
    static void* operator new(std::size_t size) { return AllocateBlock(size); }
    static void* operator new[](std::size_t size) { return AllocateBlock(size); }
    static void* operator new(std::size_t, void* place) { return place; }
    static void operator delete(void* block) { ReleaseBlock(block); }
    static void operator delete[](void* block) { ReleaseBlock(block); }
    static void operator delete(void*, void*) {}
};

// For standard containers inside long-lived model objects: an aborted operation drops such objects
// without destroying them, so their memory must come from the allocator too.
template<class T>
struct ModelAllocator {
    using value_type = T;

    ModelAllocator() = default;
    template<class U>
    ModelAllocator(const ModelAllocator<U>&)
    {
    }

    T* allocate(std::size_t count)
    {
        if (count > static_cast<std::size_t>(-1) / sizeof(T))
            throw std::bad_alloc();
        void* block = AllocateBlock(count * sizeof(T));
        if (!block)
            throw std::bad_alloc();
        return static_cast<T*>(block);
    }
    void deallocate(T* block, std::size_t) { ReleaseBlock(block); }

    template<class U>
    bool operator==(const ModelAllocator<U>&) const
    {
        return true;
    }
};

// Guarded process heap, for the pools and the allocator themselves.
void* MemAllocChecked(std::size_t size);
int MemFree(void* block);

// 1 when memory is low. The system is asked once for every 1,024,000 bytes requested.
int IsMemoryLow(std::size_t size);
// 1 when an allocation of that size may be tried, 0 when memory stays low after purging.
int EnsureMemory(std::size_t size);
int PurgeMemoryStep(std::size_t size);
// What the application frees when memory is low; the procedure answers 0 when nothing was left to free.
void SetPurgeProcedure(int (*purge)());

// What the planar-map engine allocates through.
void* PlanarMapAlloc(std::size_t size);
void* PlanarMapRealloc(void* block, std::size_t size);
void PlanarMapFree(void* block);
