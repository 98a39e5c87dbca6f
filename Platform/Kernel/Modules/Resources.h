#pragma once

#include "Platform/Kernel/Modules/Modules.h"
#include "Platform/Kernel/Modules/NameOrNumber.h"
#include "Platform/Kernel/Parameters.h"

// The program's texts, menus, dialogs and pictures, and what a plug-in says of itself. Resources/*.rc sources become
// the file ZVRes or a section of a plug-in's shared object when the program is built.
constexpr int RT_CURSOR = 1, RT_BITMAP = 2, RT_ICON = 3, RT_MENU = 4, RT_DIALOG = 5, RT_STRING = 6, RT_ACCELERATOR = 7,
              RT_RCDATA = 8;

using ResourceHandle = const struct ResourceEntry*;

// Null when there is none. Names are matched without regard to case.
ResourceHandle FindResourceA(ModuleHandle module, NameOrNumber name, NameOrNumber type);
uint32_t SizeofResource(ModuleHandle module, ResourceHandle resource);
// The bytes stay where they are until the module is freed; null for a null resource, and for one without bytes.
ResourceHandle LoadResource(ModuleHandle module, ResourceHandle resource);
const void* LockResource(ResourceHandle resource);
void FreeResource(ResourceHandle resource);
// For readers that are given no size: how many bytes can be read from there on, 0 when it lies in no resource.
size_t ResourceBytesFrom(const void* data);

// The procedure answers false to end the walk. The answer is false when there was none or the walk was ended.
using ResourceNameProcedure = bool (*)(ModuleHandle module, NameOrNumber type, NameOrNumber name, LPARAM context);
bool EnumResourceNamesA(ModuleHandle module, NameOrNumber type, ResourceNameProcedure procedure, LPARAM context);

// The characters copied, without the NUL that always follows; 0 when there is no such text. What does not fit is cut.
int32_t LoadStringA(ModuleHandle module, uint32_t number, char* buffer, int32_t size);
