#pragma once

#include <cstdint>
#include <string>

// The names that sources can use for styles, keys and the like: those of the platform's headers. Null for others.
const uint32_t* FindConstant(const std::string& name);
