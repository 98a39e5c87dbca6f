#pragma once

#include "App/Geometry/Matrix4.h"
#include "App/Geometry/Ray3D.h"
#include "App/Geometry/View/NamedViewList.h"
#include "App/Geometry/View/StandardViewAngles.h"

#include <cmath>
#include <cstdint>

class NativeReader;
class OStrm3D;

// The camera through which a document is seen. It takes points of the scene into view space (x to the
// right, y up, z away from the eye), from there onto the page (y up), and back. A point on the page keeps
// its depth: 1 at the near distance to 32767 at the far one.
//
// Cameras are values; each owns its named views. The setters only store; what follows from the settings
// is computed when it is next asked for. Angles are in degrees.
class Camera : public Allocated {
public:
    // --- The place
    Vector3 GetEye() const { return eye; }
    Vector3 GetTarget() const { return target; } // the point looked at
    Vector3 GetUp() const { return up; }
    void SetEye(const Vector3& point);
    void SetTarget(const Vector3& point);
    void SetUp(const Vector3& direction);

    // The standard placement looks at the origin from the direction of the view angles.
    ViewAngles GetViewAngles() const { return viewAngles; }
    float GetRoll() const { return roll; } // turns the up vector
    void SetViewAngles(const ViewAngles& angles) { viewAngles = angles; }
    void SetRoll(float angle);
    void ApplyViewAngles(); // moves the eye there

    // --- The lens
    bool IsPerspective() const { return perspective; } // else the projection is parallel
    float GetLensAngle() const { return lensAngle; }   // the full viewing angle
    float GetPerspectiveAngle() const { return perspective ? lensAngle : 0; }
    float GetCustomLens() const { return customLens; } // the last angle chosen that is no preset
    void SetPerspective(bool on);
    void SetLensAngle(float angle);
    void SetCustomLens(float angle) { customLens = angle; }
    void SetLens(float lens); // 0 is parallel, -1 the custom lens, anything else a perspective angle

    // --- The field of view
    // What lies nearer has no picture. In parallel projection the eye could stand anywhere, and nothing is too near.
    float GetNear() const { return perspective ? near : -HUGE_VALF; }
    float GetNearDistance() const { return near; } // as set, and kept in documents: also without a lens
    float GetFar() const { return far; }
    float GetViewSize() const { return viewSize; } // the width seen at the target in parallel projection
    float GetViewportWidth() const { return viewportWidth; }
    float GetViewportHeight() const { return viewportHeight; }
    float GetPictureDistance() const; // from the eye to the page, in page units
    void SetNearDistance(float distance);
    void SetFar(float distance);
    void SetViewSize(float width);
    void SetViewportSize(float width, float height); // the part of the page that the picture fills

    // --- Matrices: a point goes through the model matrix, the feedback matrix, then to the eye
    Matrix4 GetModelMatrix() const { return model; }
    Camera& SetModelMatrix(const Matrix4& matrix);
    void ResetModelMatrix() { SetModelMatrix(Matrix4()); }
    void SetFeedbackMatrix(const Matrix4& matrix); // the movement that a drag shows
    void ResetFeedbackMatrix() { SetFeedbackMatrix(Matrix4()); }
    const Matrix4& GetViewMatrix() const;  // all three in one
    const Matrix4& GetOrientation() const; // the last alone

    // The world axis closest to the viewing direction: 1, 2 or 4 for x, y or z. The signed code is 8, 16 or
    // 32 when the camera looks against the axis.
    int32_t GetViewAxis() const;
    int32_t GetViewAxisCode() const;

    // --- Points
    Vector3 ToViewSpace(const Vector3& point) const;
    Vector3 ToViewSpace2D(const Point2D& point) const; // of the plane z = 0
    Vector3 Project(const Vector3& viewPoint) const;   // from view space to the page
    // These project too, and answer -1 when the point lies no farther than the nearest that is seen, else 0.
    int ProjectChecked(const Vector3& viewPoint, Vector3& pagePoint) const;
    int WorldToScreen(const Vector3& point, Vector3& pagePoint) const;
    int PlanarToScreen(const Point2D& point, Vector3& pagePoint) const;
    Vector3 ScreenToWorld(const Vector3& pagePoint) const; // the model and feedback matrices must not move
    // The page point seen from the eye, in page units; for pick rays.
    Vector3 ToCentered(const Point2D& pagePoint) const;
    Ray3D RayThrough(const Point2D& pagePoint) const; // in view space; in perspective, right for square pages

    void Update() const; // computes what is stale

    // --- Standard views, by number
    static ViewAngles GetStandardViewAngles(int view);
    static int FindStandardView(const ViewAngles& angles); // kStandardViewCount when it is none
    // The closest standard view, roughly, as older files store it.
    static int ClassifyViewAngles(const ViewAngles& angles);

    // --- Its records in a document (App/IO/Native)
    void WriteNative(OStrm3D& stream) const;
    void ReadNative(NativeReader& reader);
    void ReadViews(NativeReader& reader); // and the roll

    NamedViewList& GetViews() { return views; }
    const NamedViewList& GetViews() const { return views; }

private:
    void ComputeOrientation() const;
    void ComputeProjection() const;
    void ComputeViewMatrix() const;
    void ComputeInverse() const;

    bool perspective = true;
    Vector3 eye{0, 0, -16384};
    Vector3 target{0, 0, 1};
    Vector3 up{0, 1, 0};
    ViewAngles viewAngles{0, 0};
    float lensAngle = 57;
    float roll = 0;
    float viewportWidth = 640;
    float viewportHeight = 480;
    float near = 384;
    float far = 48384;
    float viewSize = 16384;
    float customLens = 0;
    Matrix4 model;
    Matrix4 feedback;
    NamedViewList views;

    mutable bool orientationValid = false;
    mutable bool projectionValid = false;
    mutable bool matricesValid = false;
    mutable Matrix4 orientation;
    mutable int32_t viewAxisCode = 4;
    mutable Matrix4 view;
    mutable Matrix4 unscaledView; // its rotation, for the way back
    mutable Vector3 scale;        // of the projection
    mutable Vector3 centre;
    mutable float pictureDistance = 0;
};
