#include "PlugIns/Raster/Library/Core/Vector.h"

#ifdef __SSE2__
#include <emmintrin.h>
#endif

// In single precision. False, with nothing changed, where that cannot hold one of the squares.
static bool NormalizeFour([[maybe_unused]] NiVector* v)
{
#ifdef __SSE2__
    constexpr float kLeastSquare = 1e-30f, kGreatestSquare = 1e30f;
    constexpr int kAllFour = 0b1111;
    const __m128 x = {v[0].x, v[1].x, v[2].x, v[3].x};
    const __m128 y = {v[0].y, v[1].y, v[2].y, v[3].y};
    const __m128 z = {v[0].z, v[1].z, v[2].z, v[3].z};
    const __m128 squares = x * x + y * y + z * z;
    if (_mm_movemask_ps(__m128((squares > kLeastSquare) & (squares < kGreatestSquare))) != kAllFour)
        return false;
    const __m128 scales = 1 / _mm_sqrt_ps(squares);
#pragma GCC unroll 4
    for (int i = 0; i < 4; ++i)
        v[i] = v[i] * scales[i];
    return true;
#else
    return false;
#endif
}

// Every sample of a picture comes here.
void NiNormalizeArray(NiVector* vectors, int count)
{
    int done = 0;
    while (done + 4 <= count && NormalizeFour(vectors + done))
        done += 4;
    for (; done < count; ++done)
        vectors[done] = NiVecUnit(vectors[done]);
}
