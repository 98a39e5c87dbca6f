#pragma once

#include "PlugIns/Draft/Kit/Clump.h"

#include <unordered_map>

KitLight DraftLightOf(const ZVLight* light);

// Surfaces with the same artwork share one texture: a label is made and kept once, however many solids bear it.
class SharedTextures {
public:
    using Texture = std::shared_ptr<const KitTexture>;

    Texture Of(const ArtPicture& picture); // throws without memory
    void DropUnused();

private:
    std::unordered_map<std::size_t, Texture> textures; // by the hash of their pictures
};

// Both read the clump's owner, and throw without memory. Materials come after textures, and can be read again
// without them.
void DraftTexturePass(Clump& clump, SharedTextures& textures);
void DraftMaterialPass(Clump& clump);
