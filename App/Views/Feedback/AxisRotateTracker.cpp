/*
 * Turns the selection about one axis by the angle the mouse sweeps around the pivot. Run fixes the
 * axis and the start angle once, at the click; Update then builds each rotation afresh from that
 * start angle, so steps don't add up their errors, while wayDegrees keeps the running total with
 * its full turns.
 */
#include "App/Views/Feedback/AxisRotateTracker.h"

#include "App/Framework/Drawing/MouseTracker.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/Angles.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/Objects/Scene3D.h"

#include <bit>

namespace {

constexpr double kFullTurn = 360, kSnapStep = 45;

// By the direction of view (along x, y and z, then against them) and the tool's axis.
constexpr Vector3 kWorldAxes[6][3] = {
    {{0, 0, 1}, {0, 1, 0}, {1, 0, 0}},   {{-1, 0, 0}, {0, 0, -1}, {0, 1, 0}}, {{-1, 0, 0}, {0, 1, 0}, {0, 0, 1}},
    {{0, 0, -1}, {0, 1, 0}, {-1, 0, 0}}, {{-1, 0, 0}, {0, 0, 1}, {0, -1, 0}}, {{1, 0, 0}, {0, 1, 0}, {0, 0, -1}},
};

// The object's own axis that lies closest to the world's, pointing the way in which that coordinate grows.
Vector3 ClosestAxisOf(const Object3D& object, const Vector3& worldAxis)
{
    Vector3 translation, angles, scale;
    object.GetMatrix().Decompose(translation, angles, scale);
    Matrix4 frame;
    frame.RotateX(angles.x);
    frame.RotateY(angles.y);
    frame.RotateZ(angles.z);

    // A world axis here has just one coordinate that isn't zero, and that one alone decides how
    // close an own axis lies.
    const int coordinate = worldAxis.x != 0 ? 0 : worldAxis.y != 0 ? 1 : 2;
    Vector3 closest;
    for (const Vector3& unit : {Vector3(1, 0, 0), Vector3(0, 1, 0), Vector3(0, 0, 1)}) {
        const Vector3 own = Normalized(TransformVector3(unit, frame));
        if (std::abs(own[coordinate]) >= std::abs(closest[coordinate]))
            closest = own;
    }
    return closest[coordinate] > 0 ? closest : -closest;
}

} // namespace

double SnapAngle(double degrees)
{
    // 100 gives 90; 350 rounds to 360, which becomes 0 like no turn at all.
    const double snapped = std::floor(degrees / kSnapStep + 0.5) * kSnapStep;
    return snapped > 0 && snapped < kFullTurn ? snapped : 0;
}

double SweptAngle(double from, double to, bool snaps)
{
    // Crossing the half turn makes the difference negative: from 170 to -170 it is -340, so the
    // sweep is 20.
    const double swept = to < from ? to - from + kFullTurn : to - from;
    return snaps ? SnapAngle(swept) : swept;
}

bool AxisRotateTracker::Run(ViewWindow& document, const IntPoint& click, const Vector3& about, RotationAxis toolAxis)
{
    // The keys come first because ChooseAxis looks at snap.
    ReadModifierState(MouseTracker(*document.viewPort, click.x, click.y));
    SetPivot(document, about);
    axisIndex = toolAxis;
    axis = ChooseAxis();
    startAngle = PlaneAngle(click);
    return TrackRotation(click);
}

Vector3 AxisRotateTracker::ChooseAxis() const
{
    // The lowest set bit of the code picks the row, so it must be among the first six bits.
    const int direction = std::countr_zero(static_cast<uint32_t>(mapping->camera.GetViewAxisCode()));
    const Vector3& worldAxis = kWorldAxes[direction][axisIndex - kRotateAboutX];
    PtrList<Object3D> selected;
    if (snap && window->GetScene()->CollectSelected(selected) == 0 && selected.Count() == 1)
        return ClosestAxisOf(*selected[0], worldAxis);
    return worldAxis;
}

double AxisRotateTracker::PlaneAngle(const IntPoint& point) const
{
    const Point2D arm = mapping->DeviceToPage(point) - pivotScreen;
    // The axis into the screen counts its angle the other way round from the other two.
    return ToDegrees(std::atan2(double{axisIndex == kRotateAboutZ ? arm.y : -arm.y}, arm.x));
}

Matrix4 AxisRotateTracker::Update(const IntPoint& point)
{
    const double swept = SweptAngle(startAngle, PlaneAngle(point), snap);
    // Takes the shorter way from the last total: after 350, a sweep of 10 adds 20 and gives 370.
    wayDegrees += std::remainder(swept - wayDegrees, kFullTurn);
    Matrix4 rotation;
    rotation.RotateAxis(axis, swept);
    return rotation;
}
