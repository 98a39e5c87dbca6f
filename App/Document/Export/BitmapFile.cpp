#include "App/Document/Export/BitmapFile.h"

#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Document/Clipboard/DibPictures.h"
#include "App/Geometry/Saturate.h"

#include <ostream>
#include <vector>

namespace {

constexpr uint32_t kFileHeaderSize = 14, kInfoHeaderSize = 40;
constexpr uint16_t kPlanes = 1, kBitsPerPixel = 24;
constexpr uint32_t kUncompressed = 0, kNoPalette = 0, kReserved = 0;
constexpr double kInchesPerMetre = 1 / 0.0254;

template<class... Numbers>
void WriteLittleEndian(std::ostream& stream, Numbers... numbers)
{
    const auto write = [&stream](auto number) {
        for (std::size_t byte = 0; byte < sizeof number; ++byte)
            stream.put(static_cast<char>(number >> 8 * byte));
    };
    (write(numbers), ...);
}

} // namespace

bool WriteBitmapFile(std::ostream& stream, const RasterArt& picture)
{
    const RasterData& raster = *picture.raster;
    const int32_t width = raster.Width(), height = raster.Height();
    std::vector<uint8_t> row(DibRowBytes(width, kBitsPerPixel));
    const auto pixelBytes = static_cast<uint32_t>(row.size() * height);
    const int32_t perMetre = SaturatingInt(picture.resolution * kInchesPerMetre + 0.5);

    constexpr uint32_t kPixelOffset = kFileHeaderSize + kInfoHeaderSize;
    stream << "BM";
    WriteLittleEndian(stream, kPixelOffset + pixelBytes, kReserved, kPixelOffset);
    WriteLittleEndian(stream, kInfoHeaderSize, width, height, kPlanes, kBitsPerPixel, kUncompressed, pixelBytes,
                      perMetre, perMetre, kNoPalette, kNoPalette);
    for (std::ptrdiff_t y = height - 1; y >= 0 && stream; --y) {
        PackDibRow(raster.pixels + y * raster.rowBytes, width, row.data());
        stream.write(reinterpret_cast<const char*>(row.data()), std::ssize(row));
    }
    return !stream.flush().fail();
}
