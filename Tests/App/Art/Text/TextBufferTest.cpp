/*
 * Checks the text buffer: editing, caret and selection, words, tracking, measuring, and what is
 * left after a failure. Set and Show translate between a buffer and a string with marks, so that a
 * case reads as text before and after. Positions count characters, which under JapaneseSystem may
 * have two bytes, and that object has to exist before the text goes in. The layout test needs the
 * fake font library as well, for the widths of its glyphs.
 */
#include "App/Art/Text/TextBuffer.h"

#include "App/Art/Text/TextFont.h"
#include "App/System/AllocationFault.h"
#include "App/System/Failure.h"
#include "Tests/App/Art/Text/FakeFontLibrary.h"
#include "Tests/App/Art/Text/JapaneseSystem.h"

#include <gtest/gtest.h>

#include <string>

namespace {

// No modifier key is held.
constexpr uint32_t kPlain = 0;

// The text with its caret or selection: "ab|c", "a[bc]".
std::string Show(TextBuffer& text)
{
    std::string shown = text.GetText(false);
    if (text.SelectionStart() == text.SelectionEnd())
        return shown.insert(text.SelectionStart(), "|");
    // The end mark goes in first. The other way round, the start mark would move the end by one.
    return shown.insert(text.SelectionEnd(), "]").insert(text.SelectionStart(), "[");
}

// Expects an empty buffer and a string with a caret or an opening bracket; without one, erase
// would throw. The first mark is removed before the end is looked for, so both places already
// count in the bare text: "a[bc]d" gives 1 and 3. This holds for characters of one byte, where
// bytes and positions agree.
void Set(TextBuffer& text, std::string shown)
{
    const std::size_t start = shown.find_first_of("|[");
    shown.erase(start, 1);
    const std::size_t end = shown.find(']');
    if (end != std::string::npos)
        shown.erase(end, 1);
    text.InsertText(shown.c_str());
    text.SetSelection(static_cast<int32_t>(start), static_cast<int32_t>(end == std::string::npos ? start : end));
}

TEST(TextBuffer, EditsAtTheCaretAndReplacesTheSelection)
{
    // Deleting without a selection takes the character behind the caret, and backspace the one
    // before it; at the edge of the text both do nothing. DeleteRange accepts its ends in either
    // order and cuts them to the text: 9 and 1 on "abcd" leave "a", and the caret moves to 1.
    const struct {
        const char* before;
        const char* what;
        void (*edit)(TextBuffer& text);
        const char* after;
    } cases[] = {
        {"|", "typing", [](TextBuffer& t) { t.InsertChar('x'); }, "x|"},
        {"|ab", "typing", [](TextBuffer& t) { t.InsertChar('x'); }, "x|ab"},
        {"a|b", "typing", [](TextBuffer& t) { t.InsertChar('x'); }, "ax|b"},
        {"a[bc]d", "typing", [](TextBuffer& t) { t.InsertChar('x'); }, "ax|d"},
        {"[abc]", "pasting", [](TextBuffer& t) { t.InsertText("xy"); }, "xy|"},
        {"a[bc]d", "deleting", [](TextBuffer& t) { t.DeleteSelection(); }, "a|d"},
        {"a|bc", "deleting", [](TextBuffer& t) { t.DeleteSelection(); }, "a|c"},
        {"abc|", "deleting", [](TextBuffer& t) { t.DeleteSelection(); }, "abc|"},
        {"ab|c", "backspace", [](TextBuffer& t) { t.Backspace(); }, "a|c"},
        {"a[bc]", "backspace", [](TextBuffer& t) { t.Backspace(); }, "a|"},
        {"|abc", "backspace", [](TextBuffer& t) { t.Backspace(); }, "|abc"},
        {"ab|cd", "deleting a range the wrong way round", [](TextBuffer& t) { t.DeleteRange(9, 1); }, "a|"},
        {"|ab", "deleting behind the end", [](TextBuffer& t) { t.DeleteRange(2, 2); }, "|ab"},
        {"|", "deleting from nothing", [](TextBuffer& t) { t.DeleteRange(0, 0); }, "|"},
    };
    for (const auto& c : cases) {
        TextBuffer text;
        Set(text, c.before);
        c.edit(text);
        EXPECT_EQ(Show(text), c.after) << c.before << ' ' << c.what;
    }
}

TEST(TextBuffer, MovesTheCaretAndExtendsTheSelectionFromItsAnchor)
{
    TextBuffer text;
    Set(text, "ab|cdef");
    // The steps share one buffer, and each starts from the result of the one before. A plain move
    // left goes one on from the start of the selection, so "ab[c]def" becomes "a|bcdef". Shift end
    // widens what is selected: from "[a]" it takes in the whole text. A click sets a new anchor,
    // and 99 and -1 are put in order and cut to the text.
    const struct {
        const char* what;
        void (*move)(TextBuffer& text);
        const char* after;
    } steps[] = {
        {"Shift right", [](TextBuffer& t) { t.MoveCaretRight(kShiftPressed); }, "ab[c]def"},
        {"Shift right", [](TextBuffer& t) { t.MoveCaretRight(kShiftPressed); }, "ab[cd]ef"},
        {"Shift left", [](TextBuffer& t) { t.MoveCaretLeft(kShiftPressed); }, "ab[c]def"},
        {"left", [](TextBuffer& t) { t.MoveCaretLeft(kPlain); }, "a|bcdef"},
        {"Shift left", [](TextBuffer& t) { t.MoveCaretLeft(kShiftPressed); }, "[a]bcdef"},
        {"Shift left at the start", [](TextBuffer& t) { t.MoveCaretLeft(kShiftPressed); }, "[a]bcdef"},
        {"Shift end", [](TextBuffer& t) { t.MoveToEnd(kShiftPressed); }, "[abcdef]"},
        {"right", [](TextBuffer& t) { t.MoveCaretRight(kPlain); }, "abcdef|"},
        {"Shift left", [](TextBuffer& t) { t.MoveCaretLeft(kShiftPressed); }, "abcde[f]"},
        {"a click elsewhere", [](TextBuffer& t) { t.SetSelection(2, 2); }, "ab|cdef"},
        {"Shift right", [](TextBuffer& t) { t.MoveCaretRight(kShiftPressed); }, "ab[c]def"},
        {"start", [](TextBuffer& t) { t.MoveToStart(kPlain); }, "|abcdef"},
        {"a selection far off", [](TextBuffer& t) { t.SetSelection(99, -1); }, "[abcdef]"},
    };
    for (const auto& step : steps) {
        step.move(text);
        EXPECT_EQ(Show(text), step.after) << step.what;
    }
}

TEST(TextBuffer, KeepsBytesAsCharactersOfOneOrTwo)
{
    const JapaneseSystem system;
    // The count is of characters, so three bytes can make two. A lead byte without its second byte
    // is dropped, and InsertText still answers 0 for success.
    const struct {
        const char* what;
        const char* bytes;
        int32_t count;
        const char* kept;
    } cases[] = {
        {"Western and Japanese", "\x82\xA0\x41", 2, "\x82\xA0\x41"},
        {"half-width katakana", "\xB1", 1, "\xB1"},
        {"a lead byte at the end", "A\x82", 1, "A"},
    };
    for (const auto& c : cases) {
        TextBuffer text;
        EXPECT_EQ(text.InsertText(c.bytes), 0);
        EXPECT_EQ(text.Count(), c.count) << c.what;
        EXPECT_STREQ(text.GetText(false), c.kept) << c.what;
    }
}

TEST(TextBuffer, AnAccentedLetterIsOneCharacterOnWesternSystems)
{
    // No JapaneseSystem here: with it, the first byte could take the t as its second and the count
    // would be less than 3.
    TextBuffer text;
    text.InsertText("\xE9t\xE9");
    EXPECT_EQ(text.Count(), 3);
}

TEST(TextBuffer, FindsTheWordWithItsPunctuationAndBlanks)
{
    const JapaneseSystem system;
    // A word takes along the punctuation and blanks behind it, so "ab, " goes from 0 to 4. Letters
    // and digits part, blanks at the start stand alone, and so does a tab. The place behind the
    // last character counts as the last character. One literal is in two pieces because the 1
    // would otherwise be read as part of the hex number.
    const struct {
        const char* text;
        int32_t position;
        int32_t start, end;
    } cases[] = {
        {"ab, cd", 2, 0, 4},
        {"ab, cd", 3, 0, 4}, // a blank belongs to what stands before it
        {"ab, cd", 5, 4, 6},
        {"ab, cd", 6, 4, 6}, // behind the last character
        {"abc123", 1, 0, 3},
        {"abc123", 4, 3, 6},
        {"  ab", 0, 0, 2},
        {"a\tb", 1, 1, 2},
        {"a\t", 2, 1, 2},
        {"", 0, 0, 0},
        {"\x82\xA0\x82\xA2\x88\x9F", 1, 0, 2},
        {"\x83\x41\x81\x5B\x88\x9F", 1, 0, 2},
        {"ab\x88\x9F", 0, 0, 2},
        {"a\xCE"
         "1",
         0, 0, 2}, // a letter in texts without characters of two bytes
        {"T\xCATE nue", 1, 0, 5},
    };
    for (const auto& c : cases) {
        TextBuffer text;
        text.InsertText(c.text);
        // No word can begin or end at -1, so a call that does not write its results fails the
        // comparison, even for empty text.
        int32_t start = -1, end = -1;
        text.FindWordAt(c.position, start, end);
        EXPECT_EQ(std::pair(start, end), std::pair(c.start, c.end)) << c.text << " at " << c.position;
    }
}

TEST(TextBuffer, TracksTheSelectionOrTheCharacterBeforeTheCaret)
{
    TextBuffer text;
    text.InsertText("abc");
    float value = -1;
    int32_t count = -1;
    const auto tracking = [&] {
        std::string all;
        for (const TextChar* character : text.Characters())
            all += std::to_string(static_cast<int>(character->tracking)) + " ";
        return all;
    };

    text.SetSelection(0, 0);
    text.SetSelectionTracking(50);
    text.AdjustSelectionTracking(20, -1000, 10000);
    EXPECT_EQ(tracking(), "0 0 0 ") << "nothing stands before the caret";
    EXPECT_FALSE(text.GetSelectionTracking(value, count));
    EXPECT_EQ(value, 0);

    // The caret stands behind the a, so the a alone is changed.
    text.SetSelection(1, 1);
    text.SetSelectionTracking(9990);
    EXPECT_EQ(tracking(), "9990 0 0 ");
    text.SelectAll();
    // With different values the answer is still true, and the value is that of the first
    // character.
    EXPECT_TRUE(text.GetSelectionTracking(value, count)) << "they differ";
    EXPECT_EQ(value, 9990);
    EXPECT_EQ(count, 3);
    // 9990 and 20 would make 10010, over the limit of 10000. That character keeps its value and is
    // not set to the limit, while the others go from 0 to 20.
    text.AdjustSelectionTracking(20, -1000, 10000);
    EXPECT_EQ(tracking(), "9990 20 20 ") << "what would go too far stays";
}

TEST(TextBuffer, MeasuresItsCharactersOnceForEachFontAndSize)
{
    const JapaneseSystem system;
    FakeFontLibrary library;
    TextFont font = TextFont::TextFontFrom(library.Add("Kestrel"), "Kestrel", "Kestrel", "Regular");
    TextBuffer text;
    text.InsertText("a \x82\xA0");
    text.SelectAll();
    text.SetSelectionTracking(100);
    text.Layout(font);
    const TextChar& letter = *text.Characters()[0];
    // Half of the 12-point em is 6. A tracking of 100 thousandths of an em adds 1.2 in both
    // directions, giving 7.2 and 13.2. The column is as wide as the widest character, a whole em,
    // without its tracking.
    EXPECT_EQ(letter.advanceX, 6);
    EXPECT_EQ(letter.advanceY, 12);
    EXPECT_FLOAT_EQ(letter.trackedAdvanceX, 7.2f);
    EXPECT_FLOAT_EQ(letter.trackedAdvanceY, 13.2f);
    EXPECT_EQ(text.ColumnWidth(), 12);

    // The fake library counts how often glyphs are asked for. An equal count shows that the second
    // layout used the widths it already had.
    int measured = library.locations;
    text.Layout(font);
    EXPECT_EQ(library.locations, measured) << "the same font";
    font.SetSize(24);
    text.Layout(font);
    EXPECT_GT(library.locations, measured) << "another size";
    EXPECT_EQ(letter.advanceX, 12);

    // At 24 points this takes 24 from a width of 12. The result of -12 is held at 1.
    text.SetSelectionTracking(-1000);
    text.Layout(font);
    EXPECT_EQ(letter.trackedAdvanceX, 1) << "the pen never goes back";
    library.missingGlyphs = {'a'};
    // Font and size are the same as before, so without this call the layout would keep the old
    // widths and not notice the missing glyph.
    text.InvalidateLayout();
    text.Layout(font);
    EXPECT_EQ(letter.advanceX, 1) << "a character that the font lacks";
}

TEST(TextBuffer, StaysAsItWasWithoutMemory)
{
    TextBuffer source;
    source.InsertText("xyz");
    TextBuffer text;
    Set(text, "a[bc]d");
    const struct {
        const char* what;
        // The calls report failure in different ways: false, a number other than 0, or null. Each
        // case turns its own into true.
        bool (*run)(TextBuffer& text, TextBuffer& source); // whether it failed
        const char* after;
    } cases[] = {
        {"typing", [](TextBuffer& t, TextBuffer&) { return !t.InsertChar('x'); }, "ax|d"},
        {"copying", [](TextBuffer& t, TextBuffer& s) { return s.CopyTo(t) != 0; }, "xyz|"},
        {"reading", [](TextBuffer& t, TextBuffer&) { return !t.GetText(false); }, "xyz|"},
    };
    std::string before = Show(text);
    for (const auto& c : cases) {
        // One more allocation succeeds in each round until the call gets through. After a failure
        // the text and selection must be as before, so the next round can try the same edit again.
        for (int successes = 0;; successes++) {
            AllocationFault fault(successes);
            const bool failed = c.run(text, source);
            const bool struck = fault.Struck();
            // Show needs memory too, while the first fault is still in force. This one allows a
            // thousand allocations, and the outcome was read before it.
            const AllocationFault over(1000);
            EXPECT_EQ(failed, struck) << c.what;
            if (!struck)
                break;
            EXPECT_EQ(Show(text), before) << c.what;
        }
        EXPECT_EQ(Show(text), c.after) << c.what;
        // The buffer goes on to the next case, so its state after this one is what a failure there
        // must leave.
        before = c.after;
        text.SetHorizontal(true);
    }
}

TEST(TextBuffer, ItsBytesOutliveAnOperationThatFails)
{
    TextBuffer text;
    text.InsertText("abc");
    // RaiseFailure leaves the function at once, and Run answers its code. What GetText made inside
    // belongs to the buffer, so breaking off must not take it away: the same bytes have to be
    // readable afterwards.
    const int code = FailureTrap::Run([&] {
        text.GetText(false);
        RaiseFailure(__FILE__, __LINE__, kFailDiskFull);
    });
    EXPECT_EQ(code, kFailDiskFull);
    EXPECT_STREQ(text.GetText(false), "abc");
}

} // namespace
