/*
 * Tests a click against faces that are already projected. RasterPointInPolygon only tells inside
 * from outside, while RasterHitFace finds the face's plane, computes its depth under the click and
 * then looks for a triangle of the fan that holds that point.
 */
#include "PlugIns/Raster/Plugin/FaceHit.h"

#include "PlugIns/Common/PointArithmetic.h"

constexpr float kNegligible = 0.001f;

// Onto the two axes in which a face with that normal looks largest.
static ZVPoint2D Flattened(const ZVPoint3D& point, const ZVPoint3D& normal)
{
    const float x = std::abs(normal.x), y = std::abs(normal.y), z = std::abs(normal.z);
    if (x >= y && x >= z)
        return {point.y, point.z};
    return y >= z ? ZVPoint2D{point.x, point.z} : ZVPoint2D{point.x, point.y};
}

static double Cross(const ZVPoint2D& a, const ZVPoint2D& b)
{
    return double(a.x) * b.y - double(a.y) * b.x;
}

bool RasterPointInPolygon(std::span<const ZVPoint3D> polygon, const ZVPoint2D& point)
{
    bool isInside = false;
    for (size_t i = 0, before = polygon.size() - 1; i < polygon.size(); before = i++) {
        const ZVPoint3D &from = polygon[before], &to = polygon[i];
        // Of an edge's two ends, one at the click's own height counts as above it, so a corner
        // shared by two edges is not counted twice.
        if ((from.y >= point.y) != (to.y >= point.y))
            isInside ^= to.x - (double(to.y) - point.y) * (double(from.x) - to.x) / (double(from.y) - to.y) >= point.x;
    }
    return isInside;
}

// By Newell's method, about the first point: depths are large and differ little.
static ZVPoint3D RasterFaceNormal(std::span<const ZVPoint3D> face)
{
    ZVPoint3D sum;
    for (size_t i = 2; i < face.size(); ++i)
        sum = sum + Cross(face[i - 1] - face[0], face[i] - face[0]);
    return Normalized(sum);
}

std::optional<float> RasterHitFace(std::span<const ZVPoint3D> face, const ZVPoint2D& click)
{
    const ZVPoint3D normal = RasterFaceNormal(face);
    // Put as a negation so that a normal of NaN is turned away as well.
    if (!(std::abs(normal.z) >= kNegligible))
        return std::nullopt;
    ZVPoint3D toClick = {click.x - face[0].x, click.y - face[0].y, 0};
    // Solves the plane's equation for z. With a normal of (0.6, 0, 0.8), a click 4 to the right of
    // the first point gives -3.
    toClick.z = -Dot(normal, toClick) / normal.z;

    const ZVPoint2D wanted = Flattened(toClick, normal);
    for (size_t i = 2; i < face.size(); ++i) {
        const ZVPoint2D first = Flattened(face[i - 1] - face[0], normal), second = Flattened(face[i] - face[0], normal);
        const double area = Cross(first, second);
        if (std::abs(area) < kNegligible)
            continue; // three points in a line
        // Solves wanted = t * first + s * second; the point is in the triangle if neither share is
        // negative and their sum is at most 1.
        const double s = Cross(first, wanted) / area, t = Cross(wanted, second) / area;
        if (s >= 0 && t >= 0 && s + t <= 1)
            return face[0].z + toClick.z;
    }
    return std::nullopt;
}
