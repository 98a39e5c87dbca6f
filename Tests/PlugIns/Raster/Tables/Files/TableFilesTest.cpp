/*
 * Saves tables in every format listed here, reads them back and compares pixels, bytes or status
 * codes. TableFiles supplies the depth maps and one sample of each kind, which the tests for wrong
 * files, lack of memory and mutated files build on. Contents are checked both loaded into memory
 * and read through an open file. Further tests pin the byte layout, so a change that still reads
 * its own files but breaks existing ones is noticed.
 */
#include "PlugIns/Raster/Tables/MipRecord.h"
#include "PlugIns/Raster/Tables/Pyramids.h"
#include "PlugIns/Raster/Tables/TableCache.h"
#include "PlugIns/Raster/Tables/TableOpen.h"
#include "Tests/PlugIns/Raster/Tables/TableBench.h"

#include <random>

namespace {

using namespace std::string_literals;
using enum NiDataType;
using enum NiOrganisation;

// Repeated in the read options of PIX, whose reader has to be told both format and resolution;
// change them together.
constexpr NiExtent kExtent{23, 27};
constexpr NiDataType kColorTypes[] = {RGBA8, RGB8, RGBA8Run};

const struct ImageFormat {
    NiOrganisation format;
    const char *name, *writeOptions, *readOptions;
} kImageFormats[] = {
    {RunFile, "runs", "", ""},
    {ImageFile, "image", "", ""},
    {TGA, "plain.tga", "", ""},
    {TGA, "packed.TGA", "compress=1", ""},
    {PIX, "pix", "", "format=12 resolution=23,27"},
};

struct TableFiles : TableBench {
    NiTableRef DepthMapOf(const std::vector<NiDepthTexel>& texels)
    {
        // The record's values need no meaning as a whole; they only have to come back unchanged,
        // as GiveBackDepthsOrShowThemInGrey compares it byte by byte.
        NiTableRef map = Make(Depth, {int32_t(texels.size()), 1}, DepthMap);
        Write(map.get(), {}, texels);
        *map->extra.depth = {1, 100, 10, 20, 3, 4, 50, 60, 3, 6, 4, 4, 2.5f, {7, 8, 9}};
        return map;
    }

