#pragma once

class Path2D;

// Positive when the contour runs counter-clockwise, with y up. Path2D::SignedArea measures the polygon of anchors,
// which may have no area, or run the other way around: that of a sliver, or of a crescent between one long curve and
// many short ones.
double SignedAreaWithinCurves(const Path2D& contour);

// 20 times the area between a cubic and the origin. That of one in space is a vector, which stands on it.
template<class Cubic>
auto TwentyfoldAreaBeside(const Cubic& cubic)
{
    const auto& [a, b, c, d] = cubic;
    return (Cross(a, b) + Cross(c, d)) * 6 + (Cross(a, c) + Cross(b, c) + Cross(b, d)) * 3 + Cross(a, d);
}
