/*
 * Runs the palette page on which the colour of one slot and the width of the stroke are chosen. A
 * click arrives in HitColorPage, which hands it to the kind buttons, the custom list, the width
 * field or the ink rows. Colour changes pass through SetColor or SetInk into edit and end in
 * MaterialEdited, while the width is noted in edit and ends in SetChanged. UpdateColorPage goes
 * the other way, from edit to the items, and needs SetUpColorPage to have attached inkRows and
 * filled colorList.
 */
#include "App/Dialog/Paint/ColorPalette.h"

#include "App/Dialog/Paint/CustomColorsDialog.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Controls/OwnerDrawList.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/UIStrings.h"
#include "Resources/Dialogs/PaintItems.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <utility>

constexpr float kWidestStroke = 1000;                                   // points
constexpr float kWidestStrokeIn[kUnitCount] = {1000, 996, 999, 999.8f}; // as far as each unit can show it
constexpr int kWidthDecimals[kUnitCount] = {1, 3, 2, 3};                // a hairline is not to look like none

void ColorPalette::SetUpColorPage()
{
    constexpr InkRows::Place kPlaces[] = {
        {Ink::kCyan, kPaintCyan},   {Ink::kMagenta, kPaintMagenta}, {Ink::kYellow, kPaintYellow},
        {Ink::kBlack, kPaintBlack}, {Ink::kTone, kPaintGray},       {Ink::kTint, kPaintTint},
    };
    inkRows.Attach(*this, kPlaces);
    colorList.emplace(ItemAs<OwnerDrawList>(kPaintCustomList), customColors);
    GetItem(kPaintWidth)->flags |= kFieldHasUnit;
    GetItem(kPaintWidth)->SetPrecision(kWidthDecimals[preferences.unit]);
}

void ColorPalette::UnitsChanged(int32_t unit)
{
    // The blank state is read first and restored last, so a mixed width stays blank whatever the
    // two calls in between write into the field.
    const bool isBlank = IsStrokeWidthBlank();
    GetItem(kPaintWidth)->SetPrecision(kWidthDecimals[unit]);
    FloatingPalette::UnitsChanged(unit);
    if (isBlank)
        GetItem(kPaintWidth)->SetText("");
}

// The kind is worked out from the colour and not stored, so a change of strength can change it: a
// gray with c = 1 counts as white, one with c = 0.5 or 0 as gray.
ColorPalette::KindSelection ColorPalette::Kind() const
{
    const ColorValue& color = EditedColor();
    if (color.kind == kColorGray)
        return color.c == 1 ? kKindWhite : kKindGray;
    return color.kind == kColorProcess ? kKindProcess : color.kind == kColorCustom ? kKindCustom : kKindNone;
}

void ColorPalette::UpdateKind()
{
    for (int kind = 0; kind < kKindCount; ++kind) {
        ShowItem(kPaintFirstKind + kind, !showsShading);
        ShowItem(kPaintFirstKindMark + kind, !showsShading && kind == Kind());
    }
    // The shading page writes to the same caption item, so it is left alone while that page shows.
    if (!showsShading)
        GetItem(kPaintKindCaption)->SetText(LoadUIString(kStringsColorCaptions, kColorCaptionNone + int{Kind()}));
}

void ColorPalette::UpdateColorPage()
{
    UpdateKind();
    showsShading ? inkRows.Hide() : inkRows.Load();

    const bool showsList = !showsShading && Kind() == kKindCustom;
    if (showsList)
        colorList->Select(edit.IsColorUnknown(slot) ? -1 : customColors.Find(EditedColor()));
    ShowItem(kPaintCustomList, showsList);

    // Blank stands for widths that differ. IsStrokeWidthBlank relies on this to tell an untouched
    // field from a typed 0.
    if (edit.IsMixed(kMaterialLineWidth))
        GetItem(kPaintWidth)->SetText("");
    else
        GetItem(kPaintWidth)->SetPointValue(edit.material.lineWidth);
    for (const int item : {kPaintWidthLabel, kPaintWidth}) {
        ShowItem(item, !showsShading && slot == kStrokeSlot);
        EnableItem(item, edit.material.strokeColor.kind != kColorNone);
    }
}

bool ColorPalette::HitColorPage(int item)
{
    // Asked for every hit, not just for the custom button, because the call also records the item
    // and the time. Otherwise custom, gray, custom in quick succession would pass for a double
    // click.
    const bool isDoubleClick = IsDoubleClickOn(item);
    if (item == kPaintFirstKind + int{kKindCustom} && isDoubleClick)
        OpenCustomColors(-1);
    else if (item >= kPaintFirstKind && item < kPaintFirstKind + int{kKindCount})
        ChooseKind(static_cast<KindSelection>(item - kPaintFirstKind));
    else if (item == kPaintCustomList)
        ChooseCustomColor();
    else if (item == kPaintWidthLabel)
        GoToItem(kPaintWidth);
    else if (item == kPaintWidth)
        TakeStrokeWidth();
    else
        return inkRows.ItemHit(item);
    return true;
}

