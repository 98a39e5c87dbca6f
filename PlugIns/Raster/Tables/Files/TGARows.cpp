/*
 * Moves rows of pixels between a table and the data of a TGA file, plain or in packets. Reading
 * goes through a band of up to ten decoded rows: ReadPixels loads the band that holds its row,
 * LoadBand fills it row by row, and ReadLiterals turns the bytes into colours. Writing skips the
 * band, encodes straight into the buffer that reading also uses, and drops the band, since its
 * rows may have become stale.
 */
#include "PlugIns/Raster/Tables/Files/TGA.h"
#include "PlugIns/Raster/Tables/Runs.h"

namespace {

// Goes from the last byte to the first, so bytes 34 12 (hex) give 0x1234.
uint32_t LowByteFirst(const uint8_t* bytes, int count)
{
    uint32_t number = 0;
    while (count-- > 0)
        number = number << 8 | bytes[count];
    return number;
}

// The pixels at the front that are not like their successor.
size_t LengthOfLiterals(std::span<const NiRGBA8> pixels, size_t limit)
{
    // One pixel beyond the limit is looked at, so that a pair across the limit is seen: if pixels
    // 127 and 128 are alike, the answer is 127 and the pair can become a run.
    const auto window = pixels.first(std::min(pixels.size(), limit + 1));
    return std::min(size_t(std::ranges::adjacent_find(window) - window.begin()), limit);
}

} // namespace

// The caller must have made `encoded` large enough; LoadBand gives it one row.
NiStatus TGAFormat::ReadLiterals(int64_t& filePos, std::span<NiRGBA8> pixels)
{
    const int pixelBytes = header.PixelBytes();
    if (NiStatus status = file.Read(filePos, encoded.data(), pixels.size() * pixelBytes))
        return status;

    const bool isMapped = header.Kind() == TGAHeader::kColourMapped;
    const bool hasColorBytes = header.Kind() == TGAHeader::kTrueColour && pixelBytes == 1;
    const uint8_t* bytes = encoded.data();
    for (NiRGBA8& pixel : pixels) {
        if (isMapped) {
            // The subtraction is unsigned, so an index below the first entry wraps to a huge
            // number and fails the same test as one too high: 10 with a first entry of 16 gives
            // 4294967290.
            const uint32_t index = LowByteFirst(bytes, pixelBytes) - header.colourMapFirst;
            if (index >= colourMap.size())
                return kNiBadFile;
            pixel = colourMap[index];
        } else
            pixel = hasColorBytes ? TGADecodeColorByte(*bytes) : TGADecodePixel(bytes, pixelBytes);
        bytes += pixelBytes;
    }
    return NI_OK;
}

// The cursor keeps what is left of a packet, so one may go on into the next call. The byte 0x83
// starts a run of 4; if 3 pixels are wanted, `left` stays 1 and the next call begins with that
// pixel.
NiStatus TGAFormat::DecodePackets(NiRunCursor& cursor, std::span<NiRGBA8> pixels)
{
    while (!pixels.empty()) {
        if (cursor.left == 0) {
            uint8_t packet;
            if (NiStatus status = file.Read(cursor.filePos, &packet, 1))
                return status;
            cursor.repeats = packet & kRunPacket;
            cursor.left = (packet & ~kRunPacket) + 1;
            if (NiStatus status = cursor.repeats ? ReadLiterals(cursor.filePos, {&cursor.color, 1}) : NI_OK)
                return status;
        }
        const std::span part = pixels.first(std::min(size_t(cursor.left), pixels.size()));
        if (cursor.repeats)
            std::ranges::fill(part, cursor.color);
        else if (NiStatus status = ReadLiterals(cursor.filePos, part))
            return status;
        pixels = pixels.subspan(part.size());
        cursor.left -= int32_t(part.size());
    }
    return NI_OK;
}

