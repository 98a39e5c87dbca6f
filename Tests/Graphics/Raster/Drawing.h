#pragma once

#include "Graphics/Raster/ScanConvert.h"
#include "Graphics/Raster/Strokes/Stroker.h"
#include "Tests/Graphics/Raster/TestMemory.h"

#include <vector>

// A path with what it takes to fill and stroke it; everything goes through one counted memory.
class Drawing {
public:
    explicit Drawing(const PVXFixedMatrix& matrix = kIdentityFixedMatrix);
    ~Drawing();

    Drawing& M(double x, double y);
    Drawing& L(double x, double y);
    Drawing& C(double x1, double y1, double x2, double y2, double x3, double y3);
    Drawing& Z();
    Drawing& Ellipse(double x, double y, double a, double b);
    Drawing& Polygon(const std::vector<PVXPoint>& corners);

    // The runs stay valid until the next call. Their rows are checked.
    const PVXRunArray& Fill(PVXFillRule rule, const PVXRect16& bounds = kWholePlane);
    const PVXRunArray& FillUnbroken(PVXFillRule rule, const PVXRect16& bounds = kWholePlane);
    const PVXRunArray& Stroke(const PVXRect16& bounds = kWholePlane);
    // Adds the outline of the stroke to the path.
    void StrokeTo(PVXPath& outline, const PVXRect16& bounds = kWholePlane);

    TestMemory memory;
    PVXPath path;
    PVXRunSet runs;
    void* scratch = nullptr;

    double width = 1;
    int32_t cap = kButtCap;
    int32_t join = kMiterJoin;
    double miterLimit = 10;
    bool strokeAdjust = false;
    bool arcsAsCurves = false;
    std::vector<double> dashes;
    double phase = 0;

private:
    PVXPathStroker* stroker;
    PVXPathDasher* dasher;
};