// A button that is pressed twice tells of two clicks.
bool ColorPalette::IsDoubleClickOn(int item)
{
    // The difference is unsigned and so survives the wrap of the tick count: from 0xFFFFFFF0 to
    // 0x10 it is 32.
    const uint32_t now = TickCount(), before = std::exchange(lastHitTime, now);
    // The exchange stands before the && so that the item is stored even when it differs from the
    // last one.
    return std::exchange(lastHitItem, item) == item && now - before <= DoubleClickTicks();
}

// --- The colour

void ColorPalette::SetColor(const ColorValue& color)
{
    edit.SetColor(slot, color);
    UpdateColorPage();
    MaterialEdited();
}

// Unlike SetColor, this refreshes only the kind buttons and their caption, and doesn't load the
// ink rows again.
void ColorPalette::SetInk(Ink ink, float strength)
{
    edit.SetInk(slot, ink, strength);
    UpdateKind();
    MaterialEdited();
}

void ColorPalette::ChooseKind(KindSelection kind)
{
    // Pressing the current kind again must not put its inks back to the starting values below.
    if (kind == Kind())
        return;
    // Only a custom colour carries its inks over to a process colour; from the other kinds the mix
    // starts with no ink.
    ColorValue process = Kind() == kKindCustom ? EditedColor() : ColorValue::Process(0, 0, 0, 0);
    process.ToProcess();
    // Indexed by KindSelection, so the entries have to stay in the order of that enumeration.
    const ColorValue colors[kKindCount] = {{}, ColorValue::Gray(1), ColorValue::Gray(0), process, ChosenCustomColor()};
    SetColor(colors[kind]);
}

// Without a choice it has no name, and can't be applied.
ColorValue ColorPalette::ChosenCustomColor() const
{
    const int32_t index = colorList->SelectedIndex();
    ColorValue color = index >= 0 ? *customColors.entries[index] : ColorValue();
    // The kind is set even when no row is selected, so that Kind() gives kKindCustom and
    // UpdateColorPage brings up the list to choose from.
    color.kind = kColorCustom;
    color.tint = 1;
    return color;
}

void ColorPalette::ChooseCustomColor()
{
    colorList->TakeSingleChoice();
    const int32_t index = colorList->SelectedIndex();
    if (colorList->TakeDoubleClick())
        OpenCustomColors(index);
    else if (edit.IsColorUnknown(slot) || index != customColors.Find(EditedColor()))
        SetColor(ChosenCustomColor());
}

// The dialog's command has the material follow what is changed there.
void ColorPalette::OpenCustomColors(int32_t index)
{
    // Forgetting the last hit keeps a click after the dialog from pairing with one before it.
    lastHitItem = 0;
    if (DocumentWindow* const document = owner->CurrentDocument())
        CustomColorsDialog::Open(owner, *document, index);
}

// --- The width of the stroke

bool ColorPalette::IsStrokeWidthBlank() const
{
    return edit.IsMixed(kMaterialLineWidth) && GetItem(kPaintWidth)->GetText().empty();
}

void ColorPalette::TakeStrokeWidth()
{
    const float width = std::clamp(GetItem(kPaintWidth)->GetFloat(), 0.0f, kWidestStroke);
    // A blank field leaves the differing widths as they are. While they differ, a typed number
    // counts even if it equals lineWidth, as it then makes them all the same.
    if (IsStrokeWidthBlank() || (width == edit.material.lineWidth && !edit.IsMixed(kMaterialLineWidth)))
        return;
    edit.material.lineWidth = width;
    edit.NoteChanged(kMaterialLineWidth);
    SetChanged();
}

// Checks the width only while its field has the focus. The entry is corrected and taken into edit
// before the alert: -5 becomes 0, and 1200 points become 996 with unit 1, as kWidestStrokeIn has
// it. The result is still false, and the focus stays on the field.
bool ColorPalette::CheckStrokeWidth()
{
    DialogItem& field = *GetItem(kPaintWidth);
    const float width = field.GetFloat();
    if (!IsFocusedField(kPaintWidth) ||
        (width >= 0 && !ExceedsInUnits(width, kWidestStroke, kWidthDecimals[preferences.unit])))
        return true;
    field.SetPointValue(width < 0 ? 0 : kWidestStrokeIn[preferences.unit]);
    TakeStrokeWidth();
    ValueAlert(kRangeStrokeWidth, 0, kWidestStroke);
    FocusItem(kPaintWidth, true);
    return false;
}