NiStatus TGAFormat::ReadRow(int32_t row, std::span<NiRGBA8> pixels)
{
    if (header.IsRunLength())
        return packedRows.Read(table->size[0], {0, row}, pixels, [this](NiRunCursor& cursor, std::span<NiRGBA8> part) {
            return DecodePackets(cursor, part);
        });
    int64_t filePos = dataOffset + Extent().IndexOf({0, row}) * header.PixelBytes();
    return ReadLiterals(filePos, pixels);
}

NiStatus TGAFormat::LoadBand(int32_t firstRow)
{
    const size_t width = table->size[0];
    const int32_t rows = std::min(kBandRows, table->size[1] - firstRow);
    // Cleared until all rows are in, so that a load that fails halfway isn't taken for a valid
    // band.
    bandFirst = kNoBand;
    if (!band.Resize(rows * width) || !encoded.Resize(width * header.PixelBytes()))
        return TABLE_ERROR | NO_MEMORY;
    for (int32_t row = 0; row < rows; ++row) {
        const std::span pixels(band.data() + row * width, width);
        if (NiStatus status = ReadRow(firstRow + row, pixels))
            return status;
        // The band holds columns from left to right, whatever the file does.
        if (header.descriptor & TGAHeader::kRightToLeft)
            std::ranges::reverse(pixels);
    }
    bandFirst = firstRow;
    return NI_OK;
}

NiStatus TGAFormat::ReadPixels(NiPosition at, std::span<NiRGBA8> pixels)
{
    // Row 37 belongs to the band that starts at 30 and is its row 7.
    const int32_t firstRow = at.y - at.y % kBandRows;
    if (NiStatus status = firstRow == bandFirst ? NI_OK : LoadBand(firstRow))
        return status;
    std::copy_n(band.data() + Extent().IndexOf({at.x, at.y - firstRow}), pixels.size(), pixels.data());
    return NI_OK;
}

uint8_t* TGAFormat::EncodeLiterals(std::span<const NiRGBA8> pixels, uint8_t* out) const
{
    const int pixelBytes = header.PixelBytes();
    for (const NiRGBA8 pixel : pixels)
        out = TGAEncodePixel(pixel, pixelBytes, out);
    return out;
}

// In pixels of 3 bytes, A B B B becomes 00 A 82 B (hex), 8 bytes: one literal, then a run of 3. A
// run stores its pixel once.
uint8_t* TGAFormat::EncodePackets(std::span<const NiRGBA8> pixels, uint8_t* out) const
{
    while (!pixels.empty()) {
        const size_t literals = LengthOfLiterals(pixels, kLongestPacket);
        const size_t length = literals > 0 ? literals : NiLengthOfRun(pixels, kLongestPacket);
        *out++ = uint8_t((length - 1) | (literals > 0 ? 0 : kRunPacket));
        out = EncodeLiterals(pixels.first(std::max<size_t>(literals, 1)), out);
        pixels = pixels.subspan(length);
    }
    return out;
}

NiStatus TGAFormat::WritePixels(NiPosition at, std::span<const NiRGBA8> pixels)
{
    if (header.Kind() == TGAHeader::kColourMapped || (header.descriptor & TGAHeader::kRightToLeft))
        return TABLE_ERROR | NOT_SUPPORTED;
    // Room for the worst case, in which each pixel is a packet of its own with one byte in front.
    if (!encoded.Resize(pixels.size() * (1 + header.PixelBytes())))
        return TABLE_ERROR | NO_MEMORY;
    bandFirst = kNoBand;

    const int64_t index = Extent().IndexOf(at);
    if (!header.IsRunLength()) {
        int64_t filePos = dataOffset + index * header.PixelBytes();
        return file.Write(filePos, encoded.data(), EncodeLiterals(pixels, encoded.data()) - encoded.data());
    }
    // Packets have no fixed place, so the pixels must follow directly on those already written.
    if (index != pixelsWritten)
        return TABLE_ERROR | SEQUENTIAL_WRITE_ONLY;
    packedRows.Restart(dataOffset);
    pixelsWritten += pixels.size();
    // Write moves endOfPackets behind the new bytes, where the next call goes on.
    return file.Write(endOfPackets, encoded.data(), EncodePackets(pixels, encoded.data()) - encoded.data());
}
