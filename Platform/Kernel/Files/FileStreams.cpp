/*
 * Gives standard streams over file descriptors, which turn CR LF into a newline on reading and
 * back on writing unless the mode is binary. The two functions at the end open a file and pass its
 * descriptor to a FileStream, whose buffer owns and closes it. A file that can't be opened still
 * gives a stream, with its failbit set. Output errors go to the caller's `failure`; since the last
 * block is written when the stream is destroyed, that variable must outlive the stream and is
 * final only afterwards.
 */
#include "Platform/Kernel/Files/FileStreams.h"

#include "Platform/Kernel/Files/OpenFile.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/Files/WriteAll.h"

#include <cerrno>
#include <cstring>
#include <streambuf>
#include <unistd.h>
#include <utility>
#include <vector>

namespace {

constexpr size_t kBufferSize = 1 << 16;

class FileBuffer : public std::streambuf {
public:
    FileBuffer(int file, FileStreamMode mode) : file(file), isText(!(mode & kBinaryStream)), bytes(kBufferSize) {}
    ~FileBuffer() override
    {
        if (file >= 0)
            close(file);
    }
    FileBuffer(const FileBuffer&) = delete;
    void operator=(const FileBuffer&) = delete;

    bool IsOpen() const { return file >= 0; }

protected:
    // The standard base class only answers -1 here, so seeking to an absolute position would fail
    // without this.
    pos_type seekpos(pos_type position, std::ios_base::openmode which) override
    {
        return seekoff(position, std::ios_base::beg, which);
    }

    int file;
    const bool isText;
    std::vector<char> bytes;
};

// What can be read at once ends before each CR LF; the CR is then stepped over. The byte before the first one is kept
// for one step back.
class InputBuffer : public FileBuffer {
public:
    InputBuffer(int file, FileStreamMode mode) : FileBuffer(file, mode) { Empty(); }

protected:
    int_type underflow() override
    {
        char* start = egptr();
        // Only one byte may be left, a CR at the end of the block; its LF can be seen only after
        // more is loaded.
        if (loadedEnd - start < 2)
            start = Load(start);
        if (start == loadedEnd)
            return traits_type::eof();
        // For "a\r\nb" the first run is "a". Now `start` is at the CR, which is overwritten with
        // "a", and the next run is "\nb": one step back from the newline gives "a", not the CR.
        if (isText && IsLineEnd(start)) {
            *start = start[-1];
            ++start;
        }
        // The search starts one further on, so that at least one character is handed out, even a
        // lone CR at the end of the file.
        setg(start - 1, start, isText ? FindLineEnd(start + 1) : loadedEnd);
        return traits_type::to_int_type(*start);
    }

    pos_type seekoff(off_type offset, std::ios_base::seekdir from, std::ios_base::openmode) override
    {
        // The buffer keeps the file's bytes in place, CRs included, so this holds in text mode
        // too: with loadedEnd at 100 and 30 bytes unread, it is 70.
        const off_t here = loadedPosition - (loadedEnd - gptr());
        if (from == std::ios_base::cur && offset == 0)
            return here;
        const off_t target = from == std::ios_base::end ? lseek(file, offset, SEEK_END)
                                                        : offset + (from == std::ios_base::cur ? here : 0);
        if (target < 0)
            return pos_type(off_type(-1));
        const off_t back = loadedPosition - target;
        // The target is still loaded, so only the pointers move. Text can't do this, because
        // underflow has overwritten CRs in the buffer.
        if (!isText && back >= 0 && back <= loadedEnd - (bytes.data() + 1)) {
            setg(loadedEnd - back - 1, loadedEnd - back, loadedEnd);
            // Looking for the end of the file may have moved the descriptor; the next read must go
            // on behind what is loaded.
            lseek(file, loadedPosition, SEEK_SET);
            return target;
        }
        Empty();
        loadedPosition = target;
        return lseek(file, target, SEEK_SET);
    }

private:
    void Empty()
    {
        // Byte 0 stays free for the step back, so that start[-1] is within the buffer from the
        // first load on.
        loadedEnd = bytes.data() + 1;
        setg(loadedEnd, loadedEnd, loadedEnd);
    }

    // Moves what is left from `start` on to the front and fills up behind it.
    char* Load(char* start)
    {
        const size_t left = loadedEnd - start;
        char* const first = bytes.data() + 1;
        // One byte more than is left moves along, the one before `start`, for the step back.
        std::memmove(first - 1, start - 1, left + 1);
        loadedEnd = first + left;
        ssize_t size;
        do
            size = read(file, loadedEnd, bytes.data() + bytes.size() - loadedEnd);
        while (size < 0 && errno == EINTR);
        // Comes before the throw, since the old pointers no longer fit the bytes that were moved.
        setg(first, first, first);
        if (size < 0)
            throw std::ios_base::failure("a file cannot be read"); // the stream takes note of it
        loadedEnd += size;
        loadedPosition += size;
        return first;
    }

