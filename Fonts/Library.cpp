#include "Fonts/FontLibraryLock.h"
#include "Fonts/SBFont.h"
#include "Fonts/Server/GlyphCache.h"
#include "Platform/Gdi/FontFiles.h"

#include <algorithm>
#include <filesystem>
#include <list>
#include <map>
#include <unordered_set>
#include <utility>

struct SBFontGroup {
    std::string name;
    std::vector<SBFont*> fonts;
};

// Its groups are made when they are first asked for, and hold the fonts that it sees.
struct SBFontContext {
    std::map<std::string, std::vector<SBFontGroup>> groupsByKey;
};

namespace {

struct Library {
    FontFaces fonts;
    std::list<SBFontContext> contexts;
    SBFontContext noContext;
    std::unordered_set<std::string> atoms;
};

int32_t startCount = 0;
Library* library = nullptr;

std::vector<SBFontGroup> MakeGroups(const SBFontContext* context, const char* key)
{
    std::map<std::string, std::vector<SBFont*>> byValue;
    for (const auto& font : library->fonts) {
        std::string value(SBGetValDataLength(font.get(), key), '\0');
        if ((!font->context || font->context == context) && SBGetVal(font.get(), key, value.data(), value.size()))
            byValue[value.c_str()].push_back(font.get());
    }
    std::vector<SBFontGroup> groups;
    for (auto& [name, fonts] : byValue)
        groups.push_back({name, std::move(fonts)});
    return groups;
}

std::vector<SBFontGroup>& GroupsOf(SBFontContext* context, const char* key)
{
    const auto [groups, isNew] = (context ? context : &library->noContext)->groupsByKey.try_emplace(key);
    if (isNew)
        groups->second = MakeGroups(context, key);
    return groups->second;
}

} // namespace

// The library takes its memory from the heap: what it keeps must outlive any operation of its client.
bool SBInit(const PVXMemRecord*, bool scan)
{
    const FontLibraryLock lock;
    if (startCount++ > 0)
        return true;
    library = new Library;
    if (scan) {
        for (const std::string& path : InstalledFontFiles())
            OpenFontFile(path, library->fonts);
    }
    return true;
}

void SBCleanup()
{
    const FontLibraryLock lock;
    if (startCount > 0 && --startCount == 0) {
        delete std::exchange(library, nullptr);
        GlyphCache::OfLibrary().Clear();
    }
}

SBFontContext* SBCreateFontContext()
{
    const FontLibraryLock lock;
    return &library->contexts.emplace_back();
}

void SBDeleteFontContext(SBFontContext* context)
{
    const FontLibraryLock lock;
    if (!context)
        return;
    std::erase_if(library->fonts, [&](const auto& font) { return font->context == context; });
    library->contexts.remove_if([&](const SBFontContext& each) { return &each == context; });
}

void SBAddFontsInCurDirectory(SBFontContext* context, int32_t, int32_t)
{
    const FontLibraryLock lock;
    if (!context)
        return;
    std::error_code error;
    std::vector<std::string> paths;
    for (std::filesystem::directory_iterator entry(std::filesystem::current_path(error), error), end;
         !error && entry != end; entry.increment(error))
        paths.push_back(entry->path());
    std::ranges::sort(paths);

    size_t first = library->fonts.size();
    for (const std::string& path : paths)
        OpenFontFile(path, library->fonts);
    for (; first < library->fonts.size(); ++first)
        library->fonts[first]->context = context;
    context->groupsByKey.clear();
}

int32_t SBGetNumFontGroups(SBFontContext* context, const char* key)
{
    const FontLibraryLock lock;
    return GroupsOf(context, key).size();
}

SBFontGroup* SBGetIndexedFontGroup(SBFontContext* context, const char* key, int32_t index, const char** name)
{
    const FontLibraryLock lock;
    std::vector<SBFontGroup>& groups = GroupsOf(context, key);
    SBFontGroup* const group = index >= 0 && index < std::ssize(groups) ? &groups[index] : nullptr;
    if (name)
        *name = group ? group->name.c_str() : nullptr;
    return group;
}

int32_t SBGetNumFontsInGroup(SBFontContext*, SBFontGroup* group)
{
    const FontLibraryLock lock;
    return group ? group->fonts.size() : 0;
}

SBFont* SBGetIndexedFont(SBFontContext* context, SBFontGroup* group, int32_t index)
{
    const FontLibraryLock lock;
    return index >= 0 && index < SBGetNumFontsInGroup(context, group) ? group->fonts[index] : nullptr;
}

const char* SBMakeStringAtom(const char* text)
{
    const FontLibraryLock lock;
    return text && library ? library->atoms.emplace(text).first->c_str() : nullptr;
}
