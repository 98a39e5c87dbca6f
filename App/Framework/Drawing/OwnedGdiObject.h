#pragma once

#include "App/Geometry/View/RgbaColor.h"
#include "Platform/Gdi/GdiObjects.h"

#include <memory>

struct GdiObjectDeleter {
    void operator()(GdiHandle object) const { DeleteObject(object); }
};

// Owns a pen, a brush, a bitmap or a region.
using OwnedGdiObject = std::unique_ptr<GdiObject, GdiObjectDeleter>;

inline GdiColor ToGdiColor(const RgbaColor& color)
{
    return MakeColor(color.r, color.g, color.b);
}
