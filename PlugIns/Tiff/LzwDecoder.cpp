#include "PlugIns/Tiff/LzwDecoder.h"

#include "PlugIns/Tiff/BitReader.h"

#include <algorithm>
#include <array>
#include <numeric>

// Every string of the table has been put out before: it is a code's output and the first byte of the next code's. So
// the table only says where, and a code is decoded by one copy.

constexpr uint32_t kLiterals = 256, kClearCode = 256, kEndCode = 257, kFirstFreeCode = 258, kCodes = 4096;
constexpr int kNarrowestCode = 9;
constexpr std::size_t kShortCopy = 16; // up to here it is quicker to copy this many bytes than the right number

static constexpr auto kLiteralBytes = [] {
    std::array<uint8_t, kLiterals + kShortCopy> bytes{};
    std::iota(bytes.begin(), bytes.begin() + kLiterals, 0);
    return bytes;
}();

// The newest string ends with the first byte of its own copy.
static void PutString(const uint8_t* string, std::size_t length, bool isNewest, uint8_t* out, std::size_t room)
{
    if (length <= kShortCopy && room >= kShortCopy) [[likely]] {
        uint8_t bytes[kShortCopy];
        std::memcpy(bytes, string, kShortCopy);
        std::memcpy(out, bytes, kShortCopy);
    } else {
        std::memmove(out, string, std::min(length, room));
    }
    if (isNewest && length <= room)
        out[length - 1] = *string;
}

bool DecodeLzw(std::span<const uint8_t> source, std::span<uint8_t> target)
{
    const uint8_t* strings[kCodes];
    uint16_t lengths[kCodes];
    for (uint32_t code = 0; code < kLiterals; ++code) {
        strings[code] = &kLiteralBytes[code];
        lengths[code] = 1;
    }

    BitReader bits(source);
    uint32_t freeCode = kFirstFreeCode;
    int width = kNarrowestCode;
    for (std::size_t done = 0; done < target.size();) {
        const uint32_t code = bits.Peek(width);
        bits.Skip(width);
        if (bits.IsOverrun() || code >= freeCode)
            return false;
        if (code == kClearCode) {
            freeCode = kFirstFreeCode;
            width = kNarrowestCode;
            continue;
        }
        if (code == kEndCode) {
            std::ranges::fill(target.subspan(done), 0);
            break;
        }

        uint8_t* const out = &target[done];
        const uint16_t length = lengths[code];
        PutString(strings[code], length, strings[code] + length == out + 1, out, target.size() - done);
        done += length;
        if (freeCode < kCodes) {
            strings[freeCode] = out;
            lengths[freeCode] = length + 1;
            if (++freeCode == 1u << width && freeCode < kCodes)
                ++width;
        }
    }
    return true;
}

// The sums stay in registers: reading back what was just stored takes several times as long.
template<int kSamples>
static void Accumulate(std::span<uint8_t> row)
{
    uint8_t sums[kSamples] = {};
    for (std::size_t start = 0; start < row.size(); start += kSamples) {
#pragma GCC unroll 4
        for (int sample = 0; sample < kSamples; ++sample)
            row[start + sample] = sums[sample] += row[start + sample];
    }
}

void UndoPredictor(std::span<uint8_t> row, uint32_t samples)
{
    switch (samples) {
    case 1:
        return Accumulate<1>(row);
    case 3:
        return Accumulate<3>(row);
    case 4:
        return Accumulate<4>(row);
    default:
        for (std::size_t index = samples; index < row.size(); ++index)
            row[index] += row[index - samples];
    }
}
