#include "App/Geometry/View/Camera.h"
#include "App/Scene/Mesh/BezierPatch.h"
#include "App/Scene/Mesh/PatchNormals.h"

#include <cmath>

namespace {

constexpr float kRoundingNoise = 1.0f / 32768; // smaller coefficients are 0
constexpr double kBesidePole = 0.01;           // where a collapsed edge takes its normal from
constexpr float kLargestNormalZ = 32000;

// Makes coefficients, the highest power first, of four control values that lie `step` apart.
void ToPowers(float* values, int step)
{
    const double a = values[0], b = values[step], c = values[2 * step], d = values[3 * step];
    values[0] = static_cast<float>(d - a + 3 * (b - c));
    values[step] = static_cast<float>(3 * (a - 2 * b + c));
    values[2 * step] = static_cast<float>(3 * (b - a));
    values[3 * step] = static_cast<float>(a);
}

// One coordinate along an iso-line: the coefficients of the free parameter, from the constant upwards.
using Cubic = PatchNormals::Cubic;

// `weigh` makes one number of the four coefficients of the fixed parameter, the highest power first. These are
// compiled into their callers, which know the direction.
template<class Weigh>
[[gnu::always_inline]] inline Cubic Collapse(const Matrix4& coefficients, IsoDirection direction, const Weigh& weigh)
{
    const int fixedStep = direction == kConstantU ? 1 : BezierPatch::kOrder;
    const int freeStep = direction == kConstantU ? BezierPatch::kOrder : 1;
    const auto ofPower = [&](int power) {
        const float* const c = coefficients.m + (3 - power) * freeStep;
        return weigh(c[0], c[fixedStep], c[2 * fixedStep], c[3 * fixedStep]);
    };
    return {ofPower(0), ofPower(1), ofPower(2), ofPower(3)};
}

[[gnu::always_inline]] inline Cubic ValueAlong(const Matrix4& coefficients, IsoDirection direction, double w)
{
    return Collapse(coefficients, direction,
                    [w](double a, double b, double c, double d) { return ((a * w + b) * w + c) * w + d; });
}

// The derivative by the parameter that is fixed.
[[gnu::always_inline]] inline Cubic SlopeAcross(const Matrix4& coefficients, IsoDirection direction, double w)
{
    return Collapse(coefficients, direction,
                    [w](double a, double b, double c, double) { return (3 * a * w + 2 * b) * w + c; });
}

double ValueAt(const Cubic& c, double x)
{
    return ((c[3] * x + c[2]) * x + c[1]) * x + c[0];
}

Polynomial ToPolynomial(const Cubic& cubic)
{
    return Polynomial().Set(3, cubic.data());
}

// The derivatives of one coordinate at a point.
struct Slopes {
    double byS;
    double byT;
};

// Of a coordinate and its slope across, on a line of constant s.
inline Slopes SlopesAt(const Cubic& c, const Cubic& across, double t)
{
    return {ValueAt(across, t), (3 * c[3] * t + 2 * c[2]) * t + c[1]};
}

Slopes SlopesAt(const Matrix4& coefficients, double s, double t)
{
    return SlopesAt(ValueAlong(coefficients, kConstantU, s), SlopeAcross(coefficients, kConstantU, s), t);
}

// The slopes of one coordinate along an iso-line, as polynomials, along it and across.
struct LineSlopes {
    LineSlopes(const Matrix4& coefficients, IsoDirection direction, double w)
        : across(SlopeAcross(coefficients, direction, w))
    {
        const Cubic values = ValueAlong(coefficients, direction, w);
        along = {values[1], 2 * values[2], 3 * values[3]};
    }

    std::array<double, 3> along;
    Cubic across;
};

// One coordinate of the normal along an iso-line, from the two that follow it in the cycle x, y, z.
Polynomial NormalAlong(const LineSlopes& a, const LineSlopes& b, IsoDirection direction)
{
    constexpr int kDegree = 5;
    double coefficients[kDegree + 1] = {};
    for (std::size_t i = 0; i < a.along.size(); i++)
        for (std::size_t j = 0; j < a.across.size(); j++)
            coefficients[i + j] += a.along[i] * b.across[j] - b.along[i] * a.across[j];
    if (direction == kConstantV)
        for (double& coefficient : coefficients)
            coefficient = -coefficient;
    return Polynomial().Set(kDegree, coefficients);
}

// The third coordinate of the normal, from the two before it in the cycle x, y, z.
double NormalComponent(const Slopes& a, const Slopes& b)
{
    return a.byT * b.byS - b.byT * a.byS;
}

// The derivative along a collapsed edge vanishes, and the normal with it.
double BesidePoles(double w, bool poleAtStart, bool poleAtEnd)
{
    if (w == 0 && poleAtStart)
        return kBesidePole;
    return w == 1 && poleAtEnd ? 1 - kBesidePole : w;
}

} // namespace

