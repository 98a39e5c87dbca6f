#include "App/Render/Mesh/MeshShading.h"

#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/Saturate.h"
#include "App/Render/Mesh/MeshProgress.h"
#include "App/Render/Mesh/ShadedMappedArt.h"
#include "App/Render/RenderJob.h"
#include "App/Render/RenderPreferences.h"
#include "App/Render/Shading/Grid.h"
#include "App/Render/Shading/ShadeContext.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Mesh/PatchNormals.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace {

constexpr double kPlainSamples = 500; // in a grid for the plainest shading
constexpr int32_t kFewestNodes = 2;   // along either side of it
constexpr int32_t kRowsPerSpin = 5;
constexpr float kOffLevel = 0.001f; // levels are whole numbers, and no node may lie on one
constexpr int kStripeSamplesPerPatch = 20;
constexpr float kLeastReach = 0.5f / kStripeSamplesPerPatch; // of a stripe under the next ones, in patches

int32_t StepsOf(const PatMesh& mesh, const RenderJob& job)
{
    if (job.Has(kRenderDraftSteps))
        return std::max(GetRenderPreferences().draftSteps, 1);
    return CountShadingSteps(job.shading, mesh.attrIndex);
}

// The shade values of one side of a mesh in view space. Points of one u are quickest to get one after the other.
class ShadeSampler {
public:
    ShadeSampler(const PatMesh& mesh, const ShadeContext& shading, int side)
        : mesh(mesh),
          shading(shading),
          isBack(side == 1),
          hasHighlight(shading.ShaderOf(mesh.attrIndex) == kShadePhong)
    {
    }

    float ShadeValueAt(const Point2D& parameters); // from 0 to kShadeRange

private:
    const PatMesh& mesh;
    const ShadeContext& shading;
    const bool isBack;
    const bool hasHighlight;

    const BezierPatch* lastPatch = nullptr;
    float lastU = 0;
    std::optional<PatchNormals> normals; // of these two
};

float ShadeSampler::ShadeValueAt(const Point2D& parameters)
{
    const BezierPatch* const patch = mesh.PatchSlotAtParam(parameters);
    const Point2D local = parameters - patch->paramOrigin;
    if (patch != lastPatch || parameters.x != lastU) {
        normals.emplace(*patch, std::clamp(local.x, 0.0f, 1.0f));
        lastPatch = patch;
        lastU = parameters.x;
    }
    const Vector3 front = normals->At(std::clamp(local.y, 0.0f, 1.0f));
    const Vector3 normal = Normalized(isBack ? -front : front);
    return shading.ColorAtPatch(mesh.attrIndex, normal, hasHighlight ? ReflectVector({0, 0, 1}, normal) : Vector3());
}

// The range of the values of some nodes.
struct ValueRange {
    void Add(float value)
    {
        lowest = std::min(lowest, std::max(value, 0.0f));
        highest = std::max(highest, std::min<float>(value, kShadeRange));
    }
    bool Holds(float value) const { return lowest <= value && value <= highest; }

    float lowest = kShadeRange;
    float highest = 0;
};

// Makes the bands of one side.
class BandMaker {
public:
    BandMaker(const PatMesh& mesh, const RenderJob& job, int side);

    std::unique_ptr<ArtGroup> MakeBands();

private:
    Grid NewGrid() const;
    void Sample(Grid& grid);
    void ShadeLevels();
    void AppendLargestFirst(ArtList& paths);

    struct Stripe {
        float from, to; // along the axis
        int32_t band;
    };
    std::vector<Stripe> FindStripes(int axis);
    void ShadeStripes(int axis);
    void AddShadeStripe(int axis, const Stripe& stripe);

    ArtPath& AppendRectangle(const Rect2D& rect, float level);

    const PatMesh& mesh;
    const RenderJob& job;
    ShadeContext& shading;
    ShadeSampler sampler;
    const int32_t steps;
    std::unique_ptr<ArtGroup> bands = std::make_unique<ArtGroup>();
};

