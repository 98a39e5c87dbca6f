#pragma once

#include "PlugIns/Draft/Kit/Clump.h"

// Of a solid, with a surface for each of its own, or of an artwork. Curves become four chords.
Clump DraftMakeClump(ZVObject* object);

int32_t DraftWorkOf(ZVObject* object); // in the host's units of progress
