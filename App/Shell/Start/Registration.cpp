/*
 * Keeps the file types in the registry in step with a table of keys and default values, and calls
 * on the desktop entry for the rest. Entries builds the table afresh from the program's present
 * path, so a program that has been moved no longer matches and is registered again at its next
 * start. Writing and checking use the same table; removal has its own list of keys.
 */
#include "App/Shell/Start/Registration.h"

#include "App/Framework/Application/DataFiles.h"
#include "App/Shell/Start/DesktopEntry.h"
#include "Platform/Kernel/Registry.h"
#include "Platform/Kernel/TextCode.h"

#include <algorithm>
#include <vector>

namespace {

constexpr char kDocumentClass[] = "Zentu.Vertiscape", kPlugInClass[] = "Vertiscape.PlugIn";

struct Entry {
    std::string key, value;
};

std::vector<Entry> Entries()
{
    const std::string program = ProgramFilePath(), document = kDocumentClass, plugIn = kPlugInClass;
    return {
        {".vsc", document},
        {document, "Zentu Vertiscape"},
        {document + "\\DefaultIcon", program + ",1"},
        {document + "\\shell", ""},
        {document + "\\shell\\open", ""},
        {document + "\\shell\\open\\command", program + " %1"},
        {document + "\\shell\\print\\command", program + " /p %1"},
        {".zvp", plugIn},
        {plugIn + "\\DefaultIcon", program + ",2"},
    };
}

void SetClassesRootKey(const Entry& entry)
{
    RegistryKey key;
    // A key that can't be made is skipped, and the others are still tried.
    if (RegCreateKeyExA(HKEY_CLASSES_ROOT, entry.key.c_str(), &key) != 0)
        return;
    // No name means the key's default value. The size counts the closing NUL.
    RegSetValueExA(key, nullptr, REG_SZ, entry.value.c_str(), static_cast<uint32_t>(entry.value.size() + 1));
    RegCloseKey(key);
}

bool HasSwitch(const std::string& commandTail, const std::string& name)
{
    // Upper case makes the switch match however it is typed, so the name must be given in
    // capitals. As the dash or slash must stand right before it, "-UNREGSERVER" doesn't count as
    // "REGSERVER".
    const std::string tail = UpperCase(commandTail);
    return tail.find('-' + name) != std::string::npos || tail.find('/' + name) != std::string::npos;
}

} // namespace

std::string GetClassesRootKey(const std::string& name)
{
    RegistryKey key;
    if (RegOpenKeyExA(HKEY_CLASSES_ROOT, name.c_str(), &key) != 0)
        return {};
    char value[4096] = "";
    // One byte less than the buffer, which starts out zeroed, so a value without its own NUL still
    // ends.
    uint32_t type = 0, size = sizeof value - 1;
    const bool isRead = RegQueryValueExA(key, nullptr, &type, value, &size) == 0;
    RegCloseKey(key);
    return isRead ? value : "";
}

void RegisterFileTypes()
{
    {
        const RegistryChanges together;
        std::ranges::for_each(Entries(), SetClassesRootKey);
    }
    WriteDesktopEntry();
}

void UnregisterFileTypes()
{
    for (const char* key : {".vsc", ".zvp", kDocumentClass, kPlugInClass})
        RegDeleteKeyA(HKEY_CLASSES_ROOT, key);
    RemoveDesktopEntry();
}

bool IsFileTypeRegistrationCurrent()
{
    return IsDesktopEntryCurrent() && std::ranges::all_of(Entries(), [](const Entry& entry) {
               return GetClassesRootKey(entry.key) == entry.value;
           });
}

bool HandleRegistrationSwitch(const std::string& commandTail)
{
    const bool registers = HasSwitch(commandTail, "REGSERVER"), unregisters = HasSwitch(commandTail, "UNREGSERVER");
    // With both switches given, registering wins. With neither, the registry and desktop are
    // written only if something differs.
    if (unregisters && !registers)
        UnregisterFileTypes();
    else if (registers || !IsFileTypeRegistrationCurrent())
        RegisterFileTypes();
    return !registers && !unregisters;
}
