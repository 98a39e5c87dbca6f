#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>

// The first of so many pixels whose middle lies behind the place; `count` when there is none.
template<std::floating_point Real>
int32_t PixelBehind(Real place, int32_t count)
{
    return place > 0 ? static_cast<int32_t>(std::min(place + Real(0.5), static_cast<Real>(count))) : 0;
}
