/*
 * Chooses the font and size for new text from strings of the user interface, by the system
 * language, and falls back on the first record of the list when no wanted family is there.
 * ChooseStartFont makes sure that there is a record before either of the two choosers runs, since
 * both rely on it.
 */
#include "App/Art/Text/FontList.h"
#include "App/Art/UserInterface.h"
#include "Platform/Kernel/Language.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace {

enum StyleCode { kAnyStyle = 99 };

const char* StyleName(int code)
{
    constexpr const char* kNames[] = {"Regular", "Bold", "Italic", "BoldItalic"};
    // Codes other than 1 to 3 mean the regular style.
    return kNames[code >= 1 && code <= 3 ? code : 0];
}

int ToNumber(const std::string& text)
{
    const long number = std::strtol(text.c_str(), nullptr, 10);
    // Text without a number gives 0, and so does a negative one. The upper limit of 32767 lets
    // callers narrow the result to 16 bits.
    return static_cast<int>(std::clamp<long>(number, 0, std::numeric_limits<int16_t>::max()));
}

// A font that new text may start with: three texts in a row.
struct StartFont {
    // Starting at 16, this reads the strings 16, 17 and 18, so entries that follow each other
    // begin three apart.
    explicit StartFont(int first)
        : family(userInterface->LoadUIString(kStringsFonts, first)),
          size(userInterface->LoadUIString(kStringsFonts, first + 1)),
          style(userInterface->LoadUIString(kStringsFonts, first + 2))
    {
    }

    std::string family;
    std::string size;
    std::string style;
};

} // namespace

bool FontList::SetDefaultFont(int32_t packedId, TextFont& out) const
{
    // No font has been asked for by id, so the output is left alone.
    if (packedId == 0)
        return false;
    // Stays 0 without a default font and then can't equal the id, which is not 0 at this point.
    int32_t defaultId = 0;
    const auto found = std::find_if(records.begin(), records.end(), [](const FontRecord* r) { return r->isDefault; });
    if (found != records.end()) {
        out = (*found)->font;
        defaultId = (*found)->packedId;
    }
    if (defaultId == packedId)
        return true;
    // The answer is false even when a start font was found: it tells that the font is not the one
    // with the id.
    ChooseStartFont(out);
    return false;
}

bool FontList::ChooseStartFont(TextFont& out) const
{
    if (records.IsEmpty())
        return false;
    return SystemLanguage() == "ja" ? ChooseJapaneseFont(out) : ChooseWesternFont(out);
}

bool FontList::ChooseWesternFont(TextFont& out) const
{
    const StartFont wanted(16);
    if (wanted.family.empty())
        return false;
    // With the family or its style missing, the first font of the list is used, but still in the
    // wanted size.
    if (!FindByFamilyStyle(wanted.family.c_str(), StyleName(ToNumber(wanted.style)), out, kNamesOfFont))
        out = records[0]->font;
    if (wanted.size.empty())
        return false;
    out.SetSize(static_cast<int16_t>(ToNumber(wanted.size)));
    return true;
}

bool FontList::ChooseJapaneseFont(TextFont& out) const
{
    int16_t size = 0;
    // Tried in this order until a family is found. An entry with any empty text ends the search
    // with false.
    for (const int first : {19, 22, 25}) {
        const StartFont wanted(first);
        if (wanted.family.empty() || wanted.size.empty() || wanted.style.empty())
            return false;
        size = static_cast<int16_t>(ToNumber(wanted.size));
        const int code = ToNumber(wanted.style);
        // A null style makes FindByFamilyStyle accept any style of the family.
        const char* const style = code == kAnyStyle ? nullptr : StyleName(code);
        if (FindByFamilyStyle(wanted.family.c_str(), style, out, kNamesOfFont)) {
            out.SetSize(size);
            return true;
        }
    }
    // None of the three was found, so the size is that of the last entry.
    out = records[0]->font;
    out.SetSize(size);
    return true;
}
