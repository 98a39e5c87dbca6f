/*
 * Draws a few system icons with ordinary GDI calls on a sheet eight times as large as the icon,
 * then averages it down to 32 by 32 pixels with smooth edges. DrawSystemIcon makes a Sheet, DrawOn
 * puts the shapes for the number on it from back to front, and Reduced turns the finished sheet
 * into an IconPicture. What still has the colour kNothing becomes transparent. The sheet owns its
 * context and GDI objects for the length of that one call.
 */
#include "Platform/Gdi/Pictures/SystemIcons.h"

#include "Platform/Gdi/Gdi.h"
#include "Platform/Gdi/Pictures/SmoothPicture.h"

#include <iterator>

namespace {

constexpr int32_t kSide = 32;
constexpr int32_t kDetail = 8; // drawn that much larger, and smooth by being made smaller
constexpr int32_t kLargeSide = kSide * kDetail;
constexpr GdiColor kNothing = MakeColor(255, 0, 255); // where the icon lets through
constexpr GdiColor kWhite = MakeColor(255, 255, 255);

// A large picture to draw an icon on.
class Sheet {
public:
    Sheet() : dc(CreateCompatibleDC(nullptr))
    {
        // The negative height puts the top row first in memory, so that Reduced can find row y at
        // y * kLargeSide.
        const BITMAPINFOHEADER header = {.width = kLargeSide, .height = -kLargeSide, .bitsPerPixel = 32};
        void* memory = nullptr;
        bitmap = CreateDIBSection(dc, &header, &memory);
        pixels = static_cast<const uint32_t*>(memory);
        SelectObject(dc, bitmap);
        SetBkMode(dc, TRANSPARENT);
        UseColor(kNothing);
        FillRect(dc, &kWhole, brush);
    }
    ~Sheet()
    {
        // The context goes first, because a bitmap, brush, pen or font should not be deleted while
        // it is selected.
        DeleteDC(dc);
        for (GdiHandle object : {bitmap, brush, pen, font})
            DeleteObject(object);
    }

    void Disc(GdiColor color)
    {
        UseColor(color);
        Ellipse(dc, kDetail, kDetail, kLargeSide - kDetail, kLargeSide - kDetail);
    }
    void Triangle(GdiColor color)
    {
        // The pen is 40 sheet pixels wide, so the outline reaches 2.5 icon pixels past the sides:
        // the lower edge at 27 ends at 29.5, still inside the 32.
        UseColor(color, 5 * kDetail);
        const PixelPoint corners[] = {
            {16 * kDetail, 5 * kDetail}, {28 * kDetail, 27 * kDetail}, {4 * kDetail, 27 * kDetail}};
        Polygon(dc, corners, std::size(corners));
    }
    void Box(PixelRect rect, GdiColor color)
    {
        UseColor(color);
        rect = {rect.left * kDetail, rect.top * kDetail, rect.right * kDetail, rect.bottom * kDetail};
        FillRect(dc, &rect, brush);
    }
    void Sign(const char* sign, GdiColor color, int32_t lower)
    {
        font = CreateFontA(-23 * kDetail, FW_BOLD, "DejaVu Sans");
        SelectObject(dc, font);
        SetTextColor(dc, color);
        PixelRect rect = kWhole.Moved({0, lower * kDetail});
        DrawTextA(dc, sign, -1, &rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
    }

    IconPicture Reduced() const
    {
        return SmoothPicture({kSide, kSide}, {}, [this](double x, double y) {
            // The point (15.5, 2.25) reads column 124 of row 18, at index 18 * 256 + 124 = 4732.
            // kNothing has equal red and blue, so it compares rightly although a GdiColor and a
            // pixel hold these in opposite order.
            const uint32_t pixel = pixels[int32_t(y * kDetail) * kLargeSide + int32_t(x * kDetail)];
            return pixel == kNothing ? 0 : 0xFF000000 | pixel;
        });
    }

private:
    static constexpr PixelRect kWhole = {0, 0, kLargeSide, kLargeSide};

    void UseColor(GdiColor color, int32_t penWidth = 0)
    {
        const BrushHandle newBrush = CreateSolidBrush(color);
        const PenHandle newPen = CreatePen(penWidth > 0 ? PS_SOLID : PS_NULL, penWidth, color);
        // The new objects are selected before the old ones are deleted, which by then are free of
        // the context.
        SelectObject(dc, newBrush);
        SelectObject(dc, newPen);
        DeleteObject(brush);
        DeleteObject(pen);
        brush = newBrush;
        pen = newPen;
    }

    DeviceContext dc;
    BitmapHandle bitmap = nullptr;
    const uint32_t* pixels = nullptr;
    BrushHandle brush = nullptr;
    PenHandle pen = nullptr;
    FontHandle font = nullptr;
};

bool DrawOn(Sheet& sheet, int number)
{
    constexpr GdiColor kBlue = MakeColor(44, 107, 189), kYellow = MakeColor(250, 200, 40);
    switch (number) {
    case IDI_APPLICATION:
        sheet.Box({2, 4, 30, 28}, MakeColor(90, 90, 90));
        sheet.Box({3, 11, 29, 27}, kWhite);
        sheet.Box({3, 5, 29, 11}, kBlue);
        return true;
    case IDI_EXCLAMATION:
        sheet.Triangle(kYellow);
        sheet.Sign("!", 0, 2);
        return true;
    case IDI_ASTERISK:
        sheet.Disc(kBlue);
        sheet.Sign("i", kWhite, 0);
        return true;
    default:
        return false;
    }
}

} // namespace

IconPicture DrawSystemIcon(int number)
{
    Sheet sheet;
    return DrawOn(sheet, number) ? sheet.Reduced() : IconPicture();
}
