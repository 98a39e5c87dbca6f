#include "App/Art/Text/FontList.h"

#include "App/System/StringList.h"

#include <cstring>
#include <string_view>

static void* FontListAlloc(uint32_t size, void*)
{
    return MemAllocChecked(size);
}

static void FontListFree(void* block, void*)
{
    MemFree(block);
}

FontList::FontList() : memoryRecord{FontListAlloc, FontListFree, nullptr}
{
}

FontList::~FontList()
{
    records.DeleteAll(); // while the library that they come from is there
    if (!isStarted)
        return;
    SBDeleteFontContext(context);
    SBCleanup();
}

// --- A font of the list

const FontRecord* FontList::FindRecord(const TextFont& font) const
{
    for (const FontRecord* record : records)
        if (record->font.GetPostScriptName() == font.GetPostScriptName())
            return record;
    return nullptr;
}

int32_t FontList::PackedIdOf(const TextFont& font) const
{
    const FontRecord* const record = FindRecord(font);
    return record ? record->packedId : 0;
}

const char* FontList::AltNameOf(const TextFont& font) const
{
    const FontRecord* const record = FindRecord(font);
    return record ? record->displayFamily : nullptr;
}

const char* FontList::StyleNameOf(const TextFont& font) const
{
    const FontRecord* const record = FindRecord(font);
    return record ? record->displayStyle : nullptr;
}

// --- Finding by name

namespace {

constexpr std::size_t kLongestName = 255;

// Character maps that documents append to the names of Japanese fonts. The first that fits is the longest.
constexpr std::string_view CMapSuffixTable[] = {
    "-83pv-RKSJ-H", "-90pv-RKSJ-H", "-90ms-RKSJ-H", "-90ms-RKSJ-V", "-Ext-RKSJ-H",
    "-Ext-RKSJ-V",  "-Add-RKSJ-H",  "-Add-RKSJ-V",  "-RKSJ-H",      "-RKSJ-V",
};

void StripCMapSuffix(std::string& name)
{
    for (const std::string_view suffix : CMapSuffixTable)
        if (name.ends_with(suffix)) {
            name.resize(name.size() - suffix.size());
            return;
        }
}

std::string_view FamilyOf(const FontRecord& record, FontNaming naming)
{
    return naming == kNamesShown ? record.displayFamily : record.font.GetFamily();
}

std::string_view StyleOf(const FontRecord& record, FontNaming naming)
{
    return naming == kNamesShown ? record.displayStyle : record.font.GetStyle();
}

} // namespace

// Once a Japanese font has been met, the shortened name counts for those behind it too.
bool FontList::FindByName(const char* name, TextFont& out, FontNaming naming) const
{
    std::string shortened(name, strnlen(name, kLongestName));
    for (const FontRecord* record : records) {
        if (record->font.IsJapanese())
            StripCMapSuffix(shortened);
        const std::string_view known = naming == kNamesShown ? record->displayFamily : record->font.GetPostScriptName();
        if (known == name || known == shortened) {
            out = record->font;
            return true;
        }
    }
    return false;
}

bool FontList::FindByFamilyStyle(const char* family, const char* style, TextFont& out, FontNaming naming) const
{
    for (const FontRecord* record : records)
        if (FamilyOf(*record, naming) == family && (!style || StyleOf(*record, naming) == style)) {
            out = record->font;
            return true;
        }
    return false;
}

bool FontList::CollectFamilyNames(StringList& names, FontNaming naming) const
{
    for (const FontRecord* record : records)
        if (names.AddUnique(FamilyOf(*record, naming).data()))
            return false;
    return true;
}

bool FontList::CollectStyleNames(const char* family, StringList& names, FontNaming naming) const
{
    for (const FontRecord* record : records)
        if (FamilyOf(*record, naming) == family && names.Add(StyleOf(*record, naming).data()))
            return false;
    return true;
}
