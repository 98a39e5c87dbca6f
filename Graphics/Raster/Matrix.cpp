/*
 * Builds, combines and inverts affine matrices and maps points through them. Setting a matrix also
 * picks the function that maps its points: a plain addition, 16.16 products, or doubles for the
 * float form. Combining reads either form into six doubles, multiplies, and lets SetRounded store
 * 16.16 values if they fit and floats if not. The values, transform and isFloat belong together
 * and must change together.
 */
#include "Graphics/Raster/Matrix.h"

#include <algorithm>
#include <cmath>
#include <limits>

// Zero until InitIdentityMatrix has run: its transform is null by then, so nothing may be mapped
// through it earlier.
PVXMatrix gIdentityMatrix;

namespace {

// Doubles hold both 16.16 values and floats exactly, so one Product serves every pair of matrix
// types.
struct Coefficients {
    double a, b, c, d, tx, ty;
};

Coefficients CoefficientsOf(const PVXMatrix& m)
{
    return {m.A(), m.B(), m.C(), m.D(), m.Tx(), m.Ty()};
}

Coefficients CoefficientsOf(const PVXFixedMatrix& m)
{
    return {FixedToDouble(m.a), FixedToDouble(m.b),  FixedToDouble(m.c),
            FixedToDouble(m.d), FixedToDouble(m.tx), FixedToDouble(m.ty)};
}

Coefficients CoefficientsOf(const PVXFloatMatrix& m)
{
    return {m.a, m.b, m.c, m.d, m.tx, m.ty};
}

// In one piece, as it is read next: two halves would keep the processor waiting.
bool StorePoint(int64_t x, int64_t y, PVXPoint& out)
{
    const auto store = [&out](Fixed keptX, Fixed keptY) {
        // The low half is x, which matches the order of the members on a little-endian machine.
        out = std::bit_cast<PVXPoint>(uint64_t(uint32_t(keptY)) << 32 | uint32_t(keptX));
    };
    // A value that survives the cast to 32 bits is in range.
    const bool fits = Fixed(x) == x && Fixed(y) == y;
    if (fits) [[likely]]
        store(Fixed(x), Fixed(y));
    else
        store(SaturateToFixed(x), SaturateToFixed(y));
    return fits;
}

// Writes a value of 1/65536 units, rounded.
bool StoreRounded(double value, Fixed& out)
{
    // Halves go up: 2.5 becomes 3, and -2.5 becomes -2.
    value = std::floor(value + 0.5);
    if (value >= INT32_MIN && value <= INT32_MAX) {
        out = Fixed(value);
        return true;
    }
    // Not-a-number fails the range test and both comparisons here, and so ends as 0.
    out = value > 0 ? INT32_MAX : value < 0 ? INT32_MIN : 0;
    return false;
}

// a x + c y + t, rounded.
int64_t Combine(Fixed a, Fixed x, Fixed c, Fixed y, Fixed t)
{
    int64_t sum = int64_t(a) * x;
    // One product is at most 2^62, and the sum overflows only when both are exactly that. It is
    // then positive, so the largest value is the right one for StorePoint to saturate.
    if (__builtin_add_overflow(sum, int64_t(c) * y, &sum))
        return INT64_MAX;
    // Bit 15 is the half that the shift cuts off: a sum of 0x18000 gives 1 + 1 = 2.
    return (sum >> 16) + ((sum >> 15) & 1) + t;
}

bool TranslatePoint(const PVXMatrix& matrix, PVXPoint& point, bool vector)
{
    // Without the translation nothing is left to do, as the rest of such a matrix is the identity.
    if (vector)
        return true;
    return StorePoint(int64_t(point.x) + matrix.fixed.tx, int64_t(point.y) + matrix.fixed.ty, point);
}

bool MapFixedPoint(const PVXMatrix& matrix, PVXPoint& point, bool vector)
{
    const PVXFixedMatrix& m = matrix.fixed;
    const PVXPoint p = point;
    return StorePoint(Combine(m.a, p.x, m.c, p.y, vector ? 0 : m.tx), Combine(m.b, p.x, m.d, p.y, vector ? 0 : m.ty),
                      point);
}

bool MapFloatPoint(const PVXMatrix& matrix, PVXPoint& point, bool vector)
{
    const double x = FixedToDouble(point.x), y = FixedToDouble(point.y);
    const PVXExactPoint mapped = vector ? matrix.MapVectorExactly(x, y) : matrix.MapExactly(x, y);
    const bool fitsX = StoreRounded(mapped.x * kFixedOne, point.x);
    // The store stands before fitsX, because the other way round a failing x would leave y
    // unmapped.
    return StoreRounded(mapped.y * kFixedOne, point.y) && fitsX;
}

bool FitsFixed(const Coefficients& m)
{
    // Not-a-number compares false and counts as not fitting. 32768 itself is excluded, as it would
    // need 2^31 units.
    const auto fits = [](double value) { return std::fabs(value) < 32768; };
    return fits(m.a) && fits(m.b) && fits(m.c) && fits(m.d) && fits(m.tx) && fits(m.ty);
}

// What is computed from a coefficient must stay a number.
float FiniteFloat(double value)
{
    constexpr double kMost = std::numeric_limits<float>::max();
    // Clamping comes before the cast, so infinity becomes the largest float instead of staying
    // infinite.
    return value == value ? float(std::clamp(value, -kMost, kMost)) : 0;
}

void SetFloats(PVXMatrix& matrix, const Coefficients& m)
{
    // This overwrites the 16.16 values in the union, so m must have been read from the matrix
    // before.
    matrix.real = {FiniteFloat(m.a), FiniteFloat(m.b),  FiniteFloat(m.c),
                   FiniteFloat(m.d), FiniteFloat(m.tx), FiniteFloat(m.ty)};
    matrix.transform = MapFloatPoint;
    matrix.isFloat = 1;
}

void SetRounded(PVXMatrix& matrix, const Coefficients& m)
{
    PVXFixedMatrix values;
    // The chain stops at the first value that does not fit and leaves the rest unset. The values
    // are therefore gathered aside, and the matrix gets them only when all six are good.
    const bool fits = StoreRounded(m.a * kFixedOne, values.a) && StoreRounded(m.b * kFixedOne, values.b) &&
                      StoreRounded(m.c * kFixedOne, values.c) && StoreRounded(m.d * kFixedOne, values.d) &&
                      StoreRounded(m.tx * kFixedOne, values.tx) && StoreRounded(m.ty * kFixedOne, values.ty);
    if (fits)
        PVXSetPVXMatrix(matrix, values);
    else
        SetFloats(matrix, m);
}

// What applies `first`, then `then`.
Coefficients Product(const Coefficients& first, const Coefficients& then)
{
    // Order matters: doubling and then moving by 5 gives tx = 0 * 2 + 5 = 5, while moving first
    // gives tx = 5 * 2 + 0 = 10.
    return {first.a * then.a + first.b * then.c,
            first.a * then.b + first.b * then.d,
            first.c * then.a + first.d * then.c,
            first.c * then.b + first.d * then.d,
            first.tx * then.a + first.ty * then.c + then.tx,
            first.tx * then.b + first.ty * then.d + then.ty};
}

} // namespace

