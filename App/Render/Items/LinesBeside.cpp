#include "App/Render/Items/LinesBeside.h"

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Geometry/Contour/AreaWithinCurves.h"
#include "App/Render/Items/RenderItem.h"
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

// A quarter of a side with a stroke, as short chords: a side may go on in front of a face, or behind it.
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

    // Of length 1, to the left of the line.
    Point2D AsideAt(int i) const
    {
        const Point2D way = Normalized(points[std::min(i + 1, kChords)] - points[std::max(i - 1, 0)]);
        return {-way.y, way.x};
    }

    std::array<Point2D, kChords + 1> points;
    Rect2D box;
    int turn; // of the whole contour
};

struct Side {
    Point2D from;
    const Segment2D& segment;
    std::array<Line, kQuarters> quarters;
};

// A side without a stroke, on the page and with its depth: sides that cross there may lie far apart.
struct Seam {
    static constexpr int kChords = 8;

    Seam(const Vector3& from, const PathElem3D& knot)
    {
        for (int i = 0; i <= kChords; i++)
            points[i] = knot.Lerp(from, static_cast<double>(i) / kChords);
        box.SetPoint(Point2DFromPoint3D(from));
        for (const Vector3& point : points)
            box.Extend(Point2DFromPoint3D(point));
    }

    // As seen on the page.
    Vector3 ClosestTo(const Point2D& point) const
    {
        Vector3 closest;
        double least = HUGE_VAL;
        for (int i = 0; i < kChords; i++) {
            const Point2D start = Point2DFromPoint3D(points[i]), way = Point2DFromPoint3D(points[i + 1]) - start;
            const double along = Dot(point - start, way) / Dot(way, way); // not a number where it has no length
            const Vector3 here = Interpolate(points[i], points[i + 1], along > 0 ? std::min(along, 1.0) : 0);
            if (const double distance = (Point2DFromPoint3D(here) - point).Length(); distance < least) {
                least = distance;
                closest = here;
            }
        }
        return closest;
    }

    // One may be longer: faces that share a side can end at different places of it.
    bool IsAlongMiddleOf(const Seam& other) const
    {
        constexpr double kSame = 0.4; // points
        const Vector3& middle = other.points[kChords / 2];
        return (ClosestTo(Point2DFromPoint3D(middle)) - middle).Length() < kSame;
    }

    std::array<Vector3, kChords + 1> points;
    Rect2D box;
};

struct OutlinedItem;

// Where an item goes on in the next without a stroke between them.
struct Joint {
    const Seam* seam;
    const OutlinedItem* next;
};

// An item whose strokes are masked to its faces.
struct OutlinedItem {
    OutlinedItem(RenderItem& item, const PaintAttributeTable& attributes)
        : item(item),
          reach(std::max(kPixel, attributes[item.attrIndex].lineWidth / 2)),
          isOpaque(attributes[item.attrIndex].fillColor.kind != kColorNone)
    {
        for (const FaceRecord* face : item.faces)
            AddStrokes(*face->outline);
        AddSeams(*item.outline);
        for (const Path3D* hole : item.holes)
            AddSeams(*hole);
    }

    void AddStrokes(const Path2D& contour)
    {
        const int turn = TurnOf(contour);
        for (int32_t i = 0; i < contour.segments.Count(); i++) {
            const Point2D& from = contour.GetAnchor(i);
            const Segment2D& segment = *contour.segments[i];
            const auto quarter = [&](int number) { return Line(from, segment, number, turn); };
            if (!(segment.flags & kSegNoStroke))
                strokes.push_back({from, segment, {quarter(0), quarter(1), quarter(2), quarter(3)}});
        }
    }

    void AddSeams(const Path3D& contour)
    {
        for (int32_t i = 0; i < contour.knots.Count(); i++) {
            if (!(contour.knots[i]->flags & kSegNoStroke))
                continue;
            seams.emplace_back(contour.GetAnchor(i), *contour.knots[i]);
            if (seams.size() == 1)
                box = seams[0].box;
            box.Union(seams.back().box);
        }
    }

    bool Holds(const Point2D& point) const
    {
        return std::ranges::any_of(
            item.faces, [&](const FaceRecord* face) { return face->outline->Contains(point) == kPointInside; });
    }

    RenderItem& item;
    float reach; // of strokes into it
    bool isOpaque;
    std::vector<Side> strokes;
    std::vector<Seam> seams;
    Rect2D box; // of the seams
    std::vector<Joint> joints;
};

bool AreOne(const Seam& a, const Seam& b)
{
    return a.box.Intersects(b.box) && (a.IsAlongMiddleOf(b) || b.IsAlongMiddleOf(a));
}

