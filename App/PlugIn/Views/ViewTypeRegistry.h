#pragma once

#include "App/System/Allocation.h"
#include "App/System/OwningList.h"
#include "PlugIns/Interface/ZVViewSuites.h"

#include <vector>

// The ways to draw one kind of window, in the order in which they were added. Windows keep pointers to the records,
// so a record that is removed is only left out of the list from then on: it lasts as long as the list does.
class ViewTypeList {
public:
    bool Add(const ViewTypeRecord& record); // a copy; false without memory
    void Remove(int index);                 // those behind it move up

    int Count() const { return static_cast<int>(offered.size()); }
    const ViewTypeRecord* At(int index) const; // null outside the list

private:
    struct Copy : Allocated {
        ViewTypeRecord record;
    };

    OwningList<Copy> copies;
    std::vector<const ViewTypeRecord*> offered;
};

// What the plug-ins have registered while they started. The application has the only one, and it outlives all windows.
class ViewTypeRegistry {
public:
    ViewTypeList viewers;   // of object windows
    ViewTypeList viewTypes; // of documents
    bool isInMenu = false;  // the first document window gives the view types their menu items
};
