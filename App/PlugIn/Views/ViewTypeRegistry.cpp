/*
 * Copies each record to the heap, so that pointers to it stay valid while the list of offered ones
 * changes.
 */
#include "App/PlugIn/Views/ViewTypeRegistry.h"

#include <memory>

bool ViewTypeList::Add(const ViewTypeRecord& record)
{
    std::unique_ptr<Copy> copy(new Copy{{}, record});
    if (!copy || copies.Append(copy.get()) != 0)
        return false;
    copy->record.name[sizeof record.name - 1] = 0; // whatever the plug-in has written there
    // The append has succeeded, so the unique pointer must give up the copy.
    offered.push_back(&copy.release()->record);
    return true;
}

void ViewTypeList::Remove(int index)
{
    if (At(index))
        offered.erase(offered.begin() + index);
}

const ViewTypeRecord* ViewTypeList::At(int index) const
{
    return index >= 0 && index < Count() ? offered[index] : nullptr;
}