void FindJoints(OutlinedItem& item, const std::vector<OutlinedItem>& outlined)
{
    PollRenderCancel();
    for (const OutlinedItem& next : outlined) {
        const bool isPassedOver = next.item.isHidden && !item.item.isHidden; // only hidden lines go on there
        if (isPassedOver || !next.box.Intersects(item.box))
            continue;
        const bool areFlat = item.item.Kind() == kItemPlanar && next.item.Kind() == kItemPlanar;
        if (&next == &item || areFlat) // these have such a side in common only where another solid cuts them
            continue;
        for (const Seam& seam : item.seams)
            if (std::ranges::any_of(next.seams, [&seam](const Seam& other) { return AreOne(seam, other); }))
                item.joints.push_back({&seam, &next});
    }
}

// Whether the stroke, which lies on the inside of its line, gets as far as the seam.
bool Reaches(const Line& line, const Seam& seam, float reach)
{
    constexpr double kFlush = 0.4; // points, where both run along each other
    const Rect2D around(line.box.x0 - reach, line.box.y0 - reach, line.box.x1 + reach, line.box.y1 + reach);
    if (!around.Intersects(seam.box))
        return false;
    for (int i = 0; i <= Line::kChords; i++) {
        const Point2D gap = Point2DFromPoint3D(seam.ClosestTo(line.points[i])) - line.points[i];
        if (gap.Length() < reach && line.turn * Dot(gap, line.AsideAt(i)) > -kFlush)
            return true;
    }
    return false;
}

// Whether the item lies on the inside of the line only. Else one of them is in front of the other. Where a surface
// turns over, as that of a ring does, it may be there again within a point.
bool IsOutlineOf(const Line& line, const OutlinedItem& item)
{
    constexpr float kNear = 0.25f; // points
    for (int i = 1; i < Line::kChords; i++) {
        const Point2D &point = line.points[i], aside = line.AsideAt(i);
        const auto endsOn = [&](const Point2D& side) {
            return !item.Holds(point + side * kNear) && !item.Holds(point + side);
        };
        const bool endsOnLeft = line.turn <= 0 && endsOn(aside);
        const bool endsOnRight = line.turn >= 0 && endsOn(-aside);
        if (!endsOnLeft && !endsOnRight)
            return false;
    }
    return true;
}

// The items that the stroke reaches into, from one to the next, and that are not hidden.
std::vector<const OutlinedItem*> FindReached(const Line& line, const OutlinedItem& own)
{
    std::vector<const OutlinedItem*> reached{&own};
    for (std::size_t i = 0; i < reached.size(); i++)
        for (const Joint& joint : reached[i]->joints)
            if (std::ranges::find(reached, joint.next) == reached.end() &&
                Reaches(line, *joint.seam, joint.next->reach) && IsOutlineOf(line, *joint.next))
                reached.push_back(joint.next);
    std::erase_if(reached, [&own](const OutlinedItem* item) { return item == &own || item->item.isHidden; });
    return reached;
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
    Path2D whole(side.from);
    whole.AppendNew(side.segment.Clone());
    const std::unique_ptr<Path2D> quarters = Halved(*Halved(whole));
    for (int32_t i = 0; i < quarters->segments.Count(); i++)
        if (areWanted[i])
            AppendLine(lines, quarters->GetAnchor(i), *quarters->segments[i]);
}

// Whether a surface hides this line of its own, as the front of a ring does those behind it: what is drawn later covers
// both sides of the line.
bool IsHidden(const Line& line, const OutlinedItem& own, std::span<const OutlinedItem> later)
{
    const auto isCovered = [&](const Point2D& point) {
        return std::ranges::any_of(later, [&](const OutlinedItem& item) {
            return item.isOpaque && item.item.source == own.item.source && item.Holds(point);
        });
    };
    for (int i = 0; i <= Line::kChords; i++)
        if (const Point2D aside = line.AsideAt(i);
            !isCovered(line.points[i] + aside) || !isCovered(line.points[i] - aside))
            return false;
    return true;
}

// Gives the strokes of an item to all others that they reach into.
void SpreadStrokes(const OutlinedItem& own, std::span<const OutlinedItem> later)
{
    PollRenderCancel();
    for (const Side& side : own.strokes) {
        std::map<const OutlinedItem*, std::array<bool, kQuarters>> areWanted;
        for (int i = 0; i < kQuarters; i++)
            if (const auto reached = FindReached(side.quarters[i], own);
                !reached.empty() && !IsHidden(side.quarters[i], own, later))
                for (const OutlinedItem* item : reached)
                    areWanted[item][i] = true;
        for (const auto& [reached, quarters] : areWanted)
            AppendQuarters(reached->item.linesBeside, side, quarters);
    }
}

} // namespace

void FindLinesBeside(const OwningList<RenderItem>& items, const PaintAttributeTable& attributes)
{
    std::map<const Object3D*, std::vector<OutlinedItem>> solids;
    for (RenderItem* item : items)
        if (item->HasWideStroke(attributes) && !item->IsPlacedArt())
            solids[static_cast<const Surface3D*>(item->source)->owner].emplace_back(*item, attributes);
    for (auto& [solid, outlined] : solids) {
        for (OutlinedItem& item : outlined)
            FindJoints(item, outlined);
        for (const OutlinedItem& item : outlined)
            SpreadStrokes(item, std::span(&item + 1, outlined.data() + outlined.size()));
    }
}
