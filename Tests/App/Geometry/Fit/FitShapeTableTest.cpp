/*
 * Checks a table of curve shapes that is searched by three measured extents. A shape is given by
 * its two handle lengths a and b, and its extents are recomputed here in doubles to verify the
 * stored records. The same measure then feeds lookups with shapes from the table, their mirror
 * images, shapes between the records and values outside its range.
 */
#include "App/Geometry/Fit/FitShapeTable.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace {

constexpr Fixed kUnit = 100 * kFixedOne; // the normalisers: distances of a hundred units

// 9 is larger than the measure of any shape, so the first point on the curve replaces it.
struct Ratios {
    double r1 = 9, r2 = 9, r3 = 9;
};

// The extents of a shape, by walking along its curve.
Ratios Measure(double a, double b)
{
    Ratios ratios;
    for (int i = 0; i <= 2000; i++) {
        const double t = i / 2000.0;
        const double s = 1 - t;
        // The curve runs from (1, 0) to (0, 1) with its handles at (a, 0) and (0, b). The three
        // measures are its least distances from the corner along the directions (2, 1), (1, 2) and
        // (1, 1). With a = b = 1, u + v stays 1 and r3 is 1/√2.
        const double u = s * s * s + 3 * s * s * t * a;
        const double v = t * t * t + 3 * s * t * t * b;
        ratios.r1 = std::min(ratios.r1, (2 * u + v) / std::sqrt(5));
        ratios.r2 = std::min(ratios.r2, (u + 2 * v) / std::sqrt(5));
        ratios.r3 = std::min(ratios.r3, (u + v) / std::sqrt(2));
    }
    return ratios;
}

// Scales the ratios to extents: 0.5 with a normaliser of 100 units gives 50 units.
ShapeMatch LookUp(const Ratios& ratios, const Fixed (&normalisers)[3], double limit)
{
    const double values[] = {ratios.r1, ratios.r2, ratios.r3};
    Fixed extents[3];
    for (int k = 0; k < 3; k++)
        extents[k] = static_cast<Fixed>(values[k] * normalisers[k]);
    return LookUpShapeTable(extents, normalisers, FixedFromDouble(limit));
}

} // namespace

TEST(FitShapeTable, HoldsTheMeasuresOfItsShapes)
{
    int records = 0;
    for (const ShapeRow& row : FitShapeTable().rows) {
        for (int i = 0; i < row.count; i++) {
            const ShapeRecord& record = row.records[i];
            const Ratios ratios = Measure(FractToDouble(record.a), FractToDouble(record.b));
            EXPECT_NEAR(FractToDouble(record.r1), ratios.r1, 1e-6);
            EXPECT_NEAR(FractToDouble(record.r2), ratios.r2, 1e-6);
            EXPECT_NEAR(FractToDouble(row.key), ratios.r3, 1e-6);
            // Within a row r2 - r1 grows in equal steps from zero, so that scale turns the
            // difference directly into the index of a record.
            EXPECT_NEAR(FractToDouble(record.r2 - record.r1) * FixedToDouble(row.scale), row.count == 1 ? 0 : i, 1e-3);
            records++;
        }
    }
    EXPECT_EQ(records, 605);

    // Fixed numbers, so that an error shared by the table and Measure would still be noticed.
    const ShapeRecord& record = FitShapeTable().rows[50].records[0];
    EXPECT_NEAR(FractToDouble(record.a), 0.467290, 1e-6);
    EXPECT_NEAR(FractToDouble(record.r1), 0.348329, 1e-6);
    EXPECT_NEAR(FractToDouble(record.normal[0]), 0.517870, 1e-6);
    EXPECT_NEAR(FractToDouble(record.normal[2]), -0.680898, 1e-6);
    EXPECT_NEAR(FractToDouble(FitShapeTable().rows[50].records[6].b), 0.106061, 2e-5);
}

TEST(FitShapeTable, FindsItsOwnShapesAndTheirMirrorImages)
{
    for (int row : {0, 1, 20, 40, 50, 63, 80, 107}) {
        const ShapeRecord& record = FitShapeTable().rows[row].records[FitShapeTable().rows[row].count - 1];
        const Ratios ratios = {FractToDouble(record.r1), FractToDouble(record.r2),
                               FractToDouble(FitShapeTable().rows[row].key)};
        const ShapeMatch match = LookUp(ratios, {kUnit, kUnit, kUnit}, 0.01);
        EXPECT_EQ(match.a, record.a) << row;
        EXPECT_EQ(match.b, record.b) << row;
        // Swapping r1 and r2 mirrors the shape. The rows start at r1 = r2 and hold one side, so
        // the answer has to come back with a and b exchanged.
        const ShapeMatch mirrored = LookUp({ratios.r2, ratios.r1, ratios.r3}, {kUnit, kUnit, kUnit}, 0.01);
        EXPECT_EQ(mirrored.a, record.b) << row;
        EXPECT_EQ(mirrored.b, record.a) << row;
    }
}

TEST(FitShapeTable, WalksToAShapeThatMissesByLittle)
{
    // Unequal normalisers give the ratios different weights: an error of 0.003 counts 0.3 units at
    // 100, but 0.1 at a third of it.
    const Fixed normalisers[][3] = {
        {kUnit, kUnit, kUnit}, {kUnit, kUnit / 3, kUnit / 2}, {kUnit / 5, kUnit, kUnit / 4}};
    for (double a = 0.05; a < 0.95; a += 0.1) {
        for (double b = 0.05; b < 0.95; b += 0.1) {
            const Ratios ratios = Measure(a, b);
            for (const auto& normaliser : normalisers) {
                const ShapeMatch match = LookUp(ratios, normaliser, 0);
                // Neighbouring shapes lie half a unit apart.
                EXPECT_LT(FixedToDouble(match.miss), 0.6) << a << ' ' << b;
                const Fract measured[3] = {FractFromDouble(ratios.r1), FractFromDouble(ratios.r2),
                                           FractFromDouble(ratios.r3)};
                // Passing the ratios directly must find an equally good match. The misses are
                // compared, not a and b, with some room for rounding in the extents.
                const ShapeMatch same = LookUpShapeTableByRatios(measured, normaliser, 0);
                EXPECT_NEAR(FixedToDouble(same.miss), FixedToDouble(match.miss), 0.1) << a << ' ' << b;
            }
        }
    }
}

TEST(FitShapeTable, StaysInsideForMeasuresBeyondIt)
{
    // Ratios below and above what shapes can have must end at the outermost shapes, a = 0 and a =
    // 1, and not outside the rows.
    EXPECT_EQ(LookUp({0, 0, 0}, {kUnit, kUnit, kUnit}, 1000).a, 0);
    EXPECT_EQ(LookUp({1, 1, 1}, {kUnit, kUnit, kUnit}, 1000).a, kFractOne);
    // Mirrored measures must miss by the same amount even where no shape comes close.
    EXPECT_EQ(LookUp({0, 1, 0.5}, {kUnit, kUnit, kUnit}, 0).miss, LookUp({1, 0, 0.5}, {kUnit, kUnit, kUnit}, 0).miss);
}
