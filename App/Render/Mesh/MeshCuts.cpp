/*
 * Cuts the regions of a mesh into smaller faces, working in the parameters of the mesh. The
 * functions that cut gather lines or curves and end in CutRegions, which runs the planar map and
 * ties every new face to the region it came from. Regions must therefore outlive the faces. Helper
 * lines, which only make a region easier to handle on the page, are marked as hidden cuts; the cut
 * at a plane is marked as shown. CollectIntersectionCurves does not cut: it fills a list with the
 * curves where other surfaces meet the mesh.
 */
#include "App/Render/Mesh/MeshCuts.h"

#include "App/Art/Clip/ClipFaces.h"
#include "App/Geometry/Contour/AreaWithinCurves.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/PathCrossing.h"
#include "App/Geometry/Plane.h"
#include "App/Geometry/View/Camera.h"
#include "App/PlanarMap/PlanarMapScale.h"
#include "App/Render/DropFaces.h"
#include "App/Render/Items/RenderItem.h"
#include "App/Render/Mesh/MeshProgress.h"
#include "App/Render/RenderJob.h"
#include "App/Render/RenderPreferences.h"
#include "App/Render/Sides.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/MeshGeometry/CurveLoops.h"
#include "App/Scene/MeshGeometry/MeshIntersector.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"
#include "App/Scene/MeshGeometry/PatchSilhouette.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <optional>

