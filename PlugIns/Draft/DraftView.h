#pragma once

#include "PlugIns/Common/HostView.h"
#include "PlugIns/Draft/DraftHost.h"
#include "PlugIns/Draft/DraftScene.h"

// A document's window while it is of the type Draft: shaded, textured, and following the hand at once. Its procedures
// are those of a ViewTypeRecord.
class DraftView {
public:
    static int32_t Create(ZVView* view);

    bool Activate();
    bool Deactivate();
    bool Resize(int32_t width, int32_t height);
    bool Draw(const ZVRect* rect);
    bool CommandDone(ZVCommand* command);
    bool HitTest(int32_t x, int32_t y, ZVObject** object, ZVPoint3D* point);
    bool ClearCommandFlag();                                // a drag begins
    bool CommandUndone(ZVCommand* command, intptr_t extra); // a step of it, with a command that is not done yet
    bool ClearCommandFlagB();                               // it ends
    DraftResult RenderToPixelWorld(const ZVRect* rect, ZVPixelWorld* world, int32_t selectedOnly, float scaleX,
                                   float scaleY);

private:
    struct WorldDisposer {
        void operator()(ZVPixelWorld* world) const { Host<ZVPixelWorldSuite>().DisposePixelWorld(world); }
    };

    explicit DraftView(ZVView* view) : view(view) {}

    ZVRect ClientRect() const;

    bool DraftActivate();
    DraftResult BuildWithProgress();
    bool DraftCreateCamera(int32_t width, int32_t height); // the image, unless it has that size already
    KitCamera DraftSetupCamera(const ZVRect& shown, float scaleX = 1, float scaleY = 1) const;
    bool UpdateImage(const ZVRect& client);
    bool DraftDrawRect(const ZVRect& rect);
    ZVObject* DraftPick(int32_t x, int32_t y, ZVPoint3D* point); // a solid's surface, an artwork, or null
    DraftResult Follow(DraftProgress progress);
    // Whether the picture is another after it.
    bool DraftApplyCommand(const ZVCommand* command, DraftProgress progress);

    ZVView* const view;
    DraftScene scene{DraftScene::kForView};
    KitRenderer renderer;
    std::unique_ptr<ZVPixelWorld, WorldDisposer> image; // of the client area, with the page and the axes
    KitCamera camera;                                   // that the image was made with
    bool sceneDirty = true;
    bool feedback = false;   // a drag is being shown, without the selection's marks
    bool isBuilding = false; // the window may be painted from under the progress dialog
};
