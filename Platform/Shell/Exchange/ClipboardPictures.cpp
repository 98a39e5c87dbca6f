/*
 * Converts bitmaps, metafiles, PNG and BMP files to a packed DIB and back. What comes in becomes
 * 32-bit pixels with the top row first, from which WriteDib makes 24-bit rows with the bottom row
 * first. ReadDib goes the other way and checks sizes before it decodes. The resolution travels
 * beside the pixels, in pixels per metre, from the DIB header or from a chunk of the PNG file. A
 * failure passes through the steps as an empty picture and ends as an empty string or a null
 * handle.
 */
#include "Platform/Shell/Exchange/ClipboardPictures.h"

#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Drawing.h"
#include "Platform/Gdi/Pictures/DibPixels.h"
#include "Platform/Gdi/Pictures/PngPicture.h"

#include <cmath>
#include <cstring>
#include <png.h>

namespace {

// What stands in a BMP file before the packed DIB.
constexpr size_t kFileHeaderSize = 14;
constexpr size_t kPixelPlace = 10; // where the file header says at which byte the pixels begin

constexpr int32_t kPixelsPerInch = 96;

// Of a metafile picture, in pixels, as its extents say; without any it is this large.
constexpr int32_t kUsualSide = 100, kLargestSide = 1 << 14;

int32_t PixelsOf(int32_t extent, int32_t mappingMode)
{
    // Units in an inch; modes not named here count as 2540. An extent of 5080 is then 2 inches, or
    // 192 pixels. The sign of an extent is dropped.
    const double unitsPerInch = mappingMode == MM_LOMETRIC    ? 254
                                : mappingMode == MM_LOENGLISH ? 100
                                : mappingMode == MM_HIENGLISH ? 1000
                                                              : 2540;
    const bool hasSize = extent != 0 && mappingMode != MM_TEXT && mappingMode != MM_TWIPS;
    const double pixels = hasSize ? std::round(std::abs(extent / unitsPerInch) * kPixelsPerInch) : kUsualSide;
    // At least one pixel, so that a bitmap can be made, and at most 16384, so that a wild extent
    // does not ask for a huge one.
    return static_cast<int32_t>(std::clamp(pixels, 1.0, double(kLargestSide)));
}

// The pixels begin at that byte, or right behind the colours when it is 0. Nothing beyond the data is read.
PngPicture ReadDib(std::string_view dib, size_t pixelsAt = 0)
{
    // The view may begin at any address, while the header needs an aligned one. The extra word
    // takes the bytes left over by the division: 42 bytes get 11 words.
    std::vector<uint32_t> words(dib.size() / 4 + 1); // aligned
    std::memcpy(words.data(), dib.data(), dib.size());
    const auto* const header = reinterpret_cast<const BITMAPINFOHEADER*>(words.data());
    // Has to come before the layout, which is worked out from the header's fields.
    if (dib.size() < sizeof *header)
        return {};
    const DibLayout layout(header);
    const size_t head = header->size + layout.ColorTableBytes();
    // A place inside the header or the colours is moved behind them.
    const size_t start = std::max(head, pixelsAt);
    // The start is compared with the size first, because the subtraction after it would wrap
    // around if the start lay beyond the end.
    if (!layout.IsGood() || start > dib.size() || dib.size() - start < layout.RowBytes() * layout.Size().height)
        return {};
    const char* const pixels = reinterpret_cast<const char*>(words.data()) + start;
    return {layout.Size(), layout.Decode(pixels, 0, 0, layout.Size().height)};
}

// Its resolution; 0 where it says none.
int32_t PerMetreOf(std::string_view dib)
{
    BITMAPINFOHEADER header;
    if (dib.size() < sizeof header)
        return 0;
    std::memcpy(&header, dib.data(), sizeof header);
    return header.pixelsPerMetreX;
}

std::string WriteDib(const PngPicture& picture, int32_t perMetre)
{
    if (picture.pixels.empty())
        return {};
    const auto [width, height] = picture.size;
    // A positive height says that the bottom row comes first.
    const BITMAPINFOHEADER header = {
        .width = width, .height = height, .bitsPerPixel = 24, .pixelsPerMetreX = perMetre, .pixelsPerMetreY = perMetre};
    // Rows fill whole groups of four bytes: 5 pixels are 15 bytes and take 16.
    const size_t rowBytes = (size_t(width) * 3 + 3) / 4 * 4;
    std::string dib(sizeof header + rowBytes * height, '\0');
    std::memcpy(dib.data(), &header, sizeof header);
    for (int32_t y = 0; y < height; ++y) {
        // Turns the picture over: row 0 goes to the last place.
        char* out = dib.data() + sizeof header + rowBytes * (height - 1 - y);
        for (int32_t x = 0; x < width; ++x, out += 3)
            std::memcpy(out, &picture.pixels[size_t(y) * width + x], 3); // blue, green, red
    }
    return dib;
}

// --- The resolution of a PNG file stands in a chunk of its own: its length, its name, the numbers and a checksum.

constexpr size_t kFirstChunk = 8, kChunkFrame = 12, kEndOfHeader = 33;
constexpr std::string_view kResolutionName = "pHYs";
// The unit byte that says the numbers count pixels per metre; other units are not read as a
// resolution.
constexpr char kPerMetre = 1;

uint32_t ReadBigEndian(std::string_view bytes)
{
    // The caller sees to it that there are four bytes.
    uint32_t number = 0;
    for (int i = 0; i < 4; ++i)
        number = number << 8 | static_cast<uint8_t>(bytes[i]);
    return number;
}

std::string BigEndian(uint32_t number)
{
    return {char(number >> 24), char(number >> 16), char(number >> 8), char(number)};
}

uint32_t ChecksumOf(std::string_view bytes)
{
    // The CRC-32 that PNG asks for: it begins with all bits set, takes the lowest bit first and is
    // inverted at the end.
    uint32_t sum = UINT32_MAX;
    for (const char byte : bytes) {
        sum ^= static_cast<uint8_t>(byte);
        for (int bit = 0; bit < 8; ++bit)
            sum = sum >> 1 ^ (sum & 1 ? 0xEDB88320 : 0);
    }
    return ~sum;
}

void AddResolution(std::string& png, int32_t perMetre)
{
    if (perMetre <= 0)
        return;
    const std::string side = BigEndian(perMetre);
    const std::string chunk = std::string(kResolutionName) + side + side + kPerMetre;
    // The length counts the two numbers and the unit, 4 + 4 + 1 = 9, but not the name. The
    // checksum covers the name as well, but not the length.
    const std::string length = BigEndian(static_cast<uint32_t>(chunk.size() - kResolutionName.size()));
    // Byte 33 lies behind the signature of 8 bytes and the header chunk of 12 + 13. The resolution
    // has to stand before the pixel data, and here it does.
    png.insert(kEndOfHeader, length + chunk + BigEndian(ChecksumOf(chunk)));
}

int32_t ResolutionOfPng(std::string_view png)
{
    // The bound leaves room for a frame and nine bytes, so the name and all the numbers can be
    // read without a further check.
    for (size_t at = kFirstChunk; at + kChunkFrame + 9 <= png.size();) {
        const uint32_t length = ReadBigEndian(png.substr(at));
        const std::string_view name = png.substr(at + 4, 4), numbers = png.substr(at + 8);
        if (name == kResolutionName && length == 9 && numbers[8] == kPerMetre)
            return static_cast<int32_t>(std::min<uint32_t>(ReadBigEndian(numbers), INT32_MAX));
        // The resolution can't follow the pixel data, so the search ends here.
        if (name == "IDAT")
            break;
        // From the header chunk at 8, with its 13 bytes, this leads to 33.
        at += kChunkFrame + length;
    }
    return 0;
}

} // namespace

