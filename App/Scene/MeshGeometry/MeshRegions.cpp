/*
 * Finds a point well inside a face, tells which side of a surface the camera sees, and measures
 * how far a set of regions disagrees with the mesh it was made from. The search and the check
 * share one scan: a line of constant y cuts the outline and the holes, the crossings are sorted,
 * and successive pairs bound the stretches inside the face. The search flattens curves first,
 * while the check takes them as straight lines between anchors. FacingSamples evaluates the
 * surface once, in its constructor, and keeps only the results, so it describes the mesh and
 * camera as they were then.
 */
#include "App/Scene/MeshGeometry/MeshRegions.h"

#include "App/Geometry/View/Camera.h"
#include "App/Scene/Mesh/BezierPatch.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Mesh/PatchNormals.h"
#include "App/Scene/MeshGeometry/ParamSegments.h"

#include <algorithm>
#include <numeric>

namespace {

constexpr int32_t kSamplesPerPatch = 8; // in each direction
constexpr double kSamplesPerCell = kSamplesPerPatch * kSamplesPerPatch;
constexpr double kClearFacing = 0.07; // four degrees away from the silhouette
constexpr Vector3 kStraightAhead(0, 0, 1);
constexpr double kAreaRounding = 1e-3;
constexpr int kProbeLines = 7; // on which a point inside a face is sought
constexpr int kChordsPerCurve = 8;

float ParameterOf(int32_t sample)
{
    // Samples sit in the middle of their squares, off the patch's edges: sample 0 lies at 0.0625,
    // sample 7 at 0.9375, and sample 8, the first of the next patch, at 1.0625.
    return (static_cast<float>(sample) + 0.5f) / kSamplesPerPatch;
}

// In double: sums of floats are too coarse for large meshes.
double AreaOf(const Path2D& polygon)
{
    // The shoelace sum over the anchors, so a curve counts as its chord. No closing edge is added:
    // the path has to end where it starts.
    double sum = 0;
    for (int32_t i = 0; i < polygon.segments.Count(); i++)
        sum += Cross(polygon.GetAnchor(i + 1), polygon.GetAnchor(i));
    return std::fabs(sum) / 2;
}

void AddCrossings(const Path2D& polygon, float level, std::vector<double>& crossings)
{
    if (level < polygon.GetBounds().y0 || level > polygon.GetBounds().y1)
        return;
    Point2D from = polygon.start;
    for (const Segment2D* segment : polygon.segments) {
        const Point2D& to = segment->GetEndPoint();
        // An anchor exactly on the level counts as below it. So a closed polygon gives an even
        // number of crossings, an edge along the level gives none, and the division is never by
        // zero. From (0, 0) to (2, 4), level 1 is crossed a quarter of the way, at x = 0.5.
        if ((from.y > level) != (to.y > level))
            crossings.push_back(Interpolate(from, to, (level - from.y) / (to.y - from.y)).x);
        from = to;
    }
}

void AppendPolygon(const Path2D& contour, PtrListOfPath2D& polygons)
{
    // Flatten changes the path in place, so it works on a copy and the face stays as it is.
    Path2D* const polygon = contour.Clone();
    polygons.Append(polygon);
    polygon->Flatten(kChordsPerCurve);
}

// 0 unless it is more than wanted.
double ClearanceOf(const Point2D& point, const PtrListOfPath2D& polygons, double wanted)
{
    double least = HUGE_VAL;
    for (const Path2D* polygon : polygons) {
        for (int32_t i = 0; i < polygon->segments.Count(); i++) {
            const Point2D away =
                ParamSegment{polygon->GetAnchor(i), polygon->GetAnchor(i + 1)}.ClosestTo(point) - point;
            least = std::min(least, Dot(away, away));
            // Squares are compared to save the root. One edge that is too close settles the
            // matter, so poor candidates are given up early.
            if (least <= wanted * wanted)
                return 0;
        }
    }
    return std::sqrt(least);
}

// 0 close to the silhouette.
uint8_t ClearFacingOf(const Vector3& normal, const Vector3& sight)
{
    constexpr double kLeastSquared = kClearFacing * kClearFacing;
    const double towards = Dot(normal, sight);
    // The cosine is compared squared, without roots. A zero normal, as at a collapsed edge, makes
    // both sides 0 and so counts as unclear.
    if (towards * towards <= kLeastSquared * Dot(normal, normal) * Dot(sight, sight))
        return 0;
    return towards < 0 ? kRegionFront : kRegionBack;
}

} // namespace

InnerCircle InnerCircleOf(const FaceRecord& face)
{
    PtrListOfPath2D polygons;
    AppendPolygon(*face.outline, polygons);
    for (const Path2D* hole : face.holes)
        AppendPolygon(*hole, polygons);

    InnerCircle best{face.outline->start};
    std::vector<double> crossings;
    for (int line = 0; line < kProbeLines; line++) {
        const Rect2D& bounds = polygons[0]->GetBounds();
        // The lines run through the middles of seven equal strips: for bounds from 0 to 7 the
        // levels are 0.5, 1.5 and so on up to 6.5.
        const float level = std::lerp(bounds.y0, bounds.y1, (static_cast<float>(line) + 0.5f) / kProbeLines);
        crossings.clear();
        for (const Path2D* polygon : polygons)
            AddCrossings(*polygon, level, crossings);
        std::ranges::sort(crossings);
        // Crossings 0 and 1 bound the first stretch inside the face, 2 and 3 the next. Those of
        // the holes are among them, so the stretches leave the holes out.
        for (std::size_t i = 1; i < crossings.size(); i += 2) {
            const Point2D middle(static_cast<float>(std::midpoint(crossings[i - 1], crossings[i])), level);
            if (const double clearance = ClearanceOf(middle, polygons, best.radius); clearance > best.radius)
                best = {middle, clearance};
        }
    }
    return best;
}

