/*
 * Measures the area and moment of plane art by following its contours, as a reference for volumes.
 */
#include "Tests/App/Scene/Solids/BuilderFixture.h"

#include "App/Scene/Solids/ContourPieces.h"

// Sums thin horizontal strips from x = 0 to the contour.
PlaneMeasures::PlaneMeasures(Art& art)
{
    constexpr int kSteps = 500;
    for (const ArtPath* path : PathsOf(art)) {
        for (int32_t i = 0; i < path->path.segments.Count(); i++) {
            const Bezier2D curve = CubicOf(path->path, i);
            for (int step = 0; step < kSteps; step++) {
                const double t = (step + 0.5) / kSteps;
                // Falling parts count as positive, so clockwise contours add and holes drawn the
                // other way subtract.
                const double x = curve.PointAt(t).x, fall = -curve.Derivative(t).y / kSteps;
                area += x * fall;
                // The integral of |x| from 0 to x, which weights both sides of the axis
                // positively.
                moment += x * std::fabs(x) / 2 * fall;
            }
        }
    }
}
