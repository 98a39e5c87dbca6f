/*
 * Carries the style of the open text between the palette's items and the text editor of the
 * current object window. Reports from the editor and changes of window arrive through SetFont and
 * SetSpacingField, which only fill in items. What the user does arrives in ItemHit and goes on
 * through the Apply methods to the editor. `font` is the style on show, which GetStyle hands out,
 * and it is kept when no editor is there. While a typed spacing is being applied,
 * `isTypingSpacing` blocks the way back into its field.
 */
#include "App/Dialog/Artwork/TextPalette.h"

#include "App/Art/Text/ArtText.h"
#include "App/Art/Text/FontList.h"
#include "App/Art/Text/TextToOutlines.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Controls/PopupListControl.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/System/ScopedValue.h"
#include "App/System/StringList.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "App/Views/Typing/TextEditState.h"
#include "Platform/User/User.h"
#include "Resources/Dialogs/ArtworkItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int32_t kSmallestSize = 1, kLargestSize = 1296;           // points
constexpr int32_t kTightestSpacing = -1000, kWidestSpacing = 10000; // thousandths of the size
constexpr int32_t kHorizontalEntry = 1, kVerticalEntry = 2;

bool FontsAvailable()
{
    return application->fontList != nullptr;
}

void Fill(PopupListControl& popup, int menu, const StringList& names)
{
    popup.ClearEntries();
    for (const char* const name : names)
        popup.AppendEntry(menu, name);
}

// "Sans" must not be taken for "Sans Mono", whichever comes first.
void Choose(PopupListControl& popup, const StringList& names, const char* wanted)
{
    if (!wanted)
        return;
    // Entries count from 1, so a name found at index 2 selects entry 3. The popup's own search by
    // text decides only when no name matches exactly.
    const auto exact = std::ranges::find(names, std::string_view(wanted));
    if (exact != names.end())
        popup.SetValue(static_cast<int32_t>(exact - names.begin()) + 1);
    else
        popup.SelectText(wanted);
}

} // namespace

// --- Life

TextPalette::TextPalette(Application* owner) : SelectivePalette(owner, kTemplateText, kIndex, kMenuTextPalette)
{
}

void TextPalette::Show(Application* owner)
{
    if (FontsAvailable())
        Toggle<TextPalette>(owner);
}

void TextPalette::ShowField(Application* owner, int item)
{
    // Show toggles, so without this test it would hide a palette that is already open. The palette
    // is then looked up again, because Show does nothing when there are no fonts.
    if (!IsShown())
        Show(owner);
    if (TextPalette* const palette = FindShown<TextPalette>())
        palette->FocusItem(item, true);
}

void TextPalette::Open()
{
    SelectivePalette::Open();
    // A text may already be open in the current window, so the palette takes over its font now and
    // doesn't wait for the next change of window.
    DocumentChanged();
}

bool TextPalette::IsShown()
{
    return FindShown<TextPalette>();
}

bool TextPalette::OnCreate()
{
    GetItem(kFontSize)->flags |= kFieldHasUnit | kFieldInPoints;
    GetItem(kFontSpacing)->flags |= kFieldReal;
    for (const int field : {kFontSize, kFontSpacing})
        GetItem(field)->SetPrecision(0);
    GetItem(kFontSpacing)->SetValue(0);
    GetItem(kFontDirection)->SetMenu(kChoicesTextDirections);
    EnableItem(kFontApply, false);

    TextFont first;
    if (!owner->fontList->ChooseStartFont(first) || !owner->fontList->CollectFamilyNames(families, kNamesShown))
        return false;
    // The families must be listed before SetFont, which may go on to ShowNames and look for the
    // font's family among them.
    Fill(ItemAs<PopupListControl>(kFontFamily), kChoicesFontFamilies, families);
    SetFont(first);
    UpdateSpacingLabel();
    return true;
}

// --- Following the user

TextEditState* TextPalette::Editor() const
{
    const ObjectWindow* const window = AsObjectWindow(owner->currentWindow);
    return window ? window->textEdit.get() : nullptr;
}

void TextPalette::DocumentChanged()
{
    SelectivePalette::DocumentChanged();
    if (const TextEditState* const editor = Editor()) {
        SetFont(editor->font);
        if (editor->textArt)
            editor->ShowTracking();
    }
}

void TextPalette::SelectionChanged(Window*)
{
    // With no open text there is nothing that has a spacing: the field goes to 0, and so does the
    // count, which turns the label of horizontal text back to kerning.
    if (const TextEditState* const editor = Editor(); !editor || !editor->textArt)
        SetSpacingField(0, 0, false);
}

void TextPalette::DocumentClosed(int32_t)
{
    SelectionChanged(owner->currentWindow);
}

// --- For the text editor

void TextPalette::ShowText(const TextFont& font)
{
    if (TextPalette* const palette = Find<TextPalette>())
        palette->SetFont(font);
}

