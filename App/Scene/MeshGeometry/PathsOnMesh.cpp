#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Curves/PathCurve3D.h"
#include "App/Geometry/Curves/PathPoint3D.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Geometry/View/NearClip.h"
#include "App/Scene/Mesh/BezierPatch.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/MeshGeometry/PatchSilhouette.h"
#include "App/Scene/Paths/Path3D.h"

#include <algorithm>
#include <memory>

namespace {

constexpr int kDraftSteps = 10; // with these a curve becomes few lines
constexpr int kOutlineSteps = 20;
constexpr double kCubicsPerPatch = 2;
constexpr int kDraftCurvePieces = 8;
constexpr int kCurvePieces = 16;
constexpr double kMostPieces = 1 << 16;      // of a line, however far it leads out of the mesh
constexpr double kLongestChordOfBand = 0.07; // the diagonal of a cell of shading, of which a mesh has some 500
constexpr double kNoPiece = 0.001;           // a rest that is shorter gets none of its own

constexpr uint32_t kMarksOfEnd = kSegCorner | kSegBuilder;
constexpr uint32_t kOnlyInParameters = kPathRect | kPathConvex | kPathAnyBoundsValid;

// The next border between patches on the way, or its end. There are none outside the mesh.
float NextParamStop(float from, float to, float extent)
{
    const float border = to > from ? std::max(std::floor(from) + 1, 1.0f) : std::min(std::ceil(from) - 1, extent - 1);
    return border > 0 && border < extent && (to > from ? border < to : border > to) ? border : to;
}

// Carries a contour onto the surface. Operations answer 0, or 1 without memory.
class PathCarrier {
public:
    struct Manner {
        bool keepSmooth;
        int steps;
        bool keepsCurves;
    };

    PathCarrier(const PatMesh& mesh, const Manner& manner, Path3D& target) : mesh(mesh), manner(manner), target(target)
    {
    }

    int CarryPath(const Path2D& source);

private:
    int Carry(const Point2D& from, const Segment2D& segment, uint32_t flagsBefore);
    int WalkIsoLine(IsoDirection direction, Point2D from, const Point2D& to, uint32_t flags);
    int PiecesOf(const Segment2D& segment, double length, uint32_t flagsBefore) const;
    int Sample(const Point2D& from, const Segment2D& segment, int pieces, uint32_t flags);
    int FollowCurve(const Point2D& from, const Segment2D& segment, uint32_t flags);
    int Append(PathElem3D* knot, uint32_t flags);
    void MarkLastKnot(uint32_t flags);

