#pragma once

#include "PlugIns/Draft/Kit/Clump.h"

KitLight DraftLightOf(const ZVLight* light);

// Both read the clump's owner, and throw without memory. Materials come after textures, and can be read again
// without them.
void DraftTexturePass(Clump& clump);
void DraftMaterialPass(Clump& clump);
