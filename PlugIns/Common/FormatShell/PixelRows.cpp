/*
 * Turns rows as picture files store them into bytes of pixels: it unpacks runs, inverts,
 * interleaves planes and looks up palette colours. The functions share no state, and the caller
 * provides the room: `channels` bytes per plane byte for SpreadPlane, three per index for Expand.
 */
#include "PlugIns/Common/FormatShell/PixelRows.h"

#include <cstdlib>
#include <cstring>

bool FormatUnpackBits(std::span<const uint8_t>& source, std::span<uint8_t> row)
{
    constexpr int kNoOperation = -128;
    std::span<const uint8_t> rest = source;
    while (!row.empty()) {
        if (rest.empty())
            return false;
        const int header = static_cast<int8_t>(rest[0]);
        rest = rest.subspan(1);
        if (header == kNoOperation)
            continue;

        const bool isLiteral = header >= 0;
        // A header of 2 copies the next 3 bytes; -2 repeats the next byte 3 times.
        const std::size_t length = std::abs(header) + 1, used = isLiteral ? length : 1;
        if (length > row.size() || used > rest.size())
            return false;
        if (isLiteral)
            std::memmove(row.data(), rest.data(), length); // a short memcpy would be inlined as a slow string move
        else
            std::memset(row.data(), rest[0], length);
        rest = rest.subspan(used);
        row = row.subspan(length);
    }
    source = rest;
    return true;
}

void InvertBytes(std::span<uint8_t> bytes)
{
    for (uint8_t& byte : bytes)
        byte = ~byte;
}

void SpreadPlane(std::span<const uint8_t> plane, uint8_t* first, int channels)
{
    for (std::size_t index = 0; index < plane.size(); ++index)
        first[index * channels] = plane[index];
}

void FormatPalette::Expand(std::span<const uint8_t> indexes, uint8_t* rgb) const
{
    for (const uint8_t index : indexes) {
        // The levels lie in planes: index 5 takes red from 5, green from 261 and blue from 517.
        for (int channel = 0; channel < kChannels; ++channel)
            *rgb++ = levels[channel * kColors + index];
    }
}
