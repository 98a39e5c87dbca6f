/*
 * Moves pixels between a program's memory and bitmaps or contexts. Inward, DibLayout checks the
 * header, DibPart decodes the rows to 32 bits and DrawPart hands them to CopyPixels; outward,
 * GetDIBits encodes row by row. StretchDIBits can instead store its call in a recording, to be
 * made again later on another context. Headers may be null or unusable, so IsGood has to be asked
 * before a layout or its header is used.
 */
#include "Platform/Gdi/ContextRecord.h"
#include "Platform/Gdi/Pictures/DibPixels.h"
#include "Platform/Gdi/Pixels/PixelCopy.h"

#include <cstring>

namespace {

// Rows of a picture, and where in them a rectangle lies that was given in the picture's own way: from the row where
// its pixels begin.
struct DibPart {
    std::vector<uint32_t> pixels;
    // Points into `pixels`, so a copy of this struct would still refer to the vector of the first
    // one.
    PixelBlock block;
    int32_t firstRow = 0;

    DibPart(const DibLayout& layout, const void* bytes, uint32_t firstScan, uint32_t scans)
    {
        const uint32_t height = layout.Size().height;
        // The start is limited first; otherwise the subtraction in the next limit could wrap. A
        // start past the end leaves no rows.
        firstScan = std::min(firstScan, height);
        scans = std::min(scans, height - firstScan);
        // Scan lines of an upward picture count from the bottom: of 10 rows, 3 scans from scan 2
        // on are rows 5 to 7 from the top.
        firstRow = layout.RunsUpward() ? height - firstScan - scans : firstScan;
        pixels = layout.Decode(bytes, firstScan, firstRow, firstRow + scans);
        block = {reinterpret_cast<uint8_t*>(pixels.data()),
                 layout.Size().width * 4,
                 32,
                 {layout.Size().width, static_cast<int32_t>(scans)}};
    }
};

// Low enough that a sum of three such values, as in the computation of `top`, stays within 32
// bits.
constexpr int32_t kMostCoordinate = 1 << 28;

// Taking 64-bit values keeps unsigned sizes intact: 0xFFFFFFFF is refused as too large and does
// not pass as -1.
bool AreNear(std::initializer_list<int64_t> values)
{
    return std::all_of(values.begin(), values.end(),
                       [](int64_t v) { return v >= -kMostCoordinate && v <= kMostCoordinate; });
}

void DrawPart(ContextRecord& context, const DibPart& part, const PixelRect& from, const PixelRect& to,
              uint32_t operation)
{
    CopyPixels(context, {.source = part.block,
                         .from = from.Moved({0, -part.firstRow}),
                         .to = to,
                         .operation = RasterOperation(operation),
                         .whiteColor = PixelOf(context.state.backColor)});
}

// The call once more, with its picture.
void RecordPicture(MetafileRecord& recording, const DibLayout& layout, const BITMAPINFOHEADER* header,
                   const void* pixels, std::function<void(DeviceContext, const BITMAPINFOHEADER*, const void*)> draw)
{
    const auto copy = [](const void* data, size_t size) {
        const auto* bytes = static_cast<const uint8_t*>(data);
        return std::vector<uint8_t>(bytes, bytes + size);
    };
    // Header and pixels belong to the caller and may be gone when the recording is played, so both
    // are copied. The colour table is copied in one piece with the header, because DecodeRow looks
    // for it right behind.
    recording.calls.push_back([head = copy(header, header->size + layout.ColorTableBytes()),
                               body = copy(pixels, layout.RowBytes() * layout.Size().height),
                               draw = std::move(draw)](DeviceContext to) {
        draw(to, reinterpret_cast<const BITMAPINFOHEADER*>(head.data()), body.data());
    });
}

// A row of the bitmap as the header wants it.
void EncodeRow(const PixelBlock& source, int32_t y, int32_t depth, uint8_t* out)
{
    for (int32_t x = 0; x < source.size.width; ++x) {
        const bool isBit = source.depth == 1;
        const bool bit = isBit ? source.Bits(y)[x >> 3] >> (7 - (x & 7)) & 1 : IsLight(source.Pixels(y)[x]);
        const uint32_t pixel = !isBit ? source.Pixels(y)[x] & kColorBits : bit ? kColorBits : 0;
        if (depth == 1)
            out[x >> 3] |= static_cast<uint8_t>(bit << (7 - (x & 7)));
        else
            std::memcpy(out + size_t(x) * depth / 8, &pixel, depth / 8);
    }
}

} // namespace

