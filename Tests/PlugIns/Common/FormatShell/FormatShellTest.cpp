/*
 * Runs a tiny plug-in through the bench's host and checks what the shell makes of it:
 * registration, suites held and given back, error codes, exceptions and the refilling of a file.
 * The plug-in's check and read throw on purpose, while its write answers with a variable that a
 * test may set beforehand. The fixture is itself a bench, so the tests send messages directly and
 * read its counts, such as suitesHeld. The last test needs no host and feeds FormatUnpackBits with
 * short rows of bytes.
 */
#include "PlugIns/Common/FormatShell/FormatFileStream.h"
#include "PlugIns/Common/FormatShell/FormatProperties.h"
#include "PlugIns/Common/FormatShell/PixelRows.h"
#include "Tests/PlugIns/Common/FormatShell/FormatBench.h"

#include <gtest/gtest.h>

#include <stdexcept>

using namespace std::string_literals;

namespace {

// What the plug-in's write returns. It outlives a test, so the fixture sets it back to no error
// before each one.
KVErr writersAnswer;

const FormatPlugIn kPlugIn = {
    .suites = kSuiteTable<LMArtSuite, KVBlocksSuite, LMFileFormatSuite>,
    .holdsSuitesWhileLoaded = true,
    .globalsName = "",
    .name = {100, 1},
    .description = {.extension = "new"},
    .check = [](FormatStream&) -> KVErr { throw std::runtime_error(""); },
    .read = [](FormatStream&) -> KVErr { throw std::bad_alloc(); },
    .write =
        [](FormatStream& file) {
            const uint8_t content[] = {'n', 'e', 'w'};
            file.Write(content);
            return writersAnswer;
        },
};

struct FormatShell : testing::Test, FormatBench {
    FormatShell() : FormatBench(kPlugIn) { writersAnswer = kKVNoError; }
};

TEST_F(FormatShell, RegistersItsFormatAndGivesBackAllThatItTook)
{
    KVMessageHeader message;
    // Before the startup a reload keeps no suite; after it, further down, the same message takes
    // the three of the table.
    EXPECT_EQ(Send(kKVAccessCaller, kKVReloadSelector, message), 0);
    EXPECT_EQ(suitesHeld, 0);
    // A selector other than kKVStartupSelector is answered with 0 but registers nothing.
    EXPECT_EQ(Send(kKVInterfaceCaller, "startup", message), 0);
    EXPECT_EQ(registered, "");
    EXPECT_EQ(Send(kKVInterfaceCaller, kKVStartupSelector, message), 0);
    EXPECT_EQ(registered, "text101 new 391");

    Send(kKVAccessCaller, kKVReloadSelector, message);
    EXPECT_EQ(suitesHeld, 3);
    Send(kKVAccessCaller, kKVUnloadSelector, message);
    EXPECT_EQ(suitesHeld, 0);
    // The suites are taken once more so that the shutdown has to give them back, since the bench
    // accepts nothing left over at its end.
    Send(kKVAccessCaller, kKVReloadSelector, message);
    EXPECT_EQ(Send(kKVInterfaceCaller, kKVShutdownSelector, message), 0);
}

TEST_F(FormatShell, AnswersFailuresWithCodes)
{
    EXPECT_EQ(Import(""), kLMOutOfMemory);
    // A missing file is ENOENT to an import, but to a check it is merely a file that can't be read
    // as this format.
    EXPECT_EQ(ImportFile("missing"), ENOENT);
    EXPECT_EQ(SendFile(kLMCheckSelector, folder.Program("missing"), kLMImport), kFormatUnreadable);
    EXPECT_EQ(Export("missing\\a"), ENOENT);
    // The answer shows that the plug-in's check is not reached without the suite, as it would
    // throw.
    missingSuite = LMFileFormatSuite::kName;
    EXPECT_EQ(Check(""), KVErrSuiteNotFound);
}

TEST_F(FormatShell, LeavesOtherExceptionsToTheHostAndHoldsNothingThen)
{
    EXPECT_THROW(Check(""), std::runtime_error);
    EXPECT_EQ(suitesHeld, 0);
}

TEST_F(FormatShell, ListsItsSuites)
{
    const auto ask = [&](int32_t vendor, int32_t key) {
        KVPropertiesMessage message = {.header = {}, .vendor = vendor, .key = key};
        Send(kKVPropertiesCaller, kKVAcquireSelector, message.header);
        // Copied before the release below, after which the property may be gone.
        const std::string data =
            message.property ? std::string(message.property->Data(), message.property->length) : "";
        Send(kKVPropertiesCaller, kKVReleaseSelector, message.header);
        return data;
    };
    // Numbers are little-endian: 3 suites, then 20 bytes for the first, which are its name filled
    // with zeros to 16 and a number of 4. The s suffix keeps the zeros in the string.
    EXPECT_TRUE(ask(kKVVendor, kKVImportsProperty).starts_with("\3\0\0\0\x14\0\0\0LM Art Suite\0\0\0\0\2\0\0\0\x14"s));
    EXPECT_EQ(ask(kKVVendor, kKVExportsProperty), "\1\0\0\0\x14\0\0\0Export Filler\0\0\0\1\0\0\0"s);
    EXPECT_EQ(ask(FourCC("ELSE"), kKVExportsProperty), "");
}

TEST_F(FormatShell, AnExportFillsTheDraftThatItIsGiven)
{
    // Longer than what is written, so a file that isn't cut first would read "newger than that".
    folder.Write("draft", "longer than that");
    EXPECT_EQ(Export("draft"), 0);
    EXPECT_EQ(folder.Read("draft"), "new");
    writersAnswer = kLMStopped;
    EXPECT_EQ(Export("draft"), kLMStopped);
}

TEST(FormatUnpackBits, FillsItsRowOrLeavesTheSource)
{
    // A first byte of 0xFE repeats the next one 257 - 254 = 3 times, 2 copies the three that
    // follow, and 0x80 is skipped. After a failure the source has its full length again, even in
    // the last case, where one good byte was unpacked before the source ran out. The 9 in the
    // first case is left for the next row.
    const struct {
        std::vector<uint8_t> source;
        std::size_t count;
        std::vector<uint8_t> row; // empty: it fails
        std::size_t left;
    } cases[] = {
        {{0xFE, 0xAA, 9}, 3, {0xAA, 0xAA, 0xAA}, 1},
        {{2, 1, 2, 3}, 3, {1, 2, 3}, 0},
        {{0x80, 0, 0x41}, 1, {0x41}, 0},
        {{0xFD, 0xAA}, 2, {}, 2},
        {{2, 1, 2}, 3, {}, 3},
        {{0xFE}, 3, {}, 1},
        {{0, 1}, 2, {}, 2},
    };
    for (const auto& c : cases) {
        std::span<const uint8_t> source = c.source;
        std::vector<uint8_t> row(c.count);
        if (!FormatUnpackBits(source, row))
            row.clear();
        EXPECT_EQ(row, c.row);
        EXPECT_EQ(source.size(), c.left);
    }
}

} // namespace
