/*
 * Turns the separate planes of a file into the interleaved rows that the host takes. RN3Read reads
 * the layout, creates the picture, and lets RN3Reader fill it. As a band needs the same rows from
 * every plane, the reader keeps a file position for each plane and goes on from there with the
 * next band.
 */
#include "PlugIns/Common/FormatShell/FormatProgress.h"
#include "PlugIns/Common/FormatShell/FormatStream.h"
#include "PlugIns/RN3/RN3Layout.h"
#include "PlugIns/RN3/RN3PlugIn.h"

#include <algorithm>

namespace {

// A tall picture tries 80, 60, 40 and 20 rows; one of 50 rows tries 50, 30 and 10.
constexpr int32_t kMostBandRows = 80, kBandRowsStep = 20; // a step fewer each time that memory is short
constexpr int kMostPlanes = 4;

// Takes a picture to the host band by band, gathering each band from the planes.
class RN3Reader {
public:
    RN3Reader(FormatStream& file, const RN3Layout& layout);

    KVErr AllocateBuffers();
    KVErr ReadInto(ImportedPicture& picture);

private:
    bool RN3AllocBand();
    KVErr RN3ReadBand(uint32_t top, uint32_t rows);
    KVErr ReadRow(int plane, uint32_t row, std::span<uint8_t> target);

    FormatStream& file;
    const RN3Layout& layout;
    const PictureShape& shape;
    uint64_t nextRowAt[kMostPlanes] = {}; // in the file, for each plane
    uint32_t bandRows = 0;
    FormatBlock<> packedRow, planeRow, band;
};

RN3Reader::RN3Reader(FormatStream& file, const RN3Layout& layout) : file(file), layout(layout), shape(layout.shape)
{
    nextRowAt[0] = layout.dataStart;
    for (int plane = 1; plane < layout.Planes(); ++plane) {
        nextRowAt[plane] = nextRowAt[plane - 1];
        // Packed rows differ in length, so the start of a plane is found only by adding up all
        // rows of the one before.
        for (uint32_t row = 0; row < shape.height; ++row)
            nextRowAt[plane] += layout.BytesInFile(plane - 1, row);
    }
}

KVErr RN3Reader::AllocateBuffers()
{
    // A byte count in the file has 16 bits, so this buffer holds any packed row and ReadRow need
    // not compare sizes.
    const bool hasRoom = !packedRow.Allocate(layout.isPacked ? UINT16_MAX : 0, "Pixel Buffer") &&
                         !planeRow.Allocate(layout.RowLength(), "Temp Pixel Buffer") && RN3AllocBand();
    return hasRoom ? kKVNoError : kRN3OutOfMemory;
}

bool RN3Reader::RN3AllocBand()
{
    // `rows` is signed so that the last step can fall below 0 and end the loop.
    for (int32_t rows = std::min<int32_t>(shape.height, kMostBandRows); rows > 0; rows -= kBandRowsStep) {
        bandRows = rows;
        if (!band.Allocate(rows * shape.RowBytes(), "Band Buffer"))
            return true;
    }
    return false;
}

KVErr RN3Reader::ReadInto(ImportedPicture& picture)
{
    FormatProgress progress(kRN3Reading, shape.height);
    for (uint32_t top = 0; top < shape.height; top += bandRows) {
        // The last band is mostly shorter: 200 rows in bands of 80 leave 40.
        const uint32_t rows = std::min(bandRows, shape.height - top);
        KVErr error = RN3ReadBand(top, rows);
        error = error ? error : picture.StoreRows(top, rows, band.All().data());
        error = error ? error : progress.Reach(top + rows);
        if (error)
            return error;
    }
    return kKVNoError;
}

KVErr RN3Reader::RN3ReadBand(uint32_t top, uint32_t rows)
{
    // Each plane is read for the whole band before the next, which keeps the jumps in the file
    // few.
    for (int plane = 0; plane < layout.Planes(); ++plane) {
        for (uint32_t row = 0; row < rows; ++row) {
            if (const KVErr error = ReadRow(plane, top + row, planeRow.All()))
                return error;
            uint8_t* const pixels = &band[row * shape.RowBytes()];
            if (layout.header.colorMode == kRN3Indexed)
                layout.palette.Expand(planeRow.All(), pixels);
            else
                SpreadPlane(planeRow.All(), pixels + plane, layout.Planes());
        }
    }
    if (shape.kind == PixelKind::kCMYK) // the file has 255 for no ink
        InvertBytes(band.First(rows * shape.RowBytes()));
    return kKVNoError;
}

// The rows of a plane must be asked for in their order.
KVErr RN3Reader::ReadRow(int plane, uint32_t row, std::span<uint8_t> target)
{
    const uint32_t size = layout.BytesInFile(plane, row);
    const uint64_t position = nextRowAt[plane];
    // The only place where a plane's position moves, by the size in the file and not the unpacked
    // one.
    nextRowAt[plane] += size;
    if (!layout.isPacked)
        return file.ReadAt(position, target);
    if (const KVErr error = file.ReadAt(position, packedRow.First(size)))
        return error;
    std::span<const uint8_t> source = packedRow.First(size);
    // Data that do not unpack as they should make the whole file unreadable.
    return FormatUnpackBits(source, target) ? kKVNoError : kFormatUnreadable;
}

} // namespace

KVErr RN3Read(FormatStream& file)
{
    RN3Layout layout;
    if (const KVErr error = layout.RN3ReadHeader(file))
        return error;
    ImportedPicture picture(layout.shape);
    if (const KVErr error = picture.Create())
        return error;
    // Keeps references to the file and the layout, so both must outlive it.
    RN3Reader reader(file, layout);
    KVErr error = reader.AllocateBuffers();
    error = error ? error : reader.ReadInto(picture);
    // Only after every row has been stored; a cancel or an error leaves the picture unkept.
    if (!error)
        picture.Keep();
    return error;
}
