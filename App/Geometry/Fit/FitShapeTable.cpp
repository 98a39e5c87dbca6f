#include "App/Geometry/Fit/FitShapeTable.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace {

constexpr double kSqrt2 = 1.4142135623730951;
constexpr double kSqrt5 = 2.23606797749979;
constexpr int kLastRow = ShapeTable::kRowCount - 1;

// Rows up to kLastTowardsZero end where a = 0; those from kFirstToTheEdge where a = kLargestA; between
// them r2 - r1 is greatest on the way.
constexpr int kLastTowardsZero = 35;
constexpr int kFirstToTheEdge = 44;
constexpr double kLargestA = 0.99;

constexpr int kRecordCounts[ShapeTable::kRowCount] = {
    1, 2, 2,  2,  2,  3,  3,  3,  3,  4,  4,  4,  4,  4,  4,  4,  4,  5,  5,  5,  5,  5,  5,  4,  4, 4, 4,
    4, 4, 4,  4,  3,  3,  3,  3,  2,  1,  2,  2,  2,  2,  3,  3,  4,  4,  5,  5,  6,  6,  7,  7,  8, 8, 8,
    9, 9, 10, 10, 10, 11, 11, 11, 11, 12, 12, 12, 12, 12, 12, 12, 12, 12, 11, 11, 11, 10, 10, 10, 9, 9, 8,
    8, 8, 7,  7,  6,  6,  6,  5,  5,  5,  4,  4,  4,  3,  3,  3,  3,  2,  2,  2,  2,  2,  2,  2,  1, 1, 1,
};

// The smallest value of (cu u + cv v) / length along the curve of a shape, and how it grows with a and b.
struct Extent {
    double value;
    double slopeA;
    double slopeB;
};

Extent MeasureShape(double a, double b, double cu, double cv)
{
    const double length = std::sqrt(cu * cu + cv * cv);
    const auto valueAt = [=](double t) {
        const double s = 1 - t;
        return cu * (s * s * s + 3 * s * s * t * a) + cv * (t * t * t + 3 * s * t * t * b);
    };
    // The derivative of that is c1 + 2 c2 t + 3 c3 t^2.
    const double c1 = cu * (3 * a - 3);
    const double c2 = cu * (3 - 6 * a) + cv * 3 * b;
    const double c3 = cu * (3 * a - 1) + cv * (1 - 3 * b);
    double t = valueAt(0) <= valueAt(1) ? 0 : 1;
    const double root = std::sqrt(std::max(0.0, c2 * c2 - 3 * c1 * c3));
    if (c2 + root != 0) {
        const double lowest = -c1 / (c2 + root);
        if (lowest > 0 && lowest < 1 && valueAt(lowest) < valueAt(t))
            t = lowest;
    }
    const double s = 1 - t;
    return {valueAt(t) / length, cu * 3 * s * s * t / length, cv * 3 * s * t * t / length};
}

struct Shape {
    Extent R1() const { return MeasureShape(a, b, 2, 1); }
    Extent R2() const { return MeasureShape(a, b, 1, 2); }
    Extent R3() const { return MeasureShape(a, b, 1, 1); }
    double Difference() const { return R2().value - R1().value; }
    ShapeRecord ToRecord() const;

    double a;
    double b;
};

ShapeRecord Shape::ToRecord() const
{
    const Extent r1 = R1();
    const Extent r2 = R2();
    const Extent r3 = R3();
    double normal[3] = {r2.slopeA * r3.slopeB - r3.slopeA * r2.slopeB, r3.slopeA * r1.slopeB - r1.slopeA * r3.slopeB,
                        r1.slopeA * r2.slopeB - r2.slopeA * r1.slopeB};
    double length = std::hypot(normal[0], normal[1], normal[2]);
    if (length == 0) { // the chord itself: what the shapes beside it approach
        normal[0] = normal[1] = 1;
        length = kSqrt2;
    }
    const auto nearest = [](double value) { return static_cast<Fract>(std::lround(value * kFractOne)); };
    return {nearest(a),
            nearest(b),
            nearest(r1.value),
            nearest(r2.value),
            {nearest(normal[0] / length), nearest(normal[1] / length), nearest(normal[2] / length)}};
}

// The shape with the given a whose r3 is `key`. As r3 is concave in b, Newton's steps close in from below.
Shape OnLevel(double key, double a)
{
    constexpr double kSettled = 1e-12;
    Shape shape{a, a};
    for (int step = 0; step < 50; step++) {
        const Extent r3 = shape.R3();
        if (std::fabs(key - r3.value) < kSettled)
            break;
        shape.b += (key - r3.value) / r3.slopeB;
    }
    return shape;
}

