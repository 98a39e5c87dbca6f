/*
 * Writes the host's picture as a TIFF file with one directory and one strip of RGB. The header and
 * directory are built in memory as a list of entries, with the longer values behind them, and go
 * to the file before the strip. They are built twice, because the directory holds the strip's
 * offset, which depends on their own size. The pixels then follow in bands, between which the
 * progress bar moves and the user can stop.
 */
#include "PlugIns/Common/FormatShell/ExportedPicture.h"
#include "PlugIns/Common/FormatShell/FormatBlock.h"
#include "PlugIns/Common/FormatShell/FormatProgress.h"
#include "PlugIns/Common/FormatShell/FormatStream.h"
#include "PlugIns/Tiff/TiffFormat.h"
#include "PlugIns/Tiff/TiffPlugIn.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr uint32_t kChannels = ExportedPicture::kChannels;
constexpr double kShareBeforeTheEnd = 0.8; // of the progress bar; the rest stands for getting the file onto the disk

struct Entry {
    TiffTag tag;
    TiffType type;
    uint32_t count;
    FieldWriter value;
};

Entry ShortEntry(TiffTag tag, uint32_t value)
{
    return {tag, kTiffShort, 1, FieldWriter().Short(value)};
}

Entry LongEntry(TiffTag tag, uint32_t value)
{
    return {tag, kTiffLong, 1, FieldWriter().Long(value)};
}

// Counted in 64 bits, since 65535 by 65535 pixels take 12884508675 bytes, more than 32 bits can
// hold.
uint64_t StripSize(const ExportedPicture& picture)
{
    return uint64_t{kChannels} * picture.width * picture.height;
}

std::vector<Entry> EntriesOf(const ExportedPicture& picture, uint32_t stripOffset)
{
    const FieldWriter resolution = FieldWriter().Long(picture.resolution).Long(1);
    const FieldWriter record = picture.ResolutionRecord(std::endian::little); // whatever the file's order is
    // TIFF wants the entries of a directory in ascending order of their tags, so a new one has to
    // go into its place and not simply to the end.
    return {
        LongEntry(kTagNewSubfileType, 0),
        ShortEntry(kTagImageWidth, picture.width),
        ShortEntry(kTagImageLength, picture.height),
        {kTagBitsPerSample, kTiffShort, kChannels, FieldWriter().Short(8).Short(8).Short(8)},
        ShortEntry(kTagCompression, kTiffUncompressed),
        ShortEntry(kTagPhotometric, kTiffRGB),
        LongEntry(kTagStripOffsets, stripOffset),
        ShortEntry(kTagSamplesPerPixel, kChannels),
        ShortEntry(kTagRowsPerStrip, picture.height),
        LongEntry(kTagStripByteCounts, static_cast<uint32_t>(StripSize(picture))),
        {kTagXResolution, kTiffRational, 1, resolution},
        {kTagYResolution, kTiffRational, 1, resolution},
        ShortEntry(kTagPlanarConfiguration, kTiffChunky),
        ShortEntry(kTagResolutionUnit, kTiffInch),
        {kTagImageResources, kTiffByte, static_cast<uint32_t>(record.bytes.size()), record},
    };
}

// A value that does not fit into its entry goes to those `outside`, which will follow the directory.
void TiffAddIfdEntry(Entry entry, std::size_t directoryEnd, FieldWriter& directory, FieldWriter& outside)
{
    directory.Short(entry.tag).Short(entry.type).Long(entry.count);
    // The offset counts from the start of the file. Three shorts for the bits per sample are 6
    // bytes and go outside, while a single short stays in the entry, with zeros behind it to fill
    // the field.
    if (entry.value.bytes.size() > kTiffFieldSize) {
        directory.Long(directoryEnd + outside.bytes.size());
        outside.Append(entry.value);
    } else {
        entry.value.bytes.resize(kTiffFieldSize);
        directory.Append(entry.value);
    }
}

// All that comes before the strip.
std::vector<uint8_t> HeaderWith(const std::vector<Entry>& entries)
{
    FieldWriter header, outside;
    header.Short(kTiffBigEndian).Short(kTiffMagic).Long(kTiffHeaderSize).Short(entries.size());
    // Worked out before the entries are added, while `header` holds just 10 bytes. With 15 entries
    // of 12 bytes and the 4 bytes for the next directory, the outside values start at 194.
    const std::size_t directoryEnd = header.bytes.size() + entries.size() * kTiffEntrySize + kTiffFieldSize;
    for (const Entry& entry : entries)
        TiffAddIfdEntry(entry, directoryEnd, header, outside);
    constexpr uint32_t kNoNextDirectory = 0;
    return header.Long(kNoNextDirectory).Append(outside).bytes;
}

KVErr TiffWriteHeaderAndIfd(FormatStream& file, const ExportedPicture& picture)
{
    // The first pass serves only to measure: an offset takes the same room whatever its value, so
    // 0 will do. Offsets and counts in the file have 32 bits, so a larger file is refused before
    // anything is written.
    const uint32_t stripOffset = HeaderWith(EntriesOf(picture, 0)).size();
    if (stripOffset + StripSize(picture) >= UINT32_MAX)
        return kLMTooLarge;
    return file.Write(HeaderWith(EntriesOf(picture, stripOffset)));
}

// Four bytes are moved at once; the next pixel overwrites the one too many.
void PackRow(const uint8_t* red, std::size_t width, uint8_t* packed)
{
    constexpr std::size_t kPixelBytes = ExportedPicture::kPixelBytes;
    for (; width > 1; --width, red += kPixelBytes, packed += kChannels)
        std::memcpy(packed, red, kPixelBytes);
    // The last pixel has no successor to overwrite a fourth byte, which in the last row of a full
    // band would lie behind the buffer. So only its three channels are copied.
    std::memcpy(packed, red, width * kChannels);
}

KVErr WriteStrip(FormatStream& file, const ExportedPicture& picture)
{
    constexpr uint32_t kBandRows = ExportedPicture::kRowsBetweenPolls;
    const uint32_t rowBytes = picture.width * kChannels;
    FormatBlock<> band;
    if (const KVErr error = band.Allocate(rowBytes * kBandRows, "TIFF Format Data Buffer"))
        return error;

    FormatProgress progress(kTiffWriting, picture.height);
    for (uint32_t top = 0; top < picture.height; top += kBandRows) {
        // Reached before each band: at row 500 of 1000 the bar stands at 400. The full height is
        // reported only after the last write.
        if (const KVErr stop = progress.Reach(static_cast<int32_t>(top * kShareBeforeTheEnd)))
            return stop;
        const uint32_t rows = std::min(kBandRows, picture.height - top);
        for (uint32_t row = 0; row < rows; ++row)
            PackRow(picture.Red(top + row), picture.width, &band[row * rowBytes]);
        if (const KVErr error = file.Write(band.First(rows * rowBytes)))
            return error;
    }
    return progress.Reach(picture.height);
}

} // namespace

KVErr TiffWriteImage(FormatStream& file)
{
    ExportedPicture picture;
    if (const KVErr error = picture.Fetch(UINT16_MAX))
        return error;
    const KVErr error = TiffWriteHeaderAndIfd(file, picture);
    return error ? error : WriteStrip(file, picture);
}
