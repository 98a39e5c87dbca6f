/*
 * Evaluates the host's cubic curves by repeated interpolation, and builds the rest on that.
 * PatchPoints reads a patch's 16 control points once and then answers without the host;
 * FlattenContour walks a contour knot by knot and replaces its curves by chords.
 */
#include "PlugIns/Common/Facets/Curves.h"

#include "PlugIns/Common/HostSuites.h"
#include "PlugIns/Common/PointArithmetic.h"
#include "PlugIns/Interface/ZVGeometrySuites.h"
#include "PlugIns/Interface/ZVPathSuites.h"

// All coordinates of a point in one register.
using Coordinates = float __attribute__((vector_size(16)));

ZVPoint3D EvalBezier3D(const std::array<ZVPoint3D, 4>& curve, float t)
{
    const auto at = [&curve](size_t i) { return Coordinates{curve[i].x, curve[i].y, curve[i].z}; };
    const auto between = [t](const Coordinates& a, const Coordinates& b) { return a * (1 - t) + b * t; };
    // Three rounds of interpolation leave one point. For x of 0, 0, 1, 1 at t = 0.5 they give 0,
    // 0.5, 1, then 0.25, 0.75, then 0.5.
    const Coordinates ab = between(at(0), at(1)), bc = between(at(1), at(2)), cd = between(at(2), at(3));
    const Coordinates point = between(between(ab, bc), between(bc, cd));
    return {point[0], point[1], point[2]};
}

PatchPoints::PatchPoints(ZVPatch* patch)
{
    for (int32_t i = 0; i < 4; ++i) {
        for (int32_t j = 0; j < 4; ++j)
            Host<ZVPatchSuite>().GetControlPoint(patch, i, j, &rows[i][j]);
    }
}

std::array<ZVPoint3D, 4> PatchPoints::CurveAt(float t) const
{
    // Each row at t yields one control point of the curve that runs in s.
    return {EvalBezier3D(rows[0], t), EvalBezier3D(rows[1], t), EvalBezier3D(rows[2], t), EvalBezier3D(rows[3], t)};
}

std::vector<ZVPoint3D> FlattenContour(ZVPath3D* contour, int chords)
{
    const auto& paths = Host<ZVPath3DSuite>();
    const int32_t knots = paths.CountPoints(contour);
    std::vector<ZVPoint3D> points;
    // Two knots or fewer give no points at all.
    for (int32_t knot = 1; knots > 2 && knot < knots; ++knot) {
        std::array<ZVPoint3D, 4> curve;
        paths.GetPoint(contour, knot - 1, &curve[0]);
        paths.GetOutHandle(contour, knot - 1, &curve[1]);
        paths.GetInHandle(contour, knot, &curve[2]);
        paths.GetPoint(contour, knot, &curve[3]);
        // Handles that lie on their knots make a line, which needs only its end. With 16 chords a
        // curve adds 15 points between and then its end, taken as stored rather than evaluated.
        const bool isStraight = curve[1] == curve[0] && curve[2] == curve[3];
        for (int chord = 1; !isStraight && chord < chords; ++chord)
            points.push_back(EvalBezier3D(curve, static_cast<float>(chord) / static_cast<float>(chords)));
        points.push_back(curve[3]);
    }
    return points;
}
