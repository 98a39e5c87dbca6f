#pragma once

#include <cstdint>
#include <string>

// As much as fits, always with a NUL; the characters copied without it.
int32_t CopyText(const std::string& text, char* buffer, int32_t size);
