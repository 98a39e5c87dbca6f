/*
 * Checks the TIFF reader against pictures whose rows are known. Well-formed files come from
 * libtiff through WitnessFile, and odd or broken ones are put together byte by byte by Handmade.
 * Both are imported through the format bench, and what was placed is compared with the rows that
 * Expected derives, or the error with the one listed. The final test feeds altered copies of the
 * readable files to the same import.
 */
#include "Platform/Kernel/MemoryStatus.h"
#include "PlugIns/Common/FormatShell/ByteOrder.h"
#include "PlugIns/Tiff/TiffFormat.h"
#include "PlugIns/Tiff/TiffPlugIn.h"
#include "Tests/PlugIns/Common/FormatShell/FormatBench.h"
#include "Tests/PlugIns/Tiff/WitnessFile.h"

#include <gtest/gtest.h>
#include <map>

using namespace std::string_literals;

namespace {

// The rows that the host should get for those of the file.
std::string Expected(const WitnessFile& file, std::string rows)
{
    // The host wants 1 as black in pictures of one bit but 0 as black in those of 8 bits. So
    // one-bit rows are inverted when black is zero, and 8-bit rows when white is zero: an 8-bit 0
    // then becomes 255.
    const bool isGray = file.photometric <= kTiffBlackIsZero;
    if (isGray && file.photometric == (file.bits == 1 ? kTiffBlackIsZero : kTiffWhiteIsZero))
        std::ranges::transform(rows, rows.begin(), std::bit_not<char>());
    // One-bit grays stay packed, including the padding at the end of each row.
    if (isGray && file.bits == 1)
        return rows;

    // Finds one sample of a pixel. In packed rows the leftmost pixel is the highest bit: x = 10 is
    // bit 5 of byte 1. Planes follow one another, so sample 2 of row y is in row 2 * height + y.
    // Interleaved samples lie side by side.
    const auto sample = [&](std::size_t x, std::size_t y, int index) -> uint8_t {
        if (file.bits == 1)
            return rows[y * file.RowBytes() + x / 8] >> (7 - x % 8) & 1;
        return file.isPlanar ? rows[(index * file.height + y) * file.width + x]
                             : rows[(y * file.width + x) * file.samples + index];
    };
    // Samples beyond these channels are dropped, so RGB with 4 samples still gives 3 bytes a
    // pixel.
    const int channels = isGray ? 1 : file.photometric == kTiffCMYK ? 4 : 3;
    std::string pixels;
    for (uint32_t pixel = 0; pixel < file.width * file.height; ++pixel) {
        const uint32_t x = pixel % file.width, y = pixel / file.width;
        // A palette picture has one index per pixel, which is looked up once for each of the three
        // channels.
        for (int channel = 0; channel < channels; ++channel)
            pixels += file.photometric == kTiffPalette ? WitnessFile::PaletteLevel(channel, sample(x, y, 0))
                                                       : sample(x, y, channel);
    }
    return pixels;
}

// Every layout with every compression that it can be read in.
std::vector<WitnessFile> ReadableFiles()
{
    const WitnessFile layouts[] = {
        {kTiffWhiteIsZero, 1, 1},
        {kTiffBlackIsZero, 1, 1},
        {kTiffWhiteIsZero, 8, 1},
        {kTiffBlackIsZero, 8, 1},
        {kTiffWhiteIsZero, 8, 2},
        {kTiffPalette, 8, 1},
        {kTiffPalette, 1, 1},
        {kTiffPalette, 8, 2},
        {kTiffRGB, 8, 3},
        {kTiffRGB, 8, 4},
        {kTiffCMYK, 8, 4},
        {kTiffCMYK, 8, 5},
        {kTiffBlackIsZero, 8, 2, true},
    };
    // Planar RGB is listed only uncompressed, because the reader refuses it with LZW or PackBits,
    // as the test of refusals shows. Planar gray with a second sample goes through all three of
    // the common compressions.
    std::vector<WitnessFile> files = {{kTiffRGB, 8, 3, true}, {kTiffRGB, 8, 4, true}};
    for (const WitnessFile& layout : layouts) {
        const auto add = [&](uint16_t compression, uint16_t predictor = 1, uint16_t fillOrder = 1) {
            files.push_back(
                {layout.photometric, layout.bits, layout.samples, layout.isPlanar, compression, predictor, fillOrder});
        };
        for (const uint16_t compression : {kTiffUncompressed, kTiffLzw, kTiffPackBits})
            add(compression);
        // The predictor works on differences between whole samples and is tried at 8 bits only.
        // Huffman is for one-bit grays, here in both bit orders.
        if (layout.bits == 8)
            add(kTiffLzw, kTiffHorizontalPredictor);
        if (layout.bits == 1 && layout.photometric != kTiffPalette) {
            add(kTiffHuffman);
            add(kTiffHuffman, 1, kTiffLowBitFirst);
        }
    }
    return files;
}

// One entry of a TIFF directory. The field holds the values themselves if they fit into its 4
// bytes, and otherwise their offset in the file.
struct Entry {
    uint16_t type;
    uint32_t count, field;
};
// Type 0 marks a tag that Handmade must leave out, even if it has a default for it.
constexpr Entry kAbsent = {0, 0, 0};

constexpr Entry Short(uint32_t first)
{
    // In a little-endian file the first short is the lower half of the field. A second one would
    // be the upper half, as in 10 | 8 << 16.
    return {kTiffShort, 1, first};
}

// Little-endian, with `data` at 8. Unless it is changed, 2 by 2 grays in one strip.
std::string Handmade(std::map<uint16_t, Entry> entries, const std::string& data = "abcd")
{
    // Inserting doesn't overwrite, so the caller's entries win over these defaults. Absent ones
    // have to be present until now to keep the default out, and are erased only afterwards.
    entries.insert({{kTagImageWidth, Short(2)},
                    {kTagImageLength, Short(2)},
                    {kTagBitsPerSample, Short(8)},
                    {kTagCompression, Short(1)},
                    {kTagPhotometric, Short(kTiffBlackIsZero)},
                    {kTagStripOffsets, Short(8)},
                    {kTagStripByteCounts, {kTiffLong, 1, static_cast<uint32_t>(data.size())}}});
    std::erase_if(entries, [](const auto& entry) { return entry.second.type == 0; });
    FieldWriter file(std::endian::little);
    // The directory follows the header and the data, at 12 for \"abcd\". The map yields the tags
    // in ascending order, as TIFF demands.
    file.Short(kTiffLittleEndian).Short(kTiffMagic).Long(8 + data.size());
    std::ranges::copy(data, std::back_inserter(file.bytes));
    file.Short(entries.size());
    for (const auto& [tag, entry] : entries)
        file.Short(tag).Short(entry.type).Long(entry.count).Long(entry.field);
    return {file.bytes.begin(), file.bytes.end()};
}

// Brings the reader together with the bench. The memory status is set for the whole process, so
// the destructor resets it, or a test with little memory would affect those after it.
struct TiffReading : testing::Test, FormatBench {
    TiffReading() : FormatBench(kTiffPlugIn) {}
    ~TiffReading() override { SetMemoryStatus(nullptr); }

