/*
 * Rasterizes projected faces onto a square grid over the page and keeps a range of depths for each
 * cell they reach into. DepthsOf marks a face's cells with a Footprint, then fills in the depths
 * from its plane or from the control points of its mesh. CompareDepths sets two such lists against
 * each other. Cover lowers the depths in `covers`, which both forms of IsCovered read, so it has
 * to be told of the opaque items first. A greater depth is farther away.
 */
#include "App/Render/Hidden/PageCells.h"

#include "App/Geometry/Contour/Segment2D.h"
#include "App/Geometry/View/Camera.h"
#include "App/Render/Hidden/OverlapIndex.h"
#include "App/Render/Items/PatchRenderItem.h"
#include "App/Render/Items/PlanarRenderItem.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/MeshGeometry/PatchCell.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace {

constexpr double kCellsPerItem = 16;
constexpr int32_t kFewestColumns = 16, kMostColumns = 256;
constexpr float kRounding = 0.01f; // of a cell
constexpr float kFarthest = 1e6f;  // on the page: what a damaged document holds may lie beyond, or be no number
constexpr float kLevel = 0.02f;    // between two depths that seem to be one
constexpr int kMostHalvings = 3;   // of a patch, in either direction

// How a face lies on a block of cells.
class Footprint {
public:
    Footprint(int32_t columns, int32_t rows) : columns(columns), marks(static_cast<std::size_t>(columns) * rows) {}

    void AddContour(const Path2D& contour, const Point2D& origin, float side); // of the first cell

    // Calls visit(column, row, isFilled) for all cells that the face reaches into.
    template<class Visit>
    void ForEachCell(const Visit& visit) const;

private:
    enum Mark : uint8_t { kEdge = 1, kTurn = 2 }; // from the middle of the cell on, the inside is the outside

    void Add(const Bezier2D& curve); // in cells
    void AddChord(const Point2D& from, const Point2D& to);
    int32_t RowCount() const { return static_cast<int32_t>(marks.size()) / columns; }

    const int32_t columns;
    std::vector<uint8_t> marks;
};

// Outline and holes go through here alike: a hole flips the cells it encloses back to the outside,
// whichever way it runs.
void Footprint::AddContour(const Path2D& contour, const Point2D& origin, float side)
{
    const auto inCells = [&](const Point2D& point) { return (point - origin) * (1 / side); };
    for (int32_t i = 0; i < contour.segments.Count(); i++) {
        const Bezier2D curve = contour.segments[i]->Curve(contour.GetAnchor(i));
        Add({inCells(curve.p0), inCells(curve.p1), inCells(curve.p2), inCells(curve.p3)});
    }
}

// Halved until it reaches from one cell no further than into the next.
void Footprint::Add(const Bezier2D& curve)
{
    const Rect2D bounds = curve.GetBounds();
    if (bounds.x1 - bounds.x0 > 1 || bounds.y1 - bounds.y0 > 1) {
        Bezier2D first, second;
        curve.SplitHalf(first, second);
        Add(first);
        Add(second);
        return;
    }
    const auto cellAt = [](float place, int32_t count) {
        return std::clamp(static_cast<int32_t>(std::floor(place)), 0, count - 1);
    };
    // Widened a little, so that a curve on the border between two cells marks both: at 3.0 the
    // range from 2.99 to 3.01 gives cells 2 and 3.
    const int32_t right = cellAt(bounds.x1 + kRounding, columns), bottom = cellAt(bounds.y1 + kRounding, RowCount());
    for (int32_t row = cellAt(bounds.y0 - kRounding, RowCount()); row <= bottom; row++)
        for (int32_t column = cellAt(bounds.x0 - kRounding, columns); column <= right; column++)
            marks[static_cast<std::size_t>(row) * columns + column] |= kEdge;
    // The chord can stand for the curve, since both lie in the box just marked. A cell whose
    // middle lies between them is an edge, and so is not taken for filled.
    AddChord(curve.p0, curve.p3);
}

