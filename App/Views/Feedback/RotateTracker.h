#pragma once

#include "App/Views/Feedback/TrackFeedback.h"

// A drag that turns the selection about a pivot.
class RotateTracker : public TrackFeedback {
public:
    using TrackFeedback::TrackFeedback;

    bool Step(MouseTracker& tracker) final;
    void ShowSlowReadouts() final { ShowRotationInfo(); }

protected:
    virtual Matrix4 Update(const IntPoint& point) = 0; // the rotation, about the origin

    void SetPivot(ViewWindow& document, const Vector3& point);
    bool TrackRotation(const IntPoint& click);
    void ReadModifierState(const MouseTracker& tracker);

    bool snap = false;   // Shift is held
    Point2D pivotScreen; // on the page

private:
    void ShowRotationInfo() const;

    Vector3 pivot;
};
