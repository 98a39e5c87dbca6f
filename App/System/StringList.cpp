#include "App/System/StringList.h"

#include "App/System/Strings.h"

#include <cstring>

int StringList::Add(const char* string)
{
    char* copy = DupString(string);
    if (!copy)
        return 1;
    if (Append(copy)) {
        ReleaseBlock(copy);
        return 1;
    }
    lastAdded = copy;
    return 0;
}

int StringList::AddUnique(const char* string)
{
    return IsNew(string) ? Add(string) : 0;
}

bool StringList::IsNew(const char* string)
{
    if (lastAdded && std::strcmp(lastAdded, string) == 0)
        return false;
    for (SetCursor(0); Remaining(); StepCursor())
        if (std::strcmp(Current(), string) == 0)
            return false;
    return true;
}

void StringList::DeleteAll()
{
    while (!IsEmpty())
        ReleaseBlock(PopFront());
}

char* StringList::PopFront()
{
    lastAdded = nullptr;
    return PtrList<char>::PopFront();
}

char* StringList::RemoveAtCursor()
{
    lastAdded = nullptr;
    return PtrList<char>::RemoveAtCursor();
}
