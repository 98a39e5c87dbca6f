/*
 * Turns an eye, a target and a lens into the matrices and factors that carry points from the scene
 * to the page and back. Setters store a value and mark what depends on it as out of date; getters
 * and conversions go through Update, which refreshes it before the result is read. A scene point
 * goes through the view matrix to view space, with z as the depth, and Project then scales it to
 * the page. ScreenToWorld takes these steps back, while RayThrough stays in view space.
 */
#include "App/Geometry/View/Camera.h"

#include <algorithm>

namespace {

constexpr double kRadiansPerDegree = 0.0174532922222;
constexpr double kHalfRadiansPerDegree = 0.00872664625997;
constexpr double kRightAngle = 1.5707963268;

constexpr double kParallelEyeDistance = 1000; // any: the picture does not depend on it
constexpr double kDepthRange = 32766;         // from 1 at the near distance to 32767 at the far one

constexpr float kLensPresets[] = {35, 18, 80};
constexpr float kCustomLens = -1;

// Positive x, y and z give 1, 2 and 4, the negative directions eight times that: 8, 16 and 32.
// Ties for the largest fall to z.
int32_t AxisCode(const Vector3& direction)
{
    const float x = std::fabs(direction.x);
    const float y = std::fabs(direction.y);
    const float z = std::fabs(direction.z);
    if (x > y && x > z)
        return direction.x < 0 ? 8 : 1;
    if (y > x && y > z)
        return direction.y < 0 ? 16 : 2;
    return direction.z < 0 ? 32 : 4;
}

} // namespace

void Camera::SetEye(const Vector3& point)
{
    eye = point;
    orientationValid = matricesValid = false;
}

void Camera::SetTarget(const Vector3& point)
{
    target = point;
    orientationValid = matricesValid = false;
}

void Camera::SetUp(const Vector3& direction)
{
    up = direction;
    orientationValid = matricesValid = false;
}

void Camera::SetRoll(float angle)
{
    roll = angle;
    projectionValid = matricesValid = false;
}

void Camera::SetPerspective(bool on)
{
    perspective = on;
    projectionValid = matricesValid = false;
}

void Camera::SetLensAngle(float angle)
{
    lensAngle = angle;
    projectionValid = matricesValid = false;
}

void Camera::SetLens(float lens)
{
    // Lens 0 means parallel projection and keeps the last lens angle; -1 means the remembered
    // custom lens. After SetLens(50) and SetLens(35), SetLens(-1) returns to 50, since 35 is a
    // preset and is not remembered.
    const float angle = lens == kCustomLens ? customLens : lens;
    SetPerspective(angle != 0);
    if (angle == 0)
        return;
    SetLensAngle(angle);
    if (std::ranges::find(kLensPresets, angle) == std::ranges::end(kLensPresets))
        customLens = angle;
}

void Camera::SetNearDistance(float distance)
{
    near = distance;
    projectionValid = matricesValid = false;
}

void Camera::SetFar(float distance)
{
    far = distance;
    projectionValid = matricesValid = false;
}

void Camera::SetViewSize(float width)
{
    viewSize = width;
    projectionValid = matricesValid = false;
}

void Camera::SetViewportSize(float width, float height)
{
    viewportWidth = width;
    viewportHeight = height;
    projectionValid = matricesValid = false;
}

Camera& Camera::SetModelMatrix(const Matrix4& matrix)
{
    model = matrix;
    matricesValid = false;
    return *this;
}

void Camera::SetFeedbackMatrix(const Matrix4& matrix)
{
    feedback = matrix;
    matricesValid = false;
}

