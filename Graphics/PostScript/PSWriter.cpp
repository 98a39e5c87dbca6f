/*
 * Formats numbers, strings and matrices as PostScript text and passes them to the output's
 * streams. Each value is built in a small buffer on the stack, and text goes through one method
 * that either writes or, while measuring, only counts. A failed write sets the port's error
 * without breaking a chain of calls.
 */
#include "Graphics/PostScript/PSWriter.h"

#include "Graphics/Ports/PVXPort.h"

#include <charconv>
#include <cstdlib>

namespace {

constexpr int kDecimals = 4;
constexpr int32_t kLastPlace = 6; // a ten-thousandth, in units of 16.16
constexpr int kFloatDigits = 6;

// The text of one value.
class Word {
public:
    void Add(char letter) { text[length++] = letter; }
    template<class... Value>
    void AddValue(Value... value)
    {
        length = size_t(std::to_chars(text + length, text + kLongest, value...).ptr - text);
    }
    void DropTrailing(char letter)
    {
        while (text[length - 1] == letter)
            --length;
    }
    operator std::string_view() const { return {text, length}; }

private:
    static constexpr int kLongest = 24;

    // Beyond the longest value there is room for the point, the decimals and the closing blank.
    char text[kLongest + kDecimals + 2];
    size_t length = 0;
};

int32_t RoundedSize(Fixed value)
{
    constexpr int64_t kRoundedToMost = 0x7FFF7FFF;
    // Widened first, since the lowest Fixed has no positive counterpart in 32 bits.
    const int64_t size = std::abs(int64_t(value));
    // Half a last place is added for rounding. From 0x7FFF7FFF on the result is the largest value
    // instead, written as 32767.9999.
    return size >= kRoundedToMost ? INT32_MAX : int32_t(size + kLastPlace / 2);
}

Word WordOfNumber(Fixed value)
{
    const int32_t size = RoundedSize(value);
    Word word;
    // A tiny negative value must not become "-0".
    if (value < 0 && !IsWrittenAsZero(value))
        word.Add('-');
    word.AddValue(size / kFixedOne);
    word.Add('.');
    for (int32_t i = 0, rest = size % kFixedOne; i < kDecimals; ++i, rest = rest * 10 % kFixedOne)
        word.Add(char('0' + rest * 10 / kFixedOne));
    // Zeros go before the point, which shields those of the whole part: "100.0000" becomes "100."
    // and then "100".
    word.DropTrailing('0');
    word.DropTrailing('.');
    return word;
}

Word WordOfFloat(double value)
{
    Word word;
    // Very small values may get an exponent, such as 1e-05, which PostScript reads as a number.
    word.AddValue(value == 0 ? 0 : value, std::chars_format::general, kFloatDigits); // no "-0"
    return word;
}

} // namespace

bool IsWrittenAsZero(Fixed value)
{
    // At most 6 after rounding, 6 * 10000 is below 65536 and gives four zeros; 7 would give
    // 0.0001.
    return RoundedSize(value) <= kLastPlace;
}

PSWriter& PSWriter::Text(std::string_view text)
{
    if (isMeasuring)
        measured += int64_t(text.size());
    else if (!output->text->Write(text.data(), int32_t(text.size())))
        port.SetError();
    return *this;
}

void PSWriter::Binary(const uint8_t* bytes, int32_t count)
{
    if (!output->binary->Write(bytes, count))
        port.SetError();
}

PSWriter& PSWriter::Number(Fixed value)
{
    Word word = WordOfNumber(value);
    word.Add(' ');
    return Text(word);
}

PSWriter& PSWriter::Integer(int64_t value)
{
    Word word;
    word.AddValue(value);
    word.Add(' ');
    return Text(word);
}

PSWriter& PSWriter::String(std::string_view text)
{
    Text("(");
    for (const char letter : text) {
        const auto code = uint8_t(letter);
        if (code < ' ' || code > '~') {
            // Three digits are always written, so that a digit after them is not taken for part of
            // the code: byte 10 becomes \012.
            const char octal[] = {'\\', char('0' + (code >> 6)), char('0' + (code >> 3 & 7)), char('0' + (code & 7))};
            Text({octal, sizeof octal});
            continue;
        }
        if (letter == '(' || letter == ')' || letter == '\\')
            Text("\\");
        Text({&letter, 1});
    }
    return Text(")");
}

// Without a blank.
PSWriter& PSWriter::Coefficient(const PVXMatrix& matrix, double value)
{
    return Text(matrix.isFloat ? WordOfFloat(value) : WordOfNumber(FixedFromDouble(value)));
}

PSWriter& PSWriter::OpenMatrix(const PVXMatrix& matrix)
{
    Text("[");
    for (const double value : {matrix.A(), matrix.B(), matrix.C(), matrix.D()})
        Coefficient(matrix, value).Text(" ");
    return *this;
}

PSWriter& PSWriter::Matrix(const PVXMatrix& matrix)
{
    return OpenMatrix(matrix).Coefficient(matrix, matrix.Tx()).Text(" ").Coefficient(matrix, matrix.Ty()).Text("] ");
}

PSWriter& PSWriter::MatrixWithoutTranslation(const PVXMatrix& matrix)
{
    return OpenMatrix(matrix).Text("0 0] ");
}