BandMaker::BandMaker(const PatMesh& mesh, const RenderJob& job, int side)
    : mesh(mesh),
      job(job),
      shading(job.shading),
      sampler(mesh, job.shading, side),
      steps(StepsOf(mesh, job))
{
    shading.ComputeRamp(mesh.attrIndex, steps);
}

std::unique_ptr<ArtGroup> BandMaker::MakeBands()
{
    if (mesh.flags & kSurfaceStraightAlongV)
        ShadeStripes(0);
    else if (mesh.PatchSlot(0)->flags & kPatchStraightU)
        ShadeStripes(1);
    else
        ShadeLevels();
    return std::move(bands);
}

ArtPath& BandMaker::AppendRectangle(const Rect2D& rect, float level)
{
    ArtPath* const art = new ArtPath(rect.MinCorner());
    for (const Point2D& corner :
         {Point2D(rect.x0, rect.y1), rect.MaxCorner(), Point2D(rect.x1, rect.y0), rect.MinCorner()})
        AppendStraightSegment(art->path, corner);
    art->path.flags |= kPathClosed;
    art->shadeLevel = level;
    art->attrIndex = job.attributes.AddForColor(shading.ShadeColorDefault(level));
    art->SetFlags(kArtFilled | kArtShading);
    bands->AppendChild(art);
    return *art;
}

// --- Levels of a grid

Grid BandMaker::NewGrid() const
{
    const bool isFine = GetRenderPreferences().prefFineShading;
    const double factor = shading.ShaderOf(mesh.attrIndex) == kShadePhong ? (isFine ? 3 : 1.5) : (isFine ? 1.5 : 1);
    const double aspect = static_cast<double>(mesh.extentV) / mesh.extentU;
    const int32_t alongU = std::max(SaturatingInt(factor * std::sqrt(kPlainSamples / aspect)), kFewestNodes);
    Grid grid(alongU, std::max(SaturatingInt(alongU * factor * aspect), kFewestNodes));
    grid.SetExtent(mesh.GetMapExtent());
    return grid;
}

// Both sides of a seam get the same values, so that the bands meet there.
void BandMaker::Sample(Grid& grid)
{
    const int32_t lastRow = grid.Rows() - 1, lastColumn = grid.Columns() - 1;
    const int32_t firstRow = mesh.IsClosedInU() ? lastRow : 0, firstColumn = mesh.IsClosedInV() ? lastColumn : 0;
    for (int32_t row = 0; row <= lastRow; row++) {
        for (int32_t column = 0; column <= lastColumn; column++) {
            const float value =
                sampler.ShadeValueAt(grid.CellPoint(row ? row : firstRow, column ? column : firstColumn));
            grid.At(row, column) = value == std::trunc(value) ? value + kOffLevel : value;
        }
        if (row % kRowsPerSpin == 0)
            userInterface->SpinBusyCursor();
    }
}

void BandMaker::ShadeLevels()
{
    Grid grid = NewGrid();
    Sample(grid);
    grid.Smooth(mesh.IsClosedInU(), mesh.IsClosedInV());
    ValueRange all, border;
    for (int32_t row = 0; row < grid.Rows(); row++) {
        for (int32_t column = 0; column < grid.Columns(); column++) {
            const float value = std::as_const(grid).At(row, column);
            all.Add(value);
            if (row == 0 || column == 0 || row == grid.Rows() - 1 || column == grid.Columns() - 1)
                border.Add(value);
        }
    }

    // The background shows where the border is brightest; what is brighter still lies in closed contours.
    float background = std::trunc(grid.At(0, 0));
    ArtList paths;
    for (int32_t band = shading.FindRampIndex(all.lowest); band <= shading.FindRampIndex(all.highest); band++) {
        ClipProgress.CountStep(1);
        PollRenderCancel();
        const float level = shading.RampValueAt(band);
        if (grid.MakeArt(job.attributes, level, paths, shading.ShadeColorDefault(level)) && border.Holds(level))
            background = level;
    }
    AppendRectangle({Point2D(), mesh.GetMapExtent()}, background).SetFlags(kArtTakesRegion);
    AppendLargestFirst(paths);
}

