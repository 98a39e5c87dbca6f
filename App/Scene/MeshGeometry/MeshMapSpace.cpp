/*
 * Converts between the parameters of a mesh and flat artwork whose distances follow the surface,
 * and builds a preview of guides in that flat space. An Unrolling measures the mesh once, into one
 * ruler for each axis; mapping through it gives artwork, and mapping through its Inverse gives
 * parameters. Uniform mode needs no measuring and only scales. Art comes back to its place only if
 * both directions use the same mode and matrix.
 */
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/PointMapping.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Scene/Mesh/BezierPatch.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"
#include "App/Scene/MeshGeometry/Ruler.h"
#include "App/Scene/ModelMatrixGuard.h"
#include "App/Scene/ScenePreferences.h"
#include "App/System/Failure.h"

#include <algorithm>
#include <memory>

namespace {

constexpr float kUnitsPerPatch = 100; // of uniform mapping
constexpr float kMiddle = 0.5f;
constexpr int kWidthSamples = 10; // in each row
constexpr int kPiecesPerPatch = 10;
constexpr double kUnseen = 0.07; // in points, of the distance from a segment's way
// Bounds the recursion: one segment becomes at most 2^10 = 1024 pieces, even if it still counts as
// bent.
constexpr int kMostHalvings = 10;
constexpr uint32_t kGuideFlags = kArtGuide | kArtPathArt | kArtStroked;

// --- Measuring

// Of the first column; those of a revolved mesh are all alike.
double WidestRow(const PatMesh& mesh, const Matrix4* matrix)
{
    // A row can be wider at one height than at another, so several heights are measured in each,
    // and the largest length serves for the whole mesh.
    double widest = 0;
    for (int32_t row = 0; row < mesh.rows; row++)
        for (int i = 0; i < kWidthSamples; i++)
            widest = std::max(
                widest, mesh.PatchSlotClamped(0, row)->IsoLengthV(row + static_cast<float>(i) / kWidthSamples, matrix));
    return widest;
}

// From the parameters of a mesh to artwork in which distances are those on the surface.
class Unrolling final : public PointMapping {
public:
    // Without `hasPaces`, each row and column is entered with its length and a default Pace.
    Unrolling(const PatMesh& mesh, MapMode mode, const Matrix4* matrix, bool hasPaces = true);

    Point2D Map(const Point2D& point) override
    {
        userInterface->SpinBusyCursor();
        return ToArt(point);
    }
    Point2D MapBack(const Point2D& point) override
    {
        userInterface->SpinBusyCursor();
        return ToParameters(point);
    }
    // The axes are independent: x goes through `across` alone and y through `up` alone, so each
    // can be even or not by itself.
    bool BendsAlong(int axis) const override { return !(axis == 0 ? across : up).IsEven(); }

    Point2D ToArt(const Point2D& point) const { return {across.ToArt(point.x), up.ToArt(point.y)}; }
    Point2D ToParameters(const Point2D& point) const { return {across.ToParameter(point.x), up.ToParameter(point.y)}; }
    bool HasPaces() const { return up.HasPaces() || across.HasPaces(); }

    Ruler across;
    Ruler up;
};

Unrolling::Unrolling(const PatMesh& mesh, MapMode mode, const Matrix4* matrix, bool hasPaces)
{
    if (mesh.Patches().empty())
        return;
    const auto paceOf = [hasPaces](const Bezier3D& curve) { return hasPaces ? Pace(curve) : Pace(); };
    // Rows are measured along the middle of the first column, and columns, further down, along the
    // middle of the first row. Elsewhere on the surface, distances may differ from those in the
    // artwork.
    for (int32_t row = 0; row < mesh.rows; row++) {
        const BezierPatch& patch = *mesh.PatchSlotClamped(0, row);
        up.Add(patch.IsoLengthU(kMiddle, matrix), paceOf(patch.IsoCurveU(kMiddle, matrix)));
    }
    // One width stands for the row here, so `across` gets a single entry and no pace from a curve.
    if (mode == kMapRowLength) {
        across.Add(WidestRow(mesh, matrix));
        return;
    }
    for (int32_t column = 0; column < mesh.columns; column++) {
        const BezierPatch& patch = *mesh.PatchSlotClamped(column, 0);
        across.Add(patch.IsoLengthV(kMiddle, matrix), paceOf(patch.IsoCurveV(kMiddle, matrix)));
    }
}

// Swaps the two directions of a mapping, so that MapPointsAll can also run backwards. It holds
// only a reference; the mapping must outlive it.
class Inverse final : public PointMapping {
public:
    explicit Inverse(PointMapping& mapping) : mapping(mapping) {}

