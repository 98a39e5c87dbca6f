#pragma once

#include "App/Art/Paint/ColorValue.h"
#include "App/Geometry/Matrix4.h"

#include <array>
#include <memory>
#include <vector>

class Art;
class RasterArt;

struct GradientStop {
    std::array<float, 4> inks{}; // cyan, magenta, yellow and black
    int32_t rampPoint = 0;       // where it lies on the ramp, from 0 to 100
    int32_t midpoint = 0;        // where the colour is half way to that of the next stop, in percent of that way
};

// A gradient as a file defines it. Art has none: what is filled with one becomes a picture.
struct GradientDef {
    static constexpr int32_t kWholeRamp = 100;

    // One for each percent from the first stop to the last; none when these are not apart.
    std::vector<ColorValue> Colors() const;

    bool isRadial = false;
    std::vector<GradientStop> stops; // from the start of the ramp
};

// Where the ramp lies: it leaves the origin at the angle, in degrees, and all of that is transformed by the matrix.
struct GradientPlace {
    Point2D origin;
    float angle = 0;
    float length = 0;
    Matrix4 matrix;
};

// The pictures of one file's gradients have a pixel to the point, and become coarser when they are large or many.
class GradientPixelBudget {
public:
    // The pixels to the point for a picture of that many points, which are taken from the budget.
    double TakeResolution(double area);
    void UseUp() { pixelsLeft = 0; }

private:
    double pixelsLeft = 32 << 20;
};

// The gradient behind the shape; white without a gradient. Null for a shape that no port can draw, and when there is
// no memory, which `failed` then says.
std::unique_ptr<RasterArt> RasterizeGradient(Art& shape, const GradientDef* gradient, const GradientPlace& place,
                                             GradientPixelBudget& budget, bool& failed);
