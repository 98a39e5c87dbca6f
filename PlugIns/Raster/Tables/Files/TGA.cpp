/*
 * Translates between the header of a TGA file and the state of its table. Open fills the header of
 * a new file from the table's size and options, while ReadHeader takes the fields of an old one,
 * checks them, then reads image id and colour map. One file position is handed from step to step,
 * and where it ends the pixels begin. Open, ReadHeader and WriteHeader all call StartData, which
 * sets the offsets and marks that the row code goes by, so it has to run before rows are read or
 * written.
 */
#include "PlugIns/Raster/Tables/Files/TGA.h"

#include "PlugIns/Raster/Library/Core/Words.h"
#include "PlugIns/Raster/Tables/Files/Fields.h"
#include "PlugIns/Raster/Tables/Files/Formats.h"
#include "PlugIns/Raster/Tables/Options.h"

namespace {

constexpr NiStatus kUnknownKind = TABLE_ERROR | FORMAT_NOT_SUPPORTED;

// One list serves both directions, so reader and writer can't drift apart. Each number is the byte
// where its field begins; the last field is one byte at 17, which fills the 18 of the header.
void ListFields(auto fields, auto& header)
{
    fields(0, header.idLength);
    fields(1, header.colourMapType);
    fields(2, header.imageType);
    fields(3, header.colourMapFirst);
    fields(5, header.colourMapLength);
    fields(7, header.colourMapEntryBits);
    fields(8, header.xOrigin);
    fields(10, header.yOrigin);
    fields(12, header.width);
    fields(14, header.height);
    fields(16, header.pixelDepth);
    fields(17, header.descriptor);
}

NiStatus TGAOpen(NiTable* table, const char* path, const char* fileName, int32_t mode, const char* descriptor)
{
    TGAFormat* format = NiPixelFormat::Attach<TGAFormat>(table);
    return format ? format->Open(path, fileName, mode, descriptor) : TABLE_ERROR | NO_MEMORY;
}

} // namespace

NiStatus TGAFormat::TakeSizeOfTable()
{
    // The header has 16 bits for a side; without this test a width of 65537 would be stored as 1.
    if (table->size[0] > UINT16_MAX || table->size[1] > UINT16_MAX)
        return TABLE_ERROR | INVALID_ARGUMENT;
    header.width = uint16_t(table->size[0]);
    header.height = uint16_t(table->size[1]);
    return NI_OK;
}

// Forgets what was known of the pixels: no band is decoded, no pixel counts as written, and the
// next packet goes to the front of the data. A file of packets is flagged for sequential writing
// because the place of a packet depends on the length of those before it.
void TGAFormat::StartData(int64_t filePos)
{
    dataOffset = endOfPackets = filePos;
    pixelsWritten = 0;
    bandFirst = kNoBand;
    packedRows.Restart(filePos);
    table->Set(NiTable::compressed | NiTable::sequentialWrite, header.IsRunLength());
    table->Set(NiTable::bottomUp, !(header.descriptor & TGAHeader::kTopDown));
}

// Prepares the header of a new file; ReadHeader replaces it with that of an old one.
NiStatus TGAFormat::Open(const char* path, const char* fileName, int32_t mode, const char* descriptor)
{
    // The table's flag is the default, which compress=0 or compress=1 in the descriptor overrides.
    int32_t compress = table->Has(NiTable::compressed);
    const NiOptionRecord options[] = {{"pixeldepth", &header.pixelDepth, PT_BYTE},
                                      {"compress", &compress, PT_INT},
                                      {"aspect", table->aspect, PT_INT2},
                                      {}};
    if (NiStatus status = NiParseOptions(options, descriptor))
        return status;
    if ((mode & kNiOpenCreate) && !TGAIsDepth(header.pixelDepth))
        return kUnknownKind;
    if (NiStatus status = TakeSizeOfTable())
        return status;

    header.imageType = header.PixelBytes() == 1 ? TGAHeader::kGrey : TGAHeader::kTrueColour;
    if (compress)
        header.imageType |= TGAHeader::kRunLength;
    if (header.PixelBytes() == kTGAMostPixelBytes)
        header.descriptor = TGAHeader::kEightAlphaBits;
    // The descriptor has no kTopDown here, so the table of a new file becomes bottomUp.
    StartData(TGAHeader::kBytes);
    return file.Open(fileName, mode, path);
}

