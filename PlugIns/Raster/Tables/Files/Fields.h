/*
 * Copies numbers between a header's bytes and its members, in a byte order that is little-endian
 * by default. Neither class checks bounds: the buffer must reach the offset plus the number's
 * size, and must outlive the object.
 */
#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>
#include <span>

// A header lists its fields once, as `fields(offset, member)`, and is read or written by handing it one of these.

class NiFieldReader {
public:
    explicit NiFieldReader(const uint8_t* bytes, std::endian order = std::endian::little) : bytes(bytes), order(order)
    {
    }

    template<class Number>
    void operator()(size_t offset, Number& number) const
    {
        // Copied as bytes, since a field may lie at an unaligned offset, such as four bytes at 10.
        uint8_t field[sizeof number];
        std::memcpy(field, bytes + offset, sizeof field);
        if (order != std::endian::native)
            std::ranges::reverse(field);
        std::memcpy(&number, field, sizeof field);
    }

private:
    const uint8_t* bytes;
    std::endian order;
};

class NiFieldWriter {
public:
    explicit NiFieldWriter(uint8_t* bytes, std::endian order = std::endian::little) : bytes(bytes), order(order) {}

    template<class Number>
    void operator()(size_t offset, const Number& number) const
    {
        std::memcpy(bytes + offset, &number, sizeof number);
        // Turned round in the buffer, so `number` itself stays as it is.
        if (order != std::endian::native)
            std::reverse(bytes + offset, bytes + offset + sizeof number);
    }

private:
    uint8_t* bytes;
    std::endian order;
};
