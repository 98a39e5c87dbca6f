/*
 * Moves rows of a fixed size between a file and the caller through one buffer. Reading calls Fill
 * when less than a whole row is left, and writing calls Flush when the buffer is full, so a writer
 * must end with a Flush of its own. Both directions share buffer and position, so Reset belongs
 * before the first use and between reading and writing.
 */
#include "PlugIns/Raster/Library/Core/RowStream.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <unistd.h>

// A signal may interrupt a call before it has moved anything; only that failure is tried again.
template<class Call>
static ssize_t Uninterrupted(Call call)
{
    ssize_t result = call();
    while (result < 0 && errno == EINTR)
        result = call();
    return result;
}

int NiOpenFile(const char* path, int flags, int mode)
{
    return open(path, flags | O_CLOEXEC, mode);
}

bool NiWriteFile(int file, const void* bytes, size_t count)
{
    // One write may take less than it was offered, so the next goes on behind it. A count of 0
    // succeeds without a call, which Flush relies on.
    for (size_t done = 0; done < count;) {
        const ssize_t written =
            Uninterrupted([&] { return write(file, static_cast<const char*>(bytes) + done, count - done); });
        if (written <= 0)
            return false;
        done += written;
    }
    return true;
}

NiRowStream* NiRowStreamOpen(int rowsPerBuffer, int rowSize)
{
    NiArray<uint8_t> buffer;
    // The counts are checked before they are multiplied, since a negative one would turn into a
    // huge size_t.
    if (rowsPerBuffer < 1 || rowSize < 1 || !buffer.Resize(size_t(rowsPerBuffer) * rowSize))
        return nullptr;
    return NiObjectNew<NiRowStream>(std::move(buffer), rowSize);
}

NiRowStream::NiRowStream(NiArray<uint8_t> buffer, size_t rowSize) : buffer(std::move(buffer)), rowSize(rowSize)
{
}

void NiRowStream::Reset(int newFile, int64_t newTotalRows)
{
    file = newFile;
    totalRows = newTotalRows;
    rowsTransferred = 0;
    position = bytesRead = 0;
}

size_t NiRowStream::RowsAllowed(size_t wanted) const
{
    // With a total of 10 and 8 rows transferred, 5 wanted rows become 2. Once the total is reached
    // the answer is 0: Fill then fails, and Flush drops what it holds.
    return totalRows > 0 ? std::min(wanted, size_t(totalRows - rowsTransferred)) : wanted;
}

bool NiRowStream::Fill()
{
    // Keeps the beginning of an incomplete row. With rows of 10 bytes, 23 read and position 20,
    // the last 3 move to the front and reading goes on behind them.
    bytesRead -= position;
    std::memmove(buffer.data(), buffer.data() + position, bytesRead);
    position = 0;
    const size_t wanted = RowsAllowed(buffer.size() / rowSize) * rowSize;
    // One complete row is enough to stop, so a slow source need not fill the buffer. A file that
    // ends within a row gives false.
    while (bytesRead < rowSize && bytesRead < wanted) {
        const ssize_t count = Uninterrupted([&] { return read(file, buffer.data() + bytesRead, wanted - bytesRead); });
        if (count <= 0)
            return false;
        bytesRead += count;
    }
    // The converter sees complete rows only; a partial one waits until a later Fill has completed
    // it, so no row is converted twice.
    const size_t rows = bytesRead / rowSize;
    if (converter && rows > 0)
        converter(buffer.data(), rows);
    rowsTransferred += rows;
    return rows > 0;
}

bool NiRowStream::ReadRows(void* rows, size_t rowCount)
{
    for (size_t done = 0; done < rowCount * rowSize;) {
        if (position + rowSize > bytesRead && !Fill())
            return false;
        const size_t count = std::min(rowCount * rowSize - done, (bytesRead - position) / rowSize * rowSize);
        std::memcpy(static_cast<uint8_t*>(rows) + done, &buffer[position], count);
        position += count;
        done += count;
    }
    return true;
}

bool NiRowStream::WriteRows(const void* rows, size_t rowCount)
{
    for (size_t done = 0; done < rowCount * rowSize;) {
        // Flushing waits until another row needs the room. The buffer holds a whole number of
        // rows, so none is split when callers write whole ones.
        if (position == buffer.size() && !Flush())
            return false;
        const size_t count = std::min(rowCount * rowSize - done, buffer.size() - position);
        std::memcpy(&buffer[position], static_cast<const uint8_t*>(rows) + done, count);
        position += count;
        done += count;
    }
    return true;
}

bool NiRowStream::Flush()
{
    // The buffer counts as empty even if the write then fails: its rows are converted in place,
    // and a second Flush would convert them again.
    const size_t rows = RowsAllowed(std::exchange(position, 0) / rowSize);
    if (converter && rows > 0)
        converter(buffer.data(), rows);
    rowsTransferred += rows;
    return NiWriteFile(file, buffer.data(), rows * rowSize);
}
