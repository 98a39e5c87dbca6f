#pragma once

#include "Platform/User/Windows/Windows.h"

// Counts the users of a window class, which is registered for as long as there are any.
class WindowClassUse {
public:
    void Add(const WindowClass& windowClass)
    {
        name = windowClass.name;
        if (users++ == 0)
            RegisterClassA(&windowClass);
    }

    void Remove()
    {
        if (--users == 0)
            UnregisterClassA(name);
    }

private:
    const char* name = nullptr;
    int users = 0;
};
