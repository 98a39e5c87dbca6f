#pragma once

#include <cstddef>
#include <cstdint>
#include <new>
#include <utility>

// Where an object gets its memory: the client's procs and the word they are called with. What is made with
// a record keeps its address, so the record must outlive it.
struct PVXMemRecord {
    void* (*alloc)(uint32_t size, void* clientData);
    void (*free)(void* block, void* clientData);
    void* clientData;

    bool operator==(const PVXMemRecord&) const = default;
};

// A block of at least `size` bytes, aligned to 16 when the client's are; null when the client refuses.
// Sizes that the client's alloc cannot express are refused here.
void* PVXNewPtr(const PVXMemRecord* memory, size_t size);

// Gives the block back once every owner has done so; null is ignored.
void PVXDeletePtr(const PVXMemRecord* memory, void* block);

// Moves the contents into a block of the new size, cut or followed by unset bytes. False when there is no
// memory: then `block` and its contents are as before. A block with several owners must not be resized.
bool PVXResizePtr(const PVXMemRecord* memory, void*& block, size_t newSize);

// The size that was asked for; 0 for null.
size_t PVXPtrSize(const void* block);

// Adds an owner: the block lives until each of them has deleted it.
void PVXSharePtr(void* block);
bool PVXPtrIsShared(const void* block);

// Makes an object in a block of its own; null when there is no memory.
template<class Object, class... Arguments>
Object* PVXNew(const PVXMemRecord* memory, Arguments&&... arguments)
{
    void* const block = PVXNewPtr(memory, sizeof(Object));
    return block ? new (block) Object(std::forward<Arguments>(arguments)...) : nullptr;
}

// Ends it; null is ignored. The memory record may be a part of the object.
template<class Object>
void PVXDelete(const PVXMemRecord* memory, Object* object)
{
    if (!object)
        return;
    const PVXMemRecord kept = *memory;
    object->~Object();
    PVXDeletePtr(&kept, object);
}
