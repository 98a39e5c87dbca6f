#include "App/Render/Hidden/CommonRegion.h"

#include "App/Art/Clip/ClipFaces.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/PathCrossing.h"
#include "App/Geometry/View/Camera.h"
#include "App/Render/DropFaces.h"
#include "App/Render/Hidden/Leeway.h"
#include "App/Render/Hidden/Necks.h"
#include "App/Render/Items/RenderItem.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"
#include "App/Scene/MeshGeometry/PollRenderCancel.h"

#include <algorithm>
#include <vector>

namespace {

constexpr int32_t kProbeFlatness = 1000;   // coarse: only points inside the result are wanted
constexpr double kNegligibleRadius = 0.02; // no more than an edge is rounded by
constexpr float kWellApart = 10;           // two depths, also in a sliver
constexpr int kSamplesOfEdge = 16;
constexpr double kFarOut = 4; // from the middle, in pages

// In radii from the middle. Several, since a ray may slip through between the facets that stand for a mesh, or meet a
// spot where two surfaces graze each other without a cut.
constexpr Point2D kProbes[] = {{0.61f, 0.17f}, {-0.43f, 0.47f}, {-0.13f, -0.63f}};

bool ReachesBeyond(const Path2D& outline, const Point2D& from, const Point2D& direction)
{
    const auto isBeyond = [&](const Point2D& point) { return Dot(point - from, direction) > kNegligibleRadius; };
    return isBeyond(outline.start) || std::ranges::any_of(outline.segments, [&isBeyond](const Segment2D* segment) {
               return isBeyond(segment->GetPoint(0)) || isBeyond(segment->GetPoint(1)) ||
                      isBeyond(segment->GetPoint(2));
           });
}

// Whether the line through two corners of the first outline, which runs clockwise, has one outline on either side.
// Sides that lie away from the other aren't tried: an outline may have thousands.
bool LiesBesideEdgeOf(const Path2D& outline, const Path2D& other)
{
    const Rect2D& place = other.GetBounds();
    for (int32_t i = 0; i < outline.segments.Count(); i++) {
        const Point2D& from = outline.GetAnchor(i);
        if (!GetSegmentBounds(*outline.segments[i], from).Intersects(place))
            continue;
        const Point2D along = UnitDirection(from, outline.GetAnchor(i + 1)), inwards(along.y, -along.x);
        if (along != Point2D() && !ReachesBeyond(other, from, inwards) && !ReachesBeyond(outline, from, -inwards))
            return true;
    }
    return false;
}

// The outline with a straight line for each stretch that passes beside the box. It encloses the same of the box.
Path2D* NewOutlineWithin(const Rect2D& box, const Path2D& outline)
{
    Path2D* const shorter = new Path2D(outline.start);
    const auto goTo = [shorter](const Point2D& point) {
        if (shorter->GetEndPoint() != point)
            shorter->AppendNew(new LineSegment2D(point));
    };
    Rect2D passed(outline.start); // since the last point that is kept
    for (int32_t i = 0; i < outline.segments.Count(); i++) {
        const Segment2D& segment = *outline.segments[i];
        const Rect2D reach = GetSegmentBounds(segment, outline.GetAnchor(i));
        Rect2D further = passed;
        further.Union(reach);
        if (!further.Intersects(box)) {
            passed = further;
            continue;
        }
        goTo(outline.GetAnchor(i));
        passed = reach;
        if (passed.Intersects(box)) {
            shorter->AppendNew(segment.Clone());
            passed = Rect2D(segment.GetEndPoint());
        }
    }
    goTo(outline.GetEndPoint());
    return shorter;
}

// What counts of a face where it is compared with another. Most of a large face lies far from a small one.
std::unique_ptr<FaceRecord> PartWithin(const Rect2D& box, const FaceRecord& face)
{
    std::unique_ptr<FaceRecord> part(new FaceRecord(NewOutlineWithin(box, *face.outline)));
    for (const Path2D* hole : face.holes)
        if (hole->GetBounds().Intersects(box))
            part->AddHole(NewOutlineWithin(box, *hole));
    return part;
}

// Where a solid passes the eye, it reaches hundreds of pages far. No depth is exact out there, so what lies on the page
// tells the order, if anything does.
void KeepWhatIsOnPage(PlanarMapFaces& faces, const Camera& camera)
{
    const Point2D middle = Point2DFromPoint3D(camera.Project({0, 0, 1}));
    const double pageSize = std::max(camera.GetViewportWidth(), camera.GetViewportHeight());
    const auto isFarOut = [&](const FaceRecord* face) {
        const Rect2D bounds = face->GetBounds();
        return std::max((bounds.MinCorner() - middle).Length(), (bounds.MaxCorner() - middle).Length()) >
               kFarOut * pageSize;
    };
    if (std::ranges::none_of(*faces, isFarOut))
        return;
    const Point2D toCorner(pageSize / 2, pageSize / 2), toSide(pageSize / 2, -pageSize / 2);
    FaceRecord page(new Path2D(middle - toCorner, middle - toSide));
    for (const Point2D& corner : {middle + toCorner, middle + toSide, middle - toCorner})
        page.outline->AppendNew(new LineSegment2D(corner));
    PlanarMapFaces onPage = PlanarMapRunFaceAndFaces(page, *faces, kPlanarIntersection, 0, kProbeFlatness);
    if (onPage && !onPage->IsEmpty())
        faces = std::move(onPage);
}

// A face may be narrower than the error of the facets. Then its outline knows best.
float DepthInOrBeside(const RenderItem& item, const Camera& camera, const Point2D& point)
{
    if (const std::optional<float> depth = item.DepthAt(camera, point))
        return *depth;
    const Path3D& outline = *item.outline;
    const auto distanceOf = [&point](const Vector3& p) { return (Point2DFromPoint3D(p) - point).Length(); };
    Vector3 closest = outline.start;
    for (int32_t i = 0; i < outline.knots.Count(); i++)
        for (int sample = 1; sample <= kSamplesOfEdge; sample++)
            closest = std::ranges::min(
                closest, outline.knots[i]->Lerp(outline.GetAnchor(i), 1.0 * sample / kSamplesOfEdge), {}, distanceOf);
    return closest.z;
}

// By how much the first item lies in front of the second.
float LeadIn(const InnerCircle& circle, const Camera& camera, const RenderItem& first, const RenderItem& second)
{
    float sum = 0, hits = 0;
    for (const Point2D& probe : kProbes) {
        const Point2D point = circle.centre + probe * circle.radius;
        const std::optional<float> firstDepth = first.DepthAt(camera, point);
        if (const std::optional<float> secondDepth = firstDepth ? second.DepthAt(camera, point) : std::nullopt) {
            sum += *secondDepth - *firstDepth;
            hits++;
        }
    }
    if (hits > 0)
        return sum / hits;
    return DepthInOrBeside(second, camera, circle.centre) - DepthInOrBeside(first, camera, circle.centre);
}

} // namespace

