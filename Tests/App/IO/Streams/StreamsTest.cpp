/*
 * Checks the streams that carry files, memory blocks and printer data, the text form of a
 * FileSpec, and the writing of reals. Most cases write through a stream and look at the bytes that
 * arrive, since line ends change on the way according to the target. Failure is provoked by a null
 * block, refused allocations and a printer that answers 0.
 */
#include "App/IO/Streams/BufferedStreams.h"
#include "App/IO/Streams/FileStreams.h"
#include "App/IO/Streams/TextOutput.h"
#include "App/System/AllocationFault.h"
#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Printing.h"
#include "Platform/Kernel/Modules/Modules.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <cstring>
#include <random>
#include <sstream>

namespace {

TEST(FileSpec, ComesBackFromItsText)
{
    FileSpec file("C:\\My Files\\a.vsc");
    // Written as a signed number, hence the -2 in the text below.
    file.directoryId = 0xFFFFFFFE;
    std::stringstream stream;
    file.WriteText(stream);
    FileSpec().WriteText(stream);
    // Four lines for each FileSpec, with ~ for a text that is empty. The fixed number of lines
    // lets two of them follow each other in one stream.
    EXPECT_EQ(stream.str(), "W\n~\n-2\nC:\\My Files\\a.vsc\nW\n~\n0\n~\n");

    FileSpec read;
    read.ReadText(stream);
    EXPECT_TRUE(read.Equals(file));
    EXPECT_EQ(read.name, "a.vsc");
    // Takes up the stream where the first read left it, and so gets the spec without a path.
    read.ReadText(stream);
    EXPECT_FALSE(read.isValid);
    EXPECT_STREQ(read.FileSystemName(), "");
    EXPECT_FALSE(FileSpec("C:\\A").Equals(FileSpec("C:\\a")));
}

TEST(FileStreams, WriteLineEndsByTheTypeAndLookWithoutTouching)
{
    const TemporaryFolder folder;
    const FileSpec file(folder.Program("a").c_str());
    EXPECT_FALSE(FileSpecExists(file));
    // Asking whether the file exists must not have created it.
    EXPECT_EQ(folder.Read("a"), "(none)");
    EXPECT_FALSE(FileSpecExists(FileSpec(folder.Program("").c_str())));

    // The second type writes over the file of the first, so this also shows that old content is
    // replaced and not added to.
    for (const auto& [type, content] : {std::pair{kFileTypeText, "x\r\n"}, {kFileTypeEps, "x\n"}}) {
        const auto write = [type = type](FileDraft& draft) {
            *draft.Open(ModeOfType(type)) << "x\n";
            return 0;
        };
        EXPECT_EQ(WriteWholeFile(file, write), 0);
        EXPECT_TRUE(FileSpecExists(file));
        EXPECT_EQ(folder.Read("a"), content);
    }
}

// --- Memory and printers

std::string ReadRest(std::istream& stream)
{
    // Iterators over the buffer take the bytes as they are, where >> would skip white space.
    return {std::istreambuf_iterator<char>(stream), {}};
}

TEST(MemoryStreams, CarryEveryByteAndEachKeepsItsOwnPlace)
{
    // Nothing, a single byte, sizes close around 8191, its double, and one far beyond.
    for (const std::size_t size : {0, 1, 8190, 8191, 8192, 16382, 30000}) {
        std::string text;
        for (std::size_t i = 0; i < size; ++i)
            text += static_cast<char>(255 - i % 256);
        // The output stream made next dies with its statement, which brings the bytes it still
        // holds into the block.
        const GlobalHandle block = GlobalAlloc(GMEM_MOVEABLE, 0);
        *FileSpec::OpenOutputStream(block) << text;
        // Line feeds arrive as carriage returns, so the expected text is changed to match.
        std::ranges::replace(text, '\n', '\r');

        const auto abandoned = FileSpec::OpenInputStream(block);
        abandoned->get();
        EXPECT_EQ(ReadRest(*FileSpec::OpenInputStream(block)), text) << size;
        // One byte was taken before, so the rest starts at 1. For the empty text it starts at 0,
        // as substr throws for a start beyond the end.
        EXPECT_EQ(ReadRest(*abandoned), text.substr(size > 0)) << size;
        GlobalFree(block);
    }
}

TEST(MemoryStreams, FailWhenTheBlockCannotGrow)
{
    // The flush matters: without it the text could wait in the buffer and the failure would not
    // show yet.
    EXPECT_TRUE((*FileSpec::OpenOutputStream(nullptr) << "lost" << std::flush).fail());
}

TEST(MemoryStreams, MakeDoWithASmallerBuffer)
{
    // One refusal leaves 4096 bytes and three leave 1024; after the fourth there is no buffer.
    // Open then returns true, which here means failure.
    for (const auto& [refusals, size] : {std::pair(1, 4096), {3, 1024}, {4, 0}}) {
        const AllocationFault fault(0, refusals);
        PrinterStreamBuf buffer(PrinterStreamBuf::kWriting);
        EXPECT_EQ(buffer.Open(), size == 0);
        EXPECT_EQ(buffer.BufferSize(), size);
    }
}

class PrinterStream : public testing::Test {
protected:
    struct Printer : PrinterTarget {
        int32_t Capability(int32_t) override { return 0; }
        int32_t StartDocument(const PrintDocument&) override { return 1; }
        int32_t StartPage() override { return 1; }
        int32_t EndPage() override { return 1; }
        int32_t EndDocument() override { return 1; }
        int32_t Escape(int32_t escape, int32_t, const void* input, void*) override
        {
            // The data starts with a 16-bit count, followed by that many bytes. It is copied out
            // because the pointer need not be aligned for a uint16_t.
            uint16_t count;
            std::memcpy(&count, input, sizeof count);
            got += std::to_string(escape) + ":" + std::string(static_cast<const char*>(input) + 2, count) + "|";
            return answer;
        }