namespace {

// In patches
constexpr float kCurveFitTolerance = 0.0003f;
constexpr double kLongestStretch = 0.25;
constexpr double kLongestChord = 0.06;

constexpr double kTiniestFace = 1e-6; // what is larger leaves a hole in large pictures; what is smaller is rounding

constexpr int kChordsForArea = 4;          // of a curve
constexpr double kNoticeableOverlap = 0.1; // on the page
constexpr double kErrorOfArea = 1e-4;      // of what is covered
constexpr int32_t kCutFlatness = 50;
constexpr int32_t kUnitsOfCut = 2; // of progress

// A fit is checked at the anchors only, and the cells of a straight patch are as long as the patch.
void AppendInShortChords(Path2D& line, const Point2D& to)
{
    const Point2D from = line.GetEndPoint();
    // A distance of 0.15 gives 2.5, rounded up to 3 pieces: new anchors at one and two thirds,
    // then the end itself. A distance of 0 skips the loop and still adds the last segment.
    const double pieces = std::ceil((to - from).Length() / kLongestChord);
    for (int i = 1; i < pieces; i++)
        line.AppendNew(new LineSegment2D(Interpolate(from, to, i / pieces)));
    line.AppendNew(new LineSegment2D(to));
}

// Fitting is made for contours on the page, where less than a hundredth of a point counts for nothing.
void FitFinely(Path2D& line)
{
    constexpr float kEnlarged = 64; // a power of two changes no anchor
    line.flags |= kPathWarped;
    line.Scale({kEnlarged, kEnlarged});
    // The tolerance grows with the line, from 0.0003 to 0.0192, and so still means 0.0003 of a
    // patch once the line is scaled back.
    line.RebuildByFitting(kCurveFitTolerance * kEnlarged);
    line.Scale({1 / kEnlarged, 1 / kEnlarged});
}

// Two solids are cut along their common curve, each in its own parameters, and must agree on where that is. So the
// curve is fitted in short stretches: of a long one, a fit drops what is small beside the whole.
void Refit(Path2D& curve)
{
    Path2D fitted(curve.start);
    for (int32_t next = 0; next < curve.segments.Count();) {
        Path2D stretch(fitted.GetEndPoint());
        // The length is tested before a segment is added, so each stretch takes at least one and
        // may run over: segments of 0.1 go three to a stretch, which is then 0.3 long. Only the
        // end points of the segments are read, so they count as straight.
        for (double length = 0; length < kLongestStretch && next < curve.segments.Count(); next++) {
            const Point2D& end = curve.segments[next]->GetEndPoint();
            length += (end - stretch.GetEndPoint()).Length();
            AppendInShortChords(stretch, end);
        }
        FitFinely(stretch);
        fitted.AppendPath(&stretch);
    }
    curve.TakeSegments(fitted);
    curve.flags |= kPathWarped;
}

// Holes are not deducted, and the direction of the outline does not matter. A square of 0.001 by
// 0.001 patches is about the limit.
bool IsTiny(const FaceRecord& face)
{
    return std::fabs(SignedAreaWithinCurves(*face.outline)) < kTiniestFace;
}

// Projection bends and may mirror the contour, so its direction on the page can differ from that
// in the parameters. Curves become four chords each, which makes areas taken from the polygon
// approximate.
std::unique_ptr<Path2D> PolygonOnPage(const PatMesh& mesh, const Path2D& contour, const Camera& camera)
{
    Path3D outline;
    mesh.FaceOutlineTo3D(contour, outline);
    outline.Project(camera);
    std::unique_ptr<Path2D> onPage = ContourOf(outline);
    onPage->Flatten(kChordsForArea);
    return onPage;
}

double AreaOnPage(const PatMesh& mesh, const Path2D& contour, const Camera& camera)
{
    return PolygonOnPage(mesh, contour, camera)->Area();
}

// The sum of what the outlines go around, each as often as they do, is then more than they cover.
bool OverlapsItself(const PatMesh& mesh, const FaceRecord& face, const Camera& camera)
{
    PtrListOfPath2D onPage;
    double area = 0;
    const auto add = [&](const Path2D& contour, double sign) {
        Path2D* const polygon = PolygonOnPage(mesh, contour, camera).release();
        onPage.Append(polygon);
        // The direction in the parameters is taken out of the sign, so outline and holes may run
        // either way. An outline of 100 with a hole of 10 sums to 90, or to -90 if the projection
        // mirrors the face; hence the absolute value at the end.
        area += sign * (contour.SignedArea() < 0 ? -1 : 1) * polygon->SignedArea();
    };
    add(*face.outline, 1);
    for (const Path2D* hole : face.holes)
        add(*hole, -1);
    // The list includes the polygon itself. Without a crossing, the costlier planar map run below
    // is spared.
    const auto meetsAnother = [&onPage](const Path2D* polygon) {
        return std::ranges::any_of(onPage, [polygon](const Path2D* other) { return PathsCross(*polygon, *other); });
    };
    if (std::ranges::none_of(onPage, meetsAnother))
        return false;

    double covered = 0;
    const PlanarMapFaces painted = FindPaintedFaces(onPage);
    for (const FaceRecord* part : *painted) {
        covered += part->outline->Area();
        for (const Path2D* hole : part->holes)
            covered -= hole->Area();
    }
    // With 120 gone around and 100 covered, the excess of 20 is far above the limit of 0.1. The
    // relative limit takes over where more than 1000 is covered: at 5000 it is 0.5.
    return std::fabs(area) - covered > std::max(kNoticeableOverlap, kErrorOfArea * covered);
}

// Across the whole mesh, where that parameter has that value.
void AppendLine(const PatMesh& mesh, int axis, float level, PtrListOfPath2D& lines)
{
    // For axis 0, level 2 and an extent of 4 by 3, the line runs from (2, 0) to (2, 3).
    Point2D from, to = mesh.GetMapExtent();
    from[axis] = to[axis] = level;
    Path2D* const line = new Path2D(from);
    lines.Append(line);
    line->AppendNew(new LineSegment2D(to));
    CloseIntersectionCurve(*line, mesh.GetMapExtent());
}

// Where a silhouette turns back on the page, the surface begins to hide a part of itself.
void AppendLinesThroughTurns(const PatMesh& mesh, const Path2D& contour, const Camera& camera, PtrListOfPath2D& lines)
{
    const auto onPage = [&](int32_t anchor) {
        return Point2DFromPoint3D(camera.Project(mesh.PointAtParam(contour.GetAnchor(anchor))));
    };
    Point2D previous;
    for (int32_t i = 0; i < contour.segments.Count(); i++) {
        const bool isSilhouette = !(contour.segments[i]->flags & (kSegNoStroke | kSegOnPatchBorder));
        // Other segments count as a zero vector, whose dot product is 0, so no turn is found at
        // either end of them.
        const Point2D way = isSilhouette ? onPage(i + 1) - onPage(i) : Point2D();
        // Negative means a turn by more than a right angle: (3, 0) followed by (-1, 1) gives -3.
        // The line goes through the anchor between the two segments.
        if (Dot(previous, way) < 0)
            AppendLine(mesh, 0, contour.GetAnchor(i).x, lines);
        previous = way;
    }
}

} // namespace

