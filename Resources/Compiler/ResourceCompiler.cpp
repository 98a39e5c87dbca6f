/*
 * Turns a whole resource source into one packed string. CompileResources loops until the source
 * ends and hands each entry to CompileStrings or CompileResource, which take words from the reader
 * and put the finished bytes into one shared Collection. Packing comes last, so an error on the
 * way, thrown as a SourceError, leaves no partial result.
 */
#include "Resources/Compiler/ResourceCompiler.h"

#include "Platform/Kernel/Modules/ResourceTable.h"
#include "Platform/Kernel/Modules/Resources.h"
#include "Platform/Kernel/TextCode.h"

#include <list>
#include <map>

namespace {

// What has been compiled so far; each type and name only once.
class Collection {
public:
    // The bytes are compiled before this runs, so the place kept is that of the resource's last
    // word, and the message for a duplicate names that line.
    void Add(const SourceReader& source, const ResourceKey& type, const ResourceKey& name, std::string bytes)
    {
        const auto [first, isNew] = places.try_emplace({type, name}, source.Place());
        if (!isNew)
            source.Fail("the same resource is at " + first->second + " already");
        storage.push_back(std::move(bytes));
        entries.push_back({type, name, storage.back()});
    }

    std::string Pack() const { return ResourceTable::Pack(entries); }

private:
    std::map<std::pair<ResourceKey, ResourceKey>, std::string> places;
    std::list<std::string> storage; // what the entries point to stays where it is
    std::vector<ResourceEntry> entries;
};

// After "GROUP n" the numbers count from 100 n.
void CompileStrings(SourceReader& source, Collection& resources)
{
    constexpr int kGroupSize = 100;
    const int base = source.TakeWord("GROUP") ? source.ShortNumber() * kGroupSize : 0;
    source.Begin();
    while (!source.TakeEnd()) {
        const int number = base + source.ShortNumber();
        // The comma is optional: 5 "a" and 5, "a" give the same entry.
        source.TakeSymbol(',');
        std::string text = source.Text();
        if (text.find('\0') != std::string::npos)
            source.Fail("a text of a string table can't hold a NUL");
        resources.Add(source, RT_STRING, number, std::move(text));
    }
}

ResourceKey TakeName(SourceReader& source)
{
    // Names from a #define or a header's enum have been replaced by their values already, so those
    // arrive here as numbers.
    if (source.IsWord())
        return source.Word("a name").c_str();
    return static_cast<int>(source.ShortNumber());
}

void CompileResource(SourceReader& source, Collection& resources)
{
    static const struct {
        const char* keyword;
        int type;
        std::string (*compile)(SourceReader& source);
    } kinds[] = {
        {"MENU", RT_MENU, CompileMenu},       {"ACCELERATORS", RT_ACCELERATOR, CompileAccelerators},
        {"DIALOG", RT_DIALOG, CompileDialog}, {"BITMAP", RT_BITMAP, CompilePicture},
        {"ICON", RT_ICON, CompilePicture},    {"CURSOR", RT_CURSOR, CompileCursor},
        {"RCDATA", RT_RCDATA, CompileData},
    };
    const ResourceKey name = TakeName(source);
    for (const auto& kind : kinds)
        if (source.TakeWord(kind.keyword))
            return resources.Add(source, kind.type, name, kind.compile(source));
    const ResourceKey type = source.Word("a type").c_str(); // one of the program's own
    resources.Add(source, type, name, CompileData(source));
}

} // namespace

std::string CompileResources(SourceReader& source)
{
    Collection resources;
    // STRINGTABLE has no name in front and is asked for first; CompileResource would take the word
    // itself for a name.
    while (!source.IsAtEnd())
        if (source.TakeWord("STRINGTABLE"))
            CompileStrings(source, resources);
        else
            CompileResource(source, resources);
    return resources.Pack();
}
