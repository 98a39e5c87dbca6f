#pragma once

#include "Graphics/PVX.h"
#include "Tests/Graphics/Raster/PngWriter.h"
#include "Tests/Graphics/Raster/TestMemory.h"

#include <string>
#include <utility>
#include <vector>

Fixed ToFixed(double value);
PVXPoint PointAt(double x, double y);
PVXFixedMatrix MatrixOf(double a, double b, double c, double d, double tx, double ty);
PVXFixedMatrix Turned(double degrees, double scale, double tx, double ty);

// An image in the client's memory.
class Pixels {
public:
    Pixels(int16_t width, int16_t height, uint32_t colorSpace = kPVXRGB, int bits = 32, uint8_t background = 255);
    Pixels(const Pixels&) = delete;

    // The bits of a pixel, the first in memory on top.
    uint32_t At(int x, int y) const;
    void Set(int x, int y, uint32_t value);

    std::vector<uint8_t> bytes;
    PVXImageRecord record = {};
};

// A white page with a port on it, drawn on with as few words as possible. At its end every block of its memory must be
// back.
class Page {
public:
    explicit Page(int16_t width = 40, int16_t height = 40, uint32_t colorSpace = kPVXRGB, int bits = 32);
    explicit Page(PVXImageRecord& image); // somebody else's
    ~Page();
    Page(const Page&) = delete;

    operator PVXPort*() const { return port; }

    const Page& M(double x, double y) const;
    const Page& L(double x, double y) const;
    const Page& C(double x1, double y1, double x2, double y2, double x3, double y3) const;
    const Page& Z() const;
    const Page& Rectangle(double x0, double y0, double x1, double y1) const;
    const Page& Ellipse(double x, double y, double radiusX, double radiusY) const;
    const Page& Star(double x, double y, double radius, int corners, int step) const;
    const Page& Color(uint32_t rgb) const; // 0xRRGGBB
    const Page& Opacity(double alpha) const;
    const Page& Width(double width) const;
    const Page& Dashes(const std::vector<double>& lengths, double phase = 0) const;
    const Page& Matrix(const PVXFixedMatrix& matrix) const;

    // 0xRRGGBB of a page of 32 bits; the bits of a pixel on others.
    uint32_t At(int x, int y) const { return pixels.At(x, y); }
    // Text, a line for each row: '.' where the page is as it was, '#' where it is not.
    std::string Painted(const PVXRect16& part) const;
    // Writes the page where pictures go, if they go anywhere.
    void Look(const char* name, int zoom = 1) const;

    TestMemory memory;
    Pixels pixels;
    PVXRasterDevice* device;
    PVXPort* port;
};

// For its time, what is drawn on the page goes to another port.
class Detour {
public:
    Detour(Page& page, PVXPort* port) : page(page), own(std::exchange(page.port, port)) {}
    Detour(const Detour&) = delete;
    ~Detour() { page.port = own; }

private:
    Page& page;
    PVXPort* own;
};
