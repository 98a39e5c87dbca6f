#pragma once

#include "App/Geometry/Vector3.h"

class Camera;
class Matrix4;
class NativeReader;
class OStrm3D;
class Plane;
class Ray3D;
class Rect2D;

// How the near depth of a camera lies to a box.
enum CameraDepth { kDepthBehindNear = 0, kDepthVisible = 1, kDepthCutByNear = 2 };

// The axis-aligned bounds of objects in space. The corners are built from min and max when they are
// asked for; whoever changes min or max directly clears `cornersValid`. A transformed box keeps the
// corners of the turned box, so that it does not grow with every transform.
class BBox3D {
public:
    BBox3D() = default;
    explicit BBox3D(const Rect2D& rect); // in the plane z = 0
    explicit BBox3D(const Vector3& p) : min(p), max(p) {}
    BBox3D(const Vector3& p, const Vector3& q); // any two corners

    void SetPoint(const Vector3& p);
    void Extend(const Vector3& p);
    void Union(const BBox3D& other);

    // Corner i takes x from min when bit 0 of i is set, else from max; y by bit 1, z by bit 2.
    const Vector3* GetCorners() const;
    void UpdateCorners() const;
    void MinMaxFromCorners();

    // To the bounds of the moved corners.
    void Transform(const Matrix4& matrix);
    void TransformColumn(const Matrix4& matrix);
    void Offset(const Vector3& vector);
    // From the world to the screen. True when the near depth cut something off.
    bool ProjectThroughCamera(const Camera& camera);

    Vector3 GetCenter() const;
    bool IsPoint() const { return min == max; }
    CameraDepth ClassifyCameraDepth(const Camera& camera) const; // of a box in view space
    bool Overlaps(const BBox3D& other) const;                    // by more than 0.001 on every axis
    bool NearlyEqual(const BBox3D& other) const;
    bool EqualWithin(const BBox3D& other, float tolerance) const;
    void GetFacePlanes(Plane (&planes)[6]) const;
    bool HitByRay(const Ray3D& ray) const;

    // Its record in a document (App/IO/Native)
    void WriteNative(OStrm3D& stream) const;
    void ReadNative(NativeReader& reader);

    mutable Vector3 corners[8];
    Vector3 min;
    Vector3 max;
    mutable bool cornersValid = false;
};

bool operator==(const BBox3D& a, const BBox3D& b);