void BezierPatch::UpdateCoefficients() const
{
    int coordinate = 0;
    for (Matrix4* coefficients : {&coeffX, &coeffY, &coeffZ}) {
        float* const m = coefficients->m;
        for (int i = 0; i < kOrder * kOrder; i++)
            m[i % kOrder * kOrder + i / kOrder] = controlPoints[i][coordinate];
        for (int i = 0; i < kOrder; i++)
            ToPowers(m + i * kOrder, 1);
        for (int i = 0; i < kOrder; i++)
            ToPowers(m + i, kOrder);
        for (float& coefficient : coefficients->m)
            if (std::fabs(coefficient) < kRoundingNoise)
                coefficient = 0;
        coordinate++;
    }
    UpdateEdgeFlags();
    flags |= kPatchCoeffsValid;
}

void BezierPatch::EnsureCoefficients() const
{
    if (!(flags & kPatchCoeffsValid))
        UpdateCoefficients();
}

Vector3 BezierPatch::Evaluate(double u, double v) const
{
    EnsureCoefficients();
    const float s = static_cast<float>(u - paramOrigin.x);
    const float t = static_cast<float>(v - paramOrigin.y);
    const auto value = [s, t](const Matrix4& coefficients) {
        return static_cast<float>(ValueAt(ValueAlong(coefficients, kConstantU, s), t));
    };
    return {value(coeffX), value(coeffY), value(coeffZ)};
}

Vector3 BezierPatch::NormalAt(double s, double t) const
{
    return PatchNormals(*this, s).At(t);
}

PatchNormals::PatchNormals(const BezierPatch& patch, double s)
{
    if (!(patch.flags & kPatchCoeffsValid))
        patch.UpdateCoefficients();
    s = BesidePoles(s, patch.flags & kPatchEdgeCollapsed0, patch.flags & kPatchEdgeCollapsed2);
    for (int i = 0; const Matrix4* coefficients : {&patch.coeffX, &patch.coeffY, &patch.coeffZ}) {
        values[i] = ValueAlong(*coefficients, kConstantU, s);
        slopesByS[i++] = SlopeAcross(*coefficients, kConstantU, s);
    }
    hasPoleAtStart = patch.flags & kPatchEdgeCollapsed3;
    hasPoleAtEnd = patch.flags & kPatchEdgeCollapsed1;
}

Vector3 PatchNormals::At(double t) const
{
    t = BesidePoles(t, hasPoleAtStart, hasPoleAtEnd);
    const Slopes x = SlopesAt(values[0], slopesByS[0], t), y = SlopesAt(values[1], slopesByS[1], t),
                 z = SlopesAt(values[2], slopesByS[2], t);
    return {static_cast<float>(NormalComponent(y, z)), static_cast<float>(NormalComponent(z, x)),
            static_cast<float>(NormalComponent(x, y))};
}

Vector3 PatchNormals::PointAt(double t) const
{
    const auto value = [t](const Cubic& cubic) { return static_cast<float>(ValueAt(cubic, t)); };
    return {value(values[0]), value(values[1]), value(values[2])};
}

float BezierPatch::NormalZAt(double s, double t) const
{
    EnsureCoefficients();
    const double z = NormalComponent(SlopesAt(coeffX, s, t), SlopesAt(coeffY, s, t));
    if (z > kLargestNormalZ)
        return kLargestNormalZ;
    return z >= -kLargestNormalZ ? static_cast<float>(z) : -kLargestNormalZ;
}

Polynomial BezierPatch::IsoPoly(IsoDirection direction, int coordinate, double w) const
{
    EnsureCoefficients();
    return ToPolynomial(ValueAlong(coordinate == 0 ? coeffX : coordinate == 1 ? coeffY : coeffZ, direction, w));
}

void BezierPatch::IsoCrossPolys(IsoDirection direction, double w, Polynomial (&normal)[3]) const
{
    EnsureCoefficients();
    const LineSlopes x(coeffX, direction, w), y(coeffY, direction, w), z(coeffZ, direction, w);
    normal[0] = NormalAlong(y, z, direction);
    normal[1] = NormalAlong(z, x, direction);
    normal[2] = NormalAlong(x, y, direction);
}

Polynomial BezierPatch::NormalZPoly(IsoDirection direction, double w) const
{
    EnsureCoefficients();
    return NormalAlong({coeffX, direction, w}, {coeffY, direction, w}, direction);
}

Polynomial BezierPatch::IsoPolynomial(IsoDirection direction, const Camera& camera, double w) const
{
    if (!camera.IsPerspective())
        return NormalZPoly(direction, w);
    Polynomial normal[3];
    IsoCrossPolys(direction, w, normal);
    constexpr int kDegree = 8;
    double facing[kDegree + 1] = {};
    for (int coordinate = 0; const Matrix4* coefficients : {&coeffX, &coeffY, &coeffZ}) {
        const Cubic point = ValueAlong(*coefficients, direction, w);
        const Polynomial& across = normal[coordinate++];
        for (int i = 0; i < kOrder; i++)
            for (int j = 0; j <= across.degree; j++)
                facing[i + j] += point[i] * across.coef[j];
    }
    return Polynomial().Set(kDegree, facing);
}
