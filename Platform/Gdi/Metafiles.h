#pragma once

#include "Platform/Gdi/GdiObjects.h"

// Drawing that is recorded and played again: the window origin and extent, and pictures of StretchDIBits.
using MetafileHandle = struct Metafile*;

DeviceContext CreateMetaFileA();
// The context is gone; null when something could not be recorded.
MetafileHandle CloseMetaFile(DeviceContext dc);
bool PlayMetaFile(DeviceContext dc, MetafileHandle metafile);
MetafileHandle CopyMetaFileA(MetafileHandle metafile);
bool DeleteMetaFile(MetafileHandle metafile);

// The clipboard's form, in a global memory block.
struct METAFILEPICT {
    int32_t mappingMode = 0;
    int32_t xExtent = 0, yExtent = 0; // in the units of the mapping mode; hundredths of a millimetre when it has none
    MetafileHandle metafile = nullptr;
};
