/*
 * Shared helpers for the geometry tests: a comparison of vectors axis by axis, and the distance
 * from a point to a line segment.
 */
#pragma once

#include "App/Geometry/DVector2.h"
#include "App/Geometry/Vector3.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <string>

inline void ExpectNear(const Vector3& actual, const Vector3& expected, double tolerance = 1e-6,
                       const std::string& what = "")
{
    for (int axis = 0; axis < 3; axis++)
        EXPECT_NEAR(actual[axis], expected[axis], tolerance) << what << " axis " << axis;
}

inline double DistanceToChord(const DVector2& point, const DVector2& from, const DVector2& to)
{
    const DVector2 way = to - from;
    const double squared = DVector2Dot(way, way);
    /* Clamping keeps the nearest point on the chord: from (0, 0) to (10, 0) the point (13, 4)
       gives 1.3, cut to 1, and a distance of 5. A chord without length is measured from its start. */
    const double t = squared > 0 ? std::clamp(DVector2Dot(point - from, way) / squared, 0.0, 1.0) : 0;
    return DVector2Distance(from + way * t, point);
}

inline double DistanceToChord(const Point2D& point, const Point2D& from, const Point2D& to)
{
    return DistanceToChord(DVector2(point), DVector2(from), DVector2(to));
}