    const PatMesh& mesh;
    const Manner manner;
    Path3D& target;
    uint32_t marksOfStart = 0; // the last knot of a closed contour bears them
};

int PathCarrier::CarryPath(const Path2D& source)
{
    target.start = mesh.PointAtParam(source.start);
    target.flags |= source.flags & ~kOnlyInParameters;
    if (target.knots.Reserve(source.segments.Count()))
        return 1;
    uint32_t flagsBefore = source.segments.IsEmpty() ? 0 : source.segments[source.segments.Count() - 1]->flags;
    for (Point2D from = source.start; const Segment2D* segment : source.segments) {
        if (Carry(from, *segment, flagsBefore))
            return 1;
        from = segment->GetEndPoint();
        flagsBefore = segment->flags;
    }
    // Patches are evaluated in more than one way, so the ends of a closed contour may differ by rounding.
    if (source.EndsAtStart() && !target.knots.IsEmpty()) {
        target.knots[target.knots.Count() - 1]->GetEndPoint() = target.start;
        MarkLastKnot(marksOfStart);
    }
    return 0;
}

int PathCarrier::Carry(const Point2D& from, const Segment2D& segment, uint32_t flagsBefore)
{
    const double length = segment.Length(from);
    if (!(length > 0) || (segment.flags & kSegOnCollapsedEdge))
        return 0;
    const Point2D& to = segment.GetEndPoint();
    const uint32_t flags = segment.flags & ~kSegStraight;
    if ((segment.flags & kSegStraight) && (to.x == from.x || to.y == from.y))
        return WalkIsoLine(to.x == from.x ? kConstantU : kConstantV, from, to, flags);
    if (manner.keepsCurves && segment.IsCurve())
        return FollowCurve(from, segment, flags);
    return Sample(from, segment, PiecesOf(segment, length, flagsBefore), flags);
}

// They are equally long, so that shapes which meet along the segment get the same points, whichever way they run.
int PathCarrier::PiecesOf(const Segment2D& segment, double length, uint32_t flagsBefore) const
{
    if (segment.IsCurve())
        return manner.steps == kDraftSteps ? kDraftCurvePieces : kCurvePieces;
    // The line from one point of a band to the next is only a chord of its true outline. With points on it, smoothing
    // would keep it. A longer one is a side of the face that the band was cut to.
    const double longestChord = kLongestChordOfBand * std::sqrt(mesh.patchCount);
    const bool isChordOfBand =
        manner.keepSmooth && !(segment.flags & flagsBefore & kSegBuilder) && length <= longestChord;
    return isChordOfBand ? 1 : static_cast<int>(std::min(std::ceil(manner.steps * length - kNoPiece), kMostPieces));
}

// Along such a line the surface has true curves, one in each patch.
int PathCarrier::WalkIsoLine(IsoDirection direction, Point2D from, const Point2D& to, uint32_t flags)
{
    const int axis = direction == kConstantU ? 1 : 0;
    if (!manner.keepSmooth)
        MarkLastKnot(kSegCorner); // or smoothing may move the start of the line, and open a seam
    while (from[axis] != to[axis]) {
        Point2D stop = to;
        stop[axis] = NextParamStop(from[axis], to[axis], mesh.GetMapExtent()[axis]);
        const BezierPatch& patch = *mesh.PatchSlotAtParam(from[axis] < stop[axis] ? from : stop);
        if (Append(patch.SubCurve(direction, to[1 - axis], from[axis], stop[axis]),
                   manner.keepSmooth ? flags : flags | kSegCorner))
            return 1;
        from = stop;
    }
    return 0;
}

int PathCarrier::Sample(const Point2D& from, const Segment2D& segment, int pieces, uint32_t flags)
{
    for (int i = 1; i < pieces; i++) {
        const Point2D place = segment.PointAt(from, static_cast<float>(static_cast<double>(i) / pieces));
        if (Append(new PathPoint3D(mesh.PointAtParam(place)), flags & ~kMarksOfEnd))
            return 1;
    }
    return Append(new PathPoint3D(mesh.PointAtParam(segment.GetEndPoint())), flags);
}

// In cubics that each pass through four points of the surface.
int PathCarrier::FollowCurve(const Point2D& from, const Segment2D& segment, uint32_t flags)
{
    const int pieces = static_cast<int>(std::min(std::ceil(kCubicsPerPatch * segment.Length(from)), kMostPieces));
    const auto atThird = [&](int third) {
        return mesh.PointAtParam(segment.PointAt(from, static_cast<float>(third / (3.0 * pieces))));
    };
    for (int i = 0; i < pieces; i++) {
        const Vector3 start = atThird(3 * i), end = atThird(3 * i + 3);
        const Vector3 first = atThird(3 * i + 1) - start, second = atThird(3 * i + 2) - end, chord = end - start;
        const Vector3 handle1 = start + 3 * first - 1.5 * second - chord * (7.0 / 6);
        const Vector3 handle2 = end + 3 * second - 1.5 * first + chord * (7.0 / 6);
        if (Append(new PathCurve3D(handle1, handle2, end), i + 1 < pieces ? flags & ~kMarksOfEnd : flags))
            return 1;
    }
    return 0;
}

// A knot without length is dropped; the one before it then has its marks.
int PathCarrier::Append(PathElem3D* knot, uint32_t flags)
{
    if (knot)
        knot->flags |= flags;
    if (target.AppendNew(knot))
        return 1;
    MarkLastKnot(flags & kMarksOfEnd);
    return 0;
}

void PathCarrier::MarkLastKnot(uint32_t flags)
{
    (target.knots.IsEmpty() ? marksOfStart : target.knots[target.knots.Count() - 1]->flags) |= flags;
}

} // namespace

int PatMesh::ParamPathTo3D(const Path2D& source, bool keepSmooth, int steps, Path3D& target) const
{
    return PathCarrier(*this, {keepSmooth, steps, false}, target).CarryPath(source);
}

int PatMesh::FaceOutlineTo3D(const Path2D& source, Path3D& target) const
{
    return PathCarrier(*this, {false, kOutlineSteps, true}, target).CarryPath(source);
}

Art* PatMesh::ProjectMappedPath(const Camera& camera, bool keepSmooth, int steps, const Path2D& contour)
{
    const ArtPath* const holder = dynamic_cast<const ArtPath*>(contour.owner);
    Path3D carried;
    if (!holder || ParamPathTo3D(contour, keepSmooth, steps, carried) || carried.Project(camera))
        return nullptr;
    std::unique_ptr<ArtPath> picture(holder->NewInstance());
    if (!picture || carried.ToPath2D(picture->path))
        return nullptr;
    picture->path.flags = carried.flags & ~kPathAnyBoundsValid;
    return picture.release();
}

int PatMesh::ProjectMappedPathClipped(CameraMapping& view, bool keepSmooth, int steps, const Path2D& contour) const
{
    Path3D carried;
    if (ParamPathTo3D(contour, keepSmooth, steps, carried))
        return 1;
    carried.DrawThroughMapping(view);
    return 0;
}

int PatMesh::ProjectMappedPathClipped(GfxPort& port, const Camera& camera, bool keepSmooth, int steps,
                                      const Path2D& contour)
{
    Path3D carried;
    if (ParamPathTo3D(contour, keepSmooth, steps, carried))
        return 1;
    const auto onPage = [&camera](const Vector3& point) { return Point2DFromPoint3D(camera.Project(point)); };
    for (int32_t knot = 0; knot < carried.knots.Count(); knot++) {
        if (carried.knots[knot]->flags & kSegNoStroke)
            continue;
        Bezier3D parts[4];
        for (const Bezier3D& part :
             std::span(parts, ClipCurveAtNear(carried.GetCurve(knot), camera.GetNear(), parts))) {
            ArtPath piece(onPage(part.p0));
            if (piece.path.AppendNew(new BezierSegment2D(onPage(part.p1), onPage(part.p2), onPage(part.p3))))
                return 1;
            if (const int answer = piece.OutlineContour(port))
                return answer;
        }
    }
    return 0;
}
