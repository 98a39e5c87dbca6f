#include "App/Commands/Structure/CompoundHoles.h"

#include "App/Art/Clip/ClipFaces.h"
#include "App/Art/Clip/VisibleArt.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/PathCrossing.h"
#include "App/Geometry/Contour/RectTree.h"
#include "App/Scene/Solids/ContourPieces.h"
#include "App/System/Failure.h"

#include <algorithm>
#include <memory>
#include <span>

namespace {

double SignedArea(const Path2D& contour)
{
    double sum = 0;
    for (int32_t i = 0; i < contour.segments.Count(); i++) {
        const Bezier2D curve = CubicOf(contour, i);
        const Point2D &a = curve.p0, &b = curve.p1, &c = curve.p2, &d = curve.p3;
        sum += 6 * (Cross(a, b) + Cross(c, d)) + 3 * (Cross(a, c) + Cross(b, c) + Cross(b, d)) + Cross(a, d);
    }
    return sum / 20;
}

// A contour as it is painted, which closes it.
class PaintedContour {
public:
    explicit PaintedContour(Path2D& path) : path(&path), closed(path.Clone())
    {
        if (!closed->EndsAtStart())
            closed->AppendNew(new LineSegment2D(closed->start));
        signedArea = SignedArea(*closed);
        inside = closed->FindInteriorPoint(1);
    }

    double Area() const { return std::abs(signedArea); }
    bool RunsLike(const PaintedContour& other) const { return (signedArea < 0) == (other.signedArea < 0); }
    void TurnRound() { path->Reverse(); }
    bool IsOf(const ArtPath& art) const { return path == &art.path; }

    bool IsClosed() const { return path->EndsAtStart(); }
    bool CrossesItself() const { return ::CrossesItself(*closed); }
    bool Crosses(const PaintedContour& other) const
    {
        return closed->GetBounds().Intersects(other.closed->GetBounds()) && PathsCross(*closed, *other.closed);
    }
    bool LiesIn(const PaintedContour& larger) const
    {
        return Area() < larger.Area() && larger.closed->Contains(inside) == kPointInside && !Crosses(larger);
    }

private:
    Path2D* path;
    std::unique_ptr<Path2D> closed;
    double signedArea;
    Point2D inside;
};

using Contours = std::vector<PaintedContour>; // the largest first
using Parts = std::vector<Art*>;

Contours ContoursOf(const auto& shapes)
{
    Contours contours;
    for (Art* shape : shapes)
        for (ArtPath* part : PathsOf(*shape))
            contours.emplace_back(part->path);
    std::ranges::stable_sort(contours, std::greater(), &PaintedContour::Area);
    return contours;
}

// Of contours of which it is none. What lies in an odd number of them is a hole in them.
bool IsHoleIn(std::span<const PaintedContour> larger, const PaintedContour& contour)
{
    const auto holds = [&](const PaintedContour& other) { return contour.LiesIn(other); };
    return std::ranges::count_if(larger, holds) % 2 == 1;
}

// Whether none cross, and each runs against the one that it lies in. Lines stay what they are.
bool AreEdges(const Contours& contours)
{
    if (!std::ranges::all_of(contours, &PaintedContour::IsClosed))
        return true;
    for (auto contour = contours.begin(); contour != contours.end(); ++contour) {
        const PaintedContour* around = nullptr;
        for (auto larger = contours.begin(); larger != contour; ++larger) {
            if (contour->Crosses(*larger))
                return false;
            if (contour->LiesIn(*larger))
                around = &*larger;
        }
        if (contour->CrossesItself() || (around && contour->RunsLike(*around)))
            return false;
    }
    return true;
}

std::unique_ptr<ArtCompound> Unite(const Parts& parts)
{
    PtrList<Path2D> contours;
    for (Art* part : parts)
        for (ArtPath* path : PathsOf(*part))
            contours.Append(&path->path);
    auto united = NewFacesArt(*FindPaintedFaces(contours), [](const Path2D& contour) {
        auto edge = std::make_unique<ArtPath>();
        edge->SetPath(contour);
        return edge.release();
    });
    united->SetName(parts[0]->GetName());
    return united;
}

bool Cross(Art& a, Art& b)
{
    for (const ArtPath* ofA : PathsOf(a))
        for (const ArtPath* ofB : PathsOf(b))
            if (ofA->path.GetBounds().Intersects(ofB->path.GetBounds()) && PathsCross(ofA->path, ofB->path))
                return true;
    return false;
}

// Shapes that cross are together, with those that these cross.
std::vector<Parts> GroupByCrossing(const ArtList& shapes)
{
    const RectTree places(shapes.Count(), [&](int32_t i) { return shapes[i]->Bounds(); });
    std::vector<int32_t> groupOf(shapes.Count());
    for (int32_t i = 0; i < shapes.Count(); i++) {
        groupOf[i] = i;
        const auto isNear = [bounds = shapes[i]->Bounds()](const Rect2D& rect) { return rect.Intersects(bounds); };
        places.Find(isNear, [&](int32_t earlier) {
            const int32_t from = groupOf[i], to = groupOf[earlier];
            if (earlier < i && from != to && Cross(*shapes[earlier], *shapes[i]))
                std::ranges::replace(groupOf, from, to);
            return earlier >= i;
        });
    }
    std::vector<Parts> groups(shapes.Count());
    for (int32_t i = 0; i < shapes.Count(); i++)
        groups[groupOf[i]].push_back(shapes[i]);
    return groups;
}

} // namespace

void UniteOverlaps(ArtList& shapes)
{
    ArtList edges;
    for (const Parts& parts : GroupByCrossing(shapes)) {
        if (!AreEdges(ContoursOf(parts)))
            edges.AppendNew(Unite(parts).release());
        else
            for (const Art* part : parts)
                edges.AppendNew(part->Clone());
    }
    shapes.DeleteAll();
    shapes.MoveAllFrom(edges);
}

void CutHoles(const ArtList& shapes)
{
    Contours contours = ContoursOf(shapes);
    for (std::size_t i = 1; i < contours.size(); i++) {
        const bool runsWithPlate = IsHoleIn(std::span(contours).subspan(1, i - 1), contours[i]);
        if (contours[i].RunsLike(contours[0]) != runsWithPlate)
            contours[i].TurnRound();
    }
}

bool IsHole(const ArtPath& part)
{
    const auto isInCompound = [](const Art& art) { return art.parent && art.parent->GetType() == kTypeArtCompound; };
    if (!isInCompound(part))
        return false;
    Art* compound = part.parent;
    while (isInCompound(*compound))
        compound = compound->parent;
    bool isHole = false;
    FailureTrap::Run([&] {
        const Contours contours = ContoursOf(Parts{compound});
        const auto own = std::ranges::find_if(contours, [&](const PaintedContour& other) { return other.IsOf(part); });
        isHole = own != contours.end() && IsHoleIn(std::span(contours.begin(), own), *own);
    });
    return isHole;
}
