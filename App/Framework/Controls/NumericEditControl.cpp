/*
 * Shows a number or length as text, reads it back, and filters the keys and pastes that may change
 * it. The setters for numbers end in Give, which puts the text into the window and keeps the exact
 * number beside it in given. CommitText turns the text into value; it has to run before
 * ValidateText, which remembers value as the number to go back to, and before GetFloat if the user
 * has typed. OnMessage asks the Accepts methods first, then lets the old window procedure act, and
 * then tells the owner.
 */
#include "App/Framework/Controls/NumericEditControl.h"

#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Controls/NumberText.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/UIStrings.h"
#include "Platform/Kernel/GlobalMemory.h"
#include "Platform/Kernel/LastError.h"
#include "Platform/Kernel/Locale.h"
#include "Platform/Shell/Exchange/Clipboard.h"
#include "Platform/User/User.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <cerrno>
#include <cstring>

constexpr int32_t kLongestInteger = 5; // characters
constexpr int32_t kEndOfText = -1;
constexpr uint8_t kCopyCharacter = 'C' - '@', kUndoCharacter = 'Z' - '@'; // what these keys give with Ctrl

bool IsEditControlKey(uint8_t character)
{
    return character == kCopyCharacter || character == kBackspaceKey || character == kReturnKey ||
           (character >= kLeftArrowKey && character <= kDownArrowKey);
}

bool NumericEditControl::Attach(WindowHandle child)
{
    if (!Control::Attach(child))
        return false;
    kind = kItemField;
    Subclass();
    return true;
}

// --- Values

int32_t NumericEditControl::Unit() const
{
    // Points stand in for fields that have no unit, so conversions through Unit() leave their
    // numbers alone.
    return (flags & kFieldHasUnit) && !(flags & kFieldInPoints) ? preferences.unit : kUnitPoints;
}

bool NumericEditControl::IsAsGiven() const
{
    // Typing the same text again counts as given too, since the comparison is by text and not by
    // edits.
    return given && given->text == GetText();
}

void NumericEditControl::Give(float number, std::string digits, int32_t unit)
{
    if (flags & kFieldHasUnit)
        digits += ' ' + Units::GetName(unit);
    value = lastAccepted = number;
    // The text is kept with its unit, as GetText will return it. The points are empty until
    // SetPointValue or ConvertTo adds them.
    given = {digits, number, std::nullopt};
    SetText(digits);
}

void NumericEditControl::SetValue(int32_t number)
{
    Give(static_cast<float>(number), std::to_string(number), Unit());
}

int32_t NumericEditControl::GetValue() const
{
    // This reads the text itself, so it needs no CommitText before it.
    return ReadInteger(TypedText());
}

void NumericEditControl::SetPointValue(float points)
{
    SetFloatCurrentUnits(static_cast<float>(UnitFactor(points, kUnitPoints, Unit())));
    // This has to come last, because Give has just replaced given with one that has no points.
    given->points = points;
}

float NumericEditControl::GetFloat() const
{
    // Handing back the stored points avoids the error of converting to the shown unit and back
    // again.
    if (IsAsGiven() && given->points)
        return *given->points;
    return static_cast<float>(UnitFactor(value, Unit(), kUnitPoints));
}

void NumericEditControl::SetFloat(float number, int32_t unit)
{
    if (flags & kFieldInPoints)
        unit = kUnitPoints;
    // Millimetres get one decimal less: a precision of 3 shows 2, while 1 and 0 stay as they are.
    const bool isFineUnit = (flags & kFieldHasUnit) && unit == kUnitMillimetres && precision > 1;
    Give(number, FormatDecimal(number, isFineUnit ? precision - 1 : precision), unit);
}

void NumericEditControl::SetFloatCurrentUnits(float number)
{
    SetFloat(number, preferences.unit);
}

void NumericEditControl::ConvertTo(int32_t unit)
{
    // GetFloat converts from the unit still in the preferences, so the points must be read before
    // anything changes there. They are put back below because SetFloat drops them.
    const float points = GetFloat();
    SetFloat(static_cast<float>(UnitFactor(points, kUnitPoints, unit)), unit);
    given->points = points;
}

// --- What the user has typed

std::string NumericEditControl::TypedText() const
{
    std::string text = GetText();
    if (Range unused; (flags & kFieldNumeric) && IsJapaneseSystem())
        NarrowNumericText(text, unused.start, unused.end);
    return text;
}

int32_t NumericEditControl::LongestText() const
{
    // A sign counts as a character: "-1234" fills a whole-number field.
    return flags & kFieldInteger ? std::min(maxLength, kLongestInteger) : maxLength;
}

void NumericEditControl::CommitText()
{
    // With a precision of 3, 1.23456 is shown as "1.235"; while that text stands, the value
    // remains 1.23456.
    if (IsAsGiven()) {
        value = given->value;
        return;
    }
    const std::string text = TypedText();
    double number = ReadDecimal(text);
    // A length typed in points becomes millimetres in a field that shows millimetres. Without a
    // unit behind it the number is taken to be in the shown one.
    if (flags & kFieldHasUnit)
        number = UnitFactor(number, ReadUnit(text).value_or(Unit()), Unit());
    // Keeps the value within 16 bits: 32768 becomes 32767, but 32767.5 passes with its fraction. A
    // text without a number gives 0.
    value = static_cast<float>(number >= INT16_MAX + 1 ? INT16_MAX : std::max<double>(number, INT16_MIN));
}

