#pragma once

#include <cstdint>
#include <string>

// The program itself (null), a library of code, or a file that is only read for its resources.
using ModuleHandle = struct ModuleRecord*;

// A library whose name has no folder is looked for beside the program; "ZVRes.dll" finds the resource file ZVRes.
ModuleHandle LoadLibraryA(const char* path);
constexpr uint32_t LOAD_LIBRARY_AS_DATAFILE = 2; // runs none of its code
ModuleHandle LoadLibraryExA(const char* path, uint32_t flags);
bool FreeLibrary(ModuleHandle module);
void* GetProcAddress(ModuleHandle module, const char* name);

// The length; a path that does not fit is cut.
uint32_t GetModuleFileNameA(ModuleHandle module, char* buffer, uint32_t size);

struct SystemVersion {
    uint32_t majorVersion = 4;
    uint32_t minorVersion = 0;
    uint32_t platformId = 2; // printers then take PostScript through escape 4115
};
bool GetVersionExA(SystemVersion* version);
// Tests go the ways that the program keeps for other systems.
void SetSystemVersion(const SystemVersion& version);

// Starts a program in the background, without a shell. Above 31 when it runs.
uint32_t WinExec(const char* command, int32_t show);

// What the program was called with, as its main function wants it: real paths as its own, joined by blanks.
std::string CommandTail(int count, char** arguments);
