#include "App/Render/Items/LinesBeside.h"

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Geometry/Contour/AreaWithinCurves.h"
#include "App/Render/Items/PatchRenderItem.h"
#include "App/Render/Mesh/SmoothEdges.h"
#include "App/Scene/MeshGeometry/MeshRegions.h"
#include "App/Scene/MeshGeometry/ParamSegments.h"
#include "App/Scene/MeshGeometry/PollRenderCancel.h"
#include "App/Scene/Surfaces/Surface3D.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <span>
#include <vector>

namespace {

constexpr float kPixel = 3; // points, on the screen at a third of the size: no line is thinner there
constexpr int kQuarters = 4;

// Which way round the contour runs: 1 or -1, or 0 where it encloses next to nothing, so that it is chance.
int TurnOf(const Path2D& contour)
{
    constexpr double kNextToNothing = 0.1; // points wide
    const double area = SignedAreaWithinCurves(contour);
    const double length = (contour.GetBounds().MaxCorner() - contour.GetBounds().MinCorner()).Length();
    return std::fabs(area) < kNextToNothing * length ? 0 : area > 0 ? 1 : -1;
}

// A quarter of a side of a face, as short chords: of a side, a part may be hidden.
struct Line {
    static constexpr int kChords = 4;

    Line(const Point2D& from, const Segment2D& segment, int quarter, int turn) : turn(turn)
    {
        for (int i = 0; i <= kChords; i++)
            points[i] = segment.PointAt(from, (quarter + static_cast<float>(i) / kChords) / kQuarters);
        box.SetPoint(points[0]);
        for (const Point2D& point : points)
            box.Extend(point);
    }

    const Point2D& Start() const { return points[0]; }
    const Point2D& End() const { return points[kChords]; }
    Point2D WayAt(int i) const { return points[std::min(i + 1, kChords)] - points[std::max(i - 1, 0)]; }
    Rect2D Around(float margin) const { return {box.x0 - margin, box.y0 - margin, box.x1 + margin, box.y1 + margin}; }

    std::array<Point2D, kChords + 1> points;
    Rect2D box;
    int turn; // of the whole contour
};

struct Side {
    Point2D from;
    const Segment2D& segment;
    std::array<Line, kQuarters> quarters;
};

struct Face {
    explicit Face(const FaceRecord& record) : record(record)
    {
        const Path2D& outline = *record.outline;
        const int turn = TurnOf(outline);
        for (int32_t i = 0; i < outline.segments.Count(); i++) {
            const Point2D& from = outline.GetAnchor(i);
            const Segment2D& segment = *outline.segments[i];
            const auto quarter = [&](int number) { return Line(from, segment, number, turn); };
            const Side side = {from, segment, {quarter(0), quarter(1), quarter(2), quarter(3)}};
            if (segment.flags & kSegNoStroke)
                bare.insert(bare.end(), side.quarters.begin(), side.quarters.end());
            else
                stroked.push_back(side);
        }
    }

    bool Hides(const Point2D& point) const { return record.outline->Contains(point) == kPointInside; }

    const FaceRecord& record;
    std::vector<Line> bare; // without a stroke
    std::vector<Side> stroked;
};

// An item whose strokes are masked to its faces.
struct OutlinedItem {
    OutlinedItem(RenderItem& item, const PaintAttributeTable& attributes)
        : item(item),
          reach(std::max(kPixel, attributes[item.attrIndex].lineWidth / 2)),
          isOpaque(attributes[item.attrIndex].fillColor.kind != kColorNone),
          curved(item.Kind() == kItemPatch ? static_cast<const PatchRenderItem*>(&item) : nullptr)
    {
        for (const FaceRecord* face : item.faces)
            faces.emplace_back(*face);
    }

