#include "App/Scene/Solids/Bevel/OutlineRun.h"

#include "App/Art/UserInterface.h"

#include <algorithm>
#include <numbers>

namespace {

constexpr double kFarthestHandle = 25;         // from its curve; beyond that the curve is halved
constexpr int kMostHalvings = 12;              // for coordinates too large to come any closer
constexpr double kAlongCurve = 0.99999;        // cosine
constexpr double kSquareToCurve = 0.017452406; // the cosine of 89 degrees
constexpr double kNegligible = 1e-5;           // of coordinates and of parameters
constexpr double kLargestCurvatureScale = std::numbers::sqrt2;

// The parameter at which the way from the curve to handle 1 or 2 is square to the curve.
double FootParameter(const Bezier2D& curve, int handle)
{
    const auto toHandle = [&](double t) { return ControlPoint(curve, handle) - curve.PointAt(t); };
    double t = handle / 3.0;
    if (const Point2D way = toHandle(t); std::fabs(way.x) < kNegligible && std::fabs(way.y) < kNegligible)
        return t;
    for (double low = 0, high = 1; high - t >= kNegligible || t - low >= kNegligible; t = (low + high) / 2) {
        const double cosine = Dot(Normalized(toHandle(t)), Normalized(curve.Derivative(t)));
        if (std::fabs(cosine) < kSquareToCurve || std::fabs(cosine) > kAlongCurve)
            break;
        (cosine >= 0 ? low : high) = t;
    }
    return t;
}

// A cubic, and the places on it that its control points belong to.
class FootedCurve {
public:
    explicit FootedCurve(const Bezier2D& curve)
        : curve(curve),
          feet{0, FootParameter(curve, 1), FootParameter(curve, 2), 1}
    {
    }

    double Height(int handle) const { return (ControlPoint(curve, handle) - curve.PointAt(feet[handle])).Length(); }

    SweepStation HandleStation(int handle) const
    {
        return {ControlPoint(curve, handle),
                RightOf(Normalized(curve.Derivative(feet[handle]))) * CurvatureScale(handle)};
    }

    Bezier2D curve;

private:
    // A handle lies outside the bend, and has a longer way than the curve.
    double CurvatureScale(int handle) const
    {
        const double t = feet[handle];
        const double curvature = (curve.Curvature((feet[handle - 1] + t) / 2) + curve.Curvature(t) +
                                  curve.Curvature((t + feet[handle + 1]) / 2)) /
                                 3;
        const double scale = 1 + Height(handle) * curvature;
        return scale > 1 ? std::min(scale, kLargestCurvatureScale) : 1;
    }

    double feet[4];
};

void SubdivideRun(const Bezier2D& curve, int halvings, std::vector<FootedCurve>& parts)
{
    const FootedCurve footed(curve);
    if (halvings == kMostHalvings || !(std::max(footed.Height(1), footed.Height(2)) > kFarthestHandle)) {
        parts.push_back(footed);
        return;
    }
    Bezier2D first, second;
    curve.SplitHalf(first, second);
    SubdivideRun(first, halvings + 1, parts);
    SubdivideRun(second, halvings + 1, parts);
}

// These two give the stations offsets to the right, except at the ends of the piece.

std::vector<SweepCurve> CurvesOfLine(const Bezier2D& line)
{
    const Point2D right = RightOf(Normalized(line.p3 - line.p0));
    return {{{{line.p0, {}}, {line.p1, right}, {line.p2, right}, {line.p3, {}}}}};
}

std::vector<SweepCurve> CurvesOfRun(const Path2D& outline, const ContourPiece& run)
{
    std::vector<FootedCurve> parts;
    for (int32_t i = 0; i < run.count; i++)
        SubdivideRun(CubicOf(outline, run.first + i), 0, parts);

    std::vector<SweepCurve> curves;
    curves.reserve(parts.size());
    for (const FootedCurve& part : parts)
        curves.push_back({{{part.curve.p0, {}}, part.HandleStation(1), part.HandleStation(2), {part.curve.p3, {}}}});
    for (std::size_t i = 1; i < parts.size(); i++) {
        const Point2D onward = UnitBisector(EndDirection(parts[i - 1].curve), StartDirection(parts[i].curve));
        curves[i - 1].back().offset = curves[i].front().offset = RightOf(onward);
    }
    return curves;
}

} // namespace

std::vector<OutlineRun> CollectOutlineRuns(Path2D& outline, const std::vector<AnchorFrame>& frames, BevelSide side)
{
    const auto anchorOffset = [&](int32_t anchor) { return frames[anchor].direction * frames[anchor].miter; };
    std::vector<OutlineRun> runs;
    for (const ContourPiece& piece : CutIntoPieces(outline)) {
        userInterface->SpinBusyCursor();
        std::vector<SweepCurve> curves =
            piece.straight ? CurvesOfLine(CubicOf(outline, piece.first)) : CurvesOfRun(outline, piece);
        curves.front().front().offset = anchorOffset(piece.first);
        curves.back().back().offset = anchorOffset(piece.first + piece.count);
        if (side == BevelSide::kOutward)
            for (SweepCurve& curve : curves)
                for (SweepStation& station : curve)
                    station.offset = -station.offset;
        runs.push_back({piece, std::move(curves)});
    }
    return runs;
}
