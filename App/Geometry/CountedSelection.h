#pragma once

#include "App/Geometry/Selection.h"

// The record that the commands and their processor share. Each holder owns one reference; the last
// one to let go deletes it.
class CountedSelection final : public Pooled<CountedSelection, 40, 40, Selection> {
public:
    void AddReference() { ++references; }
    void Release()
    {
        if (--references == 0)
            delete this;
    }

    uint32_t references = 0;
};
