/*
 * Spoils samples for the tests that read damaged files; each draw comes from the caller's
 * generator, so the same seed gives the same files.
 */
#pragma once

#include "Tests/Setting.h"

#include <cstdlib>
#include <random>
#include <string>

// MUTATED_FILES asks for a longer run.
inline int MutationCount(int usual)
{
    return static_cast<int>(Setting("MUTATED_FILES", static_cast<uint32_t>(usual)));
}

// The file must have at least one byte, as places are drawn modulo its size. The result may be
// empty.
inline std::string Mutated(std::string file, std::mt19937& random)
{
    // Used for about half of the changes, as a random byte seldom hits such limits.
    constexpr uint8_t kTelling[] = {0, 1, 2, 3, 5, 8, 0x7F, 0x80, 0xFF};
    for (int changes = 1 + random() % 4; changes > 0; --changes)
        file[random() % file.size()] =
            static_cast<char>(random() % 2 ? random() : kTelling[random() % sizeof kTelling]);
    if (random() % 10 == 0)
        file.resize(random() % file.size());
    return file;
}
