/*
 * Runs one window from an image that is kept between paints. A paint goes from Draw through
 * DraftDrawRect to UpdateImage, which renders only if sceneDirty is set or the camera differs, and
 * then copies the part asked for. Commands let the scene forget and remake clumps; afterwards the
 * window is invalidated or, during a drag, drawn at once. Picking follows the same scene with the
 * same camera setup, while pictures for the host get a scene of their own.
 */
#include "PlugIns/Draft/DraftView.h"

#include "PlugIns/Common/HostRects.h"
#include "PlugIns/Interface/ZVSceneSuites.h"

#include <new>
#include <utility>

static const ZVPixelWorldSuite& Worlds()
{
    return Host<ZVPixelWorldSuite>();
}

// Without pixels for null, and unless the world has 32 bits.
static KitImage ImageOf(ZVPixelWorld* world)
{
    uint8_t* bits = nullptr;
    int32_t rowBytes = 0;
    int16_t width = 0, height = 0;
    Worlds().GetBits(world, &bits);
    Worlds().GetRowBytes(world, &rowBytes);
    Worlds().GetSize(world, &width, &height);
    // The host counts a row in bytes and the kit in pixels: 1024 bytes are a stride of 256, which
    // may exceed the width.
    return {reinterpret_cast<KitColor*>(bits), width, height, rowBytes / static_cast<int32_t>(sizeof(KitColor))};
}

// --- Its life

int32_t DraftView::Create(ZVView* view)
{
    // Without memory this gives null and the host gets 0, as no exception should reach it. Until
    // the release below, an early return deletes the object.
    std::unique_ptr<DraftView> draft(new (std::nothrow) DraftView(view));
    if (!draft || !Viewer().CreateHandler(view))
        return 0;
    Window().SetTypeData(view, draft.release());
    return 1;
}

bool DraftView::Activate()
{
    return Viewer().Activate(view) && DraftActivate();
}

// After a build that was cancelled or failed, the view goes on with what there is.
bool DraftView::DraftActivate()
{
    const ZVRect client = ClientRect();
    // An empty client area needs no image and is no failure; UpdateImage makes one once there is
    // something to draw.
    if (!IsEmpty(client) && !DraftCreateCamera(WidthOf(client), HeightOf(client))) {
        DraftReportError();
        return false;
    }
    if (HoldsObjects(SceneOf(view)) && BuildWithProgress() == kDraftNoMemory)
        DraftReportError();
    Window().InvalidateView(view);
    // The assignment is also the answer: true, even after a build that failed.
    return sceneDirty = true;
}

DraftResult DraftView::BuildWithProgress()
{
    // Set for as long as the dialog is open. A paint in between would start a second walk inside
    // the first and empty the list that it is filling.
    isBuilding = true;
    Host<ZVProgressSuite>().Begin();
    const DraftResult result = scene.DraftBuildScene(SceneOf(view));
    Host<ZVProgressSuite>().End();
    isBuilding = false;
    return result;
}

bool DraftView::Deactivate()
{
    image.reset();
    renderer = {};
    // The objects keep their numbers, but these match no entry any more, so the next activation
    // makes all clumps anew.
    scene.DraftReleaseScene();
    return Viewer().Deactivate(view);
}

bool DraftView::Resize(int32_t width, int32_t height)
{
    sceneDirty = true;
    return Viewer().Resize(view, width, height);
}

// --- The camera

ZVRect DraftView::ClientRect() const
{
    ZVRect client;
    Window().GetClientRect(view, &client);
    return client;
}

bool DraftView::DraftCreateCamera(int32_t width, int32_t height)
{
    constexpr int16_t kDepth = 32;
    // Without an image the old size is 0 x 0, so a first call makes one. The old image goes before
    // the new one is made, so that both never need memory together. If that fails, the next call
    // tries again.
    if (const KitImage old = ImageOf(image.get()); old.width != width || old.height != height) {
        image.reset();
        image.reset(Worlds().NewPixelWorld(kDepth, static_cast<int16_t>(width), static_cast<int16_t>(height)));
        sceneDirty = true;
    }
    return image != nullptr;
}

