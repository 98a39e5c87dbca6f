/*
 * Gathers bytes in a buffer and writes them out when it is full, on Flush or on closing. All
 * writing goes through WriteOut, whose `failed` flag stays set and stops later writes.
 */
#include "PlugIns/Raster/Library/Core/FileStream.h"

#include "PlugIns/Raster/Library/Core/RowStream.h"

#include <cstring>

constexpr size_t kWord = 4; // bytes

NiFileStream* NiFileStreamOpen(int file, size_t bufferSize)
{
    NiArray<uint8_t> buffer;
    // Room for at least one word means that flushing a full buffer frees some space, so the loop
    // in Write moves on.
    return buffer.Resize(std::max(bufferSize, kWord)) ? NiObjectNew<NiFileStream>(std::move(buffer), file) : nullptr;
}

NiStatus NiFileStream::Write(std::span<const uint8_t> bytes)
{
    while (!bytes.empty() && !failed) {
        const size_t count = std::min(bytes.size(), buffer.size() - pending);
        std::memcpy(buffer.data() + pending, bytes.data(), count);
        pending += count;
        bytes = bytes.subspan(count);
        if (pending == buffer.size())
            Flush();
    }
    return failed ? STREAM_FLUSH_FAILED : NI_OK;
}

NiStatus NiFileStream::Flush()
{
    return WriteOut(pending - pending % kWord);
}

NiStatus NiFileStream::NiFileStreamClose()
{
    return WriteOut(pending);
}

NiStatus NiFileStream::WriteOut(size_t count)
{
    failed = failed || !NiWriteFile(file, buffer.data(), count);
    if (failed)
        return STREAM_FLUSH_FAILED;
    // What was not written moves to the front: of 10 bytes, a flush writes 8 and keeps 2.
    pending -= count;
    std::memmove(buffer.data(), buffer.data() + count, pending);
    return NI_OK;
}
