/*
 * Edits the live preferences while the dialog is up, and relies on a copy that Run made beforehand
 * to undo it. Switches, unit, standard view and defaults take effect in the preferences at once;
 * the numbers wait in their fields until OK, when StoreNumericItems checks and stores them. The
 * dialog reports through isConfirmed, a reference to a variable in Run. Without it Run puts the
 * copy back; with it, and a real difference, Announce tells the windows and writes the file.
 */
#include "App/Dialog/Settings/PreferencesDialog.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Alerts.h"
#include "Resources/Dialogs/SettingsItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>

namespace {

using P = Preferences;

// LoadItems and ItemHit both go through this table, so a further switch needs just a row here.
constexpr std::pair<int, int32_t P::*> kSwitches[] = {
    {kSettingsMappedArt, &P::drawOption},    {kSettingsPatchCurves, &P::renderOptionA},
    {kSettingsBackFaces, &P::renderFlag},    {kSettingsBeep, &P::beepWhenDone},
    {kSettingsShadedArt, &P::renderOptionC}, {kSettingsCutArt, &P::renderOptionExtra},
    {kSettingsAxes, &P::viewOption},         {kSettingsFineHighlights, &P::meshOption},
    {kSettingsPageMarks, &P::showPageMarks},
};

// A whole number from 1 on. Like every field it has its label before it.
constexpr struct Count {
    int item;
    int32_t P::*setting;
    int32_t most;
    // A setting with a single message for both ends names it twice.
    int tooFew, tooMany; // errors
} kCounts[] = {
    {kSettingsBlendSteps, &P::renderSetting, 256, kErrorTooFewBlendSteps, kErrorTooManyBlendSteps},
    {kSettingsUndoLevels, &P::undoLevels, 1000, kErrorUndoLevelsRange, kErrorUndoLevelsRange},
    {kSettingsResolution, &P::exportSetting, 450, kErrorClipboardResolutionRange, kErrorClipboardResolutionRange},
};

// Five digits are more than the limits in kCounts need, so a number that is too large can be typed
// and gets its message from CheckField.
constexpr int kCountDigits = 5, kStepDecimals = 2;

void SetUnit(int32_t unit)
{
    preferences.unit = unit;
    preferences.LoadUnitName();
}

void Announce(const Preferences& previous)
{
    if (const int32_t unit = preferences.unit; unit != previous.unit) {
        // The preferences already have the new unit here. The old one returns for the length of
        // the broadcast, which carries the new one as its argument.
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
    // OK without a difference from the copy neither writes the file nor bothers the windows.
    if (!isConfirmed)
        preferences = saved;
    else if (!preferences.Equals(saved))
        Announce(saved);
}

PreferencesDialog::PreferencesDialog(bool& isConfirmed)
    : ModalDialog(application, kTemplatePreferences, kCommandTopicBase + kMenuPreferences),
      isConfirmed(isConfirmed)
{
}

bool PreferencesDialog::OnCreate()
{
    for (const Count& count : kCounts) {
        GetItem(count.item)->flags |= kFieldInteger;
        GetItem(count.item)->SetMaxLength(kCountDigits);
    }
    GetItem(kSettingsArrowStep)->flags |= kFieldHasUnit;
    GetItem(kSettingsArrowStep)->SetPrecision(kStepDecimals);
    GetItem(kSettingsStandardView)->SetMenu(kChoicesStandardViews);
    GetItem(kSettingsUnit)->SetMenu(kChoicesUnits);
    // Comes last, when the fields have the flags, precision and menus that their values are shown
    // with.
    LoadItems();
    return true;
}

void PreferencesDialog::LoadItems()
{
    for (const auto& [item, setting] : kSwitches)
        GetItem(item)->SetValue(preferences.*setting);
    for (const Count& count : kCounts)
        GetItem(count.item)->SetValue(preferences.*count.setting);
    GetItem(kSettingsStandardView)->SetValue(preferences.GetStandardView());
    // Units count from 0 and the menu's choices from 1; ItemHit takes the 1 off again.
    GetItem(kSettingsUnit)->SetValue(preferences.unit + 1);
    GetItem(kSettingsArrowStep)->SetPointValue(preferences.arrowStep);
}

bool PreferencesDialog::StoreNumericItems()
{
    // The first field that fails ends the checks, so the user sees one message at a time. Nothing
    // is stored until the last check has passed, so a refusal leaves no half of the numbers
    // behind.
    if (!std::ranges::all_of(kCounts, [&](const Count& count) { return CheckField(count.item); }) || !CheckArrowStep())
        return false;
    for (const Count& count : kCounts)
        preferences.*count.setting = GetItem(count.item)->GetValue();
    preferences.arrowStep = GetItem(kSettingsArrowStep)->GetFloat();
    return true;
}

void PreferencesDialog::ChangeUnits(int32_t unit)
{
    // The dialog is told while the preferences still have the old unit, in the same order as in
    // Announce.
    UnitsChanged(unit);
    SetUnit(unit);
}

bool PreferencesDialog::CheckArrowStep()
{
    constexpr float kLongest = 1000;
    // A shown limit must not be rounded up beyond 1000, or the corrected field would fail this
    // same check the next time.
    constexpr float kLongestShown[kUnitCount] = {kLongest, 999, 999.8f, 999.8f}; // in each unit, with two decimals
    DialogItem& field = *GetItem(kSettingsArrowStep);
    const float step = field.GetFloat();
    if (step >= 0 && step <= kLongest)
        return true;
    field.SetPointValue(step < 0 ? 0 : kLongestShown[preferences.unit]);
    // The field already has the limit here. If the alert answers false, that limit stands as the
    // user's choice; otherwise the focus goes back for another try.
    if (!RangeAlert(kRangeDistance, step, 0, kLongest, kStepDecimals))
        return true;
    FocusItem(kSettingsArrowStep, true);
    return false;
}

// What lies beyond a limit becomes that limit, and the user is told.
bool PreferencesDialog::CheckField(int item)
{
    // The result is used without a test, so the item must be one of kCounts. For the blend steps,
    // 300 becomes 256 with the message for too many, and 0 becomes 1 with the one for too few.
    const Count& count = *std::ranges::find(kCounts, item, &Count::item);
    const int32_t value = GetItem(item)->GetValue();
    if (value >= 1 && value <= count.most)
        return true;
    GetItem(item)->SetValue(std::clamp(value, 1, count.most));
    ErrorAlert(value < 1 ? count.tooFew : count.tooMany);
    FocusItem(item, true);
    return false;
}

bool PreferencesDialog::ValidateFocusedField()
{
    if (!Dialog::ValidateFocusedField())
        return false;
    // Looks at the focused field alone; StoreNumericItems goes over the rest on OK.
    for (const Count& count : kCounts) {
        if (IsFocusedField(count.item))
            return CheckField(count.item);
    }
    return !IsFocusedField(kSettingsArrowStep) || CheckArrowStep();
}

bool PreferencesDialog::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    for (const auto& [switchItem, setting] : kSwitches) {
        // The assignment flips the preference, and its result is what the item then shows.
        if (item == switchItem)
            GetItem(item)->SetValue(preferences.*setting = !(preferences.*setting));
    }
    // A click on a label, whose number is one below its field's, goes to the field.
    if (item + 1 == kSettingsArrowStep || std::ranges::count(kCounts, item + 1, &Count::item))
        GoToItem(item + 1);

    switch (item) {
    case kOkItem:
        // The assignment is also the answer: the dialog closes with isConfirmed set, or stays open
        // with it false.
        return isConfirmed = ValidateFocusedField() && StoreNumericItems();
    case kSettingsDefaults:
        // This overwrites the live preferences, so the items have to be loaded again. Cancel still
        // brings back the copy in Run.
        preferences.SetDefaults();
        LoadItems();
        break;
    case kSettingsStandardView:
        preferences.SetStandardView(GetItem(item)->GetValue() - 1);
        break;
    case kSettingsUnit:
        ChangeUnits(GetItem(item)->GetValue() - 1);
        break;
    }
    return item == kCancelItem;
}
