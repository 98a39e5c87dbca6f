#pragma once

#include "App/System/PtrList.h"

// Removes repeated pointers. The first of each stays, and so does the order; the cursor moves.
template<class T>
void RemoveDuplicateEntries(PtrList<T>& list)
{
    for (int32_t kept = 0; kept < list.Count(); kept++) {
        for (int32_t i = kept + 1; i < list.Count();) {
            if (list[i] != list[kept]) {
                i++;
                continue;
            }
            list.SetCursor(i);
            list.RemoveAtCursor();
        }
    }
}
