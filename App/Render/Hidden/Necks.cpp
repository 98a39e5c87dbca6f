/*
 * Finds where an outline nearly touches itself and cuts the face there. NeckFinder turns the
 * outline into chords and keeps at each corner the length and area swept so far, so that the part
 * between two points is found by subtraction. Near chords are paired through an index of boxes,
 * the narrowest neck of each narrow stretch yields a slit, and CutNecks divides the faces by the
 * collected slits in a single planar map run.
 */
#include "App/Render/Hidden/Necks.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Render/Hidden/OverlapIndex.h"
#include "App/Scene/MeshGeometry/ParamSegments.h"
#include "App/Scene/MeshGeometry/PollRenderCancel.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

namespace {

// On the page
constexpr double kWidest = 0.1;
constexpr double kLeastLobe = 0.5; // the mean width of what lies on either side of the neck
constexpr double kErrorOfChords = 0.02;
constexpr double kMostChords = 64;  // of a curve, which may reach beyond all numbers
constexpr double kOnePoint = 0.001; // an outline may run along a seam and back
constexpr double kBeyond = 0.05;    // by so much a slit is longer at each end than the neck is wide

int CountChords(const Segment2D& segment, const Bezier2D& curve)
{
    if (!segment.IsCurve())
        return 1;
    const double bend = std::max(curve.SecondDerivative(0).Length(), curve.SecondDerivative(1).Length());
    // The second derivative of a cubic is linear, so its ends bound the bend, and n chords stray
    // by at most bend / (8 * n * n). A bend of 16 asks for 10, and the added 1 makes it 11. The
    // limit comes before the cast because an infinite value doesn't fit an int.
    return static_cast<int>(std::min(kMostChords, 1 + std::sqrt(bend / (8 * kErrorOfChords))));
}

double MeanWidth(double area, double perimeter)
{
    // For a long strip the perimeter is about twice its length, so this gives its width.
    return 2 * std::fabs(area) / perimeter;
}

class NeckFinder {
public:
    explicit NeckFinder(const Path2D& outline);

    void AppendSlits(PtrListOfPath2D& slits);

private:
    // From the start of the outline to a point on it.
    struct Stretch {
        Stretch To(const Point2D& next) const;

        Point2D end;
        double length = 0;
        double area = 0; // that it sweeps around the origin
    };
    struct Neck {
        double width = kWidest;
        Point2D from, to;
    };

    Neck NeckAt(int32_t chord);
    void Measure(int32_t corner, int32_t chord, Neck& neck) const;
    Rect2D ReachOf(int32_t chord) const;

    std::vector<Stretch> corners; // of the chords that stand for the outline
    std::optional<OverlapIndex> chords;
};

NeckFinder::Stretch NeckFinder::Stretch::To(const Point2D& next) const
{
    return {next, length + (next - end).Length(), area + Cross(end, next) / 2};
}

NeckFinder::NeckFinder(const Path2D& outline)
{
    corners.push_back({outline.start});
    for (int32_t i = 0; i < outline.segments.Count(); i++) {
        const Segment2D& segment = *outline.segments[i];
        const Bezier2D curve = segment.Curve(outline.GetAnchor(i));
        const int pieces = CountChords(segment, curve);
        for (int piece = 1; piece < pieces; piece++)
            corners.push_back(corners.back().To(curve.PointAt(1.0 * piece / pieces)));
        corners.push_back(corners.back().To(curve.p3));
    }
    std::vector<Rect2D> reaches;
    for (int32_t chord = 0; chord + 1 < std::ssize(corners); chord++)
        reaches.push_back(ReachOf(chord));
    chords.emplace(reaches);
}

Rect2D NeckFinder::ReachOf(int32_t chord) const
{
    Rect2D reach(corners[chord].end);
    reach.Extend(corners[chord + 1].end);
    // Two boxes, each grown by half of kWidest, overlap whenever their chords come within kWidest
    // of each other.
    reach.Inset(-kWidest / 2, -kWidest / 2);
    return reach;
}

// Between the chord and a later one.
NeckFinder::Neck NeckFinder::NeckAt(int32_t chord)
{
    Neck neck;
    for (const int32_t later : chords->Find(ReachOf(chord), chord + 1)) {
        Measure(chord, later, neck);
        Measure(later, chord, neck);
    }
    return neck;
}

void NeckFinder::Measure(int32_t corner, int32_t chord, Neck& neck) const
{
    const Stretch &here = corners[corner], &whole = corners.back();
    const Point2D closest = ParamSegment{corners[chord].end, corners[chord + 1].end}.ClosestTo(here.end);
    const double width = (closest - here.end).Length();
    if (width <= kOnePoint || width >= neck.width)
        return;
    const Stretch there = corners[chord].To(closest);
    const Stretch &first = corner < chord ? here : there, &last = corner < chord ? there : here;
    // Closing the stretch straight across the neck leaves the area of the lobe alone; the neck
    // itself isn't counted in the length.
    const double lobe = last.length - first.length, area = last.To(first.end).area - first.area;
    // The sides of a sharp corner come close too, but the tip between them is too thin to be a
    // lobe. A square of side 2 has a mean width of 2 * 4 / 8 = 1 and passes.
    if (MeanWidth(area, lobe) > kLeastLobe && MeanWidth(whole.area - area, whole.length - lobe) > kLeastLobe)
        neck = {width, here.end, closest};
}

// One for each stretch that is narrow throughout.
void NeckFinder::AppendSlits(PtrListOfPath2D& slits)
{
    Neck narrowest;
    for (int32_t chord = 0; chord < std::ssize(corners); chord++) {
        // One turn past the last chord brings an empty neck, which ends a stretch that is still
        // open.
        const Neck neck = chord + 1 < std::ssize(corners) ? NeckAt(chord) : Neck();
        if (neck.width < narrowest.width)
            narrowest = neck;
        // Widths of 0.08, 0.04 and 0.06 followed by none give one slit, at 0.04.
        if (neck.width < kWidest || narrowest.width == kWidest)
            continue;
        const Point2D beyond = (narrowest.to - narrowest.from) * (kBeyond / narrowest.width);
        Path2D* const slit = new Path2D(narrowest.from - beyond);
        slits.Append(slit);
        slit->AppendNew(new LineSegment2D(narrowest.to + beyond));
        slit->AppendNew(new LineSegment2D(slit->start));
        narrowest = Neck();
    }
}

} // namespace

void CutNecks(PlanarMapFaces& faces, int32_t flatness)
{
    PtrListOfPath2D slits;
    for (const FaceRecord* face : *faces) {
        PollRenderCancel();
        NeckFinder(*face->outline).AppendSlits(slits);
    }
    if (slits.IsEmpty())
        return;
    PlanarMapFaces pieces = PlanarMapRunPatchOutline(*faces, slits, kPlanarFaces, faces->Count(), flatness);
    if (!pieces)
        return;
    for (FaceRecord* piece : *pieces) {
        // The first id of a piece serves as the index of its face in the old list, so it is read
        // before the ids are cleared, and faces is replaced only after the loop.
        const FaceRecord& whole = *(*faces)[piece->faceIds[0]];
        piece->faceIds.Clear();
        for (const int32_t id : whole.faceIds)
            piece->AddFaceId(id);
    }
    faces = std::move(pieces);
}
