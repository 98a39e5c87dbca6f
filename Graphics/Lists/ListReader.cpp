/*
 * Handles what the reader's inline paths cannot: reads that run past the buffer, and room for a
 * record's data.
 */
#include "Graphics/Lists/ListReader.h"

#include <new>
#include <utility>

bool ListReader::ReadBeyondBuffer(uint8_t* bytes, size_t count)
{
    const auto left = size_t(end - next);
    std::memcpy(bytes, next, left);
    next = end = buffer;
    const size_t missing = count - left;
    if (missing >= sizeof buffer)
        return missing <= INT32_MAX && stream.Read(bytes + left, int32_t(missing));
    int32_t length = sizeof buffer;
    // A short answer is enough if it covers what is missing, so the read below cannot come back
    // here.
    stream.proc(&stream, kPVXStreamRead, buffer, &length);
    if (length < int32_t(missing))
        return false;
    end += length;
    return ReadBytes(bytes + left, missing);
}

void* ListReader::Room(size_t size)
{
    // The used size is rounded up to whole Blocks to keep the next room aligned: with 8-byte
    // Blocks, 5 bytes move it from 0 to 8.
    if (size <= sizeof small - smallUsed)
        return small + std::exchange(smallUsed, (smallUsed + size + sizeof(Block) - 1) / sizeof(Block) * sizeof(Block));
    void* const block = PVXNewPtr(memory, sizeof(Block) + size);
    if (!block)
        return nullptr;
    blocks = new (block) Block{blocks};
    return blocks + 1;
}

void ListReader::FreeBlocks()
{
    while (blocks)
        PVXDeletePtr(memory, std::exchange(blocks, blocks->older));
}
