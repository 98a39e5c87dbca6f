/*
 * Decodes bilevel rows stored as runs of alternating white and black. The code lists are turned at
 * compile time into one table per colour, indexed by the next 13 bits, so that a code takes a
 * single lookup. DecodeHuffman clears the rows and calls DecodeRow for each; that gets its runs
 * from ReadRun and paints the black ones with SetBits. One BitReader is carried through all rows,
 * so a row can't be decoded without those before it.
 */
#include "PlugIns/Tiff/HuffmanDecoder.h"

#include "PlugIns/Tiff/BitReader.h"

#include <algorithm>
#include <array>
#include <optional>
#include <string_view>

namespace {

// Also the number of index bits, so each table has 8192 entries.
constexpr int kLongestCode = 13;
constexpr uint16_t kMakeUpStep = 64; // a shorter run ends with its code; others go on

// The codes of the runs 0 to 63, and then of 64, 128 and so on.
constexpr std::string_view kWhiteCodes =
    "00110101 000111 0111 1000 1011 1100 1110 1111 10011 10100 00111 01000 001000 000011 110100 110101 "
    "101010 101011 0100111 0001100 0001000 0010111 0000011 0000100 0101000 0101011 0010011 0100100 0011000 "
    "00000010 00000011 00011010 00011011 00010010 00010011 00010100 00010101 00010110 00010111 00101000 "
    "00101001 00101010 00101011 00101100 00101101 00000100 00000101 00001010 00001011 01010010 01010011 "
    "01010100 01010101 00100100 00100101 01011000 01011001 01011010 01011011 01001010 01001011 00110010 "
    "00110011 00110100 "
    "11011 10010 010111 0110111 00110110 00110111 01100100 01100101 01101000 01100111 011001100 011001101 "
    "011010010 011010011 011010100 011010101 011010110 011010111 011011000 011011001 011011010 011011011 "
    "010011000 010011001 010011010 011000 010011011 ";
constexpr std::string_view kBlackCodes =
    "0000110111 010 11 10 011 0011 0010 00011 000101 000100 0000100 0000101 0000111 00000100 00000111 "
    "000011000 0000010111 0000011000 0000001000 00001100111 00001101000 00001101100 00000110111 00000101000 "
    "00000010111 00000011000 000011001010 000011001011 000011001100 000011001101 000001101000 000001101001 "
    "000001101010 000001101011 000011010010 000011010011 000011010100 000011010101 000011010110 000011010111 "
    "000001101100 000001101101 000011011010 000011011011 000001010100 000001010101 000001010110 000001010111 "
    "000001100100 000001100101 000001010010 000001010011 000000100100 000000110111 000000111000 000000100111 "
    "000000101000 000001011000 000001011001 000000101011 000000101100 000001011010 000001100110 000001100111 "
    "0000001111 000011001000 000011001001 000001011011 000000110011 000000110100 000000110101 0000001101100 "
    "0000001101101 0000001001010 0000001001011 0000001001100 0000001001101 0000001110010 0000001110011 "
    "0000001110100 0000001110101 0000001110110 0000001110111 0000001010010 0000001010011 0000001010100 "
    "0000001010101 0000001011010 0000001011011 0000001100100 0000001100101 ";
// Both colours go on with these, from 1792 to 2560.
constexpr std::string_view kSharedCodes =
    "00000001000 00000001100 00000001101 000000010010 000000010011 000000010100 000000010101 000000010110 "
    "000000010111 000000011100 000000011101 000000011110 000000011111 ";

struct Code {
    uint16_t run = 0;
    uint8_t length = 0; // 0: no code begins so
};
using CodeTable = std::array<Code, 1 << kLongestCode>; // by the next bits

// A code's place in the list gives its run, and a blank ends it. So the order matters, and each
// list needs single blanks and one behind its last code.
consteval CodeTable MakeTable(std::string_view ownCodes)
{
    CodeTable table{};
    Code code;
    uint32_t bits = 0;
    // The run carries over from one list to the next: the own codes end at 1728, so the shared
    // ones begin at 1792.
    for (const std::string_view codes : {ownCodes, kSharedCodes}) {
        for (const char digit : codes) {
            if (digit != ' ') {
                bits = bits << 1 | (digit == '1');
                ++code.length;
                continue;
            }
            const int spare = kLongestCode - code.length;
            // A short code fills the entries for all bits that may follow it. White 0111, a run of
            // 2, leaves 9 spare bits and fills 512 entries from 3584.
            std::fill_n(table.begin() + (bits << spare), 1 << spare, code);
            code.run += code.run < kMakeUpStep ? 1 : kMakeUpStep;
            bits = code.length = 0;
        }
    }
    return table;
}

constexpr CodeTable kWhiteTable = MakeTable(kWhiteCodes), kBlackTable = MakeTable(kBlackCodes);

// Adds up codes until one below 64 ends the run. White 200 is 010111 for 192, then 10011 for 8. A
// multiple of 64 still needs the code for 0 behind it.
std::optional<uint32_t> ReadRun(BitReader& bits, const CodeTable& table, uint32_t longest)
{
    for (uint32_t run = 0;;) {
        const Code code = table[bits.Peek(kLongestCode)];
        bits.Skip(code.length);
        run += code.run;
        // Checked after each code, so the sum can't grow far beyond the row. The overrun check
        // catches codes completed by the zeros behind the end.
        if (code.length == 0 || bits.IsOverrun() || run > longest)
            return std::nullopt;
        if (code.run < kMakeUpStep)
            return run;
    }
}

// Only sets bits, so the row must have been cleared.
void SetBits(uint8_t* row, uint32_t first, uint32_t end)
{
    while (first < end) {
        const uint32_t skipped = first % 8, count = std::min(8 - skipped, end - first);
        // Bits 3 to 9 take two turns: 5 bits after 3 skipped give 0x1F, then 2 bits give 0xC0 in
        // the next byte.
        row[first / 8] |= (0xFF00 >> count & 0xFF) >> skipped;
        first += count;
    }
}

bool DecodeRow(BitReader& bits, uint32_t width, uint8_t* row)
{
    bool isBlack = false;
    // A row begins with white; one that starts black has a white run of 0 first.
    for (uint32_t x = 0; x < width; isBlack = !isBlack) {
        const std::optional<uint32_t> run = ReadRun(bits, isBlack ? kBlackTable : kWhiteTable, width - x);
        if (!run)
            return false;
        if (isBlack)
            SetBits(row, x, x + *run);
        x += *run;
    }
    // Each row's codes begin at a whole byte.
    bits.SkipToByte();
    return true;
}

} // namespace

bool DecodeHuffman(std::span<const uint8_t> source, uint32_t width, std::span<uint8_t> rows)
{
    std::ranges::fill(rows, 0);
    BitReader bits(source);
    // The width must not be 0, or start would never advance. The size of rows must be a multiple
    // of the row's bytes.
    for (std::size_t start = 0; start < rows.size(); start += (width + 7) / 8) {
        if (!DecodeRow(bits, width, &rows[start]))
            return false;
    }
    return true;
}

void ReverseBits(std::span<uint8_t> bytes)
{
    // Swaps the halves, then the pairs, then the neighbours: 0x01 becomes 0x10, 0x40 and at last
    // 0x80.
    for (uint8_t& byte : bytes) {
        byte = byte << 4 | byte >> 4;
        byte = (byte & 0x33) << 2 | (byte >> 2 & 0x33);
        byte = (byte & 0x55) << 1 | (byte >> 1 & 0x55);
    }
}
