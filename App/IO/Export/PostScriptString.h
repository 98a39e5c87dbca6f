#pragma once

#include <cstdint>

class TextOutput;

// One byte inside the parentheses of a string: with a backslash before those that mean something there, and line
// ends in octal.
void WriteStringByte(TextOutput& output, uint8_t byte);
void WriteOctalByte(TextOutput& output, uint8_t byte);
