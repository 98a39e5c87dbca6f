#pragma once

#include "App/Geometry/Point2D.h"
#include "App/Geometry/View/RgbaColor.h"
#include "Platform/Gdi/GdiObjects.h"
#include "Platform/Kernel/PixelRect.h"

#include <functional>
#include <vector>

// A small square picture of round things with soft edges. Its pixels' middles lie at whole coordinates; y points down.
class SmoothPicture {
public:
    using Paint = std::function<RgbaColor(int32_t x, int32_t y)>;

    SmoothPicture() = default;
    SmoothPicture(int32_t side, const RgbaColor& background);

    int32_t Side() const { return side; }

    void FillDisc(const Point2D& centre, float radius, const Paint& paint);
    void StrokeCircle(const Point2D& centre, float radius, const Paint& paint); // one pixel wide
    static Paint Plain(const RgbaColor& color);

    void Draw(DeviceContext dc, PixelPoint topLeft) const;

private:
    struct Pixel {
        uint8_t blue, green, red, unused;
    };

    void FillRing(const Point2D& centre, float inner, float outer, const Paint& paint);

    int32_t side = 0;
    std::vector<Pixel> pixels; // from the top row down
};