BitmapHandle CreateDIBSection(DeviceContext dc, const BITMAPINFOHEADER* header, void** pixels)
{
    const DibLayout layout(header);
    // The header's depth is read only after IsGood has ruled out a null header. A positive height
    // is refused, since the record's rows run from the top and the program writes straight into
    // them.
    if ((dc && !ContextRecord::Of(dc)) || !layout.IsGood() || header->bitsPerPixel != 32 || layout.RunsUpward())
        return nullptr;
    const auto bitmap = std::make_shared<BitmapRecord>(layout.Size(), 32);
    // Lets GetObjectA give out the address of the pixels, which it withholds for other bitmaps.
    bitmap->isSection = true;
    if (pixels)
        *pixels = bitmap->pixels.base;
    return AddObject(bitmap);
}

BitmapHandle CreateDIBitmap(DeviceContext dc, const BITMAPINFOHEADER* header, uint32_t initialise, const void* pixels,
                            const BITMAPINFOHEADER* pixelHeader, uint32_t colorUse)
{
    // Without the flag or without pixels the bitmap stays black, and `pixelHeader` may then be
    // null.
    const bool isFilled = initialise & CBM_INIT && pixels;
    const DibLayout layout(header), pixelLayout(pixelHeader);
    if (!ContextRecord::Of(dc) || !layout.IsGood() || colorUse != DIB_RGB_COLORS || (isFilled && !pixelLayout.IsGood()))
        return nullptr;
    const auto bitmap = std::make_shared<BitmapRecord>(layout.Size(), 32);
    // A context of its own, only there to let DrawPart draw into the new bitmap; `dc` is merely
    // checked.
    const auto canvas = std::make_shared<ContextRecord>();
    canvas->SelectBitmap(bitmap);
    if (isFilled) {
        const DibPart part(pixelLayout, pixels, 0, pixelLayout.Size().height);
        // Source and target are the same rectangle, so a picture of another size than the bitmap
        // is not stretched to fit.
        DrawPart(*canvas, part, part.block.Bounds(), part.block.Bounds(), SRCCOPY);
    }
    return AddObject(bitmap);
}

int32_t GetDIBits(DeviceContext dc, BitmapHandle bitmap, uint32_t firstRow, uint32_t rows, void* pixels,
                  BITMAPINFOHEADER* header, uint32_t colorUse)
{
    const auto record = FindObject<BitmapRecord>(bitmap);
    if (!ContextRecord::Of(dc) || !record || !header || colorUse != DIB_RGB_COLORS)
        return 0;
    const PixelBlock& source = record->pixels;
    // The question for the header comes before the layout is built, because what `header` holds on
    // entry does not matter here. The positive height announces rows from the bottom up.
    if (!pixels) {
        *header = {.width = source.size.width,
                   .height = source.size.height,
                   .bitsPerPixel = static_cast<uint16_t>(source.depth)};
        header->imageSize = static_cast<uint32_t>(source.rowBytes) * source.size.height;
        return source.size.height;
    }
    const DibLayout layout(header);
    const int32_t depth = header->bitsPerPixel;
    // The size must match exactly, but the sign of the height is free and decides the order of the
    // rows.
    if (!layout.IsGood() || layout.Size() != source.size || (depth != 1 && depth != 24 && depth != 32))
        return 0;
    // With 10 rows, a start at 8 and 5 wanted rows, 2 are written; a start at 10 or beyond gives
    // none.
    const uint32_t height = source.size.height, count = firstRow < height ? std::min(rows, height - firstRow) : 0;
    // Clears the padding at the row ends too, and EncodeRow relies on it for single bits.
    std::memset(pixels, 0, layout.RowBytes() * count);
    for (uint32_t i = 0; i < count; ++i)
        EncodeRow(source, layout.Flip(firstRow + i), depth, static_cast<uint8_t*>(pixels) + i * layout.RowBytes());
    if (depth == 1) {
        constexpr uint32_t kBlackAndWhite[] = {0, kColorBits};
        // The caller needs room for these two colours, 8 bytes, behind the header.
        std::memcpy(reinterpret_cast<uint8_t*>(header) + header->size, kBlackAndWhite, sizeof kBlackAndWhite);
    }
    return static_cast<int32_t>(count);
}

