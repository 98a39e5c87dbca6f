/*
 * Checks that one curve keeps its distance from another by comparing how high each rises over a
 * common chord, with arcs of its least and greatest radius as bounds. Where the bounds are too far
 * apart to decide, the input is halved, the offset is cut at the matching place, the distance
 * there is measured, and both pairs are checked in turn. A piece that is nearly a point is taken
 * as the centre of a circle that the other piece must follow.
 */
#include "App/Geometry/Fit/VerifyOffsetPiece.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double kNegligible = 0.1; // of the tolerance: a piece this small counts as a point

// The heights over a common chord between which the arcs lie that bound a curve.
struct HeightRange {
    // Heights of -3 and -1 become 1 and 3, while -3 and 1 become -1 and 3, so least does not
    // exceed greatest either way.
    HeightRange(double a, double b) : least(std::min(a, b)), greatest(std::max(a, b))
    {
        if (least + greatest < 0) { // only the amount counts
            std::swap(least, greatest);
            least = -least;
            greatest = -greatest;
        }
    }

    // The ends furthest apart decide, so overlapping is not enough: 1 to 2 against 1.5 to 2.5 may
    // differ by 1.5.
    bool StaysWithin(double tolerance, const HeightRange& other) const
    {
        return greatest - other.least <= tolerance && other.greatest - least <= tolerance;
    }

    double least;
    double greatest;
};

HeightRange HeightsOver(double chord, const OffsetPiece& piece)
{
    const RadiusRange radii = piece.segment.RadiusBounds(piece.t0, piece.t1);
    return {Sagitta(radii.first, chord), Sagitta(radii.last, chord)};
}

// The radii of the exact offset. No cusp lies inside, so that a change of sign is a rounding error.
HeightRange OffsetHeightsOver(double chord, const OffsetPiece& input, double distance)
{
    const RadiusRange radii = input.segment.RadiusBounds(input.t0, input.t1);
    return {Sagitta(std::fabs(radii.first + distance), chord), Sagitta(std::fabs(radii.last + distance), chord)};
}

bool IsAtDistance(const DVector2& a, const DVector2& b, double distance, double tolerance)
{
    return std::fabs(DVector2Distance(a, b) - std::fabs(distance)) <= tolerance;
}

DVector2 MiddleOfEnds(const OffsetPiece& piece)
{
    return (piece.PointAt(piece.t0) + piece.PointAt(piece.t1)) * 0.5;
}

// Only the points made by halving are measured from the centre; the ends of the first piece are
// taken as they come. Half the chord has about a quarter of the height, which brings the recursion
// to its end.
bool VerifyCircleAround(const OffsetPiece& piece, const DVector2& centre, double distance, double tolerance)
{
    const double chord = piece.Chord();
    const double height = Sagitta(std::fabs(distance), chord);
    if (HeightsOver(chord, piece).StaysWithin(tolerance, {height, height}))
        return true;
    const double middle = piece.Middle();
    return IsAtDistance(piece.PointAt(middle), centre, distance, tolerance) &&
           VerifyCircleAround({piece.segment, piece.t0, middle}, centre, distance, tolerance) &&
           VerifyCircleAround({piece.segment, middle, piece.t1}, centre, distance, tolerance);
}

} // namespace

double Sagitta(double radius, double chord)
{
    constexpr double kFlat = 0.01;
    // This is the sine of half the arc's angle. For radius 5 and chord 8 it is 0.8, and the height
    // is 5 * (1 - 0.6) = 2.
    const double x = std::fabs(chord / (2 * radius));
    if (x >= 1)
        return std::copysign(chord / 2, radius);
    if (x >= kFlat)
        return radius * (1 - std::sqrt(1 - x * x));
    // For small x the difference 1 - sqrt(1 - x^2) loses its digits, so the first terms of its
    // series, x^2 / 2 + x^4 / 8, take its place.
    return radius * x * x * (0.5 + x * x / 8);
}

bool VerifyOffsetPiece(const OffsetPiece& input, const OffsetPiece& offset, double distance, double tolerance)
{
    if (input.IsSmallerThan(kNegligible * tolerance))
        return VerifyCircleAround(offset, MiddleOfEnds(input), distance, tolerance);
    if (offset.IsSmallerThan(kNegligible * tolerance))
        return VerifyCircleAround(input, MiddleOfEnds(offset), distance, tolerance);

    // Both ranges are taken over the same chord, as heights over different chords could not be
    // compared.
    const double chord = offset.Chord();
    if (OffsetHeightsOver(chord, input, distance).StaysWithin(tolerance, HeightsOver(chord, offset)))
        return true;

    const double middle = input.Middle();
    const DVector2 point = input.PointAt(middle);
    // Equal parameters need not lie opposite each other, so the offset is cut at the crossing
    // found for the input's middle. Without a crossing the check fails.
    const std::optional<double> cut = offset.segment.CrossingOf(point, input.TangentAt(middle), offset.t0, offset.t1);
    return cut && IsAtDistance(point, offset.PointAt(*cut), distance, tolerance) &&
           VerifyOffsetPiece({input.segment, input.t0, middle}, {offset.segment, offset.t0, *cut}, distance,
                             tolerance) &&
           VerifyOffsetPiece({input.segment, middle, input.t1}, {offset.segment, *cut, offset.t1}, distance, tolerance);
}
