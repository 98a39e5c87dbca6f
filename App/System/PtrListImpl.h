#pragma once

// The operations of CursorList; included by PtrList.h only.

#include "App/System/SortArray.h"

#include <algorithm>
#include <cstring>
#include <limits>

template<class Item>
void CursorList<Item>::RestoreCursor(const PtrListMark& mark)
{
    remaining = mark.remaining;
    cursor = mark.cursor;
}

template<class Item>
void CursorList<Item>::SetCursor(int32_t index)
{
    cursor = index;
    remaining = index - count;
}

template<class Item>
int32_t CursorList<Item>::StepCursor()
{
    if (cursor < count - 1)
        ++cursor;
    ++remaining;
    return cursor;
}

template<class Item>
int CursorList<Item>::Append(Item item)
{
    if (Room() == 0 && GrowIfFull())
        return 1;
    items[count] = item;
    if (remaining < 0 || (remaining == 0 && cursor == count - 1))
        --remaining; // a running walk visits the new item
    ++count;
    return 0;
}

template<class Item>
int CursorList<Item>::Prepend(Item item)
{
    if (items > storage) {
        --items;
    } else {
        if (GrowIfFull())
            return 1;
        std::memmove(items + 1, items, static_cast<std::size_t>(count) * sizeof(Item));
    }
    items[0] = item;
    if (remaining > 0 || (remaining == 0 && cursor == 0))
        ++remaining;
    ++count;
    return 0;
}

template<class Item>
int CursorList<Item>::InsertAfterCursor(Item item)
{
    if (count == 0 && cursor != -1)
        return Append(item);
    if (GrowIfFull())
        return 1;
    const int32_t place = std::clamp(cursor + 1, 0, count); // PopFront may have left the cursor behind the end
    std::memmove(items + place + 1, items + place, static_cast<std::size_t>(count - place) * sizeof(Item));
    items[place] = item;
    if (remaining > 0 || (remaining == 0 && cursor < 0))
        ++remaining;
    cursor = place;
    ++count;
    return 0;
}

template<class Item>
Item CursorList<Item>::RemoveAtCursor()
{
    if (cursor < 0 || cursor >= count)
        return Item();
    const Item taken = items[cursor];
    std::memmove(items + cursor, items + cursor + 1, static_cast<std::size_t>(count - cursor - 1) * sizeof(Item));
    if (remaining > 0)
        --remaining;
    --count;
    --cursor; // the next step lands on the item that followed
    return taken;
}

template<class Item>
Item CursorList<Item>::PopFront()
{
    if (count == 0)
        return Item();
    const Item taken = items[0];
    ++items;
    --count;
    if (count == 0)
        Clear();
    else if (remaining > 0)
        --remaining;
    return taken;
}

template<class Item>
void CursorList<Item>::Clear()
{
    if (storage)
        ReleaseListArray(storage, capacity);
    Detach();
}

template<class Item>
void CursorList<Item>::RemoveAll(Item item)
{
    count = static_cast<int32_t>(std::remove(begin(), end(), item) - begin());
    SetCursor(0);
}

template<class Item>
void CursorList<Item>::Detach()
{
    count = remaining = capacity = cursor = 0;
    items = storage = nullptr;
}

template<class Item>
void CursorList<Item>::TakeOver(const CursorList& other)
{
    count = other.count;
    remaining = other.remaining;
    items = other.items;
    storage = other.storage;
    capacity = other.capacity;
    cursor = other.cursor;
}

template<class Item>
void CursorList<Item>::CopyFrom(const CursorList& other)
{
    Clear();
    for (const Item& item : other)
        Append(item);
}

template<class Item>
void CursorList<Item>::Swap(CursorList& other)
{
    CursorList held;
    held.TakeOver(other);
    other.TakeOver(*this);
    TakeOver(held);
    held.Detach();
}

template<class Item>
template<class Place>
void CursorList<Item>::SpreadLast(int32_t number, Place place)
{
    int32_t to = count - 1;
    for (int32_t i = number - 1; i >= 0; i--) {
        const auto [index, item] = place(i);
        for (; to > index && to > i; to--)
            items[to] = items[to - i - 1];
        items[to--] = item;
    }
}

template<class Item>
template<class Place>
void CursorList<Item>::GatherAtEnd(int32_t number, Place place)
{
    for (int32_t i = 0; i < number; i++) {
        const int32_t next = i + 1 < number ? place(i + 1).first : count;
        for (int32_t from = place(i).first + 1; from < next; from++)
            items[from - i - 1] = items[from];
    }
    for (int32_t i = 0; i < number; i++)
        items[count - number + i] = place(i).second;
}

template<class Item>
void CursorList<Item>::Sort(int (*compare)(const void* a, const void* b))
{
    if (count > 1)
        SortArray(items, static_cast<std::size_t>(count), compare);
    cursor = 0;
    remaining = 0;
}

template<class Item>
int CursorList<Item>::Reserve(int32_t more)
{
    return Room() >= more ? 0 : Grow(more - Room());
}

template<class Item>
int CursorList<Item>::GrowIfFull()
{
    if (Room() > 0)
        return 0;
    return Grow(count >= 20 ? count / 4 : 5);
}

template<class Item>
int CursorList<Item>::Grow(int32_t more)
{
    if (more > std::numeric_limits<int32_t>::max() - capacity)
        return 1;
    int32_t newCapacity = 0;
    Item* array = static_cast<Item*>(AllocateListArray(capacity + more, newCapacity));
    if (!array)
        return 1;
    if (count)
        std::memcpy(array, items, static_cast<std::size_t>(count) * sizeof(Item));
    if (storage)
        ReleaseListArray(storage, capacity);
    items = storage = array;
    capacity = newCapacity;
    return 0;
}
