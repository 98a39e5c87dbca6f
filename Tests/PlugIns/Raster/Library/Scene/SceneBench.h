#pragma once

#include "PlugIns/Raster/Library/Scene/Renderer.h"
#include "PlugIns/Raster/Tables/Context.h"

#include <vector>

// A scanline renderer that draws nothing, and the failures that it has reported.
struct SceneBench {
    explicit SceneBench(const char* options = "")
    {
        reported.clear();
        stopsAtFailure = false;
        NiContext* made = nullptr;
        if (NfContextNew(made))
            return;
        context.reset(made);
        NfSetErrorCallback(*context, [](NiStatus status, intptr_t) -> int32_t {
            reported.push_back(status);
            return stopsAtFailure;
        });
        NfRenderNew(*context, NiRendererKind::Scanline, renderer, this, &output, nullptr, nullptr, options);
    }

    static inline std::vector<NiStatus> reported;
    static inline bool stopsAtFailure;

    RasterOutputDesc output = {.width = 8, .height = 8};
    NiOwnedContext context;
    NiRef<NiRenderer> renderer; // null when memory was short
};