std::string DibOfBitmap(BitmapHandle bitmap)
{
    BitmapDescription description;
    if (!GetObjectA(bitmap, &description))
        return {};
    PngPicture picture = {{description.width, description.height}, {}};
    picture.pixels.resize(size_t(description.width) * description.height);
    // The negative height asks for the top row first, as PngPicture has it. At 32 bits a row needs
    // no padding, so the rows fill the vector without gaps.
    BITMAPINFOHEADER header = {.width = description.width, .height = -description.height, .bitsPerPixel = 32};
    const DeviceContext dc = CreateCompatibleDC(nullptr);
    const int32_t rows = GetDIBits(dc, bitmap, 0, description.height, picture.pixels.data(), &header, DIB_RGB_COLORS);
    DeleteDC(dc);
    // Fewer rows than asked for count as a failure. A bitmap brings no resolution, hence the 0.
    return rows == description.height ? WriteDib(picture, 0) : "";
}

std::string DibOfMetafile(const METAFILEPICT& picture)
{
    const PixelSize size = {PixelsOf(picture.xExtent, picture.mappingMode),
                            PixelsOf(picture.yExtent, picture.mappingMode)};
    const DeviceContext dc = CreateCompatibleDC(nullptr);
    const BitmapHandle bitmap = CreateBitmap(size.width, size.height, 1, 32, nullptr);
    const GdiHandle before = SelectObject(dc, bitmap);
    const PixelRect all = RectAt({}, size);
    // A metafile need not paint everything, and what it leaves out shall be white.
    FillRect(dc, &all, GetStockObject(WHITE_BRUSH));
    SetMapMode(dc, picture.mappingMode);
    // Stretches the metafile over the whole bitmap. The mapping mode is set before, since this
    // extent counts only in modes that let it be chosen.
    SetViewportExtEx(dc, size.width, size.height, nullptr);
    const bool isDrawn = PlayMetaFile(dc, picture.metafile);
    // The bitmap has to leave the device context before its bits are fetched and before it is
    // deleted.
    SelectObject(dc, before);
    const std::string dib = isDrawn ? DibOfBitmap(bitmap) : "";
    DeleteDC(dc);
    DeleteObject(bitmap);
    return dib;
}

