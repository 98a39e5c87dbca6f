#include "App/Render/Hidden/OcclusionTest.h"

#include "App/Geometry/View/Camera.h"
#include "App/Render/Hidden/Leeway.h"
#include "App/Render/Hidden/OverlapIndex.h"
#include "App/Render/Items/PlanarRenderItem.h"
#include "App/Scene/Objects/Object3D.h"
#include "App/Scene/Surfaces/Surface3D.h"

#include <algorithm>
#include <cmath>

namespace {

using Edge = ItemEdges::Edge;

// By how much two depths must differ to tell, in the depth units of the page.
struct Tolerance {
    float straight;
    float curved;
};
constexpr Tolerance kWithinOneObject = {0.01f, 0.1f};
constexpr Tolerance kBetweenFlatFaces = {2, 5};
constexpr float kInsideFlatFaces = 1;
constexpr float kLeastForMeshes = 7;

constexpr float kWidestProbedLens = 90; // degrees
constexpr float kProbeStep = 0.1f;      // along both edges, as a part of them
constexpr float kEndMargin = 0.01f;     // a crossing this close to the end of an edge can't be probed beyond it

// The outlines of meshes are chords, which stray further in depth the wider the lens is.
float MeshTolerance(float lensAngle)
{
    constexpr struct {
        float upToAngle;
        float perDegree;
    } kLenses[] = {{kWidestProbedLens, 0.2f}, {130, 0.4f}, {150, 0.6f}};
    for (const auto& lens : kLenses)
        if (lensAngle <= lens.upToAngle)
            return std::max(lens.perDegree * lensAngle, kLeastForMeshes);
    return lensAngle;
}

// The chords of each stray as far as its own size makes them: next to a large face, a small one needs all of it.
float ShareOfLarger(const Camera& camera, const RenderItem& a, const RenderItem& b)
{
    return static_cast<float>(std::max(Leeway(camera, a, a).share, Leeway(camera, b, b).share));
}

// How much deeper a lies than b; 0 when it is too little to tell.
float Gap(float a, float b, float tolerance)
{
    return std::fabs(a - b) > tolerance ? a - b : 0;
}

struct Crossing {
    const Edge& edge;
    float t;
    Vector3 point;
};

// Whether edge b comes from the right of edge a.
bool ComesFromRight(const Crossing& a, const Crossing& b)
{
    const auto heading = [](const Crossing& crossing) {
        return Point2DFromPoint3D(crossing.point - *crossing.edge.from);
    };
    return Cross(heading(a), heading(b)) >= 0;
}

bool Step(float& t, bool forward)
{
    if (forward ? t > 1 - kEndMargin : t < kEndMargin)
        return false;
    t = std::clamp(forward ? t + kProbeStep : t - kProbeStep, 0.0f, 1.0f);
    return true;
}

// Beside a cut, or a silhouette that a curved face shares with others of its object, depths may tell either way.
bool OutlinesTell(const ItemEdges& a, const ItemEdges& b, bool areFlat)
{
    const bool isCut = (a.item->flags | b.item->flags) & kItemCutByCurves;
    return !isCut && (areFlat || a.object != b.object);
}

// Whether a flat face has points on both sides of the plane of the other.
bool ReachesThroughPlaneOf(const RenderItem& face, const RenderItem& other)
{
    bool hasNearer = false, hasFarther = false;
    const auto& flat = static_cast<const PlanarRenderItem&>(other);
    for (int32_t i = 0; i <= face.outline->knots.Count(); i++) {
        const Vector3& anchor = face.outline->GetAnchor(i);
        const float gap = Gap(anchor.z, flat.PlaneDepthAt(Point2DFromPoint3D(anchor)), kInsideFlatFaces);
        hasNearer |= gap < 0;
        hasFarther |= gap > 0;
    }
    return hasNearer && hasFarther;
}

class OcclusionTest {
public:
    OcclusionTest(const Camera& camera, const ItemEdges& a, const ItemEdges& b)
        : camera(camera),
          itemA(*a.item),
          itemB(*b.item),
          isOneObject(a.object == b.object),
          areFlat(itemA.Kind() == kItemPlanar && itemB.Kind() == kItemPlanar),
          outlinesTell(OutlinesTell(a, b, areFlat)),
          mayInterlace(!areFlat || (ReachesThroughPlaneOf(itemA, itemB) && ReachesThroughPlaneOf(itemB, itemA))),
          meshTolerance(MeshTolerance(camera.GetPerspectiveAngle()) * ShareOfLarger(camera, itemA, itemB)),
          tolerance(isOneObject ? kWithinOneObject
                    : areFlat   ? kBetweenFlatFaces
                                : Tolerance{meshTolerance, meshTolerance})
    {
    }

    void Compare(const ItemEdges::Outline& a, const ItemEdges::Outline& b);
    Occlusion Answer() const;

private:
    bool IsDecided() const { return outlinesTell ? !mayInterlace && widestGap != 0 : haveCrossed; }
    void Compare(const Edge& a, const Edge& b);
    float GapAt(const Crossing& a, const Crossing& b) const;
    float Probe(const Crossing& a, const Crossing& b) const;

