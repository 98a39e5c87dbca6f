#include "App/Dialog/Settings/PreferencesDialog.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Alerts.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>

namespace {

using P = Preferences;

enum Item { kDefaults = 10, kStandardView = 12, kUnit = 13, kArrowStep = 16 };

constexpr std::pair<int, int32_t P::*> kSwitches[] = {
    {3, &P::drawOption},   {4, &P::renderOptionA}, {7, &P::renderFlag},
    {8, &P::beepWhenDone}, {9, &P::renderOptionC}, {11, &P::renderOptionExtra},
    {14, &P::viewOption},  {17, &P::meshOption},   {20, &P::showPageMarks},
};

// A whole number from 1 on. Like every field it has its label before it.
constexpr struct Count {
    int item;
    int32_t P::*setting;
    int32_t most;
    int tooFew, tooMany; // errors
} kCounts[] = {
    {6, &P::renderSetting, 256, kErrorTooFewBlendSteps, kErrorTooManyBlendSteps},
    {19, &P::undoLevels, 1000, kErrorUndoLevelsRange, kErrorUndoLevelsRange},
    {22, &P::exportSetting, 450, kErrorClipboardResolutionRange, kErrorClipboardResolutionRange},
};

constexpr int kCountDigits = 5, kStepDecimals = 2;

void SetUnit(int32_t unit)
{
    preferences.unit = unit;
    preferences.LoadUnitName();
}

void Announce(const Preferences& previous)
{
    if (const int32_t unit = preferences.unit; unit != previous.unit) {
        SetUnit(previous.unit); // the windows convert from it
        application->BroadcastUnitsChanged(unit);
        SetUnit(unit);
    }
    preferences.changed = true;
    preferences.Write();
    application->BroadcastScrolled(previous);
}

} // namespace

void PreferencesDialog::Run()
{
    const Preferences saved = preferences;
    bool isConfirmed = false;
    RunDialog(new PreferencesDialog(isConfirmed));
    if (!isConfirmed)
        preferences = saved;
    else if (!preferences.Equals(saved))
        Announce(saved);
}

PreferencesDialog::PreferencesDialog(bool& isConfirmed) : Dialog(application, false), isConfirmed(isConfirmed)
{
    modal = true;
    defaultItem = kOkItem;
}

uint16_t PreferencesDialog::GetResourceId() const
{
    return kTemplatePreferences;
}

bool PreferencesDialog::OnCreate()
{
    for (const Count& count : kCounts) {
        GetItem(count.item)->flags |= kFieldInteger;
        GetItem(count.item)->SetMaxLength(kCountDigits);
    }
    GetItem(kArrowStep)->flags |= kFieldHasUnit;
    GetItem(kArrowStep)->SetPrecision(kStepDecimals);
    GetItem(kStandardView)->SetMenu(kChoicesStandardViews);
    GetItem(kUnit)->SetMenu(kChoicesUnits);
    LoadItems();
    return true;
}

void PreferencesDialog::LoadItems()
{
    for (const auto& [item, setting] : kSwitches)
        GetItem(item)->SetValue(preferences.*setting);
    for (const Count& count : kCounts)
        GetItem(count.item)->SetValue(preferences.*count.setting);
    GetItem(kStandardView)->SetValue(preferences.GetStandardView());
    GetItem(kUnit)->SetValue(preferences.unit + 1);
    GetItem(kArrowStep)->SetPointValue(preferences.arrowStep);
}

bool PreferencesDialog::StoreNumericItems()
{
    if (!std::ranges::all_of(kCounts, [&](const Count& count) { return CheckField(count.item); }) || !CheckArrowStep())
        return false;
    for (const Count& count : kCounts)
        preferences.*count.setting = GetItem(count.item)->GetValue();
    preferences.arrowStep = GetItem(kArrowStep)->GetFloat();
    return true;
}

void PreferencesDialog::ChangeUnits(int32_t unit)
{
    UnitsChanged(unit);
    SetUnit(unit);
}

bool PreferencesDialog::CheckArrowStep()
{
    constexpr float kLongest = 1000;
    constexpr float kLongestShown[kUnitCount] = {kLongest, 999, 999.8f, 999.8f}; // in each unit, with two decimals
    DialogItem& field = *GetItem(kArrowStep);
    const float step = field.GetFloat();
    if (step >= 0 && step <= kLongest)
        return true;
    field.SetPointValue(step < 0 ? 0 : kLongestShown[preferences.unit]);
    if (!RangeAlert(kRangeDistance, step, 0, kLongest, kStepDecimals))
        return true;
    FocusItem(kArrowStep, true);
    return false;
}

// What lies beyond a limit becomes that limit, and the user is told.
bool PreferencesDialog::CheckField(int item)
{
    const Count& count = *std::ranges::find(kCounts, item, &Count::item);
    const int32_t value = GetItem(item)->GetValue();
    if (value >= 1 && value <= count.most)
        return true;
    GetItem(item)->SetValue(std::clamp(value, 1, count.most));
    ErrorAlert(value < 1 ? count.tooFew : count.tooMany);
    FocusItem(item, true);
    return false;
}

bool PreferencesDialog::ValidateFocusedField(bool flag)
{
    if (!Dialog::ValidateFocusedField(flag))
        return false;
    for (const Count& count : kCounts) {
        if (IsFocusedField(count.item))
            return CheckField(count.item);
    }
    return !IsFocusedField(kArrowStep) || CheckArrowStep();
}

bool PreferencesDialog::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    for (const auto& [switchItem, setting] : kSwitches) {
        if (item == switchItem)
            GetItem(item)->SetValue(preferences.*setting = !(preferences.*setting));
    }
    if (item + 1 == kArrowStep || std::ranges::count(kCounts, item + 1, &Count::item))
        GoToItem(item + 1);

    switch (item) {
    case kOkItem:
        return isConfirmed = ValidateFocusedField(true) && StoreNumericItems();
    case kDefaults:
        preferences.SetDefaults();
        LoadItems();
        break;
    case kStandardView:
        preferences.SetStandardView(GetItem(item)->GetValue() - 1);
        break;
    case kUnit:
        ChangeUnits(GetItem(item)->GetValue() - 1);
        break;
    }
    return item == kCancelItem;
}

bool PreferencesDialog::Help()
{
    return owner->ShowHelp(kCommandTopicBase + kMenuPreferences, kHelpTopic);
}
