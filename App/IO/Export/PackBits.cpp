/*
 * Splits a row into repeats of three or more equal bytes and literal stretches, each behind a
 * count byte: A A A B C becomes FE A 01 B C.
 */
#include "App/IO/Export/PackBits.h"

#include <algorithm>

constexpr std::size_t kLongestRun = 128;
constexpr std::size_t kShortestRepeat = 3;

// How often the first byte stands at the front, up to `most` times.
static std::size_t CountRepeats(std::span<const uint8_t> bytes, std::size_t most)
{
    std::size_t count = 1;
    while (count < std::min(most, bytes.size()) && bytes[count] == bytes[0])
        ++count;
    return count;
}

static std::size_t CountLiterals(std::span<const uint8_t> bytes)
{
    std::size_t count = 1;
    // A pair stays among the literals, since splitting them there could cost a further count byte.
    while (count < std::min(kLongestRun, bytes.size()) &&
           CountRepeats(bytes.subspan(count), kShortestRepeat) < kShortestRepeat)
        ++count;
    return count;
}

void PackBitsEncode(std::span<const uint8_t> row, std::string& packed)
{
    while (!row.empty()) {
        std::size_t count = CountRepeats(row, kLongestRun);
        if (count >= kShortestRepeat) {
            // From -2 for three to -127 for 128; -128 never arises.
            packed += static_cast<char>(1 - count);
            packed += static_cast<char>(row[0]);
        } else {
            count = CountLiterals(row);
            packed += static_cast<char>(count - 1);
            packed.append(row.begin(), row.begin() + count);
        }
        row = row.subspan(count);
    }
}
