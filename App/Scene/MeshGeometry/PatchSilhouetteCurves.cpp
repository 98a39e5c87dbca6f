#include "App/Scene/MeshGeometry/PatchSilhouette.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Scene/Mesh/BezierPatch.h"

#include <algorithm>

namespace {

constexpr Rect2D kInterior(0.001f, 0.001f, 0.999f, 0.999f); // roots on the edges are not sought again
constexpr int kDeepestSplit = 9;
constexpr double kMarchStep = 0.1;
constexpr float kBesideEdge = 0.01f;
constexpr float kUpright = kSnapToEdge;  // closer together, the ends of a curve are one above the other
constexpr double kFirstExitProbe = 0.05; // from a collapsed edge, and then in steps
constexpr double kExitProbeStep = 0.02;

// The line on which that coordinate of (s, t) is constant.
IsoDirection Constant(int axis)
{
    return axis == 0 ? kConstantU : kConstantV;
}

Point2D PointAt(int axis, double level, double along)
{
    Point2D point;
    point[axis] = static_cast<float>(level);
    point[1 - axis] = static_cast<float>(along);
    return point;
}

bool Reaches(const Rect2D& cell, PatchEdge edge)
{
    const int axis = 1 - AxisAlong(edge);
    return LevelOf(edge) == 0 ? cell.MinCorner()[axis] == kInterior.MinCorner()[axis]
                              : cell.MaxCorner()[axis] == kInterior.MaxCorner()[axis];
}

// Answers the level that has as many crossings below it as above. With one more on either side, that is where they lie
// farther apart: close to a crossing, a cell would just cut its curve again.
float SortCrossings(std::vector<PatchBoundaryPoint>& crossings, int axis, bool& separates)
{
    std::ranges::stable_sort(crossings, {}, [axis](const PatchBoundaryPoint& point) { return point.place[axis]; });
    const auto at = [&crossings, axis](std::size_t index) { return crossings[index].place[axis]; };
    std::size_t above = crossings.size() / 2;
    if (crossings.size() % 2 != 0 && at(above + 1) - at(above) > at(above) - at(above - 1))
        above++;
    separates = at(above - 1) != at(above);
    return (at(above - 1) + at(above)) / 2;
}

} // namespace

// Finds out which crossings belong together, by halving the patch until a cell has just two, and follows the
// curves between them.
class PatchSilhouette::Tracer {
public:
    Tracer(PatchSilhouette& owner, PtrListOfPath2D& pieces) : owner(owner), patch(owner.patch), pieces(pieces) {}

    void SplitPathsAtPatchEdges(const Rect2D& cell, Points crossings, int axis, int depth);
    void AddClosingCuts();

private:
    std::vector<double> RootsOn(int axis, double level, const Rect2D& cell) const;

    void CutBetweenVanishingEdges(const Rect2D& cell);
    std::optional<PatchBoundaryPoint> AddExit(const Rect2D& cell, const PatchBoundaryPoint& crossing);
    float ExitThrough(PatchEdge edge, const Rect2D& cell, const Point2D& crossing) const;
    float SeekExitAtPole(PatchEdge edge, const Rect2D& cell, const Point2D& crossing) const;
    void Split(const Rect2D& cell, Points& crossings, int axis, int depth);
    void AddCutStart(const Point2D& turn);

    void TraceLeaf(const Rect2D& cell, const PatchBoundaryPoint& a, const PatchBoundaryPoint& b);
    void TraceOnMesh(const Rect2D& window, PatchBoundaryPoint from, PatchBoundaryPoint to);
    void March(const Rect2D& window, int axis, const Point2D& to, std::vector<Point2D>& points) const;
    bool RunsAlongMeshBorder(const PatchBoundaryPoint& a, const PatchBoundaryPoint& b) const;
    bool AreOnlyTouched(const PatchBoundaryPoint& a, const PatchBoundaryPoint& b) const;
    bool AllowsClosingCut(const PatchBoundaryPoint& crossing, int32_t curvesEnd) const;

    void AddToBothSides(PatchEdge edge, float along, uint32_t ownFlags, uint32_t neighbourFlags);
    void EmitBothWays(const std::vector<Point2D>& points, uint32_t segmentFlags = 0);

    PatchSilhouette& owner;
    const BezierPatch& patch;
    PtrListOfPath2D& pieces;
    const int32_t firstPiece = pieces.Count(); // of this patch
    Points cutStarts;
};

