#pragma once

#include "PlugIns/Metafile/Import/MetafileInput.h"

// One of the host's objects that has not been handed to its parent yet.
using MadeObject = std::unique_ptr<ZVObject, void (*)(ZVObject*)>;

MadeObject Made(ZVObject* object, void (*dispose)(ZVObject*)); // null is a lack of memory
MadeObject NewSolid(ZVObject* parent);

// A solid of the geometry, with the attributes that follow it in the file. Null for what the host has no solid for.
MadeObject MetafileImportGeometry(MetafileInput& input, const MetafileObject& geometry, ZVObject* parent);

// Adds the surface that the object holds in the program's own form; false when it holds none.
bool MetafileImportOwnSurface(const MetafileObject& object, ZVObject* solid);
