/*
 * Gives tests a bitmap to draw on, reads it back as numbers or text, and offers a table of sample
 * drawings to run on a context. A Canvas owns its context and its bitmap, which stay joined from
 * the constructor on, and Text is built from what Pixels reads. AllDrawings makes its table at the
 * first call and returns the same one afterwards.
 */
#include "Tests/Platform/Gdi/Canvas.h"

#include "Platform/Gdi/Pictures/SystemIcons.h"

#include <random>

Canvas::Canvas(int32_t width, int32_t height, int32_t depth)
    : size{width, height},
      dc(CreateCompatibleDC(nullptr)),
      bitmap(CreateBitmap(width, height, 1, depth, nullptr))
{
    // Drawing reaches the bitmap only once it is selected. It was created without bits, so it is
    // painted white before a test sees it.
    SelectObject(dc, bitmap);
    const PixelRect all = {0, 0, width, height};
    FillRect(dc, &all, GetStockObject(WHITE_BRUSH));
}

Canvas::~Canvas()
{
    // The context goes first, so that the bitmap is no longer selected when it is deleted.
    DeleteDC(dc);
    DeleteObject(bitmap);
}

std::vector<uint32_t> Canvas::Pixels() const
{
    std::vector<uint32_t> pixels(size.width * size.height);
    // The negative height asks for the top row first; a positive one would turn the picture upside
    // down. The 32 bits make each pixel one number, also for a canvas of depth 1.
    BITMAPINFOHEADER header = {.width = size.width, .height = -size.height, .bitsPerPixel = 32};
    GetDIBits(dc, bitmap, 0, size.height, pixels.data(), &header, DIB_RGB_COLORS);
    return pixels;
}

std::string Canvas::Text() const
{
    std::string text;
    int32_t column = 0;
    for (uint32_t pixel : Pixels()) {
        text += pixel == 0 ? '#' : pixel == kWhite ? '.' : '+';
        // The column counts on through all rows: with a width of 4, newlines follow pixels 4, 8
        // and so on.
        if (++column % size.width == 0)
            text += '\n';
    }
    return text;
}

void Canvas::Scatter(uint32_t seed)
{
    std::mt19937 random(seed);
    for (int32_t y = 0; y < size.height; ++y)
        for (int32_t x = 0; x < size.width; ++x)
            SetPixel(dc, x, y, random() & kWhite);
}

const std::vector<Drawing>& AllDrawings()
{
    static const auto withPen = [](int32_t style, int32_t width, const std::function<void(DeviceContext)>& draw) {
        // Captures by value, because the returned function is called long after the arguments are
        // gone. Pen and brush are made anew in each call.
        return [=](DeviceContext dc) {
            const PenHandle pen = CreatePen(style, width, MakeColor(200, 30, 90));
            const BrushHandle brush = CreateSolidBrush(MakeColor(20, 130, 9));
            SaveDC(dc);
            SelectObject(dc, pen);
            SelectObject(dc, brush);
            draw(dc);
            // Brings back the caller's pen and brush, so the two made here are out of use when
            // they are deleted.
            RestoreDC(dc, -1);
            DeleteObject(pen);
            DeleteObject(brush);
        };
    };
    static const auto star = [](DeviceContext dc) {
        const PixelPoint points[] = {{20, 2}, {31, 36}, {2, 14}, {38, 15}, {8, 37}};
        Polygon(dc, points, 5);
    };
    static const auto waves = [](DeviceContext dc) {
        // A start and three points for each of two curves, which meet at 22, 20. The control
        // points at -10 and 60 pull them steeply up and down.
        const PixelPoint points[] = {{1, 20}, {12, -10}, {16, 60}, {22, 20}, {25, 8}, {39, 3}, {36, 38}};
        PolyBezier(dc, points, 7);
    };
    static const auto lines = [](DeviceContext dc) {
        // The points at -30 and 70 lie far outside, so the lines also have to be cut at the edge
        // of a small canvas.
        const PixelPoint points[] = {{-30, 5}, {35, 8}, {30, 36}, {3, 30}, {9, 70}, {12, 3}};
        Polyline(dc, points, 6);
        MoveTo(dc, 3, 3);
        LineTo(dc, 3, 33);
    };
    static const auto ellipse = [](DeviceContext dc) { Ellipse(dc, 3, 5, 36, 29); };
    static const auto box = [](DeviceContext dc) { Rectangle(dc, 4, 3, 37, 35); };
    static const PixelRect room = {3, 4, 38, 36};
    static const std::vector<Drawing> drawings = {
        {"lines", withPen(PS_SOLID, 1, lines)},
        {"dotted lines", withPen(PS_DOT, 1, lines)},
        {"wide lines", withPen(PS_SOLID, 4, lines)},
        {"curves", withPen(PS_SOLID, 1, waves)},
        {"dotted curves", withPen(PS_DOT, 1, waves)},
        {"wide curves", withPen(PS_SOLID, 3, waves)},
        {"polygon", withPen(PS_SOLID, 1, star)},
        {"polygon without outline", withPen(PS_NULL, 1, star)},
        {"ellipse", withPen(PS_SOLID, 1, ellipse)},
        {"dotted ellipse", withPen(PS_DOT, 1, ellipse)},
        {"wide ellipse", withPen(PS_SOLID, 5, ellipse)},
        {"rectangle", withPen(PS_SOLID, 1, box)},
        {"dotted rectangle", withPen(PS_DOT, 1, box)},
        {"inverted rectangle", [](DeviceContext dc) { InvertRect(dc, &room); }},
        {"focus", [](DeviceContext dc) { DrawFocusRect(dc, &room); }},
        {"hatching",
         [](DeviceContext dc) {
             const BrushHandle brush = CreateHatchBrush(HS_BDIAGONAL, MakeColor(9, 99, 199));
             FillRect(dc, &room, brush);
             DeleteObject(brush);
         },
         false},
        {"edge",
         [](DeviceContext dc) {
             PixelRect rect = room;
             DrawEdge(dc, &rect, EDGE_RAISED, BF_RECT | BF_MIDDLE);
         },
         false},
        {"text", [](DeviceContext dc) { TextOutA(dc, 2, 9, "Text", 4); }, false},
        {"icon",
         [](DeviceContext dc) {
             // Made when first drawn and kept from then on, unlike the brushes, which go after
             // each drawing.
             static const IconHandle icon = CreateIconFrom(DrawSystemIcon(IDI_EXCLAMATION));
             DrawIcon(dc, 3, 3, icon);
         },
         false},
        {"picture",
         [](DeviceContext dc) {
             Canvas source(24, 22);
             source.Scatter(3);
             // Stretches 24 by 22 pixels to 36 by 30, then inverts with the same source at its own
             // size on top, so the second step depends on the first.
             StretchBlt(dc, 2, 5, 36, 30, source.dc, 0, 0, 24, 22, SRCCOPY);
             BitBlt(dc, 10, 10, 24, 22, source.dc, 0, 0, SRCINVERT);
         },
         false},
    };
    return drawings;
}