    // One of each kind, and what to read it as.
    std::vector<std::tuple<const char*, const char*, NiDataType>> SaveSamples()
    {
        std::vector<std::tuple<const char*, const char*, NiDataType>> samples;
        const NiTableRef image = Image(Pattern(kExtent, true), kExtent);
        for (const ImageFormat& f : kImageFormats) {
            Save(image.get(), f.format, f.name, f.writeOptions);
            for (const NiDataType type : kColorTypes)
                samples.emplace_back(f.name, f.readOptions, type);
        }
        Save(Pyramid(image.get()).get(), MipFile, "mip");
        Save(BumpMap(image.get()).get(), BumpMipFile, "bump");
        Save(DepthMapOf({{10, 1, 2}, {15, 3, 4}}).get(), DepthFile, "depth");
        samples.insert(samples.end(),
                       {{"mip", "", RGB8}, {"bump", "", Bump}, {"depth", "", Depth}, {"depth", "", RGBA8}});
        return samples;
    }
};

TEST_F(TableFiles, GiveBackImagesAsEveryTypeOfColour)
{
    for (const ImageFormat& f : kImageFormats) {
        for (const NiDataType written : kColorTypes) {
            Save(Image(Pattern(kExtent, true), kExtent, written).get(), f.format, f.name, f.writeOptions);
            for (const NiDataType read : kColorTypes) {
                SCOPED_TRACE(testing::Message() << f.name << ' ' << int(written) << ' ' << int(read));
                // Alpha survives only if neither side is RGB8; otherwise the pixels come back
                // opaque.
                const Pixels expected = Pattern(kExtent, written != RGB8 && read != RGB8);
                EXPECT_EQ(PixelsOf(Load(read, f.name, f.readOptions).get()), expected);
                EXPECT_EQ(PixelsOf(Open(read, f.name, f.readOptions).get()), expected);
            }
        }
    }
}

TEST_F(TableFiles, AreCopiedIntoEachOtherAndReadInAnyOrder)
{
    const Pixels pixels = Pattern(kExtent, true);
    std::mt19937 random(1);
    for (const ImageFormat& from : kImageFormats) {
        Save(Image(pixels, kExtent).get(), from.format, from.name, from.writeOptions);
        for (const ImageFormat& to : kImageFormats) {
            // The old name stays at the end because it carries the suffix of the TGA files.
            const std::string name = "copy of "s + to.name;
            // Copies from file to file, since the source is merely opened and not loaded.
            Save(Open(RGBA8, from.name, from.readOptions).get(), to.format, name.c_str(), to.writeOptions);
            const NiTableRef copy = Open(RGBA8, name.c_str(), to.readOptions);
            for (int round = 0; round < 40; ++round) {
                // Up to 60 pixels span several rows of 23. The + 1 lets the last possible start be
                // drawn too. With a fixed seed the positions are the same in every run.
                const int32_t count = 1 + random() % 60, first = random() % (pixels.size() - count + 1);
                ASSERT_EQ(Read<NiRGBA8>(copy.get(), {first % kExtent.width, first / kExtent.width}, count),
                          Pixels(pixels.begin() + first, pixels.begin() + first + count))
                    << from.name << " to " << to.name;
            }
        }
    }
}

TEST_F(TableFiles, GiveBackRows)
{
    for (const NiDataType type : kColorTypes) {
        const Pixels pixels = Pattern({40, 1}, type != RGB8);
        // A height of 0 makes a table with a single dimension, though it holds the pixels of a 40
        // by 1 pattern.
        Save(Image(pixels, {40, 0}, type).get(), WordRowFile, "words");
        EXPECT_EQ(PixelsOf(Load(type, "words").get()), pixels);
    }
    const NiTableRef bytes = Make(Byte, {2}, Array1D);
    Write<uint8_t>(bytes.get(), {}, {7, 200});
    Save(bytes.get(), ByteRowFile, "bytes");
    EXPECT_EQ(BytesOf(Load(Byte, "bytes").get()), BytesOf(bytes.get()));
    // A byte is repeated in all four channels, alpha included.
    EXPECT_EQ(PixelsOf(Load(RGBA8, "bytes").get()), (Pixels{{7, 7, 7, 7}, {200, 200, 200, 200}}));
}

TEST_F(TableFiles, GiveBackPyramidsWholeOrOneLevel)
{
    for (const auto& [type, format] : {std::pair{RGBA8, MipFile}, {RGB8, MipFile}, {RGBA8, WordMipFile}}) {
        const NiTableRef pyramid = Pyramid(Image(Pattern(kExtent, true), kExtent, type).get());
        // Selects the level that PixelsOf then returns: 23 by 27 halved twice and rounded down is
        // 5 by 6. Saving still writes all the levels, as the comparison of bytes below shows.
        NfTableSetLevel(pyramid.get(), 2);
        Save(pyramid.get(), format, "mip");
        const Pixels second = PixelsOf(pyramid.get());
        ASSERT_EQ(second.size(), 5u * 6);
        EXPECT_EQ(BytesOf(Load(type, "mip").get()), BytesOf(pyramid.get()));
        EXPECT_EQ(PixelsOf(Load(type, "mip", "curlevel=2").get()), second);
        // A single level is an ordinary image, so it can be loaded as RGBA8Run, which is refused
        // for a whole pyramid.
        const NiTableRef single = Load(RGBA8Run, "mip", "singlelevel=2");
        EXPECT_EQ(single->organisation, Array2D);
        EXPECT_EQ(PixelsOf(single.get()), second);
    }
}

TEST_F(TableFiles, GiveBackDepthsOrShowThemInGrey)
{
    // In grey, 10 is black and 20 white, and 15 gives 127.5, cut to 127. The depth of 0 lies
    // outside that range and shows as red.
    const NiTableRef map = DepthMapOf({{10, -1, 2}, {15, 3, 4}, {20, 5, 6}, {0, 0, 0}});
    Save(map.get(), DepthFile, "depth");
    const NiTableRef loaded = Load(Depth, "depth");
    EXPECT_EQ(BytesOf(loaded.get()), BytesOf(map.get()));
    EXPECT_EQ(std::memcmp(loaded->extra.depth, map->extra.depth, sizeof(NiDepthRecord)), 0);
    EXPECT_EQ(PixelsOf(Load(RGBA8Run, "depth").get()),
              (Pixels{{0, 0, 0, 255}, {127, 127, 127, 255}, {255, 255, 255, 255}, kRed}));

    Save(Make(Depth, {0, 0}, DepthMap).get(), DepthFile, "empty");
    EXPECT_TRUE(Load(Depth, "empty")->IsEmpty());
}

TEST_F(TableFiles, OfTheOwnFormatHaveTheirLayout)
{
    {
        const NiTableRef file = Make(RGB8, {3, 1}, RunFile, "runs");
        NfTableSetDescriptor(file.get(), std::string(200, 'd').c_str());
        file->Set(NiTable::opaque | NiTable::headerFlag2);
        // A run file has to be written from its first pixel on; the refused attempt must leave no
        // trace in the bytes below.
        EXPECT_EQ(Write<NiRGB8>(file.get(), {1, 0}, {{}}), TABLE_ERROR | SEQUENTIAL_WRITE_ONLY);
        Write<NiRGB8>(file.get(), {}, {{1, 2, 3}, {1, 2, 3}, {4, 5, 6}});
        NiTableFinish(file.get());
    }
    std::string expected(1024, '\0');
    // The descriptor is cut to 127 characters and a zero. Height and width follow at 160 and 162,
    // low byte first, and the pixels after 1024 bytes of header.
    expected.replace(0, 133, "\x80\xE8\0\0\2\0"s + std::string(127, 'd'));
    expected[160] = expected[768] = expected[836] = 1;
    expected[162] = 3;
    expected[168] = 11;
    // Runs are four bytes of colour, with alpha 255 for RGB8, and a count of two bytes: twice
    // 1,2,3, then once 4,5,6.
    EXPECT_EQ(folder.Read("runs"), expected + "\1\2\3\xFF\2\0\4\5\6\xFF\1\0"s);

    Save(Pyramid(Image(Pixels(4, kBlue), {2, 2}, RGB8).get(), "bias=0.5").get(), MipFile, "mip");
    const std::string mip = folder.Read("mip");
    // Starts with the number of levels. The bias of 0.5 is stored as 0x8000, in units of 1/65536,
    // and 0x14 is the size of all texels: 4 + 1 of them at four bytes. Then each level has its
    // size and offset, 2 by 2 at 0 and 1 by 1 at 16.
    EXPECT_EQ(mip.substr(1024, 28), "\2\0\2\0\0\x80\0\0\x14\0\0\0\2\0\2\0\0\0\0\0\1\0\1\0\x10\0\0\0"s);
    // The texels begin at 1156, so 16 further on is the smaller level, where four blues average to
    // blue.
    EXPECT_EQ(mip.substr(1156 + 16), "\0\0\xFF\xFF"s);
}

TEST_F(TableFiles, OfTheOtherByteOrderAreReadAndWrittenInIt)
{
    // Everything is high byte first here, beginning with the reversed mark. The texel is 3F800000
    // = 1.0, then 5 and FFFE = -2.
    std::string bytes(1024, '\0');
    bytes.replace(0, 6, "\0\0\xE8\x80\0\2"s).replace(160, 4, "\0\1\0\1"s).replace(168, 2, "\0\x1E"s);
    bytes.replace(772, 4, "\x40\0\0\0"s);
    folder.Write("depth", bytes + "\x3F\x80\0\0\0\5\xFF\xFE"s);

    NiTableRef file = Open(Depth, "depth", nullptr, kNiOpenReadWrite);
    EXPECT_TRUE(file->Has(NiTable::swapped));
    const NiDepthTexel texel = Read<NiDepthTexel>(file.get(), {}, 1).at(0);
    EXPECT_EQ(std::tuple(file->extra.depth->hither, texel.depth, texel.slopeX, texel.slopeY), std::tuple(2, 1, 5, -2));
    Write<NiDepthTexel>(file.get(), {}, {{2, 1, 3}});
    EXPECT_EQ(NiTableFinish(file.get()), NI_OK);
    // What is written has to be swapped too: 2.0 becomes 40000000, and the header stays untouched.
    EXPECT_EQ(folder.Read("depth"), bytes + "\x40\0\0\0\0\1\0\3"s);
}

TEST_F(TableFiles, AreFoundAlongThePathAndTellWhatTheyHold)
{
    const NiTableRef file = Make(Bump, {1, 1}, BumpMipFile, "bump");
    NfTableSetDescriptor(file.get(), "ripples");
    // The file was made as 1 by 1 and takes on the 8 by 4 of the pyramid copied into it.
    NiTableCopy(BumpMap(Image(Pixels(32), {8, 4}).get()).get(), file.get());

    // The search has to go on past a folder that has no such file.
    ASSERT_EQ(NfSetSearchPath(context, ("/nowhere " + folder.Real("")).c_str()), NI_OK);
    NiTableStats stats;
    // Shorter than the descriptor, which must be cut to four characters and a closing zero.
    char text[5];
    ASSERT_EQ(NfTableStats(context->searchPath.get(), "bump", context, &stats, text, sizeof text, "aspect=3,2"), NI_OK);
    EXPECT_EQ(
        std::tuple(stats.organisation, stats.flags, stats.dimCount, stats.size[0], stats.size[1], stats.aspect[0]),
        std::tuple(BumpMipFile, NiTable::mipMapped, 2, 8, 4, 3));
    EXPECT_STREQ(text, "ripp");
}

TEST_F(TableFiles, ThatAreWrongSayHow)
{
    SaveSamples();
    // Writes a changed copy under a new name and returns that name, so it can stand inside the
    // table; all copies exist before the loop starts.
    const auto patch = [&](const char* name, const char* original, size_t offset, const std::string& bytes) {
        folder.Write(name, folder.Read(original).replace(offset, bytes.size(), bytes));
        return name;
    };
    folder.Write("text", std::string(2000, 't'));
    // The text has 2000 bytes, fewer than 30 by 30 pixels of four bytes need. Patches at 161 and
    // 163 hit the high bytes of height and width: 27 rows become 4123, and the width turns
    // negative. The one at 1024 + 26 moves the second level's offset far behind the end. The last
    // two rows are other type numbers that have to be accepted.
    const struct {
        const char *name, *options;
        NiDataType type;
        NiStatus code;
    } cases[] = {
        {"missing", "", RGBA8, OPEN_ERROR},
        {"text", "", RGBA8, CANT_DETERMINE_FORMAT},
        {"text", "format=1", RGBA8, BAD_FILE},
        {"text", "format=12", RGBA8, INFO_MISSING},
        {"text", "format=12 resolution=30,30", RGBA8, BAD_FILE},
        {"image", "format=13", RGBA8, FORMAT_NOT_SUPPORTED},
        {"image", "format=101", RGBA8, FORMAT_NOT_SUPPORTED},
        {"image", "format=2", RGBA8, BAD_FILE},
        {"image", "", Depth, NOT_SUPPORTED},
        {"bump", "", RGBA8, DATATYPE_NOT_SUPPORTED},
        {"depth", "", RGB8, DATATYPE_NOT_SUPPORTED},
        {"mip", "", RGBA8Run, DATATYPE_NOT_SUPPORTED},
        {"mip", "singlelevel=9", RGBA8, INVALID_ARGUMENT},
        {patch("type 25", "image", 168, "\x19"), "format=1", RGBA8, NOT_SUPPORTED},
        {patch("negative", "image", 163, "\x80"), "", RGBA8, BAD_FILE},
        {patch("too high", "image", 161, "\x10"), "", RGBA8, BAD_FILE},
        {patch("16 levels", "mip", 1024, "\x10"), "", RGBA8, BAD_FILE},
        {patch("offset", "mip", 1024 + 26, "\1"), "", RGBA8, BAD_FILE},
        {patch("type 4.tga", "plain.tga", 2, "\4"), "", RGBA8, FORMAT_NOT_SUPPORTED},
        {patch("type 21", "image", 168, "\x15"), "", RGBA8, NI_OK},
        {patch("type 27", "mip", 168, "\x1B"), "format=3", RGBA8, NI_OK},
    };
    NiTableRef table;
    for (const auto& c : cases)
        EXPECT_EQ(TryLoad(table, c.type, c.name, c.options), NiInCategory(c.code, TABLE_ERROR)) << c.name << c.options;
    // Opening can't create a file, since it is given no size.
    EXPECT_EQ(NfTableOpen(New(NiResidency::File).get(), RGBA8, nullptr, "image", kNiOpenCreate, nullptr),
              TABLE_ERROR | INVALID_ARGUMENT);
}

TEST_F(TableFiles, TellOfAFullDisk)
{
    for (const ImageFormat& f : kImageFormats) {
        NiTableRef file = New(NiResidency::File);
        const int32_t sizes[] = {1, 1};
        // On Linux, /dev/full can be opened but fails every write for lack of space.
        ASSERT_EQ(NfTableInit(file.get(), RGBA8, sizes, f.format, "/dev/full", kNiOpenWrite, f.writeOptions), NI_OK);
        Write(file.get(), {}, Pixels(1));
        // A single pixel still fits in a buffer, so the failure comes out when the table is
        // closed. Calling NfTableRelease by hand makes its status visible.
        EXPECT_EQ(NfTableRelease(file.release()), TABLE_ERROR | WRITE_ERROR) << f.name;
    }
}

TEST_F(TableFiles, GiveAllMemoryBackWhereverItRunsOut)
{
    // Static because the allocation hook is a plain function pointer and can't capture anything.
    static int blocksLeft;
    const auto samples = SaveSamples();
    const auto work = [&](const char* name, const char* options, NiDataType type) {
        NiTable *image = nullptr, *pyramid = nullptr;
        NiTableCache* cache = nullptr;
        // Success is zero, so the chain stops at the first call that fails. What was made until
        // then is given back below, and the pointers start as null for the steps that weren't
        // reached.
        const bool done = !NfTableNew(image, context, NiResidency::Memory) &&
                          !NfTableFromFile(image, type, name, folder.Real("").c_str(), name, options) &&
                          !NfTableNew(pyramid, context, NiResidency::File) &&
                          (type != RGB8 || !NfImageToBump(image, pyramid, folder.Real("out").c_str(), 0, "bias=1")) &&
                          !NfTableCacheNew(cache) && !NfTableCacheAdd(cache, name, "", image);
        NfTableCacheFree(cache);
        NfTableRelease(pyramid);
        NfTableRelease(image);
        return done;
    };
    // Only malloc is limited; realloc and free go to the system. The hooks are installed after the
    // samples are saved, which needs memory as well.
    const NiMemoryHooks hooks =
        NfSetMemoryHooks({[](size_t size) { return blocksLeft-- > 0 ? malloc(size) : nullptr; }, realloc, free});
    for (const auto& [name, options, type] : samples) {
        int allowed = 0;
        // Allows one more block each time until the work succeeds: if it needs three, the rounds
        // with 0, 1 and 2 fail at a different place each and the fourth gets through. The limit of
        // 200 ends the loop if it never does. Blocks that are kept show only under a leak checker.
        for (blocksLeft = 0; allowed < 200 && !work(name, options, type);)
            blocksLeft = ++allowed;
        EXPECT_LT(allowed, 200) << name;
    }
    // The hooks would otherwise stay in force for the tests that follow.
    NfSetMemoryHooks(hooks);
}

TEST_F(TableFiles, ThatAreMutatedGiveAStatusAndNothingElse)
{
    for (const auto& [name, options, type] : SaveSamples())
        LoadMutants(type, name, options);
}

} // namespace
