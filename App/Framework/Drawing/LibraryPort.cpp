/*
 * Paints artwork through the graphics library into a window, a bitmap, a raster or the cell of a
 * pattern. One of the Open methods makes the port, and Close, which the destructor calls, takes
 * everything down again. The painting methods turn the program's rectangles, matrices, colours and
 * pictures into the library's values and records and then call it. A pattern is painted by drawing
 * its artwork on a second LibraryPort, which may in turn need further ones.
 */
#include "App/Framework/Drawing/LibraryPort.h"

#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paint/ColorValue.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Art/Picture/ColorCube.h"
#include "App/Art/Picture/PixelMap.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Art/Picture/ReducedPictures.h"
#include "App/Art/Text/TextFont.h"
#include "App/Framework/Drawing/GraphicsLibrary.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/ScrollDocWindow.h"
#include "App/Geometry/Fixed.h"
#include "App/Geometry/Matrix4.h"
#include "Platform/User/Input/MessageLoop.h"

#include <cmath>
#include <utility>

namespace {

constexpr uint32_t kColoredPattern = 17; // no kPVXPatternUncolored

// A view is drawn on wherever its drawing port draws at the moment.
void QueryWindowPort(uint32_t release, void* window, void** context)
{
    // The context is the drawing port's own, so nothing is given back here.
    if (release)
        return;
    *context = FromParam<void*>(SendMessageA(static_cast<WindowHandle>(window), kMsgGetDrawingDC, 0, 0));
    if (!*context)
        MessageBeep0();
}

PVXImageRecord RecordOf(const RasterData& pixels)
{
    const auto whole = [](float value) { return static_cast<int16_t>(SaturatingInt(value)); };
    PVXImageRecord record{};
    record.bounds.x0 = whole(pixels.bounds.x0);
    record.bounds.y0 = whole(pixels.bounds.y0);
    record.bounds.x1 = whole(pixels.bounds.x1);
    record.bounds.y1 = whole(pixels.bounds.y1);
    record.base = pixels.pixels;
    record.rowBytes = static_cast<uint32_t>(pixels.rowBytes);
    record.colorSpace = static_cast<uint16_t>(pixels.colourMode);
    record.bitsPerPixel = pixels.bitsPerPixel;
    return record;
}

// `square` places the unit square. In floats, since 16.16 has too few digits for the part of that square which one
// pixel of a large picture is.
PVXFloatMatrix MatrixOfPixels(const RasterData& image, const PVXFixedMatrix& square, bool firstRowOnTop)
{
    // A picture of 200 by 100 pixels in a square of 72 by 36 gets steps of 0.36. With its first
    // row on top, the vertical step is -0.36 and the origin moves up by 36, so row 0 begins at the
    // upper edge and row 100 would begin at the lower.
    const double columns = image.Width(), rows = firstRowOnTop ? -image.Height() : image.Height();
    const double up = firstRowOnTop; // how much of the square lies before the first row
    const auto real = [](double fixed) { return static_cast<float>(fixed / kFixedOne); };
    return {real(square.a / columns), real(square.b / columns),        real(square.c / rows),
            real(square.d / rows),    real(square.tx + up * square.c), real(square.ty + up * square.d)};
}

// In pixels, of what the matrix makes of the unit square.
Point2D SidesOnDevice(PVXPort* port, const PVXFixedMatrix& square)
{
    const auto map = [&](Fixed x, Fixed y) {
        PVXPoint point = {SaturateToFixed(int64_t{square.tx} + x), SaturateToFixed(int64_t{square.ty} + y)};
        PVXMapPoint(port, &point);
        return point;
    };
    const PVXPoint corner = map(0, 0);
    const auto distance = [&corner](const PVXPoint& end) {
        return static_cast<float>(
            std::hypot(FixedToDouble(end.x) - FixedToDouble(corner.x), FixedToDouble(end.y) - FixedToDouble(corner.y)));
    };
    // Lengths and not widths, so that a turned picture is measured correctly: a side that goes 30
    // across and 40 up on the device is 50 long.
    return {distance(map(square.a, square.b)), distance(map(square.c, square.d))};
}

PVXPoint PointAt(int32_t x, int32_t y)
{
    return {FixedFromDouble(x), FixedFromDouble(y)};
}

// `inset` is in units of 16.16.
void AddRect(PVXPort* port, const IntRect& rect, Fixed inset = 0)
{
    const PVXPoint low = PointAt(rect.left, rect.top), high = PointAt(rect.right, rect.bottom);
    const auto inner = [](Fixed edge, Fixed by) { return SaturatingInt(static_cast<double>(edge) + by); };
    const Fixed left = inner(low.x, inset), top = inner(low.y, inset);
    const Fixed right = inner(high.x, -inset), bottom = inner(high.y, -inset);
    const PVXPoint start = {left, bottom};
    // Starts no new path, so that FillAndOutline can put two rectangles into one.
    PVXMoveTo(port, &start);
    for (const PVXPoint& corner : {PVXPoint{left, top}, PVXPoint{right, top}, PVXPoint{right, bottom}})
        PVXLineTo(port, &corner);
    PVXClosePath(port);
}

} // namespace