double FacingAt(const PatMesh& mesh, const Camera& camera, const Point2D& parameters)
{
    return FacingAt(*mesh.PatchSlotAtParam(parameters), camera, parameters);
}

double FacingAt(const BezierPatch& patch, const Camera& camera, const Point2D& parameters)
{
    const Point2D local = parameters - patch.paramOrigin;
    return FacingAt(patch.NormalAt(local.x, local.y), camera, patch.PointAt(parameters));
}

double FacingAt(const Vector3& normal, const Camera& camera, const Vector3& point)
{
    // The eye is at the origin of view space, so in perspective the point itself is the line of
    // sight.
    const Vector3& sight = camera.IsPerspective() ? point : kStraightAhead;
    const double lengths = normal.Length() * sight.Length();
    return lengths > 0 ? Dot(normal, sight) / lengths : 0;
}

FacingSamples::FacingSamples(const PatMesh& mesh, const Camera& camera)
    : columns(mesh.columns * kSamplesPerPatch),
      rows(mesh.rows * kSamplesPerPatch),
      facings(static_cast<std::size_t>(columns) * rows)
{
    for (int32_t slot = 0; slot < mesh.patchCount; slot++) {
        const BezierPatch& patch = *mesh.PatchSlot(slot);
        // The patch's first sample in the grid, which runs row by row across the whole mesh. With
        // 3 columns of patches a row has 24 samples, and slot 4, in patch row 1 and column 1,
        // starts at 1 * 8 * 24 + 8 = 200.
        uint8_t* const ofPatch = &facings[static_cast<std::size_t>(slot / mesh.columns) * kSamplesPerPatch * columns +
                                          slot % mesh.columns * kSamplesPerPatch];
        for (int32_t column = 0; column < kSamplesPerPatch; column++) {
            const PatchNormals normals(patch, ParameterOf(column));
            for (int32_t row = 0; row < kSamplesPerPatch; row++) {
                const double t = ParameterOf(row);
                ofPatch[row * columns + column] =
                    ClearFacingOf(normals.At(t), camera.IsPerspective() ? normals.PointAt(t) : kStraightAhead);
            }
        }
    }
}

double FacingSamples::FlawOf(const FaceRecordList& regions) const
{
    // Each patch has area 1 in the parameters. The area shows slivers that slip between the
    // samples; the samples show a gap and an overlap that cancel out in the area.
    double uncovered = static_cast<double>(columns) * rows / kSamplesPerCell;
    for (const FaceRecord* region : regions) {
        uncovered -= AreaOf(*region->outline);
        for (const Path2D* hole : region->holes)
            uncovered += AreaOf(*hole);
    }
    int32_t wrong = 0;
    for (int32_t row = 0; row < rows; row++)
        wrong += CountWrongInRow(row, regions);
    return (std::fabs(uncovered) > kAreaRounding ? std::fabs(uncovered) : 0) + wrong / kSamplesPerCell;
}

int32_t FacingSamples::CountWrongInRow(int32_t row, const FaceRecordList& regions) const
{
    std::vector<uint32_t> covering(static_cast<std::size_t>(columns)); // the sum of the regions' facings
    std::vector<double> crossings;
    for (const FaceRecord* region : regions) {
        crossings.clear();
        AddCrossings(*region->outline, ParameterOf(row), crossings);
        for (const Path2D* hole : region->holes)
            AddCrossings(*hole, ParameterOf(row), crossings);
        std::ranges::sort(crossings);
        const auto firstSampleFrom = [this](double u) {
            // The first column whose sample lies at u or beyond: (column + 0.5) / 8 >= u. A
            // stretch from 0.5 to 1 gives 4 and 8, so columns 4 to 7 are covered, and a neighbour
            // that starts at 1 goes on with 8. The clamp keeps outlines that leave the mesh within
            // the row.
            return static_cast<std::size_t>(std::clamp<double>(std::ceil(u * kSamplesPerPatch - 0.5), 0, columns));
        };
        for (std::size_t i = 1; i < crossings.size(); i += 2)
            for (std::size_t column = firstSampleFrom(crossings[i - 1]); column < firstSampleFrom(crossings[i]);
                 column++)
                covering[column] += FacingOf(*region);
    }

    int32_t wrong = 0;
    for (std::size_t column = 0; column < covering.size(); column++) {
        const uint32_t facing = facings[static_cast<std::size_t>(row) * covering.size() + column];
        // A gap leaves the sum at 0 and a second region on the same side doubles it, so neither
        // equals the one flag expected. Samples near a silhouette hold 0 and accept anything.
        wrong += facing && covering[column] != facing;
    }
    return wrong;
}
