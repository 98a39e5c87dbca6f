/*
 * Adds up the twentyfold areas beside the segments and divides once at the end.
 */
#include "App/Geometry/Contour/AreaWithinCurves.h"

#include "App/Geometry/Contour/Path2D.h"

double SignedAreaWithinCurves(const Path2D& contour)
{
    // A chord's area is half its cross product, hence 10 of 20 parts.
    double sum = 10 * Cross(contour.GetEndPoint(), contour.start); // what closes an open one
    for (int32_t i = 0; i < contour.segments.Count(); i++)
        sum += TwentyfoldAreaBeside(contour.segments[i]->Curve(contour.GetAnchor(i)));
    return sum / 20;
}
