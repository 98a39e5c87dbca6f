/*
 * Finds labels by name in a hash table with open addressing: PlaceOf walks on from the slot of the
 * hash to the name or the first free slot, and Add and Find act on what it meets.
 */
#include "PlugIns/Metafile/Library/Codecs/LabelIndex.h"

#include "PlugIns/Metafile/Library/Types/LetterCase.h"

#include <utility>

static uint32_t HashOf(std::string_view name)
{
    // Names that differ only in case must share a hash, or PlaceOf would miss them.
    return static_cast<uint32_t>(std::hash<std::string>()(InLowerCase(name)));
}

std::size_t LabelIndex::PlaceOf(std::string_view name, uint32_t hash) const
{
    // Ends because at least half of the slots are free.
    for (std::size_t place = hash;; ++place) {
        const Slot& slot = slots[place &= slots.size() - 1];
        if (slot.number == 0 || (slot.hash == hash && IsSameName(labels[slot.number - 1].name, name)))
            return place;
    }
}

void LabelIndex::Grow()
{
    for (const Slot& slot : std::exchange(slots, std::vector<Slot>(2 * slots.size()))) {
        if (slot.number != 0)
            slots[PlaceOf(labels[slot.number - 1].name, slot.hash)] = slot;
    }
}

bool LabelIndex::Add(MetafileLabel label)
{
    // Must precede PlaceOf, as it replaces the slots. The ninth label turns 16 slots into 32.
    if (2 * labels.size() == slots.size())
        Grow();
    const uint32_t hash = HashOf(label.name);
    Slot& slot = slots[PlaceOf(label.name, hash)];
    if (slot.number != 0)
        return false;
    labels.push_back(std::move(label));
    slot = {hash, static_cast<uint32_t>(labels.size())};
    return true;
}

const MetafileLabel* LabelIndex::Find(std::string_view name) const
{
    const Slot& slot = slots[PlaceOf(name, HashOf(name))];
    return slot.number != 0 ? &labels[slot.number - 1] : nullptr;
}
