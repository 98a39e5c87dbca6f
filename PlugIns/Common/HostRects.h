#pragma once

#include "PlugIns/Interface/ZVTypes.h"

#include <algorithm>

constexpr int32_t WidthOf(const ZVRect& rect)
{
    return rect.right - rect.left;
}

constexpr int32_t HeightOf(const ZVRect& rect)
{
    return rect.bottom - rect.top;
}

constexpr bool IsEmpty(const ZVRect& rect)
{
    return rect.right <= rect.left || rect.bottom <= rect.top;
}

// What of `rect` lies in `area`, measured from the area's top left corner. It may be empty.
constexpr ZVRect PartWithin(const ZVRect& rect, const ZVRect& area)
{
    const auto x = [&](int32_t value) { return std::min(std::max(value, area.left), area.right) - area.left; };
    const auto y = [&](int32_t value) { return std::min(std::max(value, area.top), area.bottom) - area.top; };
    return {x(rect.left), y(rect.top), x(rect.right), y(rect.bottom)};
}
