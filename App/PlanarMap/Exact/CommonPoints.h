#pragma once

#include "App/PlanarMap/Exact/PolylineIntersection.h"

// A list of intersections that frees itself.
struct CommonPoints : iplintlst {
    CommonPoints() = default;
    CommonPoints(const CommonPoints&) = delete;
    CommonPoints& operator=(const CommonPoints&) = delete;
    ~CommonPoints() { iplintfre(this); }
};
