#pragma once

#include "PlugIns/Metafile/Library/MetafileErrors.h"

#include <array>
#include <span>
#include <string_view>
#include <vector>

// The language in which the type table describes the data of an object.

struct MetafileEnumRow {
    uint32_t value;
    std::string_view name;
};
using MetafileEnumTable = std::span<const MetafileEnumRow>;

// The numbers of an object on which later fields depend.
enum class MetafileCount {
    kNone,
    kItems,
    kIndices,
    kVertices,
    kFaces,
    kContours,
    kRows,
    kColumns,
    kRowBytes,
    kOrder,
    kOrderAlongV,
    kMethod,
    kEnd
};

class MetafileCounts {
public:
    uint32_t& operator[](MetafileCount count) { return values[static_cast<std::size_t>(count)]; }

private:
    std::array<uint32_t, static_cast<std::size_t>(MetafileCount::kEnd)> values = {};
};

// What one or two counts come to. No sum or product of them overruns it.
struct MetafileAmount {
    using Combine = uint64_t (*)(uint64_t a, uint64_t b);

    constexpr MetafileAmount(
        MetafileCount a = {}, MetafileCount b = {}, Combine combine = [](uint64_t a, uint64_t) { return a; })
        : a(a),
          b(b),
          combine(combine)
    {
    }

    uint64_t Of(MetafileCounts& counts) const { return combine(counts[a], counts[b]); }

    MetafileCount a, b;
    Combine combine;
};

struct MetafileField {
    enum Kind {
        // --- These stand in MetafileObject::numbers
        kUns32,
        kInt32,
        kFloats, // `least` of them
        kIndex,  // as wide as an index among `amount` things has to be
        kEnum,
        kFlags,
        // --- These in its bytes
        kString,
        kRawData, // `amount` bytes
        // --- These nowhere
        kRepeat, // its parts, `amount` times
        kRule,   // fails with `error` unless `amount` is at least `least`
        kRuleForReading,
        // --- And these only in text
        kBreak,
        kComment,
        kNumberedComment, // the round of the kRepeat that it stands in
    };

    Kind kind;
    MetafileCount keptAs = {};
    MetafileEnumTable table = {};
    MetafileAmount amount = {};
    uint32_t least = 0;
    MetafileError error = {};
    std::string_view comment = {};
    std::vector<MetafileField> parts = {};
};

using MetafileFields = std::vector<MetafileField>;
