#pragma once

#include "Graphics/Raster/ThinParts/Crossings.h"

#include <initializer_list>

// Counts the crossings of an outline of which only a part is in the window: those between pixels of the window.
class OutlineCount {
public:
    explicit OutlineCount(const PVXRect16& window);

    // Segments may come in several calls; Close ends the last subpath.
    void Add(std::span<const PVXSegment> segments);
    void Close() { AddLine(start); }
    const SideCounts& Crossings() const { return crossings; }

    // Whether the point is between the middles of the window's first pixels and those of its last.
    bool IsInside(PVXPoint p) const
    {
        return p.x > middles.x0 && p.x <= middles.x1 && p.y > middles.y0 && p.y <= middles.y1;
    }

private:
    void AddLine(PVXPoint to);
    void AddCurve(PVXPoint p1, PVXPoint p2, PVXPoint p3);
    bool AreOnOneSide(std::initializer_list<PVXPoint> points) const;

    PVXRect middles;
    SideCounts crossings;
    PVXPoint start = {0, 0}; // of this subpath
    PVXPoint current = {0, 0};
};
