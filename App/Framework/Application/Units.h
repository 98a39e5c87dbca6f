#pragma once

#include <cstdint>
#include <string>

// What lengths are shown in. The program keeps them in points.
enum MeasurementUnit : int32_t { kUnitPoints = 0, kUnitInches = 1, kUnitCentimetres = 2, kUnitMillimetres = 3 };
constexpr int32_t kUnitCount = 4;

double UnitFactor(double value, int32_t fromUnit, int32_t toUnit); // the value in the other unit

namespace Units {

std::string GetName(int32_t unit);
std::string GetShortName(int32_t unit); // as it stands behind a number

} // namespace Units
