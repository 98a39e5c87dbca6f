/*
 * Builds paths from plain numbers and turns them into run sets, by filling them or by stroking
 * them first. A stroke sends the path's segments through the dasher into the stroker, which writes
 * an outline, and that outline is then filled like any other path. Results land in the one run set
 * of the drawing, so each fill or stroke replaces the last.
 */
#include "Tests/Graphics/Raster/Drawing.h"

#include "Tests/Graphics/Raster/RunPixels.h"

#include <gtest/gtest.h>

namespace {

PVXPoint At(double x, double y)
{
    return {FixedFromDouble(x), FixedFromDouble(y)};
}

} // namespace

Drawing::Drawing(const PVXFixedMatrix& matrix) : path(memory, matrix), runs(memory)
{
    // Several drawings may be alive at once, so these calls overlap with those of others; each is
    // matched by one cleanup in the destructor.
    PVXInitPathStroker();
    stroker = PVXNewPathStroker(memory);
    dasher = PVXNewPathDasher(memory);
}

Drawing::~Drawing()
{
    PVXDeletePathStroker(stroker);
    PVXDeletePathDasher(dasher);
    PVXCleanupPathStroker();
    // The scratch block is kept from one scan conversion to the next and given back here, while
    // the counted memory still exists.
    PVXDeletePtr(memory, scratch);
}

Drawing& Drawing::M(double x, double y)
{
    EXPECT_TRUE(path.MoveTo(At(x, y)));
    return *this;
}

Drawing& Drawing::L(double x, double y)
{
    EXPECT_TRUE(path.LineTo(At(x, y)));
    return *this;
}

Drawing& Drawing::C(double x1, double y1, double x2, double y2, double x3, double y3)
{
    EXPECT_TRUE(path.CurveTo(At(x1, y1), At(x2, y2), At(x3, y3)));
    return *this;
}

Drawing& Drawing::Z()
{
    EXPECT_TRUE(path.ClosePath());
    return *this;
}

Drawing& Drawing::Ellipse(double x, double y, double a, double b)
{
    // The length of the control arms for a quarter circle of radius 1. With a = 10 the arms along
    // x are about 5.52 long, and four such curves close the ellipse.
    const double k = 0.5522847498;
    M(x + a, y).C(x + a, y + k * b, x + k * a, y + b, x, y + b).C(x - k * a, y + b, x - a, y + k * b, x - a, y);
    return C(x - a, y - k * b, x - k * a, y - b, x, y - b).C(x + k * a, y - b, x + a, y - k * b, x + a, y).Z();
}

Drawing& Drawing::Polygon(const std::vector<PVXPoint>& corners)
{
    // There must be at least one corner. The corners are Fixed already and skip the conversion
    // that M and L do.
    path.MoveTo(corners[0]);
    for (size_t i = 1; i < corners.size(); ++i)
        path.LineTo(corners[i]);
    return Z();
}

const PVXRunArray& Drawing::Fill(PVXFillRule rule, const PVXRect16& bounds)
{
    EXPECT_TRUE(ScanConvertPath(runs, path, rule, bounds, scratch));
    EXPECT_EQ(RowFault(runs.Runs()), "");
    return runs.Runs();
}

const PVXRunArray& Drawing::FillUnbroken(PVXFillRule rule, const PVXRect16& bounds)
{
    EXPECT_TRUE(ScanConvertUnbroken(runs, path, rule, bounds, scratch));
    EXPECT_EQ(RowFault(runs.Runs()), "");
    return runs.Runs();
}

const PVXRunArray& Drawing::Stroke(const PVXRect16& bounds)
{
    // The segments of a path are in device space already, so the outline must not be transformed a
    // second time.
    PVXPath outline(memory, kIdentityFixedMatrix);
    StrokeTo(outline, bounds);
    // The outline may overlap itself, at joins for example; the nonzero rule keeps overlaps of the
    // same direction filled, where even-odd would punch holes.
    EXPECT_TRUE(ScanConvertPath(runs, outline, kNonZero, bounds, scratch));
    EXPECT_EQ(RowFault(runs.Runs()), "");
    return runs.Runs();
}

void Drawing::StrokeTo(PVXPath& outline, const PVXRect16& bounds)
{
    std::vector<Fixed> lengths;
    for (const double dash : dashes)
        lengths.push_back(FixedFromDouble(dash));

    const PVXStrokeBlock block = {.lineWidth = FixedFromDouble(width),
                                  .cap = cap,
                                  .join = join,
                                  .miterLimit = FixedFromDouble(miterLimit),
                                  .matrix = path.Matrix(),
                                  .limit = bounds,
                                  .output = &outline,
                                  .strokeAdjust = strokeAdjust,
                                  .arcsAsCurves = arcsAsCurves,
                                  .flatness = kStrokeFlatness};
    // Built from the block that the stroker gets too, so that the dasher judges what is in sight
    // by the same pen.
    const Pen pen(block);
    // The stroker has to be started before the dasher, which writes into it, and ended after it,
    // so that the last dash still arrives. Without dashes the count is 0 and the path takes the
    // same route.
    EXPECT_TRUE(PVXBeginStrokePath(stroker, block));
    EXPECT_TRUE(PVXBeginDashPath(dasher, {.dashCount = int32_t(lengths.size()),
                                          .dashes = lengths.data(),
                                          .phase = FixedFromDouble(phase),
                                          .matrix = path.Matrix(),
                                          .output = StrokerInput(stroker),
                                          .flatness = kStrokeFlatness,
                                          .sight = PenSight(bounds, &pen, kCapRadii)}));
    EXPECT_TRUE(DasherInput(dasher)->Add(path.Segments(), path.SegmentCount()));
    EXPECT_TRUE(PVXEndDashPath(dasher));
    EXPECT_TRUE(PVXEndStrokePath(stroker));
}
