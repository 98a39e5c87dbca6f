/*
 * Gives the tests an image in memory and a port that draws on it. Page makes a raster device on
 * its Pixels and then a port on that device; its short drawing calls turn doubles into Fixed, pass
 * them to the port and return the page, so a path can be written as one chain. What was painted is
 * read back from the bytes themselves, by At, as text by Painted or as a PNG by Look.
 */
#include "Tests/Graphics/Ports/Page.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

Fixed ToFixed(double value)
{
    return FixedFromDouble(value);
}

PVXPoint PointAt(double x, double y)
{
    return {ToFixed(x), ToFixed(y)};
}

PVXFixedMatrix MatrixOf(double a, double b, double c, double d, double tx, double ty)
{
    return {ToFixed(a), ToFixed(b), ToFixed(c), ToFixed(d), ToFixed(tx), ToFixed(ty)};
}

PVXFixedMatrix Turned(double degrees, double scale, double tx, double ty)
{
    const double angle = degrees * std::numbers::pi / 180;
    const double cosine = std::cos(angle) * scale, sine = std::sin(angle) * scale;
    return MatrixOf(cosine, sine, -sine, cosine, tx, ty);
}

Pixels::Pixels(int16_t width, int16_t height, uint32_t colorSpace, int bits, uint8_t background)
{
    record.bounds = {0, 0, width, height};
    // Rounds up to whole bytes: 10 pixels of 1 bit take (10 + 7) / 8 = 2 bytes.
    record.rowBytes = uint32_t(width * bits + 7) / 8;
    bytes.assign(size_t(record.rowBytes) * size_t(height), background);
    // The record points into `bytes`, which must not be resized from here on.
    record.base = bytes.data();
    record.colorSpace = uint16_t(colorSpace);
    record.bitsPerPixel = int16_t(bits);
}

uint32_t Pixels::At(int x, int y) const
{
    uint32_t value = 0;
    const int bits = record.bitsPerPixel;
    // Collects the pixel bit by bit, so one loop serves all depths. With 4 bits, pixel 1 is made
    // of bits 4 to 7, the lower half of byte 0.
    for (int bit = x * bits; bit < (x + 1) * bits; ++bit)
        value = value << 1 | (record.base[size_t(y) * record.rowBytes + size_t(bit / 8)] >> (7 - bit % 8) & 1);
    // At 32 bits the first byte in memory is dropped, whatever it holds.
    return bits == 32 ? value & 0xFFFFFF : value;
}

void Pixels::Set(int x, int y, uint32_t value)
{
    // The reverse of At: the highest of the `bits` low bits of the value goes first into memory.
    // Neighbours in the same byte keep their bits.
    const int bits = record.bitsPerPixel;
    for (int i = 0; i < bits; ++i) {
        const int bit = x * bits + i, shift = 7 - bit % 8;
        uint8_t& byte = record.base[size_t(y) * record.rowBytes + size_t(bit / 8)];
        byte = uint8_t((byte & ~(1 << shift)) | int(value >> (bits - 1 - i) & 1) << shift);
    }
}

Page::Page(int16_t width, int16_t height, uint32_t colorSpace, int bits) : pixels(width, height, colorSpace, bits)
{
    // EXPECT and not ASSERT, which returns from the function and so cannot be used in a
    // constructor.
    EXPECT_TRUE(PVXInit());
    device = PVXNewRasterDev(memory, &pixels.record, false);
    port = device ? PVXNewRasterPort(memory, 0, nullptr, device) : nullptr;
}

// The page's own pixels are empty here, and At and Painted read only those. A test has to look at
// the image that it passed in, which must outlive the page.
Page::Page(PVXImageRecord& image) : pixels(0, 0)
{
    EXPECT_TRUE(PVXInit());
    device = PVXNewRasterDev(memory, &image, false);
    port = device ? PVXNewRasterPort(memory, 0, nullptr, device) : nullptr;
}

Page::~Page()
{
    // The port goes before the device that it draws on, and the blocks are counted when both are
    // gone.
    if (port) {
        EXPECT_EQ(PVXDeletePort(port), 0u);
    }
    PVXDeleteRasterDev(device);
    EXPECT_EQ(memory.blocks, 0);
    PVXCleanup();
}

const Page& Page::M(double x, double y) const
{
    const PVXPoint point = PointAt(x, y);
    PVXMoveTo(port, &point);
    return *this;
}