    Point2D Map(const Point2D& point) override { return mapping.MapBack(point); }
    Point2D MapBack(const Point2D& point) override { return mapping.Map(point); }
    bool BendsAlong(int axis) const override { return mapping.BendsAlong(axis); }

private:
    PointMapping& mapping;
};

// --- Shapes

// Whether the segment leaves its way when only its points are brought to the parameters.
bool IsBent(const Point2D& start, const Segment2D& segment, const Unrolling& unrolling)
{
    // An eighth is exact in binary, so t takes just the seven values from 0.125 to 0.875, and t -
    // kStep and t + kStep below stay within 0 to 1.
    constexpr float kStep = 0.125f;
    const std::unique_ptr<Segment2D> rolled(segment.Clone());
    for (int i = 0; i < 3; i++)
        rolled->GetPoint(i) = unrolling.ToParameters(segment.GetPoint(i));
    const Point2D rolledStart = unrolling.ToParameters(start);
    for (float t = kStep; t < 1; t += kStep) {
        const Point2D off = unrolling.ToArt(rolled->PointAt(rolledStart, t)) - segment.PointAt(start, t);
        // Only the distance sideways counts; a shift along the way doesn't change the shape. Where
        // the way runs along x, an offset of (0.2, 0.05) gives 0.05 and passes, while (0.05, 0.2)
        // gives 0.2, which is above kUnseen.
        const Point2D along = segment.PointAt(start, t + kStep) - segment.PointAt(start, t - kStep);
        if (std::fabs(Cross(off, Normalized(along))) > kUnseen)
            return true;
    }
    return false;
}

// In halves, so that shapes which meet along the segment get the same points, whichever way they run.
void AppendUnbent(Path2D& path, const Segment2D& segment, const Unrolling& unrolling, int halvings = kMostHalvings)
{
    // A segment doesn't store its start, which is the end of the path so far. So the first half
    // must be appended before the second.
    const Point2D start = path.GetEndPoint();
    if (halvings == 0 || !IsBent(start, segment, unrolling)) {
        path.AppendNew(segment.Clone());
        return;
    }
    Segment2D *first, *second;
    segment.SplitHalf(start, first, second);
    const std::unique_ptr<Segment2D> firstHalf(first), secondHalf(second);
    // The first half ends at a new point in the middle of the segment, which must not pass for a
    // corner or builder point of the original.
    first->flags &= ~(kSegCorner | kSegBuilder);
    AppendUnbent(path, *first, unrolling, halvings - 1);
    AppendUnbent(path, *second, unrolling, halvings - 1);
}

void AddPointsWhereBent(Path2D& path, const Unrolling& unrolling)
{
    // Built aside, since the old segments are read while the new ones are made.
    Path2D unbent(path.start);
    for (const Segment2D* segment : path.segments)
        AppendUnbent(unbent, *segment, unrolling);
    path.TakeSegments(unbent);
}

// --- The preview. All of it is made inside a FailureTrap.

ArtPath& AppendGuide(ArtGroup& preview, const Point2D& start)
{
    ArtPath* const guide = new ArtPath(start);
    guide->SetFlags(kGuideFlags);
    preview.AppendChild(guide);
    return *guide;
}

// The lines on which that coordinate is constant.
void AppendGridLines(ArtGroup& preview, const Point2D& extent, int axis)
{
    const int linesPerPatch = ShowsInnerPatchLines() ? 3 : 1;
    // Both borders get a line: an extent of 2 with 3 lines per patch gives 7, at 0, 1/3, 2/3 and
    // so on up to 2. Dividing the whole number each time, rather than adding up thirds, puts every
    // third line exactly on a patch edge.
    for (int line = 0; line <= linesPerPatch * static_cast<int>(extent[axis]); line++) {
        Point2D from, to = extent;
        from[axis] = to[axis] = static_cast<float>(static_cast<double>(line) / linesPerPatch);
        AppendGuide(preview, from).path.AppendNew(new LineSegment2D(to));
    }
}

// Lines of constant u come in short pieces, since the rows are stretched unevenly.
void AppendContour(ArtGroup& preview, const Path2D& contour)
{
    Path2D& guide = AppendGuide(preview, contour.start).path;
    guide.flags |= contour.flags & (kRegionFront | kRegionBack);
    for (const Segment2D* segment : contour.segments) {
        const Point2D from = guide.GetEndPoint(), to = segment->GetEndPoint();
        if (from.x != to.x) {
            guide.AppendNew(segment->Clone());
            continue;
        }
        // The length is in parameters: 1.5 gives 15 pieces, of which the loop adds 14. The last is
        // added after it and ends exactly at `to`, so the contour stays joined. Below a tenth of a
        // patch the loop adds nothing and one line remains.
        const double pieces = kPiecesPerPatch * segment->Length(from);
        for (int i = 1; i < pieces; i++)
            guide.AppendNew(new LineSegment2D(Interpolate(from, to, i / pieces)));
        guide.AppendNew(new LineSegment2D(to));
    }
}

// Grid and contours are both laid down in parameters and mapped together at the end, so they stay
// in register.
std::unique_ptr<ArtGroup> MakePreview(const PatMesh& mesh, const Camera& camera, MapMode mode)
{
    auto preview = std::make_unique<ArtGroup>();
    AppendGridLines(*preview, mesh.GetMapExtent(), 1);
    AppendGridLines(*preview, mesh.GetMapExtent(), 0);

    // A copy, because its points are moved into view space and its patch flags changed, neither of
    // which may happen to the mesh itself.
    const std::unique_ptr<PatMesh> seen(mesh.CloneGeometry());
    seen->TransformPoints(camera.GetViewMatrix());
    for (BezierPatch* patch : seen->Patches())
        patch->flags &= ~kPatchCreaseEdges;
    PtrListOfPath2D contours;
    seen->BuildSilhouetteContours(camera, contours);
    for (const Path2D* contour : contours)
        AppendContour(*preview, *contour);

    // The copy's points are already transformed, hence no matrix. The bounds are taken only after
    // the mapping, to bring the lower corner of the finished art to the origin.
    seen->MapParamsToArt(preview->children, mode, nullptr);
    preview->Translate(-preview->Bounds().MinCorner(), false);
    return preview;
}

} // namespace

