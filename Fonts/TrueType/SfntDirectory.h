#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// Where one table lies in the file.
struct SfntEntry {
    static constexpr size_t kSize = 16;

    explicit SfntEntry(std::string_view bytes); // raises

    std::string_view tag;
    uint32_t offset, length;
};

// The tables of one face of a TrueType file or collection.
class SfntDirectory {
public:
    SfntDirectory(std::string path, uint32_t offset); // raises

    bool Has(std::string_view tag) const { return Find(tag).has_value(); }
    std::string Read(std::string_view tag) const; // from the file; raises when there is none

    const std::string& Path() const { return path; }
    std::string_view Entries() const { return entries; }

private:
    std::optional<SfntEntry> Find(std::string_view tag) const;

    std::string path;
    std::string entries;
};
