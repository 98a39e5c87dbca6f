#pragma once

#include "Fonts/FontTrap.h"

#include <cstdint>
#include <string>
#include <string_view>

// As much of that part of the file as there is; nothing when it can't be read.
std::string ReadFontFile(const std::string& path, uint64_t offset, size_t size);

// Reads big-endian numbers one behind another, and raises at the end of the bytes.
class FontBytes {
public:
    explicit FontBytes(std::string_view bytes, size_t position = 0) : bytes(bytes) { Skip(position); }

    std::string_view Take(size_t count)
    {
        if (count > bytes.size())
            RaiseFontError();
        const std::string_view taken(bytes.data(), count);
        bytes.remove_prefix(count);
        return taken;
    }

    FontBytes& Skip(size_t count)
    {
        Take(count);
        return *this;
    }

    bool AtEnd() const { return bytes.empty(); }

    uint8_t U8() { return Take(1)[0]; }
    uint16_t U16()
    {
        const std::string_view pair = Take(2);
        return uint8_t(pair[0]) << 8 | uint8_t(pair[1]);
    }
    uint32_t U32()
    {
        const uint32_t high = U16();
        return high << 16 | U16();
    }
    int8_t S8() { return U8(); }
    int16_t S16() { return U16(); }

private:
    std::string_view bytes;
};
