/*
 * Gathers warning lines in a list that lasts as long as the program, until someone takes them.
 * Font names already reported are remembered beside it, and taking the lines forgets them too, so
 * both start afresh together.
 */
#include "App/IO/Import/ReadingWarnings.h"

#include "App/Art/Text/FontList.h"
#include "App/Art/UserInterface.h"
#include "Resources/StringIds.h"

#include <set>
#include <utility>

static std::vector<std::string> warningLines;
static std::set<std::string> reportedFonts;

void ClearReadingWarnings()
{
    TakeReadingWarnings();
}

std::vector<std::string> TakeReadingWarnings()
{
    reportedFonts.clear();
    return std::exchange(warningLines, {});
}

void AddReadingWarning(const char* line)
{
    warningLines.emplace_back(line);
}

// With the name in place of its "%s". False when there is no such text.
static bool AddFontWarning(TextString text, const char* name = "")
{
    constexpr std::string_view kPlace = "%s";
    std::string line = userInterface->LoadUIString(kStringsText, text);
    if (line.empty())
        return false;
    // Only the first place is filled, and a text without one is used as it stands.
    if (const std::size_t place = line.find(kPlace); place != std::string::npos)
        line.replace(place, kPlace.size(), name);
    AddReadingWarning(line.c_str());
    return true;
}

static bool TellOfSubstitute(const TextFont& substitute)
{
    if (!programFonts)
        return AddFontWarning(kFontTextNoFonts) && AddFontWarning(kFontTextNotShown);
    return AddFontWarning(kFontTextSubstitute, substitute.GetPostScriptName() ? substitute.GetPostScriptName() : "");
}

void ReportMissingFont(const char* fontName, const TextFont& substitute)
{
    // The name is remembered even if its text cannot be loaded, so it is not tried again. The
    // blank line that closes the group is added only when all lines before it were.
    if (reportedFonts.insert(fontName).second && AddFontWarning(kFontTextMissing, fontName) &&
        TellOfSubstitute(substitute))
        AddReadingWarning(" ");
}
