#pragma once

#include "PlugIns/Interface/KVTypes.h"

#include <span>

// Bytes of a file, without a buffer: read and write whole records, rows or strips. Every operation answers 0 or the
// system's error.
class FormatStream {
public:
    virtual ~FormatStream() = default;

    virtual KVErr GetSize(uint32_t& size) = 0;
    virtual KVErr SetPosition(uint32_t position) = 0;
    virtual KVErr Read(uint32_t& count, void* buffer) = 0; // fewer at the end of the file, which is no error
    virtual KVErr Write(std::span<const uint8_t> bytes) = 0;

    // The position may be any that a file claims. What reaches behind the file's end is kFormatUnreadable.
    KVErr ReadAt(uint64_t position, std::span<uint8_t> bytes);
};
