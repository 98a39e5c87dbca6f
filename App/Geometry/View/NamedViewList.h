#pragma once

#include "App/Geometry/View/NamedView.h"
#include "App/System/OwningList.h"

// The named views of a document. A copy holds copies of the views; without memory it ends early.
class NamedViewList : public OwningList<NamedView> {
public:
    NamedViewList() = default;
    NamedViewList(const NamedViewList& source) : OwningList() { Assign(source); }
    NamedViewList& operator=(const NamedViewList& source)
    {
        Assign(source);
        return *this;
    }

    void Assign(const NamedViewList& source);
    void CopyTo(NamedViewList& target) const { target.Assign(*this); }

    void Sort(); // by name
};

// For Sort; two equal names count as being in order.
int CompareNamedViews(const void* a, const void* b);
