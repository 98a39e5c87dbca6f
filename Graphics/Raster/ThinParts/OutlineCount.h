#pragma once

#include "Graphics/Raster/ThinParts/Crossings.h"

// Counts the crossings of an outline of which only a part is in the window: those between pixels of the window.
class OutlineCount {
public:
    explicit OutlineCount(const PVXRect16& window) : window(window) {}

    // Segments may come in several calls; Close ends the last subpath.
    void Add(std::span<const PVXSegment> segments);
    void Close() { AddLine(start); }
    const SideCounts& Crossings() const { return crossings; }

private:
    struct Place { // of a point among the middles: the first pixel whose middle is there or behind
        int32_t x, y;
    };

    void AddLine(PVXPoint to);
    void AddCurve(PVXPoint p1, PVXPoint p2, PVXPoint p3);
    static Place PlaceOf(PVXPoint point);
    bool IsInside(Place place) const;
    bool AreOnOneSide(const Place* places, int count) const;
    void AddClipped(PVXPoint from, PVXPoint to);

    const PVXRect16 window;
    SideCounts crossings;
    PVXPoint start = {0, 0}; // of this subpath
    PVXPoint current = {0, 0};
};
