#pragma once

#include "App/Art/ArtFlags.h"
#include "App/Art/PaintAttribute.h"

// The flags that art has from its paint attribute.
constexpr uint32_t kArtPaintFlags = kArtStroked | kArtFilled | kArtHasWidth;

inline uint32_t PaintFlagsOf(const PaintAttribute& paint)
{
    return (paint.strokeColor.kind != kColorNone ? kArtStroked : 0u) |
           (paint.fillColor.kind != kColorNone ? kArtFilled : 0u) | (paint.lineWidth > 0 ? kArtHasWidth : 0u);
}
