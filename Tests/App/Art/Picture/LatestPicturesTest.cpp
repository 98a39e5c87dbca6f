/*
 * Checks that a picture kept under the number of a drawing comes back byte for byte. CopyTo fills
 * a picture that is already allocated, and refuses an unknown number or a different size.
 */
#include "App/Art/Picture/LatestPictures.h"

#include "App/Art/Picture/RasterData.h"

#include <gtest/gtest.h>
#include <numeric>

namespace {

std::vector<uint8_t> BytesOf(const RasterData& picture)
{
    return {picture.pixels, picture.pixels + picture.ByteCount()};
}

} // namespace

TEST(LatestPictures, AreCopiedAsTheyWere)
{
    LatestPictures kept;
    RasterData plain, varied, found;
    for (RasterData* const picture : {&plain, &varied, &found})
        ASSERT_TRUE(picture->AllocateRGB(300, 7));
    plain.Fill({1, 2, 3, 4});
    // The values wrap after 255, so half of the bytes vary and half do not.
    std::iota(varied.pixels, varied.pixels + varied.ByteCount() / 2, uint8_t{0}); // the rest stays alike
    kept.Keep(plain, 1);
    kept.Keep(varied, 2);
    for (const auto& [drawing, picture] : {std::pair(1, &plain), {2, &varied}}) {
        ASSERT_TRUE(kept.CopyTo(found, drawing));
        EXPECT_EQ(BytesOf(found), BytesOf(*picture)) << drawing;
    }
    EXPECT_FALSE(kept.CopyTo(found, 3));
    RasterData smaller;
    ASSERT_TRUE(smaller.AllocateRGB(300, 6));
    EXPECT_FALSE(kept.CopyTo(smaller, 1));
}

TEST(LatestPictures, KeepsThoseOfManyLabelsInLittleMemory)
{
    LatestPictures kept;
    RasterData label;
    ASSERT_TRUE(label.AllocateRGB(512, 512));
    // At 4 bytes a pixel, each label takes 1 MiB as it stands, 200 MiB in all; even so the first
    // must still be there.
    for (int drawing = 0; drawing < 200; ++drawing)
        kept.Keep(label, drawing);
    EXPECT_TRUE(kept.CopyTo(label, 0));
}
