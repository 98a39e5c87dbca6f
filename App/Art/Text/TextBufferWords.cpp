/*
 * Finds the word around a position, for texts of single bytes and for Japanese ones with
 * characters of two bytes. Each character gets a class from tables of code ranges, and a word is a
 * run of one class and one width, along with the marks that attach to it. WordFinder first goes
 * back from the position to the start of the word, then forward from there over leading marks, the
 * word and the spaces behind it.
 */
#include "App/Art/Text/TextBuffer.h"

#include <algorithm>

namespace {

// What belongs together in a word. Classes are told apart by their numbers only, but for these.
enum WordClass : uint8_t {
    kUnknown = 0,
    kBlank = 1,
    kPunctuation = 2,
    kDigit = 3,
    kLetter = 4,
    kNarrowKatakana = 5,
    kWidePunctuation = 6,
    kProlongedSound = 7, // and the marks of iteration
    kWideDigit = 8,
    kWideLetter = 9,
    kHiragana = 10,
    kKatakana = 11,
    kGreek = 12,
    kCyrillic = 13,
    kBoxDrawing = 14,
    kKanji = 15,
};

struct CodeRange {
    uint16_t first;
    uint16_t last;
    WordClass wordClass;
};

// The first match counts in these tables, so the wide range at the end takes what the narrow ones
// before it leave. Put first, it would hide them.
constexpr CodeRange kAscii[] = {
    {0x09, 0x09, kBlank},  {0x0D, 0x0D, kBlank},  {0x20, 0x20, kBlank},       {0x30, 0x39, kDigit},
    {0x41, 0x5A, kLetter}, {0x61, 0x7A, kLetter}, {0x00, 0x7F, kPunctuation},
};

// The upper half of texts without characters of two bytes.
constexpr CodeRange kUpperHalf[] = {
    {0xA0, 0xA0, kBlank},  {0x83, 0x83, kLetter}, {0x8A, 0x8A, kLetter},      {0x8C, 0x8C, kLetter},
    {0x8E, 0x8E, kLetter}, {0x9A, 0x9A, kLetter}, {0x9C, 0x9C, kLetter},      {0x9E, 0x9F, kLetter},
    {0xAA, 0xAA, kLetter}, {0xB5, 0xB5, kLetter}, {0xBA, 0xBA, kLetter},      {0xC0, 0xD6, kLetter},
    {0xD8, 0xF6, kLetter}, {0xF8, 0xFF, kLetter}, {0x80, 0xFF, kPunctuation},
};

// The same in texts that have some.
constexpr CodeRange kNarrowJapanese[] = {
    {0xA0, 0xA0, kBlank},
    {0xA6, 0xDF, kNarrowKatakana},
    {0x80, 0xFF, kPunctuation},
};

constexpr CodeRange kWideJapanese[] = {
    {0x8140, 0x8140, kBlank},      {0x814A, 0x814B, kHiragana},       {0x8152, 0x8155, kProlongedSound},
    {0x8158, 0x8158, kKanji},      {0x815B, 0x815B, kProlongedSound}, {0x8141, 0x81FC, kWidePunctuation},
    {0x824F, 0x8258, kWideDigit},  {0x8260, 0x8279, kWideLetter},     {0x8281, 0x829A, kWideLetter},
    {0x829F, 0x82F1, kHiragana},   {0x8340, 0x8396, kKatakana},       {0x839F, 0x83B6, kGreek},
    {0x83BF, 0x83D6, kGreek},      {0x8440, 0x8460, kCyrillic},       {0x8470, 0x8491, kCyrillic},
    {0x849F, 0x84BE, kBoxDrawing}, {0x889F, 0x9872, kKanji},          {0x989F, 0xEAA2, kKanji},
};

// The first range that has the code.
template<std::size_t count>
WordClass Find(const CodeRange (&ranges)[count], uint16_t code)
{
    for (const CodeRange& range : ranges)
        if (code >= range.first && code <= range.last)
            return range.wordClass;
    return kUnknown;
}

struct CharKind {
    bool isWide = false;
    WordClass wordClass = kUnknown;

