#pragma once

#include "PlugIns/Metafile/Library/MetafileObject.h"

#include <deque>
#include <string_view>

// The labels of a text file by their names, in either case. A file may have one for every object, so the index is one
// flat array: a search costs one miss of the cache, where a map of nodes costs several.
class LabelIndex {
public:
    bool Add(MetafileLabel label); // false when its name is taken
    const MetafileLabel* Find(std::string_view name) const;

private:
    struct Slot {
        uint32_t hash = 0;
        uint32_t number = 0; // of the label, from 1; 0 in a free slot
    };

    std::size_t PlaceOf(std::string_view name, uint32_t hash) const; // or the free one that it would get
    void Grow();

    std::deque<MetafileLabel> labels;
    std::vector<Slot> slots = std::vector<Slot>(16); // a power of two, at most half of them taken
};
