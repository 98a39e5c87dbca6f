#pragma once

#include "PlugIns/Interface/ZVTypes.h"

#include <array>
#include <vector>

// A box around a flat artwork, in its plane, with room for the pixels of lines along the edges. `marginOf` answers how
// much for a width or a height; both are points of the scene, however the artwork is scaled there.
ZVBox2D FrameAround(ZVObject* artObject, float (*marginOf)(float extent));

// Artwork as the host paints it for a texture. That of a mesh has each patch where MeshTexture says.
struct ArtPicture {
    using Pixel = std::array<uint8_t, 4>; // the first is 0 where something was painted; red, green and blue follow

    static ArtPicture OfSurface(ZVObject* surface, int32_t width, int32_t height);
    // `frame` lies in the plane of the art, and may be larger.
    static ArtPicture OfFlatArt(ZVObject* artObject, const ZVBox2D& frame, int32_t width, int32_t height);

    const Pixel* Row(int32_t row) const { return &pixels[static_cast<size_t>(row) * width]; }
    size_t Hash() const; // long enough that no two pictures have the same

    int32_t width = 0, height = 0;
    std::vector<Pixel> pixels; // from the top row down; none without memory
};
