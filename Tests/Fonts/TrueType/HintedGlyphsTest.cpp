#include "Fonts/FontBytes.h"
#include "Tests/Fonts/TestFonts.h"
#include "Tests/Fonts/TrueType/ScalerFixture.h"
#include "Tests/Fonts/Witness.h"

#include <gtest/gtest.h>

namespace {

// In 64ths of a pixel.
long LargestMiss(const Polygon& ours, const FT_Outline& theirs)
{
    long miss = 0;
    for (int i = 0; i < theirs.n_points; ++i)
        miss =
            std::max({miss, std::abs(theirs.points[i].x - ours.at(i).x), std::abs(theirs.points[i].y - ours.at(i).y)});
    return miss;
}

// Now and then a half rounds the other way, or a font lists its exceptions unsorted; then a stem is a pixel off.
TEST(HintedGlyphs, NearlyAllLieWhereTheWitnessPutsThem)
{
    std::vector<std::string> paths = FontFilesIn("truetype/liberation", ".ttf");
    paths.push_back(kDejaVuSans);
    for (const std::string& path : paths) {
        ScalerFixture scaler(ReadFontFile(path, 0, SIZE_MAX));
        int misses = 0;
        std::vector<uint8_t> bitmap(4096);
        for (const int size : {9, 12, 30}) {
            Witness witness(path, size);
            ASSERT_EQ(scaler.SetSize(size), kScalerOk);
            for (uint32_t glyph = 0; glyph < 300; ++glyph) {
                ASSERT_EQ(scaler.Fit(glyph), kScalerOk) << path << glyph;
                misses += LargestMiss(scaler.Points(), witness.Load(glyph, Witness::kHintedBits)->outline) > 8;
                ASSERT_EQ(ScalerMeasureBitmap(scaler.state), kScalerOk) << path << glyph;
                ASSERT_EQ(ScalerScanGlyph(scaler.state, bitmap.data()), kScalerOk) << path << glyph;
            }
        }
        EXPECT_LT(misses, 18) << path;
    }
}

} // namespace
