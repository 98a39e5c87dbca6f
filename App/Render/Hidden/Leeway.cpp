/*
 * Sets how far two faces may differ in depth or place and still count as matching. The constructor
 * turns the longer side of the smaller item's bounds into a share of at most 1, and the limits
 * scale with it between fixed bounds.
 */
#include "App/Render/Hidden/Leeway.h"

#include "App/Geometry/View/Camera.h"
#include "App/Render/Items/RenderItem.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double kLargeFace = 150; // on the page
constexpr double kLevelInSpace = 1.0 / 50;
constexpr double kMostLevelOnPage = 0.02, kRoundingOnPage = 0.004;
constexpr double kMostErrorOfFacets = 1, kErrorOfFacets = 2.5;
constexpr double kSliverRadius = 0.3;

double SizeOf(const RenderItem& item)
{
    return std::max(item.bounds.max.x - item.bounds.min.x, item.bounds.max.y - item.bounds.min.y);
}

} // namespace

Leeway::Leeway(const Camera& camera, const RenderItem& a, const RenderItem& b)
    : share(std::min(1.0, std::min(SizeOf(a), SizeOf(b)) / kLargeFace)),
      camera(camera)
{
}

bool Leeway::IsLevel(double gap, double depth) const
{
    // LevelGapAt never exceeds kMostLevelOnPage, so the first test only spares the projection.
    return std::fabs(gap) < kMostLevelOnPage && std::fabs(gap) < LevelGapAt(depth); // most pairs lie far apart
}

double Leeway::LevelGapAt(double depth) const
{
    double gap = kMostLevelOnPage;
    if (camera.IsPerspective()) {
        const double horizon = camera.Project({0, 0, HUGE_VALF}).z; // depths come closer to it as space recedes
        const double depthPerUnit = (horizon - depth) * (horizon - depth) / (camera.GetNear() * (horizon - 1));
        gap = std::min(gap, kLevelInSpace * depthPerUnit);
    }
    // A share of 0.5 gives 0.01; at 0.1 the product of 0.002 gives way to 0.004.
    return std::max(gap * share, kRoundingOnPage);
}

double Leeway::ErrorOfFacets() const
{
    // The cap is reached at a share of 0.4, a size of 60.
    return std::min(kMostErrorOfFacets, kErrorOfFacets * share);
}

double Leeway::SliverRadius() const
{
    return kSliverRadius * share;
}
