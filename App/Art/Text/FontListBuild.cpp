/*
 * Builds the font list: it starts the font library, walks its groups and their fonts, and adds one
 * record for each ordinary font or each design of a multiple-master font. AddFont reads and parses
 * the names, and Insert puts the record in its sorted place or drops it as a duplicate. Down the
 * whole chain false means that memory ran out and makes Build give up, while a font that can't be
 * offered is skipped with true. Names for files are told apart at the end, when the order is
 * settled.
 */
#include "App/Art/Text/FontList.h"
#include "App/Art/Text/FontNames.h"
#include "App/Art/Text/FontValue.h"
#include "App/Art/UserInterface.h"
#include "Platform/Kernel/Files/Directory.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr const char* kByFamily = "familyname";
constexpr std::size_t kLongestPostScriptName = 127;
constexpr int32_t kTechnologyToTry = 3; // fonts that may turn out to have no outlines
constexpr int32_t kPreferredTechnology = 0;

std::string ReadName(SBFont* font, const char* key, std::size_t longest)
{
    return ReadFontText(font, key).substr(0, longest);
}

// Asks the library for the outlines of four glyphs with zeroed entries. Only whether it hands out
// an iterator matters, so the iterator is deleted at once.
bool HasOutlines(SBFont* font)
{
    constexpr Fixed kTrialSize = 48 * kFixedOne;
    constexpr Fixed kMatrix[] = {kTrialSize, 0, 0, -kTrialSize};
    const SBGlyph glyphs[4] = {};
    SBOutlineIter* const segments = SBCreateOutlineIter(font, kMatrix, nullptr, glyphs, 4, 0);
    if (segments)
        SBDeleteOutlineIter(segments);
    return segments;
}

// The code of an axis in the names of instances; empty for axes without one.
std::string_view AxisCode(const std::string& axis)
{
    return axis == "Weight"        ? "wt"
           : axis == "Width"       ? "wd"
           : axis == "OpticalSize" ? "op"
           : axis == "Serif"       ? "sr"
                                   : "";
}

bool IsLetter(char c)
{
    return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
}

// '215 LT 600 NO' becomes '215_wt_600_wd': where the name says what a value makes, its code says on which axis.
std::string CodedInstanceName(std::string name, const std::vector<std::string>& axes)
{
    std::replace(name.begin(), name.end(), ' ', '_');
    auto place = name.begin();
    for (const std::string& axis : axes) {
        place = std::find_if(place, name.end(), IsLetter);
        // Also ends the loop when no letter is left. A code needs room for two characters, and the
        // name must not grow, or the iterators would become invalid.
        if (name.end() - place < 2)
            break;
        const std::string_view code = AxisCode(axis);
        // Codes have two letters or none. For an axis without a code the letters stay as they are,
        // but are still passed over, so that the next axis gets the next pair.
        std::copy(code.begin(), code.end(), place);
        place += 2;
    }
    return name;
}

bool HasHighBitChar(const std::string& text)
{
    return std::any_of(text.begin(), text.end(), [](char c) { return c & 0x80; });
}

int CompareIgnoringCase(const char* a, const char* b)
{
    // Only ASCII letters are folded. The unsigned type makes bytes above 127 sort behind ASCII,
    // whatever the sign of char.
    const auto upper = [](char c) { return static_cast<uint8_t>(c >= 'a' && c <= 'z' ? c - 'a' + 'A' : c); };
    // Needs no test for the end of b, since its zero differs from any character of a that is still
    // to come. "abc" against "ABD" stops at the third letter and gives -1.
    while (*a && upper(*a) == upper(*b)) {
        a++;
        b++;
    }
    return upper(*a) - upper(*b);
}

// The values of the installed instances, one instance behind another.
std::vector<int32_t> ReadInstances(SBFont* font)
{
    const std::string value = ReadFontValue(font, "installedmminstances");
    std::vector<int32_t> numbers(value.size() / sizeof(int32_t));
    if (numbers.empty())
        return numbers;
    // The value arrives as bytes in a string, which need not be aligned for 32-bit numbers, so
    // they are copied out.
    std::memcpy(numbers.data(), value.data(), numbers.size() * sizeof(int32_t));
    // The first number tells how many follow, but no more are taken than were read: with 5 numbers
    // in all and a count of 6, it becomes 4.
    const int32_t count = std::clamp(numbers[0], 0, static_cast<int32_t>(numbers.size()) - 1);
    return {numbers.begin() + 1, numbers.begin() + 1 + count};
}

} // namespace

