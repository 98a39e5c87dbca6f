#pragma once

#include "Fonts/TrueType/Scaler/ScalerArithmetic.h"

#include <span>
#include <vector>

enum TouchFlag : uint8_t { kTouchedInX = 1, kTouchedInY = 2 };

struct ZonePoint {
    ScalerVector current;  // 26.6
    ScalerVector original; // 26.6, before hinting
    ScalerVector unscaled; // in the font's units, times the stretch
    bool isOnCurve = false;
    bool mayOverlap = false; // at the first point of a component
    uint8_t touched = 0;
};

struct ZoneContour {
    int32_t start = 0, end = 0; // its first and its last point
};

// A glyph's points are followed by these, which belong to no contour and carry its metrics.
enum PhantomPoint { kOriginPhantom, kAdvancePhantom, kSecondOriginPhantom, kLeftEdgePhantom, kPhantomPoints };

// Points that instructions move: a glyph or one of its components, or the twilight zone. It owns nothing.
struct Zone {
    std::span<ZonePoint> points;
    std::span<ZoneContour> contours;

    ZonePoint& Phantom(PhantomPoint which) const { return points[points.size() - kPhantomPoints + which]; }
    std::span<ZonePoint> PointsOf(const ZoneContour& contour) const
    {
        return points.subspan(contour.start, contour.end + 1 - contour.start);
    }
};

// The memory of a zone, as much as the font says that it needs.
struct ZoneLayout {
    void SetZoneLayout(size_t pointCount, size_t contourCount)
    {
        points.assign(pointCount, {});
        contours.assign(contourCount, {});
    }
    Zone BindZone() { return {points, contours}; }

    std::vector<ZonePoint> points;
    std::vector<ZoneContour> contours;
};