int32_t StretchDIBits(DeviceContext dc, int32_t x, int32_t y, int32_t width, int32_t height, int32_t sourceX,
                      int32_t sourceY, int32_t sourceWidth, int32_t sourceHeight, const void* pixels,
                      const BITMAPINFOHEADER* header, uint32_t colorUse, uint32_t operation)
{
    ContextRecord* context = ContextRecord::Of(dc);
    const DibLayout layout(header);
    if (!context || !pixels || !layout.IsGood() || colorUse != DIB_RGB_COLORS || !RasterOperation::Exists(operation) ||
        !AreNear({x, y, width, height, sourceX, sourceY, sourceWidth, sourceHeight}))
        return 0;
    const int32_t rows = layout.Size().height;
    // Comes before the test for a drawable context, so recording does not depend on having
    // something to draw on.
    if (context->recording) {
        RecordPicture(*context->recording, layout, header, pixels,
                      [=](DeviceContext to, const BITMAPINFOHEADER* head, const void* body) {
                          StretchDIBits(to, x, y, width, height, sourceX, sourceY, sourceWidth, sourceHeight, body,
                                        head, colorUse, operation);
                      });
        return rows;
    }
    if (!ContextRecord::Drawable(dc))
        return 0;
    // The rectangle is given from the bottom in an upward picture: of 10 rows, `sourceY` 2 and
    // height 3 give 5 to 8. A negative height still mirrors: 5 and -3 give 8 to 5.
    const int32_t top = layout.RunsUpward() ? rows - sourceY - sourceHeight : sourceY;
    const PixelPoint a = context->ToPixels(PixelPoint{x, y}), b = context->ToPixels(PixelPoint{x + width, y + height});
    DrawPart(*context, DibPart(layout, pixels, 0, rows), {sourceX, top, sourceX + sourceWidth, top + sourceHeight},
             {a.x, a.y, b.x, b.y}, operation);
    return rows;
}

int32_t SetDIBitsToDevice(DeviceContext dc, int32_t x, int32_t y, uint32_t width, uint32_t height, int32_t sourceX,
                          int32_t sourceY, uint32_t firstRow, uint32_t rows, const void* pixels,
                          const BITMAPINFOHEADER* header, uint32_t colorUse)
{
    ContextRecord* context = ContextRecord::Drawable(dc);
    const DibLayout layout(header);
    if (!context || !pixels || !layout.IsGood() || colorUse != DIB_RGB_COLORS ||
        !AreNear({x, y, width, height, sourceX, sourceY}))
        return 0;
    const PixelSize size = {static_cast<int32_t>(width), static_cast<int32_t>(height)};
    // `sourceY` refers to the whole picture, even when `pixels` holds only some of its scan lines;
    // DrawPart makes up for the difference.
    const int32_t top = layout.RunsUpward() ? layout.Size().height - sourceY - size.height : sourceY;
    const DibPart part(layout, pixels, firstRow, rows);
    // Only the corner is converted. The size is already in pixels, so nothing is stretched.
    DrawPart(*context, part, RectAt({sourceX, top}, size), RectAt(context->ToPixels(PixelPoint{x, y}), size), SRCCOPY);
    // The rows that were really there, after DibPart has limited them to the picture.
    return part.block.size.height;
}
