/*
 * Hands out bits as numbers: Peek looks at the next ones without moving, Skip moves on, and
 * IsOverrun tells afterwards whether more was taken than there was.
 */
#pragma once

#include <cstdint>
#include <cstring>
#include <span>

// The bits of some bytes, the high one of each first. Behind their end it reads zeros.
class BitReader {
public:
    explicit BitReader(std::span<const uint8_t> bytes) : bytes(bytes) {}

    // From 1 to 24 bits.
    uint32_t Peek(int count) const
    {
        const std::size_t first = position / 8;
        uint8_t word[4] = {};
        if (first + sizeof word <= bytes.size()) [[likely]]
            std::memcpy(word, &bytes[first], sizeof word);
        else if (first < bytes.size())
            return PeekAtTheEnd(bytes.subspan(first), position % 8, count);
        return BitsOf(word, position % 8, count);
    }

    void Skip(int count) { position += count; }
    // Position 9 becomes 16, but 8 stays 8.
    void SkipToByte() { position = (position + 7) / 8 * 8; }
    bool IsOverrun() const { return position > bytes.size() * 8; }

private:
    static uint32_t BitsOf(const uint8_t (&word)[4], int skipped, int count)
    {
        // At most 7 skipped and 24 wanted bits fit into the 32. With 0x35 first, 2 skipped and 3
        // wanted, the bits 110 give 6.
        return (uint32_t{word[0]} << 24 | word[1] << 16 | word[2] << 8 | word[3]) << skipped >> (32 - count);
    }

    [[gnu::noinline]] static uint32_t PeekAtTheEnd(std::span<const uint8_t> rest, int skipped, int count)
    {
        uint8_t word[4] = {};
        // Fewer than four bytes are left here; the rest of word stays zero.
        std::memcpy(word, rest.data(), rest.size());
        return BitsOf(word, skipped, count);
    }

    std::span<const uint8_t> bytes;
    std::size_t position = 0;
};
