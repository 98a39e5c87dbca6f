#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Render/RenderProgress.h"
#include "App/Render/Shading/Grid.h"

#include <bit>
#include <utility>

namespace {

// The edges of a cell are numbered around it: 0 lies in its first row, 1 in its second column, 2 in its second
// row, 3 in its first column. The sides of the whole grid have the same numbers.
constexpr int kEdges = 4;
constexpr unsigned kSaddle = 0xF; // all edges are crossed

struct Node {
    Node operator+(const Node& step) const { return {row + step.row, column + step.column}; }

    int32_t row;
    int32_t column;
};

// From the first node of a cell.
constexpr Node kEdgeStart[kEdges] = {{0, 0}, {0, 1}, {1, 0}, {0, 0}};
constexpr Node kEdgeEnd[kEdges] = {{0, 1}, {1, 1}, {1, 1}, {1, 0}};
constexpr Node kCornerBehindEdge[kEdges] = {{0, 1}, {1, 1}, {1, 0}, {0, 0}};
constexpr Node kCellBehindEdge[kEdges] = {{-1, 0}, {0, 1}, {1, 0}, {0, -1}};

int NextEdge(int edge)
{
    return (edge + 1) % kEdges;
}

struct CellEdge {
    CellEdge FromBehind() const { return {cell + kCellBehindEdge[edge], NextEdge(NextEdge(edge))}; }

    Node cell;
    int edge;
};

} // namespace

// Follows one level through the grid, from cell to cell. A node that lies on the level counts as above it, so every
// contour that enters a cell leaves it again.
class Grid::Tracer {
public:
    using Outline = std::unique_ptr<ArtPath>;

    Tracer(const Grid& grid, float level) : grid(grid), level(level), traced(grid.values.size()) {}

    std::vector<Outline> TraceBorder();
    std::vector<Outline> TraceIslands();

private:
    bool IsValidCell(const Node& cell) const
    {
        return cell.row >= 0 && cell.row < grid.rows - 1 && cell.column >= 0 && cell.column < grid.columns - 1;
    }
    float Value(const Node& node) const { return grid.At(node.row, node.column); }
    Point2D PointOf(const Node& node) const { return grid.CellPoint(node.row, node.column); }
    unsigned CellCrossings(const Node& cell) const; // a bit for every edge that the level crosses
    unsigned Untraced(const Node& cell) const
    {
        return CellCrossings(cell) & ~traced[grid.Index(cell.row, cell.column)];
    }
    bool IsUntraced(const CellEdge& place) const { return Untraced(place.cell) & 1u << place.edge; }
    bool IsCrossed(const CellEdge& place) const { return CellCrossings(place.cell) & 1u << place.edge; }
    Point2D Crossing(const CellEdge& place) const;

    CellEdge TraceContour(Path2D& path, CellEdge entry);
    CellEdge NextOnBorder(const CellEdge& place) const;
    CellEdge FollowBorder(Path2D& path, CellEdge place) const;
    Outline JoinBorderPieces(CellEdge entry);

    const Grid& grid;
    const float level;
    std::vector<uint8_t> traced; // of each cell: the edges that a contour has passed
};

inline unsigned Grid::Tracer::CellCrossings(const Node& cell) const
{
    const float* const first = &grid.values[grid.Index(cell.row, cell.column)];
    const float* const second = first + grid.columns;
    const unsigned a = first[0] < level, b = first[1] < level, c = second[1] < level, d = second[0] < level;
    return (a ^ b) | (b ^ c) << 1 | (c ^ d) << 2 | (d ^ a) << 3;
}

Point2D Grid::Tracer::Crossing(const CellEdge& place) const
{
    const Node from = place.cell + kEdgeStart[place.edge];
    const Node to = place.cell + kEdgeEnd[place.edge];
    const double fraction = (static_cast<double>(level) - Value(from)) / (static_cast<double>(Value(to)) - Value(from));
    return Interpolate(PointOf(from), PointOf(to), fraction);
}

