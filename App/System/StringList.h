#pragma once

#include "App/System/PtrList.h"

// A list that owns copies of strings.
class StringList : public PtrList<char> {
public:
    ~StringList() { DeleteAll(); }

    // 1 when memory is exhausted and for the empty string, which is never added.
    int Add(const char* string);
    // Passes over a string that is already there.
    int AddUnique(const char* string);
    // Leaves the cursor on the equal item when the string is not new, unless it was the last one added.
    bool IsNew(const char* string);
    void DeleteAll();

    // The caller becomes the owner of the string.
    char* PopFront();
    char* RemoveAtCursor();

private:
    const char* lastAdded = nullptr; // one of the items: sources tend to repeat themselves
};
