/*
 * Keeps the window classes in one list, where they are found by name, regardless of case, or by
 * atom. FindClass and RegisterClassA first see to it that the system classes are there. The
 * records lie on the heap, so pointers to them hold while the list grows, until their class is
 * unregistered.
 */
#include "Platform/User/Windows/WindowClasses.h"
#include "Platform/User/Controls/SystemClasses.h"

#include <strings.h>
#include <utility>

static std::vector<std::unique_ptr<ClassRecord>> classes;
static uint16_t nextAtom = 0xC000;

static ClassRecord* FindByName(const char* name)
{
    for (const std::unique_ptr<ClassRecord>& record : classes)
        if (strcasecmp(record->name.c_str(), name) == 0)
            return record.get();
    return nullptr;
}

static ClassRecord* AddClass(const WindowClass& windowClass, uint16_t atom)
{
    // A name that is already taken is refused, also when it differs only in case.
    if (!windowClass.name || !windowClass.procedure || FindByName(windowClass.name))
        return nullptr;
    classes.push_back(std::make_unique<ClassRecord>());
    ClassRecord* record = classes.back().get();
    record->values = windowClass;
    record->name = windowClass.name;
    // Points at the record's own copy, so the caller's string may go away after registering.
    record->values.name = record->name.c_str();
    // An atom of 0 asks for the next free number: first 0xC000, then 0xC001.
    record->atom = atom ? atom : nextAtom++;
    return record;
}

static void AddSystemClasses()
{
    static bool isDone = false;
    // The flag is set before the work starts, so a lookup made while registering does not begin it
    // again.
    if (std::exchange(isDone, true))
        return;
    RegisterControlClasses();
    RegisterDialogClass();
    RegisterMenuClass();
    RegisterDocumentClass();
}

void RegisterSystemClass(const WindowClass& windowClass, uint16_t atom)
{
    if (ClassRecord* record = AddClass(windowClass, atom))
        record->isSystem = true;
}

ClassRecord* FindClass(NameOrNumber name)
{
    AddSystemClasses();
    if (name.Name())
        return FindByName(name.Name());
    for (const std::unique_ptr<ClassRecord>& record : classes)
        if (record->atom == name.Number())
            return record.get();
    return nullptr;
}

bool RegisterClassA(const WindowClass* windowClass)
{
    AddSystemClasses();
    return windowClass && AddClass(*windowClass, 0);
}

bool UnregisterClassA(const char* name)
{
    const ClassRecord* record = name ? FindByName(name) : nullptr;
    // Windows still refer to the record of their class, so it must stay while any are counted.
    if (!record || record->isSystem || record->windowCount > 0)
        return false;
    std::erase_if(classes, [&](const std::unique_ptr<ClassRecord>& other) { return other.get() == record; });
    return true;
}

bool GetClassInfoA(NameOrNumber name, WindowClass* windowClass)
{
    const ClassRecord* record = FindClass(name);
    // When no class is found, the caller's structure is left untouched.
    if (record)
        *windowClass = record->values;
    return record;
}
