#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>

// Gathers one hash from several values. Values that compare equal count the same. The long one is all that pictures are
// known by: each bit of a value changes about half of it.
class Hasher {
public:
    void Add(uint64_t value)
    {
        constexpr uint64_t kSpread = 0x9e3779b97f4a7c15; // to the bits above; the shifts bring the upper ones down
        state ^= value;
        state = (state ^ state >> 32) * kSpread;
        state = (state ^ state >> 32) * kSpread;
    }
    void AddFloat(float value) { Add(std::bit_cast<uint32_t>(value + 0.0f)); } // -0 becomes 0
    void AddBytes(const void* bytes, size_t count);
    void AddText(const char* text)
    {
        for (; text && *text; ++text)
            Add(static_cast<unsigned char>(*text));
        Add(0);
    }

    uint64_t GetLong() const { return state; }
    uint32_t Get() const { return static_cast<uint32_t>(state >> 32) ^ static_cast<uint32_t>(state); }

private:
    uint64_t state = 0;
};
