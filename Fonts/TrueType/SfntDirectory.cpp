#include "Fonts/TrueType/SfntDirectory.h"

#include "Fonts/FontBytes.h"

#include <utility>

static constexpr size_t kHeaderSize = 12, kEntrySize = 16, kTagSize = 4;

SfntDirectory::SfntDirectory(std::string file, uint32_t offset) : path(std::move(file))
{
    const size_t count = FontBytes(ReadFontFile(path, offset, kHeaderSize), kTagSize).U16();
    entries = ReadFontFile(path, uint64_t{offset} + kHeaderSize, count * kEntrySize);
}

size_t SfntDirectory::FindEntry(std::string_view tag) const
{
    for (size_t entry = 0; entry + kEntrySize <= entries.size(); entry += kEntrySize) {
        if (entries.compare(entry, kTagSize, tag) == 0)
            return entry;
    }
    return std::string::npos;
}

std::string SfntDirectory::Read(std::string_view tag) const
{
    FontBytes entry(entries, FindEntry(tag));
    const uint32_t offset = entry.Skip(kTagSize + sizeof(uint32_t)).U32(); // behind the checksum
    return ReadFontFile(path, offset, entry.U32());
}
