/*
 * Brings arrays of vectors to unit length, four at a time in single precision as long as the
 * values allow it. NormalizeFour refuses a group outside its range, and NiNormalizeArray then
 * finishes one by one with NiVecUnit, which works in double precision.
 */
#include "PlugIns/Raster/Library/Core/Vector.h"

#ifdef __SSE2__
#include <emmintrin.h>
#endif

using Floats = float __attribute__((vector_size(4 * sizeof(float))));
using Mask = int32_t __attribute__((vector_size(4 * sizeof(int32_t))));

#ifdef __SSE2__

static Floats SquareRoots(const Floats& values)
{
    return _mm_sqrt_ps(values);
}

// A comparison sets all bits of a lane or none, so its sign bit alone tells the result.
static bool AreAllSet(const Mask& mask)
{
    return _mm_movemask_ps(__m128(mask)) == 0b1111;
}

#else

static Floats SquareRoots(const Floats& values)
{
    return Floats{std::sqrt(values[0]), std::sqrt(values[1]), std::sqrt(values[2]), std::sqrt(values[3])};
}

static bool AreAllSet(const Mask& mask)
{
    return mask[0] & mask[1] & mask[2] & mask[3];
}

#endif

// In single precision. False, with nothing changed, where that cannot hold one of the squares.
static bool NormalizeFour(NiVector* v)
{
    constexpr float kLeastSquare = 1e-30f, kGreatestSquare = 1e30f;
    const Floats x = {v[0].x, v[1].x, v[2].x, v[3].x};
    const Floats y = {v[0].y, v[1].y, v[2].y, v[3].y};
    const Floats z = {v[0].z, v[1].z, v[2].z, v[3].z};
    const Floats squares = x * x + y * y + z * z;
    // Also refuses zero vectors and NaN, for which a comparison fails, so the division below never
    // meets a zero.
    if (!AreAllSet((squares > kLeastSquare) & (squares < kGreatestSquare)))
        return false;
    const Floats scales = 1 / SquareRoots(squares);
#pragma GCC unroll 4
    for (int i = 0; i < 4; ++i)
        v[i] = v[i] * scales[i];
    return true;
}

// Every sample of a picture comes here.
void NiNormalizeArray(NiVector* vectors, int count)
{
    int done = 0;
    // The first refusal ends the fast path for good: with a zero vector at index 5 of 100, 0 to 3
    // go together and 4 to 99 singly.
    while (done + 4 <= count && NormalizeFour(vectors + done))
        done += 4;
    for (; done < count; ++done)
        vectors[done] = NiVecUnit(vectors[done]);
}