// Where r2 - r1 stops growing on the way from the symmetric shape to the edge.
double FarthestUsefulA(double key, double symmetricA)
{
    double low = symmetricA;
    double high = kLargestA;
    for (int step = 0; step < 60; step++) {
        const double third = (high - low) / 3;
        if (OnLevel(key, low + third).Difference() < OnLevel(key, high - third).Difference())
            low += third;
        else
            high -= third;
    }
    return (low + high) / 2;
}

// The shape on the level between two others, given by a, at which r2 - r1 has the wanted value.
Shape AtDifference(double key, double nearA, double farA, double difference)
{
    for (int step = 0; step < 40; step++) {
        const double middle = (nearA + farA) / 2;
        (OnLevel(key, middle).Difference() < difference ? nearA : farA) = middle;
    }
    return OnLevel(key, (nearA + farA) / 2);
}

ShapeRow MakeRow(int index)
{
    const double symmetricA = static_cast<double>(index) / kLastRow;
    const double key = (1 + 3 * symmetricA) * kSqrt2 / 8;
    ShapeRow row = {};
    row.key = static_cast<Fract>(std::lround(key * kFractOne));
    row.count = kRecordCounts[index];
    row.records[0] = Shape{symmetricA, symmetricA}.ToRecord();
    if (row.count == 1) {
        row.scale = index >= kLastRow - 1 ? kLargestFixed : 0;
        return row;
    }

    const double lastA = index <= kLastTowardsZero ? 0
                         : index < kFirstToTheEdge ? FarthestUsefulA(key, symmetricA)
                                                   : kLargestA;
    const Shape last = OnLevel(key, lastA);
    const double step = last.Difference() / (row.count - 1);
    row.scale = FixedFromDouble(1 / step);
    for (int i = 1; i < row.count - 1; i++)
        row.records[i] = AtDifference(key, symmetricA, lastA, i * step).ToRecord();
    row.records[row.count - 1] = last.ToRecord();
    return row;
}

ShapeTable MakeTable()
{
    ShapeTable table;
    table.directions[0] = {FractFromDouble(1 / kSqrt5), FractFromDouble(2 / kSqrt5)};
    table.directions[1] = {FractFromDouble(2 / kSqrt5), FractFromDouble(1 / kSqrt5)};
    table.directions[2] = {FractFromDouble(1 / kSqrt2), FractFromDouble(1 / kSqrt2)};
    for (int i = 0; i < ShapeTable::kRowCount; i++)
        table.rows[i] = MakeRow(i);
    return table;
}

int32_t Subtract(int32_t a, int32_t b)
{
    return SaturatingInt(static_cast<double>(a) - b);
}

int NearestInteger(Fixed value)
{
    return static_cast<int>((static_cast<int64_t>(value) + kFixedOne / 2) >> 16);
}

// How the curve fitter multiplies and divides.
struct TruncatingMath {
    static int32_t Multiply(int32_t a, Fract b) { return MultiplyFract(a, b); }
    static Fract Divide(int32_t a, int32_t b) { return DivideToFract(a, b); }
};

// How the plug-ins' suite does: products are rounded, quotients cut to 16 fractional bits.
struct SuiteMath {
    static int32_t Multiply(int32_t a, Fract b) { return SaturatingInt(a * FractToDouble(b) + 0.5); }
    static Fract Divide(int32_t a, int32_t b)
    {
        return SaturatingInt(static_cast<double>(DivideToFixed(a, b)) * (kFractOne / kFixedOne));
    }
};

template<class Math>
int RowNearest(const ShapeTable& table, Fract r3)
{
    constexpr Fixed kRowsPerUnit = 0x00C9C2DA; // the last row's number by the range of the keys
    const int row = NearestInteger(Math::Multiply(kRowsPerUnit, Subtract(r3, table.rows[0].key)));
    return std::clamp(row, 0, kLastRow);
}

// A record in its orientation: a negative column stands for the mirror image.
struct Place {
    bool operator==(const Place&) const = default;

    int row;
    int column;
};

