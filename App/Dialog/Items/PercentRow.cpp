/*
 * Keeps a slider, a text field and a listener in step on one percentage. Movement of the slider is
 * written to the field, typing moves the slider, and both end in Take, which tells the listener
 * only about a number it does not have yet. SetPercent loads a value without calling the listener.
 */
#include "App/Dialog/Items/PercentRow.h"

#include "App/Framework/Controls/SliderControl.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/Framework/Services/Alerts.h"

#include <algorithm>
#include <cmath>
#include <utility>

static void ShowPercent(DialogItem& field, float percent)
{
    if (field.flags & kFieldInteger)
        field.SetValue(static_cast<int32_t>(std::lround(percent)));
    else
        field.SetFloatCurrentUnits(percent);
}

static float WithinRange(float percent)
{
    return std::clamp(percent, 0.0f, PercentRow::kFull);
}

bool CheckPercentField(Dialog& dialog, int field, int error)
{
    DialogItem& item = *dialog.GetItem(field);
    const float typed = item.GetRawFloat();
    // A field without the focus passes unchecked. In the focused one, 120 is replaced by 100
    // before the alert appears, and the focus returns to the field.
    if (!dialog.IsFocusedField(field) || typed == WithinRange(typed))
        return true;
    ShowPercent(item, WithinRange(typed));
    ErrorAlert(error);
    dialog.FocusItem(field, true);
    return false;
}

PercentRow::PercentRow(Dialog& dialog, int slider, Digits digits, Listener listener)
    : dialog(dialog),
      slider(slider),
      listener(std::move(listener))
{
    DialogItem& field = *dialog.GetItem(Field());
    field.flags |= digits == kWholeNumbers ? kFieldInteger : kFieldReal;
    field.SetPrecision(1);
    Slider().callback = [this](DialogItem& moved) {
        const auto percent = static_cast<float>(moved.GetValue());
        ShowInField(percent);
        Take(percent);
    };
}

SliderControl& PercentRow::Slider() const
{
    return dialog.ItemAs<SliderControl>(slider);
}

void PercentRow::ShowInField(float percent)
{
    ShowPercent(*dialog.GetItem(Field()), percent);
}

void PercentRow::SetPercent(float percent, bool isMixed)
{
    // The slider holds whole numbers: 12.4 puts it at 12, while the field keeps its decimal.
    Slider().SetValue(static_cast<int32_t>(std::lround(percent)));
    if (isMixed) {
        known.reset();
        dialog.GetItem(Field())->SetText("");
    } else {
        known = percent;
        ShowInField(percent);
    }
}

void PercentRow::Take(float percent)
{
    // An empty optional differs from every number, so the first one after a mixed state always
    // reaches the listener.
    if (std::exchange(known, percent) != percent)
        listener(percent);
}

void PercentRow::Show(bool on)
{
    // The item numbers must be consecutive: label, slider, field, unit. For slider 11 this covers
    // 10 to 13.
    for (int item = slider - 1; item <= Field() + 1; ++item)
        dialog.ShowItem(item, on);
}

void PercentRow::Enable(bool on)
{
    for (int item = slider - 1; item <= Field() + 1; ++item)
        dialog.EnableItem(item, on);
}

void PercentRow::Focus()
{
    if (dialog.GetItem(Field())->flags & kItemEnabled)
        dialog.FocusItem(Field(), true);
}

bool PercentRow::IsFocused() const
{
    return dialog.IsFocusedField(Field());
}

bool PercentRow::IsFocusedAndBlank() const
{
    return IsFocused() && !known && dialog.GetItem(Field())->GetText().empty();
}

bool PercentRow::ItemHit(int item)
{
    if (item == slider)
        Focus();
    // A typed 250 counts as 100 for the slider and the listener, but the field keeps its text
    // until CheckRange. A blank mixed field is skipped, so that merely entering it does not
    // overwrite the differing values.
    if (item == Field() && !IsFocusedAndBlank()) {
        const float percent = WithinRange(dialog.GetItem(item)->GetRawFloat());
        Slider().SetValue(static_cast<int32_t>(std::lround(percent)));
        Take(percent);
    }
    return item == slider || item == Field();
}

bool PercentRow::CheckRange(int error)
{
    return CheckPercentField(dialog, Field(), error);
}
