#include "App/Geometry/View/Camera.h"
#include "App/Scene/Mesh/BezierPatch.h"
#include "App/Scene/Mesh/PatchNormals.h"

#include <cmath>

namespace {

constexpr float kBezierBasis[] = {-1, 3, -3, 1, 3, -6, 3, 0, -3, 3, 0, 0, 1, 0, 0, 0};
constexpr float kRoundingNoise = 1.0f / 32768; // smaller coefficients are 0
constexpr double kBesidePole = 0.01;           // where a collapsed edge takes its normal from
constexpr float kLargestNormalZ = 32000;

Matrix4 BezierBasis()
{
    Matrix4 basis;
    std::copy(std::begin(kBezierBasis), std::end(kBezierBasis), basis.m);
    return basis;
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

// The derivatives of one coordinate: numbers at a point, polynomials along an iso-line.
template<class Value>
struct Slopes {
    Value byS;
    Value byT;
};

// Of a coordinate and its slope across, on a line of constant s.
inline Slopes<double> SlopesAt(const Cubic& c, const Cubic& across, double t)
{
    return {ValueAt(across, t), (3 * c[3] * t + 2 * c[2]) * t + c[1]};
}

Slopes<double> SlopesAt(const Matrix4& coefficients, double s, double t)
{
    return SlopesAt(ValueAlong(coefficients, kConstantU, s), SlopeAcross(coefficients, kConstantU, s), t);
}

Slopes<Polynomial> SlopesAlong(const Matrix4& coefficients, IsoDirection direction, double w)
{
    const Polynomial across = ToPolynomial(SlopeAcross(coefficients, direction, w));
    const Polynomial along = ToPolynomial(ValueAlong(coefficients, direction, w)).Derivative();
    return direction == kConstantU ? Slopes<Polynomial>{across, along} : Slopes<Polynomial>{along, across};
}

// The third coordinate of the normal, from the two before it in the cycle x, y, z.
template<class Value>
Value NormalComponent(const Slopes<Value>& a, const Slopes<Value>& b)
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
    static const Matrix4 basis = BezierBasis();
    int coordinate = 0;
    for (Matrix4* coefficients : {&coeffX, &coeffY, &coeffZ}) {
        Matrix4 geometry;
        for (int i = 0; i < kOrder * kOrder; i++)
            geometry.m[i] = controlPoints[i][coordinate];
        *coefficients = basis * geometry * basis;
        coefficients->Transpose();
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
    const Slopes<double> x = SlopesAt(values[0], slopesByS[0], t), y = SlopesAt(values[1], slopesByS[1], t),
                         z = SlopesAt(values[2], slopesByS[2], t);
    return {static_cast<float>(NormalComponent(y, z)), static_cast<float>(NormalComponent(z, x)),
            static_cast<float>(NormalComponent(x, y))};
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
    const Slopes<Polynomial> x = SlopesAlong(coeffX, direction, w);
    const Slopes<Polynomial> y = SlopesAlong(coeffY, direction, w);
    const Slopes<Polynomial> z = SlopesAlong(coeffZ, direction, w);
    normal[0] = NormalComponent(y, z);
    normal[1] = NormalComponent(z, x);
    normal[2] = NormalComponent(x, y);
}

Polynomial BezierPatch::NormalZPoly(IsoDirection direction, double w) const
{
    EnsureCoefficients();
    return NormalComponent(SlopesAlong(coeffX, direction, w), SlopesAlong(coeffY, direction, w));
}

Polynomial BezierPatch::IsoPolynomial(IsoDirection direction, const Camera& camera, double w) const
{
    if (!camera.IsPerspective())
        return NormalZPoly(direction, w);
    Polynomial normal[3];
    IsoCrossPolys(direction, w, normal);
    return IsoPoly(direction, 0, w) * normal[0] + IsoPoly(direction, 1, w) * normal[1] +
           IsoPoly(direction, 2, w) * normal[2];
}
