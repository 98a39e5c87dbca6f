/*
 * Reads the table directory of one face into memory once, then looks tables up by tag in those
 * bytes and reads their contents from the file on request.
 */
#include "Fonts/TrueType/SfntDirectory.h"

#include "Fonts/FontBytes.h"

#include <utility>

static constexpr size_t kHeaderSize = 12, kTagSize = 4, kChecksumSize = 4;

SfntEntry::SfntEntry(std::string_view bytes)
{
    FontBytes entry(bytes);
    // A view into the given bytes, so the entry must not outlive them.
    tag = entry.Take(kTagSize);
    offset = entry.Skip(kChecksumSize).U32();
    length = entry.U32();
}

SfntDirectory::SfntDirectory(std::string file, uint32_t offset) : path(std::move(file))
{
    const size_t count = FontBytes(ReadFontFile(path, offset, kHeaderSize), kTagSize).U16();
    // Widened first, since a sum in 32 bits could wrap for a large offset.
    entries = ReadFontFile(path, uint64_t{offset} + kHeaderSize, count * SfntEntry::kSize);
}

std::optional<SfntEntry> SfntDirectory::Find(std::string_view tag) const
{
    for (std::string_view rest = entries; rest.size() >= SfntEntry::kSize; rest.remove_prefix(SfntEntry::kSize)) {
        if (rest.starts_with(tag))
            return SfntEntry(rest);
    }
    return std::nullopt;
}

std::string SfntDirectory::Read(std::string_view tag) const
{
    const std::optional<SfntEntry> entry = Find(tag);
    if (!entry)
        RaiseFontError(kMissingTable);
    return ReadFontFile(path, entry->offset, entry->length);
}
