#include "App/Framework/Application/Application.h"
#include "App/Framework/Controls/NumericEditControl.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/System/Flags.h"
#include "Platform/User/User.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"

#include <utility>

// The field that last got the keyboard, until it is left with a good text.
static struct FocusedField {
    NumericEditControl* field = nullptr;
    const Dialog* dialog = nullptr;
} focused;

// --- The focused field

NumericEditControl* Dialog::FocusedEditField()
{
    return focused.field;
}

void Dialog::ClearFocusedField()
{
    focused = {};
}

bool Dialog::OwnsFocusedField() const
{
    return focused.dialog == this;
}

bool Dialog::IsFocusedField(int item) const
{
    return focused.field && focused.field == GetItem(item);
}

void Dialog::Remember(NumericEditControl& field)
{
    focused = {&field, this};
}

void Dialog::ForgetField(int item)
{
    if (IsFocusedField(item))
        ClearFocusedField();
}

void Dialog::FocusItem(int item, bool on)
{
    DialogItem* found = GetItem(item);
    if (!found)
        return;
    if (!on) {
        ForgetField(item);
        found->Unfocus();
    } else if (NumericEditControl* field = GetField(item)) {
        Remember(*field);
        field->FocusAndSelectAll();
    } else {
        found->Focus();
    }
}

void Dialog::GoToItem(int item)
{
    if (!OwnsFocusedField() || ValidateFocusedField())
        FocusItem(item, true);
}

bool Dialog::ValidateFocusedField()
{
    if (!focused.field)
        return true;
    const FocusedField checked = std::exchange(focused, {}); // an alert takes the focus, which must not check it again
    const bool isValid = checked.field->ValidateText();
    focused = checked;
    if (!isValid)
        checked.field->FocusAndSelectAll();
    return isValid;
}

void Dialog::OnFieldNotification(NumericEditControl& field, uint32_t code)
{
    if ((code == EN_UPDATE || code == EN_KILLFOCUS) && (field.flags & kFieldNumeric))
        field.CommitText();
    if (code == EN_SETFOCUS)
        Remember(field);
    if (code != EN_KILLFOCUS || &field != focused.field)
        return;
    if (!ValidateFocusedField())
        field.ValidateText(); // what the dialog has put in its place becomes the last good value
    else if (&field == focused.field)
        ClearFocusedField();
}

bool Dialog::DoMenuCommand(int16_t id)
{
    NumericEditControl* field = focused.field;
    if (!field)
        return false;
    switch (id) {
    case kMenuUndo:
    case kMenuRedo:
        break;
    case kMenuCut:
        field->Cut();
        break;
    case kMenuCopy:
        field->Copy();
        break;
    case kMenuPaste:
        field->Paste();
        break;
    case kMenuClear:
        field->Clear();
        break;
    case kMenuSelectAll:
        field->FocusAndSelectAll();
        break;
    case kMenuDeselectAll:
        field->CollapseSelection();
        break;
    default:
        return false;
    }
    if (OwnsFocusedField() && Hit(GetDlgCtrlID(field->window)))
        finished = true;
    return true;
}

// --- The dialog as a whole

bool Dialog::HasFocus()
{
    const WindowHandle focus = GetFocus();
    hasFocus = handle && (focus == handle || IsChild(handle, focus));
    return hasFocus;
}

bool Dialog::CanTakeFocus()
{
    return hasEditFields && OwnsFocusedField();
}

bool Dialog::TakeFocus()
{
    if (!hasEditFields)
        return false;
    if (HasFocus())
        return true;
    EndUpdate();
    const bool comesFromElsewhere = !OwnsFocusedField(); // taking the focus gives it to one of its own fields
    Window::TakeFocus();
    if (comesFromElsewhere)
        FocusArrived();
    ShowDefaultItem(true);
    return true;
}

bool Dialog::LoseFocus()
{
    if (!HasFocus())
        return true;
    EndUpdate();
    hasFocus = false;
    if (OwnsFocusedField()) {
        ValidateFocusedField();
        ClearFocusedField();
    }
    ShowDefaultItem(false);
    return true;
}

void Dialog::ReleaseToApplication()
{
    owner->ActivateWindow(nullptr);
}

// A palette and the current window take turns with the keyboard.
void Dialog::ShowDefaultItem(bool show)
{
    if (!floating && GetResourceId() != kTemplateObjectWindowBar)
        return;
    // A palette takes the keyboard from the current window; a bar only follows its own.
    Window* other = floating && owner->currentWindow != this ? owner->currentWindow : nullptr;
    if (DialogItem* button = GetItem(defaultItem)) {
        if (show && other && other->HasFocus())
            other->LoseFocus();
        SetFlag(button->flags, kItemIsDefault, show);
        button->Invalidate();
    }
    if (!show && other)
        other->TakeFocus();
}
