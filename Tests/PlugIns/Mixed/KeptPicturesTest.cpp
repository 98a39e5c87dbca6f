/*
 * Tests how long KeptPictures holds a picture and how much memory it takes. The fixture's single
 * pixel buffer is both the source for Keep and the target for CopyTo, and the addresses of two
 * ints serve as scenes.
 */
#include "PlugIns/Mixed/KeptPictures.h"

#include "Tests/App/System/MemoryGrowth.h"

#include <gtest/gtest.h>

namespace {

class Kept : public testing::Test {
protected:
    MixedPicture PictureOf(int32_t megabytes)
    {
        // A megabyte is one row of 1 << 18 pixels with four bytes each. Shrinking the vector keeps
        // its storage.
        pixels.resize(static_cast<size_t>(megabytes) << 18);
        return {.bytes = pixels.front().data(), .rowBytes = 1 << 20, .width = 1 << 18, .height = megabytes};
    }

    bool Has(const std::string& recipe, int& scene) { return kept.CopyTo(PictureOf(1), recipe, FaceOf(scene)); }

    static const ZVObject* FaceOf(int& scene) { return reinterpret_cast<const ZVObject*>(&scene); }

    KeptPictures kept;
    std::vector<MixedPixel> pixels;
    int document = 0, copy = 0;
};

TEST_F(Kept, StaysUntilTheLastOfItsScenesGoes)
{
    kept.Keep(PictureOf(1), "shared", FaceOf(document));
    kept.Keep(PictureOf(1), "copy", FaceOf(copy));
    // Both scenes now use "shared", while "copy" has one user.
    ASSERT_TRUE(Has("shared", copy));
    kept.Forget(FaceOf(copy));
    EXPECT_FALSE(Has("copy", document));
    EXPECT_TRUE(Has("shared", document));
    kept.Forget(FaceOf(document));
    EXPECT_FALSE(Has("shared", document));
}

TEST_F(Kept, SmallOnesDoNotHoldTheMemoryOfLargeOnes)
{
    // Grows the buffer to its largest size first, so that later allocations belong to `kept`
    // alone.
    PictureOf(32);
    const size_t before = AllocatedBytes();
    const auto keepMany = [&](int32_t megabytes, int32_t all, int& scene) {
        for (int32_t name = 0; name < all; name += megabytes)
            kept.Keep(PictureOf(megabytes), std::to_string(name), FaceOf(scene));
    };
    keepMany(32, 256, document);
    keepMany(1, 100, copy);
    EXPECT_LT(AllocatedBytes() - before, 130u << 20);
    kept.Forget(FaceOf(document));
    // The hundred small pictures may remain, but nothing of the large ones.
    EXPECT_LT(AllocatedBytes() - before, 102u << 20);
}

} // namespace
