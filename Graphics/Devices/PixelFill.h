#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>

// Repeats a word, whose bytes are in the order of memory, over any number of bytes or bits: by whole vectors, and
// never beyond the last byte asked for.

using PVXVector = uint32_t __attribute__((vector_size(32)));

// For the fills that are worth it: compiled for wide vectors too, and chosen by the processor they run on. What they
// call must be compiled into them.
#ifdef __x86_64__
#define PVX_FOR_WIDE_VECTORS __attribute__((target_clones("avx2", "default")))
#else
#define PVX_FOR_WIDE_VECTORS
#endif
#define PVX_INLINE inline __attribute__((always_inline))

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

// Turns the bytes of each word around.
PVX_INLINE void SwapBytes(PVXVector& words)
{
    words = words << 24 | (words & 0xFF00) << 8 | (words >> 8 & 0xFF00) | words >> 24;
}

// The word that continues a pattern after so many bytes.
inline uint32_t ContinuePattern(uint32_t word, ptrdiff_t bytes)
{
    return std::rotr(word, int(bytes & 3) * 8);
}

// From here to the next place where a vector lies in one line of the cache; stores across two take twice the time.
inline ptrdiff_t BytesToVector(const uint8_t* at)
{
    return ptrdiff_t(sizeof(PVXVector) - reinterpret_cast<uintptr_t>(at) % sizeof(PVXVector));
}

// Vector after vector from a place where one lies in one line, as long as they begin before `last`.
PVX_INLINE void RepeatVector(uint8_t* at, const uint8_t* last, const PVXVector& vector)
{
    constexpr ptrdiff_t kSize = sizeof(PVXVector);
    for (; last - at > 3 * kSize; at += 4 * kSize) {
        std::memcpy(at, &vector, kSize);
        std::memcpy(at + kSize, &vector, kSize);
        std::memcpy(at + 2 * kSize, &vector, kSize);
        std::memcpy(at + 3 * kSize, &vector, kSize);
    }
    for (; at < last; at += kSize)
        std::memcpy(at, &vector, kSize);
}

// Writes the word `count` times, in as few stores as possible: the last ones overlap. The vector holds nothing else.
PVX_INLINE void RepeatWord(uint8_t* at, ptrdiff_t count, const PVXVector& words)
{
    const auto storeBothEnds = [&](ptrdiff_t size) {
        std::memcpy(at, &words, size_t(size));
        std::memcpy(at + count * 4 - size, &words, size_t(size));
    };
    if (count > 8) {
        uint8_t* const last = at + (count - 8) * 4;
        std::memcpy(at, &words, sizeof words);
        RepeatVector(at + (BytesToVector(at) & ~3), last, words);
        std::memcpy(last, &words, sizeof words);
    } else if (count >= 4) {
        storeBothEnds(16);
    } else if (count >= 2) {
        storeBothEnds(8);
    } else if (count == 1) {
        std::memcpy(at, &words, 4);
    }
}

// What a paint does to the pixels it reaches.
struct ReplacePixels {
    static PVX_INLINE void Bytes(uint8_t* at, ptrdiff_t count, uint32_t word)
    {
        constexpr ptrdiff_t kSize = sizeof(PVXVector);
        if (count < kSize) {
            Few(at, count, word);
            return;
        }
        const PVXVector first = PVXVector{} + word, end = PVXVector{} + ContinuePattern(word, count);
        uint8_t* const last = at + count - kSize;
        std::memcpy(at, &first, kSize);
        const ptrdiff_t head = BytesToVector(at);
        const PVXVector inner = PVXVector{} + ContinuePattern(word, head);
        RepeatVector(at + head, last, inner);
        std::memcpy(last, &end, kSize);
    }

    template<class Word>
    static Word Mix(Word pixels, Word pattern, Word mask)
    {
        return pixels ^ ((pixels ^ pattern) & mask);
    }

private:
    static PVX_INLINE void Few(uint8_t* at, ptrdiff_t count, uint32_t word)
    {
        const uint64_t twice = uint64_t(word) << 32 | word;
        for (; count >= 8; at += 8, count -= 8)
            StoreWord(at, twice);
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
    static PVX_INLINE void Bytes(uint8_t* at, ptrdiff_t count, uint32_t word)
    {
        constexpr ptrdiff_t kSize = sizeof(PVXVector);
        const PVXVector vector = PVXVector{} + word;
        for (; count >= kSize; at += kSize, count -= kSize) {
            PVXVector pixels;
            std::memcpy(&pixels, at, kSize);
            pixels ^= vector;
            std::memcpy(at, &pixels, kSize);
        }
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
PVX_INLINE void PaintBits(uint8_t* row, int32_t first, int32_t end, uint32_t pattern)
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
