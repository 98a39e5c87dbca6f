/*
 * Works out in doubles where the cells of a pattern fall on the device, from the box of the first
 * cell and two mapped steps, along and down. To list the places in a box, RowsIn inverts the grid
 * and ColumnsIn then cuts a row to the box. Several methods divide by the determinant or by a
 * step's length, so IsEmpty has to be asked first. ThinOut changes the steps, and measures taken
 * before it no longer fit.
 */
#include "Graphics/Patterns/CellGrid.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double kFarthestIndex = 1e15; // whole numbers are still exact there

double LengthOf(const PVXExactPoint& vector)
{
    return std::hypot(vector.x, vector.y);
}

} // namespace

ExactBox MapRectBounds(const PVXMatrix& matrix, const PVXRect& rect)
{
    const auto corner = [&](Fixed x, Fixed y) { return matrix.MapExactly(FixedToDouble(x), FixedToDouble(y)); };
    const PVXExactPoint a = corner(rect.x0, rect.y0), b = corner(rect.x1, rect.y0), c = corner(rect.x0, rect.y1),
                        d = corner(rect.x1, rect.y1);
    return {std::min({a.x, b.x, c.x, d.x}), std::min({a.y, b.y, c.y, d.y}), std::max({a.x, b.x, c.x, d.x}),
            std::max({a.y, b.y, c.y, d.y})};
}

CellGrid::CellGrid(const PVXRect& bounds, const PVXPoint& step, const PVXMatrix& matrix)
    : first(MapRectBounds(matrix, bounds)),
      along(matrix.MapVectorExactly(FixedToDouble(step.x), 0)),
      down(matrix.MapVectorExactly(0, FixedToDouble(step.y)))
{
}

bool CellGrid::IsEmpty() const
{
    return Determinant() == 0 || !(first.Width() > 0 && first.Height() > 0);
}

void CellGrid::ThinOut()
{
    constexpr double kShortestStep = 0.25; // pixels; the longest that comes of it still meets every pixel
    for (PVXExactPoint* step : {&along, &down}) {
        // A step of 0.1 is tripled to 0.3; one of 0.25 or more stays, as its quotient rounds up to
        // 1.
        const double cells = std::ceil(kShortestStep / LengthOf(*step));
        *step = {step->x * cells, step->y * cells};
    }
}

double CellGrid::CellsPerPixel() const
{
    // A 10 by 10 cell at steps of 10 gives 11 * 11 / 100 = 1.21.
    return (first.Width() + 1) * (first.Height() + 1) / std::fabs(Determinant());
}

double CellGrid::RowsPerPixel() const
{
    // The inverse of the distance between rows: along (10, 0) and down (0, 0.5) give 10 / 5 = 2.
    return LengthOf(along) / std::fabs(Determinant());
}

int32_t CellGrid::Period() const
{
    // After a quarter turn it is down that lies level, so both are tried.
    for (const PVXExactPoint& step : {along, down})
        if (step.y == 0 && step.x == std::floor(step.x) && std::fabs(step.x) <= kDeviceLimit)
            return int32_t(std::fabs(step.x));
    return 0;
}

bool CellGrid::IsCoveredBy(int32_t width, int32_t height) const
{
    const auto covers = [&](const PVXExactPoint& right, const PVXExactPoint& below) {
        // Places at most a whole width apart stay so when rounded: steps of 7.5 land on 0, 8 and
        // 15, which a width of 8 covers.
        return right.y == 0 && below.x == 0 && std::fabs(right.x) <= width && std::fabs(below.y) <= height;
    };
    return covers(along, down) || covers(down, along);
}

bool CellGrid::CellsAdjoin() const
{
    constexpr double kRounding = 1e-6; // pixels
    const auto isWay = [](const PVXExactPoint& step, double x, double y) {
        return std::fabs(std::fabs(step.x) - x) < kRounding && std::fabs(std::fabs(step.y) - y) < kRounding;
    };
    return (isWay(along, first.Width(), 0) && isWay(down, 0, first.Height())) ||
           (isWay(down, first.Width(), 0) && isWay(along, 0, first.Height()));
}

CellGrid::Range CellGrid::WholeNumbers(double from, double to)
{
    // Put as a negation so that a NaN, too, ends in the empty range.
    if (!(from > -kFarthestIndex && to < kFarthestIndex && from <= to))
        return {0, -1};
    return {int64_t(std::ceil(from)), int64_t(std::floor(to))};
}

CellGrid::Range CellGrid::RowsIn(const ExactBox& box) const
{
    const double scale = 1 / Determinant();
    const auto rowAt = [&](double x, double y) {
        // With along (10, 0), down (0, 5) and the first cell at 0, y = 12 gives 10 * 12 / 50 = row
        // 2.4. The corners suffice because this is linear.
        return (along.x * (y - first.y0) - along.y * (x - first.x0)) * scale;
    };
    const auto [from, to] =
        std::minmax({rowAt(box.x0, box.y0), rowAt(box.x1, box.y0), rowAt(box.x0, box.y1), rowAt(box.x1, box.y1)});
    return WholeNumbers(from, to);
}

// A coordinate that stays the same along the row is within the box already: the rows were chosen by it.
CellGrid::Range CellGrid::ColumnsIn(const ExactBox& box, const PVXExactPoint& rowStart) const
{
    double from = -HUGE_VAL, to = HUGE_VAL;
    const auto keepBetween = [&](double low, double high, double start, double step) {
        if (step == 0)
            return;
        // A negative step swaps the ends: from 20 by -5, the box 0 to 10 holds columns 2 to 4.
        const auto [enters, leaves] = std::minmax({(low - start) / step, (high - start) / step});
        from = std::max(from, enters);
        to = std::min(to, leaves);
    };
    keepBetween(box.x0, box.x1, rowStart.x, along.x);
    keepBetween(box.y0, box.y1, rowStart.y, along.y);
    return WholeNumbers(from, to);
}

double CellGrid::MostPlacesIn(const ExactBox& box) const
{
    const double scale = 1 / std::fabs(Determinant());
    const auto linesOf = [&](const PVXExactPoint& step) {
        // A range of length 2.4 holds at most 3 whole numbers, which 2.4 + 1 covers.
        return (std::fabs(step.x) * box.Height() + std::fabs(step.y) * box.Width()) * scale + 1;
    };
    return linesOf(along) * linesOf(down);
}
