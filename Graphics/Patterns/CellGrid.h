#pragma once

#include "Graphics/Raster/Matrix.h"

// A box in device pixels, without a limit.
struct ExactBox {
    double Width() const { return x1 - x0; }
    double Height() const { return y1 - y0; }

    double x0, y0, x1, y1;
};

// The box around the mapped corners.
ExactBox MapRectBounds(const PVXMatrix& matrix, const PVXRect& rect);

// Where the cells of a pattern lie on the device. The place of a cell is the top left corner of its box.
class CellGrid {
public:
    CellGrid(const PVXRect& bounds, const PVXPoint& step, const PVXMatrix& matrix);

    const ExactBox& FirstCell() const { return first; }
    // A step of 0, a cell without a size or a matrix that flattens it: there is nothing to paint.
    bool IsEmpty() const;

    // Leaves out cells that follow each other so closely that they land on the same pixels.
    void ThinOut();
    double CellsPerPixel() const;
    double RowsPerPixel() const;
    // The whole pixels after which every device row repeats itself; 0 when it does not.
    int32_t Period() const;
    // Whether blocks of that size cover everything when they are put on the pixels nearest to the places.
    bool IsCoveredBy(int32_t width, int32_t height) const;

    // Whether each cell begins where the last one ends, in upright rows and columns.
    bool CellsAdjoin() const;

    // No less than the cells, and than the rows, that ForPlacesIn would walk.
    double MostPlacesIn(const ExactBox& box) const;
    // Calls visit(place) for the cells whose place lies in the box: row by row, each in the order of its columns.
    template<class Visit>
    void ForPlacesIn(const ExactBox& box, Visit visit) const
    {
        const Range rows = RowsIn(box);
        for (int64_t row = rows.first; row <= rows.last; ++row) {
            const PVXExactPoint start = {first.x0 + double(row) * down.x, first.y0 + double(row) * down.y};
            const Range columns = ColumnsIn(box, start);
            for (int64_t column = columns.first; column <= columns.last; ++column)
                visit(PVXExactPoint{start.x + double(column) * along.x, start.y + double(column) * along.y});
        }
    }

private:
    struct Range {
        int64_t first, last;
    };

    static Range WholeNumbers(double from, double to);
    double Determinant() const { return along.x * down.y - along.y * down.x; }
    Range RowsIn(const ExactBox& box) const;
    Range ColumnsIn(const ExactBox& box, const PVXExactPoint& rowStart) const;

    ExactBox first;
    PVXExactPoint along; // from one column to the next
    PVXExactPoint down;  // from one row to the next
};
