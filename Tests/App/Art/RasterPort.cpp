#include "Tests/App/Art/RasterPort.h"

#include "App/Art/Paint/ColorValue.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Geometry/Fixed.h"
#include "App/Geometry/IntRect.h"
#include "App/Geometry/Matrix4.h"

#include <cstdlib>

static void* Allocate(uint32_t size, void*)
{
    return std::malloc(size);
}
static void Free(void* block, void*)
{
    std::free(block);
}
static constexpr PVXMemRecord kMemory = {Allocate, Free, nullptr};

static PVXImageRecord RecordOf(const RasterData& pixels)
{
    PVXImageRecord record{};
    record.bounds.x1 = static_cast<int16_t>(pixels.Width());
    record.bounds.y1 = static_cast<int16_t>(pixels.Height());
    record.base = pixels.pixels;
    record.rowBytes = static_cast<uint32_t>(pixels.rowBytes);
    record.colorSpace = static_cast<uint16_t>(pixels.colourMode);
    record.bitsPerPixel = pixels.bitsPerPixel;
    return record;
}

RasterPort::RasterPort(RasterData& pixels) : record(RecordOf(pixels)), device(PVXNewRasterDev(&kMemory, &record, true))
{
    port = PVXNewRasterPort(&kMemory, 0, nullptr, device);
}

RasterPort::~RasterPort()
{
    PVXDeletePort(port);
    PVXDeleteRasterDev(device);
}

int RasterPort::FillPath()
{
    PVXFill(port);
    return 0;
}

int RasterPort::StrokePath()
{
    PVXStroke(port);
    return 0;
}

int RasterPort::DrawImage(const RasterData& image, const PVXFixedMatrix& matrix, int orientation)
{
    const PVXImageRecord source = RecordOf(image);
    const double height = image.Height();
    const PVXFixedMatrix toUnitSquare = {
        FixedFromDouble(1.0 / image.Width()), 0, 0, FixedFromDouble((orientation ? 1 : -1) / height), 0,
        orientation ? 0 : kFixedOne};
    PVXGSave(port);
    PVXConcat(port, &matrix, false);
    PVXImage(port, &source, &toUnitSquare, 0);
    PVXGRestore(port);
    return 0;
}

int RasterPort::FillRect(const IntRect& rect)
{
    const auto point = [](int32_t x, int32_t y) { return PVXPoint{x * kFixedOne, y * kFixedOne}; };
    const PVXPoint corners[] = {point(rect.left, rect.bottom), point(rect.left, rect.top), point(rect.right, rect.top),
                                point(rect.right, rect.bottom)};
    PVXNewPath(port);
    PVXMoveTo(port, &corners[0]);
    for (int i = 1; i < 4; ++i)
        PVXLineTo(port, &corners[i]);
    PVXClosePath(port);
    return FillPath();
}

void RasterPort::SetMatrix(const Matrix4& matrix)
{
    const float* const m = matrix.m;
    const PVXFixedMatrix values = {FixedFromDouble(m[0]), FixedFromDouble(m[1]),  FixedFromDouble(m[4]),
                                   FixedFromDouble(m[5]), FixedFromDouble(m[12]), FixedFromDouble(m[13])};
    PVXSetMatrix(port, &values, false);
}

void RasterPort::SetColor(const ColorValue& color)
{
    const double strength = color.kind == kColorCustom ? color.tint : 1;
    const auto ink = [strength](float value) { return FixedFromDouble(value * strength); };
    if (color.kind == kColorGray || color.kind == kColorNone)
        PVXSetGray(port, color.kind == kColorGray ? ink(color.c) : kFixedOne);
    else
        PVXSetCalCMYKColor(port, ink(color.c), ink(color.m), ink(color.y), ink(color.k));
}

RasterPorts::RasterPorts()
{
    PVXInit();
    NewGfxPortForRaster = [](RasterData& pixels) -> GfxPort* { return new RasterPort(pixels); };
}

RasterPorts::~RasterPorts()
{
    NewGfxPortForRaster = nullptr;
    PVXCleanup();
}
