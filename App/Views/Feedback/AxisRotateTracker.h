#pragma once

#include "App/Views/Feedback/RotateTracker.h"

// As the viewer sees them: across the screen, up it, and into it.
enum RotationAxis { kRotateAboutX = 1, kRotateAboutY = 2, kRotateAboutZ = 3 };

// Turns about one axis, by the angle that the mouse sweeps around the pivot; with Shift in steps of 45 degrees. The
// axis is the world's. When Shift is held at the click and one object is selected, it is the closest of that object's.
class AxisRotateTracker : public RotateTracker {
public:
    using RotateTracker::RotateTracker;

    // As TrackWithFeedback.
    bool Run(ViewWindow& document, const IntPoint& click, const Vector3& about, RotationAxis toolAxis);
    Vector3 Way() const { return axis * wayDegrees; } // that the drag has gone: see UserTurn

private:
    Matrix4 Update(const IntPoint& point) override;
    Vector3 ChooseAxis() const;
    double PlaneAngle(const IntPoint& point) const;

    RotationAxis axisIndex = kRotateAboutZ;
    Vector3 axis;
    double startAngle = 0, wayDegrees = 0;
};

double SnapAngle(double degrees); // to the closest multiple of 45 below 360; 0 for a negative one
// From 0 up to 360, between two angles of -180 to 180 degrees.
double SweptAngle(double from, double to, bool snaps);
