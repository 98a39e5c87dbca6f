/*
 * Multiplies sizes under a limit, matches expected text and fetches bytes from a stream's buffer,
 * turning a read failure into the end of the input.
 */
#include "App/IO/Scanning/CheckedInput.h"

#include <algorithm>

std::optional<int64_t> CheckedProduct(std::initializer_list<int32_t> sizes, int32_t most)
{
    int64_t product = 1;
    for (const int32_t size : sizes) {
        // The product was within the limit before this step, so 64 bits can't overflow.
        product *= size;
        if (size < 1 || product > most)
            return std::nullopt;
    }
    return product;
}

bool CheckedInput::TakeText(std::string_view text)
{
    return std::ranges::all_of(text, [this](uint8_t byte) { return Get() == byte; });
}

// A file's buffer throws when the file can't be read.
int CheckedInput::Refill()
{
    int byte = kEndOfInput;
    try {
        if (buffer)
            byte = buffer->sgetc();
    } catch (const std::ios_base::failure&) {
        stream.setstate(std::ios_base::badbit);
    }
    // Later calls then answer the end at once.
    if (byte == kEndOfInput)
        buffer = nullptr;
    return byte;
}
