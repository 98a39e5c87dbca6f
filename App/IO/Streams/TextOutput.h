#pragma once

#include <cstdint>
#include <ostream>
#include <string_view>

// Puts text and numbers on a stream, whatever its locale. Reals follow the stream's notation: fixed with its
// precision, or general with six digits and an exponent of three. What is no number is written as 0, and what is
// infinite as the largest float, so that every real can be read again.
class TextOutput {
public:
    explicit TextOutput(std::ostream& stream) : stream(stream) {}

    TextOutput& operator<<(std::string_view text);
    TextOutput& operator<<(const char* text) { return *this << std::string_view(text); }
    TextOutput& operator<<(char character);
    TextOutput& operator<<(int32_t number);
    TextOutput& operator<<(float number);
    // For a number that its reader multiplies by thousands: where the decimals are fixed, with those that it has more.
    TextOutput& WriteFactor(float number);

    // These raise kFailDiskFull when anything could not be written so far.
    void Check() const;
    void EndLine();
    void Flush();

private:
    std::ostream& stream;
};