template<class Math>
class ShapeSearch {
public:
    ShapeSearch(const Fract (&ratios)[3], const Fixed (&normalisers)[3]) : table(FitShapeTable())
    {
        const Fixed smallest = *std::ranges::min_element(normalisers);
        for (int k = 0; k < 3; k++) {
            measured[k] = ratios[k];
            normaliser[k] = normalisers[k];
            weight[k] = Math::Divide(smallest, normalisers[k]);
        }
    }

    ShapeMatch Find(Fixed limit) const
    {
        Place place = PlaceOf(measured[2], Subtract(measured[1], measured[0]));
        Fixed miss = MissOf(place);
        Place next;
        while (miss > limit && Step(place, next)) {
            const Fixed nextMiss = MissOf(next);
            if (nextMiss > limit && nextMiss >= miss)
                break;
            place = next;
            miss = nextMiss;
        }
        const ShapeRecord record = RecordAt(place);
        return {record.a, record.b, miss};
    }

private:
    Place PlaceOf(Fract r3, Fract difference) const
    {
        const int row = RowNearest<Math>(table, r3);
        const int last = table.rows[row].count - 1;
        const int column = NearestInteger(Math::Multiply(table.rows[row].scale, difference));
        return {row, std::clamp(column, -last, last)};
    }

    ShapeRecord RecordAt(const Place& place) const
    {
        const ShapeRecord& record = table.rows[place.row].records[std::abs(place.column)];
        return place.column < 0 ? record.Mirrored() : record;
    }

    // From the record to what was measured.
    void Offset(const Place& place, Fract (&offset)[3]) const
    {
        const ShapeRecord record = RecordAt(place);
        offset[0] = Subtract(measured[0], record.r1);
        offset[1] = Subtract(measured[1], record.r2);
        offset[2] = Subtract(measured[2], table.rows[place.row].key);
    }

    Fixed MissOf(const Place& place) const
    {
        Fract offset[3];
        Offset(place, offset);
        Fixed miss = 0;
        for (int k = 0; k < 3; k++)
            miss = std::max(miss, std::max(Math::Multiply(normaliser[k], offset[k]),
                                           Subtract(0, Math::Multiply(normaliser[k], offset[k]))));
        return miss;
    }

    // Moves what was measured onto the tangent plane of the record, along the weights, and finds the
    // record nearest to that. False when the plane lies too far off or the record stays the same.
    bool Step(const Place& place, Place& next) const
    {
        Fract offset[3];
        Offset(place, offset);
        const ShapeRecord record = RecordAt(place);
        int64_t distance = 0;
        for (int k = 0; k < 3; k++)
            distance += Math::Multiply(offset[k], record.normal[k]);
        int64_t approach = static_cast<int64_t>(Math::Multiply(weight[0], record.normal[0])) +
                           Math::Multiply(weight[1], record.normal[1]) - Math::Multiply(weight[2], record.normal[2]);
        if (approach < 0) {
            approach = -approach;
            distance = -distance;
        }
        if (approach < kFractOne && 2 * approach <= std::abs(distance))
            return false;

        const Fract move = Math::Divide(Saturated(-distance), Saturated(approach));
        const Fract r3 = Subtract(measured[2], Math::Multiply(move, weight[2]));
        const Fract difference = Saturated(static_cast<int64_t>(measured[1]) - measured[0] +
                                           Math::Multiply(move, Subtract(weight[1], weight[0])));
        next = PlaceOf(r3, difference);
        return !(next == place);
    }

    static int32_t Saturated(int64_t value) { return SaturatingInt(static_cast<double>(value)); }

    const ShapeTable& table;
    Fract measured[3];
    Fixed normaliser[3];
    Fract weight[3]; // 1 for the smallest normaliser, less for the others
};

} // namespace

int ShapeTable::NearestRow(Fract r3) const
{
    return RowNearest<TruncatingMath>(*this, r3);
}

const ShapeTable& FitShapeTable()
{
    static const ShapeTable table = MakeTable();
    return table;
}

ShapeMatch LookUpShapeTable(const Fixed (&extents)[3], const Fixed (&normalisers)[3], Fixed limit)
{
    Fract ratios[3];
    for (int k = 0; k < 3; k++)
        ratios[k] = TruncatingMath::Divide(extents[k], normalisers[k]);
    return ShapeSearch<TruncatingMath>(ratios, normalisers).Find(limit);
}

ShapeMatch LookUpShapeTableByRatios(const Fract (&ratios)[3], const Fixed (&normalisers)[3], Fixed limit)
{
    return ShapeSearch<SuiteMath>(ratios, normalisers).Find(limit);
}
