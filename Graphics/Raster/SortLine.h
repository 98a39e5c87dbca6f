#pragma once

#include <algorithm>

// Sorts what a line of pixels has: mostly a few things, and nearly in order.
template<class Item, class Before>
void SortLine(Item* first, Item* end, Before before)
{
    constexpr int kFew = 24;
    if (end - first > kFew) {
        std::sort(first, end, before);
        return;
    }
    for (Item* next = first; next < end; ++next) {
        const Item item = *next;
        Item* at = next;
        for (; at > first && before(item, at[-1]); --at)
            *at = at[-1];
        *at = item;
    }
}
