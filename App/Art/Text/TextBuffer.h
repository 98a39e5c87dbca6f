#pragma once

#include "App/Art/ObjectAge.h"
#include "App/System/OwningList.h"

#include <cstdint>

struct SBFont;
class TextFont;

// A character with its measures, in points at the size of the font that measured it.
struct TextChar : public Allocated {
    explicit TextChar(uint16_t code) : code(code) {}

    uint16_t code;      // one byte, or the lead byte * 256 + the trail byte
    float tracking = 0; // thousandths of an em
    float advanceX = 0; // all four are above 0 once measured
    float advanceY = 0;
    float trackedAdvanceX = 0; // with the tracking
    float trackedAdvanceY = 0;
};

constexpr uint32_t kShiftPressed = 0x200; // of a modifier word

// The characters of a text while it is edited: with a caret or a selection between two positions, and laid out
// in a font.
//
// Positions run from 0 to the number of characters; those outside are taken for the nearest. Operations that
// need memory answer 1 or null without it.
class TextBuffer : public Allocated {
public:
    explicit TextBuffer(bool isHorizontal = true) : isHorizontal(isHorizontal) {}
    TextBuffer(const TextBuffer&) = delete;
    TextBuffer& operator=(const TextBuffer&) = delete;
    ~TextBuffer() { ReleaseBlock(textCache); }

    // Replaces the text, the selection and the direction of the other buffer. On failure it stays as it was.
    int CopyTo(TextBuffer& destination) const;

    int32_t Count() const { return chars.Count(); }
    const OwningList<TextChar>& Characters() const { return chars; }
    bool IsHorizontal() const { return isHorizontal; }
    void SetHorizontal(bool on);

    // --- Selection and caret
    int32_t SelectionStart() const { return selStart; }
    int32_t SelectionEnd() const { return selEnd; }
    void ClampRange(int32_t& first, int32_t& second) const; // and puts them in order
    void SetSelection(int32_t start, int32_t end);
    void SelectAll() { SetSelection(0, Count()); }
    bool IsAllSelected() const { return selStart == 0 && selEnd == Count(); }
    // The end that stays while Shift extends the selection; -1 is none. Only -1 replaces one that is there.
    void SetAnchor(int32_t position);
    void MoveCaretLeft(uint32_t modifiers);
    void MoveCaretRight(uint32_t modifiers);
    void MoveToStart(uint32_t modifiers);
    void MoveToEnd(uint32_t modifiers);
    // The word at the position, with the punctuation and the blanks behind it. (TextBufferWords.cpp)
    void FindWordAt(int32_t position, int32_t& start, int32_t& end) const;

    // --- Editing. What is inserted replaces the selection.
    TextChar* InsertChar(uint16_t code);        // not measured yet
    int InsertText(const char* bytes);          // what was inserted before a failure stays
    void DeleteSelection();                     // or the character behind the caret
    void Backspace();                           // or the one before it
    void DeleteRange(int32_t from, int32_t to); // of an empty range the one character behind it

    // The text or what is selected of it, as bytes. They last until the next call.
    const char* GetText(bool selectionOnly);
    bool HasDoubleByteChars() const;

    // --- Tracking, of the selection or of the character before the caret
    bool GetSelectionTracking(float& value, int32_t& count) const; // whether it is mixed
    void SetSelectionTracking(float value);
    void AdjustSelectionTracking(float delta, float least, float most); // leaves alone what would go beyond

    // --- Layout
    void MeasureChar(TextChar& character, TextFont& font);
    void Layout(TextFont& font); // does nothing when the text is laid out in the font already
    void InvalidateLayout();
    float ColumnWidth() const { return columnWidth; } // of vertical text

private:
    void Select(int32_t start, int32_t end);
    void Remove(int32_t from, int32_t to);
    void TrackedRange(int32_t& from, int32_t& to) const;
    bool IsLaidOutIn(const TextFont& font) const;

    ObjectAge age;
    OwningList<TextChar> chars;
    int32_t selStart = 0;
    int32_t selEnd = 0;
    int32_t anchor = -1;
    char* textCache = nullptr; // owned
    bool textCacheWhole = false;
    bool isHorizontal = true;
    float columnWidth = 0;
    const SBFont* layoutFont = nullptr; // the designs of a multiple-master font share it
    const char* layoutFontName = nullptr;
    int16_t layoutSize = -1; // without a layout
};
