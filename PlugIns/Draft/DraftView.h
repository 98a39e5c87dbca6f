#pragma once

#include "PlugIns/Common/ViewTypeCall.h"
#include "PlugIns/Draft/DraftHost.h"
#include "PlugIns/Draft/DraftScene.h"
#include "PlugIns/Interface/ZVViewSuites.h"

// A document's window while it is of the type Draft: shaded, textured, and following the hand at once. Its procedures
// are those of a ViewTypeRecord.
class DraftView {
public:
    static int32_t Create(ZVView* view);
    static int32_t Dispose(ZVView* view);

    bool Activate();
    bool Deactivate();
    bool Resize(int32_t width, int32_t height);
    bool Draw(const ZVRect* rect);
    bool CommandDone(ZVCommand* command);
    bool HitTest(int32_t x, int32_t y, ZVObject** object, ZVPoint3D* point);
    bool ClearCommandFlag(); // at both ends of a drag
    bool TrackCommand(ZVCommand* command, intptr_t extra);
    DraftResult RenderToPixelWorld(const ZVRect* rect, ZVPixelWorld* world, int32_t selectedOnly, float scaleX,
                                   float scaleY);

private:
    struct WorldDisposer {
        void operator()(ZVPixelWorld* world) const { Host<ZVPixelWorldSuite>().DisposePixelWorld(world); }
    };

    explicit DraftView(ZVView* view) : view(view) {}

    ZVObject* Document() const;
    ZVCamera* HostCamera() const;
    ZVRect ClientRect() const;
    KitCamera DraftSetupCamera(const ZVRect& shown, float scaleX = 1, float scaleY = 1) const;
    bool DraftApplyCommand(const ZVCommand* command); // whether the picture is another after it
    bool UpdateImage(const ZVRect& client);

    ZVView* const view;
    DraftScene scene;
    KitRenderer renderer;
    std::unique_ptr<ZVPixelWorld, WorldDisposer> image; // of the client area, with the page and the axes
    KitCamera camera;                                   // that the image was made with
    bool sceneDirty = true;
    bool feedback = false; // a drag is being shown, without the selection's marks
    bool isBuilding = false;
};
