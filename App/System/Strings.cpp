#include "App/System/Strings.h"

#include "App/System/Allocation.h"

#include <cstring>

char* AllocString(int32_t length)
{
    return length < 1 ? nullptr : static_cast<char*>(AllocateBlock(static_cast<std::size_t>(length) + 1));
}

char* DupString(const char* string)
{
    char* copy = AllocString(static_cast<int32_t>(std::strlen(string)));
    if (copy)
        CopyString(string, copy);
    return copy;
}

int CopyString(const char* string, char* destination)
{
    std::strcpy(destination, string);
    return 1;
}