// A design of a multiple-master font.
struct FontList::Design {
    // The axes and the values are borrowed from vectors in AddFontWithInstances, so a design must
    // not outlive that call.
    const std::vector<std::string>& axes;
    int32_t axisCount;
    const int32_t* values; // null: the base design
    std::string name;
};

FontList* FontList::Build()
{
    std::unique_ptr<FontList> list(new FontList);
    if (!list)
        return nullptr;
    userInterface->SplashStage(kStartStageFonts, nullptr);
    // Whenever null is returned, the destructor of the list deletes the records and shuts down
    // whatever had been started.
    if (!list->Start())
        return nullptr;
    const int32_t groupCount = SBGetNumFontGroups(list->context, kByFamily);
    for (int32_t i = 0; i < groupCount; i++) {
        const char* name = nullptr;
        SBFontGroup* const group = SBGetIndexedFontGroup(list->context, kByFamily, i, &name);
        if (group && !list->AddGroup(group))
            return nullptr;
    }
    // Waits for the last group, because a later font can still be inserted before an earlier one,
    // and the first in the list is the one that keeps its name.
    list->TellNamesApart();
    return list->records.IsEmpty() ? nullptr : list.release();
}

bool FontList::Start()
{
    // Recorded at once, so that the destructor shuts the library down even if no context can be
    // made.
    isStarted = SBInit(&memoryRecord, true);
    context = isStarted ? SBCreateFontContext() : nullptr;
    if (!context)
        return false;
    const std::string home = CurrentDirectory();
    const std::string folder = home + "/Fonts"; // the program's own fonts; there need not be any
    // The library reads from the current directory, so the program moves there and back. It
    // doesn't go without knowing the way home.
    if (!home.empty() && IsDirectory(folder) && SetCurrentDirectory(folder)) {
        SBAddFontsInCurDirectory(context, 1000, 1);
        SetCurrentDirectory(home);
    }
    return true;
}

bool FontList::AddGroup(SBFontGroup* group)
{
    const int32_t count = SBGetNumFontsInGroup(context, group);
    for (int32_t i = 0; i < count; i++) {
        SBFont* const font = SBGetIndexedFont(context, group, i);
        if (font && !AddFontWithInstances(font))
            return false;
    }
    return true;
}

bool FontList::AddFontWithInstances(SBFont* font)
{
    if (ReadFontNumber(font, "technology") == kTechnologyToTry && !HasOutlines(font))
        return true;
    const int32_t axisCount = ReadFontNumber(font, "numdesignaxes");
    // Without axes or installed instances it is treated as an ordinary font with a single record.
    if (axisCount < 1 || SBGetValDataLength(font, "installedmminstances") < 1)
        return AddFont(font, nullptr);

    const std::vector<int32_t> instances = ReadInstances(font);
    const std::vector<std::string> axes = ReadFontTexts(font, "designaxes");
    // The instances could not be named without these texts, so the font is passed over altogether.
    if (axes.empty() || SBGetValDataLength(font, "installedmminstancenames") < 1)
        return true;
    const Design base{axes, axisCount, nullptr, "Regular"};
    if (!AddFont(font, &base))
        return false;
    // A design vector can't hold the values of so many axes, so only the base design is offered.
    if (axisCount > SBDesignVector::kMostAxes)
        return true;
    const std::vector<std::string> names = ReadFontTexts(font, "installedmminstancenames");
    // Takes only instances that have all their values and a name. With 7 values, 2 axes and 4
    // names there are min(3, 4) = 3, whose values start at 4, 2 and 0. The division is sound
    // because axisCount is at least 1 here.
    for (std::size_t i = std::min(instances.size() / axisCount, names.size()); i-- > 0;) {
        const Design instance{axes, axisCount, &instances[i * axisCount], names[i]};
        if (!AddFont(font, &instance))
            return false;
    }
    return true;
}

