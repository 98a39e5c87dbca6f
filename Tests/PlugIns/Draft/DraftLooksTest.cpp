#include "PlugIns/Draft/DraftLooks.h"

#include <gtest/gtest.h>

static std::unique_ptr<KitTexture> Plain(uint8_t gray)
{
    auto texture = std::make_unique<KitTexture>();
    texture->texels.fill(KitTexture::TexelOf(gray, gray, gray));
    return texture;
}

TEST(SharedTextures, AreOneForTheSameArtworkAsLongAsItIsUsed)
{
    SharedTextures textures;
    const SharedTextures::Texture white = textures.Keep(Plain(255));
    std::weak_ptr<const KitTexture> black = textures.Keep(Plain(0));
    EXPECT_EQ(textures.Keep(Plain(255)), white);
    EXPECT_EQ(textures.Keep(Plain(0)), black.lock());
    EXPECT_EQ(textures.Keep(nullptr), nullptr);
    textures.DropUnused();
    EXPECT_TRUE(black.expired());
    EXPECT_EQ(textures.Keep(Plain(255)), white);
}