// For an image of that part of the view.
KitCamera DraftView::DraftSetupCamera(const ZVRect& shown, float scaleX, float scaleY) const
{
    const auto& cameras = Host<ZVCameraSuite>();
    const ZVCamera* const host = CameraOf(view);
    const ZVPoint2D middle = MiddleWithin(view, shown, scaleX, scaleY);
    ZVPoint3D eye, target, up;
    int32_t projection = 0;
    float focalLength = 1;
    cameras.GetPosition(host, &eye);
    cameras.GetDirection(host, &target);
    cameras.GetUp(host, &up);
    cameras.GetProjection(host, &projection);
    if (projection == kZVPerspective)
        cameras.GetFocalLength(host, &focalLength);

    KitCamera made;
    made.LookAt(eye, target, up);
    made.isPerspective = projection == kZVPerspective;
    // In parallel projection the focal length stays 1 and the zoom alone counts. In perspective, a
    // focal length of 500 at zoom 2, with the other factors 1, gives 1000: a point 1 unit aside at
    // distance 100 lands 10 pixels from the centre.
    made.scaleX = focalLength * Window().GetZoom(view) * Window().GetScaleX(view) * scaleX;
    made.scaleY = focalLength * Window().GetZoom(view) * Window().GetScaleY(view) * scaleY;
    made.centerX = middle.x;
    made.centerY = middle.y;
    return made;
}

// --- Drawing

bool DraftView::UpdateImage(const ZVRect& client)
{
    if (!DraftCreateCamera(WidthOf(client), HeightOf(client)))
        return false;
    const KitCamera wanted = DraftSetupCamera(client);
    // The comparison is exact, so the slightest scroll, zoom or turn renders again.
    if (!sceneDirty && wanted == camera)
        return true;

    sceneDirty = true; // until the image is whole
    camera = wanted;
    // Reads places and lights anew, also after commands that left the clumps alone.
    scene.Follow(SceneOf(view));
    renderer.Render(scene.Shown(), camera, ImageOf(image.get()));
    // The host draws its frame over the finished pixels. If that fails the image stays dirty, and
    // the next paint starts over.
    sceneDirty = !Viewer().DrawFrameInto(view, &client, kZVFrameIntoPixelWorld, image.get());
    return !sceneDirty;
}

bool DraftView::DraftDrawRect(const ZVRect& rect)
{
    const ZVRect client = ClientRect(), inImage = PartWithin(rect, client);
    if (IsEmpty(inImage))
        return true;
    // Back to the window's coordinates: with the client's left at 10, an image column of 20 is
    // copied to 30.
    const ZVRect shown = {client.left + inImage.left, client.top + inImage.top, client.left + inImage.right,
                          client.top + inImage.bottom};
    if (!UpdateImage(client) || Worlds().DrawTo(image.get(), Window().GetPortDC(view), kZVCopy, &inImage, &shown) != 0)
        return false;
    // During a drag the copy alone completes the paint.
    return feedback || Viewer().Present(view, &rect, !Window().IsTracking(view));
}

bool DraftView::Draw(const ZVRect* rect)
{
    return isBuilding || DraftDrawRect(*rect);
}

// The host's own progress dialog is open, if there is to be one.
DraftResult DraftView::RenderToPixelWorld(const ZVRect* rect, ZVPixelWorld* world, int32_t selectedOnly, float scaleX,
                                          float scaleY)
{
    const KitImage target = ImageOf(world);
    // This scene writes no numbers on the objects, so the view's clumps stay valid; it ends with
    // the call.
    DraftScene own(selectedOnly ? DraftScene::kForPictureOfSelection : DraftScene::kForPicture);
    // A world without usable pixels is answered like a lack of memory, before anything is built.
    const DraftResult result = target.pixels ? own.DraftBuildScene(SceneOf(view)) : kDraftNoMemory;
    if (result == kDraftDone) {
        const ZVPoint2D shift = PictureShiftOf(view);
        KitCamera shifted = DraftSetupCamera(*rect, scaleX, scaleY);
        shifted.centerX += shift.x;
        shifted.centerY += shift.y;
        KitRenderer().Render(own.Shown(), shifted, target);
        Worlds().SetOwner(world, 1);
    }
    return result;
}

