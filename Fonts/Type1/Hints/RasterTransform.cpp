/*
 * Splits a glyph's matrix into a scale for each axis and a rest that turns, slants or mirrors, so
 * that hints can act between the two. ToDevice sends each coordinate through its own HintMap and
 * then both through the rest; ToCharacter goes the same way backwards. SetMatrix drops all hints,
 * so they have to be added after it.
 */
#include "Fonts/Type1/Hints/RasterTransform.h"

namespace {

PVXPoint Rounded(const FontPoint& p)
{
    // The coordinates are 16.16 already, held in doubles; far ones stop at the ends of 32 bits.
    constexpr double kLargest = INT32_MAX - 1;
    return {FixedFromUnits(std::clamp(p.x, -kLargest, kLargest)), FixedFromUnits(std::clamp(p.y, -kLargest, kLargest))};
}

// What a quarter turn leaves of a sine or cosine is no slant.
FontMatrix WithoutNoise(FontMatrix m)
{
    // Measured against the largest element, so that it works at any size. SetMatrix and
    // DirectionOfFlex compare with exactly 0 and rely on this.
    constexpr double kNoise = 1e-4;
    const double size = std::max({std::abs(m.a), std::abs(m.b), std::abs(m.c), std::abs(m.d)});
    for (double* const element : {&m.a, &m.b, &m.c, &m.d}) {
        if (std::abs(*element) < kNoise * size)
            *element = 0;
    }
    return m;
}

} // namespace

void HintMap::Clear(double newScale)
{
    scale = newScale;
    edges.clear();
}

void HintMap::Add(const StemRecord& stem)
{
    const Edge lower = {double(stem.lower), double(stem.hintedLower)},
               upper = {double(stem.upper), double(stem.hintedUpper)};
    // Refusing a stem that touches, overlaps or overtakes keeps both the design and the device
    // places ascending, as Map needs. With an edge at 100, a stem from 80 to 120 is left out.
    // Whichever comes first stays.
    const auto above = std::ranges::lower_bound(edges, lower.design, {}, &Edge::design);
    if ((above != edges.end() && (above->design <= upper.design || above->device < upper.device)) ||
        (above != edges.begin() && above[-1].device > lower.device))
        return;
    if (stem.IsEdge())
        edges.insert(above, lower);
    else
        edges.insert(above, {lower, upper});
}

double HintMap::Map(double value, double Edge::*from, double Edge::*to, double outside) const
{
    if (edges.empty())
        return value * outside;
    // Beyond the outermost edges, everything shifts along with the nearest edge and keeps the
    // plain scale.
    const Edge *above = edges.data(), *const last = &edges.back();
    if (value >= last->*from)
        return last->*to + (value - last->*from) * outside;
    if (value <= above->*from)
        return above->*to + (value - above->*from) * outside;
    // Stepping past equal places as well makes the divisor below positive, even where two edges
    // share a device place. With edges 100 to 2 and 200 to 5, a value of 150 gives 2 + 50 * 3 /
    // 100 = 3.5.
    while (above->*from <= value)
        ++above;
    const Edge& below = above[-1];
    return below.*to + (value - below.*from) * (above->*to - below.*to) / (above->*from - below.*from);
}

void RasterTransform::SetMatrix(const FontMatrix& unitsToPixels)
{
    // Should the cleaning make the matrix singular, the matrix as given is used.
    const FontMatrix clean = WithoutNoise(unitsToPixels), m = clean.Determinant() != 0 ? clean : unitsToPixels;
    // A height decides the device's y alone when b is 0, and its x when a is; and so for widths.
    const auto scaleOf = [](double decidesY, double decidesX, double toX, double toY) {
        return decidesY == 0 ? std::abs(toY) : decidesX == 0 ? std::abs(toX) : std::hypot(toX, toY);
    };
    followsGrid = {m.b == 0 || m.a == 0, m.c == 0 || m.d == 0};
    scales = {scaleOf(m.b, m.a, m.c, m.d), scaleOf(m.d, m.c, m.a, m.b)};
    const double x = scales[kVerticalStem], y = scales[kHorizontalStem];
    // The scales are positive, so a mirroring stays here: d = -0.02 gives a scale of 0.02 and a
    // rest of -1.
    rest = {m.a / x, m.b / x, m.c / y, m.d / y};
    ClearHints();
}

FlexDirection RasterTransform::DirectionOfFlex() const
{
    if (rest.b == 0 || rest.c == 0)
        return FlexDirection::upright;
    return rest.a == 0 || rest.d == 0 ? FlexDirection::transposed : FlexDirection::unknown;
}

void RasterTransform::ClearHints()
{
    for (const StemDirection direction : {kHorizontalStem, kVerticalStem})
        maps[direction].Clear(scales[direction]);
}

PVXPoint RasterTransform::ToDevice(PVXPoint point) const
{
    return Rounded(rest.Map({maps[kVerticalStem].ToDevice(point.x), maps[kHorizontalStem].ToDevice(point.y)}));
}

PVXPoint RasterTransform::VectorToDevice(PVXPoint vector) const
{
    return Rounded(rest.Map({vector.x * scales[kVerticalStem], vector.y * scales[kHorizontalStem]}));
}

PVXPoint RasterTransform::ToCharacter(PVXPoint point) const
{
    // The inverse of the rest: its adjugate over its determinant.
    const FontPoint upright =
        FontMatrix{rest.d, -rest.b, -rest.c, rest.a}.Map({double(point.x), double(point.y)}) * (1 / rest.Determinant());
    return Rounded({maps[kVerticalStem].ToDesign(upright.x), maps[kHorizontalStem].ToDesign(upright.y)});
}
