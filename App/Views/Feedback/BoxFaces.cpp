/*
 * Decides which way three corners turn on the screen, and draws a face's quad in towards its
 * centre to make room for its letter.
 */
#include "App/Views/Feedback/BoxFaces.h"

#include <algorithm>
#include <cstdlib>

constexpr int64_t kInsetDivisor = 8;
constexpr int64_t kSmallestLetter = 10; // pixels

bool TurnsClockwise(const IntPoint& a, const IntPoint& b, const IntPoint& c)
{
    // Doubles, since the difference of two far corners can overflow 32 bits.
    const auto from = [](int32_t to, int32_t start) { return static_cast<double>(to) - start; };
    return from(a.x, b.x) * from(b.y, c.y) - from(a.y, b.y) * from(b.x, c.x) < 0;
}

IntPoint Midpoint(const IntPoint& a, const IntPoint& b)
{
    return {static_cast<int32_t>((int64_t{a.x} + b.x) / 2), static_cast<int32_t>((int64_t{a.y} + b.y) / 2)};
}

static void DrawIn(std::array<IntPoint, 4>& quad, int32_t IntPoint::*coordinate, int64_t centre)
{
    int64_t farthest = 0;
    for (const IntPoint& corner : quad)
        farthest = std::max(farthest, std::abs(corner.*coordinate - centre));
    // Corners at 60 and 140 about 100 go to 65 and 135. A farthest distance below 8 gives no
    // inset, which also keeps out a division by zero.
    if (const int64_t inset = farthest / kInsetDivisor; inset > 0)
        for (IntPoint& corner : quad)
            corner.*coordinate -= static_cast<int32_t>(inset * (corner.*coordinate - centre) / farthest);
}

bool InsetFaceQuad(std::array<IntPoint, 4>& quad)
{
    const IntPoint centre = Midpoint(Midpoint(quad[0], quad[1]), Midpoint(quad[2], quad[3]));
    DrawIn(quad, &IntPoint::x, centre.x);
    DrawIn(quad, &IntPoint::y, centre.y);
    for (std::size_t i = 0; i < quad.size(); ++i) {
        const IntPoint &corner = quad[i], &next = quad[(i + 1) % quad.size()];
        // A side is too short only when it is under ten pixels both ways.
        if (std::abs(int64_t{corner.x} - next.x) < kSmallestLetter &&
            std::abs(int64_t{corner.y} - next.y) < kSmallestLetter)
            return false;
    }
    return true;
}
