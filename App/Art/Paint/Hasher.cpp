#include "App/Art/Paint/Hasher.h"

#define XXH_INLINE_ALL // most records are short
#include <xxhash.h>

void Hasher::AddBytes(const void* bytes, size_t count)
{
    Add(XXH3_64bits(bytes, count));
}
