#include "App/Geometry/Contour/AreaWithinCurves.h"

#include "App/Geometry/Contour/Path2D.h"

double SignedAreaWithinCurves(const Path2D& contour)
{
    double sum = 10 * Cross(contour.GetEndPoint(), contour.start); // what closes an open one
    for (int32_t i = 0; i < contour.segments.Count(); i++) {
        const auto [a, b, c, d] = contour.segments[i]->Curve(contour.GetAnchor(i));
        sum += 6 * (Cross(a, b) + Cross(c, d)) + 3 * (Cross(a, c) + Cross(b, c) + Cross(b, d)) + Cross(a, d);
    }
    return sum / 20;
}
