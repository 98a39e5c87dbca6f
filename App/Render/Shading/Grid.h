#pragma once

#include "App/Geometry/Point2D.h"

#include <cstdint>
#include <memory>
#include <vector>

class ArtList;
class ArtPath;
class ColorValue;
class PaintAttributeTable;
class Path2D;

// Shade values at the nodes of a regular grid, and the outlines that a level cuts out of them. Rows follow
// each other along x, columns along y. Runs inside a FailureTrap.
class Grid {
public:
    Grid(int32_t rows, int32_t columns); // at least 2 of each; all values are 0

    int32_t Rows() const { return rows; }
    int32_t Columns() const { return columns; }
    float& At(int32_t row, int32_t column)
    {
        stretches.clear();
        return values[Index(row, column)];
    }
    float At(int32_t row, int32_t column) const { return values[Index(row, column)]; }

    void SetExtent(const Point2D& extent); // where the last node lies; the first is at (0, 0)
    Point2D CellPoint(int32_t row, int32_t column) const { return {placesOfRows[row], placesOfColumns[column]}; }

    // Evens out the inner nodes, and keeps them off whole numbers, which levels are. The first and the last row, or
    // column, may be one and the same; these are then inner nodes too.
    void Smooth(bool joinsRows, bool joinsColumns);

    // Appends filled paths of that colour and level, and answers how many: what lies below the level along the
    // border, and every closed contour inside, whichever side of it is lower.
    int32_t MakeArt(PaintAttributeTable& attributes, float level, ArtList& output, const ColorValue& color);

private:
    class Tracer;

    // Some cells in a row, and the range of their nodes. Most levels pass most of them by.
    struct Stretch {
        int32_t row;
        int32_t firstColumn;
        int32_t endColumn;
        float lowest;
        float highest;
    };

    void FindStretches();

    std::size_t Index(int32_t row, int32_t column) const { return static_cast<std::size_t>(row) * columns + column; }

    int32_t rows;
    int32_t columns;
    std::vector<float> placesOfRows;
    std::vector<float> placesOfColumns;
    std::vector<float> values;
    std::vector<Stretch> stretches; // none until art is made of these values
};

// A line whose end is a corner that smoothing keeps.
void AppendStraightSegment(Path2D& path, const Point2D& end);
