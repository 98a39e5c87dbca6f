#pragma once

#include "PlugIns/Metafile/Library/MetafileObject.h"

// A binary object is its type, the size of its data, and the data, filled up to whole words.

constexpr std::size_t kMetafileWord = 4;

constexpr uint64_t PaddingAfter(uint64_t length)
{
    return -length % kMetafileWord;
}

// Where a byte of a number of `width` bytes belongs in that number.
constexpr int ShiftOfByte(int index, int width, MetafileEncoding encoding)
{
    return 8 * (encoding == MetafileEncodingSwapped ? width - 1 - index : index);
}
