/*
 * Gives the core's records a singly linked list, an iterator, and ready-made functions for the
 * suites' tables. An iterator remembers the list's changeCount when it is made, and refuses to go
 * on once an addition has raised it. Functions that take a list from a caller let OrGlobal put the
 * global one in place of null.
 */
#pragma once

#include "App/PlugIn/Core/KVBlocks.h"

// What the core's lists share: items that are linked through their `next`, and iterators that notice a change.
template<class Item>
struct KVList {
    Item* first = nullptr;
    int32_t count = 0;
    int32_t changeCount = 0; // raised by every addition

    // Takes the pointer that shall lead to the item, be it first or another item's next, so an
    // empty list needs no special case.
    void Insert(Item*& link, Item* item)
    {
        item->next = link;
        link = item;
        ++count;
        ++changeCount;
    }

    void AddFirst(Item* item) { Insert(first, item); }

    // Leaves changeCount alone, so iterators are not stopped; none may be standing on the item
    // when it is freed.
    void Remove(Item* item)
    {
        LinkTo(item) = item->next;
        --count;
    }

    void MoveToFront(Item* item)
    {
        LinkTo(item) = item->next;
        item->next = first;
        first = item;
    }

    template<class Test>
    Item* Find(Test test) const
    {
        Item* item = first;
        while (item && !test(*item))
            item = item->next;
        return item;
    }

private:
    // The item must be in the list, as the walk has no test for its end.
    Item*& LinkTo(const Item* item)
    {
        Item** link = &first;
        while (*link != item)
            link = &(*link)->next;
        return *link;
    }
};

// Frees the items and the list.
template<class List>
KVErr KVFreeList(List* list)
{
    // Frees the records alone: whatever an item owns must have been freed before.
    while (auto* const item = list->first) {
        list->Remove(item);
        KVFreeObject(item);
    }
    return KVFreeObject(list);
}

template<class Item, KVErr stale>
struct KVIterator {
    const KVList<Item>* list = nullptr;
    Item* current = nullptr;
    int32_t changeCount = 0;

    KVErr Next(Item** item)
    {
        *item = nullptr;
        // A stale iterator answers null along with the error. After the last item current is null,
        // so a further call would begin again at the first.
        if (changeCount != list->changeCount)
            return KVRaise(stale);
        *item = current = current ? current->next : list->first;
        return kKVNoError;
    }
};

// The functions of the suites that are the same for every kind of record.

template<class List, class Iterator>
KVErr KVNewIterator(List* list, Iterator** iterator)
{
    if (const KVErr error = KVNew(iterator))
        return error;
    (*iterator)->list = List::OrGlobal(list);
    (*iterator)->changeCount = (*iterator)->list->changeCount;
    return kKVNoError;
}

template<class Iterator, class Item>
KVErr KVNextItem(Iterator* iterator, Item** item)
{
    return iterator->Next(item);
}

template<class Iterator>
KVErr KVDeleteIterator(Iterator* iterator)
{
    return KVFreeObject(iterator);
}

template<auto field, class Record, class Value>
KVErr KVGet(Record* record, Value* value)
{
    *value = record->*field;
    return kKVNoError;
}

template<auto field, class Record, class Value>
KVErr KVSet(Record* record, Value value)
{
    record->*field = value;
    return kKVNoError;
}