bool TextPalette::GetStyle(TextFont& font)
{
    const TextPalette* const palette = Find<TextPalette>();
    if (palette)
        font = palette->font;
    return palette;
}

void TextPalette::SetDirectionItem(bool horizontal)
{
    if (TextPalette* const palette = Find<TextPalette>()) {
        palette->GetItem(kFontDirection)->SetValue(horizontal ? kHorizontalEntry : kVerticalEntry);
        palette->UpdateSpacingLabel();
    }
}

bool TextPalette::IsDirectionFirst()
{
    const TextPalette* const palette = Find<TextPalette>();
    return !palette || palette->GetItem(kFontDirection)->GetValue() == kHorizontalEntry;
}

void TextPalette::SetSpacingField(float spacing, int32_t count, bool isMixed)
{
    TextPalette* const palette = FindShown<TextPalette>();
    if (!palette || palette->isTypingSpacing)
        return;
    // The field shows whole thousandths, so 12.7 appears as 12. An empty field, as for mixed
    // spacing, doesn't pass IsSpacingUsable and so is never applied to the text.
    DialogItem& field = *palette->GetItem(kFontSpacing);
    if (isMixed)
        field.SetText("");
    else
        field.SetValue(static_cast<int32_t>(spacing));
    palette->selectedCount = count;
    palette->UpdateSpacingLabel();
}

// --- The items

void TextPalette::SetFont(const TextFont& to)
{
    if (!to.GetFont())
        return;
    // Compared before `font` is overwritten. A change of size alone leaves both popups as they
    // are, and the list of styles isn't built again.
    const bool isOtherFont = !to.IsSameFaceAs(font);
    font = to;
    GetItem(kFontSize)->SetValue(font.GetSize());
    if (isOtherFont)
        ShowNames();
}

// The styles depend on the family, so their list is filled anew before one is chosen. If the
// family is unknown or its styles can't be collected, the old list of styles stays.
void TextPalette::ShowNames()
{
    const FontList& fonts = *owner->fontList;
    const char* const family = fonts.AltNameOf(font);
    Choose(ItemAs<PopupListControl>(kFontFamily), families, family);
    StringList styles;
    if (!family || !fonts.CollectStyleNames(family, styles, kNamesShown))
        return;
    Fill(ItemAs<PopupListControl>(kFontStyle), kChoicesFontStyles, styles);
    Choose(ItemAs<PopupListControl>(kFontStyle), styles, fonts.StyleNameOf(font));
}

void TextPalette::UpdateSpacingLabel()
{
    const bool isHorizontal = GetItem(kFontDirection)->GetValue() == kHorizontalEntry;
    // The direction comes first: vertical text shows the spacing label even with characters
    // selected. In horizontal text 5 selected characters give tracking, and none give kerning.
    const int spacingLabel = !isHorizontal       ? kFontTextSpacing
                             : selectedCount > 0 ? kFontTextTracking
                                                 : kFontTextKerning;
    GetItem(kFontSpacingLabel)->SetText(LoadUIString(kStringsText, spacingLabel));
}

bool TextPalette::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    // A click on a label stands for its item. The spacing has two of them, its name and its unit.
    constexpr std::pair<int, int> kLabels[] = {
        {kFontFamilyLabel, kFontFamily}, {kFontStyleLabel, kFontStyle},     {kFontDirectionLabel, kFontDirection},
        {kFontSizeLabel, kFontSize},     {kFontSpacingLabel, kFontSpacing}, {kFontSpacingUnit, kFontSpacing},
    };
    for (const auto& [label, labelled] : kLabels)
        if (item == label)
            GoToItem(labelled);

    if (item == kFontFamily || item == kFontStyle)
        ApplyChosenFont();
    if (item == kFontDirection)
        ApplyDirection();
    // Choosing with Return leaves the keyboard in the palette, so that the user can go on through
    // its items. The choice itself has been applied above in either case.
    if ((item == kFontFamily || item == kFontStyle || item == kFontDirection) && !WasKeyDown(VK_RETURN))
        GoOnTyping();
    // Spacing is applied with each hit, but a size is not: typing 120 passes through 1 and 12, and
    // the text would jump to each. The size waits for ValidateFocusedField.
    if (item == kFontSpacing)
        ApplySpacing();
    if (item == kFontSize || item == kFontSpacing)
        EnableItem(kFontApply, true);
    // The validation does the applying as well: for a focused size it runs AcceptSize, which hands
    // the new size to the editor. If it refuses, the focus stays and the button remains enabled.
    if (item == kFontApply && ValidateFocusedField()) {
        ReleaseToApplication();
        EnableItem(kFontApply, false);
    }
    return false;
}

// Whoever chooses with the mouse means the next letters for the open text, not for the list.
void TextPalette::GoOnTyping()
{
    if (const TextEditState* const editor = Editor(); editor && editor->textArt)
        ReleaseToApplication();
}

