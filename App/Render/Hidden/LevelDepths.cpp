/*
 * Derives the depth gap at one depth from the camera's projection; without perspective it is the
 * same everywhere.
 */
#include "App/Render/Hidden/LevelDepths.h"

#include "App/Geometry/View/Camera.h"

#include <algorithm>
#include <cmath>

constexpr double kLevelInSpace = 1.0 / 50;
constexpr double kMostOnPage = 0.02, kRoundingOnPage = 0.004;

double LevelGapAt(const Camera& camera, double depth)
{
    if (!camera.IsPerspective())
        return kMostOnPage;
    const double horizon = camera.Project({0, 0, HUGE_VALF}).z; // whose distance from a depth shrinks as space recedes
    const double depthPerUnit = (horizon - depth) * (horizon - depth) / (camera.GetNear() * (horizon - 1));
    // Half as far from the horizon, the gap is a quarter, until the floor of 0.004 holds.
    return std::clamp(kLevelInSpace * depthPerUnit, kRoundingOnPage, kMostOnPage);
}
