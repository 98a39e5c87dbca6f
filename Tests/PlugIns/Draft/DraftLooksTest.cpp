/*
 * Checks that SharedTextures gives equal artwork the same texture and drops those that nobody else
 * holds.
 */
#include "PlugIns/Draft/DraftLooks.h"

#include <gtest/gtest.h>

static ArtPicture Plain(uint8_t gray)
{
    constexpr int32_t kSide = KitTexture::kSide;
    return {kSide, kSide, std::vector<ArtPicture::Pixel>(kSide * kSide, {0, gray, gray, gray})};
}

TEST(SharedTextures, AreOneForTheSameArtworkAsLongAsItIsUsed)
{
    SharedTextures textures;
    const SharedTextures::Texture white = textures.Of(Plain(255));
    // Held weakly, so DropUnused may free it, while white is kept by the owner above.
    std::weak_ptr<const KitTexture> black = textures.Of(Plain(0));
    EXPECT_EQ(textures.Of(Plain(255)), white);
    EXPECT_EQ(textures.Of(Plain(0)), black.lock());
    // Artwork without pixels is answered as a lack of memory.
    EXPECT_THROW(textures.Of({}), std::bad_alloc);
    textures.DropUnused();
    EXPECT_TRUE(black.expired());
    EXPECT_EQ(textures.Of(Plain(255)), white);
}
