/*
 * Switches the bits of a mask on or off in place.
 */
#pragma once

#include <cstdint>

inline void SetFlag(uint32_t& flags, uint32_t flag, bool on)
{
    flags = on ? flags | flag : flags & ~flag;
}
