#pragma once

#include <cstdint>
#include <span>

// Fills `rows`, each padded to whole bytes and with 1 for black, from the one-dimensional run-length codes of CCITT
// T.4. False for a code that means nothing, a run beyond the row's end, or when the codes run out.
bool DecodeHuffman(std::span<const uint8_t> source, uint32_t width, std::span<uint8_t> rows);

// For sources that have the low bit of each byte first.
void ReverseBits(std::span<uint8_t> bytes);
