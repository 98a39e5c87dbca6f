/*
 * Carries 2D points through curve arithmetic in double and back to float at the end. The compound
 * operators change their left side, and the free ones build on them or return new values.
 */
#pragma once

#include "App/Geometry/Point2D.h"

// For 2D curve arithmetic that needs double precision.
class DVector2 {
public:
    constexpr DVector2() = default;
    constexpr DVector2(double x, double y) : x(x), y(y) {}
    // Explicit, so that a change from float to double arithmetic shows in the code.
    constexpr explicit DVector2(const Point2D& p) : x(p.x), y(p.y) {}

    double Length() const { return std::sqrt(x * x + y * y); }
    // Rounds to float, so a trip there and back can change the value.
    Point2D ToPoint2D() const { return {static_cast<float>(x), static_cast<float>(y)}; }

    DVector2& operator+=(const DVector2& other)
    {
        x += other.x;
        y += other.y;
        return *this;
    }
    DVector2& operator-=(const DVector2& other)
    {
        x -= other.x;
        y -= other.y;
        return *this;
    }
    // Compares exactly, without a tolerance.
    bool operator==(const DVector2&) const = default;

    double x = 0;
    double y = 0;
};

inline DVector2 operator+(DVector2 a, const DVector2& b)
{
    return a += b;
}
inline DVector2 operator-(DVector2 a, const DVector2& b)
{
    return a -= b;
}
inline DVector2 operator-(const DVector2& v)
{
    return {-v.x, -v.y};
}
inline DVector2 operator*(const DVector2& v, double factor)
{
    return {v.x * factor, v.y * factor};
}
inline DVector2 operator*(double factor, const DVector2& v)
{
    return v * factor;
}

// From a to b.
inline DVector2 DVector2Subtract(const DVector2& a, const DVector2& b)
{
    return b - a;
}
inline double DVector2Distance(const DVector2& a, const DVector2& b)
{
    return DVector2Subtract(a, b).Length();
}
// Positive when b lies counterclockwise from a with y up: (1, 0) and (0, 1) give 1.
inline double DVector2Cross(const DVector2& a, const DVector2& b)
{
    return a.x * b.y - a.y * b.x;
}
inline double DVector2Dot(const DVector2& a, const DVector2& b)
{
    return a.x * b.x + a.y * b.y;
}
