#pragma once

#include "PlugIns/Common/FormatShell/FormatBlock.h"
#include "PlugIns/Tiff/TiffFormat.h"

#include <bit>
#include <optional>

class FormatStream;

struct TiffEntry {
    int NumberSize() const { return type == kTiffByte ? 1 : type == kTiffShort || type == kTiffSignedShort ? 2 : 4; }

    uint16_t type;
    uint32_t count;
    const uint8_t* field; // in its directory, in the file's byte order
};

// The entries of a file's first picture. All numbers are taken as unsigned.
class TiffDirectory {
public:
    explicit TiffDirectory(FormatStream& file) : file(file) {}

    KVErr ReadHeader();
    KVErr Read(); // the header too

    std::optional<TiffEntry> Find(TiffTag tag) const;
    uint32_t Value(TiffTag tag, uint32_t fallback) const; // of a tag that has a single one

    // The entry's first numbers; kFormatUnreadable when it has fewer. A rational is two.
    KVErr ReadNumbers(const TiffEntry& entry, std::span<uint32_t> numbers) const;

    uint32_t fileSize = 0;

private:
    FormatStream& file;
    std::endian order = std::endian::big;
    uint32_t position = 0;
    FormatBlock<> entries;
};