// The eye moves on a sphere around the origin: from the negative z axis by the azimuth, then up by the
// elevation.
void Camera::ApplyViewAngles()
{
    // At this distance viewSize just fills the angle at the origin: size 100 and 90 degrees put
    // the eye 50 away. The eye and the up direction do not follow later changes of size, angles or
    // roll until this runs again.
    const double angle = GetPerspectiveAngle();
    const double distance =
        angle != 0 ? viewSize * 0.5 / std::tan(angle * kHalfRadiansPerDegree) : kParallelEyeDistance;
    const double azimuth = viewAngles.horizontal * kRadiansPerDegree;
    const double fromPole = (90 - static_cast<double>(viewAngles.vertical)) * kRadiansPerDegree;
    SetEye({static_cast<float>(distance * std::sin(azimuth) * std::sin(fromPole)),
            static_cast<float>(distance * std::cos(fromPole)),
            static_cast<float>(-distance * std::sin(fromPole) * std::cos(azimuth))});
    SetTarget({0, 0, 0});

    const Vector3 toEye = Normalized(eye);
    // Taken from the azimuth alone, so it still has a direction when the eye stands straight above
    // or below the origin. At azimuth 0 it is (1, 0, 0), but for rounding.
    const Vector3 side(static_cast<float>(std::sin(azimuth + kRightAngle)), 0,
                       static_cast<float>(-std::cos(azimuth + kRightAngle)));
    Matrix4 rolled;
    rolled.RotateAxis(toEye, roll);
    SetUp(Normalized(TransformVector3(Cross(side, toEye), rolled)));
}

void Camera::Update() const
{
    if (matricesValid)
        return;
    // The view matrix needs the orientation and the inverse needs the view matrix, so the order
    // matters. A setter must clear matricesValid along with the flag of its part, or the return
    // above hides the change.
    if (!orientationValid)
        ComputeOrientation();
    if (!projectionValid)
        ComputeProjection();
    ComputeViewMatrix();
    ComputeInverse();
    matricesValid = true;
}

void Camera::ComputeOrientation() const
{
    // The up direction need not be at right angles to the view, since trueUp is formed anew, but
    // it must not be parallel to it, or right has no direction.
    const Vector3 forward = Normalized(target - eye);
    const Vector3 right = Normalized(Cross(up, forward));
    const Vector3 trueUp = Normalized(Cross(forward, right));
    Matrix4 axes;
    for (int row = 0; row < 3; row++) {
        axes.m[4 * row] = right[row];
        axes.m[4 * row + 1] = trueUp[row];
        axes.m[4 * row + 2] = forward[row];
    }
    orientation.SetIdentity();
    orientation.TranslateByVector(-eye);
    orientation *= axes;
    viewAxisCode = AxisCode(target - eye);
    orientationValid = true;
}

void Camera::ComputeProjection() const
{
    const float cotangent = static_cast<float>(1 / std::tan(lensAngle * 0.5 * kRadiansPerDegree));
    const double halfExtent = std::min(viewportWidth, viewportHeight) * 0.5;
    pictureDistance = static_cast<float>(std::max(viewportWidth, viewportHeight) * 0.5 * cotangent);
    centre.x = viewportWidth * 0.5f;
    centre.y = viewportHeight * 0.5f;
    if (perspective) {
        // Page depth is range + 1 - near * range / z, which is 1 at near and 32767 at far. With
        // near 100 and far 200 range is 65532, and z = 150 gives 21845: depth is finer close to
        // the eye.
        const double range = kDepthRange / (1 - static_cast<double>(near) / far);
        scale.x = scale.y = static_cast<float>(halfExtent * cotangent);
        scale.z = static_cast<float>(-near * range);
        centre.z = static_cast<float>(range + 1);
    } else {
        // The view size spans the smaller side of the viewport: 200 on a side of 400 gives a scale
        // of 2.
        scale.x = scale.y = static_cast<float>(halfExtent / (viewSize * 0.5));
        scale.z = static_cast<float>(kDepthRange / (static_cast<double>(far) - near));
        centre.z = static_cast<float>(1 - static_cast<double>(scale.z) * near);
    }
    projectionValid = true;
}

void Camera::ComputeViewMatrix() const
{
    view = model * (feedback * orientation);
}

