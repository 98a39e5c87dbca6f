#pragma once

#include "PlugIns/Raster/Library/Geometry/Primitive.h"
#include "PlugIns/Raster/Library/Geometry/ViewBox.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"

struct NiSampleGrid;
struct NiSkeleton;

// What the scanline renderer and the depth renderer have in common.
struct NiScanRenderer : NiRenderer {
    NiScanRenderer();
    ~NiScanRenderer();

    static NiStatus Make(NiContext& context, NiRendererKind kind, uint32_t options, NiTableCache* tables,
                         NiOwned<NiScanRenderer>& renderer);

    // The view matrix and the view box of `output`, whose samples lie as the grid says.
    NiStatus NiViewSetCamera(const NiCamera& view, const NiSampleGrid& grid);

    // The first steps of a render: the root state is current again, has the application's root object, and every state
    // knows its bound.
    NiStatus CompleteScene();

    // Where the state lies in the view. Notes in its flags when that is wholly inside.
    NiStatus Locate(NiState& state, NiScreenExtent& extent);
    // Likewise for something in a state; a bound that cannot be used is reported and counts as partly inside.
    NiStatus Locate(const NiMatrix& transform, const NiBound& bound, bool knownInside, NiScreenExtent& extent);

    NiViewBox viewBox;
    NiMatrix cameraToWorld, directionsToWorld;
    NiOwned<NiSkeleton> skeleton;
    NiPrimitive* expanding = nullptr; // whose parts are being added
};

inline NiScanRenderer& NiScanRendererOf(NiRenderer& renderer)
{
    return static_cast<NiScanRenderer&>(renderer);
}
