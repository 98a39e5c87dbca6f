#include "Graphics/Raster/Strokes/Pen.h"

#include "Graphics/Raster/Strokes/Stroker.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double kThinnest = 0.5; // the radius of a line one pixel wide
constexpr double kNoThickness = 1e-3;

// An adjusted line is as many whole pixels wide wherever it lies. Others keep their width, unless it is nothing.
double DeviceRadius(double radius, bool adjust)
{
    if (adjust)
        return std::max(kThinnest, std::floor(2 * radius + 0.5) / 2);
    return radius < kNoThickness ? kThinnest : radius;
}

} // namespace

Pen::Pen(const PVXStrokeBlock& block)
{
    const double radius = FixedToDouble(std::max(block.lineWidth, 0)) / 2;
    const double a = block.matrix.A() * radius, b = block.matrix.B() * radius;
    const double c = block.matrix.C() * radius, d = block.matrix.D() * radius;
    const auto adjusted = [&](double r) { return DeviceRadius(std::min(r, double(kDeviceLimit)), block.strokeAdjust); };

    // The matrix as a turn, a stretch along the axes and another turn, which a circle does not feel.
    const double same = std::hypot(a + d, b - c) / 2, mirrored = std::hypot(a - d, b + c) / 2;
    const double long_ = adjusted(same + mirrored), short_ = adjusted(std::fabs(same - mirrored));
    if (long_ == short_ || (b == 0 && c == 0 && std::fabs(a) >= std::fabs(d)) ||
        (a == 0 && d == 0 && std::fabs(c) >= std::fabs(b))) {
        SetEllipse(long_, short_, 1, 0);
    } else if ((b == 0 && c == 0) || (a == 0 && d == 0)) {
        SetEllipse(long_, short_, 0, 1);
    } else {
        const double turn = (std::atan2(b + c, a - d) + std::atan2(b - c, a + d)) / 2;
        SetEllipse(long_, short_, std::cos(turn), std::sin(turn));
    }
}

double Pen::ReachAlong(PVXExactPoint direction) const
{
    return std::hypot(xx * direction.x + yx * direction.y, xy * direction.x + yy * direction.y);
}

// radius1 lies along (cosine, sine).
void Pen::SetEllipse(double radius1, double radius2, double cosine, double sine)
{
    longRadius = radius1 * kFixedOne;
    longAxis = {cosine, sine};
    const double r1 = radius1 * kFixedOne, r2 = radius2 * kFixedOne;
    xx = r1 * cosine;
    yx = r1 * sine;
    xy = -r2 * sine;
    yy = r2 * cosine;
    ixx = cosine / r1;
    ixy = sine / r1;
    iyx = -sine / r2;
    iyy = cosine / r2;
}