void PatchSilhouette::TraceSilhouettes(PtrListOfPath2D& pieces)
{
    for (const PatchEdge edge : kPatchEdges)
        if (neighbours[edge] && neighbours[edge]->onSilhouette[OppositeEdge(edge)])
            onSilhouette[edge] = true;
    std::erase_if(boundaryPoints, [this](const PatchBoundaryPoint& point) {
        return (point.flags & kPointAtCorner) && std::ranges::any_of(kPatchEdges, [&](PatchEdge edge) {
                   return onSilhouette[edge] && point.LiesOn(edge);
               });
    });

    Points crossings = boundaryPoints;
    std::erase_if(crossings, [](const PatchBoundaryPoint& point) { return point.flags & kPointOfClosingCut; });
    Tracer tracer(*this, pieces);
    tracer.SplitPathsAtPatchEdges(kInterior, std::move(crossings), 0, 0);
    tracer.AddClosingCuts();
}

// --- Pairing

void PatchSilhouette::Tracer::SplitPathsAtPatchEdges(const Rect2D& cell, Points crossings, int axis, int depth)
{
    if (crossings.empty() && owner.onSilhouette[kEdgeV0] && owner.onSilhouette[kEdgeV1])
        CutBetweenVanishingEdges(cell);
    if (crossings.size() == 1)
        if (const auto exit = AddExit(cell, crossings[0]))
            crossings.push_back(*exit);

    if (crossings.size() == 2 && crossings[0].side != crossings[1].side)
        TraceLeaf(cell, crossings[0], crossings[1]);
    else if (crossings.size() >= 2 && depth < kDeepestSplit)
        Split(cell, crossings, axis, depth);
}

std::vector<double> PatchSilhouette::Tracer::RootsOn(int axis, double level, const Rect2D& cell) const
{
    Polynomial polynomial = patch.IsoPolynomial(Constant(axis), owner.camera, level);
    double roots[Polynomial::kMaxDegree];
    return {roots, roots + polynomial.RootsInInterval(roots, cell.MinCorner()[1 - axis], cell.MaxCorner()[1 - axis])};
}

// From pole to pole, a silhouette crosses no edge.
void PatchSilhouette::Tracer::CutBetweenVanishingEdges(const Rect2D& cell)
{
    const double middle = cell.GetCenter().y;
    if (owner.Vanishes(patch.IsoPolynomialV(owner.camera, middle)))
        return;
    const std::vector<double> roots = RootsOn(1, middle, cell);
    if (roots.empty())
        return;
    const float s = static_cast<float>(roots[0]);
    for (const PatchEdge edge : {kEdgeV1, kEdgeV0})
        owner.boundaryPoints.push_back({PointOnEdge(edge, s), edge});
    EmitBothWays({{s, 1}, {s, 0}});
}

// A curve with one end leaves through another edge, on which everything vanishes.
std::optional<PatchBoundaryPoint> PatchSilhouette::Tracer::AddExit(const Rect2D& cell,
                                                                   const PatchBoundaryPoint& crossing)
{
    const auto vanishes = [&](PatchEdge edge) { return edge != crossing.side && owner.onSilhouette[edge]; };
    const bool oneEdgeVanishes = std::ranges::count_if(kPatchEdges, vanishes) == 1;
    for (const PatchEdge edge : {kEdgeV0, kEdgeV1, kEdgeU0, kEdgeU1}) {
        const bool isOpen = vanishes(edge) && (owner.IsCollapsed(edge) || oneEdgeVanishes);
        if (!isOpen || !Reaches(cell, edge))
            continue;
        const float along = ExitThrough(edge, cell, crossing.place);
        const PatchBoundaryPoint exit{PointOnEdge(edge, along), edge};
        if (AxisAlong(edge) == 0)
            AddToBothSides(edge, along, exit.flags, crossing.flags);
        else
            owner.boundaryPoints.push_back(exit);
        if (edge == kEdgeV1 && owner.IsCollapsed(edge) && owner.neighbours[edge])
            owner.neighbours[edge]->exitBelow = along;
        return exit;
    }
    return std::nullopt;
}

float PatchSilhouette::Tracer::ExitThrough(PatchEdge edge, const Rect2D& cell, const Point2D& crossing) const
{
    if (AxisAlong(edge) == 1)
        return std::fabs(crossing.x - LevelOf(edge)) < kBesideEdge ? cell.GetCenter().y : crossing.y;
    if (!owner.IsCollapsed(edge))
        return crossing.x;
    return edge == kEdgeV0 && owner.exitBelow ? *owner.exitBelow : SeekExitAtPole(edge, cell, crossing);
}

