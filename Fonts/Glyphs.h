#pragma once

#include "Fonts/Outline.h"

#include <cstddef>

// The outlines of a run of glyphs, made all at once.
struct SBOutlineIter {
    std::vector<OutlineSegment> segments;
    size_t next = 0;
};

inline PVXPoint ToFixedPoint(const FontPoint& p)
{
    return {FixedFromDouble(p.x), FixedFromDouble(p.y)};
}

inline FontPoint ToFontPoint(const PVXPoint& p)
{
    return {FixedToDouble(p.x), FixedToDouble(p.y)};
}
