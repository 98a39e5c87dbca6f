#pragma once

#include "Platform/Kernel/Modules/NameOrNumber.h"

#include <compare>
#include <string>
#include <string_view>
#include <vector>

// A resource's type or name: a number, or a text in capitals.
struct ResourceKey {
    std::string text;
    uint16_t number = 0;

    ResourceKey() = default;
    ResourceKey(int number) : number(static_cast<uint16_t>(number)) {}
    ResourceKey(const char* text);
    ResourceKey(NameOrNumber key);
    auto operator<=>(const ResourceKey&) const = default;

    NameOrNumber AsNameOrNumber() const; // valid as long as this key
};

struct ResourceEntry {
    ResourceKey type, name;
    std::string_view bytes;
};

// The resources of one module, in the form that the resource compiler writes to a file or a section of a shared object:
// the mark, uint32 count, then for each uint16 type number, type text, uint16 name number, name text, uint32 offset and
// uint32 size. The bytes follow, each resource at a multiple of 4 from the start.
class ResourceTable {
public:
    ResourceTable() = default;
    ResourceTable(const ResourceTable&) = delete;
    void operator=(const ResourceTable&) = delete;

    static std::string Pack(const std::vector<ResourceEntry>& entries);

    // Takes the resources out of a file without running any of its code. A shared object may have none. False, and no
    // resources, for any other file, and for one that is damaged.
    bool ReadFile(int file);
    bool Read(std::string packed);
    void Clear();                            // gives the memory back
    bool HasCode() const { return hasCode; } // it came from a shared object or a program

    const ResourceEntry* Find(const ResourceKey& type, const ResourceKey& name) const;
    // How many bytes there are from there on; 0 when that is none of its places.
    size_t BytesFrom(const void* place) const;
    const std::vector<ResourceEntry>& Entries() const { return entries; } // sorted by type and name

private:
    std::string packed; // what the entries point into
    std::vector<ResourceEntry> entries;
    bool hasCode = false;
};
