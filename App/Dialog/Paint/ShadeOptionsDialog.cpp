/*
 * Works out how many shading steps a printer can tell apart, in a dialog that computes the number
 * anew as its two fields change. Run lends the dialog an empty optional, which Accept alone fills,
 * so Cancel leaves it empty. Accept also stores the two numbers in the preferences, from which the
 * fields are loaded the next time. The dialog holds references to the range and the result, so
 * both must outlive it.
 */
#include "App/Dialog/Paint/ShadeOptionsDialog.h"

#include "App/Art/Paint/PaintAttribute.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/Alerts.h"
#include "Resources/Dialogs/PaintItems.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <cmath>
#include <utility>

constexpr int32_t kLargestNumber = 30000;

int32_t ShadedRange::ComputeSteps(int32_t outputResolution, int32_t screenFrequency) const
{
    // The frequency must not be 0, which NumberIn sees to for the dialog.
    const double cell = static_cast<double>(outputResolution) / screenFrequency; // the side of a dot, in the printer's
    // A resolution of 1270 at a frequency of 100 gives a cell of 12.7 and trunc(12.7 * 12) = 152
    // levels.
    const double levels = std::trunc(cell * std::trunc(cell));

    ColorValue lit = fill, unlit = shade;
    lit.ToProcess();
    unlit.ToProcess();
    double towardsShade = 0, towardsLight = 0;
    // For each of the two stretches the ink that changes most decides, and it may be a different
    // ink.
    for (const auto ink : {&ColorValue::c, &ColorValue::m, &ColorValue::y, &ColorValue::k}) {
        towardsShade = std::max(towardsShade, std::abs((lit.*ink - unlit.*ink) * (1.0 - blend)));
        towardsLight = std::max<double>(towardsLight, std::abs(lit.*ink * darkening));
    }
    // With 152 levels, an ink that goes from 0 in the fill to 1 in the shade and a blend of 0.25,
    // this is 152 * 0.75 + 1 = 115. Equal colours without darkening give 1.
    const double steps = levels * (towardsShade + towardsLight) + 1;
    // The limit is applied before the cast, because the product may be too large for 32 bits.
    return static_cast<int32_t>(std::min<double>(PaintAttribute::kMostBlends, steps));
}

std::optional<int32_t> ShadeOptionsDialog::Run(Application* owner, const ShadedRange& range)
{
    std::optional<int32_t> steps;
    RunDialog(new ShadeOptionsDialog(owner, range, steps));
    return steps;
}

ShadeOptionsDialog::ShadeOptionsDialog(Application* owner, const ShadedRange& range, std::optional<int32_t>& result)
    : ModalDialog(owner, kTemplateShadeOptions, kTopicShadeOptions),
      range(range),
      result(result)
{
}

bool ShadeOptionsDialog::OnCreate()
{
    for (const int field : {kStepsResolution, kStepsFrequency})
        GetItem(field)->flags |= kFieldInteger;
    LoadFromPreferences();
    return true;
}

void ShadeOptionsDialog::LoadFromPreferences()
{
    GetItem(kStepsResolution)->SetValue(preferences.viewSetting1);
    GetItem(kStepsFrequency)->SetValue(preferences.viewSetting2);
    ShowSteps();
}

int32_t ShadeOptionsDialog::NumberIn(int field) const
{
    // A field at 0 counts as 1, so the steps can be computed while the user is still typing.
    return std::clamp(GetItem(field)->GetValue(), 1, kLargestNumber);
}

int32_t ShadeOptionsDialog::Steps() const
{
    return range.ComputeSteps(NumberIn(kStepsResolution), NumberIn(kStepsFrequency));
}

void ShadeOptionsDialog::ShowSteps()
{
    GetItem(kStepsResult)->SetText(std::to_string(Steps()));
}

bool ShadeOptionsDialog::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    // When the check fails, control runs on to the last line, which answers false for OK and so
    // keeps the dialog open.
    if (item == kOkItem && ValidateFocusedField()) {
        Accept();
        return true;
    }
    if (item == kStepsReset)
        LoadFromPreferences();
    else if ((item == kStepsResolution || item == kStepsFrequency) && !GetItem(item)->GetText().empty())
        ShowSteps();
    return item == kCancelItem;
}

void ShadeOptionsDialog::Accept()
{
    result = Steps();
    const int32_t resolution = NumberIn(kStepsResolution), frequency = NumberIn(kStepsFrequency);
    // The exchange answers the old number, so the flag is raised only by a real difference, and
    // one raised earlier stays.
    preferences.changed |= std::exchange(preferences.viewSetting1, resolution) != resolution;
    preferences.changed |= std::exchange(preferences.viewSetting2, frequency) != frequency;
}

bool ShadeOptionsDialog::ValidateFocusedField()
{
    const bool isValid = Dialog::ValidateFocusedField() && CheckNumber(kStepsResolution, kErrorResolutionRange) &&
                         CheckNumber(kStepsFrequency, kErrorFrequencyRange);
    // Comes after the checks because they may have put a corrected number into a field.
    ShowSteps();
    return isValid;
}

bool ShadeOptionsDialog::CheckNumber(int field, int error)
{
    // Only the field with the focus is checked. There 40000 becomes 30000, the user is told, and
    // the focus stays.
    if (!IsFocusedField(field) || GetItem(field)->GetValue() == NumberIn(field))
        return true;
    GetItem(field)->SetValue(NumberIn(field));
    ErrorAlert(error);
    FocusItem(field, true);
    return false;
}