void Footprint::AddChord(const Point2D& from, const Point2D& to)
{
    const float middle = std::floor(std::max(from.y, to.y) - 0.5f) + 0.5f; // of the only row whose middle it may cross
    // An end right on the middle counts with the greater side, so an outline that passes through
    // there on two chords flips the row once.
    if ((from.y < middle) == (to.y < middle))
        return;
    const double crossing = std::lerp(from.x, to.x, (middle - from.y) / (to.y - from.y));
    const auto column = static_cast<int32_t>(std::clamp<double>(std::ceil(crossing - 0.5), 0, columns));
    const auto row = static_cast<int32_t>(middle);
    if (column < columns && row >= 0 && row < RowCount())
        marks[static_cast<std::size_t>(row) * columns + column] ^= kTurn;
}

template<class Visit>
void Footprint::ForEachCell(const Visit& visit) const
{
    for (int32_t row = 0; row < RowCount(); row++) {
        bool isInside = false;
        for (int32_t column = 0; column < columns; column++) {
            const uint8_t mark = marks[static_cast<std::size_t>(row) * columns + column];
            isInside ^= (mark & kTurn) != 0;
            if (isInside || (mark & kEdge))
                visit(column, row, !(mark & kEdge));
        }
    }
}

// Comparisons with NaN fail, so such a point counts as too far. DepthsOf returns nothing for a
// face refused here, and the constructor keeps it from stretching the grid.
bool CanBeCounted(const FaceRecord& face)
{
    const auto isNear = [](const Point2D& point) {
        return std::fabs(point.x) < kFarthest && std::fabs(point.y) < kFarthest;
    };
    const auto staysNear = [&isNear](const Path2D* contour) {
        return isNear(contour->start) && std::ranges::all_of(contour->segments, [&isNear](const Segment2D* segment) {
                   return isNear(segment->GetPoint(0)) && isNear(segment->GetPoint(1)) && isNear(segment->GetPoint(2));
               });
    };
    return staysNear(face.outline) && std::ranges::all_of(face.holes, staysNear);
}

} // namespace

// Walks both lists in step, which needs them ascending by cell, and judges only the cells found in
// both. Depths 5 to 6 against 3 to 4 put the first behind; 5 to 6 against 4 to 5.5 leave the order
// unknown, as does one such cell among others.
DepthOrder CompareDepths(std::span<const DepthsInCell> first, std::span<const DepthsInCell> second)
{
    if (first.empty() || second.empty())
        return DepthOrder::kUnknown;
    bool isFirstBehind = true, isSecondBehind = true, areApart = true;
    auto a = first.begin(), b = second.begin();
    while (a != first.end() && b != second.end() && (isFirstBehind || isSecondBehind)) {
        if (a->cell != b->cell) {
            ++(a->cell < b->cell ? a : b);
            continue;
        }
        areApart = false;
        isFirstBehind &= a->nearest > b->farthest + kLevel;
        isSecondBehind &= b->nearest > a->farthest + kLevel;
        ++a, ++b;
    }
    // Being apart must be asked first: with no common cell the two other flags are still true.
    return areApart         ? DepthOrder::kApart
           : isFirstBehind  ? DepthOrder::kFirstBehind
           : isSecondBehind ? DepthOrder::kSecondBehind
                            : DepthOrder::kUnknown;
}

