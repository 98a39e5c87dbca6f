/*
 * Expands run-length codes into one index a byte. NextRow calls DecodeCode until it meets the
 * row's end mark or has more surplus than padding can explain, and keeps what exceeds the row for
 * the next call.
 */
#include "PlugIns/Raster/Tables/Files/BMPRuns.h"

#include "PlugIns/Raster/Tables/Files/PixelFormat.h"

namespace {

// What follows a count of 0; a larger number counts literal pixels.
enum Escape : uint8_t { kEndOfLine = 0, kEndOfBitmap = 1, kDelta = 2 };

constexpr size_t kPaddingPixels = 8; // the padding of a row has fewer

} // namespace

NiStatus BMPRunDecoder::AppendLiterals(int count)
{
    uint8_t bytes[UINT8_MAX + 1];
    // Literals fill whole 16-bit words: 5 of 4 bits take 20 bits, thus 2 words. At most, 255 of 8
    // bits take 256 bytes, the size of the buffer.
    const int wordCount = (count * bitCount + 15) / 16;
    if (NiStatus status = file.Read(filePos, bytes, 2 * wordCount))
        return status;
    for (int x = 0; x < count; ++x)
        indexes[decoded++] = BMPIndexAt(bytes, x, bitCount);
    return NI_OK;
}

NiStatus BMPRunDecoder::DecodeCode()
{
    uint8_t code[2];
    if (NiStatus status = file.Read(filePos, code, sizeof code))
        return status;
    const auto [count, value] = code;
    for (int x = 0; x < count; ++x)
        indexes[decoded++] = BMPIndexAt(code + 1, x % (8 / bitCount), bitCount);
    if (count > 0)
        return NI_OK;

    switch (value) {
    case kEndOfLine:
        std::fill(indexes.data() + std::min(decoded, width), indexes.data() + width, 0);
        decoded = width;
        rowEnded = true;
        return NI_OK;
    case kEndOfBitmap:
        return kNiBadFile;
    case kDelta:
        return TABLE_ERROR | NOT_SUPPORTED;
    default:
        return AppendLiterals(value);
    }
}

NiStatus BMPRunDecoder::NextRow()
{
    // A code starts below width + 8 and adds at most 255 indexes, so it fits.
    if (!indexes.Resize(width + kPaddingPixels + UINT8_MAX))
        return TABLE_ERROR | NO_MEMORY;
    if (decoded >= width) {
        std::shift_left(indexes.data(), indexes.data() + decoded, ptrdiff_t(width));
        decoded -= width;
    }
    rowEnded = false;
    // Goes on past a full row to take in its end mark, which would otherwise end the next row at
    // once.
    while (!stop && !rowEnded && decoded < width + kPaddingPixels)
        stop = DecodeCode();
    // A stop is held back while the row is full, so the last row needs no end mark.
    return decoded >= width ? NI_OK : stop;
}
