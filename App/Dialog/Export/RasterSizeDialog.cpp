/*
 * Lets the user edit the size of a picture in three fields, two of them with a choice of length
 * units. The RasterSize holds the current state: Take passes an edited field to it, and ShowValues
 * writes the other fields and the memory estimate from it. Limits are checked when a field is
 * validated, not while it is typed. OK puts the rounded size into the optional that Run owns, and
 * without it Run leaves the caller's size as it was.
 */
#include "App/Dialog/Export/RasterSizeDialog.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/UIStrings.h"
#include "Resources/Dialogs/ExportItems.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>

namespace {

// Each field has its caption numbered just before it and its unit menu just after it; OnCreate and
// ItemHit count on that.
constexpr int kFields[] = {kSizeWidth, kSizeHeight, kSizeResolution};
constexpr int kDecimals = 2;

RasterSize::Side SideOf(int field)
{
    return field == kSizeWidth ? RasterSize::kWidth : RasterSize::kHeight;
}

} // namespace

bool RasterSizeDialog::Run(int32_t bytesPerPixel, PictureSize& size)
{
    std::optional<PictureSize> result;
    RunDialog(new RasterSizeDialog(bytesPerPixel, size, result));
    size = result.value_or(size);
    return result.has_value();
}

RasterSizeDialog::RasterSizeDialog(int32_t bytesPerPixel, const PictureSize& proposal,
                                   std::optional<PictureSize>& result)
    : ModalDialog(application, kTemplateRasterSize, kTopicRasterSize),
      bytesPerPixel(bytesPerPixel),
      proposal(proposal),
      result(result),
      size(proposal)
{
}

bool RasterSizeDialog::OnCreate()
{
    for (const int field : kFields) {
        GetItem(field)->flags |= kFieldReal;
        GetItem(field)->SetPrecision(kDecimals);
        GetItem(field + 1)->SetMenu(field == kSizeResolution ? kChoicesResolutionUnits : kChoicesSizeUnits);
    }
    Reset();
    FocusItem(kSizeWidth, true);
    return true;
}

void RasterSizeDialog::Reset()
{
    // Also turns the proportions on again, as a new RasterSize has them on.
    size = RasterSize(proposal);
    // Choice 1 is pixels for the sides and per inch for the resolution. It is set before
    // ShowValues, which reads the units from the menus.
    for (const int field : kFields)
        GetItem(field + 1)->SetValue(1);
    ShowValues();
}

void RasterSizeDialog::ShowValues(int exceptField)
{
    for (const int field : {kSizeWidth, kSizeHeight}) {
        const auto unit = UnitOf<RasterSize::SizeUnit>(field);
        const double length = size.Length(SideOf(field), unit);
        // The field being edited is left alone, or the user's typing would be overwritten.
        if (field == exceptField)
            continue;
        // Adding a half and cutting rounds the count: 799.6 becomes 800. A side of 0.3 would
        // become 0 and is raised to 1.
        if (unit == RasterSize::kPixels)
            GetItem(field)->SetValue(static_cast<int32_t>(std::clamp(length + 0.5, 1.0, size.LengthLimits(unit).high)));
        else
            GetItem(field)->SetFloatCurrentUnits(length);
    }
    if (exceptField != kSizeResolution)
        GetItem(kSizeResolution)
            ->SetFloatCurrentUnits(size.Resolution(UnitOf<RasterSize::ResolutionUnit>(kSizeResolution)));
    GetItem(kSizeProportions)->SetValue(size.keepsProportions);
    GetItem(kSizeEstimate)->SetText(size.MemoryText(bytesPerPixel));
}

void RasterSizeDialog::Take(int field)
{
    const float value = GetItem(field)->GetRawFloat();
    // A negative number is replaced by 0 and doesn't reach the size. A 0 is passed on, but the
    // setters ignore it, so a field may be empty or 0 for a moment while the size keeps its last
    // value.
    if (value < 0) {
        GetItem(field)->SetValue(0);
        return FocusItem(field, true);
    }
    if (field == kSizeResolution)
        size.SetResolution(value, UnitOf<RasterSize::ResolutionUnit>(field));
    else
        size.SetLength(SideOf(field), value, UnitOf<RasterSize::SizeUnit>(field));
    ShowValues(field);
}

// What lies beyond a limit becomes that limit, and the user is told.
bool RasterSizeDialog::CheckRange(int field)
{
    const auto [low, high] = field == kSizeResolution ? size.ResolutionLimits(UnitOf<RasterSize::ResolutionUnit>(field))
                                                      : size.LengthLimits(UnitOf<RasterSize::SizeUnit>(field));
    // Compared as float, since a field answers a float: 0.39 typed as a limit need not equal the
    // double 0.39.
    const float value = GetItem(field)->GetRawFloat(), nearest = std::clamp<float>(value, low, high);
    if (value == nearest)
        return true;
    GetItem(field)->SetFloatCurrentUnits(nearest);
    // The corrected number must reach the size as well, so that the other side and the estimate
    // follow it.
    Take(field);
    const bool isInPixels = field != kSizeResolution && UnitOf<RasterSize::SizeUnit>(field) == RasterSize::kPixels;
    const auto text = [isInPixels](double limit) {
        return isInPixels ? std::to_string(static_cast<int32_t>(limit))
                          : FormatFloat(limit + 0.001, kDecimals); // digits are cut, not rounded
    };
    const std::string format = LoadUIString(kStringsRanges, isInPixels ? kRangePixels : kRangeRasterSize);
    RunAlert(kTemplateMessage, FillInText(format, {text(low), text(high)}), kOkItem);
    FocusItem(field, true);
    return false;
}

bool RasterSizeDialog::CheckSides()
{
    // A resolution within its limits can still push a side too far: 10000 pixels at 72 per inch
    // become 100000 at 720, above the 30000 allowed. The whole dialog then goes back to the
    // proposal.
    if (size.HasPossibleSides())
        return true;
    Reset();
    ErrorAlert(kErrorPixelCountRange);
    FocusItem(kSizeResolution, true);
    return false;
}

bool RasterSizeDialog::CheckWhole()
{
    // Unlike CheckSides, this leaves the numbers in place for the user to reduce.
    if (size.FitsPicture())
        return true;
    ErrorAlert(kErrorTooManyPixels);
    FocusItem(kSizeWidth, true);
    return false;
}

bool RasterSizeDialog::ValidateFocusedField()
{
    if (!Dialog::ValidateFocusedField())
        return false;
    for (const int field : kFields) {
        // A new resolution scales both sides, so they are checked after its own range.
        if (IsFocusedField(field))
            return CheckRange(field) && (field != kSizeResolution || CheckSides());
    }
    return true;
}

bool RasterSizeDialog::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    const auto isField = [](int number) { return std::ranges::count(kFields, number) > 0; };
    // The checks stop at the first that fails, so the user gets one alert at a time and the result
    // stays empty.
    if (item == kOkItem && ValidateFocusedField() && CheckSides() && CheckWhole())
        result = size.Rounded();
    else if (isField(item))
        Take(item);
    else if (isField(item + 1))
        GoToItem(item + 1);
    else if (item == kSizeReset)
        Reset();
    if (item == kSizeProportions)
        size.keepsProportions = !size.keepsProportions;
    // A new unit changes no pixels; the same size is written again in that unit.
    if (item == kSizeProportions || isField(item - 1))
        ShowValues();
    // The dialog ends once a result is stored, or by Cancel.
    return result || item == kCancelItem;
}
