#pragma once

#include "PlugIns/Common/ViewTypeCall.h"
#include "PlugIns/Raster/Plugin/RasterRender.h"

// One window's Raster view. The host's default viewer does the drawing: it has the scene rendered into a picture among
// the window's art whenever the scene has changed, and paints that.
class RasterView {
public:
    static int32_t Create(ZVView* view);

    explicit RasterView(ZVView* view) : view(view) {}

    bool Activate();
    bool Deactivate();
    bool Render(const ZVRect* unused); // false makes the host fall back on another view type
    RenderResult RenderToPixelWorld(const ZVRect* rect, ZVPixelWorld* world, int32_t selectedOnly, float scaleX,
                                    float scaleY);
    bool HitTest(int32_t x, int32_t y, ZVObject** object, ZVPoint3D* point);

private:
    ZVObject* AttachRasterArt();
    RenderResult RenderIntoView(const RasterFrame& frame, uint8_t* pixels);

    ZVView* const view;
    NiOwnedContext context;
    NiOwnedTableCache textures; // of the picture
};