PageCells::PageCells(std::span<const RenderItem* const> items, const Camera& camera) : camera(camera)
{
    std::optional<Rect2D> all;
    for (const RenderItem* item : items)
        if (const FaceRecord& face = *item->faces[0]; CanBeCounted(face)) {
            const Rect2D bounds = face.GetBounds();
            if (!all)
                all = bounds;
            all->Union(bounds);
        }
    const Rect2D page = all.value_or(Rect2D());
    origin = page.MinCorner();
    // 100 items ask for 40 columns, the root of 1600. The lower limit holds up to 16 items, the
    // upper one from 4096.
    const auto wanted = static_cast<int32_t>(std::sqrt(kCellsPerItem * static_cast<double>(items.size())));
    columns = std::clamp(wanted, kFewestColumns, kMostColumns);
    // The longer extent of the page sets the size, so the square grid spans the shorter one too.
    // The 1 keeps the side above zero for an empty page.
    side = std::max({page.x1 - page.x0, page.y1 - page.y0, 1.0f}) / static_cast<float>(columns);
    covers.assign(static_cast<std::size_t>(columns) * columns, HUGE_VALF);
}

PageCells::Block PageCells::BlockAround(const Rect2D& rect) const
{
    // Limited before the cast, as an infinite distance would not fit an integer. What lies outside
    // the grid falls into its border cells.
    const auto cellAt = [this](float distance) { // the first also for what is no number
        return distance > 0 ? static_cast<int32_t>(std::min(distance / side, static_cast<float>(columns - 1))) : 0;
    };
    return {cellAt(rect.x0 - origin.x), cellAt(rect.y0 - origin.y), cellAt(rect.x1 - origin.x),
            cellAt(rect.y1 - origin.y)};
}

// Keeps the nearest of the far sides. An opaque face from 3 to 4 sets 4.02, and one at 9 behind it
// changes nothing. Cells filled only in part are left out, since something could show beside the
// face.
void PageCells::Cover(std::span<const DepthsInCell> opaque)
{
    for (const DepthsInCell& depths : opaque)
        if (depths.isFilled)
            covers[depths.cell] = std::min(covers[depths.cell], depths.farthest + kLevel);
}

bool PageCells::IsCovered(std::span<const DepthsInCell> item) const
{
    const auto isCovered = [this](const DepthsInCell& depths) { return depths.nearest > covers[depths.cell]; };
    // An empty list means that nothing is known, yet all_of alone would call it covered.
    return !item.empty() && std::ranges::all_of(item, isCovered);
}

bool PageCells::IsCovered(const PatMesh& mesh)
{
    return std::ranges::all_of(PartsOf(mesh), [this](const MeshPart& part) {
        // The whole box around the part has to be covered, even cells that the part itself misses,
        // so the answer errs towards visible.
        const Block block = BlockAround(part.onPage);
        for (int32_t row = block.top; row <= block.bottom; row++)
            for (int32_t column = block.left; column <= block.right; column++)
                if (!(part.nearest > covers[row * columns + column]))
                    return false;
        return true;
    });
}

// The surface lies within the control points of its parts. Beyond the near plane the projection keeps that so.
PageCells::MeshPart PageCells::PartIn(const PatchCell& cell) const
{
    const Rect2D parameters(cell.origin + cell.corners[0], cell.origin + cell.corners[2]);
    // A point before the near plane, or one that is no number, gives its part the whole page and
    // all depths, so that it can't count as covered.
    if (std::ranges::any_of(cell.points, [this](const Vector3& point) { return !(point.z >= camera.GetNear()); }))
        return {parameters, {-HUGE_VALF, -HUGE_VALF, HUGE_VALF, HUGE_VALF}, -HUGE_VALF, HUGE_VALF};
    BBox3D box(camera.Project(cell.points[0]));
    for (const Vector3& point : cell.points)
        box.Extend(camera.Project(point));
    return {parameters, RectOf(box), box.min.z, box.max.z};
}