void Camera::ComputeInverse() const
{
    unscaledView = view;
    // The length of the first row stands for the scale of all three, so the model and feedback
    // matrices must scale evenly.
    const double length = Vector3(view.m[0], view.m[1], view.m[2]).Length();
    for (int row = 0; row < 3; row++)
        for (int column = 0; column < 3; column++)
            unscaledView.m[4 * row + column] = static_cast<float>(view.m[4 * row + column] / length);
}

const Matrix4& Camera::GetViewMatrix() const
{
    Update();
    return view;
}

const Matrix4& Camera::GetOrientation() const
{
    Update();
    return orientation;
}

int32_t Camera::GetViewAxisCode() const
{
    Update();
    return viewAxisCode;
}

int32_t Camera::GetViewAxis() const
{
    const int32_t code = GetViewAxisCode();
    return code >= 8 ? code / 8 : code;
}

Vector3 Camera::ToViewSpace(const Vector3& point) const
{
    return TransformPoint3(point, GetViewMatrix());
}

Vector3 Camera::ToViewSpace2D(const Point2D& point) const
{
    return ToViewSpace({point.x, point.y, 0});
}

Vector3 Camera::Project(const Vector3& viewPoint) const
{
    Update();
    // Depth 0 has no projection and gives the zero vector. Negative depths are divided through
    // like the others and come out mirrored around the centre.
    if (perspective && viewPoint.z == 0)
        return {};
    const double size = perspective ? 1.0 / viewPoint.z : 1;
    const double depth = perspective ? size : viewPoint.z;
    return {static_cast<float>(viewPoint.x * size * scale.x + centre.x),
            static_cast<float>(viewPoint.y * size * scale.y + centre.y),
            static_cast<float>(depth * scale.z + centre.z)};
}

int Camera::ProjectChecked(const Vector3& viewPoint, Vector3& pagePoint) const
{
    // The page point is written even when the answer is -1.
    const int answer = viewPoint.z <= GetNear() ? -1 : 0;
    pagePoint = Project(viewPoint);
    return answer;
}

int Camera::WorldToScreen(const Vector3& point, Vector3& pagePoint) const
{
    return ProjectChecked(ToViewSpace(point), pagePoint);
}

int Camera::PlanarToScreen(const Point2D& point, Vector3& pagePoint) const
{
    return ProjectChecked(ToViewSpace2D(point), pagePoint);
}

Vector3 Camera::ScreenToWorld(const Vector3& pagePoint) const
{
    Update();
    const double depth = static_cast<double>(pagePoint.z) - centre.z;
    // Solves the depth formula of ComputeProjection for z; with near 100 and far 200, page depth
    // 21845 gives 150 again. The page point must therefore carry a depth as Project writes it.
    const double z = perspective ? scale.z / depth : depth / scale.z;
    const double size = perspective ? z : 1;
    const Vector3 viewPoint(static_cast<float>((pagePoint.x - static_cast<double>(centre.x)) / scale.x * size),
                            static_cast<float>((pagePoint.y - static_cast<double>(centre.y)) / scale.y * size),
                            static_cast<float>(z));
    return TransformPointColumn3(unscaledView, viewPoint) + eye;
}

Vector3 Camera::ToCentered(const Point2D& pagePoint) const
{
    Update();
    return {pagePoint.x - centre.x, pagePoint.y - centre.y, pictureDistance};
}

Ray3D Camera::RayThrough(const Point2D& pagePoint) const
{
    const Vector3 centred = ToCentered(pagePoint);
    // Parallel rays start on the plane of the eye and run along z; in perspective they start at
    // the eye itself.
    if (!perspective)
        return {{centred.x / scale.x, centred.y / scale.y, 0}, {0, 0, 1}};
    const double length = centred.Length();
    return {{}, length > 0 ? centred * (1 / length) : centred};
}

float Camera::GetPictureDistance() const
{
    Update();
    return pictureDistance;
}
