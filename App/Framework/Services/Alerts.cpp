/*
 * Picks and fills in the texts of alerts, and decides whether a value is far enough outside its
 * limits to deserve one. Errors and range messages go through ShowMessage, which leaves them with
 * the innermost MessageDelay if there is one. Questions and notes go straight to RunAlert and are
 * shown even then. Limits are compared as the user would read them, in the preferred unit and with
 * its decimals.
 */
#include "App/Framework/Services/Alerts.h"

#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/IO/Import/ReadingStatus.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

namespace {

constexpr uint32_t kReadUnknownArt = 0x4, kReadUnusableArt = 0xF0; // beside ReadingStatus

float InUserUnit(float points)
{
    return static_cast<float>(UnitFactor(points, kUnitPoints, preferences.unit));
}

int ShownDecimals(int decimals)
{
    return preferences.unit == kUnitMillimetres ? 1 : decimals;
}

bool LookDifferent(float a, float b, int decimals)
{
    return FormatFloat(a, ShownDecimals(decimals)) != FormatFloat(b, ShownDecimals(decimals));
}

} // namespace

void ShowMessage(const std::string& text)
{
    if (!MessageDelay::current)
        RunAlert(kTemplateMessage, text, kAlertYes);
    else if (MessageDelay::current->first.empty())
        MessageDelay::current->first = text;
}

MessageDelay::~MessageDelay()
{
    // This has to come before ShowMessage, which would otherwise store the text in the object
    // being destroyed. With an outer delay the message passes on to that one.
    current = outer;
    if (!first.empty())
        ShowMessage(first);
}

bool ConfirmAlert(int index)
{
    // Closing the alert, or failing to show it, counts as a refusal, and the focus starts on the
    // cancelling button.
    return RunAlert(kTemplateConfirm, LoadUIString(kStringsQuestions, index), kAlertCancel) == kAlertYes;
}

void ErrorAlert(int index)
{
    ShowMessage(LoadUIString(kStringsErrors, index));
}

void NoteAlert(int index)
{
    RunAlert(kTemplateNote, LoadUIString(kStringsErrors, index), kAlertYes);
}

void ValueAlert(int index, float first, float second)
{
    // Scale, angle, font size and plain number are shown as they are, with one decimal and no
    // unit. Anything else is a length in points and is converted.
    const bool isLength =
        index != kRangeScale && index != kRangeAngle && index != kRangeFontSize && index != kRangeNumber;
    const auto shown = [isLength](float value) {
        return isLength ? FormatFloat(InUserUnit(value), ShownDecimals(2)) : FormatFloat(value, 1);
    };
    const std::string unit = isLength ? Units::GetShortName(preferences.unit) : "";
    ShowMessage(FillInText(LoadUIString(kStringsRanges, index), {shown(first), shown(second), unit}));
}

bool IsAboveLimit(float value, float limit, int decimals)
{
    // With two decimals, 72.001 against a limit of 72 looks the same as the limit and so is not
    // above it.
    return value > limit && LookDifferent(value, limit, decimals);
}

bool IsBelowLimit(float value, float limit, int decimals)
{
    return value < limit && LookDifferent(value, limit, decimals);
}

bool ExceedsInUnits(float first, float second, int decimals)
{
    return IsAboveLimit(InUserUnit(first), InUserUnit(second), decimals);
}

bool RangeAlert(int index, float value, float low, float high, int decimals)
{
    if (!IsBelowLimit(InUserUnit(value), InUserUnit(low), decimals) && !ExceedsInUnits(value, high, decimals))
        return false;
    ValueAlert(index, low, high);
    return true;
}

bool ShowStatusAlerts(uint32_t status)
{
    enum Kind { kFatal, kQuestion, kRemark };
    constexpr struct {
        uint32_t bits;
        Kind kind;
        int text;
    } kAlerts[] = {
        {kReadNoPostScript, kFatal, kErrorUnknownFormat},
        {kReadEpsWithoutPostScript, kFatal, kErrorEpsWithoutPostScript},
        {kReadSkippedPlacedFiles, kQuestion, kAskSkipPlacedFiles},
        {kReadUnknownArt, kQuestion, kAskSkipUnknownArt},
        {kReadUnusableArt, kQuestion, kAskSkipUnusableArt},
        {kReadPatterns, kRemark, kErrorPatternsMet},
        {kReadGradients, kRemark, kErrorGradientsRasterized},
        {kReadDashes, kRemark, kErrorDashesMet},
        {kReadPartlyForeign, kRemark, kErrorPartlyForeign},
    };
    for (const auto& alert : kAlerts) {
        // One bit of the entry is enough, so a status of 0x30 asks the question about unusable art
        // once.
        if (!(status & alert.bits))
            continue;
        if (alert.kind != kQuestion)
            ErrorAlert(alert.text);
        // A fatal entry stops after its message, a question stops unless the answer is yes, and a
        // remark lets the loop go on to the next entry.
        if (alert.kind == kFatal || (alert.kind == kQuestion && !ConfirmAlert(alert.text)))
            return true;
    }
    return false;
}
