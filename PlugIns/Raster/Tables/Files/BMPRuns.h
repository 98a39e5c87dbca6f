#pragma once

#include "PlugIns/Raster/Tables/Files/TableFile.h"

#include <span>

// Index `x` of pixels of 1, 4 or 8 bits, the highest bits first.
inline uint8_t BMPIndexAt(const uint8_t* bytes, size_t x, int bitCount)
{
    const size_t bit = x * bitCount;
    return bytes[bit / 8] >> (8 - bitCount - bit % 8) & ((1 << bitCount) - 1);
}

// The palette indexes of a run-length bitmap, row after row. Some programs encode the padding of a row too, which the
// mark at its end cuts off; where there are no marks, a row simply ends when it is full.
class BMPRunDecoder {
public:
    BMPRunDecoder(NiTableFile& file, int64_t dataOffset, int bitCount, size_t width)
        : file(file),
          filePos(dataOffset),
          bitCount(bitCount),
          width(width)
    {
    }

    NiStatus NextRow();
    std::span<const uint8_t> Row() const { return {indexes.data(), width}; }

private:
    NiStatus DecodeCode();
    NiStatus AppendLiterals(int count);

    NiTableFile& file;
    int64_t filePos;
    int bitCount;
    size_t width;
    NiArray<uint8_t> indexes;
    size_t decoded = 0; // of these; what exceeds the row begins the next
    bool rowEnded = false;
    NiStatus stop = NI_OK; // why there are no more
};
