#pragma once

#include "Graphics/Raster/RunArray.h"
#include "Graphics/Raster/Segment.h"

// How often an outline crosses the lines of pixel middles, or how many sides pixels have: between two that are beside
// each other in a row, and in a column.
struct SideCounts {
    int64_t inRows = 0;
    int64_t inColumns = 0;

    SideCounts operator-(const SideCounts& other) const { return {inRows - other.inRows, inColumns - other.inColumns}; }
    bool IsZero() const { return inRows == 0 && inColumns == 0; }
};

// Tells quickly of most shapes that a fill leaves no gap in them. Between two pixels of which the fill has just one,
// the outline crosses the way from middle to middle. Where it does so more often, a thin part may have slipped through.
// So a shape without gaps has as many crossings as its pixels have sides. Only what is between pixels of the window
// counts.
class OutlineCount {
public:
    explicit OutlineCount(const PVXRect16& window) : window(window) {}

    // Segments may come in several calls; Close ends the last subpath.
    void Add(const PVXSegment* segments, int32_t count);
    void Close();
    const SideCounts& Crossings() const { return crossings; }
    SideCounts SidesOf(const PVXRunArray& pixels) const;

    // Whether there are subpaths so small that they may lie between the middles of four pixels, and cross nothing.
    bool MayHaveDots() const { return mayHaveDots; }

private:
    struct Place { // of a point among the middles: the first pixel whose middle is there or behind
        int32_t x, y;
    };

    void Begin(PVXPoint point);
    void AddLine(PVXPoint to);
    void AddCurve(PVXPoint p1, PVXPoint p2, PVXPoint p3);
    static Place PlaceOf(PVXPoint point);
    bool IsInside(Place place) const;
    bool IsNearStart(Place place) const;
    bool AreOnOneSide(const Place* places, int count) const;
    void AddClipped(PVXPoint from, PVXPoint to);
    int64_t CountOnBorder(const PVXRunArray& pixels) const;

    const PVXRect16 window;
    SideCounts crossings;
    PVXPoint start = {0, 0}; // of this subpath
    PVXPoint current = {0, 0};
    Place startPlace = {0, 0};
    Place currentPlace = {0, 0};
    bool hasLength = false;
    bool staysNear = true;
    bool mayHaveDots = false;
};