const std::vector<PageCells::MeshPart>& PageCells::PartsOf(const PatMesh& mesh)
{
    // Divided once for each mesh and kept under its address, so the mesh must stay in place and
    // unchanged while this object is in use. Later insertions leave the reference valid.
    std::vector<MeshPart>& parts = partsOfMeshes[&mesh];
    if (!parts.empty())
        return parts;
    const auto divide = [&](const auto& self, const PatchCell& cell, int halvings) -> void {
        const MeshPart part = PartIn(cell);
        const Rect2D& rect = part.onPage;
        // Each halving makes four parts, so a patch gives 64 at most. Smaller parts have tighter
        // boxes, but within one cell that gains little.
        if (halvings == kMostHalvings || std::max(rect.x1 - rect.x0, rect.y1 - rect.y0) <= side)
            return parts.push_back(part);
        for (const PatchCell& quarter : cell.SplitFour())
            self(self, quarter, halvings + 1);
    };
    for (const BezierPatch* patch : mesh.Patches()) {
        PatchCell whole;
        whole.SetFromPatch(*patch);
        divide(divide, whole, 0);
    }
    return parts;
}

ItemDepths PageCells::DepthsOf(const RenderItem& item)
{
    const FaceRecord& face = *item.faces[0];
    if (!CanBeCounted(face))
        return {};
    const Block block = BlockAround(face.GetBounds());
    const Point2D corner = origin + Point2D(static_cast<float>(block.left), static_cast<float>(block.top)) * side;
    Footprint footprint(block.right - block.left + 1, block.bottom - block.top + 1);
    footprint.AddContour(*face.outline, corner, side);
    for (const Path2D* hole : face.holes)
        footprint.AddContour(*hole, corner, side);

    ItemDepths depths;
    // The cells come row by row and so ascending, as CompareDepths and the search in
    // FindDepthsOfMesh need. The inverted range gives way to the first depth put in.
    footprint.ForEachCell([&](int32_t column, int32_t row, bool isFilled) {
        depths.push_back({(block.top + row) * columns + block.left + column, isFilled, HUGE_VALF, -HUGE_VALF});
    });
    if (item.Kind() == kItemPlanar)
        FindDepthsOfPlane(static_cast<const PlanarRenderItem&>(item), depths);
    else
        FindDepthsOfMesh(static_cast<const PatchRenderItem&>(item), depths);
    return depths;
}

void PageCells::FindDepthsOfPlane(const PlanarRenderItem& item, ItemDepths& depths) const
{
    for (DepthsInCell& inCell : depths) {
        const Point2D corner =
            origin +
            Point2D(static_cast<float>(inCell.cell % columns), static_cast<float>(inCell.cell / columns)) * side;
        for (const Point2D& offset : {Point2D(), Point2D(side, 0), Point2D(0, side), Point2D(side, side)}) {
            // A corner may lie off the face, where a steep plane runs far away; the item's own
            // bounds cut that back.
            const float depth = std::clamp(item.PlaneDepthAt(corner + offset), item.bounds.min.z, item.bounds.max.z);
            inCell.nearest = std::min(inCell.nearest, depth);
            inCell.farthest = std::max(inCell.farthest, depth);
        }
    }
}

void PageCells::FindDepthsOfMesh(const PatchRenderItem& item, ItemDepths& depths)
{
    for (const MeshPart& part : PartsOf(*item.mesh)) {
        if (!part.parameters.Intersects(item.paramFace->GetBounds()))
            continue;
        const Block block = BlockAround(part.onPage);
        // With 40 columns and a block of rows 2 to 3, this runs through cells 80 to 159, passing
        // over columns beside the block.
        auto next = std::ranges::lower_bound(depths, block.top * columns, {}, &DepthsInCell::cell);
        for (; next != depths.end() && next->cell < (block.bottom + 1) * columns; ++next) {
            const int32_t column = next->cell % columns;
            if (column < block.left || column > block.right)
                continue;
            next->nearest = std::min(next->nearest, part.nearest);
            next->farthest = std::max(next->farthest, part.farthest);
        }
    }
    // Where no part reached a cell, its range is still inverted. Swapped, it spans all depths, so
    // the cell neither covers anything nor counts as behind.
    for (DepthsInCell& inCell : depths) // the outline has been smoothed, and may lie beside the surface
        if (inCell.nearest > inCell.farthest)
            std::swap(inCell.nearest, inCell.farthest);
}
