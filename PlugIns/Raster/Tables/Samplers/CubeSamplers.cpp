/*
 * Samples one face of a cube bilinearly, treating it as a window into the table that holds all
 * six. Both entry points share SampleFace and differ in the texel type and in how the blend is
 * settled.
 */
#include "PlugIns/Raster/Tables/Samplers/CubeSamplers.h"

#include "PlugIns/Raster/Tables/Samplers/Taps.h"

namespace {

template<class Texels, class Settle>
NiStatus SampleFace(const NiTable* table, const float* st, int32_t face, float* rgba, Settle settle)
{
    const int32_t faceWidth = table->size[0] / kNiCubeFaces;
    const int32_t height = table->size[1];
    NiChannels color{};
    // Coordinates that are not finite or a face out of range give zero channels and still NI_OK.
    if (NiIsFinite(st) && faceWidth > 0 && height > 0 && face >= 0 && face < kNiCubeFaces) {
        // The grid begins at the face but keeps the full table width as its row length. In a table
        // 600 wide, face 2 begins at texel 200, and the taps are made for a width of 100.
        const NiTexelGrid<Texels> grid{table->data + size_t(face) * faceWidth * Texels::kBytes, table->size[0], height};
        color = settle(grid.Bilinear(NiEdgeTap(float(faceWidth) * NiClampS(st[0]), faceWidth),
                                     NiEdgeTap((1 - NiClampT(st[1])) * float(height), height)));
    }
    NiStoreChannels<Texels>(color, rgba);
    return NI_OK;
}

} // namespace

NiStatus NiSampleCubeEnvRGBA8(const NiTable* table, const float* st, int32_t face, float* rgba)
{
    return SampleFace<NiRGBA8Texels>(table, st, face, rgba, [](NiChannels blend) {
        blend[NiRGBA8Texels::kAlpha] = std::fmin(blend[NiRGBA8Texels::kAlpha], float(kNiOpaqueAlpha));
        return blend;
    });
}

NiStatus NiSampleCubeEnvRGB8(const NiTable* table, const float* st, int32_t face, float* rgba)
{
    return SampleFace<NiRGB8Texels>(table, st, face, rgba, NiRGB8Texels::Settle);
}
