#pragma once

#include <cstdint>

// Room for `length` characters and the closing zero, to be given back with ReleaseBlock. Null for a
// length below 1, and when memory is exhausted.
char* AllocString(int32_t length);
// A copy of the string in a block of its own; null for the empty string.
char* DupString(const char* string);
// Copies the string to a buffer that is large enough; answers 1.
int CopyString(const char* string, char* destination);
