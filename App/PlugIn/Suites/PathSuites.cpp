/*
 * Offers 2D and 3D paths to plug-ins as rows of knots, each with a point and two handles.
 * KnotFunctions writes the shared functions once for both kinds of path; each call wraps the path
 * in a KnotReader or Knots for its own duration, so nothing is kept between calls. Creation
 * differs by kind and is added in the two suites at the end, along with the bounds of 2D paths.
 */
#include "App/PlugIn/Suites/HostSuites.h"
#include "App/PlugIn/Suites/Slot.h"
#include "App/Scene/Paths/Path3DKnots.h"

// `get` is a member function of KnotReader, so one template covers the point and both handles.
template<class Path, auto get>
static constexpr auto kKnotGetter = Slot([](Path& path, int32_t k, typename PathKind<Path>::Point& point) {
    const KnotReader knots(path);
    // For a knot that does not exist, the caller's point keeps its old value.
    if (knots.Has(k))
        point = (knots.*get)(k);
});

// Like the getter, but it answers: false if there is no knot k, otherwise whatever the setter
// returns.
template<class Path, auto set>
static constexpr auto kKnotSetter = Slot([](Path& path, int32_t k, const typename PathKind<Path>::Point& point) {
    Knots knots(path);
    return knots.Has(k) && (knots.*set)(k, point);
});

template<class Path, class Face, class FacePoint>
static constexpr ZVKnotFunctions<Face, FacePoint> KnotFunctions()
{
    using Point = typename PathKind<Path>::Point;
    // The count comes from the last index: knots 0 to 3 make 4 points.
    return {
        .DisposePath = Slot([](Path* path) { delete path; }),
        .Clone = Slot([](const Path& path) { return path.Clone(); }),
        .CountPoints = Slot([](Path& path) { return KnotReader(path).Last() + 1; }),
        .GetPoint = kKnotGetter<Path, &KnotReader<Path>::Anchor>,
        .GetInHandle = kKnotGetter<Path, &KnotReader<Path>::InHandle>,
        .GetOutHandle = kKnotGetter<Path, &KnotReader<Path>::OutHandle>,
        .SetPoint = kKnotSetter<Path, &Knots<Path>::SetPoint>,
        .SetInHandle = kKnotSetter<Path, &Knots<Path>::SetInHandle>,
        .SetOutHandle = kKnotSetter<Path, &Knots<Path>::SetOutHandle>,
        .AppendPoint = Slot([](Path& path, const Point& point) { return Knots(path).AppendPoint(point); }),
        .InsertPoint =
            Slot([](Path& path, int32_t k, const Point& point) { return Knots(path).InsertPoint(k, point); }),
        .DeletePoint = Slot([](Path& path, int32_t k) {
            Knots knots(path);
            // Has is asked first, so DeletePoint only ever gets the index of an existing knot.
            return knots.Has(k) && knots.DeletePoint(k);
        }),
    };
}

template<auto bounds>
static constexpr auto kBoundsGetter = Slot([](const Path2D& path, Point2D& min, Point2D& max) {
    min = (path.*bounds)().MinCorner();
    max = (path.*bounds)().MaxCorner();
});

// The parts are filled by position: creation, knot functions, then exact bounds ahead of the plain
// ones. The last two have the same signature, so the order here alone tells them apart.
const ZVPath2DSuite kZVPath2D = {
    {.NewPath = Slot([] { return new Path2D; })},
    KnotFunctions<Path2D, ZVPath2D, ZVPoint2D>(),
    kBoundsGetter<&Path2D::GetExactBounds>,
    kBoundsGetter<&Path2D::GetBounds>,
};

const ZVPath3DSuite kZVPath3D = {
    {
        .NewPath = Slot([] { return new Path3D; }),
        .NewPathAt = Slot([](const Vector3& start) { return new Path3D(start); }),
    },
    KnotFunctions<Path3D, ZVPath3D, ZVPoint3D>(),
};
