#pragma once

#include "Graphics/Lists/PVXStream.h"
#include "Graphics/Raster/Memory.h"

#include <cstring>

// Takes the words and bytes of a display list from its stream, which it reads ahead. Whatever answers false has met the
// stream's end, or found no memory.
class ListReader {
public:
    ListReader(PVXStream& stream, const PVXMemRecord* memory) : stream(stream), memory(memory) {}
    ListReader(const ListReader&) = delete;
    ~ListReader() { EndRecord(); }

    template<class... Values>
    bool Read(Values&... values)
    {
        return (ReadBytes(&values, sizeof values) && ...);
    }
    // Both give room that lasts until the record's end.
    template<class Item>
    bool Make(Item*& items, size_t size)
    {
        return (items = static_cast<Item*>(Room(size)));
    }
    template<class Item>
    bool ReadData(Item*& items, size_t size)
    {
        void* const room = Room(size);
        items = static_cast<Item*>(room);
        return room && ReadBytes(room, size);
    }
    void EndRecord()
    {
        smallUsed = 0;
        if (blocks)
            FreeBlocks();
    }

private:
    struct alignas(8) Block {
        Block* older;
    };

    bool ReadBytes(void* bytes, size_t count)
    {
        if (count > size_t(end - next))
            return ReadBeyondBuffer(static_cast<uint8_t*>(bytes), count);
        std::memcpy(bytes, next, count);
        next += count;
        return true;
    }
    bool ReadBeyondBuffer(uint8_t* bytes, size_t count);
    void* Room(size_t size);
    void FreeBlocks();

    PVXStream& stream;
    const PVXMemRecord* memory;
    uint8_t buffer[1024];
    const uint8_t* next = buffer;
    const uint8_t* end = buffer;
    alignas(Block) uint8_t small[640]; // most records need no more
    size_t smallUsed = 0;
    Block* blocks = nullptr;
};
