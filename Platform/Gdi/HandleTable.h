#pragma once

#include <cstdint>
#include <memory>
#include <vector>

// Gives handles to records and finds them again. A handle is a number dressed as a pointer, and no handle comes twice:
// one that is stale or made up finds nothing.
template<class Handle, class Record>
class HandleTable {
public:
    Handle Add(std::shared_ptr<Record> record)
    {
        if (vacant.empty()) {
            vacant.push_back(static_cast<uint32_t>(slots.size()));
            slots.emplace_back();
        }
        const uint32_t place = vacant.back();
        vacant.pop_back();
        slots[place].record = std::move(record);
        return reinterpret_cast<Handle>(static_cast<uintptr_t>(++slots[place].uses) << 32 | (place + 1));
    }

    std::shared_ptr<Record> Find(Handle handle) const
    {
        const Slot* slot = SlotOf(handle);
        return slot ? slot->record : nullptr;
    }
    Record* Get(Handle handle) const
    {
        const Slot* slot = SlotOf(handle);
        return slot ? slot->record.get() : nullptr;
    }

    // The record, which lives on as long as the caller or others hold it; null when there was none.
    std::shared_ptr<Record> Remove(Handle handle)
    {
        Slot* slot = const_cast<Slot*>(SlotOf(handle));
        if (!slot || !slot->record)
            return nullptr;
        vacant.push_back(static_cast<uint32_t>(slot - slots.data()));
        return std::move(slot->record);
    }

private:
    struct Slot {
        std::shared_ptr<Record> record;
        uint32_t uses = 0;
    };

    const Slot* SlotOf(Handle handle) const
    {
        const uintptr_t number = reinterpret_cast<uintptr_t>(handle);
        const size_t place = static_cast<uint32_t>(number) - size_t(1);
        return place < slots.size() && slots[place].uses == number >> 32 ? &slots[place] : nullptr;
    }

    std::vector<Slot> slots;
    std::vector<uint32_t> vacant;
};
