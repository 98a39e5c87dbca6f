#pragma once

#include <bit>
#include <cstdint>
#include <cstring>

// Repeats a word, whose bytes are in the order of memory, over any number of bytes or bits: by whole vectors, and
// never beyond the last byte asked for.

using PVXVector = uint32_t __attribute__((vector_size(16)));

inline void StoreVector(uint8_t* at, const PVXVector& vector)
{
    std::memcpy(at, &vector, sizeof vector);
}

template<class Word>
Word LoadWord(const uint8_t* at)
{
    Word word;
    std::memcpy(&word, at, sizeof word);
    return word;
}

template<class Word>
void StoreWord(uint8_t* at, Word word)
{
    std::memcpy(at, &word, sizeof word);
}

// The word that continues a pattern after so many bytes.
inline uint32_t ContinuePattern(uint32_t word, ptrdiff_t bytes)
{
    return std::rotr(word, int(bytes & 3) * 8);
}

// What a paint does to the pixels it reaches.
struct ReplacePixels {
    static void Bytes(uint8_t* at, ptrdiff_t count, uint32_t word)
    {
        if (count < 16) {
            Few(at, count, word);
            return;
        }
        const PVXVector vector = {word, word, word, word};
        uint8_t* const last = at + count - 16;
        for (; at < last; at += 16)
            StoreVector(at, vector);
        const uint32_t end = ContinuePattern(word, count);
        StoreVector(last, PVXVector{end, end, end, end});
    }

    template<class Word>
    static Word Mix(Word pixels, Word pattern, Word mask)
    {
        return pixels ^ ((pixels ^ pattern) & mask);
    }

private:
    static void Few(uint8_t* at, ptrdiff_t count, uint32_t word)
    {
        if (count >= 8) {
            StoreWord(at, uint64_t(word) << 32 | word);
            at += 8;
            count -= 8;
        }
        if (count >= 4) {
            StoreWord(at, word);
            at += 4;
            count -= 4;
        }
        for (; count > 0; --count, word >>= 8)
            *at++ = uint8_t(word);
    }
};

struct InvertPixels {
    static void Bytes(uint8_t* at, ptrdiff_t count, uint32_t word)
    {
        const PVXVector vector = {word, word, word, word};
        for (; count >= 16; at += 16, count -= 16)
            StoreVector(at, LoadWord<PVXVector>(at) ^ vector);
        for (; count >= 4; at += 4, count -= 4)
            StoreWord(at, LoadWord<uint32_t>(at) ^ word);
        for (; count > 0; --count, word >>= 8)
            *at++ ^= uint8_t(word);
    }

    template<class Word>
    static Word Mix(Word pixels, Word pattern, Word mask)
    {
        return pixels ^ (pattern & mask);
    }
};

// Paints the bits from `first` to `end`, counted from the start of the row, where the pattern begins.
template<class Operation>
void PaintBits(uint8_t* row, int32_t first, int32_t end, uint32_t pattern)
{
    const auto paintPart = [&](int32_t byte, int mask) {
        row[byte] = Operation::template Mix<uint8_t>(row[byte], uint8_t(ContinuePattern(pattern, byte)), uint8_t(mask));
    };
    int32_t firstByte = first >> 3;
    const int32_t endByte = end >> 3;
    const int head = 0xFF >> (first & 7);
    const int tail = 0xFF00 >> (end & 7) & 0xFF;
    if (firstByte == endByte) {
        if (head & tail)
            paintPart(firstByte, head & tail);
        return;
    }
    if (first & 7)
        paintPart(firstByte++, head);
    Operation::Bytes(row + firstByte, endByte - firstByte, ContinuePattern(pattern, firstByte));
    if (tail)
        paintPart(endByte, tail);
}
