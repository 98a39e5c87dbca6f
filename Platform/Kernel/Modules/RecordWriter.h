/*
 * Builds a record in a string, its fields in the machine's byte order and without padding between
 * them.
 */
#pragma once

#include <cstdint>
#include <cstring>
#include <string>

// Writes what RecordReader reads.
class RecordWriter {
public:
    void Word(uint16_t value) { Append(&value, sizeof value); }
    void LongWord(uint32_t value) { Append(&value, sizeof value); }
    // Ends at the first NUL inside the text, since a reader stops there and would take the rest
    // for the next fields.
    void Text(const std::string& text) { bytes.append(text.c_str(), std::strlen(text.c_str()) + 1); }

    size_t Size() const { return bytes.size(); }
    void SetBits(size_t at, uint16_t bits) // of a word that is there
    {
        uint16_t value;
        // Copied because the word may lie at an odd offset; `at` + 2 must not exceed Size().
        std::memcpy(&value, &bytes[at], sizeof value);
        value |= bits;
        std::memcpy(&bytes[at], &value, sizeof value);
    }
    std::string Take() { return std::move(bytes); }

private:
    void Append(const void* data, size_t size) { bytes.append(static_cast<const char*>(data), size); }

    std::string bytes;
};