    bool IsLineEnd(const char* at) const { return loadedEnd - at >= 2 && at[0] == '\r' && at[1] == '\n'; }

    // A CR at the very end may be the start of one.
    char* FindLineEnd(char* from) const
    {
        while (from < loadedEnd) {
            from = static_cast<char*>(std::memchr(from, '\r', loadedEnd - from));
            if (!from)
                return loadedEnd;
            if (from + 1 == loadedEnd || from[1] == '\n')
                return from;
            ++from;
        }
        return loadedEnd;
    }

    // The end of what was read; egptr() may lie before it, at a CR.
    char* loadedEnd = nullptr;
    off_t loadedPosition = 0; // in the file, of loadedEnd
};

class OutputBuffer : public FileBuffer {
public:
    OutputBuffer(int file, FileStreamMode mode, int& failure) : FileBuffer(file, mode), failure(failure)
    {
        if (file < 0)
            Fail();
        Empty();
    }
    ~OutputBuffer() override
    {
        // The -1 keeps the base class from closing the descriptor again. If Write fails, the close
        // here is skipped and the base class does it.
        if (IsOpen() && (!Write() || close(std::exchange(file, -1)) != 0)) // a full server may tell it only now
            Fail();
    }

protected:
    int_type overflow(int_type character) override
    {
        if (!Write())
            return traits_type::eof();
        // Write has emptied the buffer, so sputc finds room and doesn't come back here.
        if (!traits_type::eq_int_type(character, traits_type::eof()))
            sputc(traits_type::to_char_type(character));
        return traits_type::not_eof(character);
    }

    int sync() override { return Write() ? 0 : -1; }

    pos_type seekoff(off_type offset, std::ios_base::seekdir from, std::ios_base::openmode) override
    {
        // What waits belongs at the old position, so it goes out before the move. Positions count
        // the bytes in the file: after "a\n" as text it is 3.
        if (!Write())
            return pos_type(off_type(-1));
        return lseek(file, offset,
                     from == std::ios_base::beg   ? SEEK_SET
                     : from == std::ios_base::cur ? SEEK_CUR
                                                  : SEEK_END);
    }

private:
    void Empty() { setp(bytes.data(), bytes.data() + bytes.size()); }

    void Fail()
    {
        // The first error is kept, also one that the caller's variable held before.
        if (failure == 0)
            failure = errno;
        isGood = false; // for good: what follows would stand in the wrong place
    }

    bool Write()
    {
        std::string_view waiting(pbase(), pptr() - pbase());
        std::string converted;
        // The result may be twice as long as the buffer, so it gets a string of its own.
        if (isText) {
            for (const char character : waiting) {
                if (character == '\n')
                    converted += '\r';
                converted += character;
            }
            waiting = converted;
        }
        if (isGood && !WriteAll(file, waiting))
            Fail();
        // After a failure too: what couldn't be written is dropped, not tried again.
        Empty();
        return isGood;
    }

    int& failure;
    bool isGood = true;
};

// A base rather than a member of FileStream: bases are built in order, so the buffer exists before
// the stream that gets its address, and is destroyed after it.
template<class Buffer>
struct BufferOwner {
    Buffer buffer;
};

template<class Stream, class Buffer>
class FileStream : private BufferOwner<Buffer>, public Stream {
public:
    template<class... Others>
    FileStream(int file, FileStreamMode mode, Others&... others)
        : BufferOwner<Buffer>{{file, mode, others...}},
          Stream(&this->buffer)
    {
        // A stream with a buffer starts out as good, so a failed opening has to be marked.
        if (!this->buffer.IsOpen())
            this->setstate(std::ios_base::failbit);
    }
};

} // namespace

std::unique_ptr<std::istream> NewFileInputStream(const char* path, FileStreamMode mode)
{
    const OpenedFile opened = OpenFile(RealPath(path), O_RDONLY, 0, FileUse::Shared);
    return std::make_unique<FileStream<std::istream, InputBuffer>>(opened.file, mode);
}

std::unique_ptr<std::ostream> NewOutputStream(const std::string& realPath, FileStreamMode mode, int& failure)
{
    // An existing file is emptied at opening, before anything is written.
    const OpenedFile opened = OpenFile(realPath, O_WRONLY | O_CREAT | O_TRUNC, 0644, FileUse::Shared);
    return std::make_unique<FileStream<std::ostream, OutputBuffer>>(opened.file, mode, failure);
}