        std::string got;
        int32_t answer = 1;
    };

    ~PrinterStream() override { DeleteDC(context); }

    // The context owns the printer and this pointer only watches it, so it must not be used after
    // DeleteDC. It is declared first because the context is made from it.
    Printer* const printer = new Printer;
    const DeviceContext context = CreatePrinterContext(std::unique_ptr<Printer>(printer));
};

TEST_F(PrinterStream, SendsWholeLinesAndTheRestAtItsEnd)
{
    *OpenPrinterStream(context) << "a\nb" << std::flush << "c\nd";
    // The flush sends a\r but keeps the unfinished b, which goes out with c once its line ends.
    // The d goes when the stream is destroyed.
    EXPECT_EQ(printer->got, "4115:a\r|4115:bc\r|4115:d|");

    // On this platform the escape is 19 instead of 4115. The version outlasts the stream, so it is
    // set back afterwards for the tests that follow.
    SetSystemVersion({.platformId = 1});
    *OpenPrinterStream(context) << "e\n";
    SetSystemVersion({});
    EXPECT_TRUE(printer->got.ends_with("|19:e\r|"));
}

TEST_F(PrinterStream, FailsWhenThePrinterRefuses)
{
    printer->answer = 0;
    EXPECT_TRUE((*OpenPrinterStream(context) << "a\n" << std::flush).fail());
}

// --- Numbers

std::string Written(float number, int decimals = -1)
{
    std::ostringstream stream;
    // A negative count keeps the stream's default format, which may use an exponent.
    if (decimals >= 0)
        stream << std::fixed << std::setprecision(decimals);
    TextOutput(stream) << number;
    return stream.str();
}

TEST(TextOutput, WritesRealsThatCanBeReadAgain)
{
    // Exponents have three digits, a value that rounds to zero loses its minus, NAN becomes zero
    // and infinity the largest float.
    const struct {
        float number;
        int decimals;
        const char* text;
    } cases[] = {
        {612, -1, "612"},      {0.2f, -1, "0.2"},
        {1e-7f, -1, "1e-007"}, {-1.5e20f, -1, "-1.5e+020"},
        {0.2f, 6, "0.200000"}, {-3.25f, 4, "-3.2500"},
        {-1e-9f, 4, "0.0000"}, {1e10f, 4, "10000000000.0000"},
        {NAN, 4, "0.0000"},    {INFINITY, -1, "3.40282e+038"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Written(c.number, c.decimals), c.text);
}

TEST(TextOutput, RoundsAsTheLibraryDoes)
{
    std::mt19937 random(1);
    for (int i = 0; i < 20000; ++i) {
        // Whole numbers up to 16000000 fit a float exactly, and the powers from -36 to 23 only
        // shift them. The largest has 15 digits before the point, so expected has ample room.
        const float number =
            std::ldexp(static_cast<float>(1 + random() % 16000000), static_cast<int>(random() % 60) - 36);
        char expected[64];
        std::snprintf(expected, sizeof expected, "%.*f", i % 2 ? 4 : 6, number);
        ASSERT_EQ(Written(number, i % 2 ? 4 : 6), expected);
    }
}

} // namespace
