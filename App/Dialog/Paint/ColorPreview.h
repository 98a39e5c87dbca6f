#pragma once

#include "App/Dialog/Items/SmoothPicture.h"
#include "App/Geometry/Vector3.h"

class PaintAttribute;

// A material on a ball that is lit from the front. The ball is a stack of ever smaller discs, which drift towards its
// highlight; each stands for one ring of a sphere, and has the colour that the renderer gives that ring.
class ColorPreview {
public:
    ColorPreview();

    SmoothPicture Shade(const PaintAttribute& material, int32_t side) const;

private:
    struct Disc {
        Point2D centre; // in the square from -1 to 1, with y up
        float radius;
        Vector3 normal;
        Vector3 highlight; // where the view is reflected to
    };

    std::vector<Disc> discs; // the outermost first
};
