/*
 * Keeps the characters of a text under edit, with a selection, a cache of the text as bytes and
 * the measures of a layout. Editing goes through InsertChar and Remove, which change the list,
 * mark the cache as out of date and leave it to their callers to keep the selection within the
 * text. The layout is remembered by the font's size, handle and name, and what changes measures or
 * direction invalidates it, so that the next Layout measures anew.
 */
#include "App/Art/Text/TextBuffer.h"

#include "App/Art/Text/TextFont.h"
#include "Platform/Kernel/Locale.h"

#include <algorithm>
#include <memory>
#include <utility>

int TextBuffer::CopyTo(TextBuffer& destination) const
{
    if (&destination == this)
        return 0;
    // The copies are complete before the destination is touched, so a failure leaves it unchanged.
    OwningList<TextChar> copies;
    if (copies.Reserve(Count()))
        return 1;
    for (const TextChar* character : chars) {
        TextChar* const copy = new TextChar(*character);
        if (!copy)
            return 1;
        copies.Append(copy);
    }
    destination.chars.DeleteAll();
    destination.chars.TakeOver(copies);
    copies.Detach();

    ReleaseBlock(std::exchange(destination.textCache, nullptr));
    destination.textCacheWhole = false;
    // This clamps to the destination's own count, so it has to follow the exchange of the
    // characters.
    destination.SetSelection(selStart, selEnd);
    destination.SetHorizontal(isHorizontal);
    return 0;
}

void TextBuffer::SetHorizontal(bool on)
{
    isHorizontal = on;
    InvalidateLayout();
}

// --- Selection and caret

void TextBuffer::ClampRange(int32_t& first, int32_t& second) const
{
    first = std::clamp(first, 0, Count());
    second = std::clamp(second, 0, Count());
    if (second < first)
        std::swap(first, second);
}

void TextBuffer::Select(int32_t start, int32_t end)
{
    ClampRange(start, end);
    selStart = start;
    selEnd = end;
}

// What is selected anew is no longer the selection that Shift has extended.
void TextBuffer::SetSelection(int32_t start, int32_t end)
{
    Select(start, end);
    anchor = -1;
}

void TextBuffer::SetAnchor(int32_t position)
{
    if (anchor == -1 || position == -1)
        anchor = position;
}

void TextBuffer::MoveCaretLeft(uint32_t modifiers)
{
    if (!(modifiers & kShiftPressed)) {
        SetSelection(selStart - 1, selStart - 1);
        return;
    }
    // Without an anchor, the end that is to stay becomes one. From a caret at 3, Shift and left
    // gives 2 to 3 with the anchor at 3; Shift and right then moves the start back to 3, and once
    // more gives 3 to 4.
    SetAnchor(selEnd);
    if (anchor < selEnd)
        Select(anchor, selEnd - 1);
    else
        Select(selStart - 1, anchor);
}

void TextBuffer::MoveCaretRight(uint32_t modifiers)
{
    if (!(modifiers & kShiftPressed)) {
        SetSelection(selEnd + 1, selEnd + 1);
        return;
    }
    SetAnchor(selStart);
    if (anchor > selStart)
        Select(selStart + 1, anchor);
    else
        Select(anchor, selEnd + 1);
}

void TextBuffer::MoveToStart(uint32_t modifiers)
{
    if (modifiers & kShiftPressed)
        Select(0, selEnd);
    else
        SetSelection(0, 0);
}

void TextBuffer::MoveToEnd(uint32_t modifiers)
{
    if (modifiers & kShiftPressed)
        Select(selStart, Count());
    else
        SetSelection(Count(), Count());
}

// --- Editing

// The new character is in its place before the selection goes, so that a failure changes nothing.
TextChar* TextBuffer::InsertChar(uint16_t code)
{
    std::unique_ptr<TextChar> made(new TextChar(code));
    chars.SetCursor(selStart - 1);
    if (!made || chars.InsertAfterCursor(made.get()))
        return nullptr;
    // The old selection has moved up by one: for 2 to 4 the new character is at 2, and 3 to 5
    // goes. DeleteRange won't do here, since for an empty range it deletes the character behind.
    // Remove is called even for a mere caret, because it also marks the cache as out of date.
    Remove(selStart + 1, selEnd + 1);
    SetSelection(selStart + 1, selStart + 1);
    return made.release();
}

int TextBuffer::InsertText(const char* bytes)
{
    // The new characters have no measures yet, and Layout would skip them if the old layout still
    // held.
    InvalidateLayout();
    for (const char* next = bytes; *next; ++next) {
        uint16_t code = static_cast<uint8_t>(*next);
        if (IsDBCSLeadByte(static_cast<uint8_t>(code))) {
            if (!*++next)
                break; // a lead byte without its trail byte is no character
            code = static_cast<uint16_t>(code << 8 | static_cast<uint8_t>(*next));
        }
        if (!InsertChar(code))
            return 1;
    }
    return 0;
}

void TextBuffer::DeleteSelection()
{
    const int32_t caret = selStart;
    DeleteRange(selStart, selEnd);
    SetSelection(caret, caret);
}

