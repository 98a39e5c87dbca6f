/*
 * Turns a dialog's child windows into items and works on them by number. Placeholders are first
 * exchanged for the program's own controls; then each child is wrapped according to its window
 * class, and the items are sorted by id. From then on item n lies at index n - 1, which the
 * lookups rely on. Methods that disable or hide an item also see to it that it is no longer the
 * focused field.
 */
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Controls/ButtonControl.h"
#include "App/Framework/Controls/GrowBoxControl.h"
#include "App/Framework/Controls/NumericEditControl.h"
#include "App/Framework/Controls/OwnerDrawList.h"
#include "App/Framework/Controls/PopupListControl.h"
#include "App/Framework/Controls/ProgressBarControl.h"
#include "App/Framework/Controls/ScrollBarControl.h"
#include "App/Framework/Controls/Slider.h"
#include "App/Framework/Controls/SliderControl.h"
#include "App/Framework/Controls/StaticControl.h"
#include "App/Framework/Controls/TrackbarControl.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/DataResource.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Platform/User/User.h"

#include <algorithm>

// --- Making them

// The new control has the placeholder's text, place, id and turn of the Tab key.
static void ReplaceControl(WindowHandle placeholder, const std::string& className, uint32_t style)
{
    // All of this has to be read while the placeholder still exists; its neighbor marks the place
    // in the Tab order.
    const WindowHandle dialog = GetParent(placeholder), before = GetWindow(placeholder, GW_HWNDPREV);
    const std::string text = TextOf(placeholder);
    const int32_t id = GetDlgCtrlID(placeholder);
    const PixelRect rect = RectInParent(placeholder);
    DestroyWindow(placeholder);

    const WindowHandle control = CreateWindowExA(0, className.c_str(), text.c_str(), style | WS_CHILD, rect.left,
                                                 rect.top, rect.Width(), rect.Height(), dialog, id, nullptr);
    // The order among siblings is that of the Tab key. For a first child the neighbor is null,
    // which equals HWND_TOP and so puts the control first again. The call also fails, and beeps,
    // when the control could not be created.
    if (!SetWindowPos(control, before, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE))
        MessageBeep0();
}

// The data of the template's number name the controls that have a class of the program's: id, class and style.
void Dialog::SubstituteCustomControls()
{
    std::optional<RecordReader> records = ReadDataResource(owner->resourceModule, GetResourceId());
    // Without data for the dialog the loop is never entered. Otherwise this condition stays true,
    // and the loop ends by the return below.
    while (records) {
        const int32_t id = records->Word();
        const std::string className = records->Text();
        const uint32_t style = records->LongWord();
        // An empty class name ends the list, and so does a record that could not be read in full.
        if (!records->IsGood() || className.empty())
            return;
        if (const WindowHandle placeholder = GetDlgItem(handle, id))
            ReplaceControl(placeholder, className, style);
    }
}

// Each instance has the same signature whatever the Kind, so their addresses fit into one table.
template<class Kind>
static std::unique_ptr<Control> NewControl(Dialog* dialog)
{
    return std::make_unique<Kind>(dialog);
}

std::unique_ptr<DialogItem> Dialog::WrapControl(WindowHandle child)
{
    static constexpr struct Maker {
        const char* className;
        std::unique_ptr<Control> (*make)(Dialog*);
    } kMakers[] = {
        {"button", NewControl<ButtonControl>},       {"static", NewControl<StaticControl>},
        {"combobox", NewControl<PopupListControl>},  {"edit", NewControl<NumericEditControl>},
        {"scrollbar", NewControl<ScrollBarControl>}, {"msctls_trackbar32", NewControl<TrackbarControl>},
        {kSliderClass, NewControl<SliderControl>},   {"msctls_progress32", NewControl<ProgressBarControl>},
        {"listbox", NewControl<OwnerDrawList>},      {kGrowBoxClass, NewControl<GrowBoxControl>},
    };

    const Maker* maker = std::ranges::find_if(kMakers, [&](const Maker& m) { return IsOfClass(child, m.className); });
    // A window class that the table does not have still gets a plain Control, so its id leaves no
    // gap in the numbers.
    std::unique_ptr<Control> control = maker != std::end(kMakers) ? maker->make(this) : NewControl<Control>(this);
    if (!control->Attach(child))
        return nullptr;
    control->SetFont(fontKind);
    // The kind is known only after Attach, which sets it. One field is enough for the dialog to
    // take the keyboard in TakeFocus.
    hasEditFields |= control->kind == kItemField;
    return control;
}

