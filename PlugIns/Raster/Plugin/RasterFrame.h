#pragma once

#include "PlugIns/Common/HostRects.h"
#include "PlugIns/Raster/Library/Scene/OutputDescription.h"

#include <optional>

// Away from zero, unless the value is all but whole.
int32_t RasterRoundOut(double value);

// The near edges are cut off and the far ones rounded out.
ZVRect ScaledOut(const ZVRect& rect, double scaleX, double scaleY);

// How many pixels lower than the camera has it all reaches the host.
float LoweringOf(const RasterOutputDesc& output);

// The image of the whole pasteboard, of which only the window is rendered and handed to the host.
struct RasterFrame {
    // Grows the image where that is needed to leave a pixel all around the window.
    RasterFrame(int32_t width, int32_t height, const ZVRect& window);

    // Nothing when a side is too long for the library.
    std::optional<RasterOutputDesc> DescribeForView() const;
    std::optional<RasterOutputDesc> DescribeForExport(bool isEnlarged) const;

    // Gives the pasteboard that size, and its middle that place in the window, to a fraction of a pixel. Answers how
    // many times as wide as the pasteboard the image is.
    float PlacePasteboard(RasterOutputDesc& output, const ZVPoint2D& size, const ZVPoint2D& middle) const;

    int32_t width;
    int32_t height;
    ZVRect window;
};
