#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Fonts are outside input. What finds one damaged throws this; it never leaves the library.
struct FontTrap {};

[[noreturn]] inline void RaiseFontError()
{
    throw FontTrap();
}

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
        const std::string_view taken = bytes.substr(0, count);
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
    uint16_t U16() { return Number(2); }
    uint32_t U32() { return Number(4); }
    int8_t S8() { return U8(); }
    int16_t S16() { return U16(); }

private:
    uint32_t Number(size_t size)
    {
        uint32_t number = 0;
        for (const uint8_t byte : Take(size))
            number = number << 8 | byte;
        return number;
    }

    std::string_view bytes;
};