// What lies between the header and the pixels of an old file stays as it is.
NiStatus TGAFormat::WriteHeader()
{
    if (NiStatus status = TakeSizeOfTable())
        return status;
    // dataOffset stays, but pixelsWritten returns to 0, so a file of packets must then be written
    // again from its first pixel.
    StartData(dataOffset);
    uint8_t bytes[TGAHeader::kBytes];
    ListFields(NiFieldWriter(bytes), header);
    int64_t filePos = 0;
    return file.Write(filePos, bytes, sizeof bytes);
}

NiStatus TGAFormat::CheckHeader() const
{
    const int kind = header.Kind();
    if (kind < TGAHeader::kColourMapped || kind > TGAHeader::kGrey || !TGAIsDepth(header.pixelDepth))
        return kUnknownKind;
    if (kind == TGAHeader::kColourMapped && !TGAIsDepth(header.colourMapEntryBits))
        return kUnknownKind;

    const int64_t pixels = int64_t(header.width) * header.height;
    const int64_t mapBytes = header.colourMapLength * TGAPixelBytes(header.colourMapEntryBits);
    // The number of packets isn't known yet, so the bound takes the best case, in which each is a
    // run of 128 pixels. At 640 by 480 and 24 bits that is 2400 packets of 4 bytes, 9600 in all,
    // against 921600 bytes without packets.
    const int64_t leastPixelBytes = header.IsRunLength()
                                        ? (pixels + kLongestPacket - 1) / kLongestPacket * (1 + header.PixelBytes())
                                        : pixels * header.PixelBytes();
    return file.IsAtLeast(TGAHeader::kBytes + header.idLength + mapBytes + leastPixelBytes) ? NI_OK : kNiBadFile;
}

NiStatus TGAFormat::ReadImageId(int64_t& filePos)
{
    // One byte more than the longest id, so that 255 characters still end in a zero.
    char imageId[UINT8_MAX + 1] = {};
    if (NiStatus status = file.Read(filePos, imageId, header.idLength))
        return status;
    return NfTableSetDescriptor(table, imageId);
}

NiStatus TGAFormat::ReadColourMap(int64_t& filePos)
{
    const int entryBytes = TGAPixelBytes(header.colourMapEntryBits);
    if (header.Kind() != TGAHeader::kColourMapped) {
        // A file may carry a map that its pixels don't use. It is stepped over, or the pixels
        // would be looked for too early.
        filePos += header.colourMapLength * entryBytes;
        return NI_OK;
    }
    if (!colourMap.Resize(header.colourMapLength))
        return TABLE_ERROR | NO_MEMORY;
    for (NiRGBA8& colour : colourMap) {
        uint8_t entry[kTGAMostPixelBytes];
        if (NiStatus status = file.Read(filePos, entry, entryBytes))
            return status;
        colour = TGADecodePixel(entry, entryBytes);
    }
    return NI_OK;
}

bool TGAFormat::IsOpaque() const
{
    // An empty map passes the second test, which leaves the answer to the pixel size.
    return header.PixelBytes() != kTGAMostPixelBytes &&
           std::ranges::all_of(colourMap, [](NiRGBA8 colour) { return colour.a == kNiOpaqueAlpha; });
}

NiStatus TGAFormat::ReadHeader()
{
    uint8_t bytes[TGAHeader::kBytes];
    int64_t filePos = 0;
    if (NiStatus status = file.Read(filePos, bytes, sizeof bytes))
        return status;
    ListFields(NiFieldReader(bytes), header);
    // Has to precede the colour map and SetSize, which take their sizes from these fields.
    if (NiStatus status = CheckHeader())
        return status;
    if (NiStatus status = ReadImageId(filePos))
        return status;
    if (NiStatus status = ReadColourMap(filePos))
        return status;

    SetSize(header.width, header.height);
    table->Set(NiTable::opaque, IsOpaque());
    StartData(filePos);
    return NI_OK;
}

NiStatus TGASetup(NiTable* table)
{
    return NiSetFormatFuncs(table, TGAOpen);
}

bool TGATest(const char*, const char* fileName)
{
    constexpr std::string_view kEnding = ".tga";
    const std::string_view name = fileName ? fileName : "";
    // The length is tested first: for a shorter name the start would wrap round and substr would
    // throw.
    return name.size() >= kEnding.size() && NiNameCompare(name.substr(name.size() - kEnding.size()), kEnding) == 0;
}
