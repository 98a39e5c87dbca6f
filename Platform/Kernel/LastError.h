#pragma once

#include <cstdint>

// The reason of the last failure of a call that says so, as the system numbers them (errno), and this:
constexpr uint32_t ERROR_ALREADY_EXISTS = 183; // a file or section was there before; the call succeeded all the same

uint32_t GetLastError();
void SetLastError(uint32_t error);
