/*
 * Tests the RN3 plug-in with files built byte by byte. Sample::File lays out a small file from a
 * mode, planes and optional sections; the fixture's FormatBench checks, imports and exports such
 * files and keeps the outcome in `placed`, `folder` and `progressValues`. Exported bytes are
 * compared with a literal or imported again. The PackBits cases at the end call the packer
 * directly.
 */
#include "PlugIns/Common/FormatShell/ByteOrder.h"
#include "PlugIns/RN3/RN3Format.h"
#include "PlugIns/RN3/RN3PackBits.h"
#include "PlugIns/RN3/RN3PlugIn.h"
#include "Tests/PlugIns/Common/FormatShell/FormatBench.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

namespace {

std::string Number(int size, uint32_t number)
{
    const std::vector<uint8_t> bytes = FieldWriter().Number(size, number).bytes;
    return {bytes.begin(), bytes.end()};
}

std::string Section(const std::string& data)
{
    return Number(4, data.size()) + data;
}

// Two rows in each plane, of two bytes each.
struct Sample {
    // The counts of all rows come before the data of the first. A packed row is the byte 1, which
    // announces two literal bytes, and then the two bytes, so its count is 3. A bitmap is 10
    // pixels wide, which also takes two bytes a row.
    std::string File() const
    {
        std::string counts, data;
        for (std::size_t row = 0; row < planes.size(); row += 2) {
            counts += compression ? Number(2, 3) : "";
            data += (compression ? "\1" : "") + planes.substr(row, 2);
        }
        return "8BRN\0\1\0\0\0\0\0\0"s + Number(2, planes.size() / 4) + Number(4, 2) +
               Number(4, mode == kRN3Bitmap ? 10 : 2) + Number(2, depth) + Number(2, mode) + Section(colors) +
               Section(resources) + Section("layers") + Number(2, compression) + counts + data;
    }

