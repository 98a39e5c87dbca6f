/*
 * Draws the level lines of small grids as filled outlines and smooths their values. GridOf turns
 * rows of numbers into a grid, MakeArt adds the outlines to a list of art and their paint to a
 * table, and the tests measure areas or ask which nodes lie inside. Smoothing is checked against
 * sums that can be done by hand.
 */
#include "App/Render/Shading/Grid.h"

#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paths/ArtPath.h"

#include <gtest/gtest.h>
#include <random>

namespace {

// The rows must not be empty and must be as long as the first. With this extent the nodes are one
// unit apart, so areas come out in cells.
Grid GridOf(const std::vector<std::vector<float>>& rows)
{
    Grid grid(static_cast<int32_t>(rows.size()), static_cast<int32_t>(rows[0].size()));
    grid.SetExtent({grid.Rows() - 1.0f, grid.Columns() - 1.0f});
    for (int32_t row = 0; row < grid.Rows(); row++)
        for (int32_t column = 0; column < grid.Columns(); column++)
            grid.At(row, column) = rows[row][column];
    return grid;
}

const ArtPath& AsPath(const Art* art)
{
    return static_cast<const ArtPath&>(*art);
}

} // namespace

TEST(Grid, OutlinesWhatALevelCutsOut)
{
    const struct {
        const char* what;
        std::vector<std::vector<float>> values;
        std::vector<double> areas;
    } cases[] = {
        {"all below", {{0, 0}, {0, 0}}, {}},
        {"all above", {{9, 9}, {9, 9}}, {}},
        {"a slope", {{0, 0, 0}, {20, 20, 20}}, {0.5}},
        {"all but the first corner", {{10, 0}, {0, 0}}, {0.875}},
        {"a hill", {{0, 0, 0}, {0, 10, 0}, {0, 0, 0}}, {0.5}},
        {"a saddle on the border", {{10, 0}, {0, 10}}, {0.125, 0.125}},
        {"nodes on the level", {{0, 0}, {5, 5}, {10, 10}}, {1}},
    };
    // Where a level meets the border, the low part is outlined: the slope from 0 to 20 passes 5
    // after a quarter, and 0.25 * 2 = 0.5. The hill doesn't touch the border, so its own diamond
    // of 0.5 is outlined. In the saddle the low corners are cut off singly, 0.5 * 0.5 / 2 = 0.125
    // each.
    for (const auto& c : cases) {
        PaintAttributeTable attributes;
        ArtList art;
        ASSERT_EQ(GridOf(c.values).MakeArt(attributes, 5, art, ColorValue::Gray(0.5f)), std::ssize(c.areas)) << c.what;
        for (int32_t i = 0; i < art.Count(); i++) {
            const ArtPath& band = AsPath(art[i]);
            EXPECT_NEAR(band.path.Area(), c.areas[i], 1e-6) << c.what;
            EXPECT_EQ(band.flags & kArtPainted, kArtFilled) << c.what;
            EXPECT_EQ(band.shadeLevel, 5) << c.what;
            EXPECT_EQ(attributes[band.attrIndex].fillColor.c, 0.5f) << c.what;
        }
    }
}

TEST(Grid, OutlinesOfARoughFieldAreClosedAndSeparateHighFromLow)
{
    // The fixed seed gives the same fields on each run.
    std::mt19937 random(1);
    for (int round = 0; round < 50; round++) {
        std::vector<std::vector<float>> values(9, std::vector<float>(7));
        for (std::vector<float>& row : values)
            for (float& value : row)
                value = static_cast<float>(random() % 10);
        values[0][0] = 0;
        values[0][1] = 9; // the border is crossed, so what lies in no outline is high

        PaintAttributeTable attributes;
        ArtList art;
        Grid grid = GridOf(values);
        grid.SetExtent({800, 600});
        // A level between whole numbers passes through no node.
        grid.MakeArt(attributes, 4.5f, art, ColorValue::Gray(0));
        for (const Art* band : art)
            ASSERT_EQ(AsPath(band).path.GetEndPoint(), AsPath(band).path.start);
        // Nodes on the border are left out, since they can lie on an outline.
        for (int row = 1; row < 8; row++) {
            for (int column = 1; column < 6; column++) {
                const Point2D node = grid.CellPoint(row, column);
                const auto holds = [&](const Art* band) { return AsPath(band).path.Contains(node) == kPointInside; };
                // Outlines may be nested, so the parity decides: a hill within a low part lies in
                // two outlines and is high again.
                ASSERT_EQ(std::ranges::count_if(art, holds) % 2 == 1, values[row][column] < 4.5f) << round;
            }
        }
    }
}

TEST(Grid, SmoothsInnerNodesFromTheValuesBefore)
{
    Grid grid = GridOf({{0, 0, 0, 0}, {0, 16, 1, 0}, {0, 0, 0, 8}});
    grid.Smooth(false, false);
    // A node keeps half of its value and takes a sixteenth of each of its eight neighbours: 16 / 2
    // + 1 / 16.
    EXPECT_FLOAT_EQ(grid.At(1, 1), 8.0625f);
    // From the old values: 1 / 2 + 16 / 16 + 8 / 16 = 2, moved by 0.001. With the 8.0625 just
    // computed next to it the sum would be about 1.504.
    EXPECT_FLOAT_EQ(grid.At(1, 2), 2.001f) << "kept off whole numbers";
    EXPECT_EQ(grid.At(2, 3), 8);
}

TEST(Grid, SmoothsAcrossASeam)
{
    Grid grid = GridOf({{0, 0, 0}, {0, 8, 0}, {0, 0, 0}, {0, 0, 0}});
    grid.Smooth(true, false);
    // The first and last rows are one, so the first, no longer a border, gets 8 / 16 from the node
    // below it.
    EXPECT_FLOAT_EQ(grid.At(0, 1), 0.5f);
    EXPECT_FLOAT_EQ(grid.At(3, 1), 0.5f) << "which is the same row";
    EXPECT_EQ(grid.At(1, 0), 0) << "the other border stays";
}