// False, with a beep for each, when some ids are out of their order.
bool Dialog::WrapControls()
{
    for (WindowHandle child = GetWindow(handle, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
        if (std::unique_ptr<DialogItem> item = WrapControl(child))
            items.push_back(std::move(item));
    }
    // The windows come in their Tab order, which need not be that of their ids.
    std::ranges::sort(items, {}, [](const auto& item) { return GetDlgCtrlID(item->window); });

    bool areInOrder = true;
    // With the ids 1, 2 and 4 the third item has 4 instead of 3, and the answer is false; a
    // duplicate such as 1, 2, 2 fails in the same way. Initialize then gives the dialog up, since
    // numbers would lead to the wrong items.
    for (int number = 1; number <= ItemCount(); ++number) {
        if (GetDlgCtrlID(GetItem(number)->window) != number) {
            MessageBeep0();
            areInOrder = false;
        }
    }
    return areInOrder;
}

// --- Using them

DialogItem* Dialog::GetItem(int item) const
{
    // Zero, negative and too large numbers give null, which callers have to expect.
    return item >= 1 && item <= ItemCount() ? items[item - 1].get() : nullptr;
}

NumericEditControl* Dialog::GetField(int item) const
{
    const DialogItem* found = GetItem(item);
    // The cast does not check anything itself, so the kind must be tested first.
    return found && found->kind == kItemField ? &ItemAs<NumericEditControl>(item) : nullptr;
}

void Dialog::InvalidateItem(int item)
{
    if (DialogItem* found = GetItem(item))
        found->Invalidate();
}

void Dialog::EnableItem(int item, bool on)
{
    // Forgotten first, so that OnFieldNotification does not check the field if it loses the focus
    // on the way.
    if (!on)
        ForgetField(item);
    if (DialogItem* found = GetItem(item))
        on ? found->Enable() : found->Disable();
}

void Dialog::ShowItem(int item, bool on)
{
    if (!on)
        ForgetField(item);
    if (DialogItem* found = GetItem(item))
        on ? found->Show() : found->Hide();
}

void Dialog::UnitsChanged(int32_t unit)
{
    lastUnit = unit;
    for (int item = 1; item <= ItemCount(); ++item) {
        NumericEditControl* field = GetField(item);
        // The new unit is handed over, as the preferences still have the old one at this time.
        // Fields that are kept in points stay as they are.
        if (field && (field->flags & kFieldHasUnit) && !(field->flags & kFieldInPoints))
            field->ConvertTo(unit);
    }
}

bool Dialog::GetItemValueChecked(int item, int message)
{
    constexpr float kSmallestSize = 1, kLargestSize = 1000;
    constexpr int kDecimals = 2;
    // The limits in points as each unit can show them: what the field gets, and the lower one of the message.
    constexpr struct {
        float low, high, lowInMessage;
    } kLimits[kUnitCount] = {{1, 1000, 1}, {1.08f, 999, 1.5f}, {1, 999.8f, 1.14f}, {1, 999.8f, 1.14f}};

    // Other items pass unchecked.
    if (!IsFocusedField(item))
        return true;
    NumericEditControl& field = *GetField(item);
    const auto& limits = kLimits[preferences.unit];
    // Read before the field is changed, so that both tests below judge what the user entered. With
    // 0.5 and the first unit, the field gets 1, but the answer is still false.
    const float size = field.GetFloat();
    if (size < kSmallestSize)
        field.SetPointValue(limits.low);
    else if (size > kLargestSize)
        field.SetPointValue(limits.high);
    // A size above the limit that ExceedsInUnits does not count as too large passes without an
    // alert; the field already has the upper limit by then.
    if (size >= kSmallestSize && !ExceedsInUnits(size, kLargestSize, kDecimals))
        return true;
    ValueAlert(message, limits.lowInMessage, kLargestSize);
    // The alert has taken the focus, so the field gets it back with its corrected text selected.
    FocusItem(item, true);
    return false;
}
