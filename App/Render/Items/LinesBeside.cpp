#include "App/Render/Items/LinesBeside.h"

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Geometry/Contour/AreaWithinCurves.h"
#include "App/Render/Items/PatchRenderItem.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"
#include "App/Scene/MeshGeometry/ParamSegments.h"
#include "App/Scene/MeshGeometry/PollRenderCancel.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <vector>

namespace {

// Whether the inside lies on the right, with y up.
bool RunsClockwise(const Path2D& contour)
{
    return SignedAreaWithinCurves(contour) <= 0;
}

// A segment of a contour. The box around it has a margin.
struct Line {
    Line(const Path2D& contour, bool isClockwise, int32_t index, double margin)
        : from(contour.GetAnchor(index)),
          segment(*contour.segments[index]),
          isClockwise(isClockwise),
          box(from)
    {
        for (int i = 0; i < 3; i++)
            box.Extend(segment.GetPoint(i));
        box.Inset(static_cast<float>(-margin), static_cast<float>(-margin));
    }

    Point2D PointAt(float t) const { return segment.PointAt(from, t); }
    ParamSegment ChordAt(const Point2D& point) const { return ClosestChord(from, segment, point); }

    Point2D from;
    const Segment2D& segment;
    bool isClockwise; // the whole contour
    Rect2D box;
};

// The sides of a face that have no stroke.
std::vector<Line> BareSides(const FaceRecord& face, double margin)
{
    std::vector<Line> sides;
    const Path2D& outline = *face.outline;
    const bool isClockwise = RunsClockwise(outline);
    for (int32_t i = 0; i < outline.segments.Count(); i++)
        if (outline.segments[i]->flags & kSegNoStroke)
            sides.emplace_back(outline, isClockwise, i, margin);
    return sides;
}

double DistanceTo(const Line& line, const Point2D& point)
{
    return (line.ChordAt(point).ClosestTo(point) - point).Length();
}

// Of the angle between them at the point, from the chords that stand for them there.
double CosineAt(const Line& a, const Line& b, const Point2D& point)
{
    const ParamSegment chordOfA = a.ChordAt(point), chordOfB = b.ChordAt(point);
    const Point2D wayOfA = chordOfA.end - chordOfA.start, wayOfB = chordOfB.end - chordOfB.start;
    return Dot(wayOfA, wayOfB) / (wayOfA.Length() * wayOfB.Length());
}

// A sliver can only lie between two lines that have the insides of their contours on the same side.
bool IsAcrossSliver(const Line& line, const Line& side, const Point2D& point, double reach)
{
    constexpr double kSameWay = 0.7; // the cosine
    if (!side.box.Contains(point) || DistanceTo(side, point) >= reach)
        return false;
    const double cosine = CosineAt(line, side, point);
    return (line.isClockwise == side.isClockwise ? cosine : -cosine) > kSameWay;
}

bool BeginsBeside(const Line& first, const Line& second, double reach)
{
    return IsAcrossSliver(first, second, first.from, reach) ||
           IsAcrossSliver(first, second, first.segment.GetEndPoint(), reach);
}

// Whether a stroke runs along a bare side of the face, or comes close to one, so that it reaches into the face. What
// lies inside the face is hidden by it.
bool ReachesInto(const Line& line, const FaceRecord& face, const std::vector<Line>& sides, double reach)
{
    constexpr double kFlush = 0.4;     // points
    constexpr double kParallel = 0.95; // the cosine, whichever way
    const auto isHidden = [&](float t) { return face.outline->Contains(line.PointAt(t)) == kPointInside; };
    const auto runsAlong = [&](float t) {
        const Point2D point = line.PointAt(t);
        bool isAcross = false;
        for (const Line& side : sides) {
            if (side.box.Contains(point) && DistanceTo(side, point) < kFlush &&
                std::fabs(CosineAt(line, side, point)) > kParallel) // else it only crosses the side
                return true;
            isAcross |= IsAcrossSliver(line, side, point, reach);
        }
        return isAcross && !isHidden(t);
    };
    if (runsAlong(0.4f) && runsAlong(0.6f))
        return true;
    const auto comesClose = [&](const Line& side) {
        return line.box.Intersects(side.box) && (BeginsBeside(line, side, reach) || BeginsBeside(side, line, reach));
    };
    return std::ranges::any_of(sides, comesClose) && !isHidden(0.25f) && !isHidden(0.5f) && !isHidden(0.75f);
}

// Those strokes of the contour, joined where they follow one another.
void AppendStrokesInto(PatchRenderItem& item, const Path2D& contour, double reach)
{
    for (const FaceRecord* face : item.faces) {
        const Rect2D place = face->GetBounds();
        Rect2D around = contour.GetBounds();
        around.Inset(static_cast<float>(-reach), static_cast<float>(-reach));
        if (!around.Intersects(place))
            continue;
        const std::vector<Line> sides = BareSides(*face, reach);
        const bool isClockwise = RunsClockwise(contour);
        Path2D* joined = nullptr;
        for (int32_t i = 0; i < contour.segments.Count() && !sides.empty(); i++) {
            const Line line(contour, isClockwise, i, reach);
            const bool isStroked = !(line.segment.flags & kSegNoStroke);
            if (!isStroked || !line.box.Intersects(place) || !ReachesInto(line, *face, sides, reach)) {
                joined = nullptr;
                continue;
            }
            if (!joined)
                item.linesBeside.Append(joined = new Path2D(line.from));
            joined->AppendNew(line.segment.Clone());
        }
    }
}

// With twice as many segments: of each, a part may be hidden.
std::unique_ptr<Path2D> Halved(const Path2D& contour)
{
    std::unique_ptr<Path2D> halved(new Path2D(contour.GetAnchor(0)));
    for (int32_t i = 0; i < contour.segments.Count(); i++) {
        Segment2D *first = nullptr, *second = nullptr;
        if (contour.segments[i]->SplitHalf(contour.GetAnchor(i), first, second))
            continue;
        halved->AppendNew(first);
        halved->AppendNew(second);
    }
    return halved;
}

} // namespace

void FindLinesBeside(const OwningList<RenderItem>& items, const PaintAttributeTable& attributes)
{
    std::map<std::pair<const PatMesh*, int>, std::vector<PatchRenderItem*>> surfaces; // as the eye sees them
    for (RenderItem* item : items)
        if (item->Kind() == kItemPatch && item->HasWideStroke(attributes)) {
            auto* const face = static_cast<PatchRenderItem*>(item);
            surfaces[{face->mesh, SideOf(*face->paramFace)}].push_back(face);
        }
    for (const auto& [surface, faces] : surfaces) {
        if (faces.size() == 1)
            continue;
        for (const PatchRenderItem* other : faces)
            for (const FaceRecord* piece : other->faces) {
                PollRenderCancel();
                const auto strokes = Halved(*Halved(*piece->outline));
                for (PatchRenderItem* face : faces)
                    if (face != other)
                        AppendStrokesInto(*face, *strokes, attributes[face->attrIndex].lineWidth / 2);
            }
    }
}