const Page& Page::L(double x, double y) const
{
    const PVXPoint point = PointAt(x, y);
    PVXLineTo(port, &point);
    return *this;
}

const Page& Page::C(double x1, double y1, double x2, double y2, double x3, double y3) const
{
    const PVXPoint p1 = PointAt(x1, y1), p2 = PointAt(x2, y2), p3 = PointAt(x3, y3);
    PVXCurveTo(port, &p1, &p2, &p3);
    return *this;
}

const Page& Page::Z() const
{
    PVXClosePath(port);
    return *this;
}

const Page& Page::Rectangle(double x0, double y0, double x1, double y1) const
{
    return M(x0, y0).L(x1, y0).L(x1, y1).L(x0, y1).Z();
}

const Page& Page::Ellipse(double x, double y, double radiusX, double radiusY) const
{
    // How far a control point lies from its end of a quarter, as a share of the radius. It is
    // close to 4/3 * (sqrt(2) - 1), with which the curve meets the true arc in its middle.
    constexpr double kPull = 0.5523;
    const double px = radiusX * kPull, py = radiusY * kPull;
    return M(x + radiusX, y)
        .C(x + radiusX, y + py, x + px, y + radiusY, x, y + radiusY)
        .C(x - px, y + radiusY, x - radiusX, y + py, x - radiusX, y)
        .C(x - radiusX, y - py, x - px, y - radiusY, x, y - radiusY)
        .C(x + px, y - radiusY, x + radiusX, y - py, x + radiusX, y)
        .Z();
}

const Page& Page::Star(double x, double y, double radius, int corners, int step) const
{
    for (int i = 0; i < corners; ++i) {
        // Starts straight above the centre, as y grows downwards, and goes on by `step` corners at
        // a time. With 5 corners and a step of 2 the order is 0, 2, 4, 1, 3, whose lines cross
        // each other.
        const double angle = 2 * std::numbers::pi * i * step / corners - std::numbers::pi / 2;
        const double cornerX = x + std::cos(angle) * radius, cornerY = y + std::sin(angle) * radius;
        i == 0 ? M(cornerX, cornerY) : L(cornerX, cornerY);
    }
    return Z();
}

const Page& Page::Color(uint32_t rgb) const
{
    const auto component = [&](int shift) { return ToFixed((rgb >> shift & 0xFF) / 255.0); };
    PVXSetRGBColor(port, component(16), component(8), component(0));
    return *this;
}

const Page& Page::Opacity(double alpha) const
{
    const Fixed value = ToFixed(alpha);
    PVXSetOpacity(port, &value);
    return *this;
}

const Page& Page::Width(double width) const
{
    PVXSetLineWidth(port, ToFixed(width));
    return *this;
}

const Page& Page::Dashes(const std::vector<double>& lengths, double phase) const
{
    std::vector<Fixed> values;
    for (const double length : lengths)
        values.push_back(ToFixed(length));
    PVXSetLineDash(port, ToFixed(phase), int32_t(values.size()), values.data());
    return *this;
}

const Page& Page::Matrix(const PVXFixedMatrix& matrix) const
{
    PVXSetMatrix(port, &matrix, false);
    return *this;
}

std::string Page::Painted(const PVXRect16& part) const
{
    // A pixel with all its bits set: 1 at 1 bit, 255 at 8. From 24 bits on it is 0xFFFFFF, as At
    // gives no more than that, and a shift by 32 would be undefined.
    const uint32_t white = pixels.record.bitsPerPixel >= 24 ? 0xFFFFFF : (1u << pixels.record.bitsPerPixel) - 1;
    std::string text;
    for (int y = part.y0; y < part.y1; ++y, text += '\n')
        for (int x = part.x0; x < part.x1; ++x)
            text += At(x, y) == white ? '.' : '#';
    return text;
}

void Page::Look(const char* name, int zoom) const
{
    const std::string file = PictureFile(name);
    if (file.empty())
        return;
    PngImage picture(pixels.record.bounds.Width(), pixels.record.bounds.Height());
    // Shallower pixels are stretched to a gray of 8 bits: at 2 bits, 2 becomes 2 * 255 / 3 = 170,
    // which is 0xAAAAAA.
    const bool isDirect = pixels.record.bitsPerPixel >= 24;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x)
            picture.At(x, y) =
                isDirect ? At(x, y) : 0x010101 * (At(x, y) * 255 / ((1u << pixels.record.bitsPerPixel) - 1));
    EXPECT_TRUE(WritePng(file, picture, zoom));
}
