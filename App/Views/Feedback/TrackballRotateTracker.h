#pragma once

#include "App/Views/Feedback/Quaternion.h"
#include "App/Views/Feedback/RotateTracker.h"

// Turns as if the mouse rolled a ball that lies around the pivot. Shift locks it to the horizontal or the vertical
// axis.
class TrackballRotateTracker : public RotateTracker {
public:
    using RotateTracker::RotateTracker;

    bool Run(ViewWindow& document, const IntPoint& click, const Vector3& about); // as TrackWithFeedback

private:
    enum Lock { kLockedToX = 1, kLockedToY = 2, kFree = 7 };

    Matrix4 Update(const IntPoint& point) override;
    Point2D VectorTo(const IntPoint& point) const;
    void ChooseLock(const Point2D& vector);
    Quaternion TrackballRotation(const Point2D& from, const Point2D& to) const;

    IntPoint pivotDevice;
    Point2D startVector; // pixels
    Point2D lastVector;
    Lock lockMode = kFree;
    Quaternion total;
};

// Onto a ball, which goes over into a hyperbolic sheet so that every point has a place on it.
Vector3 ProjectToTrackball(double radius, const Point2D& point);
