#pragma once

#include "Graphics/Lists/ListRecords.h"
#include "Graphics/Raster/ClientArray.h"

// The objects that the records of a display list name. It holds a reference to each server and pattern.
class ListedObjects {
public:
    explicit ListedObjects(const PVXMemRecord* memory) : entries(memory) {}
    ~ListedObjects();

    // False when there is no memory.
    bool Add(ListedKind kind, void* object, ListIndex& index);
    // False for an index that names no such object; a client's stream may hold anything.
    template<class Object>
    bool Find(ListedKind kind, ListIndex index, Object*& object) const
    {
        const Entry* const entry = EntryAt(index);
        object = entry ? static_cast<Object*>(entry->object) : nullptr;
        return entry ? entry->kind == kind : index == kListNull;
    }

private:
    struct Entry {
        ListedKind kind;
        void* object;
    };

    const Entry* EntryAt(ListIndex index) const;

    ClientArray<Entry> entries;
};
