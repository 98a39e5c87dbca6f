#include "PlugIns/Common/Facets/Curves.h"

#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Interface/ZVGeometrySuites.h"
#include "PlugIns/Interface/ZVPathSuites.h"

ZVPoint3D EvalBezier3D(std::array<ZVPoint3D, 4> points, float t)
{
    for (size_t count = points.size() - 1; count > 0; --count) {
        for (size_t i = 0; i < count; ++i)
            points[i] = Between(points[i], points[i + 1], t);
    }
    return points[0];
}

PatchPoints::PatchPoints(ZVPatch* patch)
{
    for (int32_t i = 0; i < 4; ++i) {
        for (int32_t j = 0; j < 4; ++j)
            Host<ZVPatchSuite>().GetControlPoint(patch, i, j, &rows[i][j]);
    }
}

ZVPoint3D PatchPoints::At(float s, float t) const
{
    return EvalBezier3D(
        {EvalBezier3D(rows[0], t), EvalBezier3D(rows[1], t), EvalBezier3D(rows[2], t), EvalBezier3D(rows[3], t)}, s);
}

std::vector<ZVPoint3D> FlattenContour(ZVPath3D* contour, int chords)
{
    const auto& paths = Host<ZVPath3DSuite>();
    const int32_t knots = paths.CountPoints(contour);
    std::vector<ZVPoint3D> points;
    for (int32_t knot = 1; knots > 2 && knot < knots; ++knot) {
        std::array<ZVPoint3D, 4> curve;
        paths.GetPoint(contour, knot - 1, &curve[0]);
        paths.GetOutHandle(contour, knot - 1, &curve[1]);
        paths.GetInHandle(contour, knot, &curve[2]);
        paths.GetPoint(contour, knot, &curve[3]);
        const bool isStraight = curve[1] == curve[0] && curve[2] == curve[3];
        for (int chord = 1; !isStraight && chord < chords; ++chord)
            points.push_back(EvalBezier3D(curve, static_cast<float>(chord) / static_cast<float>(chords)));
        points.push_back(curve[3]);
    }
    return points;
}
