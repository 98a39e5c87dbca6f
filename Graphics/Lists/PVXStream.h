#pragma once

#include <cstdint>

// What a stream proc is asked to do with `*length`.
enum PVXStreamOperation : uint32_t {
    kPVXStreamRead = 0,  // up to that many bytes; it becomes their number
    kPVXStreamWrite = 1, // that many bytes; it becomes the number taken
    kPVXStreamSeek = 2,  // it is the new position
    kPVXStreamTell = 3,  // it becomes the position
};

// Where a port puts its bytes. One that takes PostScript is only written to.
struct PVXStream {
    void (*proc)(PVXStream* stream, uint32_t operation, void* buffer, int32_t* length);
    void* data;

    // True when all bytes were taken, or were there.
    bool Write(const void* bytes, int32_t count) { return Move(kPVXStreamWrite, const_cast<void*>(bytes), count); }
    bool Read(void* bytes, int32_t count) { return Move(kPVXStreamRead, bytes, count); }
    void Seek(int32_t position) { proc(this, kPVXStreamSeek, nullptr, &position); }
    int32_t Tell()
    {
        int32_t position = 0;
        proc(this, kPVXStreamTell, nullptr, &position);
        return position;
    }

private:
    bool Move(PVXStreamOperation operation, void* bytes, int32_t count)
    {
        int32_t length = count;
        proc(this, operation, bytes, &length);
        return length == count;
    }
};
