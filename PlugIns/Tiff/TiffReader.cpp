/*
 * Decodes a TIFF picture and hands it to the host band by band. TiffImport reads the description
 * first, then allocates the buffers, which also settles how many rows a band has, and only then
 * reads pixels. For each band the stored bytes are read, decompressed if need be, converted where
 * the host's layout differs, and stored in the picture. Separate planes take a shorter path, where
 * one after the other is spread into its channel. The first error ends the import.
 */
#include "Platform/Kernel/MemoryStatus.h"
#include "PlugIns/Common/FormatShell/FormatProgress.h"
#include "PlugIns/Common/FormatShell/FormatStream.h"
#include "PlugIns/Tiff/HuffmanDecoder.h"
#include "PlugIns/Tiff/LzwDecoder.h"
#include "PlugIns/Tiff/TiffFormat.h"
#include "PlugIns/Tiff/TiffImageInfo.h"
#include "PlugIns/Tiff/TiffPlugIn.h"

#include <algorithm>

namespace {

constexpr uint64_t kScarceBandBytes = 30720;

// How far a band has come, in hundredths.
enum BandStep : int32_t { kBandRead = 20, kBandDecoded = 50, kBandConverted = 80, kBandStored = 100 };

// Takes a picture to the host band by band. A band is a strip, or a few rows of an uncompressed one that is too large
// for the memory. Its bytes go from `packed` through `stored` to `pixels`, and skip the buffers that they don't need.
class TiffReaderRef {
public:
    // Keeps references only, so `file` and `info` have to outlive the reader.
    TiffReaderRef(FormatStream& file, const TiffImageInfo& info) : file(file), info(info), shape(info.shape) {}

    KVErr AllocateBuffers();
    KVErr TiffReadPixels(ImportedPicture& picture);

private:
    struct Band {
        uint32_t top, rows;
        int32_t progress; // before it
    };

    // Decides whether the rows need `stored` or can go straight to `pixels`. Indexes into a
    // palette are converted even if both kinds of row happen to be equally long.
    bool NeedsConverting() const
    {
        return info.photometric == kTiffPalette || info.StoredRowBytes() != shape.RowBytes();
    }
    bool HasAllRows() const;
    bool AllocateBands(uint32_t rows);
    // Strips are numbered plane after plane: with 4 strips per plane of 16 rows each, row 35 of
    // plane 2 is in strip 2 * 4 + 2 = 10.
    uint32_t StripOf(const Band& band, int plane) const
    {
        return plane * info.stripsPerPlane + band.top / info.rowsPerStrip;
    }
    std::span<uint8_t> StoredBytes(const Band& band) const;

    KVErr TiffReadStrip(const Band& band, FormatProgress& progress); // into `pixels`
    KVErr ReadPlanes(const Band& band);
    KVErr ReadChunky(const Band& band, FormatProgress& progress);
    KVErr ReadUncompressed(const Band& band, int plane);
    KVErr Decompress(std::span<uint8_t> source, std::span<uint8_t> rows) const;
    void Convert(const Band& band);
    void ConvertRow(const uint8_t* source, uint8_t* target) const;

