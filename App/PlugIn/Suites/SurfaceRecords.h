#pragma once

#include "Platform/Kernel/GlobalMemory.h"

class PaintAttributeTable;
class Surface3D;

// A surface's record, as the newest documents have it, alone in a block of global memory. False on failure.

bool WriteObjectNative(Surface3D& surface, GlobalHandle block, PaintAttributeTable& attributes); // the block grows

// Into a patch mesh or a region, which stays as it is when the block begins with another kind of record.
bool ReadSurfaceFromGlobal(Surface3D& surface, GlobalHandle block, PaintAttributeTable& attributes);
