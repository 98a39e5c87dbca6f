#pragma once

#include "Fonts/Outline.h"

#include <cstddef>

// The outlines of a run of glyphs, made all at once.
struct SBOutlineIter {
    std::vector<OutlineSegment> segments;
    size_t next = 0;
};

// Through the matrix, and moved to `origin`.
void AppendOutline(const Outline& outline, const FontMatrix& matrix, const FontPoint& origin,
                   std::vector<OutlineSegment>& segments);

inline PVXPoint ToFixedPoint(const FontPoint& p)
{
    return {FixedFromDouble(p.x), FixedFromDouble(p.y)};
}

inline FontPoint ToFontPoint(const PVXPoint& p)
{
    return {FixedToDouble(p.x), FixedToDouble(p.y)};
}

// The client's matrix takes ems whose y grows downwards; that of outlines grows upwards.
inline FontMatrix FromEms(const Fixed* matrix)
{
    return {FixedToDouble(matrix[0]), FixedToDouble(matrix[1]), -FixedToDouble(matrix[2]), -FixedToDouble(matrix[3])};
}