    FormatStream& file;
    const TiffImageInfo& info;
    const PictureShape& shape;
    uint32_t bandRows = 0;
    FormatBlock<> packed, stored, pixels;
};

// Leaves at least half of the available memory to others: of 100 MB, a size of 50 MB is already
// too much.
bool FitsMemory(uint64_t size)
{
    const uint32_t available = GlobalMemoryStatus().availablePhysical;
    return available == 0 || size < available / 2; // 0: the system does not tell
}

bool TiffReaderRef::AllocateBands(uint32_t rows)
{
    // Set even if the allocation fails, as the caller then tries again with fewer rows. Without a
    // conversion `stored` stays empty and StoredBytes gives out `pixels` instead.
    bandRows = rows;
    return !stored.Allocate(NeedsConverting() ? rows * info.StoredRowBytes() : 0, "LMTIFFRef Decode Buffer") &&
           !pixels.Allocate(rows * shape.RowBytes(), "TIFF Format Data Buffer");
}

// An uncompressed strip may end within its last row. One that lacks more is damaged, and may promise millions of rows.
bool TiffReaderRef::HasAllRows() const
{
    for (uint32_t strip = 0; strip < info.Planes() * info.stripsPerPlane; ++strip) {
        const uint32_t top = strip % info.stripsPerPlane * info.rowsPerStrip;
        const uint64_t rows = std::min(info.rowsPerStrip, shape.height - top);
        // Ten rows of 300 bytes need more than 2700: with 2701 the last row has begun, with 2700
        // it is missing.
        if (info.stripByteCounts[strip] <= (rows - 1) * info.StoredRowBytes())
            return false;
    }
    return true;
}

KVErr TiffReaderRef::AllocateBuffers()
{
    if (info.compression == kTiffUncompressed && !HasAllRows())
        return kFormatUnreadable;
    bool hasRoom;
    if (info.compression == kTiffUncompressed) {
        const uint64_t rowBytes = info.StoredRowBytes();
        // A band must not cross into another strip, because it is read from one only. Several rows
        // are therefore tried only if a plane is a single strip: rows of 3000 bytes give 10 to a
        // band, and rows of 40000 give 0, which is raised to 1.
        const uint64_t fewRows = info.stripsPerPlane == 1 ? kScarceBandBytes / rowBytes : 1;
        hasRoom = (FitsMemory(rowBytes * info.rowsPerStrip) && AllocateBands(info.rowsPerStrip)) ||
                  AllocateBands(std::clamp<uint64_t>(fewRows, 1, shape.height)) || AllocateBands(1);
    } else {
        // A compressed strip is decoded as a whole, so there are no smaller bands to fall back on.
        // One buffer of the largest size serves all strips.
        const uint32_t largest = std::ranges::max(info.stripByteCounts.All());
        hasRoom = FitsMemory(largest) && !packed.Allocate(largest, "LMTIFFRef Strip Buffer") &&
                  AllocateBands(info.rowsPerStrip);
    }
    return hasRoom ? kKVNoError : kLMOutOfMemory;
}

KVErr TiffReaderRef::TiffReadPixels(ImportedPicture& picture)
{
    // Rounded up: 100 rows in bands of 30 make 4 bands, the last with 10 rows. AllocateBuffers
    // must have set `bandRows` before.
    const auto bands = static_cast<int32_t>((shape.height + bandRows - 1) / bandRows);
    FormatProgress progress(kTiffReading, bands * kBandStored);
    for (int32_t index = 0; index < bands; ++index) {
        const uint32_t top = index * bandRows;
        const Band band = {top, std::min(bandRows, shape.height - top), index * kBandStored};
        KVErr error = TiffReadStrip(band, progress);
        error = error ? error : picture.StoreRows(band.top, band.rows, pixels.All().data());
        error = error ? error : progress.Reach(band.progress + kBandStored);
        if (error)
            return error;
    }
    return kKVNoError;
}

std::span<uint8_t> TiffReaderRef::StoredBytes(const Band& band) const
{
    return (NeedsConverting() ? stored : pixels).First(band.rows * info.StoredRowBytes());
}

KVErr TiffReaderRef::TiffReadStrip(const Band& band, FormatProgress& progress)
{
    return info.Planes() > 1 ? ReadPlanes(band) : ReadChunky(band, progress);
}

KVErr TiffReaderRef::ReadPlanes(const Band& band)
{
    // The planes share one buffer, so each is spread before the next is read. Of three planes,
    // plane 1 goes to bytes 1, 4, 7 and so on of `pixels`.
    for (int plane = 0; plane < info.Planes(); ++plane) {
        if (const KVErr error = ReadUncompressed(band, plane))
            return error;
        SpreadPlane(StoredBytes(band), &pixels[plane], info.Planes());
    }
    return kKVNoError;
}

KVErr TiffReaderRef::ReadChunky(const Band& band, FormatProgress& progress)
{
    const uint32_t strip = StripOf(band, 0);
    const bool isPacked = info.compression != kTiffUncompressed;
    const std::span<uint8_t> source = packed.First(isPacked ? info.stripByteCounts[strip] : 0);
    // Uncompressed rows land in StoredBytes at once. Decompress then gets an empty source and
    // leaves them as they are.
    KVErr error = isPacked ? file.ReadAt(info.stripOffsets[strip], source) : ReadUncompressed(band, 0);
    error = error ? error : progress.Reach(band.progress + kBandRead);
    error = error ? error : Decompress(source, StoredBytes(band));
    error = error ? error : progress.Reach(band.progress + kBandDecoded);
    if (error)
        return error;
    Convert(band);
    return progress.Reach(band.progress + kBandConverted);
}

// What a strip lacks is zeros.
KVErr TiffReaderRef::ReadUncompressed(const Band& band, int plane)
{
    const uint32_t strip = StripOf(band, plane);
    const std::span<uint8_t> bytes = StoredBytes(band);
    const uint64_t size = info.stripByteCounts[strip];
    // The limits keep `size - before` from wrapping below zero. Take a strip of 100 rows of 300
    // bytes that has only 29900: the band of its last 10 rows starts at 27000, finds 2900 bytes
    // and gets 100 zeros.
    const uint64_t before = std::min(band.top % info.rowsPerStrip * info.StoredRowBytes(), size);
    const uint64_t present = std::min(size - before, bytes.size());
    std::ranges::fill(bytes.subspan(present), 0);
    return file.ReadAt(info.stripOffsets[strip] + before, bytes.first(present));
}

KVErr TiffReaderRef::Decompress(std::span<uint8_t> source, std::span<uint8_t> rows) const
{
    const std::size_t rowBytes = info.StoredRowBytes();
    switch (info.compression) {
    case kTiffHuffman:
        // The bits are turned round in `packed` itself, which is filled anew for the next strip.
        if (info.fillOrder == kTiffLowBitFirst)
            ReverseBits(source);
        return DecodeHuffman(source, shape.width, rows) ? kKVNoError : kTiffBadHuffman;
    case kTiffLzw:
        if (!DecodeLzw(source, rows))
            return kTiffBadLzw;
        // The predictor starts afresh with each row, so it is undone row by row and not over the
        // whole strip.
        for (std::size_t start = 0; info.predictor == kTiffHorizontalPredictor && start < rows.size();
             start += rowBytes)
            UndoPredictor(rows.subspan(start, rowBytes), info.StoredSamples());
        return kKVNoError;
    case kTiffPackBits:
        // `rest` lives across the rows, since each row goes on in the source where the one before
        // it ended.
        for (std::span<const uint8_t> rest = source; !rows.empty(); rows = rows.subspan(rowBytes)) {
            if (!FormatUnpackBits(rest, rows.first(rowBytes)))
                return kFormatUnreadable;
        }
        return kKVNoError;
    default:
        return kKVNoError;
    }
}

void TiffReaderRef::Convert(const Band& band)
{
    // Without a conversion the rows are in `pixels` already, and only the inversion below may be
    // left to do.
    for (uint32_t row = 0; NeedsConverting() && row < band.rows; ++row)
        ConvertRow(&stored[row * info.StoredRowBytes()], &pixels[row * shape.RowBytes()]);
    // For the host, a bit that is set is black, and a byte that is full is white.
    if (info.photometric == (shape.kind == PixelKind::kBitmap ? kTiffBlackIsZero : kTiffWhiteIsZero))
        InvertBytes(pixels.First(band.rows * shape.RowBytes()));
}

// Looks up a palette's colours, and leaves out the samples behind those of the colour.
void TiffReaderRef::ConvertRow(const uint8_t* source, uint8_t* target) const
{
    const std::size_t samples = info.StoredSamples(), channels = shape.Channels();
    if (info.photometric != kTiffPalette) {
        for (std::size_t x = 0; x < shape.width; ++x) {
            for (std::size_t channel = 0; channel < channels; ++channel)
                *target++ = source[x * samples + channel];
        }
    } else if (info.StoredRowBytes() == shape.width && info.bitsPerSample == 8) {
        info.palette.Expand({source, shape.width}, target);
    } else {
        for (std::size_t x = 0; x < shape.width; ++x) {
            // The leftmost pixel is the highest bit: pixel 10 is in byte 1, shifted right by 7 - 2
            // = 5. Otherwise the index is the first sample of its pixel.
            const uint8_t index = info.bitsPerSample == 1 ? source[x / 8] >> (7 - x % 8) & 1 : source[x * samples];
            info.palette.Expand({&index, 1}, target + x * channels);
        }
    }
}

} // namespace

KVErr TiffImport(FormatStream& file)
{
    TiffImageInfo info;
    if (const KVErr error = info.Read(file))
        return error;
    TiffReaderRef reader(file, info);
    ImportedPicture picture(info.shape);
    KVErr error = reader.AllocateBuffers();
    // Created only once the buffers are there, and kept only if every band has arrived.
    error = error ? error : picture.Create();
    error = error ? error : reader.TiffReadPixels(picture);
    if (!error)
        picture.Keep();
    return error;
}
