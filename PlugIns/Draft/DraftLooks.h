#pragma once

#include "PlugIns/Draft/Kit/Clump.h"

#include <unordered_set>

KitLight DraftLightOf(const ZVLight* light);

// Surfaces with the same artwork share one texture: a label is kept once, however many solids bear it.
class SharedTextures {
public:
    using Texture = std::shared_ptr<const KitTexture>;

    Texture Keep(std::unique_ptr<KitTexture> made); // or the same one, if it is there; null for null
    void DropUnused();

private:
    struct HashOfTexels {
        std::size_t operator()(const Texture& texture) const;
    };
    struct HaveSameTexels {
        bool operator()(const Texture& a, const Texture& b) const { return a->texels == b->texels; }
    };

    std::unordered_set<Texture, HashOfTexels, HaveSameTexels> textures;
};

// Both read the clump's owner, and throw without memory. Materials come after textures, and can be read again
// without them.
void DraftTexturePass(Clump& clump, SharedTextures& textures);
void DraftMaterialPass(Clump& clump);
