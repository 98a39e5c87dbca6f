#pragma once

#include "App/System/Allocation.h"

#include <cstdint>
#include <type_traits>

// The saved walk state of a list.
struct PtrListMark {
    int32_t remaining;
    int32_t cursor;
};

// The item arrays of the lists, with slots of 8 bytes: capacities of 5, 10, 25, 40, 70, 90, 110 and
// 140 items come from pools, larger ones are exact. Answers the array and the capacity it got, or null.
void* AllocateListArray(int32_t wanted, int32_t& capacity);
void ReleaseListArray(void* array, int32_t capacity);

// The growable array with a built-in cursor that every container of the program is. It owns its
// array, not its items.
//
// A walk goes over the list by its cursor:
//     for (list.SetCursor(0); list.Remaining(); list.StepCursor())
//         list.Current() ...
// The body may append (the item is visited), insert after the cursor (it is skipped) and remove the
// current item. A walk that may run inside another of the same list holds a CursorGuard. Whoever
// only reads may iterate with a range-for, which leaves the cursor alone.
template<class Item>
class CursorList : public Allocated {
    static_assert(std::is_trivially_copyable_v<Item> && sizeof(Item) <= 8);

public:
    CursorList() = default;
    CursorList(const CursorList&) = delete;
    CursorList& operator=(const CursorList&) = delete;
    ~CursorList() { Clear(); }

    int32_t Count() const { return count; }
    bool IsEmpty() const { return count == 0; }
    Item& operator[](int32_t index) { return items[index]; }
    const Item& operator[](int32_t index) const { return items[index]; }
    Item* begin() const { return items; }
    Item* end() const { return items + count; }

    void SaveCursor(PtrListMark& mark) const { mark = {remaining, cursor}; }
    void RestoreCursor(const PtrListMark& mark);
    void SetCursor(int32_t index);
    int32_t StepCursor();
    int32_t Cursor() const { return cursor; }
    int32_t Remaining() const { return remaining; }
    // The item at the cursor; a default item (null) when there is none.
    Item Current() const { return cursor >= 0 && cursor < count ? items[cursor] : Item(); }
    int32_t CursorNext() const { return cursor >= count - 1 ? 0 : cursor + 1; }
    int32_t CursorPrev() const { return cursor < 1 ? count - 1 : cursor - 1; }

    // These answer 0, or 1 when the array can't grow; the list is then unchanged.
    int Append(Item item);
    int Prepend(Item item);
    int InsertAfterCursor(Item item);
    int Reserve(int32_t more);

    // These answer a default item (null) when there is none.
    Item RemoveAtCursor();
    Item PopFront();

    void Clear();
    void RemoveAll(Item item); // the others close up; the cursor is left on the first
    // Both lists then share one array: the other must be detached. The array held before is not released.
    void TakeOver(const CursorList& other);
    void Detach();
    void CopyFrom(const CursorList& other);
    void Swap(CursorList& other);
    // For many items that come or go in one pass: they are appended and then spread, or gathered and then removed
    // from the end. `place(i)` answers the i-th of them as a pair of its index among the others, rising, and the
    // item. Spreading asks once for each, from the last to the first; indexes beyond the end mean the end.
    template<class Place>
    void SpreadLast(int32_t number, Place place);
    template<class Place>
    void GatherAtEnd(int32_t number, Place place);

    // Sorts in place, keeping the order of equal items. `compare` receives the addresses of two
    // items and answers negative, zero or positive.
    void Sort(int (*compare)(const void* a, const void* b));

private:
    int GrowIfFull();
    int Grow(int32_t more);
    int32_t Room() const { return capacity - static_cast<int32_t>(items - storage) - count; }

    int32_t count = 0;
    int32_t remaining = 0; // the walk counter: minus the items from the cursor to the end
    Item* items = nullptr;
    Item* storage = nullptr; // what is released; `items` lies behind it after PopFront
    int32_t capacity = 0;    // counted from `storage`
    int32_t cursor = 0;      // -1 is the place before the first item
};

template<class T>
using PtrList = CursorList<T*>;
using IntList = CursorList<int32_t>;

// Asks every item in order until one answers anything but 0 (false, null), and answers that.
template<class T, class Question>
auto FirstAnswer(const PtrList<T>& list, Question question)
{
    for (T* item : list)
        if (const auto answer = question(*item))
            return answer;
    return decltype(question(**list.begin())){};
}

// Puts the cursor back on every way out of a walk inside a walk.
template<class Item>
class CursorGuard {
public:
    explicit CursorGuard(CursorList<Item>& list) : list(list) { list.SaveCursor(mark); }
    ~CursorGuard() { list.RestoreCursor(mark); }
    CursorGuard(const CursorGuard&) = delete;
    CursorGuard& operator=(const CursorGuard&) = delete;

private:
    CursorList<Item>& list;
    PtrListMark mark;
};

#include "App/System/PtrListImpl.h"