bool FontList::AddFont(SBFont* font, const Design* design)
{
    std::string postScriptName = ReadName(font, "fontname", kLongestPostScriptName);
    std::string family = ReadName(font, "familyname", kLongestFontName);
    std::string style = ReadName(font, "stylename", kLongestFontName);
    if (HasHighBitChar(family))
        family = postScriptName;
    // Put together before an empty style is replaced, or a family "Foo" without a style would be
    // called "Foo Regular".
    const std::string fullName = style.empty() ? family : family + " " + style;
    if (style.empty())
        style = "Regular";
    userInterface->SplashStage(kStartStageFont, fullName.c_str());
    // A design moves the font's style into the family and takes its own name as the style. "Foo"
    // with the instance "215 LT 600 NO" on the axes Weight and Width gets the PostScript name
    // "Foo_215_wt_600_wd"; the base design keeps the plain one.
    if (design) {
        family = fullName;
        style = design->name;
        if (design->values)
            postScriptName += "_" + CodedInstanceName(design->name, design->axes);
    }
    FontNames shown{family, style, design != nullptr};
    if (postScriptName.empty() || !ParseFontNames(shown))
        return true;

    std::unique_ptr<FontRecord> record(new FontRecord);
    // The record stores these pointers and not copies, which is why the destructor of the list
    // deletes the records before it ends the library.
    const char* const atoms[] = {SBMakeStringAtom(postScriptName.c_str()), SBMakeStringAtom(family.c_str()),
                                 SBMakeStringAtom(style.c_str()), SBMakeStringAtom(shown.family.c_str()),
                                 SBMakeStringAtom(shown.style.c_str())};
    if (!record || std::find(std::begin(atoms), std::end(atoms), nullptr) != std::end(atoms))
        return false;
    record->font = TextFont::TextFontFrom(font, atoms[0], atoms[1], atoms[2]);
    if (design)
        record->font.SetMatrix(design->axisCount, design->values);
    record->displayFamily = atoms[3];
    record->displayStyle = atoms[4];
    record->isMultipleMaster = shown.isMultipleMaster;
    record->sortKey = shown.sortKey;
    record->isItalic = shown.isItalic;
    record->isCondensed = shown.isCondensed;
    record->hasUnknownWord = shown.hasUnknownWord;
    return Insert(std::move(record));
}

// Of two fonts that would look the same in the list, the first stays, unless only the second has the preferred
// technology.
bool FontList::Insert(std::unique_ptr<FontRecord> record)
{
    // The list stays sorted by family without regard to case, then by sort key. A record whose key
    // equals that of a listed one goes behind it: among the keys 3 and 5 a new 4 lands at index 1
    // and a new 5 at index 2.
    for (int32_t i = 0; i < records.Count(); i++) {
        FontRecord& listed = *records[i];
        const int order = CompareIgnoringCase(record->displayFamily, listed.displayFamily);
        if (order == 0 && std::strcmp(record->displayStyle, listed.displayStyle) == 0) {
            if (listed.font.GetTechnology() != kPreferredTechnology &&
                record->font.GetTechnology() == kPreferredTechnology) {
                // The new record takes over the slot, so the order needs no change. The reference
                // still means the old record, which no longer has an owner and is deleted here.
                records[i] = record.release();
                delete &listed;
            }
            // A record that was not taken is deleted with its unique_ptr. The answer is still
            // true, as a duplicate is no failure.
            return true;
        }
        if (order < 0 || (order == 0 && record->sortKey < listed.sortKey))
            return InsertAt(i, std::move(record));
    }
    return InsertAt(records.Count(), std::move(record));
}

bool FontList::InsertAt(int32_t index, std::unique_ptr<FontRecord> record)
{
    // Insertion happens behind the cursor, so index 0 needs the cursor at -1, before the first
    // record.
    records.SetCursor(index - 1);
    if (records.InsertAfterCursor(record.get()))
        return false;
    // Ownership is given up only once the list has the record; after a failure the unique_ptr
    // still deletes it.
    record.release();
    return true;
}