// Returns null if the planar map gives no result, which callers must tell apart from an empty
// list.
PlanarMapFaces CutRegions(const FaceRecordList& regions, const PtrListOfPath2D& curves, Cuts cuts)
{
    ChooseScaleForTwoFaceLists(regions, regions); // the run would keep that of whatever came before
    PlanarMapFaces faces = PlanarMapRunPatchOutline(regions, curves, kPlanarFaces, regions.Count(), kCutFlatness);
    if (!faces)
        return nullptr;
    KeepInTouch();
    AdvanceMeshProgress(kUnitsOfCut);

    DropFaces(*faces, IsTiny);
    for (FaceRecord* face : *faces) {
        // The first id of a face is the index of its region. The parent has to be set first, since
        // facing and cut marks are both taken from it.
        face->parent = regions[face->faceIds[0]];
        SetFacing(*face->outline, FacingOf(*face->parent));
        MarkCuts(*face, *face->parent, cuts);
    }
    return faces;
}

// A hole that is at least as large on the page as the outline around it, say 30 against 20, has
// come to lie outside. A line through the middle of the hole splits the ring, so that no part goes
// around the hole any more. Null means that nothing was cut.
PlanarMapFaces CutThroughOuterHoles(const PatMesh& mesh, const FaceRecordList& regions, const Camera& camera)
{
    PtrListOfPath2D lines;
    for (const FaceRecord* region : regions) {
        for (const Path2D* hole : region->holes) {
            if (AreaOnPage(mesh, *hole, camera) < AreaOnPage(mesh, *region->outline, camera))
                continue;
            AppendLine(mesh, 0, hole->GetBounds().GetCenter().x, lines);
        }
    }
    return lines.IsEmpty() ? nullptr : CutRegions(regions, lines, Cuts::kHidden);
}

PlanarMapFaces CutWhatOverlapsItself(const PatMesh& mesh, const FaceRecordList& regions, const Camera& camera)
{
    PtrListOfPath2D lines;
    for (const FaceRecord* region : regions) {
        if (!OverlapsItself(mesh, *region, camera))
            continue;
        const int32_t linesBefore = lines.Count();
        AppendLinesThroughTurns(mesh, *region->outline, camera, lines);
        for (const Path2D* hole : region->holes)
            AppendLinesThroughTurns(mesh, *hole, camera, lines);
        // No silhouette turned back, so two lines through the middle of the region's bounds
        // quarter it instead. Lines cross the whole mesh and thus also cut regions that do not
        // overlap themselves.
        if (lines.Count() == linesBefore)
            for (const int axis : {0, 1})
                AppendLine(mesh, axis, region->GetBounds().GetCenter()[axis], lines);
    }
    return lines.IsEmpty() ? nullptr : CutRegions(regions, lines, Cuts::kHidden);
}

// Changes the curves it is given: they are refitted and closed along the border before they cut.
PlanarMapFaces PartsInFrontOf(const PatMesh& mesh, const FaceRecordList& regions, const Plane& plane,
                              PtrListOfPath2D& curves)
{
    const auto isInFront = [&](const Point2D& parameters) { return !plane.IsBehind(mesh.PointAtParam(parameters)); };
    for (Path2D* curve : curves) {
        Refit(*curve);
        CloseAlongBorder(*curve, mesh.GetMapExtent(), isInFront);
    }
    PlanarMapFaces faces = CutRegions(regions, curves, Cuts::kShown);
    // The cuts follow the plane, so a face lies on one side of it and a single point inside
    // decides for the whole face.
    if (faces)
        DropFaces(*faces, [&](const FaceRecord& face) { return !isInFront(PointOfFace(face)); });
    return faces;
}

