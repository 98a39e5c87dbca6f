/*
 * Turns the family and style names of a font into readable ones and derives from the style a key
 * to sort by. ParseFontNames takes one FontNames through steps that change it: a width word moves
 * from the style to the family, the family is spelled out and split at its dash, the style is
 * spelled out, and its words are read. The order matters, since a dash in the family replaces the
 * style, and the later steps must see the new one. A reader cuts the style into four-character
 * words, which a table turns into weights and traits.
 */
#include "App/Art/Text/FontNames.h"

#include <algorithm>
#include <string_view>

namespace {

// Names of the library are ASCII wherever these matter; the system's language must not change their meaning.
constexpr bool IsUpper(char c)
{
    return c >= 'A' && c <= 'Z';
}
constexpr bool IsLower(char c)
{
    return c >= 'a' && c <= 'z';
}
constexpr bool IsDigit(char c)
{
    return c >= '0' && c <= '9';
}
constexpr bool IsSpace(char c)
{
    return c == ' ' || (c >= '\t' && c <= '\r');
}

// At the start of a style these name a family of its own. Sorted.
constexpr std::string_view WidthWordTable[] = {"Alternate", "Compressed", "Condensed", "Expert",
                                               "Narrow",    "Script",     "Titling"};

// With the family "Sample", the style "CondensedBold" or "Condensed-Bold" gives "Sample Condensed"
// and "Bold"; "Condensed" alone leaves "Regular", so that the style isn't empty. In a family
// without a dash the word is gone before ReadStyle and no longer counts towards isCondensed or the
// key.
void MoveWidthWord(FontNames& names)
{
    std::string& style = names.style;
    for (const std::string_view word : WidthWordTable) {
        if (!style.starts_with(word))
            continue;
        const std::size_t dash = style.find('-');
        style.erase(0, dash != std::string::npos ? dash + 1 : word.size());
        if (style.starts_with(' '))
            style.erase(0, 1);
        if (style.empty())
            style = "Regular";
        names.family.append(" ").append(word);
        return;
    }
}

// --- The family

void SeparatePrefix(std::string& family)
{
    // SeparateWords breaks a name between a small letter and a capital, so it would leave
    // "VAGRounded" in one piece; this makes it "VAG Rounded".
    const bool hasPrefix = family.starts_with("VAG") || family.starts_with("ITC");
    if (hasPrefix && family.size() > 3 && family[3] != ' ')
        family.insert(3, " ");
}

void SeparateFinalCapitals(std::string& family)
{
    const std::size_t length = family.size();
    if (length > 2 && IsUpper(family[length - 1]) && IsUpper(family[length - 2]) && family[length - 3] != ' ')
        family.insert(length - 2, " ");
}

struct Abbreviation {
    std::string_view text;
    char unlessBefore; // the letter with which the word is there in full
    std::string_view word;
};

constexpr Abbreviation kFamilyAbbreviations[] = {
    {"It", 'a', "Italic"}, {"Ep", '\0', "Expert"},   {"Exp", 'e', "Expert"},
    {"Sw", 'a', "Swash"},  {"Or", 'n', "Ornaments"}, {"SC", '\0', "Small Caps"},
};

// Gives the first entry that the text starts with, or null. "It" followed by 'a' is taken for a
// word already written out, which would otherwise become "Italicalic"; an unlessBefore of zero
// turns that test off.
const Abbreviation* FindAbbreviation(std::string_view text)
{
    for (const Abbreviation& a : kFamilyAbbreviations) {
        const bool isInFull = a.unlessBefore && text.size() > a.text.size() && text[a.text.size()] == a.unlessBefore;
        if (text.starts_with(a.text) && !isInFull)
            return &a;
    }
    return nullptr;
}

// Behind the mark of multiple masters.
void ExpandMultipleMaster(std::string& family)
{
    constexpr std::string_view kMark = "MM";
    std::size_t at = family.find(kMark);
    if (at == std::string::npos)
        return;
    // The blank pushes the mark one place on, and the position follows: in "SampleMM-It" the mark
    // moves from 6 to 7 and reading starts at 9. The rest becomes "-Italic", from which
    // SplitAtDash takes the style.
    if (at > 0 && family[at - 1] != ' ')
        family.insert(at++, " ");
    at += kMark.size();

    std::string expanded = family.substr(0, at);
    while (at < family.size()) {
        const Abbreviation* const known = FindAbbreviation(std::string_view(family).substr(at));
        if (known)
            expanded += known->word;
        else
            expanded += family[at];
        at += known ? known->text.size() : 1;
    }
    family = expanded;
}

// A style found here replaces the one that came with the font. "Sample-Light-RKSJ-H" yields
// "Sample" and "Light"; without "-RKS" the search gives npos, and the minimum keeps the full
// length.
void SplitAtDash(FontNames& names)
{
    const std::size_t dash = names.family.find('-');
    if (dash == std::string::npos)
        return;
    names.style = names.family.substr(dash + 1);
    names.style.resize(std::min(names.style.find("-RKS"), names.style.size()));
    names.family.resize(dash);
}

void SeparateWords(std::string& family)
{
    // After an insertion the blank stands at i, so the next turn finds a blank before the capital
    // and doesn't split again.
    for (std::size_t i = 1; i < family.size(); i++)
        if (IsLower(family[i - 1]) && IsUpper(family[i]))
            family.insert(i, " ");
}

// Abbreviations are expanded before the split because they may stand behind the dash; words are
// separated after it, so that the style is left alone.
void FixFamilyName(FontNames& names)
{
    SeparatePrefix(names.family);
    if (names.isMultipleMaster)
        ExpandMultipleMaster(names.family);
    else
        SeparateFinalCapitals(names.family);
    SplitAtDash(names);
    SeparateWords(names.family);
}

// --- The style

struct CodeWord {
    std::string_view code;
    std::string_view word;
};

constexpr CodeWord kInstanceCodes[] = {
    {"BD", "Bold"},   {"BK", "Book"},  {"BL", "Black"},  {"CM", "Compr"},  {"CN", "Cond"},   {"CT", "Compct"},
    {"DM", "Demi"},   {"DS", "Displ"}, {"EX", "Ext"},    {"HV", "Heavy"},  {"IN", "Inline"}, {"LT", "Light"},
    {"MD", "Med"},    {"ND", "Nord"},  {"NO", "Norm"},   {"NR", "Narrow"}, {"OP", "OpSize"}, {"OU", "Outln"},
    {"PO", "Poster"}, {"RG", "Reg"},   {"SB", "SemBld"}, {"SC", "SemCnd"}, {"SE", "SemExt"}, {"SH", "Shaded"},
    {"SU", "Super"},  {"TH", "Thin"},  {"TX", "Text"},   {"UL", "Ultra"},  {"XB", "xBlk"},   {"XC", "xCond"},
    {"XE", "xExt"},   {"XL", "xLig"},  {"wd", "wd"},     {"wt", "wt"},
};

// "345RG600NO" becomes "345Reg600Norm". What matches no code, such as a single character left at
// the end, is copied as it is.
void ExpandInstanceStyle(std::string& style)
{
    std::string expanded;
    for (std::size_t at = 0; at < style.size();) {
        const auto known = [&] {
            const std::string_view code = std::string_view(style).substr(at, 2);
            return std::find_if(std::begin(kInstanceCodes), std::end(kInstanceCodes),
                                [&](const CodeWord& entry) { return entry.code == code; });
        }();
        if (known != std::end(kInstanceCodes)) {
            expanded += known->word;
            at += 2;
        } else {
            expanded += style[at++];
        }
    }
    style = expanded;
}

void FixStyleName(FontNames& names)
{
    for (char& c : names.style)
        if (c == '_' || c == '-')
            c = ' ';
    if (names.isMultipleMaster)
        ExpandInstanceStyle(names.style);
}

// --- The key of the style

// The first four characters of a word, padded with blanks. By these the words of a style are told apart.
using StyleWord = std::string;
constexpr std::size_t kStyleWord = 4;

StyleWord Padded(std::string_view text)
{
    StyleWord word(text.substr(0, kStyleWord));
    word.resize(kStyleWord, ' ');
    return word;
}

// Reads the words of a style from left to right; those of instances may start with a small letter.
class StyleReader {
public:
    StyleReader(const std::string& style, bool isInstance) : text(style), isInstance(isInstance) {}