// Where the curve is last seen on its way to the collapsed edge.
float PatchSilhouette::Tracer::SeekExitAtPole(PatchEdge edge, const Rect2D& cell, const Point2D& crossing) const
{
    const double reach = std::fabs(crossing.y - LevelOf(edge));
    for (double away = reach < kFirstExitProbe ? reach / 2 : kFirstExitProbe; away < reach; away += kExitProbeStep) {
        const std::vector<double> roots = RootsOn(1, edge == kEdgeV0 ? away : 1 - away, cell);
        if (!roots.empty())
            return static_cast<float>(roots[0]);
    }
    return cell.GetCenter().x;
}

void PatchSilhouette::Tracer::Split(const Rect2D& cell, Points& crossings, int axis, int depth)
{
    bool separates;
    float level = SortCrossings(crossings, axis, separates);
    if (!separates) {
        axis = 1 - axis;
        level = SortCrossings(crossings, axis, separates);
    }
    const std::vector<double> roots = RootsOn(axis, level, cell);
    const bool areRulings = (patch.flags & kPatchStraightV) && AxisAlong(crossings[0].side) == 0;
    if (roots.empty() && crossings.size() == 2 && !areRulings)
        return TraceLeaf(cell, crossings[0], crossings[1]);

    const bool turnsBack = crossings.size() == 2 && crossings[0].side == crossings[1].side && axis == 1;
    if (turnsBack && depth == 0 && roots.size() == 1)
        AddCutStart(PointAt(axis, level, roots[0]));

    const PatchEdge endOfLower = axis == 0 ? kEdgeU1 : kEdgeV1;
    Points lower, upper;
    for (const double root : roots) {
        lower.push_back({PointAt(axis, level, root), endOfLower, kPointOnSplitLine});
        upper.push_back({PointAt(axis, level, root), OppositeEdge(endOfLower), kPointOnSplitLine});
    }
    for (const PatchBoundaryPoint& crossing : crossings)
        (crossing.place[axis] >= level ? upper : lower).push_back(crossing);

    Rect2D lowerCell, upperCell;
    cell.Split(axis, level, lowerCell, upperCell);
    SplitPathsAtPatchEdges(lowerCell, std::move(lower), 1 - axis, depth + 1);
    SplitPathsAtPatchEdges(upperCell, std::move(upper), 1 - axis, depth + 1);
}

// Where a silhouette turns back, the surface begins to hide a part of itself. The cut leads to an edge that bounds
// regions, if there is one.
void PatchSilhouette::Tracer::AddCutStart(const Point2D& turn)
{
    for (const PatchEdge edge : {kEdgeV1, kEdgeV0})
        if (!owner.neighbours[edge] || owner.IsSeam(edge))
            return cutStarts.push_back({turn, OppositeEdge(edge)});
}

// --- One curve

void PatchSilhouette::Tracer::TraceLeaf(const Rect2D& cell, const PatchBoundaryPoint& a, const PatchBoundaryPoint& b)
{
    TraceOnMesh(cell, a, b);
    if ((patch.flags & kPatchCreaseEdges) && std::fabs(a.place.x - b.place.x) > kUpright)
        cutStarts.insert(cutStarts.end(), {a, b});
}

void PatchSilhouette::Tracer::TraceOnMesh(const Rect2D& window, PatchBoundaryPoint from, PatchBoundaryPoint to)
{
    if ((from.flags & to.flags & kPointThroughCorner) || (patch.flags & kPatchStraightV))
        return EmitBothWays({from.place, to.place});
    const Point2D way = to.place - from.place;
    const int axis = std::fabs(way.x) <= std::fabs(way.y) ? 1 : 0;
    std::vector<Point2D> stops = {from.place}, points = stops;
    March(window, axis, to.place, stops);
    if (stops.size() == 1 && (RunsAlongMeshBorder(from, to) || AreOnlyTouched(from, to)))
        return;
    stops.push_back(to.place);
    // One that turns back on the far edge has no cut at its tip. Left coarse, it is found wrong, and traced aside.
    if (from.side == to.side)
        return EmitBothWays(stops);
    // In a sharp bend the curve runs along the other axis, and a single step would leap over most of that.
    for (std::size_t i = 1; i < stops.size(); i++) {
        Rect2D leap(stops[i - 1]);
        leap.Extend(stops[i]);
        March(leap, 1 - axis, stops[i], points);
        points.push_back(stops[i]);
    }
    EmitBothWays(points);
}