// Null tells the caller to go on with the regions as they are; an empty list says that nothing of
// them is left in front of the camera.
PlanarMapFaces CutAtNearPlane(const PatMesh& mesh, const FaceRecordList& regions, const Camera& camera)
{
    if (regions.IsEmpty() || mesh.GetBounds().ClassifyCameraDepth(camera) != kDepthCutByNear)
        return nullptr;
    const Plane plane({0, 0, 1}, {0, 0, camera.GetNear()});
    PtrListOfPath2D curves;
    MeshIntersector(mesh, curves).IntersectPlane(plane);
    // Without a curve only control points reach the plane, and all of the surface lies on one side.
    const bool isCut = !curves.IsEmpty();
    if (isCut)
        return PartsInFrontOf(mesh, regions, plane, curves);
    // With an extent of 4 by 2 the point tested is (2, 1), which speaks for the whole surface.
    return plane.IsBehind(mesh.PointAtParam(mesh.GetMapExtent() * 0.5)) ? std::make_unique<FaceRecordList>() : nullptr;
}

void CollectIntersectionCurves(PatMesh& mesh, const RenderJob& job, std::span<const Surface3D* const> grounds,
                               PtrListOfPath2D& curves)
{
    Cutters& cutters = job.cutters;
    StopWaiting(cutters.patchMeshes, mesh.owner);

    const BBox3D bounds = mesh.GetBounds();
    std::optional<MeshIntersector> intersector; // most meshes meet nothing
    int32_t crossingSurfaces = 0;
    const auto intersect = [&](const Cutter& cutter) {
        // Surfaces of the same owner, those whose bounds lie apart and the given grounds add no
        // curves. The cheap tests come first.
        if (cutter.surface->owner == mesh.owner || !cutter.bounds.Overlaps(bounds) ||
            !MustBeCut(mesh, *cutter.surface, job.shading) ||
            std::ranges::find(grounds, cutter.surface) != grounds.end())
            return;
        // Made for the first surface that passes the tests and then kept for the others. It
        // appends to `curves`, which is why the count before and after tells whether a surface
        // really crosses.
        if (!intersector)
            intersector.emplace(mesh, curves);
        const int32_t curvesBefore = curves.Count();
        Surface3D& other = *cutter.surface;
        // Whatever is neither polygon nor region is cast to a mesh unchecked, so the cutter lists
        // may hold no fourth type.
        if (other.GetType() == kTypePolygon3D)
            intersector->IntersectPolygon(static_cast<Polygon3D&>(other));
        else if (other.GetType() == kTypeRegion3D)
            intersector->IntersectRegion(static_cast<Region3D&>(other));
        else
            intersector->IntersectPatMesh(static_cast<PatMesh&>(other), job.camera,
                                          job.Has(kRenderCullBack) && !cutter.showsInside &&
                                              (other.flags & kSurfaceSingleSided) && !IsMirrored(other));
        if (curves.Count() > curvesBefore) {
            crossingSurfaces++;
            AdvanceMeshProgress(1);
            PollRenderCancel();
        }
    };
    for (const CutterList* list : {&cutters.polygons, &cutters.artQuads, &cutters.regions, &cutters.patchMeshes})
        std::ranges::for_each(*list, intersect);

    // Budget and progress grow by surfaces, not curves: two surfaces that leave five curves count
    // as 2.
    if (crossingSurfaces > 0)
        renderBudget.Extend(crossingSurfaces);
    mesh.progressUnits += crossingSurfaces;

    // The preference skips only the fitting; raw curves are bridged and closed as well. Bridging
    // looks at the whole list, so it waits until every surface has added its curves.
    if (!GetRenderPreferences().prefKeepCurvesRaw)
        for (Path2D* curve : curves)
            Refit(*curve);
    BridgeGaps(curves, mesh.GetMapExtent());
    for (Path2D* curve : curves)
        CloseIntersectionCurve(*curve, mesh.GetMapExtent());
}
