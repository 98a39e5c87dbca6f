/*
 * Draws lines, frames, filled shapes, handles and bitmaps in the context that the current phase
 * supplies. The setters keep colour, pattern, width and mode in the port, and MakePenAndBrush
 * turns them into one pen and one brush and selects these into the context. Shapes use what is
 * selected there, or a Substitute where an outline or a filling is unwanted. To take effect in a
 * phase, a setter has to be called inside it, before the shapes.
 */
#include "App/Framework/Drawing/DrawingPort.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Drawing/Bitmaps.h"
#include "App/Framework/Drawing/MarkColor.h"
#include "App/Framework/Drawing/OwnedGdiObject.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Geometry/Point2D.h"
#include "App/Geometry/Saturate.h"
#include "Platform/Gdi/Gdi.h"
#include "Resources/ResourceIds.h"

#include <utility>
#include <vector>

namespace {

constexpr GdiColor kBlack = 0;
constexpr int32_t kHandleRadius = 7; // of its icon
constexpr int32_t kMarkRadius = 2;   // of crosses and dots

// A stock object in place of the context's own, for as long as it exists.
class Substitute {
public:
    Substitute(DeviceContext dc, int32_t stockObject) : dc(dc), before(SelectObject(dc, GetStockObject(stockObject))) {}
    ~Substitute() { SelectObject(dc, before); }

private:
    DeviceContext dc;
    GdiHandle before;
};

GdiColor ColorOfPattern(const RgbaColor& color, int pattern)
{
    // Mixes the colour towards white: each channel keeps the given part and gets an offset. With
    // kPenGray 0 becomes 125, 200 becomes 225 and 255 becomes 252, so the result stays within a
    // byte.
    const auto lightened = [&color](double part, double offset) {
        const auto channel = [=](uint8_t value) { return static_cast<uint32_t>(value * part + offset); };
        return MakeColor(channel(color.r), channel(color.g), channel(color.b));
    };
    switch (pattern) {
    case kPenWhite:
        return lightened(0, 255);
    case kPenGray:
        return lightened(0.5, 125);
    case kPenLightGray:
        return lightened(0.25, 187.5);
    case kPenDarkGray:
        return lightened(0.75, 62.5);
    default:
        return ToGdiColor(color);
    }
}

// For R2_NOTXORPEN, which flips the bits that the color lacks. In a map of one bit any color but black would be dots.
GdiColor InvertingColor(DeviceContext dc)
{
    return GetDeviceCaps(dc, BITSPIXEL) == 1 ? kBlack : kMarkColor;
}

std::vector<PixelPoint> ToPixelPoints(const IntPoint* points, int count)
{
    std::vector<PixelPoint> converted;
    // One more than the points need, for the one with which FramePolygon closes its outline.
    converted.reserve(std::max(count, 0) + 1);
    for (int i = 0; i < count; ++i)
        converted.push_back(ToPixelPoint(points[i]));
    return converted;
}

// What is left of the dot in which a line begins. Then the context is where the next dot does.
void DrawFirstDot(DeviceContext dc, PixelPoint from, PixelPoint to)
{
    constexpr int32_t kLength = 3; // of a pen's dots and of their gaps, in pixels
    const bool isUpright = from.x == to.x;
    int32_t& place = isUpright ? from.y : from.x;
    const int64_t end = isUpright ? to.y : to.x;
    const auto goOn = [&](int32_t pixels) { place = static_cast<int32_t>(std::min(int64_t{place} + pixels, end)); };

    // Where the line starts within a dot and its gap, 0 to 5, for negative coordinates too. From
    // 1, the line is drawn on to 3 and the gap leads to 6; from 4 nothing is drawn and the move
    // goes to 6. On a short line goOn stops at the end.
    const int32_t passed = (place % (2 * kLength) + 2 * kLength) % (2 * kLength);
    goOn(std::max(kLength - passed, 0));
    LineTo(dc, from.x, from.y);
    goOn(std::min(2 * kLength - passed, kLength));
    MoveTo(dc, from.x, from.y);
}

} // namespace

void DrawingPort::SetColor(const RgbaColor& newColor)
{
    color = newColor;
    if (state.currentDC)
        SetTextColor(state.currentDC, ToGdiColor(color));
    MakePenAndBrush();
}

