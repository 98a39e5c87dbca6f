#include "App/Views/Feedback/TrackballRotateTracker.h"

#include "App/Geometry/View/CameraMapping.h"

#include <bit>
#include <numbers>
#include <utility>

namespace {

constexpr double kRadius = 100;  // pixels
constexpr float kKeepsLock = 10; // pixels from the pivot, within which the lock stays as it is

// The world's axes that stand for the screen's x and y, by the direction of view: along x, y and z, then against them.
constexpr Vector3 kViewFrames[6][2] = {
    {{0, 0, -1}, {0, 1, 0}}, {{1, 0, 0}, {0, 0, -1}}, {{1, 0, 0}, {0, 1, 0}},
    {{0, 0, 1}, {0, 1, 0}},  {{1, 0, 0}, {0, 0, 1}},  {{-1, 0, 0}, {0, 1, 0}},
};

} // namespace

Vector3 ProjectToTrackball(double radius, const Point2D& point)
{
    const double distance = std::hypot(double{point.x}, point.y);
    const bool isOnBall = distance < radius / std::numbers::sqrt2;
    const double z = isOnBall ? std::sqrt(radius * radius - distance * distance) : radius * radius / (2 * distance);
    return {point.x, point.y, static_cast<float>(z)};
}

bool TrackballRotateTracker::Run(ViewWindow& document, const IntPoint& click, const Vector3& about)
{
    SetPivot(document, about);
    pivotDevice = mapping->PageToDevice(pivotScreen);
    startVector = lastVector = VectorTo(click);
    snap = false;
    lockMode = kFree;
    total = {};
    return TrackRotation(click);
}

Point2D TrackballRotateTracker::VectorTo(const IntPoint& point) const
{
    return {static_cast<float>(pivotDevice.x) - point.x, static_cast<float>(point.y) - pivotDevice.y};
}

// A locked turn is measured from the click; when Shift is let go, the ball rolls on from there.
Matrix4 TrackballRotateTracker::Update(const IntPoint& point)
{
    const Point2D vector = VectorTo(point);
    const Point2D before = std::exchange(lastVector, vector);
    ChooseLock(vector);
    total =
        snap ? TrackballRotation(startVector, vector) : QuaternionMultiply(total, TrackballRotation(before, vector));
    return QuaternionToMatrix(total);
}

void TrackballRotateTracker::ChooseLock(const Point2D& vector)
{
    const float across = std::abs(vector.x), up = std::abs(vector.y);
    if (!snap)
        lockMode = kFree;
    else if (lockMode == kFree || across >= kKeepsLock || up >= kKeepsLock)
        lockMode = up >= across ? kLockedToX : kLockedToY;
}

Quaternion TrackballRotateTracker::TrackballRotation(const Point2D& from, const Point2D& to) const
{
    if (from == to)
        return {};
    const Vector3 a = ProjectToTrackball(kRadius, from), b = ProjectToTrackball(kRadius, to);
    const Vector3 normal = Cross(b, a);
    const double angle = std::sin((a - b).Length() / (2 * kRadius));
    if (lockMode == kFree) // as a column, the axis goes from the view back into the world
        return QuaternionFromAxisAngle(TransformPointColumn3(mapping->camera.GetOrientation(), normal), angle);

    const int direction = std::countr_zero(static_cast<uint32_t>(mapping->camera.GetViewAxisCode()));
    const Vector3& axis = kViewFrames[direction][lockMode - kLockedToX];
    return QuaternionFromAxisAngle(normal.z < 0 ? axis : -axis, angle);
}
