/*
 * Reads what stands before the pixels and refuses what the reader cannot handle. RN3ReadHeader
 * runs the steps in a fixed order: header, sections, colour mode, size, and then the place of the
 * rows, each relying on what the earlier ones have stored or ruled out. Afterwards RowLength and
 * BytesInFile tell the reader how much to fetch for each row.
 */
#include "PlugIns/RN3/RN3Layout.h"

#include "PlugIns/Common/FormatShell/ByteOrder.h"
#include "PlugIns/Common/FormatShell/FormatStream.h"
#include "PlugIns/RN3/RN3PlugIn.h"

#include <algorithm>

namespace {

// Indexed by the colour mode, so CheckColorMode must have passed first. Indexed pictures count as
// RGB because the reader expands them through the palette.
constexpr PixelKind kKindOfMode[] = {PixelKind::kBitmap, PixelKind::kGray, PixelKind::kRGB, PixelKind::kRGB,
                                     PixelKind::kCMYK};

// Walks over the numbers of a file. From the first failure on they are 0.
struct Cursor {
    uint32_t Number(int size)
    {
        uint8_t bytes[sizeof(uint32_t)];
        error = error ? error : file.ReadAt(position, std::span(bytes).first(size));
        // Moves on even after a failure, so a loop has to look at `error` as well as at the
        // position.
        position += size;
        return error ? 0 : FieldReader(bytes).Number(size);
    }
    uint32_t Byte() { return Number(1); }
    uint32_t Short() { return Number(2); }
    uint32_t Long() { return Number(4); }

    FormatStream& file;
    uint64_t position;
    KVErr error = kKVNoError;
};

struct Section {
    uint64_t start, end;
};

Section SkipSection(Cursor& cursor)
{
    const uint32_t length = cursor.Long();
    // The sum has 64 bits, so a huge length cannot wrap round. A length of 100 at position 26
    // gives a section from 30 to 130.
    const Section section = {cursor.position, cursor.position + length};
    cursor.position = section.end;
    return section;
}

} // namespace

KVErr RN3Header::Read(FormatStream& file)
{
    uint8_t bytes[kRN3HeaderSize];
    if (const KVErr error = file.ReadAt(0, bytes))
        return error;
    FieldReader fields(bytes);
    if (fields.Long() != kRN3Signature || fields.Short() != kRN3Version)
        return kFormatUnreadable;
    fields.Skip(kRN3ReservedSize);
    // Signed: 0xFFFF becomes -1, which RN3ReadHeader refuses.
    channels = static_cast<int16_t>(fields.Short());
    rows = fields.Long();
    columns = fields.Long();
    depth = fields.Short();
    colorMode = fields.Short();
    return kKVNoError;
}

KVErr RN3Check(FormatStream& file)
{
    RN3Header header;
    if (const KVErr error = header.Read(file))
        return error;
    // Modes 5 to 9 are turned away here. A higher one passes, and CheckColorMode refuses it at the
    // latest.
    return header.colorMode > kRN3CMYK && header.colorMode <= kRN3LastKnownMode ? kFormatUnreadable : kKVNoError;
}

KVErr RN3Layout::RN3ReadHeader(FormatStream& file)
{
    KVErr error = header.Read(file);
    error = error ? error : ReadSections(file);
    // Comes after the sections because what is allowed depends on isPacked.
    error = error ? error : CheckColorMode();
    if (error)
        return error;
    // FindRows multiplies by the channels without a sign, so a negative number must not get that
    // far.
    if (header.channels < 1 || header.rows == 0 || header.columns == 0)
        return kFormatUnreadable;
    if (std::max(header.rows, header.columns) > kLongestPictureSide)
        return kRN3OutOfMemory;
    shape.width = header.columns;
    shape.height = header.rows;
    shape.kind = kKindOfMode[header.colorMode];
    // Needs shape.kind, from which Planes() takes the number of planes.
    return FindRows(file);
}

uint32_t RN3Layout::RowLength() const
{
    // A bitmap has eight pixels to a byte, rounded up: 17 columns take 3 bytes.
    return header.colorMode == kRN3Bitmap ? (header.columns + 7) / 8 : header.columns;
}