void TextBuffer::Backspace()
{
    const int32_t caret = selStart == selEnd ? selStart - 1 : selStart;
    // At the start of the text the caret is -1 here. DeleteRange would clamp that to an empty
    // range and delete the character behind it; SetSelection just clamps it to 0.
    if (caret >= 0)
        DeleteRange(caret, selEnd);
    SetSelection(caret, caret);
}

void TextBuffer::DeleteRange(int32_t from, int32_t to)
{
    ClampRange(from, to);
    Remove(from, from == to ? std::min(to + 1, Count()) : to);
    SetSelection(selStart, selEnd);
}

void TextBuffer::Remove(int32_t from, int32_t to)
{
    textCacheWhole = false;
    // From back to front, so that the positions still to be removed don't shift.
    for (int32_t i = to - 1; i >= from; i--) {
        chars.SetCursor(i);
        delete chars.RemoveAtCursor();
    }
}

// --- The text as bytes

const char* TextBuffer::GetText(bool selectionOnly)
{
    if (!selectionOnly && textCacheWhole)
        return textCache;
    const int32_t from = selectionOnly ? selStart : 0;
    const int32_t to = selectionOnly ? selEnd : Count();
    const LastingMemory lasting(age);
    // Room for two bytes per character and the closing zero.
    char* const text = static_cast<char*>(AllocateBlock(2 * static_cast<std::size_t>(to - from) + 1));
    if (!text)
        return nullptr;

    char* end = text;
    for (int32_t i = from; i < to; i++) {
        uint8_t bytes[3];
        const int32_t length = PackCharCode(chars[i]->code, bytes);
        end = std::copy_n(bytes, length, end);
    }
    *end = 0;
    // The old bytes go once the new ones exist, so a failed allocation leaves the cache as it was.
    // Bytes of a selection are kept for the caller but not reused.
    ReleaseBlock(textCache);
    textCache = text;
    textCacheWhole = !selectionOnly;
    return text;
}

bool TextBuffer::HasDoubleByteChars() const
{
    return std::any_of(chars.begin(), chars.end(), [](const TextChar* character) { return character->code > 0xFF; });
}

// --- Tracking

void TextBuffer::TrackedRange(int32_t& from, int32_t& to) const
{
    from = selStart == selEnd ? std::max(selStart - 1, 0) : selStart;
    to = selEnd;
}

bool TextBuffer::GetSelectionTracking(float& value, int32_t& count) const
{
    count = selEnd - selStart;
    int32_t from, to;
    TrackedRange(from, to);
    // With a caret at the start of the text there is no character to ask, and the answer is 0 and
    // not mixed. With a caret elsewhere the count is 0, though the character before it is read.
    value = from < to ? chars[from]->tracking : 0;
    return std::any_of(chars.begin() + from, chars.begin() + to,
                       [value](const TextChar* character) { return character->tracking != value; });
}

void TextBuffer::SetSelectionTracking(float value)
{
    int32_t from, to;
    TrackedRange(from, to);
    for (int32_t i = from; i < to; i++)
        chars[i]->tracking = value;
    if (from < to)
        InvalidateLayout();
}

void TextBuffer::AdjustSelectionTracking(float delta, float least, float most)
{
    int32_t from, to;
    TrackedRange(from, to);
    for (int32_t i = from; i < to; i++) {
        // With limits of -100 and 100 and a delta of 20, a tracking of 70 becomes 90, while one of
        // 90 stays.
        const float tracking = chars[i]->tracking + delta;
        if (tracking >= least && tracking <= most)
            chars[i]->tracking = tracking;
    }
    if (from < to)
        InvalidateLayout();
}

// --- Layout

static float WidthOrOne(double points)
{
    return points > 0 ? static_cast<float>(points) : 1.0f;
}

void TextBuffer::MeasureChar(TextChar& character, TextFont& font)
{
    // Measures from another font would mix with those of the layout, so it no longer holds.
    if (!IsLaidOutIn(font))
        InvalidateLayout();
    const double tracking = character.tracking * (font.GetSize() * 0.001);
    float x = 0;
    float y = 0;
    font.GlyphAdvances(character.code, x, y, isHorizontal);
    character.advanceX = WidthOrOne(x);
    character.advanceY = WidthOrOne(y);
    character.trackedAdvanceX = WidthOrOne(x + tracking);
    character.trackedAdvanceY = WidthOrOne(y + tracking);
}

void TextBuffer::Layout(TextFont& font)
{
    if (IsLaidOutIn(font))
        return;
    // A column is at least as wide as the font's size, even without text.
    columnWidth = font.GetSize();
    for (TextChar* character : chars) {
        MeasureChar(*character, font);
        columnWidth = std::max(columnWidth, character->advanceX);
    }
    // Noted after the loop, as MeasureChar invalidates the layout while it doesn't match the font.
    layoutSize = font.GetSize();
    layoutFont = font.GetFont();
    layoutFontName = font.GetPostScriptName();
}

bool TextBuffer::IsLaidOutIn(const TextFont& font) const
{
    // The names are compared by address, not by their letters.
    return layoutSize == font.GetSize() && layoutFont == font.GetFont() && layoutFontName == font.GetPostScriptName();
}

void TextBuffer::InvalidateLayout()
{
    layoutSize = -1;
    layoutFont = nullptr;
    layoutFontName = nullptr;
}
