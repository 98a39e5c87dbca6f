#pragma once

#include <cmath>
#include <iosfwd>

// Two coordinates differing by less than this are the same.
constexpr float kSamePoint = 0.00015258f;

// A point or a direction of 2D art. Sums are formed in double and stored as floats.
class Point2D {
public:
    constexpr Point2D() = default;
    constexpr Point2D(float x, float y) : x(x), y(y) {}

    double Length() const { return std::sqrt(static_cast<double>(x) * x + static_cast<double>(y) * y); }

    Point2D& operator+=(const Point2D& other)
    {
        x += other.x;
        y += other.y;
        return *this;
    }
    Point2D& operator-=(const Point2D& other)
    {
        x -= other.x;
        y -= other.y;
        return *this;
    }
    bool operator==(const Point2D&) const = default;

    float& operator[](int axis) { return axis == 0 ? x : y; }
    float operator[](int axis) const { return axis == 0 ? x : y; }

    float x = 0;
    float y = 0;
};

inline Point2D operator+(Point2D a, const Point2D& b)
{
    return a += b;
}
inline Point2D operator-(Point2D a, const Point2D& b)
{
    return a -= b;
}
inline Point2D operator-(const Point2D& p)
{
    return {-p.x, -p.y};
}
inline Point2D operator*(const Point2D& p, double factor)
{
    return {static_cast<float>(p.x * factor), static_cast<float>(p.y * factor)};
}
inline Point2D operator*(double factor, const Point2D& p)
{
    return p * factor;
}

inline double Dot(const Point2D& a, const Point2D& b)
{
    return static_cast<double>(a.x) * b.x + static_cast<double>(a.y) * b.y;
}
// Positive when b points to the left of a, with y up.
inline double Cross(const Point2D& a, const Point2D& b)
{
    return static_cast<double>(a.x) * b.y - static_cast<double>(a.y) * b.x;
}

// a + t (b - a), rounded once.
inline Point2D Interpolate(const Point2D& a, const Point2D& b, double t)
{
    return {static_cast<float>(a.x + t * (static_cast<double>(b.x) - a.x)),
            static_cast<float>(a.y + t * (static_cast<double>(b.y) - a.y))};
}

// Whether they differ by less than the tolerance in each coordinate.
inline bool Coincide(const Point2D& a, const Point2D& b, float tolerance = kSamePoint)
{
    return std::fabs(a.x - b.x) < tolerance && std::fabs(a.y - b.y) < tolerance;
}

void SwapPoints(Point2D& a, Point2D& b);

// Scales to length 1; (0, 0) stays.
void Normalize2(Point2D& v);
inline Point2D Normalized(Point2D v)
{
    Normalize2(v);
    return v;
}

inline Point2D UnitDirection(const Point2D& from, const Point2D& to)
{
    return Normalized(to - from);
}

// The unit direction halfway between two directions; between nearly opposite ones, a turned by +90 degrees.
Point2D UnitBisector(Point2D a, Point2D b);

// As text: x and y with one blank between them.
std::ostream& operator<<(std::ostream& stream, const Point2D& p);
std::istream& operator>>(std::istream& stream, Point2D& p);