bool IsNegligible(const InnerCircle& part, const RenderItem& item)
{
    constexpr double kShare = 0.25;
    return part.radius <= kNegligibleRadius && part.radius < kShare * item.InnerRadius();
}

CommonRegion::CommonRegion(const Camera& camera, const RenderItem& first, const RenderItem& second)
{
    const FaceRecord &firstFace = *first.faces[0], &secondFace = *second.faces[0];
    if (LiesBesideEdgeOf(*firstFace.outline, *secondFace.outline) ||
        LiesBesideEdgeOf(*secondFace.outline, *firstFace.outline))
        return;
    PlanarMapFaces faces =
        PlanarMapRunFaceDepth(*PartWithin(secondFace.GetBounds(), firstFace),
                              *PartWithin(firstFace.GetBounds(), secondFace), kPlanarIntersection, 0, kProbeFlatness);
    if (!faces)
        return;
    KeepWhatIsOnPage(faces, camera);
    CutNecks(faces, kProbeFlatness);

    std::vector<InnerCircle> parts;
    for (const FaceRecord* face : *faces)
        if (const InnerCircle part = InnerCircleOf(*face); !IsNegligible(part, first) || !IsNegligible(part, second))
            parts.push_back(part);
    if (parts.empty())
        return;
    std::ranges::stable_sort(parts, std::greater(), &InnerCircle::radius);

    const float lead = LeadIn(parts[0], camera, first, second);
    front = lead > 0 ? kFirst : kSecond;
    const Leeway leeway(camera, first, second);
    isLevel = leeway.IsLevel(lead, first.bounds.min.z);
    isInterlaced = std::any_of(parts.begin() + 1, parts.end(), [&](const InnerCircle& part) {
        const float lead = LeadIn(part, camera, first, second);
        return (front == kFirst ? -lead : lead) > (part.radius < leeway.SliverRadius() ? kWellApart * leeway.share : 0);
    });
}

// In one run: parts that were found first and taken away then would leave slivers along the item's own outline.
PlanarMapFaces WithoutPartsBehind(const Camera& camera, const FaceRecordList& pieces, const RenderItem& item,
                                  const RenderItem& other)
{
    enum { kOfItem, kOfOther };
    const auto isOf = [](const FaceRecord& part, int32_t id) { return std::ranges::count(part.faceIds, id) > 0; };
    PlanarMapFaces parts = PlanarMapRunTwoFaceLists(pieces, other.faces, kPlanarFaces, 0, kFaceFlatness);
    if (!parts)
        return nullptr;
    DropFaces(*parts, [&](const FaceRecord& part) { return !isOf(part, kOfItem); });
    CutNecks(parts, kFaceFlatness);
    DropFaces(*parts, [&](const FaceRecord& part) {
        PollRenderCancel();
        return isOf(part, kOfOther) && LeadIn(InnerCircleOf(part), camera, item, other) < 0;
    });
    return parts;
}