void DrawingPort::SetDrawMode(int mode)
{
    // Set on each call, since the mode belongs to the context and not to the port. Pen and brush
    // are remade only if the port's mode has changed.
    SetROP2(Canvas(), mode == kPenInverts ? R2_NOTXORPEN : R2_COPYPEN);
    if (std::exchange(penMode, mode) != mode)
        MakePenAndBrush();
}

void DrawingPort::SetPenPattern(int pattern)
{
    penPattern = pattern;
    MakePenAndBrush();
}

void DrawingPort::SetPenWidth(int width)
{
    penWidth = width;
    MakePenAndBrush();
}

void DrawingPort::MakePenAndBrush()
{
    // The inverting shade ignores colour and pattern, so that drawing the same shape twice brings
    // back what was there.
    const GdiColor shade = penMode == kPenInverts ? InvertingColor(state.currentDC) : ColorOfPattern(color, penPattern);
    // The former pen and brush are held until the method returns, when the new ones have replaced
    // them in the context. GDI does not let them be deleted while they are selected.
    const OwnedGdiObject penBefore(std::exchange(pen, CreatePen(IsPenDotted() ? PS_DOT : PS_SOLID, penWidth, shade)));
    const OwnedGdiObject brushBefore(std::exchange(
        brush, penPattern == kPenHatched ? CreateHatchBrush(HS_BDIAGONAL, shade) : CreateSolidBrush(shade)));
    if (state.currentDC) {
        SelectObject(state.currentDC, pen);
        SelectObject(state.currentDC, brush);
        SetBkMode(state.currentDC, TRANSPARENT); // what lies under dots shows between them
    }
}

void DrawingPort::Flush()
{
    if (state.currentDC)
        EraseRect(portRect);
}

void DrawingPort::DrawHandle(int32_t x, int32_t y, int selected, int locked, int corner)
{
    // The icons are numbered with selected as 1, corner as 2 and locked as 4: a selected, locked
    // handle that is no corner is the first plus 5.
    const int icon = kIconFirstHandle + (selected ? 1 : 0) + (corner ? 2 : 0) + (locked ? 4 : 0);
    DrawIcon(Canvas(), x - kHandleRadius, y - kHandleRadius, LoadIconA(application->resourceModule, icon));
}

void DrawingPort::DrawCross(int32_t x, int32_t y)
{
    const DeviceContext dc = Canvas();
    // From -2 to 2, which makes two diagonals of five pixels that share the middle one.
    for (int32_t step = -kMarkRadius; step <= kMarkRadius; ++step) {
        SetPixel(dc, x + step, y + step, kBlack);
        SetPixel(dc, x + step, y - step, kBlack);
    }
}

void DrawingPort::DrawLineWithDot(int32_t x1, int32_t y1, int32_t x2, int32_t y2)
{
    const DeviceContext dc = Canvas();
    const Substitute blackPen(dc, BLACK_PEN);
    DrawLine(x1, y1, x2, y2);
    // Five pixels square around the end of the line. The bars, 3 by 5 and 5 by 3, cover it but for
    // its four corners, which makes the dot look round.
    const PixelRect square = RectAt({x2, y2}, {1, 1}).Inset(-kMarkRadius, -kMarkRadius);
    for (const PixelRect& bar : {square.Inset(1, 0), square.Inset(0, 1)})
        FillRect(dc, &bar, GetStockObject(BLACK_BRUSH));
}

// Shapes that meet draw their common edge there and back, or only parts of it. The dots of all have to lie on each
// other, so level and upright lines have them in fixed places.
void DrawingPort::DrawLine(int32_t x1, int32_t y1, int32_t x2, int32_t y2)
{
    const DeviceContext dc = Canvas();
    // Both directions have to begin at the same end: the one with the smaller y, or with the
    // smaller x if the line is level.
    if (IsPenDotted() && std::pair(y2, x2) < std::pair(y1, x1)) {
        std::swap(x1, x2);
        std::swap(y1, y2);
    }
    MoveTo(dc, x1, y1);
    if (IsPenDotted() && (x1 == x2 || y1 == y2))
        DrawFirstDot(dc, {x1, y1}, {x2, y2});
    LineTo(dc, x2, y2);
}

