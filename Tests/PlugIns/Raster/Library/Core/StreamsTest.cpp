/*
 * Runs the row stream and the file stream over a pipe, which the fixture opens for each test and
 * closes afterwards. Send feeds the reading stream, while Received closes the writing end and
 * takes what has arrived, so nothing can be written after it. Buffers of a few bytes force the
 * streams to refill and flush in mid-test.
 */
#include "PlugIns/Raster/Library/Core/FileStream.h"
#include "PlugIns/Raster/Library/Core/RowStream.h"

#include <gtest/gtest.h>
#include <unistd.h>

namespace {

// A pipe hands over whatever has been written so far, also part of a row.
class NiStreams : public testing::Test {
protected:
    void SetUp() override { ASSERT_EQ(pipe(ends), 0); }
    ~NiStreams() override { std::ranges::for_each(ends, close); }

    void Send(std::string_view bytes) { ASSERT_TRUE(NiWriteFile(ends[1], bytes.data(), bytes.size())); }
    std::string Received()
    {
        // The -1 keeps the destructor from closing a descriptor number that may have been given
        // out again.
        close(std::exchange(ends[1], -1));
        char bytes[100];
        return {bytes, size_t(read(ends[0], bytes, sizeof bytes))};
    }
    static std::string Next(NiRowStream& stream)
    {
        std::string row(2, ' ');
        return stream.ReadRows(row.data(), 1) ? row : "end";
    }

    int ends[2];
};

TEST_F(NiStreams, RowsAreReadWholeConvertedOnceAndUpToTheTotal)
{
    const NiRef<NiRowStream> stream = NiRowStreamOpen(2, 2);
    stream->Reset(ends[0], 4);
    stream->converter = [](uint8_t* row, size_t count) {
        for (; count > 0; --count, row += 2)
            std::swap(row[0], row[1]);
    };
    // The lone 'c' has to wait for its 'd' and be swapped only then. The total of 4 rows leaves
    // "ij" in the pipe.
    Send("abc");
    EXPECT_EQ(Next(*stream), "ba");
    Send("defghij");
    for (const char* row : {"dc", "fe", "hg", "end"})
        EXPECT_EQ(Next(*stream), row);
    EXPECT_EQ(Received(), "ij");
    EXPECT_EQ(NiRowStreamOpen(0, 2), nullptr);
}

TEST_F(NiStreams, RowsAreWrittenUpToTheTotalAndAFailureShows)
{
    const NiRef<NiRowStream> stream = NiRowStreamOpen(2, 2);
    stream->Reset(ends[1], 3);
    for (const char* row : {"ab", "cd", "ef", "gh"})
        EXPECT_TRUE(stream->WriteRows(row, 1));
    EXPECT_TRUE(stream->Flush());
    EXPECT_EQ(Received(), "abcdef");

    // A total of 0 sets no limit here. Two rows fit the buffer, so the read-only end shows its
    // failure at the third.
    stream->Reset(ends[0], 0);
    EXPECT_TRUE(stream->WriteRows("abcd", 2));
    EXPECT_FALSE(stream->WriteRows("ef", 1));
}

TEST_F(NiStreams, ClosingWritesTheLastBytesToo)
{
    const uint8_t bytes[] = {'a', 'b', 'c', 'd', 'e', 'f', 'g'};
    EXPECT_EQ(NiRef(NiFileStreamOpen(ends[1], 6))->Write(bytes), NI_OK);
    EXPECT_EQ(Received(), "abcdefg");

    const NiRef<NiFileStream> readOnly = NiFileStreamOpen(ends[0], 4);
    EXPECT_EQ(readOnly->Write(bytes), STREAM_FLUSH_FAILED);
    EXPECT_EQ(readOnly->NiFileStreamClose(), STREAM_FLUSH_FAILED);
}

} // namespace