// Until the contour is closed or leaves the grid. Answers where it has left its last cell.
CellEdge Grid::Tracer::TraceContour(Path2D& path, CellEdge entry)
{
    for (;;) {
        const unsigned crossed = CellCrossings(entry.cell);
        const unsigned others = crossed & ~(1u << entry.edge);
        const CellEdge exit{entry.cell, crossed == kSaddle ? entry.edge ^ 1 : std::countr_zero(others)};
        traced[grid.Index(entry.cell.row, entry.cell.column)] |=
            static_cast<uint8_t>(1u << entry.edge | 1u << exit.edge);
        path.AppendNew(new LineSegment2D(Crossing(exit)));
        entry = exit.FromBehind();
        if (!IsValidCell(entry.cell) || !IsUntraced(entry))
            return exit;
    }
}

CellEdge Grid::Tracer::NextOnBorder(const CellEdge& place) const
{
    const Node ahead = place.cell + kCellBehindEdge[NextEdge(place.edge)];
    return IsValidCell(ahead) ? CellEdge{ahead, place.edge} : CellEdge{place.cell, NextEdge(place.edge)};
}

// From one crossing of the border to the next, around the corners between them.
CellEdge Grid::Tracer::FollowBorder(Path2D& path, CellEdge place) const
{
    do {
        const CellEdge next = NextOnBorder(place);
        if (next.edge != place.edge)
            AppendStraightSegment(path, PointOf(place.cell + kCornerBehindEdge[place.edge]));
        place = next;
    } while (!IsCrossed(place));
    AppendStraightSegment(path, Crossing(place));
    return place;
}

// Contours and stretches of the border in turn, from the end of a stretch that lies below the level.
Grid::Tracer::Outline Grid::Tracer::JoinBorderPieces(CellEdge entry)
{
    Outline outline(new ArtPath(Crossing(entry)));
    Path2D& path = outline->path;
    do {
        const CellEdge exit = TraceContour(path, entry);
        if (!path.segments.IsEmpty())
            path.segments[path.segments.Count() - 1]->flags |= kSegBuilder;
        entry = FollowBorder(path, exit);
    } while (IsUntraced(entry));
    path.flags |= kPathJoinedCopy | kPathSideMark2;
    return outline;
}

std::vector<Grid::Tracer::Outline> Grid::Tracer::TraceBorder()
{
    std::vector<Outline> outlines;
    const int32_t lastRow = grid.rows - 2, lastColumn = grid.columns - 2;
    const Node firstCells[kEdges] = {{0, 0}, {0, lastColumn}, {lastRow, lastColumn}, {lastRow, 0}};
    bool wasBelow = Value({0, 0}) < level;
    for (int side = 0; side < kEdges; side++) {
        for (Node cell = firstCells[side]; IsValidCell(cell); cell = cell + kCellBehindEdge[NextEdge(side)]) {
            const bool isBelow = Value(cell + kCornerBehindEdge[side]) < level;
            if (std::exchange(wasBelow, isBelow) && !isBelow && IsUntraced({cell, side}))
                outlines.push_back(JoinBorderPieces({cell, side}));
        }
    }
    return outlines;
}

// The contours that never meet the border; those that do have been traced.
std::vector<Grid::Tracer::Outline> Grid::Tracer::TraceIslands()
{
    std::vector<Outline> outlines;
    for (const auto& [row, firstColumn, endColumn, lowest, highest] : grid.stretches) {
        if (lowest >= level || highest < level)
            continue;
        for (int32_t column = firstColumn; column < endColumn; column++) {
            while (const unsigned edges = Untraced({row, column})) {
                PollRenderCancel();
                const CellEdge entry{{row, column}, std::countr_zero(edges)};
                outlines.emplace_back(new ArtPath(Crossing(entry)));
                TraceContour(outlines.back()->path, entry);
            }
        }
    }
    return outlines;
}

int32_t Grid::MakeArt(PaintAttributeTable& attributes, float level, ArtList& output, const ColorValue& color)
{
    const int32_t countBefore = output.Count();
    const auto keep = [&](std::vector<Tracer::Outline> outlines) {
        for (Tracer::Outline& outline : outlines) {
            if (outline->path.segments.IsEmpty())
                continue;
            outline->SetAttrIndex(&attributes, attributes.AddForColor(color), false);
            outline->path.flags |= kPathClosed | kPathWarped;
            outline->shadeLevel = level;
            output.AppendNew(outline.release());
        }
    };
    if (stretches.empty())
        FindStretches();
    Tracer tracer(*this, level);
    keep(tracer.TraceBorder());
    keep(tracer.TraceIslands());
    return output.Count() - countBefore;
}