void DrawingPort::FrameRect(const IntRect& rect)
{
    const Substitute hollow(Canvas(), HOLLOW_BRUSH);
    Rectangle(state.currentDC, rect.left, rect.top, rect.right, rect.bottom);
}

void DrawingPort::InvertFrame(const IntRect& rect)
{
    // Calling this again with the same rectangle removes the frame. It leaves the port painting
    // with a solid pen, whatever was set before.
    const ScreenDrawing drawing(*this);
    SetDrawMode(kPenInverts);
    SetPenPattern(kPenGray);
    FrameRect(rect);
    SetDrawMode(kPenPaints);
    SetPenPattern(kPenSolid);
}

void DrawingPort::PaintRect(const IntRect& rect)
{
    const Substitute noOutline(Canvas(), NULL_PEN);
    // Without a pen GDI fills one pixel less at the right and bottom, hence the 1: a rectangle
    // from 0 to 10 gets pixels 0 to 9. Adding in floating point and saturating keeps the largest
    // int from overflowing.
    Rectangle(state.currentDC, rect.left, rect.top, SaturatingInt(rect.right + 1.0), SaturatingInt(rect.bottom + 1.0));
}

void DrawingPort::EraseRect(const IntRect& rect)
{
    WindowClass windowClass;
    GetClassInfoA(ClassNameOf(Handle()).c_str(), &windowClass);
    const PixelRect area = ToPixelRect(rect);
    FillRect(Canvas(), &area, windowClass.background ? windowClass.background : GetStockObject(WHITE_BRUSH));
}

void DrawingPort::FramePolygon(const IntPoint* points, int count)
{
    std::vector<PixelPoint> outline = ToPixelPoints(points, count);
    // Polyline does not close a shape by itself, so the first point is repeated unless the caller
    // has already done so.
    if (!outline.empty() && outline.back() != outline.front())
        outline.push_back(outline.front());
    Polyline(Canvas(), outline.data(), static_cast<int32_t>(outline.size()));
}

void DrawingPort::PaintPolygon(const IntPoint* points, int count)
{
    const Substitute noOutline(Canvas(), NULL_PEN);
    Polygon(state.currentDC, ToPixelPoints(points, count).data(), count);
}

void DrawingPort::DrawBezier(const Point2D& p0, const Point2D& p1, const Point2D& p2, const Point2D& p3)
{
    const auto pixel = [](const Point2D& p) { return PixelPoint{SaturatingInt(p.x), SaturatingInt(p.y)}; };
    const PixelPoint points[] = {pixel(p0), pixel(p1), pixel(p2), pixel(p3)};
    PolyBezier(Canvas(), points, std::size(points));
}

void DrawingPort::FrameOval(const IntRect& rect)
{
    const Substitute hollow(Canvas(), HOLLOW_BRUSH);
    Ellipse(state.currentDC, rect.left, rect.top, rect.right, rect.bottom);
}

void DrawingPort::PaintOval(const IntRect& rect)
{
    const Substitute noOutline(Canvas(), NULL_PEN);
    Ellipse(state.currentDC, rect.left, rect.top, SaturatingInt(rect.right + 1.0), SaturatingInt(rect.bottom + 1.0));
}

void DrawingPort::DrawBitmap(int id, int32_t x, int32_t y)
{
    DrawBitmapResource(Canvas(), id, x, y);
}

void DrawingPort::DrawMaskedBitmap(int imageId, int maskId, int32_t x, int32_t y, int useMask)
{
    ::DrawMaskedBitmap(Canvas(), imageId, maskId, x, y, useMask);
}

void DrawingPort::DrawMaskedBitmapCentred(int imageId, int maskId, const IntRect& rect, int useMask)
{
    const PixelSize size = BitmapResourceSize(imageId);
    // A bitmap 40 wide in a rectangle 100 wide starts 30 in; a wider one sticks out on both sides
    // alike.
    DrawMaskedBitmap(imageId, maskId, rect.left + (WidthOf(rect) - size.width) / 2,
                     rect.top + (HeightOf(rect) - size.height) / 2, useMask);
}