std::string DibOfPng(std::string_view file)
{
    return WriteDib(ReadPngOnWhite(file.data(), file.size()), ResolutionOfPng(file));
}

std::string DibOfBmp(std::string_view file)
{
    if (file.size() < kFileHeaderSize || !file.starts_with("BM"))
        return {};
    uint32_t pixelsAt = 0;
    std::memcpy(&pixelsAt, file.data() + kPixelPlace, sizeof pixelsAt);
    const std::string_view dib = file.substr(kFileHeaderSize);
    // The file counts from its own beginning, ReadDib from that of the DIB: 54 becomes 40. A
    // number below 14 becomes 0, which means right behind the colours.
    return WriteDib(ReadDib(dib, pixelsAt - std::min<size_t>(pixelsAt, kFileHeaderSize)), PerMetreOf(dib));
}

std::string PngOfDib(std::string_view dib)
{
    const PngPicture picture = ReadDib(dib);
    if (picture.pixels.empty())
        return {};
    std::vector<uint8_t> rows;
    rows.reserve(picture.pixels.size() * 3);
    for (const uint32_t pixel : picture.pixels)
        for (const int shift : {16, 8, 0})
            rows.push_back(static_cast<uint8_t>(pixel >> shift));

    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<uint32_t>(picture.size.width);
    image.height = static_cast<uint32_t>(picture.size.height);
    image.format = PNG_FORMAT_RGB;
    image.flags = PNG_IMAGE_FLAG_FAST; // the user waits for it when leaving the program
    // An upper bound for the file; writing replaces it with the true size, to which the string is
    // then cut.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string file(size, '\0');
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, rows.data(), 0, nullptr))
        return {};
    file.resize(size);
    // The simple interface of libpng takes no resolution, so the chunk is put into the finished
    // file.
    AddResolution(file, PerMetreOf(dib));
    return file;
}

std::string BmpOfDib(std::string_view dib)
{
    // Written anew with 24 bits, so there are no colours between header and pixels, and these
    // begin at 14 + 40 = 54 whatever came in.
    const std::string plain = WriteDib(ReadDib(dib), PerMetreOf(dib));
    if (plain.empty())
        return {};
    const auto size = static_cast<uint32_t>(kFileHeaderSize + plain.size());
    const uint32_t pixelsAt = kFileHeaderSize + sizeof(BITMAPINFOHEADER);
    std::string header(kFileHeaderSize, '\0');
    header.replace(0, 2, "BM");
    std::memcpy(&header[2], &size, sizeof size);
    std::memcpy(&header[kPixelPlace], &pixelsAt, sizeof pixelsAt);
    return header + plain;
}

BitmapHandle BitmapOfDib(std::string_view dib)
{
    const PngPicture picture = ReadDib(dib);
    if (picture.pixels.empty())
        return nullptr;
    return CreateBitmap(picture.size.width, picture.size.height, 1, 32, picture.pixels.data());
}
