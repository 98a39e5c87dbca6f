#pragma once

#include "PlugIns/Raster/Library/Core/Status.h"

struct NiCamera;
struct NiRenderer;
struct NiTableCache;
struct RasterOutputDesc;

// The two kinds of renderer, as NfRenderNew makes them. After a failure `renderer` is null.

// Draws pictures, row by row from the top.
NiStatus NiScanlineRendererNew(NiContext& context, NiRenderer*& renderer, void* appData, RasterOutputDesc& output,
                               const NiCamera& camera, NiTableCache* tables, const char* options);

// Draws the depth maps that the lights ask for.
NiStatus NiDepthRendererNew(NiContext& context, NiRenderer*& renderer, void* appData, RasterOutputDesc& output,
                            const NiCamera& camera, NiTableCache* tables, const char* options);
