/*
 * Holds the shade values and the node places of a grid, and prepares both for the tracing of
 * levels. Values are written through At, may then be smoothed, and are grouped into stretches of
 * cells with their lowest and highest value. Writing through At drops the stretches, so they are
 * found anew from the values as they then stand.
 */
#include "App/Render/Shading/Grid.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"

#include <algorithm>
#include <cmath>

// Index(rows, 0) is rows times columns, so rows and columns must stay declared before values.
Grid::Grid(int32_t rowCount, int32_t columnCount)
    : rows(std::max(rowCount, 2)),
      columns(std::max(columnCount, 2)),
      values(Index(rows, 0))
{
    SetExtent({static_cast<float>(rows), static_cast<float>(columns)});
}

static std::vector<float> SpreadEvenly(int32_t count, double last)
{
    // The count must be at least 2, or the division below is by zero; the constructor sees to
    // that.
    std::vector<float> places;
    for (int32_t i = 0; i < count; i++)
        places.push_back(static_cast<float>(last * i / (count - 1)));
    return places;
}

void Grid::SetExtent(const Point2D& extent)
{
    placesOfRows = SpreadEvenly(rows, extent.x);
    placesOfColumns = SpreadEvenly(columns, extent.y);
}

void Grid::Smooth(bool joinsRows, bool joinsColumns)
{
    constexpr double kOwnWeight = 4;
    constexpr double kNeighbourWeight = 0.5;
    constexpr double kAllWeights = kOwnWeight + 8 * kNeighbourWeight;
    constexpr float kOffWhole = 0.001f;

    // Sums are taken from a copy, so no node sees a neighbour that is already smoothed.
    const Grid before = *this;
    // Across a seam the first and last node are one: place -1 becomes count - 2, and place count
    // becomes 1.
    const auto within = [](int32_t place, int32_t count) { return place < 0 ? count - 2 : place < count ? place : 1; };
    const auto sumOfThree = [&](int32_t row, int32_t column) {
        const float* const values = &before.values[Index(within(row, rows), 0)];
        return static_cast<double>(values[within(column - 1, columns)]) + values[column] +
               values[within(column + 1, columns)];
    };
    const int32_t firstRow = joinsRows ? 0 : 1, firstColumn = joinsColumns ? 0 : 1;
    for (int32_t row = firstRow; row < rows - firstRow; row++) {
        for (int32_t column = firstColumn; column < columns - firstColumn; column++) {
            const double all = sumOfThree(row - 1, column) + sumOfThree(row, column) + sumOfThree(row + 1, column);
            // The sum of all nine nodes holds this one at weight 0.5 already, so 3.5 more make its
            // weight 4.
            const double own = (kOwnWeight - kNeighbourWeight) * before.At(row, column);
            const float mean = static_cast<float>((own + kNeighbourWeight * all) / kAllWeights);
            At(row, column) = mean == std::trunc(mean) ? mean + kOffWhole : mean;
        }
    }
}

void Grid::FindStretches()
{
    constexpr int32_t kCellsInStretch = 6;
    for (int32_t row = 0; row < rows - 1; row++) {
        for (int32_t first = 0; first < columns - 1; first += kCellsInStretch) {
            // Neighbouring stretches share a node: 8 columns give nodes 0 to 6 and 6 to 7.
            Stretch stretch{row, first, std::min(first + kCellsInStretch, columns - 1), HUGE_VALF, -HUGE_VALF};
            for (int32_t column = first; column <= stretch.endColumn; column++) {
                for (const float value : {values[Index(row, column)], values[Index(row + 1, column)]}) {
                    stretch.lowest = std::min(stretch.lowest, value);
                    stretch.highest = std::max(stretch.highest, value);
                }
            }
            stretches.push_back(stretch);
        }
    }
}

void AppendStraightSegment(Path2D& path, const Point2D& end)
{
    path.AppendNew(new LineSegment2D(end, kSegBuilder));
}