    const Camera& camera;
    const RenderItem& itemA;
    const RenderItem& itemB;
    const bool isOneObject;
    const bool areFlat;
    const bool outlinesTell; // which of the two is in front
    const bool mayInterlace; // one face may pass in front of the other and behind it
    const float meshTolerance;
    const Tolerance tolerance; // where outlines cross

    bool haveCrossed = false;
    float widestGap = 0;
    float widestAgainst = 0; // of the gaps that tell the opposite
};

Occlusion OcclusionTest::Answer() const
{
    if (!haveCrossed)
        return kOcclusionNoCrossing;
    if (!outlinesTell || widestGap == 0 || widestAgainst > (areFlat ? kInsideFlatFaces : meshTolerance))
        return kOcclusionUndecided;
    return widestGap > 0 ? kOcclusionABehind : kOcclusionBBehind;
}

void OcclusionTest::Compare(const ItemEdges::Outline& a, const ItemEdges::Outline& b)
{
    for (const Edge& edgeA : a.edges)
        if (ReachIntoEachOther(edgeA.box, b.box))
            for (const Edge& edgeB : b.edges)
                if (ReachIntoEachOther(edgeA.box, edgeB.box) && !IsDecided())
                    Compare(edgeA, edgeB);
}

void OcclusionTest::Compare(const Edge& a, const Edge& b)
{
    float tA, tB;
    if (!IntersectPathElemsXY(*a.from, *b.from, *a.knot, *b.knot, tA, tB))
        return;
    haveCrossed = true;
    if (!outlinesTell)
        return;
    const float gap = GapAt({a, tA, a.PointAt(tA)}, {b, tB, b.PointAt(tB)});
    if (gap * widestGap < 0)
        widestAgainst = std::max(widestAgainst, std::min(std::fabs(gap), std::fabs(widestGap)));
    if (std::fabs(gap) > std::fabs(widestGap))
        widestGap = gap;
}

float OcclusionTest::GapAt(const Crossing& a, const Crossing& b) const
{
    const bool areStraight = a.edge.IsStraight() && b.edge.IsStraight();
    const float gap = Gap(a.point.z, b.point.z, areStraight ? tolerance.straight : tolerance.curved);
    const bool probes = gap == 0 && widestGap == 0 && !isOneObject && camera.GetPerspectiveAngle() <= kWidestProbedLens;
    return probes ? Probe(a, b) : gap;
}

// The gap next to the crossing: each edge is followed a little way into the other face.
float OcclusionTest::Probe(const Crossing& a, const Crossing& b) const
{
    const bool fromRight = ComesFromRight(a, b);
    float tA = a.t;
    float tB = b.t;
    if (!Step(tA, fromRight != itemB.isReversed) || !Step(tB, fromRight == itemA.isReversed))
        return 0;

    const Point2D inside = Point2DFromPoint3D(Interpolate(a.edge.PointAt(tA), b.edge.PointAt(tB), 0.5));
    if (!itemA.outline->ContainsPoint2D(inside) || !itemB.outline->ContainsPoint2D(inside))
        return 0;
    const std::optional<float> depthA = itemA.DepthAt(camera, inside);
    const std::optional<float> depthB = depthA ? itemB.DepthAt(camera, inside) : std::nullopt;
    return depthB ? Gap(*depthA, *depthB, areFlat ? kInsideFlatFaces : meshTolerance) : 0;
}

ItemEdges::Outline EdgesOf(const Path3D& path)
{
    ItemEdges::Outline outline{Rect2D(Point2DFromPoint3D(path.start)), {}};
    outline.edges.reserve(static_cast<std::size_t>(path.knots.Count()));
    const Vector3* from = &path.start;
    for (const PathElem3D* knot : path.knots) {
        const Rect2D box(Point2DFromPoint3D(knot->ExtendMin(*from)), Point2DFromPoint3D(knot->ExtendMax(*from)));
        outline.edges.push_back({box, from, knot});
        outline.box.Union(box);
        from = &knot->GetEndPoint();
    }
    return outline;
}

// Placed art is its own source.
const BaseObject* ObjectOf(const BaseObject* source)
{
    const bool isSurface = source && source->GetTypeCategory() == kCategorySurface3D;
    return isSurface ? static_cast<const Surface3D*>(source)->owner : source;
}

} // namespace

ItemEdges::ItemEdges(const RenderItem& item) : item(&item), object(ObjectOf(item.source))
{
    outlines.push_back(EdgesOf(*item.outline));
    for (const Path3D* hole : item.holes)
        outlines.push_back(EdgesOf(*hole));
}

Occlusion RenderItemOcclusionTest(const Camera& camera, const ItemEdges& a, const ItemEdges& b)
{
    OcclusionTest test(camera, a, b);
    for (const ItemEdges::Outline& outlineA : a.outlines)
        for (const ItemEdges::Outline& outlineB : b.outlines)
            test.Compare(outlineA, outlineB);
    return test.Answer();
}
