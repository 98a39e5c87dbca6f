/*
 * Works out from the contours of shapes which areas are painted and which are holes. Contours are
 * sorted by area, so whatever holds a contour stands before it in the list, and counting or
 * finding its holders means looking only at the earlier ones. Uniting replaces shapes that cross
 * by the edges of what they paint together; cutting then only sets the directions in which
 * contours run. The areas and closed copies are taken when a PaintedContour is made, so turning a
 * path later does not change what the list says of it.
 */
#include "App/Commands/Structure/CompoundHoles.h"

#include "App/Art/Clip/ClipFaces.h"
#include "App/Art/Clip/VisibleArt.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Geometry/Contour/AreaWithinCurves.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/PathCrossing.h"
#include "App/Geometry/Contour/RectTree.h"
#include "App/Scene/Solids/ContourPieces.h"
#include "App/System/Failure.h"

#include <algorithm>
#include <memory>
#include <span>

namespace {

// A copy that lies exactly on the contour crosses it, too.
bool ContoursCross(const Path2D& a, const Path2D& b)
{
    // Equal bounds and areas stand for a copy, and PathsCross is then not asked.
    const bool isCopy = a.GetExactBounds() == b.GetExactBounds() && a.Area() == b.Area();
    return isCopy || (a.GetBounds().Intersects(b.GetBounds()) && PathsCross(a, b));
}

// A contour as it is painted, which closes it.
class PaintedContour {
public:
    explicit PaintedContour(ArtPath& art) : art(&art), closed(art.path.Clone())
    {
        // An open path gets a straight line back to its start, in the copy only; the art keeps its
        // gap, which IsClosed still reports.
        if (!closed->EndsAtStart())
            closed->AppendNew(new LineSegment2D(closed->start));
        signedArea = SignedAreaWithinCurves(*closed);
        inside = closed->FindInteriorPoint(1);
    }

    double Area() const { return art->IsHidden() ? 0 : std::abs(signedArea); } // nothing lies in what is hidden
    bool RunsLike(const PaintedContour& other) const { return (signedArea < 0) == (other.signedArea < 0); }
    void TurnRound() { art->path.Reverse(); }
    ArtPath& GetArt() const { return *art; }

    bool IsClosed() const { return art->path.EndsAtStart(); }
    bool CrossesItself() const { return ::CrossesItself(*closed); }
    bool Crosses(const PaintedContour& other) const { return ContoursCross(*closed, *other.closed); }
    bool LiesIn(const PaintedContour& larger) const
    {
        // The cheap test of areas comes first. One inner point is enough to place the whole
        // contour, because contours that cross are ruled out as well.
        return Area() < larger.Area() && larger.closed->Contains(inside) == kPointInside && !Crosses(larger);
    }

private:
    ArtPath* art;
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
            contours.emplace_back(*part);
    // Equal areas keep the order of the shapes, so the choice of the largest does not vary.
    std::ranges::stable_sort(contours, std::greater(), &PaintedContour::Area);
    return contours;
}

// Of contours of which it is none. What lies in an odd number of them is a hole in them.
bool IsHoleIn(std::span<const PaintedContour> larger, const PaintedContour& contour)
{
    const auto holds = [&](const PaintedContour& other) { return contour.LiesIn(other); };
    // A contour within one other is a hole, within two it is painted again, and within three it is
    // a hole once more.
    return std::ranges::count_if(larger, holds) % 2 == 1;
}

// Whether none cross, and each runs against the one that it lies in. Lines stay what they are.
bool AreEdges(const Contours& contours)
{
    // A single open contour is enough to leave the whole group as it is.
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

// All outlines come to run the same way: what lies in two of them would be left out otherwise.
std::unique_ptr<ArtCompound> Unite(const Parts& parts)
{
    const Contours all = ContoursOf(parts);
    PtrList<Path2D> contours;
    for (Art* part : parts) {
        Contours own = ContoursOf(Parts{part});
        // A part is turned as a whole, so its holes still run against its outline. It has at least
        // one contour here: parts are grouped by paths that cross, and a part without any would
        // have passed as edges.
        const bool isTurned = !own.front().RunsLike(all.front());
        for (PaintedContour& contour : own) {
            if (isTurned)
                contour.TurnRound();
            contours.Append(&contour.GetArt().path);
        }
    }
    auto united = NewFacesArt(*FindPaintedFaces(contours), [](const Path2D& contour) {
        auto edge = std::make_unique<ArtPath>();
        edge->SetPath(contour);
        return edge.release();
    });
    united->SetName(parts[0]->GetName());
    return united;
}

bool AnyCross(const std::vector<ArtPath*>& a, const std::vector<ArtPath*>& b)
{
    for (const ArtPath* ofA : a)
        for (const ArtPath* ofB : b)
            if (ContoursCross(ofA->path, ofB->path))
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
            // The whole group of the later shape is renamed, not just the shape. If 2 crosses both
            // 0 and 1 and meets 0 first, the groups go from 0, 1, 2 to 0, 1, 0 and then to 1, 1,
            // 1.
            const int32_t from = groupOf[i], to = groupOf[earlier];
            if (earlier < i && from != to && AnyCross(PathsOf(*shapes[earlier]), PathsOf(*shapes[i])))
                std::ranges::replace(groupOf, from, to);
            return earlier >= i;
        });
    }
    std::vector<Parts> groups(shapes.Count());
    for (int32_t i = 0; i < shapes.Count(); i++)
        groups[groupOf[i]].push_back(shapes[i]);
    // Numbers that were merged away leave empty groups behind, from which UniteOverlaps makes
    // nothing.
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
    // The groups point into this list, so it can be emptied only after all the new edges have been
    // made.
    shapes.DeleteAll();
    shapes.MoveAllFrom(edges);
}

