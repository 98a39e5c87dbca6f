#include "App/Art/Paint/Hasher.h"

#include <gtest/gtest.h>
#include <unordered_set>

// Pictures are found by their hash alone.
TEST(Hasher, TellsAllSmallPicturesOfFourColorsApart)
{
    constexpr uint32_t kColors[] = {0, 0x80000000, 0xFF000000, 0xFFFFFF00}; // black, navy, blue and white in bytes
    constexpr uint32_t kPictures = 1 << 16;
    std::unordered_set<uint64_t> hashes;
    for (uint32_t picture = 0; picture < kPictures; ++picture) {
        uint32_t pixels[8];
        for (int i = 0; i < 8; ++i)
            pixels[i] = kColors[picture >> 2 * i & 3];
        Hasher hasher;
        hasher.AddBytes(pixels, sizeof pixels);
        hashes.insert(hasher.GetLong());
    }
    EXPECT_EQ(hashes.size(), kPictures);
}
