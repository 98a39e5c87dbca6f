/*
 * Gives the scene's points and directions their arithmetic: sums, scaling, products, interpolation
 * and bounds. Components are floats, while lengths, products and interpolation are worked out in
 * double and narrowed only when stored in a vector, which keeps the rounding of the steps between
 * small. Equality comes in two strengths, exact by the operator and within kSamePoint by Coincide.
 */
#pragma once

#include "App/Geometry/Point2D.h"

// A point or a direction of the scene. Sums are formed in double and stored as floats.
class Vector3 {
public:
    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z) : x(x), y(y), z(z) {}

    double Length() const
    {
        return std::sqrt(static_cast<double>(x) * x + static_cast<double>(y) * y + static_cast<double>(z) * z);
    }

    Vector3& operator+=(const Vector3& other)
    {
        x += other.x;
        y += other.y;
        z += other.z;
        return *this;
    }
    Vector3& operator-=(const Vector3& other)
    {
        x -= other.x;
        y -= other.y;
        z -= other.z;
        return *this;
    }
    bool operator==(const Vector3&) const = default;

    // Any index other than 0 and 1 means z; nothing checks the range.
    float& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }
    float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }

    float x = 0;
    float y = 0;
    float z = 0;
};

inline Vector3 operator+(Vector3 a, const Vector3& b)
{
    return a += b;
}
inline Vector3 operator-(Vector3 a, const Vector3& b)
{
    return a -= b;
}
inline Vector3 operator-(const Vector3& v)
{
    return {-v.x, -v.y, -v.z};
}

inline Vector3 ScaleVector3(const Vector3& v, double factor)
{
    return {static_cast<float>(v.x * factor), static_cast<float>(v.y * factor), static_cast<float>(v.z * factor)};
}
inline Vector3 operator*(const Vector3& v, double factor)
{
    return ScaleVector3(v, factor);
}
inline Vector3 operator*(double factor, const Vector3& v)
{
    return ScaleVector3(v, factor);
}

inline double Dot(const Vector3& a, const Vector3& b)
{
    // Widening before the multiplication makes each product of two floats exact, so rounding
    // enters only with the sums.
    return static_cast<double>(a.x) * b.x + static_cast<double>(a.y) * b.y + static_cast<double>(a.z) * b.z;
}
// Right-handed: x cross y is z. Exchanging the arguments turns the result around.
inline Vector3 Cross(const Vector3& a, const Vector3& b)
{
    return {static_cast<float>(static_cast<double>(a.y) * b.z - static_cast<double>(a.z) * b.y),
            static_cast<float>(static_cast<double>(a.z) * b.x - static_cast<double>(a.x) * b.z),
            static_cast<float>(static_cast<double>(a.x) * b.y - static_cast<double>(a.y) * b.x)};
}

// Of length 1. A vector that is too short to have a direction stays as it is.
inline Vector3 Normalized(const Vector3& v)
{
    constexpr double kNoDirection = 0.001;
    const double length = v.Length();
    return length > kNoDirection ? v * (1 / length) : v;
}

// a + t (b - a), rounded once.
inline Vector3 Interpolate(const Vector3& a, const Vector3& b, double t)
{
    // t is not limited to 0 to 1: from 2 to 6, 0.25 gives 3 and 1.5 gives 8.
    return {static_cast<float>(a.x + t * (static_cast<double>(b.x) - a.x)),
            static_cast<float>(a.y + t * (static_cast<double>(b.y) - a.y)),
            static_cast<float>(a.z + t * (static_cast<double>(b.z) - a.z))};
}

inline bool Coincide(const Vector3& a, const Vector3& b)
{
    // A test per axis, not of the distance, and not transitive: a may match b and b match c while
    // a and c differ.
    return std::fabs(a.x - b.x) < kSamePoint && std::fabs(a.y - b.y) < kSamePoint && std::fabs(a.z - b.z) < kSamePoint;
}

inline Vector3 ComponentMin(const Vector3& a, const Vector3& b)
{
    return {b.x < a.x ? b.x : a.x, b.y < a.y ? b.y : a.y, b.z < a.z ? b.z : a.z};
}
inline Vector3 ComponentMax(const Vector3& a, const Vector3& b)
{
    return {b.x > a.x ? b.x : a.x, b.y > a.y ? b.y : a.y, b.z > a.z ? b.z : a.z};
}

inline Point2D Point2DFromPoint3D(const Vector3& p)
{
    return {p.x, p.y};
}
