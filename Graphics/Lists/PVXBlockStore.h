#pragma once

#include "Graphics/Lists/PVXStream.h"
#include "Graphics/Raster/Memory.h"

// A stream in the client's memory: a chain of blocks, so that nothing is copied when it grows.
class PVXBlockStore {
public:
    explicit PVXBlockStore(const PVXMemRecord* memory) : memory(memory) {}
    PVXBlockStore(const PVXBlockStore&) = delete;
    ~PVXBlockStore();

    PVXStream* Stream() { return &stream; }

private:
    struct Block {
        uint8_t* Bytes() { return reinterpret_cast<uint8_t*>(this + 1); }

        Block* next;
        int32_t capacity;
    };

    static void Proc(PVXStream* stream, uint32_t operation, void* buffer, int32_t* count);
    // Both answer how many bytes they moved.
    int32_t Read(uint8_t* bytes, int32_t count);
    int32_t Write(const uint8_t* bytes, int32_t count);
    void Seek(int32_t target);
    bool EnterNextBlock(int32_t wanted);
    int32_t Room() const { return current ? current->capacity - offset : 0; }
    uint8_t* Pass(int32_t count);

    PVXStream stream = {Proc, this};
    const PVXMemRecord* memory;
    Block* first = nullptr;
    Block* current = nullptr; // null before the first
    int32_t offset = 0;       // in the current block
    int32_t position = 0;
    int32_t length = 0;
};
