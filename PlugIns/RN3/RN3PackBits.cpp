/*
 * Packs a row chunk by chunk into packets: a count byte with one byte to repeat, or a count byte
 * with the bytes themselves. As a chunk has at most 128 bytes, each count fits its byte.
 */
#include "PlugIns/RN3/RN3PackBits.h"

#include <algorithm>

using Bytes = std::span<const uint8_t>;

static std::size_t RunLength(Bytes bytes)
{
    // At least 1, provided that `bytes` is not empty.
    return std::ranges::find_if(bytes, [&](uint8_t byte) { return byte != bytes[0]; }) - bytes.begin();
}

// Up to three equal bytes: a packet of their own would save nothing on two.
static std::size_t LiteralLength(Bytes bytes)
{
    for (std::size_t length = 1; length + 2 < bytes.size(); ++length) {
        if (((bytes[length] ^ bytes[length + 1]) | (bytes[length] ^ bytes[length + 2])) == 0)
            return length;
    }
    return bytes.size();
}

static uint8_t* PackChunk(Bytes chunk, uint8_t* out)
{
    while (!chunk.empty()) {
        std::size_t length = RunLength(chunk);
        // Three equal bytes give 1 - 3 = -2, stored as 254; three literal bytes give 2. The
        // longest run, 128, gives 129.
        if (length > 1) {
            *out++ = static_cast<uint8_t>(1 - length);
            *out++ = chunk[0];
        } else {
            length = LiteralLength(chunk);
            *out++ = static_cast<uint8_t>(length - 1);
            out = std::copy_n(chunk.data(), length, out);
        }
        chunk = chunk.subspan(length);
    }
    return out;
}

std::size_t RN3PackBitsRows(Bytes row, uint8_t* packed)
{
    uint8_t* out = packed;
    for (std::size_t start = 0; start < row.size(); start += kRN3ChunkSize)
        out = PackChunk(row.subspan(start, std::min(kRN3ChunkSize, row.size() - start)), out);
    return out - packed;
}
