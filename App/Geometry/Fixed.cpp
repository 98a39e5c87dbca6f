/*
 * Finds the length of a fixed-point vector as its longer component times sqrt(1 + ratio^2), with
 * the root read from a table and interpolated. FixedNormalize divides by that length, so its unit
 * vectors carry the table's small error.
 */
#include "App/Geometry/Fixed.h"

#include <algorithm>
#include <cstdlib>

// Entry 7 lies a little above its value; fitted curves depend on it.
const Fract SqrtOnePlusSquareTable[66] = {
    1073741824, 1073872888, 1074265984, 1074920825, 1075836932, 1077013639, 1078450093, 1080145498, 1082097918,
    1084306681, 1086769986, 1089486107, 1092453157, 1095669100, 1099131748, 1102838780, 1106787739, 1110976045,
    1115401003, 1120059807, 1124949552, 1130067241, 1135409791, 1140974043, 1146756771, 1152754686, 1158964447,
    1165382668, 1172005924, 1178830760, 1185853694, 1193071229, 1200479854, 1208076055, 1215856315, 1223817123,
    1231954981, 1240266402, 1248747921, 1257396097, 1266207514, 1275178788, 1284306569, 1293587545, 1303018442,
    1312596028, 1322317116, 1332178565, 1342177280, 1352310217, 1362574382, 1372966831, 1383484673, 1394125071,
    1404885240, 1415762448, 1426754019, 1437857331, 1449069814, 1460388955, 1471812291, 1483337417, 1494961978,
    1506683672, 1518500250, 1518500250,
};

Fixed FixedVectorLength(Fixed x, Fixed y)
{
    constexpr int kFractionBits = 24;
    // The values are widened first because the smallest int32_t has no positive counterpart.
    const auto [small, big] = std::minmax({std::abs(static_cast<int64_t>(x)), std::abs(static_cast<int64_t>(y))});
    if (big == 0)
        return 0;
    const Fract ratio = FractFromDouble(static_cast<double>(small) / static_cast<double>(big));
    // The upper bits pick the entry, the lower 24 become the fraction of the step. For (3, 4) the
    // ratio 0.75 picks entry 48, which is 1.25, and the length is 5. A ratio of 1 picks entry 64
    // and still reads the one behind it.
    const Fract* entry = &SqrtOnePlusSquareTable[ratio >> kFractionBits];
    const Fract fraction = (ratio & ((1 << kFractionBits) - 1)) << (30 - kFractionBits);
    const Fract factor = entry[0] + MultiplyFract(entry[1] - entry[0], fraction);
    return SaturatingInt(static_cast<double>(big) * FractToDouble(factor));
}

Fixed FixedNormalize(const FixedVector& v, FixedVector& unit)
{
    const Fixed length = FixedVectorLength(v.x, v.y);
    // Both quotients are formed before unit is written, so v and unit may be the same object.
    unit = {DivideToFract(v.x, length), DivideToFract(v.y, length)};
    return length;
}

FixedVector FixedPairFromFloats(const Point2D& p)
{
    return {FixedFromDouble(p.x), FixedFromDouble(p.y)};
}
