#pragma once

#include "Graphics/Raster/Segment.h"

// Hands the pieces of an outline to what has Begin, AddLine, AddCurve and Close for them. The last subpath stays open.
template<class Taker>
void TakeSubpaths(const PVXSegment* segments, int32_t count, Taker& taker)
{
    for (int32_t i = 0; i < count; ++i) {
        const PVXPoint point = segments[i].Point();
        switch (segments[i].kind) {
        case kMoveTo:
            taker.Close();
            taker.Begin(point);
            break;
        case kCurveTo:
            if (i + 2 >= count)
                return;
            taker.AddCurve(point, segments[i + 1].Point(), segments[i + 2].Point());
            i += 2;
            break;
        case kClosePath:
            taker.Close();
            break;
        default:
            taker.AddLine(point);
            break;
        }
    }
}
