#pragma once

#include "PlugIns/Raster/Tables/Table.h"

// Tables from files that exist. `path` names the folders to look in, separated by blanks, and may be null. The
// descriptor's options: "format" (its number, where the file doesn't show it), "curlevel", "singlelevel", "aspect" and
// those of the format.

NiStatus NiTableFindFormat(const char* path, const char* fileName, NiContext* context, NiOrganisation& format,
                           const char* descriptor);

// Shapes a new file-resident table, whose rows are then read as `dataType`.
NiStatus NfTableOpen(NiTable* table, NiDataType dataType, const char* path, const char* fileName, int32_t mode,
                     const char* descriptor);

// Shapes and fills a new memory-resident table.
NiStatus NfTableFromFile(NiTable* target, NiDataType dataType, const char* name, const char* path, const char* fileName,
                         const char* descriptor);

struct NiTableStats {
    NiOrganisation organisation = NiOrganisation::None;
    uint32_t flags = 0;
    int32_t dimCount = 0;
    int32_t size[2] = {};
    int32_t aspect[2] = {};
};

// What a file holds, and its description where there is a buffer.
NiStatus NfTableStats(const char* path, const char* fileName, NiContext* context, NiTableStats* stats, char* descBuf,
                      int32_t descBufSize, const char* descriptor);