    // Marks that go with the word beside them.
    bool IsAttached() const { return wordClass == kPunctuation || wordClass == kProlongedSound; }
    // Narrow punctuation goes on with whatever word it stands in, so "can't" is one word. A
    // prolonged sound does so in the two kana classes, beside its own.
    bool Continues(WordClass word) const
    {
        return wordClass == word || (!isWide && wordClass == kPunctuation) ||
               (wordClass == kProlongedSound && (word == kHiragana || word == kKatakana));
    }
};

// One character of two bytes anywhere in the text changes how single bytes from 0x80 on are read:
// 0xB1 is punctuation without one and narrow katakana with one. 0x82A0 is judged wide by its lead
// byte 0x82 and then looked up whole, as hiragana.
CharKind KindOf(uint16_t code, bool isJapanese)
{
    const uint16_t byte = code > 0xFF ? code >> 8 : code;
    if (byte < 0x80)
        return {false, Find(kAscii, byte)};
    if (!isJapanese)
        return {false, Find(kUpperHalf, byte)};
    const bool isLeadByte = (byte >= 0x81 && byte <= 0x9F) || (byte >= 0xE0 && byte <= 0xFC);
    return isLeadByte ? CharKind{true, Find(kWideJapanese, code)} : CharKind{false, Find(kNarrowJapanese, byte)};
}

class WordFinder {
public:
    explicit WordFinder(const TextBuffer& text) : text(text), isJapanese(text.HasDoubleByteChars()) {}

    int32_t FindStart(int32_t position) const;
    int32_t FindEnd(int32_t start) const;

private:
    CharKind At(int32_t i) const { return KindOf(text.Characters()[i]->code, isJapanese); }
    bool IsSpace(int32_t i) const { return text.Characters()[i]->code == ' '; }

    const TextBuffer& text;
    bool isJapanese;
};

// In "ab cd", position 2 is the space; it leads back to the b and from there to 0, so a space
// belongs to the word before it.
int32_t WordFinder::FindStart(int32_t position) const
{
    int32_t start = position;
    while (start > 0 && IsSpace(start))
        start--;
    if (start == 0)
        return 0;

    // Marks take the class of what stands before them.
    const bool isWide = At(start).isWide;
    while (At(start).isWide == isWide && At(start).IsAttached())
        if (--start == 0)
            return 0;
    const WordClass word = At(start).wordClass;
    // Nothing before the marks can take them in, so they start a word themselves: in "a (b"
    // position 2 gives 2, and FindEnd then adds the b.
    if (word == kBlank || At(start).isWide != isWide)
        start = std::min(start + 1, position);

    while (start >= 0 && At(start).isWide == isWide && At(start).wordClass != kBlank && At(start).Continues(word))
        start--;
    // The loop stops one before the start, at -1 when the word begins the text. The minimum
    // matters when the position is on a blank other than a space, such as a tab, where the loop
    // doesn't move.
    return std::min(start + 1, position);
}

// The start must be below the count, as its width is read at once. In "(b) c" from 0, the opening
// mark, the b with its closing mark and the space give 4.
int32_t WordFinder::FindEnd(int32_t start) const
{
    const int32_t count = text.Count();
    const bool isWide = At(start).isWide;
    int32_t end = start;
    while (end < count && At(end).isWide == isWide && At(end).IsAttached())
        end++;
    if (end < count && At(end).wordClass != kBlank) {
        const WordClass word = At(end).wordClass;
        while (end < count && At(end).isWide == isWide && At(end).Continues(word))
            end++;
    }
    while (end < count && IsSpace(end))
        end++;
    return end;
}

} // namespace

void TextBuffer::FindWordAt(int32_t position, int32_t& start, int32_t& end) const
{
    start = end = 0;
    if (chars.IsEmpty())
        return;
    // The position behind the last character is taken for that character.
    position = std::clamp(position, 0, Count() - 1);
    const WordFinder words(*this);
    start = words.FindStart(position);
    // On a tab FindEnd returns the start itself, so this makes the range hold at least the
    // character at the position.
    end = std::max(words.FindEnd(start), position + 1);
}