LibraryPort::~LibraryPort()
{
    Close();
}

bool LibraryPort::OpenBitmapPort(PixelMap& map)
{
    // Noted before BeginDraw, so that Close calls EndDraw even if no port comes about.
    bitmap = &map;
    if (void* const context = map.BeginDraw())
        port = PVXNewBitmapPort(&graphicsMemory, context);
    return port;
}

bool LibraryPort::OpenWindowPort(WindowHandle window)
{
    port = PVXNewWindowPort(&graphicsMemory, window, nullptr);
    // Windows of the view class are asked for their current context; others keep the library's own
    // way of getting one.
    if (port && IsOfClass(window, kViewClassName))
        PVXSetWinDCProc(port, QueryWindowPort, window);
    return port;
}

bool LibraryPort::OpenHiResMemoryPort(RasterData& pixels)
{
    static constexpr Fixed kWhiteAndBlack[] = {kFixedOne, 0}; // a gray device heeds no table of colours
    // The record is a member because the device gets its address; a local one would be gone when
    // this method returns.
    rasterRecord = RecordOf(pixels);
    if (pixels.bitsPerPixel == 1) {
        // One bit is taken as gray whatever the picture's colour mode, with decode values that run
        // from 1 down to 0, so that a set bit is black.
        rasterRecord.colorSpace = kPVXGray;
        rasterRecord.decode = kWhiteAndBlack;
    } else if (pixels.bitsPerPixel == 8 && pixels.colourMode == kRasterRGB) {
        rasterRecord.colorCount = std::tuple_size_v<ColorCube>;
        rasterRecord.colorTable = reinterpret_cast<const uint8_t*>(kColorCube.data());
    }
    rasterDevice = PVXNewRasterDev(&graphicsMemory, &rasterRecord, true);
    if (rasterDevice)
        port = PVXNewRasterPort(&graphicsMemory, 0, nullptr, rasterDevice);
    return port;
}

void LibraryPort::Close()
{
    // The port goes before the device and the bitmap it paints on. Each member is cleared on the
    // way, so a second Close does nothing.
    if (port)
        PVXDeletePort(std::exchange(port, nullptr));
    if (rasterDevice)
        PVXDeleteRasterDev(std::exchange(rasterDevice, nullptr));
    if (bitmap)
        std::exchange(bitmap, nullptr)->EndDraw();
}

int LibraryPort::FillPath()
{
    PVXFill(port);
    return 0;
}

int LibraryPort::StrokePath()
{
    PVXStroke(port);
    return 0;
}

int LibraryPort::DrawImage(const RasterData& image, const PVXFixedMatrix& matrix, int orientation)
{
    // An empty picture would make MatrixOfPixels divide by zero.
    if (image.Width() <= 0 || image.Height() <= 0)
        return 0;
    // With paintedPictures set, another version, chosen by the size on the device, may take the
    // picture's place. The matrix is made from the sizes of the one shown, so either fills the
    // same square.
    const RasterData& shown = paintedPictures ? paintedPictures->Get(image, SidesOnDevice(port, matrix)) : image;
    const PVXImageRecord record = RecordOf(shown);
    const PVXFloatMatrix pixelsToPage = MatrixOfPixels(shown, matrix, orientation == 0);
    constexpr PVXFixedMatrix kIdentity = {kFixedOne, 0, 0, kFixedOne, 0, 0};
    PVXGSave(port);
    PVXConcat(port, &pixelsToPage, true);
    PVXImage(port, &record, &kIdentity, image.colourMode == kRasterCMYK ? uint32_t{kPVXImageCalibrated} : 0);
    PVXGRestore(port);
    return 0;
}

void LibraryPort::SetRectPath(const IntRect& rect)
{
    PVXNewPath(port);
    AddRect(port, rect);
}

int LibraryPort::FillAndOutline(const IntRect& path, const IntRect& outline)
{
    SetRectPath(path);
    AddRect(port, outline);
    PVXFill(port);

    // Gray 0 is black, and it stays the port's colour afterwards.
    PVXSetGray(port, 0);
    PVXNewPath(port);
    // One unit of 16.16 is 1/65536, which puts the outline's path just inside the edge rather than
    // on it.
    AddRect(port, outline, 1);
    PVXStroke(port);
    return 0;
}

int LibraryPort::FillRect(const IntRect& rect)
{
    SetRectPath(rect);
    PVXFill(port);
    return 0;
}

int LibraryPort::StrokeDiagonal(const IntRect& rect)
{
    const PVXPoint from = PointAt(rect.left, rect.bottom), to = PointAt(rect.right, rect.top);
    // The clip keeps the ends of a wide line within the rectangle, and saving the state confines
    // the clip to this call.
    PVXGSave(port);
    ClipRect(rect);
    PVXNewPath(port);
    PVXMoveTo(port, &from);
    PVXLineTo(port, &to);
    PVXStroke(port);
    PVXGRestore(port);
    return 0;
}

