#pragma once

#include <cstdint>

// Resources and window classes go by a name or by a 16-bit number.
class NameOrNumber {
public:
    NameOrNumber(int number) : number(static_cast<uint16_t>(number)) {}
    NameOrNumber(const char* name) : name(name) {}

    const char* Name() const { return name; } // null when it goes by its number
    uint16_t Number() const { return number; }

private:
    const char* name = nullptr;
    uint16_t number = 0;
};
