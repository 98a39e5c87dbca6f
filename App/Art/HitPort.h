#pragma once

#include "App/Geometry/View/GfxPort.h"

// A port that paints nothing and answers whether what is drawn covers the place that it tests.
class HitPort : public GfxPort {
public:
    explicit HitPort(PaintAttributeTable& attributes) : attributes(attributes) {}

    PaintAttributeTable& attributes; // for the art drawn into it
};
