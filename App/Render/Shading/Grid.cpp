#include "App/Render/Shading/Grid.h"

#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"

#include <algorithm>
#include <cmath>

Grid::Grid(int32_t rowCount, int32_t columnCount)
    : rows(std::max(rowCount, 2)),
      columns(std::max(columnCount, 2)),
      values(Index(rows, 0))
{
    SetExtent({static_cast<float>(rows), static_cast<float>(columns)});
}

static std::vector<float> SpreadEvenly(int32_t count, double last)
{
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

void Grid::Smooth()
{
    constexpr double kOwnWeight = 4;
    constexpr double kNeighbourWeight = 0.5;
    constexpr double kAllWeights = kOwnWeight + 8 * kNeighbourWeight;
    constexpr float kOffWhole = 0.001f;

    const Grid before = *this;
    for (int32_t row = 1; row < rows - 1; row++) {
        for (int32_t column = 1; column < columns - 1; column++) {
            double sum = (kOwnWeight - kNeighbourWeight) * before.At(row, column);
            for (int32_t near = row - 1; near <= row + 1; near++) {
                const float* const three = &before.values[Index(near, column - 1)];
                sum += kNeighbourWeight * (static_cast<double>(three[0]) + three[1] + three[2]);
            }
            const float mean = static_cast<float>(sum / kAllWeights);
            At(row, column) = mean == std::trunc(mean) ? mean + kOffWhole : mean;
        }
    }
}

void Grid::FindStretches()
{
    constexpr int32_t kCellsInStretch = 6;
    for (int32_t row = 0; row < rows - 1; row++) {
        for (int32_t first = 0; first < columns - 1; first += kCellsInStretch) {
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
