#pragma once

#include "Platform/Shell/Exchange/Ole.h"

#include <memory>

// Holds one reference.
struct ReferenceReleaser {
    void operator()(IUnknown* object) const { object->Release(); }
};
template<class Object>
using Held = std::unique_ptr<Object, ReferenceReleaser>;

// Null stays null.
template<class Object>
Held<Object> NewReference(Object* object)
{
    if (object)
        object->AddRef();
    return Held<Object>(object);
}

// An object with one interface, which counts its references. It begins with that of its creator.
template<class Interface, InterfaceId id>
class Counted : public Interface {
public:
    OleResult QueryInterface(InterfaceId wanted, void** result) override
    {
        const bool isKnown = wanted == id || wanted == IID_IUnknown;
        *result = isKnown ? static_cast<Interface*>(this) : nullptr;
        if (isKnown)
            AddRef();
        return isKnown ? S_OK : E_NOINTERFACE;
    }
    uint32_t AddRef() override { return ++references; }
    uint32_t Release() override
    {
        const uint32_t left = --references;
        if (left == 0)
            delete this;
        return left;
    }

protected:
    virtual ~Counted() = default;

private:
    uint32_t references = 1;
};
