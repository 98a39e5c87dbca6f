/*
 * Makes deep copies of a list of views and sorts it by name, comparing names through local
 * buffers.
 */
#include "App/Geometry/View/NamedViewList.h"

#include <cstring>

void NamedViewList::Assign(const NamedViewList& source)
{
    // Without this test DeleteAll would destroy the very views that are about to be cloned.
    if (&source == this)
        return;
    DeleteAll();
    // A nonzero answer ends the copy with the list left empty.
    if (Reserve(source.Count()))
        return;
    for (const NamedView* view : source) {
        NamedView* copy = view->Clone();
        if (!copy)
            return;
        Append(copy); // into the room reserved
    }
}

void NamedViewList::Sort()
{
    OwningList::Sort(CompareNamedViews);
}

int CompareNamedViews(const void* a, const void* b)
{
    char first[NamedView::kNameSize];
    char second[NamedView::kNameSize];
    (*static_cast<NamedView* const*>(a))->GetName(first);
    (*static_cast<NamedView* const*>(b))->GetName(second);
    return std::strcmp(first, second) > 0 ? 1 : -1;
}