bool NumericEditControl::ValidateText()
{
    const std::string text = TypedText();
    // A plain text is checked for length alone, and gets no alert.
    if (!(flags & kFieldNumeric))
        return std::ssize(text) <= LongestText();

    const NumberForm form = flags & kFieldInteger   ? CheckInteger(text)
                            : flags & kFieldHasUnit ? CheckLength(text)
                                                    : CheckReal(text);
    // An unsettled number is accepted too, but a later slip goes back past it to the last settled
    // one.
    if (form == NumberForm::Settled)
        lastAccepted = value;
    if (form != NumberForm::Invalid)
        return true;
    if (flags & kFieldInteger)
        ErrorAlert(kErrorNotAWholeNumber);
    else
        RunAlert(kTemplateMessage,
                 FillInText(LoadUIString(kStringsErrors, kErrorNotANumber), {FormatDecimal(12.5f, 1)}), kAlertYes);
    // This renews value and given along with the text, so no CommitText is needed after a refusal.
    SetFloatCurrentUnits(lastAccepted);
    return false;
}

// --- The selection and the clipboard

NumericEditControl::Range NumericEditControl::GetSelection() const
{
    // The answer packs both ends into one number, 16 bits each.
    const LRESULT ends = Send(EM_GETSEL);
    return {LowWord(ends), HighWord(ends)};
}

void NumericEditControl::SetSelection(int32_t start, int32_t end)
{
    Send(EM_SETSEL, start, end);
}

void NumericEditControl::FocusAndSelectAll()
{
    Focus();
    SetSelection(0, kEndOfText);
}

void NumericEditControl::CollapseSelection()
{
    const int32_t end = GetSelection().end;
    SetSelection(end, end);
}

void NumericEditControl::Cut()
{
    Send(WM_CUT);
    // WM_CUT passes through OnMessage without a hit for the owner, so the value is brought up to
    // date here.
    CommitText();
}

void NumericEditControl::Copy()
{
    Send(WM_COPY);
}

void NumericEditControl::Paste()
{
    Send(WM_PASTE);
    CommitText();
}

void NumericEditControl::Clear()
{
    Send(WM_CLEAR);
    CommitText();
}

int32_t NumericEditControl::ClipboardTextLength()
{
    if (!OpenClipboard(nullptr))
        return 0;
    size_t length = 0;
    if (const auto block = static_cast<GlobalHandle>(GetClipboardData(CF_TEXT))) {
        // The text ends at its first zero byte, or at the end of the block if it has none.
        length = strnlen(static_cast<const char*>(GlobalLock(block)), GlobalSize(block));
        GlobalUnlock(block);
    }
    CloseClipboard();
    return static_cast<int32_t>(std::min<size_t>(length, INT16_MAX));
}

// Beeps when another program has not sent it.
bool NumericEditControl::AcceptsPastedText() const
{
    const int32_t length = ClipboardTextLength();
    if (length == 0 && GetLastError() == ETIMEDOUT)
        MessageBeep0();
    return length > 0 && HasRoomFor(length);
}

// --- Keys

// Beeps when it has not. What replaces a selection always fits.
bool NumericEditControl::HasRoomFor(int32_t added) const
{
    const Range selection = GetSelection();
    // With a limit of 5 and 4 characters present, a single byte fits and a two-byte character does
    // not.
    if (selection.start != selection.end || std::ssize(TypedText()) + std::max(added, 1) <= LongestText())
        return true;
    MessageBeep0();
    return false;
}

// In a palette the menus' shortcuts for selecting act on the field, and the one for Undo on nothing.
bool NumericEditControl::AcceptsKey(uint32_t key)
{
    // AltGr arrives as Ctrl with Alt and can type a character, so that pair is not treated as a
    // shortcut.
    if (!owner->IsFloating() || !WasKeyDown(VK_CONTROL) || WasKeyDown(VK_MENU))
        return true;
    if (key == 'A' && WasKeyDown(VK_SHIFT))
        CollapseSelection();
    else if (key == 'A')
        FocusAndSelectAll();
    else if (key == 'Z')
        MessageBeep0();
    return key != 'Z';
}

bool NumericEditControl::AcceptsCharacter(uint8_t character) const
{
    // Refusing the key in AcceptsKey does not stop its character, which comes as a message of its
    // own.
    if (character == kUndoCharacter && owner->IsFloating())
        return false;
    // A lead byte needs room for its second byte as well, or half a character could be left in the
    // field.
    return IsEditControlKey(character) || HasRoomFor(IsDBCSLeadByte(character) ? 2 : 1);
}

LRESULT NumericEditControl::OnMessage(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_LBUTTONDBLCLK && (flags & kFieldHasUnit)) { // the unit is a word of its own, and no number
        FocusAndSelectAll();
        return 0;
    }
    bool isAccepted;
    if (message == WM_KEYDOWN)
        isAccepted = !ShowHelpCursor() && AcceptsKey(static_cast<uint32_t>(wParam));
    else if (message == WM_CHAR)
        isAccepted = !ShowHelpCursor() && AcceptsCharacter(static_cast<uint8_t>(wParam));
    else if (message == WM_PASTE)
        isAccepted = AcceptsPastedText();
    else
        return CallOldProc(message, wParam, lParam);

    // A refused message ends here: the edit control never sees it, and the owner gets no hit.
    if (!isAccepted)
        return true;
    // The control acts first, so the owner finds the new text when it is told. An ordinary typed
    // character gives two hits, one for the key and one for the character.
    const LRESULT answer = CallOldProc(message, wParam, lParam);
    owner->ItemHit(GetDlgCtrlID(window), 0, 0, 0);
    if (message == WM_KEYDOWN && wParam == VK_ESCAPE && owner->IsFloating())
        owner->ReleaseToApplication();
    return answer;
}