uint32_t RN3Layout::BytesInFile(int plane, uint32_t row) const
{
    // Of 100 rows to a plane, row 5 of plane 1 is entry 105, at byte 210. The table holds only the
    // planes below Planes().
    return isPacked ? FieldReader(&byteCounts[(plane * header.rows + row) * kRN3CountSize]).Short() : RowLength();
}

KVErr RN3Layout::ReadSections(FormatStream& file)
{
    Cursor cursor{file, kRN3HeaderSize};
    // The order counts: each declarator is finished before the next, so the palette is passed
    // before the resources.
    const Section colors = SkipSection(cursor), resources = SkipSection(cursor);
    SkipSection(cursor); // layers and masks
    const uint32_t compression = cursor.Short();
    if (cursor.error)
        return cursor.error;
    if (compression > kRN3Packed)
        return kFormatUnreadable;
    isPacked = compression == kRN3Packed;
    dataStart = cursor.position;

    // A section of another length is passed over without an error, and the palette stays as it
    // was.
    const bool hasPalette = colors.end - colors.start == sizeof palette.levels;
    const KVErr error = hasPalette ? file.ReadAt(colors.start, palette.levels) : kKVNoError;
    return error ? error : RN3ReadImageResources(file, resources.start, resources.end);
}

// Resources that are cut short cost the picture only its resolution.
KVErr RN3Layout::RN3ReadImageResources(FormatStream& file, uint64_t start, uint64_t end)
{
    Cursor cursor{file, start};
    // Each pass moves on by at least 12 bytes, so the loop ends even on nonsense.
    while (cursor.position < end && !cursor.error) {
        cursor.position += sizeof kRN3ResourceType; // any will do
        const uint32_t id = cursor.Short(), nameLength = cursor.Byte();
        // A name of 4 bytes skips 5, which makes 6 with the length byte; an empty one skips 1,
        // which makes 2.
        cursor.position += nameLength | 1; // with its length byte the name is padded to an even size, as the data are
        const uint64_t size = cursor.Long();
        if (id == kRN3ResolutionId && size >= kRN3ResolutionSize) {
            shape.horizontalResolution = static_cast<int32_t>(cursor.Long());
            cursor.Long(); // its units
            shape.verticalResolution = static_cast<int32_t>(cursor.Long());
            break;
        }
        cursor.position += size + size % 2;
    }
    return cursor.error == kFormatUnreadable ? kKVNoError : cursor.error;
}

KVErr RN3Layout::CheckColorMode() const
{
    const KVErr unlessBytes = header.depth == 8 ? kKVNoError : kFormatBadDepth;
    switch (header.colorMode) {
    case kRN3Bitmap:
        return kKVNoError;
    case kRN3Gray:
        return unlessBytes;
    case kRN3Indexed:
        return header.channels == 1 ? unlessBytes : kFormatBadKind;
    case kRN3RGB:
        return header.channels < 3 ? kFormatBadDepth : isPacked ? unlessBytes : kKVNoError;
    case kRN3CMYK:
        return header.channels >= 4 ? unlessBytes : isPacked ? kFormatBadDepth : kFormatBadKind;
    default:
        return kFormatBadKind;
    }
}

KVErr RN3Layout::FindRows(FormatStream& file)
{
    const uint64_t tableStart = dataStart, countsPerPlane = isPacked ? uint64_t{header.rows} * kRN3CountSize : 0;
    // The table has entries for all channels, even those that are not read. An RGB file with 4
    // channels and 100 rows has 800 bytes of them, of which the first 600 are kept.
    dataStart += header.channels * countsPerPlane;
    const uint64_t rawSize = isPacked ? 0 : uint64_t{header.rows} * Planes() * RowLength();
    uint32_t fileSize;
    if (const KVErr error = file.GetSize(fileSize))
        return error;
    // For packed rows this proves only that the table fits; a row that is cut short is found when
    // it is read.
    if (dataStart + rawSize > fileSize)
        return kFormatUnreadable;
    if (byteCounts.Allocate(Planes() * countsPerPlane, "Packed Row Count Size"))
        return kRN3OutOfMemory;
    return file.ReadAt(tableStart, byteCounts.All());
}