// When anything crosses the holes that a plate has already, these become a shape of their own.
static void PartFromCrossedHoles(ArtPath& plate, ArtList& shapes)
{
    // The plate may be nested in compounds, while the list holds only the outermost of them.
    Art* whole = &plate;
    while (whole->parent)
        whole = whole->parent;
    std::vector<ArtPath*> holes = PathsOf(*whole);
    std::erase(holes, &plate);
    if (shapes.FirstAnswer([&](Art& other) { return &other != whole && AnyCross(PathsOf(other), holes); })) {
        // A plate without a parent never gets here: it is the whole itself, so it has no holes
        // that could be crossed.
        plate.parent->RemoveChild(nullptr, &plate);
        plate.parent = nullptr;
        shapes.Append(&plate);
    }
}

void UniteHoles(ArtList& shapes)
{
    const Contours contours = ContoursOf(shapes);
    if (contours.empty())
        return;
    // The plate keeps its own closed copy of the contour, so the tests below hold even as shapes
    // move between the lists.
    const PaintedContour& plate = contours.front();
    PartFromCrossedHoles(plate.GetArt(), shapes);
    ArtList holes, others;
    while (Art* const shape = shapes.PopFront()) {
        // The largest contour of a shape decides for all of it. The plate's own shape goes to the
        // others, as its area is not smaller than itself, but holes just parted from the plate
        // count as lying in it.
        const Contours own = ContoursOf(Parts{shape});
        (!own.empty() && own.front().LiesIn(plate) ? holes : others).Append(shape);
    }
    UniteOverlaps(holes);
    shapes.MoveAllFrom(others);
    shapes.MoveAllFrom(holes);
}

// Their contours would be other shapes by themselves, once something between them has turned what lies in it.
static void TakeApartUnlessEdges(ArtList& shapes)
{
    ArtList parts;
    while (Art* const shape = shapes.PopFront()) {
        if (AreEdges(ContoursOf(Parts{shape}))) {
            parts.Append(shape);
            continue;
        }
        // The shape is deleted once each of its contours has been copied into a path of its own.
        const std::unique_ptr<Art> whole(shape);
        for (const ArtPath* contour : PathsOf(*whole))
            parts.AppendNew(contour->Clone());
    }
    shapes.MoveAllFrom(parts);
}

void CutHoles(ArtList& shapes)
{
    Contours contours = ContoursOf(shapes);
    for (std::size_t i = 1; i < contours.size(); i++) {
        // The plate is left out of the count. With B in the plate and C in B, B has no holder and
        // must run against the plate; C has one, so it must run with the plate.
        const bool runsWithPlate = IsHoleIn(std::span(contours).subspan(1, i - 1), contours[i]);
        if (contours[i].RunsLike(contours[0]) != runsWithPlate)
            contours[i].TurnRound();
    }
    // This measures the contours anew, and so has to come after the turning.
    TakeApartUnlessEdges(shapes);
}

bool IsHole(const ArtPath& part)
{
    const auto isInCompound = [](const Art& art) { return art.parent && art.parent->GetType() == kTypeArtCompound; };
    if (!isInCompound(part))
        return false;
    // Nested compounds are judged together, from the outermost one down.
    Art* compound = part.parent;
    while (isInCompound(*compound))
        compound = compound->parent;
    bool isHole = false;
    FailureTrap::Run([&] {
        const Contours contours = ContoursOf(Parts{compound});
        const auto own =
            std::ranges::find_if(contours, [&](const PaintedContour& other) { return &other.GetArt() == &part; });
        // Unlike in CutHoles, the largest contour counts here: a path directly within it has one
        // holder and is a hole, and one within that hole has two and is not.
        isHole = own != contours.end() && IsHoleIn(std::span(contours.begin(), own), *own);
    });
    return isHole;
}
