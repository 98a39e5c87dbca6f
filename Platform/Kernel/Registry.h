#pragma once

#include <cstdint>

// Named settings that programs share, in a file of the user's own configuration folder. What the desktop itself knows
// of file types (who opens ".htm") is answered under HKEY_CLASSES_ROOT too, where the file has nothing.
using RegistryKey = struct RegistryNode*;
extern const RegistryKey HKEY_CLASSES_ROOT;

constexpr uint32_t REG_SZ = 1;

// Each answers 0 when it succeeds. Names are joined by backslashes and matched without regard to case. `name` and
// `value` null: the default value.
int32_t RegCreateKeyExA(RegistryKey parent, const char* name, RegistryKey* key);
int32_t RegOpenKeyExA(RegistryKey parent, const char* name, RegistryKey* key);
int32_t RegSetValueExA(RegistryKey key, const char* value, uint32_t type, const void* data, uint32_t size);
// `size` is the room in bytes and becomes the bytes used, the NUL included.
int32_t RegQueryValueExA(RegistryKey key, const char* value, uint32_t* type, void* data, uint32_t* size);
int32_t RegCloseKey(RegistryKey key);
// With everything below it.
int32_t RegDeleteKeyA(RegistryKey parent, const char* name);

// While one lives, changes are only gathered; its end writes them all at once. One at a time.
class RegistryChanges {
public:
    RegistryChanges();
    ~RegistryChanges();
    RegistryChanges(const RegistryChanges&) = delete;
    void operator=(const RegistryChanges&) = delete;
};

// Tests keep theirs in a file of their own; null gives the user's back.
void SetRegistryFile(const char* realPath);
