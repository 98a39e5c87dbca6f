/*
 * Maps a button window's style to an item kind when it is attached, and passes the check state on
 * as the value by messages.
 */
#include "App/Framework/Controls/ButtonControl.h"

#include "Platform/User/Controls/Controls.h"

static DialogItemKind KindOfButton(uint32_t type)
{
    switch (type) {
    case BS_PUSHBUTTON:
    case BS_DEFPUSHBUTTON:
        return kItemButton;
    case BS_CHECKBOX:
    case BS_AUTOCHECKBOX:
    case BS_3STATE:
    case BS_AUTO3STATE:
        return kItemCheckBox;
    case BS_RADIOBUTTON:
    case BS_AUTORADIOBUTTON:
        return kItemRadioButton;
    default:
        return kItemOther;
    }
}

bool ButtonControl::Attach(WindowHandle child)
{
    if (!Control::Attach(child))
        return false;
    // The type is a number in the low bits, not a set of flags, so it is masked out and compared
    // whole.
    const uint32_t type = Style() & BS_TYPEMASK;
    kind = KindOfButton(type);
    if (type == BS_DEFPUSHBUTTON)
        SetDefaultFlag();
    return true;
}

void ButtonControl::SetValue(int32_t value)
{
    Send(BM_SETCHECK, value);
}

int32_t ButtonControl::GetValue() const
{
    // A box with three states can also answer 2.
    return static_cast<int32_t>(Send(BM_GETCHECK));
}