PVXExactPoint PVXMatrix::MapExactly(double x, double y) const
{
    return {A() * x + C() * y + Tx(), B() * x + D() * y + Ty()};
}

PVXExactPoint PVXMatrix::MapVectorExactly(double x, double y) const
{
    return {A() * x + C() * y, B() * x + D() * y};
}

double PVXMatrix::Scale() const
{
    // (a, b) and (c, d) are where the unit steps along x and y lead. With a = 3, b = 4, c = 0 and
    // d = 2 the lengths are 5 and 2, and the result is 5.
    return std::max(std::hypot(A(), B()), std::hypot(C(), D()));
}

void InitIdentityMatrix()
{
    PVXSetPVXMatrix(gIdentityMatrix, kIdentityFixedMatrix);
}

void PVXSetPVXMatrix(PVXMatrix& matrix, const PVXFixedMatrix& values)
{
    matrix.fixed = values;
    // TranslatePoint never looks at a to d, so they must be exactly those of the identity.
    const bool translates = values.a == kFixedOne && values.d == kFixedOne && values.b == 0 && values.c == 0;
    matrix.transform = translates ? TranslatePoint : MapFixedPoint;
    matrix.isFloat = 0;
}

void PVXSetPVXMatrixFloat(PVXMatrix& matrix, const PVXFloatMatrix& values)
{
    const Coefficients m = CoefficientsOf(values);
    // FixedFromDouble saturates silently, hence the check before it. It also cuts off what is
    // finer than 1/65536, where SetRounded would round.
    if (FitsFixed(m))
        PVXSetPVXMatrix(matrix, {FixedFromDouble(m.a), FixedFromDouble(m.b), FixedFromDouble(m.c), FixedFromDouble(m.d),
                                 FixedFromDouble(m.tx), FixedFromDouble(m.ty)});
    else
        SetFloats(matrix, m);
}

