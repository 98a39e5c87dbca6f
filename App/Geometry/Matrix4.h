#pragma once

#include "App/Geometry/Vector3.h"

// A transform, row by row: element (r, c) is m[4 r + c]. Points are rows that multiply from the left,
// p' = p M, so the translation is m[12], m[13], m[14]. The modifying operations multiply from the
// right: what is applied last acts on points last. Angles are in degrees.
class Matrix4 {
public:
    Matrix4() = default; // identity

    void SetIdentity() { *this = Matrix4(); }
    void Transpose();

    Matrix4& operator+=(const Matrix4& b);
    Matrix4& operator-=(const Matrix4& b);
    Matrix4& operator*=(const Matrix4& b);
    bool operator==(const Matrix4&) const = default;

    void Scale(double sx, double sy, double sz);
    void Scale(const Vector3& factors);
    void Translate(double tx, double ty, double tz);
    void TranslateByVector(const Vector3& vector);
    void RotateX(double angle);
    void RotateY(double angle);
    void RotateZ(double angle); // 90 takes (1, 0, 0) to (0, 1, 0)
    void RotateAxis(const Vector3& unitAxis, double angle);
    // The rotation that turns the unit vector b onto the unit vector a.
    void RotateBetween(const Vector3& a, const Vector3& b);
    void RotateBetween2D(const Point2D& a, const Point2D& b);

    // The angles of a pure rotation about z, y and x, in radians.
    void GetEulerAngles(double& a1, double& a2, double& a3) const;
    // Answers 1, with only the translation and the scales up to the first 0 stored, when a row is zero.
    // The rotation is about x, y and z.
    int Decompose(Vector3& translation, Vector3& rotation, Vector3& scale) const;

    double Determinant() const;
    Matrix4 Adjugate() const;
    // Leaves the matrix as it is when the determinant is below 1e-10; whoever must know tests that first.
    void Invert();

    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
};

Matrix4 operator+(Matrix4 a, const Matrix4& b);
Matrix4 operator-(Matrix4 a, const Matrix4& b);
Matrix4 operator*(const Matrix4& a, const Matrix4& b);

// The rotation about a unit axis by the angle -arccos(cosine).
Matrix4 MakeAxisCosRotation(const Vector3& unitAxis, double cosine);

Vector3 TransformPoint3(const Vector3& p, const Matrix4& matrix);
Vector3 TransformVector3(const Vector3& v, const Matrix4& matrix); // without the translation
Point2D TransformPoint2(const Point2D& p, const Matrix4& matrix);
// The point as a column, M p: for matrices kept the other way round.
Vector3 TransformPointColumn3(const Matrix4& matrix, const Vector3& p);

double Det3x3(double a1, double a2, double a3, double b1, double b2, double b3, double c1, double c2, double c3);
