#pragma once

#include <cstdint>
#include <cstdlib>

// A number from the environment, by which a test runs longer than it does for everybody, or begins where it failed.
inline uint32_t Setting(const char* name, uint32_t otherwise)
{
    const char* const text = std::getenv(name);
    return text ? static_cast<uint32_t>(std::atol(text)) : otherwise;
}
