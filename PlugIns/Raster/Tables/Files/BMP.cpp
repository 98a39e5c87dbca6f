/*
 * Reads bitmaps of 1, 4, 8 or 24 bits, plain or run-length coded; writing is refused. Open makes a
 * provisional header from the options and the table's size. ReadHeader replaces it with the file's
 * own, checks it, and only then sizes the table and loads the palette. Plain rows are read at
 * computed offsets, in any order, while coded rows come from a BMPRunDecoder and must be asked for
 * in sequence. Both ways end in BMPDecodeRow, which turns indexes or colour bytes into pixels.
 */
#include "PlugIns/Raster/Tables/Files/BMPRuns.h"
#include "PlugIns/Raster/Tables/Files/Fields.h"
#include "PlugIns/Raster/Tables/Files/Formats.h"
#include "PlugIns/Raster/Tables/Files/PixelFormat.h"
#include "PlugIns/Raster/Tables/Files/TGAPixels.h"
#include "PlugIns/Raster/Tables/Options.h"

#include <climits>
#include <optional>

namespace {

constexpr int kFileHeaderBytes = 14;
constexpr int kInfoHeaderBytes = 40; // later versions of it are longer
constexpr int kPaletteEntryBytes = 4;
constexpr int kTrueColorBits = 24;
constexpr int kTrueColorBytes = 3;

struct BMPHeader {
    // The bytes "BM" read as a little-endian number, 0x4D42.
    static constexpr uint16_t kType = 'B' | 'M' << 8;
    enum Compression : uint32_t { kNone = 0, kRunsOf8 = 1, kRunsOf4 = 2 };

    void Decode(const uint8_t* bytes)
    {
        const NiFieldReader fields(bytes);
        fields(0, type);
        fields(10, dataOffset);
        fields(14, headerSize);
        fields(18, width);
        fields(22, height);
        fields(28, bitCount);
        fields(30, compression);
    }

    bool HasPalette() const { return bitCount == 1 || bitCount == 4 || bitCount == 8; }
    // The only one that pixels of this depth can have.
    Compression RunsCode() const { return bitCount == 8 ? kRunsOf8 : bitCount == 4 ? kRunsOf4 : kNone; }
    // In 64 bits, since width * bitCount may exceed 32. Three pixels of 4 bits take 12 bits, thus
    // 2 bytes, and Stride pads them to 4.
    int64_t RowBytes() const { return (int64_t(width) * bitCount + 7) / 8; }
    int64_t Stride() const { return (RowBytes() + 3) / 4 * 4; }
    int64_t PaletteOffset() const { return kFileHeaderBytes + int64_t(headerSize); }

    uint16_t type = kType;
    uint32_t dataOffset = kFileHeaderBytes + kInfoHeaderBytes;
    uint32_t headerSize = kInfoHeaderBytes;
    int32_t width = 0;
    int32_t height = 0; // negative where the top row comes first
    uint16_t bitCount = kTrueColorBits;
    uint32_t compression = kNone;
};

class BMPFormat final : public NiPixelFormat {
public:
    using NiPixelFormat::NiPixelFormat;

    NiStatus Open(const char* path, const char* fileName, const char* descriptor);
    NiStatus ReadHeader() override;
    NiStatus WriteHeader() override { return TABLE_ERROR | NOT_SUPPORTED; }

private:
    NiStatus CheckHeader() const;
    NiStatus ReadPalette();
    void StartData();

    NiStatus ReadPixels(NiPosition at, std::span<NiRGBA8> pixels) override;
    NiStatus WritePixels(NiPosition, std::span<const NiRGBA8>) override { return TABLE_ERROR | NOT_SUPPORTED; }
    NiStatus ReadFromRuns(NiPosition at, std::span<NiRGBA8> pixels);
    NiStatus BMPDecodeRow(const uint8_t* row, int bitCount, size_t x, std::span<NiRGBA8> pixels) const;

