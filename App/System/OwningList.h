#pragma once

#include "App/System/PtrList.h"

// A list that owns its items and deletes them with itself.
template<class T>
class OwningList : public PtrList<T> {
public:
    ~OwningList() { DeleteAll(); }

    void DeleteAll()
    {
        while (!this->IsEmpty())
            delete this->PopFront();
    }
};
