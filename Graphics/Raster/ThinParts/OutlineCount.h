#pragma once

#include "Graphics/Raster/RunArray.h"
#include "Graphics/Raster/Segment.h"

// Tells quickly of most shapes that a fill leaves no gap in them. Between two pixels of which the fill has just one,
// the outline crosses the way from middle to middle; where it does so more often, a thin part may have slipped through.
// So a shape without gaps has as many crossings as its pixels have sides.
class OutlineCount {
public:
    // Segments may come in several calls; Close ends the last subpath.
    void Add(const PVXSegment* segments, int32_t count);
    void Close();

    struct Counts {
        int64_t inRows = 0;
        int64_t inColumns = 0;

        Counts& operator-=(const Counts& other)
        {
            inRows -= other.inRows;
            inColumns -= other.inColumns;
            return *this;
        }
        bool IsZero() const { return inRows == 0 && inColumns == 0; }
    };
    const Counts& Crossings() const { return crossings; }
    static Counts SidesOf(const PVXRunArray& pixels);

    // Whether there are subpaths that cross nothing, and so have no pixel.
    bool HasDots() const { return hasDots; }
    // What it may reach; empty without segments.
    const PVXRect& Bounds() const { return bounds; }

private:
    void AddLine(PVXPoint to);
    void AddCurve(PVXPoint p1, PVXPoint p2, PVXPoint p3);
    void Include(PVXPoint point);

    Counts crossings;
    int64_t before = 0; // this subpath
    bool hasDots = false;
    bool hasPoints = false; // in this subpath
    PVXRect bounds = {INT32_MAX, INT32_MAX, INT32_MIN, INT32_MIN};
    PVXPoint start = {0, 0};
    PVXPoint current = {0, 0};
};
