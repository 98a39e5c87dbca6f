#pragma once

#include <bit>
#include <cstdint>
#include <cstring>

// Eight pixels, or eight rows, at a time.

// Compiled for wide vectors too, and chosen by the processor. What such a function calls with lanes must be compiled
// into it, so it does not matter that the two would pass them differently.
#ifdef __x86_64__
#define KIT_FOR_WIDE_VECTORS __attribute__((target_clones("avx2", "default")))
#else
#define KIT_FOR_WIDE_VECTORS
#endif
#define KIT_INLINE inline __attribute__((always_inline))
#pragma GCC diagnostic ignored "-Wpsabi"

constexpr int32_t kLanes = 8;
using Floats = float __attribute__((vector_size(kLanes * sizeof(float))));
using Ints = int32_t __attribute__((vector_size(kLanes * sizeof(int32_t))));

constexpr Floats kLaneNumbers = {0, 1, 2, 3, 4, 5, 6, 7};

// Masks have all bits of a lane, or none. They are made of signs: where vectors are narrow, the compiler would take a
// comparison apart lane by lane.

KIT_INLINE Ints IsNegative(const auto& values)
{
    return Ints(values) >> 31;
}

template<class Values>
KIT_INLINE Values Choose(const Ints& mask, const Values& chosen, const Values& other)
{
    return Values((Ints(chosen) & mask) | (Ints(other) & ~mask));
}

// Of numbers that are not negative.
KIT_INLINE Ints Least(const Ints& a, const auto& b)
{
    return b + ((a - b) & IsNegative(a - b));
}

// Cut to whole numbers from 0 to `most`; also what is no number. Positive floats are in the order of their bits.
KIT_INLINE Ints Limited(const Floats& values, float most)
{
    const Ints positive = Ints(values) & ~IsNegative(values);
    return __builtin_convertvector(Floats(Least(positive, std::bit_cast<int32_t>(most))), Ints);
}

KIT_INLINE bool IsAny(const Ints& mask)
{
    using Half = uint64_t __attribute__((vector_size(sizeof(Ints) / 2)));
    struct Halves {
        Half low, high;
    };
    const auto [low, high] = std::bit_cast<Halves>(mask);
    const Half folded = low | high;
    return (folded[0] | folded[1]) != 0;
}

KIT_INLINE void CopyLanes(void* to, const void* from)
{
    std::memcpy(to, from, sizeof(Ints));
}