MapMode PatMesh::GetMapMode() const
{
    // Tested first, so this flag wins when a surface also has one of those below.
    if (flags & kSurfaceMapExtruded)
        return kMapArcLength;
    return flags & (kSurfaceStraightAlongV | kSurfaceMapRevolved) ? kMapRowLength : kMapUniform;
}

Rect2D PatMesh::GetMapFrameRect(const Matrix4& matrix, MapMode mode) const
{
    // An extent of 3 by 2 gives a frame of 300 by 200, whatever the matrix.
    if (mode == kMapUniform)
        return {Point2D(), GetMapExtent() * kUnitsPerPatch};
    const Unrolling unrolling(*this, mode, &matrix);
    return {0, 0, unrolling.across.Total(), unrolling.up.Total()};
}

void PatMesh::MapParamsToArt(ArtList& art, MapMode mode, const Matrix4* matrix) const
{
    if (mode == kMapUniform)
        return art.ScaleAll({kUnitsPerPatch, kUnitsPerPatch});
    Unrolling unrolling(*this, mode, matrix);
    art.MapPointsAll(unrolling);
}

// Takes the unrolling by value: Map and MapBack aren't const, while callers pass constants and
// temporaries.
static void RollUp(ArtList& art, Unrolling unrolling)
{
    Inverse rolling(unrolling);
    art.MapPointsAll(rolling);
}

void PatMesh::MapArtToParams(ArtList& art, MapMode mode, const Matrix4* matrix) const
{
    if (mode == kMapUniform)
        return art.ScaleAll({1 / kUnitsPerPatch, 1 / kUnitsPerPatch});
    RollUp(art, Unrolling(*this, mode, matrix));
}

// Like MapArtToParams, but paths keep their look: rolling up moves only the points of a segment,
// so bent ones are divided first. Uniform mode scales evenly and needs no added points.
void PatMesh::MapShownArtToParams(ArtList& art, MapMode mode, const Matrix4* matrix) const
{
    if (mode == kMapUniform)
        return MapArtToParams(art, mode, matrix);
    const Unrolling unrolling(*this, mode, matrix);
    const auto addPoints = [&unrolling](Art& item) {
        if (item.GetType() == kTypeArtPath) // the outline of a picture stays with it
            AddPointsWhereBent(static_cast<ArtPath&>(item).path, unrolling);
        return 0;
    };
    // All points are added before anything is rolled up, as IsBent expects segments in artwork
    // coordinates.
    for (Art* item : art)
        item->ForEachOfType(addPoints, kTypeArtPath);
    RollUp(art, unrolling);
}

bool PatMesh::HasPaces(const Matrix4& matrix) const
{
    return GetMapMode() != kMapUniform && Unrolling(*this, GetMapMode(), &matrix).HasPaces();
}

// For art laid out by lengths alone; MapArtToParams takes the paces into account as well.
void PatMesh::MapEvenArtToParams(ArtList& art, const Matrix4& matrix) const
{
    RollUp(art, Unrolling(*this, GetMapMode(), &matrix, false));
}

int PatMesh::AddMapFrameArt(Camera& camera, const Matrix4& matrix, ArtList& list, Rect2D& frame, MapMode mode)
{
    // Must come before MakePreview, which reads the view matrix from the camera.
    const ModelMatrixGuard placed(camera, matrix);
    ArtGroup* preview = nullptr;
    // When the preview fails, the append is skipped, so no null gets into the list.
    if (FailureTrap::Run([&] { preview = MakePreview(*this, camera, mode).release(); }) || list.AppendNew(preview))
        return 1;
    // These are the bounds of the whole list, so art that was in it before counts too.
    list.GetBounds(frame, false, nullptr);
    return 0;
}
