#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Art/PointMapping.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Scene/Mesh/BezierPatch.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"
#include "App/Scene/ModelMatrixGuard.h"
#include "App/Scene/ScenePreferences.h"
#include "App/System/Failure.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace {

constexpr float kUnitsPerPatch = 100; // of uniform mapping
constexpr float kMiddle = 0.5f;
constexpr int kWidthSamples = 10; // in each row
constexpr int kPiecesPerPatch = 10;
constexpr uint32_t kGuideFlags = kArtGuide | kArtPathArt | kArtStroked;

// --- Measuring

// One parameter of a mesh laid out flat: each patch has a length of its own. Beyond the ends the outer patches go on.
class Ruler {
public:
    void Add(double length) { starts.push_back(starts.back() + static_cast<float>(length)); }

    float Total() const { return starts.back(); }
    bool IsEven() const; // all patches are equally long
    float ToArt(float parameter) const;
    float ToParameter(float distance) const;

private:
    int Count() const { return static_cast<int>(starts.size()) - 1; }
    float LengthOf(int patch) const { return starts[patch + 1] - starts[patch]; }

    std::vector<float> starts = {0};
};

bool Ruler::IsEven() const
{
    for (int patch = 1; patch < Count(); patch++)
        if (!(std::fabs(LengthOf(patch) - LengthOf(patch - 1)) < kSamePoint))
            return false;
    return true;
}

float Ruler::ToArt(float parameter) const
{
    if (Count() == 0)
        return 0;
    const int patch = parameter > 0 ? static_cast<int>(std::min<float>(parameter, Count() - 1)) : 0;
    return static_cast<float>((static_cast<double>(parameter) - patch) * LengthOf(patch) + starts[patch]);
}

float Ruler::ToParameter(float distance) const
{
    if (Count() == 0)
        return 0;
    const int patch =
        static_cast<int>(std::upper_bound(starts.begin() + 1, starts.end() - 1, distance) - starts.begin()) - 1;
    const double length = LengthOf(patch);
    return static_cast<float>(patch + (length > 0 ? (static_cast<double>(distance) - starts[patch]) / length : 0));
}

// Of the first column; those of a revolved mesh are all alike.
double WidestRow(const PatMesh& mesh, const Matrix4* matrix)
{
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
    Unrolling(const PatMesh& mesh, MapMode mode, const Matrix4* matrix);

    Point2D Map(const Point2D& point) override
    {
        userInterface->SpinBusyCursor();
        return {across.ToArt(point.x), up.ToArt(point.y)};
    }
    Point2D MapBack(const Point2D& point) override
    {
        userInterface->SpinBusyCursor();
        return {across.ToParameter(point.x), up.ToParameter(point.y)};
    }
    bool BendsVertically() const override { return !up.IsEven(); }

    Ruler across;
    Ruler up;
};

Unrolling::Unrolling(const PatMesh& mesh, MapMode mode, const Matrix4* matrix)
{
    if (mesh.Patches().empty())
        return;
    for (int32_t row = 0; row < mesh.rows; row++)
        up.Add(mesh.PatchSlotClamped(0, row)->IsoLengthU(kMiddle, matrix));
    if (mode == kMapRowLength) {
        across.Add(WidestRow(mesh, matrix));
        return;
    }
    for (int32_t column = 0; column < mesh.columns; column++)
        across.Add(mesh.PatchSlotClamped(column, 0)->IsoLengthV(kMiddle, matrix));
}

class Inverse final : public PointMapping {
public:
    explicit Inverse(PointMapping& mapping) : mapping(mapping) {}

    Point2D Map(const Point2D& point) override { return mapping.MapBack(point); }
    Point2D MapBack(const Point2D& point) override { return mapping.Map(point); }
    bool BendsVertically() const override { return mapping.BendsVertically(); }

private:
    PointMapping& mapping;
};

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
        const double pieces = kPiecesPerPatch * segment->Length(from);
        for (int i = 1; i < pieces; i++)
            guide.AppendNew(new LineSegment2D(Interpolate(from, to, i / pieces)));
        guide.AppendNew(new LineSegment2D(to));
    }
}

std::unique_ptr<ArtGroup> MakePreview(const PatMesh& mesh, const Camera& camera, MapMode mode)
{
    auto preview = std::make_unique<ArtGroup>();
    AppendGridLines(*preview, mesh.GetMapExtent(), 1);
    AppendGridLines(*preview, mesh.GetMapExtent(), 0);

    const std::unique_ptr<PatMesh> seen(mesh.CloneGeometry());
    seen->TransformPoints(camera.GetViewMatrix());
    for (BezierPatch* patch : seen->Patches())
        patch->flags &= ~kPatchCreaseEdges;
    PtrListOfPath2D contours;
    seen->BuildSilhouetteContours(camera, contours);
    for (const Path2D* contour : contours)
        AppendContour(*preview, *contour);

    seen->MapParamsToArt(*preview, mode, nullptr);
    preview->Translate(-preview->Bounds().MinCorner(), false);
    return preview;
}

} // namespace

MapMode PatMesh::GetMapMode() const
{
    if (flags & kSurfaceMapExtruded)
        return kMapArcLength;
    return flags & (kSurfaceStraightAlongV | kSurfaceMapRevolved) ? kMapRowLength : kMapUniform;
}

Rect2D PatMesh::GetMapFrameRect(const Matrix4& matrix, MapMode mode) const
{
    if (mode == kMapUniform)
        return {Point2D(), GetMapExtent() * kUnitsPerPatch};
    const Unrolling unrolling(*this, mode, &matrix);
    return {0, 0, unrolling.across.Total(), unrolling.up.Total()};
}

void PatMesh::MapParamsToArt(Art& art, MapMode mode, const Matrix4* matrix) const
{
    if (mode == kMapUniform)
        return art.Scale({kUnitsPerPatch, kUnitsPerPatch});
    Unrolling unrolling(*this, mode, matrix);
    art.MapPoints(unrolling);
}

void PatMesh::MapArtToParams(Art& art, MapMode mode, const Matrix4* matrix) const
{
    if (mode == kMapUniform)
        return art.Scale({1 / kUnitsPerPatch, 1 / kUnitsPerPatch});
    Unrolling unrolling(*this, mode, matrix);
    Inverse rolling(unrolling);
    art.MapPoints(rolling);
}

int PatMesh::AddMapFrameArt(Camera& camera, const Matrix4& matrix, ArtList& list, Rect2D& frame, MapMode mode)
{
    const ModelMatrixGuard placed(camera, matrix);
    ArtGroup* preview = nullptr;
    if (FailureTrap::Run([&] { preview = MakePreview(*this, camera, mode).release(); }) || list.AppendNew(preview))
        return 1;
    list.GetBounds(frame, false, nullptr);
    return 0;
}