// Appends the points between the last one and `to`, each found from the one before.
void PatchSilhouette::Tracer::March(const Rect2D& window, int axis, const Point2D& to,
                                    std::vector<Point2D>& points) const
{
    const double low = window.MinCorner()[1 - axis], high = window.MaxCorner()[1 - axis];
    const double step = to[axis] < points.back()[axis] ? -kMarchStep : kMarchStep;
    for (double level = points.back()[axis] + step; (to[axis] - level) / step > 0.5; level += step) {
        Polynomial polynomial = patch.IsoPolynomial(Constant(axis), owner.camera, level);
        double roots[Polynomial::kMaxDegree] = {polynomial.PolishRoot(points.back()[1 - axis])};
        const bool hasConverged =
            low < roots[0] && roots[0] < high && std::fabs(polynomial.Eval(roots[0])) <= owner.noise;
        if (hasConverged || polynomial.RootsInInterval(roots, low, high) > 0)
            points.push_back(PointAt(axis, level, roots[0]));
    }
}

// Then the border's own pieces stand for the curve.
bool PatchSilhouette::Tracer::RunsAlongMeshBorder(const PatchBoundaryPoint& a, const PatchBoundaryPoint& b) const
{
    return std::ranges::any_of(kPatchEdges, [&](PatchEdge edge) {
        return a.LiesOn(edge) && b.LiesOn(edge) && (!owner.neighbours[edge] || owner.WrapsAround(edge));
    });
}

// Then the curve lies in the patch beside this one, and meets it again in its next corner or at a pole.
bool PatchSilhouette::Tracer::AreOnlyTouched(const PatchBoundaryPoint& a, const PatchBoundaryPoint& b) const
{
    const auto isTip = [this](const PatchBoundaryPoint& end) {
        return (end.flags & kPointAtCorner) || owner.IsCollapsed(end.side);
    };
    return isTip(a) && isTip(b);
}

// Where a surface bulges towards its axis, one region may hide a part of itself. A cut across the patch from
// the end of the silhouette makes two of it, which can be put in order.
void PatchSilhouette::Tracer::AddClosingCuts()
{
    const int32_t curvesEnd = pieces.Count();
    for (const PatchBoundaryPoint& crossing : cutStarts) {
        if (!AllowsClosingCut(crossing, curvesEnd))
            continue;
        const PatchEdge farSide = OppositeEdge(crossing.side);
        AddToBothSides(farSide, crossing.place.x, kPointOfClosingCut, kPointOfClosingCut);
        EmitBothWays({crossing.place, PointOnEdge(farSide, crossing.place.x)}, kSegNoStroke);
    }
}

// Not where the patch is cut anyway, and not across a silhouette that swings back, as on the neck of a bottle.
bool PatchSilhouette::Tracer::AllowsClosingCut(const PatchBoundaryPoint& crossing, int32_t curvesEnd) const
{
    if (AxisAlong(crossing.side) != 0 || (crossing.flags & kPointOnSplitLine))
        return false;
    for (const PatchEdge edge : {kEdgeU0, kEdgeU1})
        if (crossing.LiesOn(edge) && (owner.onSilhouette[edge] || !owner.neighbours[edge] || owner.WrapsAround(edge)))
            return false;
    const float u = patch.paramOrigin.x + crossing.place.x;
    for (int32_t i = firstPiece; i < pieces.Count(); i++) {
        const Rect2D& bounds = pieces[i]->GetBounds();
        if (i < curvesEnd ? bounds.x0 < u && u < bounds.x1 : bounds.x0 == u)
            return false;
    }
    return true;
}

// --- What comes of it

void PatchSilhouette::Tracer::AddToBothSides(PatchEdge edge, float along, uint32_t ownFlags, uint32_t neighbourFlags)
{
    owner.boundaryPoints.push_back({PointOnEdge(edge, along), edge, ownFlags});
    if (PatchSilhouette* const next = owner.neighbours[edge])
        next->boundaryPoints.push_back({PointOnEdge(OppositeEdge(edge), along), OppositeEdge(edge), neighbourFlags});
}

void PatchSilhouette::Tracer::EmitBothWays(const std::vector<Point2D>& points, uint32_t segmentFlags)
{
    Path2D* const piece = new Path2D(patch.paramOrigin + points[0]);
    pieces.Append(piece);
    for (const Point2D& point : points)
        piece->AppendNew(new LineSegment2D(patch.paramOrigin + point, segmentFlags));
    pieces.Append(piece->Reversed());
}
