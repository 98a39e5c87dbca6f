#pragma once

#include <cstdint>

// How a text of an artwork file is painted.
enum TextRenderMode : int32_t { kTextFilled = 0, kTextStroked = 1, kTextFilledAndStroked = 2, kTextUnpainted = 3 };

constexpr TextRenderMode RenderModeOf(bool stroked, bool filled)
{
    if (stroked)
        return filled ? kTextFilledAndStroked : kTextStroked;
    return filled ? kTextFilled : kTextUnpainted;
}