// --- Picking

ZVObject* DraftView::DraftPick(int32_t x, int32_t y, ZVPoint3D* point)
{
    // Objects may have moved or gone since the last paint, and a hit leads to its owner.
    scene.Follow(SceneOf(view));
    // The camera is set up for an image of one pixel, the one at x and y.
    const std::optional<KitHit> hit = KitRenderer::Pick(scene.Shown(), DraftSetupCamera({x, y, x + 1, y + 1}));
    if (!hit)
        return nullptr;
    // The hit is in view space, measured from the eye, and goes through the host's camera for the
    // caller. After a miss the caller's point is left as it was.
    Host<ZVCameraSuite>().ProjectPoint(CameraOf(view), &hit->point, point);
    ZVObject* const object = hit->clump->owner;
    const bool isSolid = Objects().any->GetType(object) == kZVGObject;
    // The index of the clump's surface serves as that of the solid's, as it does when looks are
    // read.
    return isSolid ? Objects().gObject->GObjectGetSurface(object, hit->surface) : object;
}

bool DraftView::HitTest(int32_t x, int32_t y, ZVObject** object, ZVPoint3D* point)
{
    *object = DraftPick(x, y, point);
    return *object != nullptr;
}

// --- Commands

// A few surfaces are made before anybody could read a dialog.
DraftResult DraftView::Follow(DraftProgress progress)
{
    constexpr int32_t kMany = 300;
    ZVObject* const document = SceneOf(view);
    // Exactly 300 surfaces are still made silently. A drag passes kDraftSilently, so its steps
    // neither count nor open a dialog.
    return progress == kDraftWithProgress && scene.CountLackingSurfaces(document) > kMany ? BuildWithProgress()
                                                                                          : scene.Follow(document);
}

// Clumps are made at once: a lack of memory could not be told while the window is being painted.
bool DraftView::DraftApplyCommand(const ZVCommand* command, DraftProgress progress)
{
    const auto& commands = Host<ZVCommandSuite>();
    const bool isChanged =
        commands.ChangesObjects(command) || commands.HasFlag8(command) || commands.HasFlag8192(command);
    sceneDirty |= isChanged;
    // The scene is told of each command, but walks at once only if clumps were forgotten. A mere
    // change of place waits for the next UpdateImage, and a cancel is not reported.
    if (scene.ForgetWhatChanges(command) && Follow(progress) == kDraftNoMemory)
        DraftReportError();
    return isChanged;
}

bool DraftView::CommandDone(ZVCommand* command)
{
    if (Host<ZVCommandSuite>().SelectionChanged(command))
        Viewer().RefreshMarks(view);
    if (DraftApplyCommand(command, kDraftWithProgress))
        Window().InvalidateView(view);
    return true;
}

bool DraftView::ClearCommandFlag()
{
    feedback = false;
    return true;
}

bool DraftView::CommandUndone(ZVCommand* command, intptr_t)
{
    if (!DraftApplyCommand(command, kDraftSilently))
        return true;
    // Only the first step of a drag finds false here and clears the marks. The flag has to be set
    // before the drawing below, which then leaves out Present.
    if (!std::exchange(feedback, true))
        Viewer().ClearMarks(view);
    DraftDrawRect(ClientRect());
    return true;
}

// A drag that ends without a command has put the objects back.
bool DraftView::ClearCommandFlagB()
{
    if (std::exchange(feedback, false)) {
        // No command tells of that return, so the image is marked stale here; feedback is already
        // false, and the repaint goes through Present again.
        sceneDirty = true;
        Window().InvalidateView(view);
    }
    return true;
}
