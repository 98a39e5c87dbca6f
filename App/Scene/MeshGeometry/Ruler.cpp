/*
 * Converts between a parameter along a row of patches and the distance along them laid end to end.
 * The patch is chosen first, then the place in it as a share of its length, which the pace of that
 * patch adjusts where the curve is uneven. Both directions interpolate in the same tables.
 */
#include "App/Scene/MeshGeometry/Ruler.h"

#include "App/Geometry/Point2D.h"

#include <algorithm>
#include <cmath>

Pace::Pace(const Bezier3D& curve)
{
    constexpr double kUnseen = 0.01;
    std::vector<double> reached(kPieces + 1);
    bool isEven = true;
    Vector3 last = curve.p0;
    for (int piece = 1; piece <= kPieces; piece++) {
        const Vector3 next = curve.PointAt(static_cast<double>(piece) / kPieces);
        reached[piece] = reached[piece - 1] + (next - last).Length();
        last = next;
    }
    for (int piece = 1; piece <= kPieces; piece++) {
        reached[piece] /= reached[kPieces];
        // A curve without length divides zero by zero here; in this form the test lets NaN pass as
        // even.
        isEven &= !(std::fabs(reached[piece] - static_cast<double>(piece) / kPieces) > kUnseen);
    }
    if (!isEven)
        shares = std::move(reached);
}

double Pace::ShareAt(double parameter) const
{
    if (IsEven() || !(parameter > 0 && parameter < 1))
        return parameter;
    const auto piece = static_cast<int>(parameter * kPieces);
    return std::lerp(shares[piece], shares[piece + 1], parameter * kPieces - piece);
}

double Pace::ParameterAt(double share) const
{
    if (IsEven() || !(share > 0 && share < 1))
        return share;
    // The shares run from 0 to 1, so both neighbours exist, and the upper one is strictly greater,
    // which keeps the divisor above zero.
    const auto end = std::upper_bound(shares.begin(), shares.end(), share), start = end - 1;
    return (static_cast<double>(start - shares.begin()) + (share - *start) / (*end - *start)) / kPieces;
}

bool Ruler::IsEven() const
{
    for (int patch = 1; patch < Count(); patch++)
        if (!(std::fabs(LengthOf(patch) - LengthOf(patch - 1)) < kSamePoint))
            return false;
    return !HasPaces();
}

bool Ruler::HasPaces() const
{
    return !std::ranges::all_of(paces, &Pace::IsEven);
}

float Ruler::ToArt(float parameter) const
{
    if (Count() == 0)
        return 0;
    // With lengths 10 and 20, parameter 2.5 gives patch 1, share 1.5 and distance 40.
    const int patch = parameter > 0 ? static_cast<int>(std::min<float>(parameter, Count() - 1)) : 0;
    const double share = paces[patch].ShareAt(static_cast<double>(parameter) - patch);
    return static_cast<float>(share * LengthOf(patch) + starts[patch]);
}

float Ruler::ToParameter(float distance) const
{
    if (Count() == 0)
        return 0;
    // The outermost starts are left out of the search, so a distance beyond either end still finds
    // an outer patch.
    const int patch =
        static_cast<int>(std::upper_bound(starts.begin() + 1, starts.end() - 1, distance) - starts.begin()) - 1;
    const double length = LengthOf(patch);
    const double share = length > 0 ? (static_cast<double>(distance) - starts[patch]) / length : 0;
    return static_cast<float>(patch + paces[patch].ParameterAt(share));
}