// Levels never cross, so each path then comes before those that lie in it.
void BandMaker::AppendLargestFirst(ArtList& paths)
{
    std::vector<std::pair<double, ArtPath*>> byArea;
    for (Art* art : paths)
        byArea.emplace_back(static_cast<ArtPath*>(art)->path.Area(), static_cast<ArtPath*>(art));
    std::ranges::stable_sort(byArea, {}, [](const auto& entry) { return entry.first; });
    paths.Clear();
    for (auto entry = byArea.rbegin(); entry != byArea.rend(); ++entry) {
        entry->second->SetFlags(kArtShading);
        bands->AppendChild(entry->second);
    }
}

// --- Stripes

// The shade changes along that axis only.
std::vector<BandMaker::Stripe> BandMaker::FindStripes(int axis)
{
    const float extent = mesh.GetMapExtent()[axis];
    const auto placeOf = [](int32_t sample) { return static_cast<double>(sample) / kStripeSamplesPerPatch; };
    const auto valueOf = [&](int32_t sample) {
        Point2D parameters = mesh.GetMapExtent() * 0.5;
        parameters[axis] = static_cast<float>(placeOf(sample));
        return sampler.ShadeValueAt(parameters);
    };

    std::vector<Stripe> stripes;
    float from = 0, before = valueOf(0);
    int32_t band = shading.FindRampIndex(before);
    const auto endAt = [&](float to) {
        if (to > from)
            stripes.push_back({std::exchange(from, to), to, band});
    };
    for (int32_t sample = 1; placeOf(sample) <= extent; sample++) {
        const float value = valueOf(sample);
        for (const int32_t goal = shading.FindRampIndex(value); band != goal; band += goal > band ? 1 : -1) {
            const double boundary = shading.RampValueAt(goal > band ? band : band - 1);
            endAt(static_cast<float>(
                std::lerp(placeOf(sample - 1), placeOf(sample), (boundary - before) / (value - before))));
        }
        before = value;
    }
    endAt(extent);
    return stripes;
}

// Each reaches under the next one, to where that ends, and further where that is narrow. If they only met, what lies
// behind the mesh would show between them wherever edges are smoothed.
void BandMaker::ShadeStripes(int axis)
{
    std::vector<Stripe> stripes = FindStripes(axis);
    const float extent = mesh.GetMapExtent()[axis];
    for (std::size_t i = 0; i + 1 < stripes.size(); i++)
        stripes[i].to = std::max(stripes[i + 1].to, std::min(stripes[i].to + kLeastReach, extent));
    for (const Stripe& stripe : stripes)
        AddShadeStripe(axis, stripe);
    userInterface->ProgressAdd(steps);
}

void BandMaker::AddShadeStripe(int axis, const Stripe& stripe)
{
    Point2D start, end = mesh.GetMapExtent();
    start[axis] = stripe.from;
    end[axis] = stripe.to;
    ArtPath& art = AppendRectangle({start, end}, shading.RampValueAt(stripe.band));
    art.SetFlags(kArtNoRefit);
    art.path.flags |= kPathRect;
}

} // namespace

int32_t CountShadingSteps(const ShadeContext& shading, int32_t attrIndex)
{
    const int32_t named = shading.BlendStepsOf(attrIndex);
    const int32_t steps = std::max(named < 1 ? DefaultBlendSteps : named, 1);
    return shading.ShaderOf(attrIndex) == kShadePhong ? 2 * steps : steps; // half are for the highlight
}

void ShadeIntoArt(PatMesh& mesh, const RenderJob& job, int side)
{
    const bool isUniform = job.shading.IsUniformColor(mesh.attrIndex);
    const bool shadesArt = job.Has(kRenderDropListB) && mesh.artB[0];
    if (isUniform && !shadesArt)
        return;
    std::unique_ptr<ArtGroup> bands = BandMaker(mesh, job, side).MakeBands();
    if (shadesArt)
        ShadeMappedArtInRuns(mesh, *bands, job, side);
    if (!isUniform && !bands->children.IsEmpty()) {
        if (bands->children.Count() > 1) // the lowest is cut as those on it are, or it would reach beyond them
            bands->children[0]->ClearFlags(kArtTakesRegion);
        mesh.PrependArtA(bands.release(), side);
    }
}