    BMPHeader header;
    NiArray<NiRGBA8> palette;
    NiArray<uint8_t> rowBytes;
    std::optional<BMPRunDecoder> runs;
    int64_t pixelsRead = 0; // from the runs
};

// Runs once for the options and again for the file's header, so it drops an earlier decoder and
// count. The header has to be complete by then, as the decoder is built from its offset, depth and
// width.
void BMPFormat::StartData()
{
    const bool isPacked = header.compression != BMPHeader::kNone;
    // Where a coded row starts is known only once the rows before it are decoded.
    table->Set(NiTable::compressed | NiTable::sequentialRead | NiTable::sequentialWrite, isPacked);
    table->Set(NiTable::bottomUp, header.height >= 0);
    pixelsRead = 0;
    runs.reset();
    if (isPacked)
        runs.emplace(file, header.dataOffset, header.bitCount, header.width);
}

// The options describe the file until its header has been read.
NiStatus BMPFormat::Open(const char* path, const char* fileName, const char* descriptor)
{
    int32_t compressed = 0;
    const NiOptionRecord options[] = {
        {"pixeldepth", &header.bitCount, PT_SHORT}, {"compressed", &compressed, PT_INT}, {}};
    if (NiStatus status = NiParseOptions(options, descriptor))
        return status;
    // Other depths in the options become 24, for which RunsCode gives kNone.
    if (!header.HasPalette())
        header.bitCount = kTrueColorBits;
    header.compression = compressed ? header.RunsCode() : BMPHeader::kNone;
    header.width = table->size[0];
    header.height = table->size[1];
    StartData();
    return file.Open(fileName, kNiOpenRead, path);
}

// Later steps rely on these checks: ReadPalette on a data offset that is not before the palette,
// SetSize on a height whose absolute value fits 32 bits. The last test turns away a file that is
// too short: 10 by 10 pixels of 24 bits need 9 * 32 + 30 = 318 bytes, as the last row may lack its
// padding.
NiStatus BMPFormat::CheckHeader() const
{
    if (header.type != BMPHeader::kType)
        return kNiBadFile;
    if (header.headerSize < kInfoHeaderBytes || !(header.HasPalette() || header.bitCount == kTrueColorBits) ||
        (header.compression != BMPHeader::kNone && header.compression != header.RunsCode()))
        return TABLE_ERROR | FORMAT_NOT_SUPPORTED;
    // Widened before abs, because INT32_MIN negated does not fit an int32_t.
    const int64_t rows = std::abs(int64_t(header.height));
    if (header.width < 1 || rows < 1 || header.width * rows > INT32_MAX || header.dataOffset < header.PaletteOffset())
        return kNiBadFile;

    // Two bytes of runs give at most 255 pixels.
    const int64_t leastBytes = header.compression == BMPHeader::kNone ? (rows - 1) * header.Stride() + header.RowBytes()
                                                                      : header.width * rows / UINT8_MAX * 2;
    return file.IsAtLeast(header.dataOffset + leastBytes) ? NI_OK : kNiBadFile;
}

// It may have fewer entries than the pixels can name.
NiStatus BMPFormat::ReadPalette()
{
    int64_t filePos = header.PaletteOffset();
    // With 8 bits a pixel and data 64 bytes after the palette's start, there is room for 16
    // entries, not 256.
    const int64_t room = (header.dataOffset - filePos) / kPaletteEntryBytes;
    if (!palette.Resize(header.HasPalette() ? std::min<int64_t>(1 << header.bitCount, room) : 0))
        return TABLE_ERROR | NO_MEMORY;
    // Read moves filePos on, so the entries come one after another.
    for (NiRGBA8& color : palette) {
        uint8_t entry[kPaletteEntryBytes];
        if (NiStatus status = file.Read(filePos, entry, sizeof entry))
            return status;
        // The fourth byte of an entry is left out.
        color = TGADecodePixel(entry, kTrueColorBytes);
    }
    return NI_OK;
}

NiStatus BMPFormat::ReadHeader()
{
    uint8_t bytes[kFileHeaderBytes + kInfoHeaderBytes];
    int64_t filePos = 0;
    if (NiStatus status = file.Read(filePos, bytes, sizeof bytes))
        return status;
    header.Decode(bytes);
    if (NiStatus status = CheckHeader())
        return status;
    SetSize(header.width, std::abs(header.height));
    table->Set(NiTable::opaque);
    StartData();
    return ReadPalette();
}

// `x` is the first pixel wanted, counted from the start of the row. As a short palette is allowed,
// an index past its end has to be caught here; it makes the file a bad one.
NiStatus BMPFormat::BMPDecodeRow(const uint8_t* row, int bitCount, size_t x, std::span<NiRGBA8> pixels) const
{
    for (NiRGBA8& pixel : pixels) {
        if (bitCount == kTrueColorBits)
            pixel = TGADecodePixel(row + x * kTrueColorBytes, kTrueColorBytes);
        else if (const uint8_t index = BMPIndexAt(row, x, bitCount); index < palette.size())
            pixel = palette[index];
        else
            return kNiBadFile;
        ++x;
    }
    return NI_OK;
}

NiStatus BMPFormat::ReadFromRuns(NiPosition at, std::span<NiRGBA8> pixels)
{
    // In a picture 100 wide, the request after row 0 must be for index 100, at x = 0 of row 1. A
    // row may be fetched in parts: a new one is decoded only when x is 0.
    if (Extent().IndexOf(at) != pixelsRead)
        return TABLE_ERROR | SEQUENTIAL_READ_ONLY;
    if (NiStatus status = at.x == 0 ? runs->NextRow() : NI_OK)
        return status;
    pixelsRead += pixels.size();
    // The decoder has already spread the indexes to a byte each, whatever the file's depth.
    return BMPDecodeRow(runs->Row().data(), CHAR_BIT, at.x, pixels);
}

NiStatus BMPFormat::ReadPixels(NiPosition at, std::span<NiRGBA8> pixels)
{
    if (runs)
        return ReadFromRuns(at, pixels);
    // With its padding, so that the next row follows without a seek; but the last row of a file may lack that.
    const bool isLast = at.y == table->size[1] - 1;
    if (!rowBytes.Resize(isLast ? header.RowBytes() : header.Stride()))
        return TABLE_ERROR | NO_MEMORY;
    // `at.y` counts rows as they are stored; the bottomUp flag tells which end they start from.
    int64_t filePos = header.dataOffset + at.y * header.Stride();
    if (NiStatus status = file.Read(filePos, rowBytes.data(), rowBytes.size()))
        return status;
    return BMPDecodeRow(rowBytes.data(), header.bitCount, at.x, pixels);
}

// The mode is ignored, as Open asks for reading in any case.
NiStatus BMPOpen(NiTable* table, const char* path, const char* fileName, int32_t, const char* descriptor)
{
    BMPFormat* format = NiPixelFormat::Attach<BMPFormat>(table);
    return format ? format->Open(path, fileName, descriptor) : TABLE_ERROR | NO_MEMORY;
}

} // namespace

NiStatus BMPSetup(NiTable* table)
{
    return NiSetFormatFuncs(table, BMPOpen);
}

// Judges by content, not by name. A file that cannot be opened, or has fewer than two bytes, fails
// the test.
bool BMPTest(const char* path, const char* fileName)
{
    NiTableFile file;
    char type[2];
    int64_t filePos = 0;
    return !file.Open(fileName, kNiOpenRead, path) && !file.Read(filePos, type, sizeof type) && type[0] == 'B' &&
           type[1] == 'M';
}
