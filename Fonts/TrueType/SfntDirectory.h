#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The tables of one face of a TrueType file or collection.
class SfntDirectory {
public:
    SfntDirectory(std::string path, uint32_t offset); // raises

    bool Has(std::string_view tag) const { return FindEntry(tag) != std::string::npos; }
    std::string Read(std::string_view tag) const; // raises when there is none

private:
    size_t FindEntry(std::string_view tag) const;

    std::string path;
    std::string entries;
};