    RenderItem& item;
    float reach;                   // of strokes into it
    bool isOpaque;
    const PatchRenderItem* curved; // the item; null when it is flat
    std::vector<Face> faces;
};

// How another line lies to a point of this one.
struct Lie {
    Lie(const Line& line, int point, const Line& other)
    {
        const ParamSegment chord = ClosestChord(other.points, line.points[point]);
        const Point2D way = line.WayAt(point), otherWay = chord.end - chord.start;
        distance = (chord.ClosestTo(line.points[point]) - line.points[point]).Length();
        cosine = Dot(way, otherWay) / (way.Length() * otherWay.Length());
        const int turns = line.turn * other.turn;
        cosine = turns == 0 ? std::fabs(cosine) : turns * cosine;
    }

    double distance;
    double cosine; // of the angle between them, if both contours ran the same way round
};

// A sliver can only lie between two lines that have the insides of their contours on the same side.
bool AreAcrossSliver(const Lie& lie, float reach)
{
    constexpr double kSameWay = 0.7; // the cosine
    return lie.distance < reach && lie.cosine > kSameWay;
}

// The line of one may end in a pixel that the other covers.
bool EndsWhereFacesJoin(const Line& line, const Line& side)
{
    return Coincide(line.Start(), side.Start()) || Coincide(line.End(), side.End());
}

bool EndsAcrossSliver(const Line& line, const Line& other, float reach)
{
    const Rect2D around = other.Around(reach);
    return std::ranges::any_of(std::array{0, Line::kChords}, [&](int end) {
        return around.Contains(line.points[end]) && AreAcrossSliver(Lie(line, end, other), reach);
    });
}

// Whether that point of the line lies along a bare side. The line may also cross it there.
bool RunsAlong(const Line& line, int point, const Face& face, float reach)
{
    constexpr double kFlush = 0.4;     // points
    constexpr double kParallel = 0.95; // the cosine
    bool isAcross = false;
    for (const Line& side : face.bare) {
        if (!side.Around(reach).Contains(line.points[point]))
            continue;
        const Lie lie(line, point, side);
        if (lie.distance < kFlush && lie.cosine > kParallel)
            return true;
        isAcross = isAcross || AreAcrossSliver(lie, reach);
    }
    return isAcross && !face.Hides(line.points[point]);
}

// Whether a stroke runs along a bare side of the face, or comes close to one, so that it reaches into the face. What
// lies inside the face is hidden by it.
bool ReachesInto(const Line& line, const Face& face, float reach)
{
    const Rect2D around = line.Around(reach);
    const auto isNear = [&](const Line& side) { return around.Intersects(side.box); };
    if (std::ranges::none_of(face.bare, isNear))
        return false;
    if (RunsAlong(line, 1, face, reach) && RunsAlong(line, 3, face, reach))
        return true;
    const auto comesClose = [&](const Line& side) {
        return isNear(side) && (EndsWhereFacesJoin(line, side) || EndsAcrossSliver(line, side, reach) ||
                                EndsAcrossSliver(side, line, reach));
    };
    return std::ranges::any_of(face.bare, comesClose) && std::none_of(line.points.begin() + 1, line.points.end() - 1,
                                                                      [&](const Point2D& p) { return face.Hides(p); });
}

// Joined to the last of the lines, if that ends there.
void AppendLine(PtrListOfPath2D& lines, const Point2D& from, const Segment2D& segment)
{
    if (lines.IsEmpty() || !(lines[lines.Count() - 1]->GetEndPoint() == from))
        lines.Append(new Path2D(from));
    lines[lines.Count() - 1]->AppendNew(segment.Clone());
}

// With twice as many segments.
std::unique_ptr<Path2D> Halved(const Path2D& contour)
{
    std::unique_ptr<Path2D> halved(new Path2D(contour.start));
    for (int32_t i = 0; i < contour.segments.Count(); i++) {
        Segment2D *first = nullptr, *second = nullptr;
        if (contour.segments[i]->SplitHalf(contour.GetAnchor(i), first, second))
            continue;
        halved->AppendNew(first);
        halved->AppendNew(second);
    }
    return halved;
}

// What is wanted whole stays so: in parts it would get other pixels than in its own face.
void AppendQuarters(PtrListOfPath2D& lines, const Side& side, const std::array<bool, kQuarters>& areWanted)
{
    const auto wanted = std::ranges::count(areWanted, true);
    if (wanted == kQuarters)
        return AppendLine(lines, side.from, side.segment);
    if (wanted == 0)
        return;
    Path2D whole(side.from);
    whole.AppendNew(side.segment.Clone());
    const std::unique_ptr<Path2D> quarters = Halved(*Halved(whole));
    for (int32_t i = 0; i < quarters->segments.Count(); i++)
        if (areWanted[i])
            AppendLine(lines, quarters->GetAnchor(i), *quarters->segments[i]);
}

// Whether a surface hides this line of its own, as the front of a ring does those behind it: faces that are drawn later
// cover both sides of the line.
bool IsHidden(const Line& line, const OutlinedItem& own, std::span<const OutlinedItem> later)
{
    constexpr double kBeside = 1; // points
    const auto isCovered = [&](const Point2D& point) {
        return std::ranges::any_of(later, [&](const OutlinedItem& item) {
            return item.isOpaque && item.item.source == own.item.source &&
                   std::ranges::any_of(item.faces, [&point](const Face& face) { return face.Hides(point); });
        });
    };
    for (int i = 0; i <= Line::kChords; i++) {
        const Point2D way = Normalized(line.WayAt(i)) * kBeside, aside(-way.y, way.x);
        if (!isCovered(line.points[i] + aside) || !isCovered(line.points[i] - aside))
            return false;
    }
    return true;
}

void AppendStrokesInto(OutlinedItem& open, const OutlinedItem& other, std::span<const OutlinedItem> later)
{
    PollRenderCancel();
    for (const Face& beside : other.faces)
        for (const Side& side : beside.stroked) {
            std::array<bool, kQuarters> areWanted;
            std::ranges::transform(side.quarters, areWanted.begin(), [&](const Line& line) {
                const auto reachesInto = [&](const Face& face) { return ReachesInto(line, face, open.reach); };
                return std::ranges::any_of(open.faces, reachesInto) && !IsHidden(line, other, later);
            });
            AppendQuarters(open.item.linesBeside, side, areWanted);
        }
}

// Whether they have a side without a stroke in common, as a curved wall and the flat one that it goes on in.
bool AreJoined(const Face& face, const Face& other)
{
    const auto isShared = [&other](const Line& side) {
        return std::ranges::any_of(other.bare, [&side](const Line& beside) {
            return Coincide(side.Start(), beside.End()) && Coincide(side.End(), beside.Start());
        });
    };
    return face.record.GetBounds().Intersects(other.record.GetBounds()) && std::ranges::any_of(face.bare, isShared);
}

// Whether they are one to the eye: seen from the same side of curved surfaces that go on into one another, or one
// curved and the other its flat continuation.
bool AreOneSurface(const OutlinedItem& a, const OutlinedItem& b)
{
    if (a.curved && b.curved)
        return FacingOf(*a.curved->paramFace) == FacingOf(*b.curved->paramFace) &&
               AreLinked(*a.curved->mesh, *b.curved->mesh);
    return (a.curved || b.curved) && std::ranges::any_of(a.faces, [&b](const Face& face) {
               return std::ranges::any_of(b.faces, [&face](const Face& other) { return AreJoined(face, other); });
           });
}

} // namespace

void FindLinesBeside(const OwningList<RenderItem>& items, const PaintAttributeTable& attributes)
{
    std::map<const Object3D*, std::vector<OutlinedItem>> solids;
    for (RenderItem* item : items)
        if (item->HasWideStroke(attributes) && !item->IsPlacedArt())
            solids[static_cast<const Surface3D*>(item->source)->owner].emplace_back(*item, attributes);
    for (auto& [solid, outlined] : solids)
        for (OutlinedItem& item : outlined)
            for (const OutlinedItem& other : outlined)
                if (&item != &other && AreOneSurface(item, other))
                    AppendStrokesInto(item, other, std::span(&other + 1, outlined.data() + outlined.size()));
}
