/*
 * Keeps the fonts and the font library's context, and looks fonts up by face, by name or by
 * nearness of style. The lookups walk the list from its start, so the order in which the records
 * were inserted decides between several that fit. The names that FindByName compares are final
 * only after TellNamesApart has gone over the finished list.
 */
#include "App/Art/Text/FontList.h"

#include "App/Art/Text/FontNames.h"
#include "App/System/StringList.h"

#include <algorithm>
#include <cstring>
#include <set>
#include <string_view>
#include <tuple>

// The font library gets its memory through this pair, so a block obtained here has to go back
// through FontListFree.
static void* FontListAlloc(uint32_t size, void*)
{
    return MemAllocChecked(size);
}

static void FontListFree(void* block, void*)
{
    MemFree(block);
}

// Only fills in the callbacks; the library is started later by Start, so a list can be destroyed
// without ever having started it.
FontList::FontList() : memoryRecord{FontListAlloc, FontListFree, nullptr}
{
}

FontList::~FontList()
{
    records.DeleteAll(); // while the library that they come from is there
    if (!isStarted)
        return;
    // The reverse of the order in Start: the context goes before the library that made it.
    SBDeleteFontContext(context);
    SBCleanup();
}

// --- A font of the list

const FontRecord* FontList::FindRecord(const TextFont& font) const
{
    for (const FontRecord* record : records)
        if (record->font.IsSameFaceAs(font))
            return record;
    return nullptr;
}

int32_t FontList::PackedIdOf(const TextFont& font) const
{
    // 0 stands for a font that is not in the list, but also for a record that was given no id.
    const FontRecord* const record = FindRecord(font);
    return record ? record->packedId : 0;
}

const char* FontList::AltNameOf(const TextFont& font) const
{
    // The text belongs to the font library and must not be freed or kept beyond the life of the
    // list.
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
    // At most one suffix is taken off. "Abc-90ms-RKSJ-H" becomes "Abc"; if "-RKSJ-H" were tried
    // first, "Abc-90ms" would be left.
    for (const std::string_view suffix : CMapSuffixTable)
        if (name.ends_with(suffix)) {
            name.resize(name.size() - suffix.size());
            return;
        }
}

std::string_view FamilyOf(const FontRecord& record, FontNaming naming)
{
    // The names shown must not be null here, which AddFont sees to. Callers pass data() on as a C
    // string, so the view has to reach to the terminating zero.
    return naming == kNamesShown ? record.displayFamily : record.font.GetFamily();
}

std::string_view StyleOf(const FontRecord& record, FontNaming naming)
{
    return naming == kNamesShown ? record.displayStyle : record.font.GetStyle();
}

// What files call a face whose PostScript name another one has taken. Elsewhere it may be the only one.
std::string NameBesideAnother(const TextFont& font)
{
    // PostScript name "Foo", family "Foo Sans" and style "Bold" are joined to "Foo_Foo SansBold"
    // before NameForFiles goes over them.
    return NameForFiles(std::string(font.GetPostScriptName()) + '_' + font.GetFamily() + font.GetStyle());
}

} // namespace

// Once a Japanese font has been met, the shortened name counts for those behind it too.
bool FontList::FindByName(const char* name, TextFont& out, FontNaming naming) const
{
    std::string wanted(name, strnlen(name, kLongestName));
    // Brings the name into the form in which names for files are made, or the comparisons below
    // would miss.
    if (naming == kNamesOfFont)
        wanted = NameForFiles(wanted);
    std::string shortened = wanted;
    const auto isNamed = [&](const FontRecord* record) {
        if (record->font.IsJapanese())
            StripCMapSuffix(shortened);
        const std::string_view known = naming == kNamesShown ? record->displayFamily : record->font.GetNameInFiles();
        // A font without a name must not answer to an empty one.
        return !known.empty() && (known == wanted || known == shortened);
    };
    // NameBesideAnother joins its parts with an underscore, so a name without one need not be
    // tried in that form. The second pass comes only after the first has failed, so a font that
    // bears the name outright wins.
    const bool mayBeLonger = naming == kNamesOfFont && wanted.find('_') != std::string::npos;
    auto found = std::find_if(records.begin(), records.end(), isNamed);
    if (found == records.end() && mayBeLonger)
        found = std::find_if(records.begin(), records.end(),
                             [&](const FontRecord* record) { return NameBesideAnother(record->font) == wanted; });
    if (found == records.end())
        return false;
    out = (*found)->font;
    return true;
}

void FontList::TellNamesApart()
{
    // The set holds views of the names in the records. They stay good because a record is renamed
    // only when its view was not taken into the set. The first record with a name keeps it.
    std::set<std::string_view> taken;
    for (FontRecord* const record : records)
        if (!taken.insert(record->font.GetNameInFiles()).second)
            record->font.SetNameInFiles(NameBesideAnother(record->font));
}

bool FontList::FindNearestStyle(const char* family, const TextFont& present, TextFont& out) const
{
    const FontRecord* const like = FindRecord(present);
    // A font that is not in the list is treated as regular, upright and of normal width.
    const int key = like ? like->sortKey : kRegularKey;
    const bool isItalic = like && like->isItalic, isCondensed = like && like->isCondensed;
    const auto distance = [=](const FontRecord& record) { // of two that are as close, the more usual one
        // Tuples compare entry by entry, so a later entry matters only when the earlier ones tie.
        // If the present key is one above regular, styles at regular and at two above are both 1
        // away; the fourth entry, 0 against 2, then picks regular.
        return std::tuple(record.isItalic != isItalic, record.isCondensed != isCondensed,
                          std::abs(record.sortKey - key), std::abs(record.sortKey - kRegularKey),
                          record.hasUnknownWord);
    };
    const FontRecord* nearest = nullptr;
    // The strict comparison keeps the earlier of two records that tie in everything.
    for (const FontRecord* record : records)
        if (FamilyOf(*record, kNamesShown) == family && (!nearest || distance(*record) < distance(*nearest)))
            nearest = record;
    if (nearest)
        out = nearest->font;
    return nearest;
}

bool FontList::FindByFamilyStyle(const char* family, const char* style, TextFont& out, FontNaming naming) const
{
    // A null style accepts the first record of the family, whatever its style.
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
