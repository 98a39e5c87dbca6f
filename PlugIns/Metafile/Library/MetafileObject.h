#pragma once

#include "PlugIns/Metafile/Library/MetafileErrors.h"
#include "PlugIns/Metafile/Library/MetafileType.h"

#include <algorithm>
#include <cstring>
#include <optional>
#include <string>
#include <vector>

enum MetafileEncoding : uint32_t {
    MetafileEncodingNative = 0,  // binary, little-endian
    MetafileEncodingSwapped = 1, // binary, big-endian
    MetafileEncodingText = 2,
};

// Makes an object one that a Reference can name.
struct MetafileLabel {
    static constexpr int32_t kUnlisted = -1; // a label of a text file that no table of contents names

    bool operator==(const MetafileLabel&) const = default;

    int32_t id = 0;
    std::string name; // only text files keep it; may be empty
};

// A place in a file.
struct MetafileLocation {
    MetafileEncoding encoding = MetafileEncodingNative;
    uint64_t position = 0; // in a binary file
    std::string label;     // in a text file
};

// The next free numbers of a file.
struct MetafileSeeds {
    void Include(const MetafileSeeds& other)
    {
        reference = std::max(reference, other.reference);
        type = std::min(type, other.type);
    }
    void IncludeType(int32_t code) { type = code < type && code > INT32_MIN ? code - 1 : type; }
    bool operator==(const MetafileSeeds&) const = default;

    uint32_t reference = 1; // grows
    int32_t type = -1;      // falls
};

// Plain numbers of 32 bits, or a record of them.
template<class Value>
concept MetafileNumbers = std::is_trivially_copyable_v<Value> && alignof(Value) == sizeof(uint32_t);

// An object of any type, with its fields in the order of the file:
//
//     MetafileObject(MetafileType::kPolygon).AddCounted(vertices)
//     const auto [hither, yon] = range.Get<std::array<float, 2>>();
struct MetafileObject {
    MetafileObject() = default;
    explicit MetafileObject(MetafileType type) : type(type) {}

    template<MetafileNumbers... Values>
    MetafileObject& Add(const Values&... values)
    {
        (Append(&values, sizeof values), ...);
        return *this;
    }

    template<MetafileNumbers Value>
    MetafileObject& AddCounted(const std::vector<Value>& values)
    {
        Add(static_cast<uint32_t>(values.size()));
        for (const Value& value : values)
            Add(value);
        return *this;
    }

    template<MetafileNumbers Value>
    Value Get(std::size_t firstNumber = 0) const
    {
        MetafileRequire(firstNumber + sizeof(Value) / sizeof(uint32_t) <= numbers.size());
        Value value;
        std::memcpy(static_cast<void*>(&value), &numbers[firstNumber], sizeof value);
        return value;
    }

    MetafileType type = MetafileType::kUnknown;
    std::optional<MetafileLabel> label;
    std::vector<uint32_t> numbers;      // counts included, floats as their bits
    std::string bytes;                  // its string or raw data, of which no type has two
    std::vector<MetafileObject> nested; // of a BeginGroup: the group, and perhaps its state

    // --- Of an unknown type, whose data are its bytes; the first two also of a declaration
    int32_t code = INT32_MIN;
    std::string name;
    MetafileEncoding encoding = MetafileEncodingNative; // of the file that it was read from

    // --- Of a header
    MetafileSeeds seeds;
    std::optional<MetafileLocation> contents;

private:
    void Append(const void* values, std::size_t size)
    {
        const std::size_t before = numbers.size();
        numbers.resize(before + size / sizeof(uint32_t));
        std::memcpy(&numbers[before], values, size);
    }
};
