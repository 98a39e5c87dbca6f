#pragma once

#include "App/Geometry/Fixed.h"

// Shapes of a cubic whose ends P0, P3 and end tangents are given. The tangents meet in X; a shape (a, b)
// has the control points X + a (P0 - X) and X + b (P3 - X). With a curve point written as
// X + u (P0 - X) + v (P3 - X), the extents of a shape are the smallest values along the curve of
//     r1 = (2 u + v) / sqrt 5,  r2 = (u + 2 v) / sqrt 5,  r3 = (u + v) / sqrt 2.
// Fitting measures these on its samples and finds the shape here instead of searching for it.
struct ShapeRecord {
    Fract a, b;
    Fract r1, r2;
    Fract normal[3]; // unit, of the surface (r1, r2, r3)(a, b)

    ShapeRecord Mirrored() const { return {b, a, r2, r1, {normal[1], normal[0], normal[2]}}; }
};

// Shapes with the same r3, in equal steps of r2 - r1 from 0 upwards. Those below 0 are their mirror images.
struct ShapeRow {
    static constexpr int kMostRecords = 12;

    Fract key;   // r3
    Fixed scale; // records per unit of r2 - r1
    int count;
    ShapeRecord records[kMostRecords]; // the first is symmetric
};

struct ShapeTable {
    static constexpr int kRowCount = 108;

    int NearestRow(Fract r3) const;

    // The directions c (P0 - X) - s (P3 - X) across which r1, r2 and r3 are measured: x is c, y is s.
    FixedVector directions[3];
    ShapeRow rows[kRowCount];
};

// Computed at the first call.
const ShapeTable& FitShapeTable();

struct ShapeMatch {
    Fract a, b;
    Fixed miss; // the largest difference between the measured extents and those of the shape
};

// `extents` are the measured ones as distances, `normalisers` (positive) the distances that stand for 1.
// A shape that misses by `limit` at most is taken at once.
ShapeMatch LookUpShapeTable(const Fixed (&extents)[3], const Fixed (&normalisers)[3], Fixed limit);
// For extents given as r1, r2 and r3; computes with the rounding of the plug-ins' fixed-point suite.
ShapeMatch LookUpShapeTableByRatios(const Fract (&ratios)[3], const Fixed (&normalisers)[3], Fixed limit);
