/*
 * Checks the file streams by comparing what passes through them with the raw bytes that
 * TemporaryFolder reads and writes. Output streams are opened by the real path and input streams
 * by the program's path, so a test asks the folder for both forms. Text streams turn a line feed
 * into CR LF on the way out and back on the way in, while binary streams pass the bytes on as they
 * are.
 */
#include "Platform/Kernel/Files/FileStreams.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <cerrno>
#include <csignal>
#include <cstring>
#include <gtest/gtest.h>
#include <iterator>
#include <random>
#include <sstream>
#include <sys/resource.h>

// Over what is there.
static void Write(const std::string& realPath, FileStreamMode mode, const std::string& text)
{
    // Must outlive the stream, which still stores later failures here: the full disk test finds
    // EFBIG in it after a flush.
    int failure = 0;
    *NewOutputStream(realPath, mode, failure) << text;
    EXPECT_EQ(failure, 0);
}

static std::string ReadAll(std::istream& stream)
{
    return {std::istreambuf_iterator<char>(stream), std::istreambuf_iterator<char>()};
}

TEST(FileStreams, TextEndsItsLinesWithCrLfAndIsReadWithEither)
{
    const TemporaryFolder folder;
    const std::string path = folder.Program("a.txt");
    Write(folder.Real("a.txt"), kTextStream, "one\ntwo\n");
    EXPECT_EQ(folder.Read("a.txt"), "one\r\ntwo\r\n");
    Write(folder.Real("a.txt"), kBinaryStream, "1\n2\r\n3\r\r\n\r");
    EXPECT_EQ(folder.Read("a.txt"), "1\n2\r\n3\r\r\n\r");
    // A CR is dropped just where a line feed follows it, so 3 CR CR LF CR is read as 3 CR LF CR.
    EXPECT_EQ(ReadAll(*NewFileInputStream(path.c_str(), kTextStream)), "1\n2\n3\r\n\r");
    EXPECT_EQ(ReadAll(*NewFileInputStream(path.c_str(), kBinaryStream)), "1\n2\r\n3\r\r\n\r");
}

// Line ends fall on every edge of the buffer in one of the texts.
TEST(FileStreams, TextOfAnyLengthComesBack)
{
    const TemporaryFolder folder;
    std::mt19937 random(1);
    for (int i = 0; i < 40; ++i) {
        std::string text;
        while (text.size() < 140000)
            text += std::string(random() % 60, 'x') + (random() % 4 ? "\n" : "\r");
        Write(folder.Real("a"), kTextStream, text);
        ASSERT_TRUE(ReadAll(*NewFileInputStream(folder.Program("a").c_str(), kTextStream)) == text) << i;
    }
}

TEST(FileStreams, GoToAnyPosition)
{
    const TemporaryFolder folder;
    std::string content;
    for (int i = 0; i < 30000; ++i)
        content += std::to_string(i) + (i % 3 ? "\r\n" : "\n");
    folder.Write("a", content);
    for (const FileStreamMode mode : {kBinaryStream, kTextStream}) {
        const auto stream = NewFileInputStream(folder.Program("a").c_str(), mode);
        std::mt19937 random(2);
        for (int i = 0; i < 3000; ++i) {
            const size_t position = random() % (content.size() - 10);
            stream->seekg(position);
            ASSERT_EQ(stream->tellg(), std::streampos(position));
            const int character = stream->get();
            // Positions count bytes on disk. The content starts 0 LF 1 CR LF, so at position 3 a
            // text stream gives the LF and then stands at 5, a binary one gives the CR and stands
            // at 4.
            const bool isSkipped = mode == kTextStream && content[position] == '\r';
            ASSERT_EQ(character, content[position + isSkipped]) << position;
            ASSERT_EQ(stream->tellg(), std::streampos(position + 1 + isSkipped));
            stream->unget();
            ASSERT_EQ(stream->get(), character);
        }
        // The last line is 29999 CR LF, so three bytes before the end is its last 9 in either
        // mode.
        stream->seekg(-3, std::ios_base::end);
        EXPECT_EQ(stream->get(), '9');
    }

    int failure = 0;
    const auto output = NewOutputStream(folder.Real("b"), kBinaryStream, failure);
    *output << "0000 text";
    EXPECT_EQ(output->tellp(), std::streampos(9));
    output->seekp(0);
    *output << "0009";
    output->seekp(0, std::ios_base::end);
    *output << '.' << std::flush;
    EXPECT_EQ(folder.Read("b"), "0009 text.");
}

TEST(FileStreams, AFullDiskIsAFailure)
{
    const TemporaryFolder folder;
    int failure = 0;
    const auto stream = NewOutputStream(folder.Real("a"), kTextStream, failure);
    // By default this signal ends the process; ignored, it lets the write fail with EFBIG.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // The hard limit stays as it was, or an ordinary user could not raise the soft one again.
    const rlimit small = {5, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    *stream << "0123456789" << std::flush;
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_TRUE(stream->bad());
    // This resets the state bits alone. The limit is lifted by now, so the stream itself must
    // remember the loss and refuse to write.
    stream->clear();
    *stream << "later" << std::flush;
    EXPECT_TRUE(stream->bad()) << "it would follow what is missing";
    EXPECT_EQ(folder.Read("a"), "01234");
    EXPECT_EQ(failure, EFBIG);
}
