#pragma once

#include <cstdint>
#include <functional>
#include <string>

// The letters by which the user looks for an item of a list. Those that follow each other within a second belong
// together, and lead to the first item that begins with them; a letter by itself leads on to the next.
class TypedBeginning {
public:
    using TextOfItem = std::function<const std::string&(int32_t index)>;

    // The item that the letters lead to now, or -1. `current`, which may be -1, is where the user is.
    int32_t Find(char character, int32_t current, int32_t count, const TextOfItem& textOf);

private:
    std::string letters; // in capitals
    uint32_t timeOfLast = 0;
};