    StyleWord NextStyleWord(); // empty at the end

private:
    // Past the end this gives zero, which is neither a digit nor a capital, so looking ahead needs
    // no check of its own.
    char At(std::size_t i) const { return i < text.size() ? text[i] : '\0'; }
    StyleWord ReadNumber();
    StyleWord ReadInstanceWord();
    StyleWord ReadWord();

    std::string_view text;
    bool isInstance;
    std::size_t at = 0;
};

// A number counts where the reader already stands on a digit, as at the start of an instance's
// name; the loop passes over other digits. Instance words are tried before ReadWord, which would
// cut "SemBld" to "Sem" at its second capital and miss the x of "xBlk".
StyleWord StyleReader::NextStyleWord()
{
    if (isInstance && IsDigit(At(at)))
        return ReadNumber();
    for (; at < text.size(); at++) {
        const StyleWord word = isInstance ? ReadInstanceWord() : StyleWord();
        if (!word.empty())
            return word;
        if (IsUpper(text[at]))
            return ReadWord();
    }
    return {};
}

StyleWord StyleReader::ReadNumber()
{
    const StyleWord word = Padded(text.substr(at));
    while (IsDigit(At(at)))
        at++;
    return word;
}

StyleWord StyleReader::ReadInstanceWord()
{
    const std::string_view next = text.substr(at, kStyleWord);
    for (const std::string_view axis : {" wt", " wd"})
        if (next.starts_with(axis) && (next.size() == axis.size() || next[axis.size()] == ' ')) {
            at += axis.size();
            return Padded(axis.substr(1));
        }
    for (const std::string_view word : {"OpSi", "xLig", "SemB", "xBlk", "xCon", "SemC", "SemE", "xExt"})
        if (next == word) {
            at += kStyleWord;
            return StyleWord(word);
        }
    return {};
}

// A word starts with a capital; a second one right behind it belongs to it.
StyleWord StyleReader::ReadWord()
{
    std::size_t length = 1;
    while (length < kStyleWord && At(at + length) && !IsDigit(At(at + length)) &&
           (length == 1 || !IsUpper(At(at + length))))
        length++;
    const StyleWord word = Padded(text.substr(at, length));
    // Both capitals of a pair such as "EB" are passed, or the second would be read as a word of
    // its own. Then an instance's word ends at a blank, another one at the next capital or digit:
    // "BoldItalic" gives "Bold" and "Ital".
    at += IsUpper(At(at + 1)) ? 2 : 1;
    while (at < text.size() && (isInstance ? !IsSpace(text[at]) : !IsUpper(text[at]) && !IsDigit(text[at])))
        at++;
    return word;
}

enum StyleTrait { kItalic = 1, kCondensed = 2, kExtended = 4, kUltra = 8 };

struct StyleEffect {
    std::string_view word;
    int weight; // 0 leaves it
    int traits;
};

// Entries with two zeros change nothing, but keep a word such as "Roman" from being marked as
// unknown.
constexpr StyleEffect kStyleEffects[] = {
    {"Bl  ", 95, 0},         {"Blac", 95, 0},         {"Book", 50, 0},         {"Comp", 0, kCondensed},
    {"Cond", 0, kCondensed}, {"Narr", 0, kCondensed}, {"xCon", 0, kCondensed}, {"Demi", 70, 0},
    {"Sb  ", 70, 0},         {"Semb", 70, 0},         {"SemB", 70, 0},         {"Semi", 70, 0},
    {"EB  ", 75, kExtended}, {"Extr", 0, kExtended},  {"Heav", 85, 0},         {"Post", 85, 0},
    {"It  ", 0, kItalic},    {"Ital", 0, kItalic},    {"Kurs", 0, kItalic},    {"Obli", 0, kItalic},
    {"Slan", 0, kItalic},    {"Ligh", 45, 0},         {"Med ", 65, 0},         {"Medi", 65, 0},
    {"Nord", 105, 0},        {"Thin", 35, 0},         {"UB  ", 95, kUltra},    {"Ultr", 0, kUltra},
    {"xBlk", 95, kExtended}, {"xLig", 45, kExtended}, {"Hair", 20, 0},         {"Regu", 0, 0},
    {"Roma", 0, 0},          {"Norm", 0, 0},
};

// The weight that an instance's number stands for.
int WeightOfNumber(const StyleWord& number)
{
    // At most four digits arrive here. 345 gives 34 + 21 = 55, which is kRegularKey, and 700 gives
    // 91.
    int value = 0;
    for (std::size_t i = 0; i < number.size() && IsDigit(number[i]); i++)
        value = 10 * value + (number[i] - '0');
    return value / 10 + 21;
}

// Extended and ultra push the key away from regular: "ExtraLight" goes from 45 to 30, "ExtraBold"
// from 75 to 90. Italic is added first, which is why the larger step for a regular ultra allows
// for 56 as well as 55.
int ApplyTraits(int key, int traits)
{
    if (traits & kItalic)
        key += 1;
    if (traits & kCondensed)
        key += 2;
    if (traits & kExtended)
        key += key < kRegularKey ? -15 : 15;
    if (traits & kUltra)
        key += key < kRegularKey ? -20 : key <= kRegularKey + 1 ? 35 : 20;
    return key;
}

void ReadStyle(FontNames& names)
{
    int weight = kRegularKey;
    int traits = 0;
    StyleWord number;
    StyleReader reader(names.style, names.isMultipleMaster);
    for (StyleWord word = reader.NextStyleWord(); !word.empty(); word = reader.NextStyleWord()) {
        const bool isWeightAxis = word == "Weig" || word == "Wt  " || word == "wt  ";
        if (names.isMultipleMaster && IsDigit(word[0])) {
            number = word;
        } else if (isWeightAxis && !number.empty()) {
            weight = WeightOfNumber(number);
        } else if (word == "Bd  " || word == "Bold") {
            if (weight == kRegularKey) // it only strengthens what other words say
                weight = 75;
        } else if (const auto effect = std::ranges::find(kStyleEffects, word, &StyleEffect::word);
                   effect != std::end(kStyleEffects)) {
            // The last word with a weight wins, while traits add up.
            weight = effect->weight ? effect->weight : weight;
            traits |= effect->traits;
        } else {
            names.hasUnknownWord = true;
        }
    }
    names.sortKey = static_cast<int16_t>(ApplyTraits(weight, traits));
    names.isItalic = traits & kItalic;
    names.isCondensed = traits & kCondensed;
}

} // namespace

bool ParseFontNames(FontNames& names)
{
    if (names.family.empty() || names.style.empty())
        return false;
    MoveWidthWord(names);
    FixFamilyName(names);
    FixStyleName(names);
    ReadStyle(names);
    // The names are cut after the style is read, so that words beyond the limit still count in the
    // key.
    for (std::string* name : {&names.family, &names.style})
        name->resize(std::min(name->size(), kLongestFontName));
    // A family of "-Bold" has nothing left before its dash, and "Sample-" leaves no style. The
    // names have been changed even when this is false.
    return !names.family.empty() && !names.style.empty();
}
