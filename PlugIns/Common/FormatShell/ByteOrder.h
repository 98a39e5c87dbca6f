/*
 * Turns numbers into bytes of a chosen order and back. FieldReader moves a pointer through memory
 * it doesn't own and checks no bounds; FieldWriter collects bytes in a vector, and its methods
 * return the writer so that calls can be chained.
 */
#pragma once

#include <bit>
#include <cstdint>
#include <vector>

// Takes the numbers of a record one after the other. The record must be long enough.
class FieldReader {
public:
    explicit FieldReader(const uint8_t* record, std::endian order = std::endian::big) : next(record), order(order) {}

    uint32_t Number(int size)
    {
        uint32_t number = 0;
        // The most significant byte is taken first in either order: bytes 01 02 give 0x0102 as big
        // endian and 0x0201 as little endian.
        for (int index = 0; index < size; ++index)
            number = number << 8 | next[order == std::endian::big ? index : size - 1 - index];
        next += size;
        return number;
    }
    uint16_t Short() { return static_cast<uint16_t>(Number(2)); }
    uint32_t Long() { return Number(4); }
    void Skip(int size) { next += size; }

private:
    const uint8_t* next;
    std::endian order;
};

// Makes a record of numbers.
class FieldWriter {
public:
    explicit FieldWriter(std::endian order = std::endian::big) : order(order) {}

    FieldWriter& Number(int size, uint32_t number)
    {
        // Only the lowest `size` bytes are written, so Short(0x12345) leaves 0x2345. The size may
        // be 4 at most, as the shift must stay below 32 bits.
        for (int index = 0; index < size; ++index)
            bytes.push_back(static_cast<uint8_t>(number >> 8 * (order == std::endian::big ? size - 1 - index : index)));
        return *this;
    }
    FieldWriter& Short(uint32_t number) { return Number(2, number); }
    FieldWriter& Long(uint32_t number) { return Number(4, number); }
    // Takes the bytes as they are, whatever the order of the other writer, which must not be this
    // one: the vector would grow while it is being read.
    FieldWriter& Append(const FieldWriter& other)
    {
        for (const uint8_t byte : other.bytes)
            bytes.push_back(byte);
        return *this;
    }

    std::vector<uint8_t> bytes;

private:
    std::endian order;
};
