#pragma once

#include "App/PlanarMap/Support/EngineFailure.h"

#include <cstdint>

// A growable array of raw elements; whoever sets the length writes the new ones. Its storage moves
// when it grows.
struct vtr {
    int32_t size;     // of an element, in bytes
    int32_t length;   // in elements
    int64_t capacity; // in elements
    void* storage;    // null while the capacity is 0
};

vtr* vtrcre(int32_t s);
void vtrdes(vtr* v);
void vtrexp(vtr* v, int32_t e); // makes room for e elements
inline void* vtrv(const vtr* v)
{
    ENGINE_CHECK("vtrv", v);
    return v->storage;
}
inline int32_t vtrlen(const vtr* v)
{
    ENGINE_CHECK("vtrlen", v);
    return v->length;
}
void vtrlenset(vtr* v, int32_t l);

template<class Element>
Element* vtrv(const vtr* v)
{
    return static_cast<Element*>(vtrv(v));
}

template<class Element>
void vtrapp(vtr* v, const Element& element)
{
    const int32_t last = vtrlen(v);
    vtrlenset(v, last + 1);
    vtrv<Element>(v)[last] = element;
}
