#include "App/Render/Flat/Footing.h"

#include "App/Geometry/View/Camera.h"
#include "App/Render/Flat/FlatCuts.h"
#include "App/Render/RenderJob.h"
#include "App/Render/Shading/ShadeContext.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <algorithm>
#include <optional>

namespace {

// The half of its lines that shows on the face itself, in points of the page.
double InnerHalfOfLine(const FlatSurface& face, const ShadeContext& shading)
{
    constexpr double kThinnest = 0.5; // of a hairline, in a view at 100 %
    if (face.attrIndex < 0)           // it stands for placed art
        return 0;
    const PaintAttribute& paint = shading.AttributeAt(face.attrIndex);
    return paint.strokeColor.kind == kColorNone ? 0 : std::max(kThinnest, paint.lineWidth / 2.0);
}

// The corners, and points along the curves.
std::vector<Vector3> PointsAround(const FlatSurface& face)
{
    if (face.GetType() == kTypePolygon3D) {
        const std::span<const Vector3> vertices = static_cast<const Polygon3D&>(face).Vertices();
        return {vertices.begin(), vertices.end()};
    }
    constexpr int kSamplesOfCurve = 8;
    const Path3D& outline = static_cast<const Region3D&>(face).outline;
    std::vector<Vector3> points;
    for (int32_t i = 0; i < outline.knots.Count(); i++) {
        const int samples = outline.knots[i]->IsCurve() ? kSamplesOfCurve : 1;
        for (int sample = 1; sample <= samples; sample++)
            points.push_back(outline.knots[i]->Lerp(outline.GetAnchor(i), static_cast<double>(sample) / samples));
    }
    return points;
}

struct Stretch {
    Vector3 from, to;
};

// Where a closed chain of points reaches through the plane: from the first to the last crossing along the direction.
std::optional<Stretch> StretchIn(const Plane& plane, const std::vector<Vector3>& points, const Vector3& along)
{
    constexpr double kInPlane = 0.02; // what reaches no further only touches it
    double lowest = 0, highest = 0;
    std::vector<Vector3> crossings;
    for (Vector3 from = points.back(); const Vector3& to : points) {
        const double start = plane.SignedDistance(from), end = plane.SignedDistance(to);
        lowest = std::min(lowest, end);
        highest = std::max(highest, end);
        if ((start < 0) != (end < 0))
            crossings.push_back(Interpolate(from, to, start / (start - end)));
        from = to;
    }
    if (lowest > -kInPlane || highest < kInPlane)
        return std::nullopt;
    const auto [first, last] =
        std::ranges::minmax_element(crossings, {}, [&along](const Vector3& point) { return Dot(point, along); });
    return Stretch{*first, *last};
}

// Where a face meets a ground into which it reaches.
struct Meeting {
    Plane ground; // its front is towards the eye
    Vector3 along;
    Stretch ofFace, ofGround;
};

std::optional<Meeting> MeetingOf(const FlatSurface& face, const std::vector<Vector3>& points, const FlatSurface& ground,
                                 const Camera& camera)
{
    const std::vector<Vector3> groundPoints = PointsAround(ground);
    if (points.empty() || groundPoints.empty())
        return std::nullopt;
    const Vector3 up = ground.GetNormal(), normal = face.GetNormal(), along = Normalized(Cross(normal, up));
    const Plane plane(FacesAway(camera, up, groundPoints[0]) ? -up : up, groundPoints[0]);
    const std::optional<Stretch> ofFace = StretchIn(plane, points, along);
    const std::optional<Stretch> ofGround =
        ofFace ? StretchIn(Plane(normal, points[0]), groundPoints, along) : std::nullopt;
    if (!ofGround || Dot(ofFace->to, along) <= Dot(ofGround->from, along) ||
        Dot(ofGround->to, along) <= Dot(ofFace->from, along))
        return std::nullopt;
    return Meeting{plane, along, *ofFace, *ofGround};
}

// Whether the part of the face behind the ground is narrower than that on the page, and than the part in front.
bool ReachesInByLessThan(double line, const Meeting& meeting, const std::vector<Vector3>& points, const Camera& camera)
{
    const Vector3 from = camera.Project(meeting.ofFace.from), way = camera.Project(meeting.ofFace.to) - from;
    const Plane edge(Normalized(Vector3(way.y, -way.x, 0)), from);
    double below = 0, above = 0;
    for (const Vector3& point : points) {
        double& farthest = meeting.ground.IsBehind(point) ? below : above;
        farthest = std::max(farthest, edge.AbsDot(camera.Project(point)));
    }
    return below < std::min(line, above);
}

std::optional<Meeting> FindFooting(const FlatSurface& face, const FlatSurface& ground, const RenderJob& job)
{
    const double line = InnerHalfOfLine(face, job.shading);
    if (!(line > 0) || HidesNothing(ground, job.shading) ||
        face.GetBounds().ClassifyCameraDepth(job.camera) != kDepthVisible)
        return std::nullopt;
    const std::vector<Vector3> points = PointsAround(face);
    const std::optional<Meeting> meeting = MeetingOf(face, points, ground, job.camera);
    return meeting && ReachesInByLessThan(line, *meeting, points, job.camera) ? meeting : std::nullopt;
}

// Beside the ground the face goes on.
std::vector<PlanarItem> PartsOutside(const PlanarRenderItem& item, const Meeting& meeting)
{
    constexpr double kMargin = 0.5; // where both end together
    const Vector3 normal = item.outline->ComputeNormal(), margin = meeting.along * kMargin;
    const Vector3 from = meeting.ofGround.from - margin, to = meeting.ofGround.to + margin;
    const Vector3 down = Normalized(normal * Dot(normal, meeting.ground.normal) - meeting.ground.normal) *
                         (item.bounds.max - item.bounds.min).Length();
    FlatCuts cuts(item);
    cuts.AddContour({from, to, to + down, from + down});
    return cuts.Pieces(kPlanarDifference, Cuts::kShown);
}

} // namespace

bool AreStanding(const FlatSurface& a, const FlatSurface& b, const RenderJob& job)
{
    return FindFooting(a, b, job) || FindFooting(b, a, job);
}

std::vector<PlanarItem> StandingParts(const PlanarRenderItem& item, const FlatSurface& face, const RenderJob& job)
{
    std::vector<PlanarItem> parts;
    if (!(InnerHalfOfLine(face, job.shading) > 0))
        return parts;
    for (const CutterList* list : {&job.cutters.polygons, &job.cutters.regions})
        for (const Cutter& cutter : *list) {
            if (!cutter.bounds.Overlaps(item.bounds) || cutter.surface->owner == face.owner)
                continue;
            const auto footing = FindFooting(face, static_cast<const FlatSurface&>(*cutter.surface), job);
            if (!footing)
                continue;
            if (parts.empty())
                parts.emplace_back(item.Clone());
            parts = SplitEach(std::move(parts),
                              [&footing](const PlanarRenderItem& part) { return PartsOutside(part, *footing); });
        }
    return parts;
}
