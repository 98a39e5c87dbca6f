#include "App/Document/Clipboard/DibPictures.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Document/Placing/ArtReaders.h"
#include "App/System/ScopedValue.h"
#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Metafiles.h"
#include "Platform/Shell/Exchange/Clipboard.h"
#include "Platform/Shell/Exchange/ClipboardData.h"
#include "Platform/Shell/Exchange/FormatList.h"
#include "Tests/App/Document/Placing/SampleFiles.h"

#include <numeric>
#include <random>

namespace {

using namespace std::string_literals;

std::unique_ptr<RasterArt> Converted(const std::string& dib)
{
    return GlobalDibToRasterArt(OwnedBlock(BlockOf(dib)).get());
}

const std::string kIndexed =
    PackedDib({.width = 3, .height = 1, .bitsPerPixel = 8, .colorsUsed = 2}, "\1\2\3\0\4\5\6\0\1\0\7\0"s);
const std::string kOneBit =
    PackedDib({.width = 10, .height = 1, .bitsPerPixel = 1}, "\0\0\0\0\x11\x11\x11\0\x80\x40\0\0"s);

TEST(DibPictures, ReadsWhatIsAllThereAndRefusesTheRest)
{
    const std::string plenty(64, '\0');
    const struct {
        const char* what;
        std::string dib;
        const char* pixels;
    } cases[] = {
        {"24 bits", TwoByTwoDib(), kTwoByTwo},
        {"32 bits", PackedDib({.width = 1, .height = 1, .bitsPerPixel = 32}, "\1\2\3\4"), "030201"},
        {"few colours, and an index beyond them", kIndexed, "060504 030201 070707"},
        {"1 bit", kOneBit, "111111 000000 000000 000000 000000 000000 000000 000000 000000 111111"},
        {"cut short", TwoByTwoDib().substr(0, 55), "none"},
        {"only part of a header", TwoByTwoDib().substr(0, 39), "none"},
        {"from the top down", PackedDib({.width = 1, .height = -1, .bitsPerPixel = 24}, plenty), "none"},
        {"compressed", PackedDib({.width = 1, .height = 1, .bitsPerPixel = 24, .compression = 1}, plenty), "none"},
        {"16 bits", PackedDib({.width = 1, .height = 1, .bitsPerPixel = 16}, plenty), "none"},
        {"a size that wraps", PackedDib({.width = 1 << 30, .height = 4, .bitsPerPixel = 32}, plenty), "none"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(PixelsOf(Converted(c.dib).get()), c.pixels) << c.what;
}

TEST(DibPictures, TheResolutionGivesTheSizeInPoints)
{
    for (const auto& [perMetre, side] : {std::pair{0, 4.0f}, {2835, 4.0f}, {3780, 3.0f}, {1, 4.0f}, {39, 4.0f}}) {
        const BITMAPINFOHEADER header = {.width = 4, .height = 4, .bitsPerPixel = 32, .pixelsPerMetreX = perMetre};
        Rect2D bounds;
        Converted(PackedDib(header, std::string(64, '\0')))->GetBoundsExact(bounds, false, nullptr);
        EXPECT_EQ(bounds.x1, side) << perMetre;
        EXPECT_EQ(bounds.y0, -side) << perMetre;
    }
}

TEST(DibPictures, APictureComesBackFromEachFormat)
{
    const TestDesktop desktop;
    const std::unique_ptr<RasterArt> picture = Converted(TwoByTwoDib());
    EXPECT_EQ(BytesOf(OwnedBlock(DibToPackedDib(*picture)).get()), TwoByTwoDib());

    // Of a size that is whole in hundredths of a millimetre too.
    std::string rows(24 * 24 * 3, '\0');
    std::iota(rows.begin(), rows.end(), 0);
    const std::unique_ptr<RasterArt> large =
        Converted(PackedDib({.width = 24, .height = 24, .bitsPerPixel = 24}, rows));
    for (const uint16_t format : {CF_DIB, CF_BITMAP, CF_METAFILEPICT}) {
        StorageMedium medium = {TymedForFormat(format), OfferData(*large, format)};
        EXPECT_TRUE(PixelsOf(TakeData(medium.handle, format).get()) == PixelsOf(large.get())) << format;
        ReleaseStgMedium(&medium);
    }
}

TEST(DibPictures, AMetafileIsAsLargeAsItsExtentsSay)
{
    const TestDesktop desktop;
    StorageMedium medium = {TYMED_MFPICT, OfferData(*Converted(TwoByTwoDib()), CF_METAFILEPICT)};
    const auto block = static_cast<GlobalHandle>(medium.handle);
    const struct {
        int32_t mode, x, y, width, height;
    } cases[] = {
        {MM_ANISOTROPIC, 2540, 1270, 96, 48}, {MM_LOENGLISH, 100, 200, 96, 192}, {MM_TEXT, 7, 7, 100, 100},
        {MM_ANISOTROPIC, 0, 9, 100, 100},     {MM_ISOTROPIC, -400, -300, 0, 0},  {MM_LOENGLISH, INT32_MAX, 9, 0, 0},
    };
    for (const auto& c : cases) {
        auto& record = *reinterpret_cast<METAFILEPICT*>(LockedBlock(block).bytes.data());
        record = {c.mode, c.x, c.y, record.metafile};
        const std::unique_ptr<RasterArt> art = MetafileToRasterArt(block);
        EXPECT_EQ(art ? art->raster->Width() : 0, c.width) << c.x;
        EXPECT_EQ(art ? art->raster->Height() : 0, c.height) << c.x;
    }
    ReleaseStgMedium(&medium);
}

// It is the sanitizers that judge this.
TEST(DibPictures, MutatedPicturesAreReadWithinTheirBytes)
{
    const TemporaryFolder folder;
    const ScopedValue silent(userInterface, &nobody);
    std::mt19937 random(1);
    const auto mutated = [&random](std::string bytes) {
        for (int count = random() % 3; count >= 0; --count)
            bytes[random() % bytes.size()] = static_cast<char>(random() % 2 ? random() : 1 << random() % 6);
        return random() % 4 ? bytes : bytes.substr(0, random() % bytes.size());
    };
    int read = 0;
    for (int round = 0; round < 1500; ++round) {
        for (const auto& [dib, colorBytes] : {std::pair{TwoByTwoDib(), 0}, {kIndexed, 8}, {kOneBit, 8}}) {
            read += Converted(mutated(dib)) != nullptr;
            folder.Write("picture", mutated(BitmapFileOf(dib, colorBytes)));
            ArtList art;
            const ImportResult result = ReadBitmapFile(FileSpec(folder.Program("picture").c_str()), art);
            ASSERT_EQ(result, art.IsEmpty() ? kImportRefused : kImported);
            read += art.Count();
        }
    }
    EXPECT_GT(read, 1000) << "the mutations leave too little to be read";
}

} // namespace
