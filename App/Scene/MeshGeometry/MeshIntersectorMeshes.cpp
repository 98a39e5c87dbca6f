#include "App/Scene/MeshGeometry/MeshIntersector.h"

#include "App/Geometry/Plane.h"
#include "App/Scene/Mesh/BezierPatch.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/MeshGeometry/PollRenderCancel.h"
#include "App/Scene/MeshGeometry/SilhouetteCuts.h"

#include <algorithm>
#include <map>
#include <span>
#include <utility>

namespace {

constexpr float kFlatAgainstMeshes = 0.5f;
// Along a curve there are far fewer. Surfaces that lie on each other have four times as many with every split.
constexpr std::size_t kMostPairs = 100000;
constexpr double kGrazing = 0.999; // the cosine between two normals
constexpr int32_t kFewCurves = 6;
constexpr float kOnBorder = 0.001f;

bool IsOnBorder(float parameter, float extent)
{
    return parameter < kOnBorder || parameter > extent - kOnBorder;
}

bool Overlap(const PatchCell& a, const PatchCell& b)
{
    return a.GetBounds().Overlaps(b.GetBounds());
}

struct RootRow {
    std::span<PatchCell* const> roots;
    BBox3D bounds;
};

std::vector<RootRow> RowsOf(const PatchCellList& roots, int32_t columns)
{
    std::vector<RootRow> rows;
    for (PatchCell* const* first = roots.begin(); first != roots.end(); first += columns) {
        RootRow row{{first, first + columns}, (*first)->GetBounds()};
        for (const PatchCell* root : row.roots)
            row.bounds.Union(root->GetBounds());
        rows.push_back(row);
    }
    return rows;
}

// The common curve of two meshes, in segments.
class MeshCrossing {
public:
    // What is known of each of the two.
    struct Party {
        const PatMesh& mesh;
        const PatchCellList& roots;
        int32_t deepest = PatchCell::kLeastDepth; // of the cells that had to be made flat
        ParamSegments segments = {};
    };

    MeshCrossing(Party first, Party second) : own(std::move(first)), other(std::move(second)) {}

    bool PairRoots(); // false when the two are the same surface
    void FindSegments();
    bool MostlyGraze() const; // where the segments lie
    // Moves the curves, which join the own segments, from where the facets cross.
    void MoveToTrueCurve(std::span<Path2D* const> curves) const;

    Party own;
    Party other;

private:
    struct CellPair {
        PatchCell* own;
        PatchCell* other;
    };

    template<class Visit>
    static void VisitOverlappingParts(PatchCell& a, bool splitsA, PatchCell& b, bool splitsB, const Visit& visit);
    static bool NeedsSplit(PatchCell& cell, Party& party);

    void PairCells(PatchCell& a, PatchCell& b);
    bool SplitPairs();
    void CellPairSegments(PatchCell& a, PatchCell& b);

    std::vector<CellPair> pairs;
};

bool MeshCrossing::PairRoots()
{
    const std::vector<RootRow> otherRows = RowsOf(other.roots, other.mesh.columns);
    bool mayBeSameSurface = true;
    for (PatchCell* a : own.roots) {
        PollRenderCancel();
        for (const RootRow& row : otherRows) {
            if (!a->GetBounds().Overlaps(row.bounds))
                continue;
            for (PatchCell* b : row.roots) {
                if (!Overlap(*a, *b))
                    continue;
                if (!SamePatchUpToSymmetry(*a, *b))
                    PairCells(*a, *b);
                else if (std::exchange(mayBeSameSurface, false) && own.mesh.IsSameSurface(other.mesh))
                    return false;
            }
        }
    }
    return true;
}

template<class Visit>
void MeshCrossing::VisitOverlappingParts(PatchCell& a, bool splitsA, PatchCell& b, bool splitsB, const Visit& visit)
{
    const auto forParts = [](PatchCell& cell, bool splits, const auto& take) {
        if (!splits)
            return take(cell);
        for (const auto& child : cell.Children())
            take(*child);
    };
    forParts(a, splitsA, [&](PatchCell& partOfA) {
        forParts(b, splitsB, [&](PatchCell& partOfB) {
            if (Overlap(partOfA, partOfB))
                visit(partOfA, partOfB);
        });
    });
}

bool MeshCrossing::NeedsSplit(PatchCell& cell, Party& party)
{
    cell.UpdateFlatness(kFlatAgainstMeshes); // what is flat enough for planes is not here
    if (cell.flat || party.deepest >= PatchCell::kDeepest)
        return false;
    party.deepest = std::max(party.deepest, cell.depth + 1);
    return true;
}

void MeshCrossing::PairCells(PatchCell& a, PatchCell& b)
{
    PollRenderCancel();
    const bool splitsA = NeedsSplit(a, own), splitsB = NeedsSplit(b, other);
    if ((splitsA || splitsB) && pairs.size() < kMostPairs)
        VisitOverlappingParts(a, splitsA, b, splitsB, [this](PatchCell& x, PatchCell& y) { PairCells(x, y); });
    else
        pairs.push_back({&a, &b});
}

// Only cells of one size give segments whose ends meet.
void MeshCrossing::FindSegments()
{
    while (pairs.size() < kMostPairs && SplitPairs()) {
    }
    for (const CellPair& pair : pairs) {
        PollRenderCancel();
        CellPairSegments(*pair.own, *pair.other);
    }
}

// A point of a mesh, and how it moves with the parameters. On the border, it only moves along that.
struct Footing {
    Footing(const PatMesh& mesh, const Point2D& place);