    void ExpectTheSame(const WitnessFile& file, const std::string& rows)
    {
        SCOPED_TRACE(testing::Message() << "photometric " << file.photometric << ", " << file.samples << " x "
                                        << file.bits << " bits, compression " << file.compression);
        file.Write(folder.Real("a.tif"), rows);
        // A failed assertion leaves only this helper, not the test that called it.
        ASSERT_EQ(ImportFile("a.tif"), 0);
        EXPECT_TRUE(placed->rows == Expected(file, rows));
    }
};

TEST_F(TiffReading, EveryLayoutGivesTheWitnessesPixels)
{
    // The file is a copy, as its size, strips and byte order are changed here.
    for (WitnessFile file : ReadableFiles()) {
        // With 75 rows this means strips of a single row, strips of 40 and 35, and one strip that
        // claims more rows than there are.
        for (const uint32_t rowsPerStrip : {1, 40, 1000}) {
            file.width = file.bits == 1 ? 2400 : 301;
            file.height = 75;
            file.rowsPerStrip = rowsPerStrip;
            // Each file starts as little-endian, so it is tried big-endian, little-endian and
            // big-endian again.
            file.isBigEndian = !file.isBigEndian;
            ExpectTheSame(file, MixedBytes(file.Size(), rowsPerStrip));
        }
    }
}

TEST_F(TiffReading, HuffmanKnowsEveryRunOfBothColors)
{
    const WitnessFile file = {kTiffWhiteIsZero, 1, 1, false, kTiffHuffman, 1, 1, 5403, 2701, 100};
    std::string rows(file.Size(), '\0');
    // Row n has n white pixels, then n black ones, then white to the end. The longest black run is
    // 2700, which exceeds the largest make-up code and is coded as 2560 + 128 + 12. The width of
    // 5403 leaves room for 2 * 2700.
    for (uint32_t run = 0; run < file.height; ++run) {
        for (uint32_t x = run; x < 2 * run; ++x)
            rows[run * file.RowBytes() + x / 8] |= 0x80 >> x % 8;
    }
    ExpectTheSame(file, rows);
}

TEST_F(TiffReading, LzwTakesTheLongStringsOfAnEvenPicture)
{
    // Nine million equal bytes in one strip: each new string in the LZW table is one byte longer
    // than the last, so they grow as long as the table allows.
    const WitnessFile file = {kTiffBlackIsZero, 8, 1, false, kTiffLzw, 1, 1, 3000, 3000, 3000};
    ExpectTheSame(file, std::string(file.Size(), 'x'));
}

TEST_F(TiffReading, ThePictureIsCentredAtItsResolution)
{
    const WitnessFile file;
    ExpectTheSame(file, MixedBytes(file.Size()));
    const LMFixedMatrix& matrix = placed->matrix;
    // The file has 144 pixels to the inch across and 36 down, so a pixel is 72 / 144 = 0.5 by 72 /
    // 36 = 2 points. The offsets are half of 13 by 7 in whole pixels: 6 * 0.5 = 3 and 3 * 2 = 6.
    EXPECT_EQ((std::array{matrix.a, matrix.d, matrix.tx, matrix.ty}), (std::array{0x8000, 0x20000, -3 << 16, 6 << 16}));
    EXPECT_EQ(progressValues, (std::vector{0, 20, 50, 80, 100, 120, 150, 180, 200}));
    // 150 is one of the values seen above, so the import stops midway and must leave nothing
    // placed.
    cancelFrom = 150;
    EXPECT_EQ(ImportFile("a.tif"), kLMStopped);
    EXPECT_FALSE(placed);
}

TEST_F(TiffReading, AResolutionCountsInItsUnitWhereItCanBeMeant)
{
    const Entry none = Short(kTiffNoUnit), inch = Short(kTiffInch), centimetre = Short(kTiffCentimetre);
    // A pixel is 72 / resolution points, and a missing unit means inches. Per centimetre, 100 is
    // 254 to the inch. Without a unit only the proportion counts: 1 across and 2 down gives 2 by 1
    // points. Values that can't be meant fall back to 1, and a side of 0 takes the other's
    // resolution.
    const struct {
        const char* what;
        std::array<uint32_t, 4> fractions; // across and down
        Entry unit;
        double pointsAcross, pointsDown; // of a pixel
    } cases[] = {
        {"per inch", {100, 1, 100, 1}, inch, 0.72, 0.72},
        {"per inch, as is usual", {100, 1, 50, 1}, kAbsent, 0.72, 1.44},
        {"per centimetre", {100, 1, 100, 1}, centimetre, 72 / 254.0, 72 / 254.0},
        {"square pixels of no size", {1, 1, 1, 1}, none, 1, 1},
        {"the same in larger numbers", {300, 1, 300, 1}, none, 1, 1},
        {"flat pixels of no size", {1, 1, 2, 1}, none, 2, 1},
        {"no size at all", {0, 1, 0, 0}, none, 1, 1},
        {"a quarter of a pixel to the inch", {1, 4, 1, 4}, inch, 1, 1},
        {"an unknown size", {1, 1, 1, 1}, inch, 1, 1},
        {"finer than anything", {UINT32_MAX, 1, UINT32_MAX, 1}, centimetre, 1, 1},
        {"one side only", {300, 1, 0, 1}, inch, 0.24, 0.24},
    };
    for (const auto& c : cases) {
        FieldWriter fractions(std::endian::little);
        for (const uint32_t number : c.fractions)
            fractions.Long(number);
        // The pixels stay at 8 and the two fractions of 8 bytes each follow at 12 and 20. The byte
        // count is given as 4, as the default would count the fractions too.
        const std::string file = Handmade({{kTagStripByteCounts, {kTiffLong, 1, 4}},
                                           {kTagXResolution, {kTiffRational, 1, 12}},
                                           {kTagYResolution, {kTiffRational, 1, 20}},
                                           {kTagResolutionUnit, c.unit}},
                                          "abcd" + std::string(fractions.bytes.begin(), fractions.bytes.end()));
        ASSERT_EQ(Import(file), 0) << c.what;
        // The matrix has 16 fractional bits, and 2 of the smallest steps are allowed for rounding.
        EXPECT_NEAR(placed->matrix.a, c.pointsAcross * 0x10000, 2) << c.what;
        EXPECT_NEAR(placed->matrix.d, c.pointsDown * 0x10000, 2) << c.what;
    }
}

TEST_F(TiffReading, UncompressedStripsAreCutWhenMemoryIsShort)
{
    SetMemoryStatus([] { return MemoryStatus{.availablePhysical = 20000}; });
    // A row takes 12000 bytes, so the strip of five rows has 60000 and must be split. It arrives
    // in bands that end after rows 2, 4 and 5.
    WitnessFile file = {.width = 4000, .height = 5, .rowsPerStrip = 5};
    ExpectTheSame(file, MixedBytes(file.Size()));
    EXPECT_EQ(placed->bandEnds, (std::vector{2, 4, 5}));
    file.isPlanar = true;
    file.rowsPerStrip = 3;
    ExpectTheSame(file, MixedBytes(file.Size()));
    EXPECT_EQ(placed->bandEnds.size(), 5u);

    // The assignment also resets the planes and the strip height to their defaults. A packed strip
    // isn't cut, so its 4 rows of 12000 bytes end in an error.
    file = {.compression = kTiffPackBits, .width = 4000, .height = 5};
    file.Write(folder.Real("a.tif"), MixedBytes(file.Size()));
    EXPECT_EQ(ImportFile("a.tif"), kLMOutOfMemory);
}

TEST_F(TiffReading, OddButValidFilesAreRead)
{
    const std::string wide = MixedBytes(80000);
    // The offsets 10 and 8 put the second half first, hence \"cdab\". In the packed case, \\1
    // announces two literal bytes, so 6 bytes unpack to 4. Pixels missing from a short strip
    // become 0. The palette has two colors at offset 12 with levels below 256, which are taken as
    // they are instead of by their high byte.
    const struct {
        const char* what;
        std::string file, rows;
    } cases[] = {
        {"two short offsets and counts in their entries",
         Handmade({{kTagRowsPerStrip, Short(1)},
                   {kTagStripOffsets, {kTiffShort, 2, 10 | 8 << 16}},
                   {kTagStripByteCounts, {kTiffShort, 2, 2 | 2 << 16}}}),
         "cdab"},
        {"a short above 32767", Handmade({{kTagImageWidth, Short(40000)}}, wide), wide},
        {"packed larger than unpacked", Handmade({{kTagCompression, Short(kTiffPackBits)}}, "\1ab\1cd"), "abcd"},
        {"no byte counts", Handmade({{kTagStripByteCounts, kAbsent}}), "abcd"},
        {"a count of 0", Handmade({{kTagStripByteCounts, {kTiffLong, 1, 0}}}), "abcd"},
        {"a count beyond the file", Handmade({{kTagStripByteCounts, {kTiffLong, 1, UINT32_MAX}}}), "abcd"},
        {"a short strip", Handmade({}, "abc"), "abc\0"s},
        {"a palette of 8-bit levels",
         Handmade({{kTagPhotometric, Short(kTiffPalette)}, {kTagColorMap, {kTiffShort, 6, 12}}},
                  "\0\1\1\0r\0R\0g\0G\0b\0B\0"s),
         "rgbRGBRGBrgb"},
    };
    for (const auto& c : cases) {
        ASSERT_EQ(Import(c.file), 0) << c.what;
        EXPECT_TRUE(placed->rows == c.rows) << c.what;
        EXPECT_EQ(placed->matrix.a, 1 << 16) << c.what;
    }
}

TEST_F(TiffReading, WhatCannotBeReadIsRefusedWithItsReason)
{
    const auto planar = [](uint32_t photometric, uint32_t compression) {
        return std::map<uint16_t, Entry>{{kTagPhotometric, Short(photometric)},
                                         {kTagCompression, Short(compression)},
                                         {kTagSamplesPerPixel, Short(4)},
                                         {kTagPlanarConfiguration, Short(kTiffPlanar)}};
    };
    // Each case lists only what differs from Handmade's gray picture, so the error comes from
    // these entries. RGB lacks samples because their number defaults to 1, and two rows in strips
    // of one row would need a second offset.
    const std::pair<std::map<uint16_t, Entry>, KVErr> cases[] = {
        {{{kTagBitsPerSample, Short(4)}}, kFormatBadDepth},
        {{{kTagBitsPerSample, {kTiffShort, 2, 8 | 1 << 16}}}, -16010},
        {{{kTagColorMap, {kTiffShort, 771, 8}}}, kFormatBadDepth},
        {{{kTagStripOffsets, {kTiffShort, 2, 8}}, {kTagStripByteCounts, kAbsent}}, -16011},
        {{{kTagStripOffsets, kAbsent}, {kTagTileOffsets, Short(8)}}, -16012},
        {{{kTagStripOffsets, kAbsent}, {kTagTileOffsets, Short(8)}, {kTagTileByteCounts, Short(4)}}, -16014},
        {{{kTagCompression, Short(kTiffHuffman)}}, -16016},
        {{{kTagCompression, kAbsent}}, -16017},
        {planar(kTiffRGB, kTiffLzw), -16018},
        {planar(kTiffRGB, kTiffPackBits), -16019},
        {planar(kTiffCMYK, kTiffUncompressed), -16020},
        {planar(kTiffCMYK, kTiffLzw), -16021},
        {planar(kTiffCMYK, kTiffPackBits), -16022},
        {{{kTagPhotometric, Short(kTiffMask)}}, -16023},
        {{{kTagCompression, Short(kTiffLzw)}}, -16024},
        {{{kTagFillOrder, Short(2)}}, -16025},
        {{{kTagCompression, Short(kTiffHuffman)}, {kTagBitsPerSample, Short(1)}}, -16026},
        {{{kTagCompression, Short(kTiffPackBits)}}, kFormatUnreadable},
        {{{kTagPhotometric, Short(6)}}, kFormatUnreadable},
        {{{kTagPhotometric, Short(kTiffRGB)}}, kFormatUnreadable},            // with one sample
        {{{kTagImageLength, {kTiffLong, 1, 16'000'000}}}, kFormatUnreadable}, // with two rows
        {{{kTagRowsPerStrip, Short(0)}}, kFormatUnreadable},
        {{{kTagRowsPerStrip, Short(1)}}, kFormatUnreadable},      // with one offset
        {planar(kTiffRGB, kTiffUncompressed), kFormatUnreadable}, // the same
        {{{kTagImageWidth, {kTiffLong, 1, UINT32_MAX}}}, kLMOutOfMemory},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Import(Handmade(c.first)), c.second) << "case " << &c - cases;
        // An error must not leave a partial picture behind.
        EXPECT_FALSE(placed);
    }
    // The check goes by the first bytes alone, as the directory offset is 0 here. 43 in place of
    // the magic 42 is refused.
    EXPECT_EQ(Check("II*\0\0\0\0\0"s), 0);
    EXPECT_EQ(Check("MM\0+\0\0\0\0"s), kFormatUnreadable);
}

TEST_F(TiffReading, MutatedFilesGiveAPictureOrAnError)
{
    std::vector<std::string> samples;
    for (const WitnessFile& file : ReadableFiles()) {
        // The number of samples so far is the seed, so each file gets pixels of its own.
        file.Write(folder.Real("a.tif"), MixedBytes(file.Size(), samples.size() + 1));
        samples.push_back(folder.Read("a.tif"));
    }
    ImportMutations(samples);
}

} // namespace
