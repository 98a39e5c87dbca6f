/*
 * Formats text, integers and reals in small local buffers with std::to_chars and hands the
 * characters straight to the stream's buffer, so that neither locale nor field width touches them.
 * The operators for numbers end in the one for string_view. A failed write sets badbit and later
 * writes then do nothing, so a caller may chain its output and ask once, through Check, EndLine or
 * Flush.
 */
#include "App/IO/Streams/TextOutput.h"

#include "App/System/Failure.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace {

constexpr int kMostDigits = 6;
constexpr int kDecimalsOfFactor = 8;
constexpr int kLongestNumber = 50; // a sign, the 39 digits of the largest float, a point and the decimals

// A float times a power of ten this small is exact as a double, so rounding the product rounds the number.
char* FormatFixed(char* out, float number, int decimals)
{
    constexpr uint32_t kPowersOfTen[kDecimalsOfFactor + 1] = {1,      10,      100,      1000,     10000,
                                                              100000, 1000000, 10000000, 100000000};
    constexpr float kLargestScaled = 1e9f;
    // Up to 1e9 the product with the largest unit is at most 1e17, which fits the 64-bit integer.
    // With no decimals the steps below would leave a bare point at the end.
    if (std::fabs(number) > kLargestScaled || decimals == 0)
        return std::to_chars(out, out + kLongestNumber, number, std::chars_format::fixed, decimals).ptr;

    const uint32_t unit = kPowersOfTen[decimals];
    const auto scaled = static_cast<uint64_t>(std::llrint(std::fabs(static_cast<double>(number)) * unit));
    // A small negative that rounds to nothing gets no sign: -0.001 with two decimals is 0.00.
    if (number < 0 && scaled != 0)
        *out++ = '-';
    char* const point = std::to_chars(out, out + kLongestNumber / 2, scaled / unit).ptr;
    // For 1.05 with two decimals `scaled` is 105: first 1 is written, then 100 + 5 as 105, whose
    // leading 1 the point replaces.
    char* const end = std::to_chars(point, point + kLongestNumber / 4, unit + scaled % unit).ptr; // keeps the zeros
    *point = '.';
    return end;
}

char* FormatGeneral(char* out, float number)
{
    char* end = std::to_chars(out, out + kLongestNumber, number, std::chars_format::general, kMostDigits).ptr;
    if (std::find(out, end, 'e') != end) { // a float's exponent has two digits
        // 1e-05 becomes 1e-005: both digits move one place to the right and a 0 fills the gap.
        std::copy_backward(end - 2, end, end + 1);
        end++ [-2] = '0';
    }
    return end;
}

} // namespace

TextOutput& TextOutput::operator<<(std::string_view text)
{
    const auto size = static_cast<std::streamsize>(text.size());
    if (!stream.fail() && stream.rdbuf()->sputn(text.data(), size) != size)
        stream.setstate(std::ios_base::badbit);
    return *this;
}

TextOutput& TextOutput::operator<<(char character)
{
    if (!stream.fail() && stream.rdbuf()->sputc(character) == std::ostream::traits_type::eof())
        stream.setstate(std::ios_base::badbit);
    return *this;
}

TextOutput& TextOutput::operator<<(int32_t number)
{
    char text[kLongestNumber];
    return *this << std::string_view(text, std::to_chars(text, text + kLongestNumber, number).ptr);
}

TextOutput& TextOutput::operator<<(float number)
{
    constexpr float kLargest = std::numeric_limits<float>::max();
    const float finite = std::isnan(number) ? 0 : std::clamp(number, -kLargest, kLargest);
    const int decimals = static_cast<int>(std::clamp<std::streamsize>(stream.precision(), 0, kMostDigits));
    char text[kLongestNumber];
    const bool isFixed = stream.flags() & std::ios_base::fixed;
    return *this << std::string_view(text, isFixed ? FormatFixed(text, finite, decimals) : FormatGeneral(text, finite));
}

TextOutput& TextOutput::WriteFactor(float number)
{
    if (!(stream.flags() & std::ios_base::fixed) || !std::isfinite(number))
        return *this << number;
    char text[kLongestNumber];
    const char* end = FormatFixed(text, number, kDecimalsOfFactor);
    // With a precision of 2, 0.5 goes out as 0.50 and 0.125 as 0.125; with 0, 3 loses all its
    // zeros and then its point.
    for (int decimals = kDecimalsOfFactor; decimals > stream.precision() && end[-1] == '0'; --decimals)
        --end;
    return *this << std::string_view(text, end - (end[-1] == '.'));
}

void TextOutput::Check() const
{
    if (stream.fail())
        RaiseFailure(__FILE__, __LINE__, kFailDiskFull);
}

void TextOutput::EndLine()
{
    (*this << '\n').Check();
}

void TextOutput::Flush()
{
    // What the buffer still holds may fail only now, so the flush comes before the check.
    stream.flush();
    Check();
}