    uint16_t mode;
    std::string planes;
    uint16_t depth = 8, compression = kRN3Raw;
    std::string colors = "", resources = "";
};

std::string Palette()
{
    // The palette is stored as 256 reds, 256 greens and 256 blues: entry 0 is "rgb" and entry 1 is
    // "RGB".
    std::string levels(768, '\0');
    levels.replace(0, 2, "rR").replace(256, 2, "gG").replace(512, 2, "bB");
    return levels;
}

std::string Resolution(uint32_t pixelsPerInch, const std::string& more = "")
{
    const std::string direction = Number(4, pixelsPerInch << 16) + "\0\1\0\1"s;
    const std::string before = "8BRM\0\7\2ab\0"s + Section("odd") + '\0';
    return before + "ELSE" + Number(2, 1005) + "\1n" + Section(direction + direction + more);
}

// The second string is what import must place: the planes interleaved by pixel. A plane beyond
// those of the mode is ignored, a palette that is too short gives black, and inks are inverted, so
// that 0xFF becomes 0.
const std::pair<Sample, std::string> kReadable[] = {
    {{kRN3Bitmap, "abcd", 1}, "abcd"},
    {{kRN3Gray, "abcd...."}, "abcd"},
    {{kRN3Indexed, "\0\1\1\0"s, 8, 0, Palette()}, "rgbRGBRGBrgb"},
    {{kRN3Indexed, "\0\1\1\0"s, 8, 0, "short"}, std::string(12, '\0')},
    {{kRN3RGB, "abcdABCD1234....", 8, 0, "", Resolution(72)}, "aA1bB2cC3dD4"},
    {{kRN3CMYK, "\xFF\xFF\xFF\0\xFE\xFE\xFE\xFE\xFD\xFD\xFD\xFD\xFC\xFC\xFC\xFC...."s},
     "\0\1\2\3\0\1\2\3\0\1\2\3\xFF\1\2\3"s},
};

struct RN3 : testing::Test, FormatBench {
    RN3() : FormatBench(kRN3PlugIn) {}
};

TEST_F(RN3, EveryModeIsReadRawAndPacked)
{
    // Copies the pair, since the loop changes the sample's compression.
    for (auto [sample, rows] : kReadable) {
        for (const uint16_t compression : {kRN3Raw, kRN3Packed}) {
            sample.compression = compression;
            EXPECT_EQ(Check(sample.File()), 0);
            ASSERT_EQ(Import(sample.File()), 0) << sample.mode;
            EXPECT_EQ(placed->rows, rows) << sample.mode;
        }
    }
}

TEST_F(RN3, TheResolutionIsFoundAmongTheResources)
{
    // The scale is 72 divided by the resolution, in 16.16: 144 gives 0x8000 and 36 gives 0x20000.
    // With none, 0 or 1 it stays at 1.0. The picture is two pixels wide and high, so the offsets
    // are one pixel, half its side.
    const std::pair<std::string, int32_t> cases[] = {
        {"", 0x10000},
        {Resolution(144), 0x8000},
        {Resolution(0), 0x10000},
        {Resolution(1), 0x10000},
        {Resolution(36, std::string(99, 'x')), 0x20000},
    };
    for (const auto& [resources, scale] : cases) {
        ASSERT_EQ(Import(Sample{.mode = kRN3Gray, .planes = "abcd", .resources = resources}.File()), 0);
        const LMFixedMatrix& matrix = placed->matrix;
        EXPECT_EQ((std::array{matrix.a, matrix.d, matrix.tx, matrix.ty}), (std::array{scale, scale, -scale, scale}));
    }
}

TEST_F(RN3, WhatCannotBeReadIsRefusedWithItsReason)
{
    // Four bytes make a plane, so these are one, two and three planes.
    const std::string one = "abcd", two = one + one, three = two + one;
    const std::pair<Sample, KVErr> cases[] = {
        {{kRN3RGB, two}, kFormatBadDepth},
        {{kRN3RGB, three, 16, kRN3Packed}, kFormatBadDepth},
        {{kRN3Indexed, two}, kFormatBadKind},
        {{kRN3CMYK, three}, kFormatBadKind},
        {{kRN3CMYK, three, 8, kRN3Packed}, kFormatBadDepth},
        {{kRN3Gray, one, 16}, kFormatBadDepth},
        {{kRN3Gray, "", 8, kRN3Packed}, kFormatUnreadable},
        {{kRN3Gray, one, 8, 2}, kFormatUnreadable},
        {{7, one}, kFormatBadKind},
        {{10, one}, kFormatBadKind},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Import(c.first.File()), c.second) << "case " << &c - cases;
        EXPECT_FALSE(placed);
    }
    // Check answers one general error for a mode that Import refuses with a more exact reason.
    EXPECT_EQ(Check(Sample{7, one}.File()), kFormatUnreadable);
    // Byte 5 is the low half of the number after the signature, which File() sets to 1.
    EXPECT_EQ(Check(Sample{kRN3Gray, one}.File().replace(5, 1, "\2")), kFormatUnreadable);
}

TEST_F(RN3, ReadingStopsWhereTheFileEnds)
{
    // The signature, a two-byte number, six zeros and the two-byte plane count come before the
    // rows.
    constexpr std::size_t kRowsAt = 14;
    const std::string raw = Sample{kRN3Gray, "abcd"}.File(), packed = Sample{kRN3Gray, "abcd", 8, kRN3Packed}.File();
    // 16,000,000 rows of 300 bytes make 4.8 billion, which does not fit 32 bits, so a size that
    // wraps around could look small enough.
    const std::string sixteenMillion = Number(4, 16'000'000), larger = sixteenMillion + Number(4, 300);
    for (const std::string& cutShort :
         {raw.substr(0, raw.size() - 1), std::string(raw).replace(kRowsAt, 4, sixteenMillion),
          std::string(raw).replace(kRowsAt, 8, larger), packed.substr(0, packed.size() - 1)}) {
        EXPECT_EQ(Import(cutShort), kFormatUnreadable);
        EXPECT_FALSE(placed);
    }
}

