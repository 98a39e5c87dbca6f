/*
 * Each query asks the platform afresh and keeps nothing between calls, and a rectangle that can't
 * be read comes back as a default one, so callers need no error path.
 */
#include "App/Framework/Services/WindowQueries.h"

#include "Platform/Kernel/Locale.h"
#include "Platform/User/User.h"

PixelRect WindowRectOf(WindowHandle window)
{
    PixelRect rect;
    return GetWindowRect(window, &rect) ? rect : PixelRect();
}

PixelRect ClientRectOf(WindowHandle window)
{
    PixelRect rect;
    return GetClientRect(window, &rect) ? rect : PixelRect();
}

std::string TextOf(WindowHandle window)
{
    // The length leaves out the final zero, so the copy is told size + 1 and that zero falls on
    // the string's own terminator.
    std::string text(SendMessageA(window, WM_GETTEXTLENGTH, 0, 0), '\0');
    text.resize(GetWindowTextA(window, text.data(), static_cast<int32_t>(text.size() + 1)));
    return text;
}

std::string ClassNameOf(WindowHandle window)
{
    char name[256] = "";
    GetClassNameA(window, name, sizeof name);
    return name;
}

bool IsOfClass(WindowHandle window, const char* className)
{
    return lstrcmpiA(ClassNameOf(window).c_str(), className) == 0;
}

uint32_t StyleOf(WindowHandle window)
{
    return static_cast<uint32_t>(GetWindowLongA(window, GWL_STYLE));
}