void PVXConcatFixedMatrix(const PVXMatrix& matrix, const PVXFixedMatrix& first, PVXMatrix& out)
{
    // The product is complete before anything is written, which is why `out` may be one of the
    // inputs.
    SetRounded(out, Product(CoefficientsOf(first), CoefficientsOf(matrix)));
}

void PVXConcatFloatMatrix(const PVXMatrix& matrix, const PVXFloatMatrix& first, PVXMatrix& out)
{
    SetRounded(out, Product(CoefficientsOf(first), CoefficientsOf(matrix)));
}

void PVXConcatMatrix(const PVXMatrix& matrix, const PVXMatrix& first, PVXMatrix& out)
{
    SetRounded(out, Product(CoefficientsOf(first), CoefficientsOf(matrix)));
}

void PVXTranslateMatrix(PVXMatrix& matrix, Fixed tx, Fixed ty)
{
    // The offset passes through the matrix: under a scale of 2, a tx of 5.0 moves by 10 pixels.
    PVXConcatFixedMatrix(matrix, {kFixedOne, 0, 0, kFixedOne, tx, ty}, matrix);
}

void PVXTranslateMatrix(PVXMatrix& matrix, float tx, float ty)
{
    PVXConcatFloatMatrix(matrix, {1, 0, 0, 1, tx, ty}, matrix);
}

void PVXScaleMatrix(PVXMatrix& matrix, Fixed sx, Fixed sy)
{
    PVXConcatFixedMatrix(matrix, {sx, 0, 0, sy, 0, 0}, matrix);
}

void PVXScaleMatrix(PVXMatrix& matrix, float sx, float sy)
{
    PVXConcatFloatMatrix(matrix, {sx, 0, 0, sy, 0, 0}, matrix);
}

void PVXMoveMatrix(PVXMatrix& matrix, double dx, double dy)
{
    // With the factors the other way round, dx and dy are device distances that the scale does not
    // touch.
    SetRounded(matrix, Product(CoefficientsOf(matrix), {1, 0, 0, 1, dx, dy}));
}

bool PVXInvertMatrix(PVXMatrix& matrix)
{
    const Coefficients m = CoefficientsOf(matrix);
    const double determinant = m.a * m.d - m.b * m.c;
    const double scale = 1 / determinant;
    // A determinant of zero gives infinity here, and the function leaves before it has written to
    // the matrix.
    if (!std::isfinite(scale))
        return false;
    // For a scale of 2 and tx = 10 the determinant is 4, so a becomes 2 / 4 = 0.5 and tx becomes
    // (0 - 2 * 10) / 4 = -5.
    const Coefficients inverse = {m.d * scale,
                                  -m.b * scale,
                                  -m.c * scale,
                                  m.a * scale,
                                  (m.c * m.ty - m.d * m.tx) * scale,
                                  (m.b * m.tx - m.a * m.ty) * scale};
    // The inverse of an enlargement is small: rounded to 16.16 it would miss by pixels far from the origin.
    SetRounded(matrix, inverse);
    const Coefficients kept = CoefficientsOf(matrix);
    // Reading back shows whether 16.16 held the values exactly: 1/2 stays, but 1/3 comes back as
    // 21845/65536 and goes to floats. The translation is not compared, as its rounding error does
    // not grow with the distance from the origin.
    if (kept.a != inverse.a || kept.b != inverse.b || kept.c != inverse.c || kept.d != inverse.d)
        SetFloats(matrix, inverse);
    return true;
}

bool PVXMatrixToFixedMatrix(const PVXMatrix& matrix, PVXFixedMatrix& out)
{
    if (matrix.isFloat)
        return false;
    out = matrix.fixed;
    return true;
}

bool PVXMapInt16RectToBounds(const PVXRect16& rect, const PVXMatrix& matrix, PVXRect16& out)
{
    // A rotation or a negative scale can make any corner the outermost, so all four are mapped.
    const PVXExactPoint corners[] = {matrix.MapExactly(rect.x0, rect.y0), matrix.MapExactly(rect.x1, rect.y0),
                                     matrix.MapExactly(rect.x0, rect.y1), matrix.MapExactly(rect.x1, rect.y1)};
    const auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    const auto [top, bottom] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    // Within this range floor and ceil cannot pass 32767 either, so the casts to int16_t below
    // lose nothing.
    if (!(left >= -kDeviceLimit && top >= -kDeviceLimit && right <= kDeviceLimit && bottom <= kDeviceLimit))
        return false;
    // Rounds outward: 1.2 to 3.4 becomes 1 to 4.
    out = {int16_t(std::floor(left)), int16_t(std::floor(top)), int16_t(std::ceil(right)), int16_t(std::ceil(bottom))};
    return true;
}
