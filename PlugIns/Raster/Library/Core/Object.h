#pragma once

#include "PlugIns/Raster/Library/Core/Memory.h"
#include "PlugIns/Raster/Library/Core/Status.h"

// The head of everything that is counted. A new object has no holder yet; the last to let go destroys it.
struct NiObject {
    NiObject() = default;
    // A copy has its own holders.
    NiObject(const NiObject&) {}
    NiObject& operator=(const NiObject&) { return *this; }

    int32_t refCount = 0;
    NiStatus (*destroy)(NiObject&) = nullptr;
};

template<class T>
NiStatus NiObjectFree(NiObject& object)
{
    NiDelete(static_cast<T*>(&object));
    return NI_OK;
}

// One whose destroy function runs its destructor and frees it.
template<class T, class... Arguments>
T* NiObjectNew(Arguments&&... arguments)
{
    T* object = NiNew<T>(std::forward<Arguments>(arguments)...);
    if (object)
        object->destroy = NiObjectFree<T>;
    return object;
}

template<class T>
T* NiRetain(T* object)
{
    if (object)
        ++object->refCount;
    return object;
}

inline NiStatus NiRelease(NiObject* object)
{
    return object && --object->refCount < 1 ? object->destroy(*object) : NI_OK;
}

// One count of an object, or null. A member of this type needs T only declared.
template<class T>
class NiRef {
public:
    NiRef() = default;
    NiRef(std::nullptr_t) {}
    NiRef(T* object) : object(NiRetain(object)) {}
    NiRef(const NiRef& other) : object(NiRetain(other.object)) {}
    NiRef(NiRef&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
    NiRef& operator=(NiRef other) noexcept
    {
        std::swap(object, other.object);
        return *this;
    }
    ~NiRef() { NiRelease(object); }

    T* get() const { return static_cast<T*>(object); }
    operator T*() const { return get(); }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }

private:
    NiObject* object = nullptr;
};
