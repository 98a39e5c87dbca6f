/*
 * Gives access to what a window carries: text, numbered values, class name and named properties.
 * Most functions work on the record directly and answer 0, null or false for a handle without one.
 * Text goes through WM_SETTEXT and WM_GETTEXT instead, so that a window procedure can answer in
 * its own way. FindWindowA searches the top-level windows by class and title.
 */
#include "Platform/User/Windows/WindowData.h"

#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/Input/OtherInstances.h"
#include "Platform/User/Windows/WindowTree.h"

#include <cstring>
#include <strings.h>

int32_t CopyText(const std::string& text, char* buffer, int32_t size)
{
    if (size <= 0)
        return 0;
    // Leaves room for the closing zero, which the result does not count: "Document" in a buffer of
    // 5 becomes "Docu" and gives 4. The smaller value is chosen before the cast, so a huge length
    // cannot turn negative.
    const int32_t length = static_cast<int32_t>(std::min(text.size(), static_cast<size_t>(size - 1)));
    std::memcpy(buffer, text.data(), length);
    buffer[length] = 0;
    return length;
}

intptr_t GetWindowLongA(WindowHandle window, int32_t offset)
{
    const WindowRecord* record = RecordOf(window);
    if (!record)
        return 0;
    switch (offset) {
    case GWL_WNDPROC:
        return reinterpret_cast<intptr_t>(record->procedure);
    case GWL_ID:
        return record->id;
    case GWL_STYLE:
        return record->style;
    case GWL_EXSTYLE:
        return record->exStyle;
    default:
        // Other offsets are mere keys of a map, without a check of their range. One that was never
        // set reads as 0.
        const auto found = record->extra.find(offset);
        return found == record->extra.end() ? 0 : found->second;
    }
}

intptr_t SetWindowLongA(WindowHandle window, int32_t offset, intptr_t value)
{
    WindowRecord* record = RecordOf(window);
    if (!record)
        return 0;
    // Read before the switch overwrites it. A result of 0 may mean a missing window or an old
    // value of 0.
    const intptr_t before = GetWindowLongA(window, offset);
    switch (offset) {
    case GWL_WNDPROC:
        record->procedure = reinterpret_cast<WindowProcedure>(value);
        break;
    case GWL_ID:
        record->id = static_cast<int32_t>(value);
        break;
    case GWL_STYLE:
        // Only the stored bits change; nothing is sent or painted from here.
        record->style = static_cast<uint32_t>(value);
        break;
    case GWL_EXSTYLE:
        record->exStyle = static_cast<uint32_t>(value);
        break;
    default:
        record->extra[offset] = value;
    }
    return before;
}

bool SetWindowTextA(WindowHandle window, const char* text)
{
    return SendMessageA(window, WM_SETTEXT, 0, AsParam(text)) != 0;
}

int32_t GetWindowTextA(WindowHandle window, char* buffer, int32_t size)
{
    if (!buffer || size <= 0)
        return 0;
    // If the procedure leaves WM_GETTEXT unanswered, the caller still finds an empty string.
    buffer[0] = 0;
    return static_cast<int32_t>(SendMessageA(window, WM_GETTEXT, static_cast<WPARAM>(size), AsParam(buffer)));
}

int32_t GetClassNameA(WindowHandle window, char* buffer, int32_t size)
{
    const WindowRecord* record = RecordOf(window);
    if (!record || !record->windowClass || !buffer || size <= 0)
        return 0;
    return CopyText(record->windowClass->name, buffer, size);
}

bool SetPropA(WindowHandle window, const char* name, void* value)
{
    WindowRecord* record = RecordOf(window);
    // A value already stored under this name is replaced, and the old pointer is not freed.
    if (record)
        record->properties[name] = value;
    return record;
}

void* GetPropA(WindowHandle window, const char* name)
{
    const WindowRecord* record = RecordOf(window);
    if (!record)
        return nullptr;
    const auto found = record->properties.find(name);
    return found == record->properties.end() ? nullptr : found->second;
}

void* RemovePropA(WindowHandle window, const char* name)
{
    // Fetched before the entry is erased. What it points to is left alone and is the caller's to
    // deal with.
    void* const value = GetPropA(window, name);
    if (WindowRecord* record = RecordOf(window))
        record->properties.erase(name);
    return value;
}

WindowHandle FindWindowA(const char* className, const char* title)
{
    // The first match in child order wins. A null class name or title matches any window, and
    // otherwise the whole text must agree, regardless of case.
    for (const WindowRecord* window : DesktopRecord().children)
        if ((!className || strcasecmp(window->windowClass->name.c_str(), className) == 0) &&
            (!title || strcasecmp(window->text.c_str(), title) == 0))
            return window->handle;
    // Asked only when no window in the list above matches.
    return FindOtherWindow(className, title);
}