TEST_F(RN3, AFileIsWrittenPlaneByPlane)
{
    SetSource(2, 1, "rgbRgB");
    source.resolution = 300;
    ASSERT_EQ(Export("a.rnd"), 0);
    const std::string direction = "\1\x2C\0\0\0\1\0\1"s;
    // The planes are "rR", "gg" and "bB". The equal pair packs into two bytes, the others need
    // three, hence the row counts 3, 2 and 3 after the compression 1.
    EXPECT_EQ(folder.Read("a.rnd"), "8BRN\0\1\0\0\0\0\0\0\0\3\0\0\0\1\0\0\0\2\0\x08\0\3"s + Section("") +
                                        Section("8BRM\3\xED\0\0"s + Section(direction + direction)) + Section("") +
                                        "\0\1\0\3\0\2\0\3\1rR\xFFg\1bB"s);
}

TEST_F(RN3, APictureComesBackInBandsAndBothWaysCanBeCancelled)
{
    const std::string rgb = MixedBytes(300 * 100 * 3);
    SetSource(300, 100, rgb);
    ASSERT_EQ(Export("a.rnd"), 0);
    // Rows are counted through all three planes, 100 for each, and the bands of 40 start again
    // with each plane: 100, 140, 180.
    EXPECT_EQ(progressValues, (std::vector{0, 0, 40, 80, 100, 140, 180, 200, 240, 280}));
    cancelFrom = 100;
    SetSource(1, 100, MixedBytes(300));
    EXPECT_EQ(Export("b.rnd"), kLMStopped);
    // The import reports 100 as its last value, so even a cancellation at the very end leaves
    // nothing placed.
    EXPECT_EQ(ImportFile("a.rnd"), kLMStopped);
    EXPECT_FALSE(placed);

    cancelFrom = INT32_MAX;
    ASSERT_EQ(ImportFile("a.rnd"), 0);
    EXPECT_EQ(progressValues, (std::vector{0, 80, 100}));
    EXPECT_TRUE(placed->rows == rgb);
}

TEST_F(RN3, TheWidestPictureHasByteCountsAbove32767)
{
    std::string rgb(32767 * 2 * 3, '\0');
    // Neighbors within a plane differ by 3, so nothing repeats and packing adds a byte for each
    // 128: 32767 bytes need 256 packets and become 33023, too many for a signed 16-bit count.
    std::ranges::generate(rgb, [level = 0]() mutable { return static_cast<char>(++level); });
    SetSource(32767, 2, rgb);
    ASSERT_EQ(Export("a.rnd"), 0);
    ASSERT_EQ(ImportFile("a.rnd"), 0);
    EXPECT_TRUE(placed->rows == rgb);
    ++source.width;
    EXPECT_EQ(Export("a.rnd"), kLMTooLarge);
}

TEST_F(RN3, MutatedFilesGiveAPictureOrAnError)
{
    std::vector<std::string> samples;
    for (auto [sample, rows] : kReadable) {
        samples.push_back(sample.File());
        sample.compression = kRN3Packed;
        samples.push_back(sample.File());
    }
    ImportMutations(samples);
}

// A pair is packed at the start of a row, but stays within literals that have begun; three equal
// bytes end the literals. A repeat of n has the byte 257 - n, so 128 gives \201, the longest run.
TEST(RN3PackBits, KeepsItsPacketRules)
{
    const std::pair<std::string, std::string> cases[] = {
        {"aab", "\377a\0b"s},
        {"abb", "\2abb"},
        {"abbb", "\0a\376b"s},
        {"aabcc", "\377a\2bcc"},
        {std::string(128, 'a'), "\201a"},
        {std::string(129, 'a'), "\201a\0a"s},
    };
    for (const auto& [text, expected] : cases) {
        const std::vector<uint8_t> row(text.begin(), text.end());
        // The packer writes to a bare pointer, so the buffer has the worst-case length first and
        // is cut to the length it answers.
        std::vector<uint8_t> packed(RN3LongestPackedRow(row.size()));
        packed.resize(RN3PackBitsRows(row, packed.data()));
        EXPECT_EQ(std::string(packed.begin(), packed.end()), expected);
    }
}

} // namespace
