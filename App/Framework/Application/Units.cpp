/*
 * Converts lengths by way of inches and fetches the units' names from the UI strings.
 */
#include "App/Framework/Application/Units.h"

#include "App/Framework/Services/UIStrings.h"
#include "Resources/StringIds.h"

static double UnitsPerInch(int32_t unit)
{
    // In the order of MeasurementUnit; a number outside it counts as points.
    constexpr double kPerInch[kUnitCount] = {72, 1, 2.54, 25.4};
    return kPerInch[unit >= 0 && unit < kUnitCount ? unit : kUnitPoints];
}

double UnitFactor(double value, int32_t fromUnit, int32_t toUnit)
{
    // 36 points in centimetres are 36 * 2.54 / 72 = 1.27.
    return fromUnit == toUnit ? value : value * UnitsPerInch(toUnit) / UnitsPerInch(fromUnit);
}

std::string Units::GetName(int32_t unit)
{
    return LoadUIString(kStringsUnits, kUnitNameBase + unit);
}

std::string Units::GetShortName(int32_t unit)
{
    return LoadUIString(kStringsUnits, kUnitShortNameBase + unit);
}
