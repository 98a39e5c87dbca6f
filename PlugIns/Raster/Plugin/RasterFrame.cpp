#include "PlugIns/Raster/Plugin/RasterFrame.h"

#include "PlugIns/Raster/Library/Core/Numbers.h"

#include <cmath>

constexpr int16_t kQuickFilter = 2; // one sample row for each row of pixels
constexpr int16_t kFineFilter = 5;  // kFineRows
constexpr float kFineRows = 4;
constexpr int32_t kHighestForFineFilter = (INT16_MAX - 3) / 4;
constexpr double kFarthest = 1 << 29; // the difference of two such coordinates still fits

static int32_t Truncated(double value)
{
    return NiTruncate<int32_t>(std::clamp(value, -kFarthest, kFarthest));
}

int32_t RasterRoundOut(double value)
{
    constexpr double kAllButWhole = 1e-6;
    const int32_t whole = Truncated(value);
    return std::abs(value - whole) <= kAllButWhole ? whole : whole + (value < 0 ? -1 : 1);
}

// In single precision, where a coordinate times the inverse of its zoom comes out whole.
ZVRect ScaledOut(const ZVRect& rect, double scaleX, double scaleY)
{
    return {Truncated(float(rect.left * scaleX)), Truncated(float(rect.top * scaleY)),
            RasterRoundOut(float(rect.right * scaleX)), RasterRoundOut(float(rect.bottom * scaleY))};
}

// A finished row is copied into the one below it. But samples show what lies at their lower edge, half a sample higher.
float LoweringOf(const RasterOutputDesc& output)
{
    return 1 - 0.5f / (output.filterType == kFineFilter ? kFineRows : 1);
}

static void LeaveMargins(int32_t& side, int32_t& start, int32_t& end)
{
    side = std::max(side, end + 1);
    if (start == 0) {
        ++side;
        ++start;
        ++end;
    }
}

RasterFrame::RasterFrame(int32_t imageWidth, int32_t imageHeight, const ZVRect& wanted)
    : width(imageWidth),
      height(imageHeight),
      window(wanted)
{
    LeaveMargins(width, window.left, window.right);
    LeaveMargins(height, window.top, window.bottom);
}

std::optional<RasterOutputDesc> RasterFrame::DescribeForExport(bool isEnlarged) const
{
    if (width > INT16_MAX || height > INT16_MAX)
        return std::nullopt;
    return RasterOutputDesc{.width = int16_t(width),
                            .height = int16_t(height),
                            .filterType = isEnlarged && height <= kHighestForFineFilter ? kFineFilter : kQuickFilter,
                            .windowX = int16_t(window.left - 1),
                            .windowY = int16_t(window.top - 1),
                            .windowWidth = int16_t(WidthOf(window) + 2),
                            .windowHeight = int16_t(HeightOf(window) + 2),
                            .flags = OUTPUT_CROPPED};
}

// Its pixels are square, whereas an export stretches the pasteboard over whatever size was asked for.
std::optional<RasterOutputDesc> RasterFrame::DescribeForView() const
{
    std::optional<RasterOutputDesc> output = DescribeForExport(false);
    if (output) {
        output->aspectX = float(width) / float(std::max(width, height));
        output->aspectY = float(height) / float(std::max(width, height));
    }
    return output;
}

float RasterFrame::PlacePasteboard(RasterOutputDesc& output, const ZVPoint2D& size, const ZVPoint2D& middle) const
{
    output.flags |= OUTPUT_FIT_X;
    output.aspectX = float(width) / size.x;
    output.aspectY = float(height) / size.y;
    output.centerX = float(window.left) + middle.x - float(width) / 2;
    output.centerY = float(window.top) + middle.y - float(height) / 2;
    return output.aspectX;
}
