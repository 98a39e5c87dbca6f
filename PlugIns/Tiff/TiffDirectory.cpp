/*
 * Reads a TIFF file's header and first directory, and looks numbers up in it by tag. Read must
 * succeed before Find, Value or ReadNumbers can give anything. The entries stay as raw bytes in
 * the file's order and are decoded at each lookup.
 */
#include "PlugIns/Tiff/TiffDirectory.h"

#include "PlugIns/Common/FormatShell/ByteOrder.h"
#include "PlugIns/Common/FormatShell/FormatStream.h"
#include "PlugIns/Tiff/TiffPlugIn.h"

KVErr TiffCheckHeader(FormatStream& file)
{
    return TiffDirectory(file).ReadHeader();
}

KVErr TiffDirectory::ReadHeader()
{
    uint8_t header[kTiffHeaderSize];
    if (const KVErr error = file.ReadAt(0, header))
        return error;
    // Both bytes of a mark are the same, so it reads alike in either order. The header is then
    // read again in the order found.
    order = FieldReader(header).Short() == kTiffLittleEndian ? std::endian::little : std::endian::big;
    FieldReader fields(header, order);
    const uint16_t mark = fields.Short(), magic = fields.Short();
    position = fields.Long();
    return (mark == kTiffLittleEndian || mark == kTiffBigEndian) && magic == kTiffMagic ? kKVNoError
                                                                                        : kFormatUnreadable;
}

KVErr TiffDirectory::Read()
{
    uint8_t count[2];
    KVErr error = ReadHeader();
    if (!error)
        error = file.GetSize(fileSize);
    if (!error)
        error = file.ReadAt(position, count);
    if (!error)
        error = entries.Allocate(FieldReader(count, order).Short() * kTiffEntrySize, "LMTIFFRef IFD Entries");
    // The entries follow the two bytes of their count.
    return error ? error : file.ReadAt(position + sizeof count, entries.All());
}

std::optional<TiffEntry> TiffDirectory::Find(TiffTag tag) const
{
    for (std::size_t end = entries.All().size(); end > 0; end -= kTiffEntrySize) { // of two, the later holds
        FieldReader fields(&entries[end - kTiffEntrySize], order);
        if (fields.Short() == tag)
            return TiffEntry{fields.Short(), fields.Long(), &entries[end - kTiffFieldSize]};
    }
    return std::nullopt;
}

uint32_t TiffDirectory::Value(TiffTag tag, uint32_t fallback) const
{
    const std::optional<TiffEntry> entry = Find(tag);
    // A short fills only the first two bytes of the field. Read as four, a big-endian 5 would come
    // out as 327680.
    return entry ? FieldReader(entry->field, order).Number(entry->NumberSize()) : fallback;
}

KVErr TiffDirectory::ReadNumbers(const TiffEntry& entry, std::span<uint32_t> numbers) const
{
    const int size = entry.NumberSize();
    // In 64 bits, as a large count times the size would overflow 32.
    const uint64_t count = uint64_t{entry.count} * (entry.type == kTiffRational ? 2 : 1);
    if (numbers.size() > count)
        return kFormatUnreadable;

    FormatBlock<> outside;
    // The whole entry decides, not the part asked for: three shorts take 6 bytes and lie outside
    // even if one is wanted.
    const bool liesOutside = count * size > kTiffFieldSize;
    if (liesOutside) {
        if (const KVErr error = outside.Allocate(numbers.size() * size, "LMTIFFRef Temp Block"))
            return error;
        if (const KVErr error = file.ReadAt(FieldReader(entry.field, order).Long(), outside.All()))
            return error;
    }
    FieldReader fields(liesOutside ? outside.All().data() : entry.field, order);
    for (uint32_t& number : numbers)
        number = fields.Number(size);
    return kKVNoError;
}
