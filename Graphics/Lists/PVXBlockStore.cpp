/*
 * Keeps a stream's bytes in a chain of blocks that grows as it is written. Proc turns stream
 * operations into calls on the store; reading, writing and seeking share one position, and current
 * and offset tell where it lies in the chain. Blocks are kept until the store is destroyed, so
 * writing after a seek back goes over the old bytes.
 */
#include "Graphics/Lists/PVXBlockStore.h"

#include <algorithm>
#include <cstring>
#include <new>
#include <utility>

namespace {

constexpr int64_t kSmallestBlock = 100;
constexpr int64_t kLargestBlock = 4096;

} // namespace

PVXBlockStore::~PVXBlockStore()
{
    while (first)
        PVXDeletePtr(memory, std::exchange(first, first->next));
}

void PVXBlockStore::Proc(PVXStream* stream, uint32_t operation, void* buffer, int32_t* count)
{
    PVXBlockStore& store = *static_cast<PVXBlockStore*>(stream->data);
    if (operation == kPVXStreamRead)
        *count = store.Read(static_cast<uint8_t*>(buffer), *count);
    else if (operation == kPVXStreamWrite)
        *count = store.Write(static_cast<const uint8_t*>(buffer), *count);
    else if (operation == kPVXStreamSeek)
        store.Seek(*count);
    else if (operation == kPVXStreamTell)
        *count = store.position;
}

// Moves over bytes of the current block, and answers where they begin.
uint8_t* PVXBlockStore::Pass(int32_t count)
{
    position += count;
    return current->Bytes() + std::exchange(offset, offset + count);
}

// Behind the last block a new one is made, for the bytes that are wanted.
bool PVXBlockStore::EnterNextBlock(int32_t wanted)
{
    Block*& next = current ? current->next : first;
    if (!next) {
        const int64_t doubled = std::max(current ? 2 * int64_t(current->capacity) : 0, kSmallestBlock);
        // Capacity doubles unless more is wanted: after a block of 100, 30 bytes give 200 and 250
        // give 500. Above 4096 it is cut, and Write goes on into a further block.
        const auto capacity = int32_t(std::min(doubled > wanted ? doubled : 2 * int64_t(wanted), kLargestBlock));
        void* const block = PVXNewPtr(memory, sizeof(Block) + size_t(capacity));
        if (!block)
            return false;
        next = new (block) Block{nullptr, capacity};
    }
    current = next;
    offset = 0;
    return true;
}

int32_t PVXBlockStore::Read(uint8_t* bytes, int32_t count)
{
    count = std::min(count, length - position);
    int32_t done = 0;
    while (done < count && (Room() > 0 || EnterNextBlock(0))) {
        const int32_t part = std::min(count - done, Room());
        std::memcpy(bytes + done, Pass(part), size_t(part));
        done += part;
    }
    return done;
}

int32_t PVXBlockStore::Write(const uint8_t* bytes, int32_t count)
{
    // Keeps position from passing INT32_MAX; the caller sees the lower count.
    count = std::min(count, INT32_MAX - position);
    int32_t done = 0;
    while (done < count && (Room() > 0 || EnterNextBlock(count - done))) {
        const int32_t part = std::min(count - done, Room());
        std::memcpy(Pass(part), bytes + done, size_t(part));
        done += part;
    }
    length = std::max(length, position);
    return done;
}

void PVXBlockStore::Seek(int32_t target)
{
    target = std::clamp(target, 0, length);
    // Blocks link only forward, so going back means starting again from the first. With no current
    // block, EnterNextBlock takes first.
    if (target < position) {
        current = nullptr;
        offset = position = 0;
    }
    while (position < target && (Room() > 0 || EnterNextBlock(0)))
        Pass(std::min(target - position, Room()));
}