    Vector3 point, alongU, alongV;
};

Footing::Footing(const PatMesh& mesh, const Point2D& place)
{
    constexpr float kStep = 0.01f;
    const BezierPatch& patch = *mesh.PatchSlotAtParam(place);
    const auto slope = [&](const Point2D& step) {
        return (patch.PointAt(place + step) - patch.PointAt(place - step)) * (0.5 / kStep);
    };
    point = patch.PointAt(place);
    if (!IsOnBorder(place.x, mesh.extentU))
        alongU = slope({kStep, 0});
    if (!IsOnBorder(place.y, mesh.extentV))
        alongV = slope({0, kStep});
}

// Moves the point, which lies close to one of another mesh, to where the surfaces meet: by Newton's steps, the shortest
// that lead there. False when it is too far, as where they are all but parallel.
bool FindCommonPoint(const PatMesh& mesh, Point2D& point, const PatMesh& other, Point2D onOther)
{
    constexpr int kSteps = 4;
    constexpr double kFarthest = 0.25; // in parameters
    constexpr float kDamping = 1e-4f;  // where two seams meet, neither of which may be left
    const Point2D start = point, startOnOther = onOther;
    for (int step = 0; step < kSteps; step++) {
        const Footing first(mesh, point), second(other, onOther);
        Vector3 x, y, z; // the rows of a symmetric matrix
        for (const Vector3& way : {first.alongU, first.alongV, second.alongU, second.alongV}) {
            x += way * way.x;
            y += way * way.y;
            z += way * way.z;
        }
        const float damping = kDamping * (x.x + y.y + z.z);
        x.x += damping;
        y.y += damping;
        z.z += damping;
        const Vector3 gap = second.point - first.point, yz = Cross(y, z), zx = Cross(z, x), xy = Cross(x, y);
        const Vector3 pull = Vector3(Dot(yz, gap), Dot(zx, gap), Dot(xy, gap)) * (1 / Dot(x, yz));
        point += Point2D(Dot(first.alongU, pull), Dot(first.alongV, pull));
        onOther -= Point2D(Dot(second.alongU, pull), Dot(second.alongV, pull));
        if (!((point - start).Length() < kFarthest && (onOther - startOnOther).Length() < kFarthest))
            return false;
    }
    return true;
}

// Where two surfaces meet at a flat angle, their facets cross far beside them. All points move or none, and only once
// they are joined, as ends that meet don't go to exactly the same place: else the curves would have gaps.
void MeshCrossing::MoveToTrueCurve(std::span<Path2D* const> curves) const
{
    using Places = std::map<std::pair<float, float>, Point2D>;
    Places places; // where each end of a segment goes
    for (std::size_t i = 0; i < own.segments.size(); i++) {
        PollRenderCancel();
        for (const auto end : {&ParamSegment::start, &ParamSegment::end}) {
            const Point2D& from = own.segments[i].*end;
            Point2D& to = places[{from.x, from.y}] = from;
            if (!FindCommonPoint(own.mesh, to, other.mesh, other.segments[i].*end))
                return;
        }
    }
    for (Path2D* const curve : curves)
        curve->MapPoints(&places, [](void* context, const Point2D& from, Point2D& to) {
            to = static_cast<Places*>(context)->at({from.x, from.y});
        });
}

Vector3 NormalAt(const PatMesh& mesh, const ParamSegment& segment)
{
    const Point2D middle = Interpolate(segment.start, segment.end, 0.5);
    const BezierPatch& patch = *mesh.PatchSlotAtParam(middle);
    return patch.NormalAt(middle.x - patch.paramOrigin.x, middle.y - patch.paramOrigin.y);
}

bool MeshCrossing::MostlyGraze() const
{
    std::size_t grazing = 0;
    for (std::size_t i = 0; i < own.segments.size(); i++) {
        const Vector3 a = NormalAt(own.mesh, own.segments[i]), b = NormalAt(other.mesh, other.segments[i]);
        grazing += std::fabs(Dot(a, b)) >= kGrazing * a.Length() * b.Length();
    }
    return 2 * grazing > own.segments.size();
}

// Those cells that are larger than the smallest of their mesh, once. False when there are none.
bool MeshCrossing::SplitPairs()
{
    bool hasSplit = false;
    for (const auto& [a, b] : std::exchange(pairs, {})) {
        PollRenderCancel();
        const bool splitsA = a->depth < own.deepest, splitsB = b->depth < other.deepest;
        hasSplit |= splitsA || splitsB;
        VisitOverlappingParts(*a, splitsA, *b, splitsB, [this](PatchCell& x, PatchCell& y) {
            pairs.push_back({&x, &y});
        });
    }
    return hasSplit;
}

// A triangle that stands for a whole cell is a fan: all parameters of the collapsed edge lie at its tip.
Point2D InParameters(const PatchCell& cell, const Triangle3D& triangle, const Point2D& place)
{
    const Vector3 point = triangle.PointAt(place.x, place.y);
    for (int tip = 0; tip < 4 && triangle.kind != kTriangleRegular; tip++) {
        const int next = (tip + 1) % 4, opposite = (tip + 2) % 4, before = (tip + 3) % 4;
        const Vector3& apex = cell.CornerPoint(tip);
        if (apex != cell.CornerPoint(next))
            continue;
        const Vector3 left = cell.CornerPoint(before) - apex, right = cell.CornerPoint(opposite) - apex;
        const Vector3 normal = Cross(left, right);
        const double toLeft = Dot(Cross(point - apex, right), normal), toRight = Dot(Cross(left, point - apex), normal);
        if (!(toLeft + toRight > 0))
            break;
        const double across = toRight / (toLeft + toRight);
        return cell.origin + Interpolate(Interpolate(cell.corners[tip], cell.corners[next], across),
                                         Interpolate(cell.corners[before], cell.corners[opposite], across),
                                         (toLeft + toRight) / Dot(normal, normal));
    }
    return triangle.InterpolateParams(place.x, place.y);
}

ParamSegment InParameters(const PatchCell& cell, const Triangle3D& triangle, const Point2D (&ends)[2])
{
    return {InParameters(cell, triangle, ends[0]), InParameters(cell, triangle, ends[1])};
}

void MeshCrossing::CellPairSegments(PatchCell& a, PatchCell& b)
{
    for (const auto& ownTriangle : a.Triangles()) {
        for (const auto& otherTriangle : b.Triangles()) {
            TriangleOverlap overlap;
            if (!ownTriangle->IntersectTriangle(*otherTriangle, overlap))
                continue;
            const ParamSegment onOwn = InParameters(a, *ownTriangle, overlap.params);
            const ParamSegment onOther = InParameters(b, *otherTriangle, overlap.otherParams);
            if (SegmentOnMeshBorder(own.mesh.GetMapExtent(), onOwn) &&
                SegmentOnMeshBorder(other.mesh.GetMapExtent(), onOther))
                continue;
            own.segments.push_back(onOwn);
            other.segments.push_back(onOther);
        }
    }
}

} // namespace

void MeshIntersector::IntersectPatMesh(PatMesh& other, const Camera& camera, bool cullsBack)
{
    const PatchCellList otherCells(other, kFlatAgainstMeshes);
    MeshCrossing crossing({mesh, cells}, {other, otherCells});
    if (!crossing.PairRoots())
        return;
    crossing.FindSegments();
    if (crossing.own.segments.empty())
        return;

    PtrListOfPath2D curvesOnOther;
    JoinSegmentsIntoPaths(crossing.other.segments, curvesOnOther);
    if (curvesOnOther.Count() > kFewCurves && crossing.MostlyGraze()) // they lie on each other; only their facets cross
        return;
    const int32_t before = curves.Count();
    JoinSegmentsIntoPaths(crossing.own.segments, curves);
    crossing.MoveToTrueCurve({curves.begin() + before, curves.end()});
    for (const Plane& plane : PlanesAtSilhouetteCrossings(other, curvesOnOther, camera, cullsBack)) {
        PollRenderCancel();
        IntersectPlane(plane);
    }
}
