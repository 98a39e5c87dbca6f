/*
 * Grows raw element storage through the engine's allocator, which must be told the same block size
 * on release or growth as when the block was taken.
 */
#include "App/PlanarMap/Support/EngineVector.h"

#include "App/PlanarMap/Support/EngineMemory.h"

#include <algorithm>

namespace {

std::size_t StorageSize(const vtr* v, int64_t capacity)
{
    // The allocator refuses blocks under 4 bytes, so two 1-byte elements still get a pointer's
    // size.
    return std::max<std::size_t>(capacity * v->size, sizeof(void*));
}

} // namespace

vtr* vtrcre(int32_t s)
{
    ENGINE_CHECK("vtrcre", s > 0);
    return new (create1<vtr>()) vtr{s, 0, 0, nullptr};
}

void vtrdes(vtr* v)
{
    ENGINE_CHECK("vtrdes", v);
    if (v->capacity)
        free1(v->storage, StorageSize(v, v->capacity));
    destroy1(v);
}

void vtrexp(vtr* v, int32_t e)
{
    ENGINE_CHECK("vtrexp", e >= 0);
    if (v->capacity >= e)
        return;
    // Computed in 64 bits, as twice e may exceed int32_t. Appending one by one to an empty vector
    // grows it at lengths 1, 3 and 7.
    const int64_t capacity = 2 * int64_t(e);
    v->storage = realloc1(v->storage, v->storage ? StorageSize(v, v->capacity) : 0, StorageSize(v, capacity));
    v->capacity = capacity;
}

void vtrlenset(vtr* v, int32_t l)
{
    ENGINE_CHECK("vtrlenset", v && l >= 0);
    vtrexp(v, l);
    v->length = l;
}
