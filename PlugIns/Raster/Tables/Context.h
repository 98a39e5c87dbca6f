#pragma once

#include "PlugIns/Raster/Library/Core/Memory.h"
#include "PlugIns/Raster/Library/Core/Status.h"

struct NiPrimClass;
struct NiTable;
struct NiUserProc;

using NiFormatSetup = NiStatus (*)(NiTable* table);
using NiFormatTest = bool (*)(const char* path, const char* fileName);

// What the renderers, procedures and tables of one user of the library share. It must outlive them.
struct NiContext {
    uint16_t randomState = 2415; // every procedure draws from this one sequence
    NiErrorCallback errorCallback = nullptr;
    NiText searchPath; // the folders of table files, separated by blanks

    int32_t dataTypeCount = 0;
    int32_t formatCount = 0;
    const int32_t* dataTypeSizes = nullptr; // bytes of an element, by data type
    const int32_t* formatDims = nullptr;    // axes less one, by file format
    const NiFormatSetup* formatSetup = nullptr;
    const NiFormatTest* formatTest = nullptr;

    int32_t mode = 0;                // no renderer can be made unless it is 0
    NiUserProc* userProcs = nullptr; // the application's own list
    NiPrimClass* userPrimClasses = nullptr;
    uint16_t userPrimClassCount = 0;
    uint32_t nextPrimitiveId = 1;
    uint32_t rayCounter = 1; // the id of the next ray
    NiPrimClass* builtinPrimClasses = nullptr;
};

NiStatus NfContextNew(NiContext*& context, int32_t mode = 0);
// Tables and caches are not released: their owners do that first.
NiStatus NfContextFree(NiContext* context);

struct NiContextFreer {
    void operator()(NiContext* context) const { NfContextFree(context); }
};
using NiOwnedContext = std::unique_ptr<NiContext, NiContextFreer>;

// Keeps a copy; null for no path.
NiStatus NfSetSearchPath(NiContext* context, const char* path);
