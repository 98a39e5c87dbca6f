#pragma once

#include "PlugIns/Raster/Tables/Context.h"

// Fills in the context's tables of data types and file formats.
void NiInstallFormats(NiContext& context);

// Four bytes a pixel from the top row down, and nothing else: the size is the option "resolution".
NiStatus PIXSetup(NiTable* table);

// Written with the options "pixeldepth" (8, 15, 16, 24 or 32) and "compress". It is known by its name's ending.
NiStatus TGASetup(NiTable* table);
bool TGATest(const char* path, const char* fileName);

// Only read.
NiStatus BMPSetup(NiTable* table);
bool BMPTest(const char* path, const char* fileName);
