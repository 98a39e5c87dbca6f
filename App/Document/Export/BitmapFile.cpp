/*
 * Writes a picture as an uncompressed BMP: both headers in one string, then the pixels row by row.
 * The sizes in the headers are worked out beforehand from the padded row length, so the rows must
 * come out at just that length.
 */
#include "App/Document/Export/BitmapFile.h"

#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Art/UserInterface.h"
#include "App/Document/Clipboard/DibPictures.h"
#include "App/Framework/Dialogs/Progress.h"
#include "App/Geometry/Saturate.h"
#include "App/IO/Streams/LittleEndian.h"
#include "App/System/Failure.h"
#include "Resources/StringIds.h"

#include <ostream>
#include <vector>

namespace {

constexpr uint32_t kFileHeaderSize = 14, kInfoHeaderSize = 40;
constexpr uint16_t kPlanes = 1, kBitsPerPixel = 24;
constexpr uint32_t kUncompressed = 0, kNoPalette = 0, kReserved = 0;
constexpr double kInchesPerMetre = 1 / 0.0254;

} // namespace

int WriteBitmapFile(std::ostream& stream, const RasterArt& picture)
{
    const RasterData& raster = *picture.raster;
    const int32_t width = raster.Width(), height = raster.Height();
    std::vector<uint8_t> row(DibRowBytes(width, kBitsPerPixel));
    // BMP rows are padded to a multiple of 4 bytes: 5 pixels of 3 bytes make 15, stored as 16.
    const auto pixelBytes = static_cast<uint32_t>(row.size() * height);
    // A resolution of 72 to the inch is 2834.65 to the metre, written as 2835.
    const int32_t perMetre = SaturatingInt(picture.resolution * kInchesPerMetre + 0.5);

    constexpr uint32_t kPixelOffset = kFileHeaderSize + kInfoHeaderSize;
    std::string header = "BM";
    AppendLittleEndian(header, kPixelOffset + pixelBytes, kReserved, kPixelOffset);
    AppendLittleEndian(header, kInfoHeaderSize, width, height, kPlanes, kBitsPerPixel, kUncompressed, pixelBytes,
                       perMetre, perMetre, kNoPalette, kNoPalette);
    stream << header;

    const ProgressScope progress(kProgressMessageRendering, height);
    ProgressSetTitleFromString(kProgressTitleFile);
    // A positive height in the header means that the bottom row comes first. A failed stream ends
    // the loop early, and the flush at the end then reports it as a full disk.
    for (std::ptrdiff_t y = height - 1; y >= 0 && stream; --y) {
        PackDibRow(raster.Row(y), width, row.data());
        stream.write(reinterpret_cast<const char*>(row.data()), std::ssize(row));
        ProgressIncrement();
        if (userInterface->ProgressPollCancel())
            return kFailUserCancel;
    }
    if (ProgressPollCancelNow()) // the file takes the place of an older one
        return kFailUserCancel;
    return stream.flush() ? kFailNone : kFailDiskFull;
}
