#pragma once

#include "App/System/PtrList.h"

#include <cstring>

// A list of records that have a `name`.
template<class Item>
class NamedList : public PtrList<Item> {
public:
    // The first with exactly this name, or null.
    Item* Find(const char* name) const
    {
        for (Item* item : *this)
            if (item->name && std::strcmp(item->name, name) == 0)
                return item;
        return nullptr;
    }
};
