#pragma once

#include "PlugIns/Raster/Plugin/RasterFrame.h"
#include "PlugIns/Raster/Plugin/SheetSampler.h"
#include "PlugIns/Raster/Tables/Context.h"
#include "PlugIns/Raster/Tables/TableCache.h"

// One render, from the host's scene through the library into the host's pixels. Nothing but textures may remain of it.

enum RenderResult : int32_t { kRenderDone = 0, kRenderNoMemory = 1, kRenderCancelled = 2, kRenderFailed = 3 };

// One that passes over degenerate geometry and stops at any other failure. Null without memory.
NiOwnedContext NewRasterContext();

struct RenderSubject {
    NiContext& context;
    ZVObject* scene;
    ZVCamera* camera;
    bool selectedOnly;
    NiSampler artSampler = SampleSheetAtCorners; // the window's
    float field = 1;                             // how many times as wide as the pasteboard the image is
    NiOwnedTableCache* textures = nullptr;       // of the last picture in this context, then of this one
};

struct HostPixels {
    enum Order { ZeroRedGreenBlue, BlueGreenRedZero };

    uint8_t* first = nullptr; // where the window's top left corner goes
    int32_t rowBytes = 0;
    Order order;
};

// After a cancel or a failure the rows finished so far stay.
RenderResult RenderScene(const RenderSubject& subject, const RasterOutputDesc& output, const ZVRect& window,
                         const HostPixels& target);