void LibraryPort::SetMatrix(const Matrix4& matrix)
{
    const auto at = [&matrix](int index) { return FixedFromDouble(matrix.m[index]); };
    // Only the plane's part of the 4 by 4 matrix is used: elements 0, 1, 4 and 5 scale and turn,
    // 12 and 13 move.
    const PVXFixedMatrix values = {at(0), at(1), at(4), at(5), at(12), at(13)};
    PVXSetMatrix(port, &values, false);
}

void LibraryPort::ClipRect(const IntRect& rect)
{
    SetRectPath(rect);
    PVXClip(port);
}

void LibraryPort::SetColor(const ColorValue& color)
{
    // Only custom colours are thinned by their tint: an ink of 0.8 at a tint of 0.5 becomes 0.4.
    const double strength = color.kind == kColorCustom ? color.tint : 1;
    const auto ink = [strength](float value) { return FixedFromDouble(value * strength); };
    // A gray has its value in the field that otherwise holds the first ink. A kind not named here
    // leaves the port's colour alone.
    if (color.kind == kColorProcess || color.kind == kColorCustom)
        PVXSetCalCMYKColor(port, ink(color.c), ink(color.m), ink(color.y), ink(color.k));
    else if (color.kind == kColorGray)
        PVXSetGray(port, ink(color.c));
    else if (color.kind == kColorNone)
        PVXSetGray(port, kFixedOne);
}

// The colour under the pattern stands for one that cannot be drawn.
void LibraryPort::SetPattern(const ColorValue& color, PaintAttributeTable& table)
{
    SetColor(color);
    const Pattern& pattern = *color.pattern;
    const Rect2D& tile = pattern.tileBounds;
    const PVXRect bounds = {FixedFromDouble(tile.x0), FixedFromDouble(tile.y0), FixedFromDouble(tile.x1),
                            FixedFromDouble(tile.y1)};
    const PVXPoint step = {SaturateToFixed(int64_t{bounds.x1} - bounds.x0),
                           SaturateToFixed(int64_t{bounds.y1} - bounds.y0)};
    // An empty or reversed tile leaves the port with what SetColor did above.
    if (step.x <= 0 || step.y <= 0)
        return;
    LibraryPort cell;
    cell.port = PVXNewPatternPort(&graphicsMemory, &bounds, &step, kColoredPattern);
    if (DrawCell(cell, pattern, table))
        PVXSetPattern(port, cell.port, &kIdentityFixedMatrix, false);
}

bool LibraryPort::DrawCell(LibraryPort& cell, const Pattern& pattern, PaintAttributeTable& table) const
{
    if (!cell.port || !pattern.artwork || IsWithinCellOf(pattern))
        return false;
    // Set before the artwork is drawn, since that may call SetPattern on the cell. If two patterns
    // are painted with each other, the first is met again inside the second, is found through
    // outer, and gets no further cell; otherwise this would never end.
    cell.cellOf = &pattern;
    cell.outer = this;
    DrawMode mode = kDrawPaint;
    pattern.artwork->DrawToPort(cell, table, mode, nullptr);
    return !PVXGetError(cell.port);
}

// A damaged pattern may be painted with itself.
bool LibraryPort::IsWithinCellOf(const Pattern& pattern) const
{
    return cellOf == &pattern || (outer && outer->IsWithinCellOf(pattern));
}

void LibraryPort::ShowText(const TextFont& font, float x, float y, const Matrix4& matrix, int character)
{
    uint8_t bytes[3];
    const int32_t length = PackCharCode(static_cast<uint16_t>(character), bytes);
    const double size = font.GetSize();

    PVXShowRecord record{};
    record.font = font.GetFont();
    record.encoding = font.GetEncoding();
    record.fontServer = SBGetPVXFontServer();
    record.glyphs = bytes;
    record.byteLength = static_cast<uint32_t>(length);
    // Size 12 with an identity matrix gives 12, 0, 0 and 12; the two entries off the diagonal also
    // change their sign.
    record.fontMatrix[0] = FixedFromDouble(matrix.m[0] * size);
    record.fontMatrix[1] = FixedFromDouble(matrix.m[1] * -size);
    record.fontMatrix[2] = FixedFromDouble(matrix.m[4] * -size);
    record.fontMatrix[3] = FixedFromDouble(matrix.m[5] * size);
    // The flag needs both conditions, since a font that takes two bytes may still get a code that
    // packs into another length.
    record.flags = kPVXShowAbsolute | (font.TakesTwoBytes() && length == 2 ? uint32_t{kPVXShowTwoByteCodes} : 0);
    record.origin = {FixedFromDouble(x), FixedFromDouble(y)};
    PVXShow(port, &record, kPVXShowFill);
}
