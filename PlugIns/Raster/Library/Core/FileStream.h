#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Core/Object.h"

// Bytes on their way into a file, which is not owned. After a failure everything answers STREAM_FLUSH_FAILED.
class NiFileStream : public NiObject {
public:
    NiFileStream(NiArray<uint8_t> buffer, int file) : buffer(std::move(buffer)), file(file) {}
    ~NiFileStream() { NiFileStreamClose(); }

    NiStatus Write(std::span<const uint8_t> bytes);
    // Writes whole words; up to three bytes wait.
    NiStatus Flush();
    // Writes those too.
    NiStatus NiFileStreamClose();

private:
    NiStatus WriteOut(size_t count);

    NiArray<uint8_t> buffer;
    size_t pending = 0;
    int file;
    bool failed = false;
};

// Null without memory.
NiFileStream* NiFileStreamOpen(int file, size_t bufferSize);
