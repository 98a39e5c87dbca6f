/*
 * Keeps the one library that all clients share: its fonts, its contexts, the groups made from them
 * and the string atoms. SBInit and SBCleanup count their calls, and the first and last of these
 * make and delete it, so contexts and groups may be used only in between. A query goes through
 * GroupsOf, which sorts the visible fonts by a value once and keeps the result in the context.
 * Groups point to fonts without owning them, so whatever changes the set of fonts has to deal with
 * the groups that show it.
 */
#include "Fonts/FontLibraryLock.h"
#include "Fonts/FontListFile.h"
#include "Fonts/FontTrap.h"
#include "Fonts/SBFont.h"
#include "Fonts/Server/GlyphCache.h"
#include "Platform/Gdi/Text/FontFiles.h"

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
    std::map<std::string, std::vector<SBFontGroup>, std::less<>> groupsByKey;
};

namespace {

struct Library {
    FontFaces fonts;
    // A list, because clients hold pointers to its elements, which must not move when another
    // context is added.
    std::list<SBFontContext> contexts;
    SBFontContext noContext;
    std::unordered_set<std::string> atoms;
};

int32_t startCount = 0;
Library* library = nullptr;

// A font without the value is left out. The value is cut at its first zero byte, so the five bytes
// of "Bold" with its closing zero give the name "Bold". The map puts the groups in the order of
// their names.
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

// None without memory.
std::span<SBFontGroup> GroupsOf(SBFontContext* context, const char* key)
{
    auto& known = (context ? context : &library->noContext)->groupsByKey;
    auto groups = known.find(key);
    // An entry is added only once its groups are complete, so after a failure the next call tries
    // again.
    if (groups == known.end() && Trapped([&] { groups = known.emplace(key, MakeGroups(context, key)).first; }))
        return {};
    return groups->second;
}

std::vector<std::string> FilesOfCurrentDirectory()
{
    std::error_code error;
    std::vector<std::string> paths;
    for (std::filesystem::directory_iterator entry(std::filesystem::current_path(error), error), end;
         !error && entry != end; entry.increment(error))
        paths.push_back(entry->path());
    // Directories are listed in no particular order; sorting gives the fonts the same order each
    // time.
    std::ranges::sort(paths);
    return paths;
}

void OpenFontFiles(const std::vector<std::string>& paths, FontFaces& faces)
{
    for (const std::string& path : paths)
        OpenFontFile(path, faces);
}

} // namespace

// The library takes its memory from the heap: what it keeps must outlive any operation of its client.
bool SBInit(const PVXMemRecord*, bool scan)
{
    const FontLibraryLock lock;
    const auto start = [&] {
        auto made = std::make_unique<Library>();
        if (scan)
            ListFonts(InstalledFontFiles(), made->fonts);
        // Published only when it is filled: a failed start leaves `library` null and the count at
        // 0, and a later SBInit can try again.
        library = made.release();
    };
    if (startCount == 0 && Trapped(start))
        return false;
    ++startCount;
    return true;
}

void SBCleanup()
{
    const FontLibraryLock lock;
    if (startCount > 0 && --startCount == 0) {
        delete std::exchange(library, nullptr);
        // Images are found by a font's serial number, not its address, so they can be dropped
        // after the fonts.
        GlyphCache::OfLibrary().Clear();
    }
}

SBFontContext* SBCreateFontContext()
{
    const FontLibraryLock lock;
    return Trapped([] { library->contexts.emplace_back(); }) ? nullptr : &library->contexts.back();
}

void SBDeleteFontContext(SBFontContext* context)
{
    const FontLibraryLock lock;
    if (!context)
        return;
    // Only this context's own groups can point to these fonts, and they go with it in the next
    // step. Groups of other contexts, and of none, stay valid.
    std::erase_if(library->fonts, [&](const auto& font) { return font->context == context; });
    library->contexts.remove_if([&](const SBFontContext& each) { return &each == context; });
}

void SBAddFontsInCurDirectory(SBFontContext* context, int32_t, int32_t)
{
    const FontLibraryLock lock;
    if (!context)
        return;
    size_t first = library->fonts.size();
    Trapped([] { OpenFontFiles(FilesOfCurrentDirectory(), library->fonts); });
    // Done even if opening failed halfway, or the fonts added so far would be seen by every
    // context. With 40 fonts before and 3 new ones, 40 to 42 are marked.
    for (; first < library->fonts.size(); ++first)
        library->fonts[first]->context = context;
    // The known groups lack the new fonts. Clearing them ends the life of any group pointer or
    // name handed out for this context.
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
    const std::span<SBFontGroup> groups = GroupsOf(context, key);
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
    // This call takes the lock a second time, so the lock has to allow nesting. A null group
    // counts as empty and is not dereferenced.
    return index >= 0 && index < SBGetNumFontsInGroup(context, group) ? group->fonts[index] : nullptr;
}

const char* SBMakeStringAtom(const char* text)
{
    const FontLibraryLock lock;
    const char* atom = nullptr;
    // Elements of the set keep their address when it grows, so earlier atoms stay valid.
    if (text && library)
        Trapped([&] { atom = library->atoms.emplace(text).first->c_str(); });
    return atom;
}
