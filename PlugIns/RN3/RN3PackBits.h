#pragma once

#include <cstdint>
#include <span>

constexpr std::size_t kRN3ChunkSize = 128; // no packet reaches from one chunk of a row into the next

constexpr std::size_t RN3LongestPackedRow(std::size_t length)
{
    return length + (length + kRN3ChunkSize - 1) / kRN3ChunkSize;
}

// Of one row. Answers how many bytes it has put at `packed`.
std::size_t RN3PackBitsRows(std::span<const uint8_t> row, uint8_t* packed);