// A family without the chosen style gives the one that comes closest.
void TextPalette::ApplyChosenFont()
{
    const FontList& fonts = *owner->fontList;
    const std::string familyName = ItemAs<PopupListControl>(kFontFamily).GetSelectedText();
    const std::string styleName = ItemAs<PopupListControl>(kFontStyle).GetSelectedText();
    TextFont found;
    if (!fonts.FindByFamilyStyle(familyName.c_str(), styleName.c_str(), found, kNamesShown) &&
        !fonts.FindNearestStyle(familyName.c_str(), font, found))
        return;
    // Only the face is being chosen, so the size in use is carried over to the font that was
    // found.
    found.SetSize(font.GetSize());
    if (IsReadable(found))
        return ApplyFont(found);
    // `font` hasn't been changed yet, so this sets the lists back to the font that is still in
    // use.
    ShowNames();
    ShowMessage(
        FillInText(LoadUIString(kStringsErrors, kErrorFontUnreadable), {familyName + ' ' + fonts.StyleNameOf(found)}));
}

// Whoever chose a font that can't show the open text would lose sight of it.
bool TextPalette::IsReadable(const TextFont& chosen) const
{
    // With no open text there are no letters to lose sight of, and an empty buffer takes the place
    // of the text.
    const TextBuffer nothing;
    const TextEditState* const editor = Editor();
    return CanShow(chosen, editor && editor->textArt ? editor->textArt->buffer : nothing);
}

void TextPalette::ApplyFont(const TextFont& chosen)
{
    // The palette takes over the font even without an editor, so GetStyle can hand it out later.
    SetFont(chosen);
    if (TextEditState* const editor = Editor())
        editor->ApplyFont(font, false, true);
}

void TextPalette::ApplyDirection()
{
    UpdateSpacingLabel();
    if (TextEditState* const editor = Editor())
        editor->ApplyDirection(IsDirectionFirst());
}

bool TextPalette::IsSpacingUsable() const
{
    const DialogItem& field = *GetItem(kFontSpacing);
    // Both limits are allowed: -1000 and 10000 pass, -1001 and 10001 don't.
    return !field.GetText().empty() && field.GetRawFloat() >= kTightestSpacing && field.GetRawFloat() <= kWidestSpacing;
}

// The text follows each key.
void TextPalette::ApplySpacing()
{
    TextEditState* const editor = Editor();
    if (!editor || !editor->textArt || !IsSpacingUsable())
        return;
    // Without this the editor's report would rewrite the field in the middle of typing: -12.5
    // would turn into -12. The flag has to be set before ApplyStyle and lasts until the method
    // returns.
    const ScopedValue typing(isTypingSpacing, true);
    const TextBuffer& text = editor->textArt->buffer;
    editor->ApplyStyle(text.SelectionStart(), text.SelectionEnd(), GetItem(kFontSpacing)->GetRawFloat(), false);
}

bool TextPalette::ValidateFocusedField()
{
    const bool isEmptySpacing = IsFocusedField(kFontSpacing) && GetItem(kFontSpacing)->GetText().empty();
    if (!isEmptySpacing && !Dialog::ValidateFocusedField())
        return false;
    // Only the size and the spacing have limits of their own here; with the focus on another item
    // the answer is true.
    return IsFocusedField(kFontSize) ? AcceptSize() : !IsFocusedField(kFontSpacing) || AcceptSpacing();
}

bool TextPalette::AcceptSize()
{
    // A typed 12.6 becomes 13. A typed 1500 becomes 1296, which is applied to the text at once;
    // then the user is told the range and the focus returns to the field, so the caller must not
    // go on.
    const auto typed = static_cast<int32_t>(std::lround(GetItem(kFontSize)->GetFloat()));
    const int32_t size = std::clamp(typed, kSmallestSize, kLargestSize);
    GetItem(kFontSize)->SetValue(size);
    // Validating a size that hasn't changed must not format the text again.
    if (size != font.GetSize()) {
        TextFont resized = font;
        resized.SetSize(static_cast<int16_t>(size));
        ApplyFont(resized);
    }
    if (size == typed)
        return true;
    ValueAlert(kRangeFontSize, kSmallestSize, kLargestSize);
    FocusItem(kFontSize, true);
    return false;
}

// The limit that it puts in is applied only with the user's next key.
bool TextPalette::AcceptSpacing()
{
    if (IsSpacingUsable())
        return true;
    DialogItem& field = *GetItem(kFontSpacing);
    // A typed 12000 is replaced by 10000 and -2000 by -1000.
    field.SetValue(field.GetRawFloat() > kWidestSpacing ? kWidestSpacing : kTightestSpacing);
    ValueAlert(kRangeNumber, kTightestSpacing, kWidestSpacing);
    FocusItem(kFontSpacing, true);
    return false;
}
