#pragma once

#include "App/Geometry/Contour/Path2D.h"

// A contour as a sequence of knots, each an anchor with an incoming and an outgoing handle, which is how
// the planar-map runs and plug-ins read and build contours.
//
// A handle that lies on its anchor is retracted. A segment between two retracted handles is a line, any
// other a curve; the operations keep it so. On a closed contour the first and the last knot are read
// with the same handles. A null contour, a null point or a knot that does not exist changes nothing. The operations
// that edit answer 1, or 0 for such arguments and when there is no memory.
struct ZVPath2D {
    static Path2D* NewPath();
    static void DisposePath(Path2D* path);
    static Path2D* Clone(const Path2D* path);

    static int32_t CountPoints(const Path2D* path);
    static void GetPoint(const Path2D* path, int32_t knot, Point2D* point);
    static void GetInHandle(const Path2D* path, int32_t knot, Point2D* point);
    static void GetOutHandle(const Path2D* path, int32_t knot, Point2D* point);

    static int32_t SetPoint(Path2D* path, int32_t knot, const Point2D* point); // its handles stay
    static int32_t SetInHandle(Path2D* path, int32_t knot, const Point2D* point);
    static int32_t SetOutHandle(Path2D* path, int32_t knot, const Point2D* point);

    static int32_t AppendPoint(Path2D* path, const Point2D* point);
    static int32_t InsertPoint(Path2D* path, int32_t knot, const Point2D* point); // before the knot
    static int32_t DeletePoint(Path2D* path, int32_t knot);

    static void GetTightBounds(const Path2D* path, Point2D* min, Point2D* max); // of the curve
    static void GetControlBounds(const Path2D* path, Point2D* min, Point2D* max);
};
