#include "PlugIns/Draft/DraftView.h"

#include "PlugIns/Interface/ZVSceneSuites.h"

#include <algorithm>
#include <new>
#include <utility>

static const ZVDefaultViewerSuite& Viewer()
{
    return Host<ZVDefaultViewerSuite>();
}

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
    return {reinterpret_cast<KitColor*>(bits), width, height, rowBytes / static_cast<int32_t>(sizeof(KitColor))};
}

// --- Its life

int32_t DraftView::Create(ZVView* view)
{
    std::unique_ptr<DraftView> draft(new (std::nothrow) DraftView(view));
    if (!draft || !Viewer().CreateHandler(view))
        return 0;
    Window().SetTypeData(view, draft.release());
    return 1;
}

int32_t DraftView::Dispose(ZVView* view)
{
    const std::unique_ptr<DraftView> draft(static_cast<DraftView*>(Window().GetTypeData(view)));
    if (draft) {
        Window().SetTypeData(view, nullptr);
        Viewer().DisposeHandler(view);
    }
    return 1;
}

// What a cancel leaves out is built when it is first drawn.
bool DraftView::Activate()
{
    if (!Viewer().Activate(view))
        return false;
    isBuilding = true; // the window may be painted from under the progress dialog
    const DraftResult result = scene.DraftBuildScene(Document(), false);
    isBuilding = false;
    if (result == kDraftNoMemory) {
        DraftReportError();
        return false;
    }
    Window().InvalidateView(view);
    return sceneDirty = true;
}

bool DraftView::Deactivate()
{
    image.reset();
    renderer = {};
    scene.DraftReleaseScene();
    return Viewer().Deactivate(view);
}

bool DraftView::Resize(int32_t width, int32_t height)
{
    sceneDirty = true;
    return Viewer().Resize(view, width, height);
}

// --- The host

ZVObject* DraftView::Document() const
{
    ZVObject* document = nullptr;
    Host<ZVViewTypeSuite>().scene->GetScene(view, &document);
    return document;
}

ZVCamera* DraftView::HostCamera() const
{
    ZVCamera* host = nullptr;
    Host<ZVViewTypeSuite>().scene->GetCamera(view, &host);
    return host;
}

ZVRect DraftView::ClientRect() const
{
    ZVRect client;
    Window().GetClientRect(view, &client);
    return client;
}

// For an image of that part of the view. The host's camera looks at the middle of the pasteboard.
KitCamera DraftView::DraftSetupCamera(const ZVRect& shown, float scaleX, float scaleY) const
{
    const auto& cameras = Host<ZVCameraSuite>();
    ZVPoint3D eye, target, up;
    int32_t projection = 0;
    float focalLength = 1;
    ZVRect pasteboard;
    cameras.GetPosition(HostCamera(), &eye);
    cameras.GetDirection(HostCamera(), &target);
    cameras.GetUp(HostCamera(), &up);
    cameras.GetProjection(HostCamera(), &projection);
    if (projection == kZVPerspective)
        cameras.GetFocalLength(HostCamera(), &focalLength);
    Window().GetViewRect(view, &pasteboard);

    KitCamera made;
    made.LookAt(eye, target, up);
    made.isPerspective = projection == kZVPerspective;
    made.scaleX = focalLength * Window().GetZoom(view) * Window().GetScaleX(view) * scaleX;
    made.scaleY = focalLength * Window().GetZoom(view) * Window().GetScaleY(view) * scaleY;
    made.centerX = static_cast<float>(pasteboard.left + pasteboard.right - 2 * shown.left) / 2 * scaleX;
    made.centerY = static_cast<float>(pasteboard.top + pasteboard.bottom - 2 * shown.top) / 2 * scaleY;
    return made;
}

// --- Drawing

bool DraftView::UpdateImage(const ZVRect& client)
{
    constexpr int16_t kDepth = 32;
    const auto width = static_cast<int16_t>(client.right - client.left);
    const auto height = static_cast<int16_t>(client.bottom - client.top);
    if (const KitImage old = ImageOf(image.get()); old.width != width || old.height != height) {
        image.reset();
        image.reset(Worlds().NewPixelWorld(kDepth, width, height));
        sceneDirty = true;
    }
    const KitCamera wanted = DraftSetupCamera(client);
    if (!image || (!sceneDirty && wanted == camera))
        return image != nullptr;

    sceneDirty = true; // until the image is whole
    camera = wanted;
    renderer.Render(scene.Follow(Document()), camera, ImageOf(image.get()));
    sceneDirty = !Viewer().DrawFrameInto(view, &client, kZVFrameIntoPixelWorld, image.get());
    return !sceneDirty;
}

bool DraftView::Draw(const ZVRect* rect)
{
    const ZVRect client = ClientRect();
    const ZVRect shown = {std::max(rect->left, client.left), std::max(rect->top, client.top),
                          std::min(rect->right, client.right), std::min(rect->bottom, client.bottom)};
    if (isBuilding || shown.left >= shown.right || shown.top >= shown.bottom)
        return true;
    const ZVRect inImage = {shown.left - client.left, shown.top - client.top, shown.right - client.left,
                            shown.bottom - client.top};
    if (!UpdateImage(client) || Worlds().DrawTo(image.get(), Window().GetPortDC(view), kZVCopy, &inImage, &shown) != 0)
        return false;
    return feedback || Viewer().Present(view, rect, !Window().IsTracking(view));
}

DraftResult DraftView::RenderToPixelWorld(const ZVRect* rect, ZVPixelWorld* world, int32_t selectedOnly, float scaleX,
                                          float scaleY)
{
    const KitImage target = ImageOf(world);
    DraftScene own;
    const DraftResult result = target.pixels ? own.DraftBuildScene(Document(), selectedOnly, false) : kDraftNoMemory;
    if (result == kDraftDone) {
        KitRenderer().Render(own.Shown(), DraftSetupCamera(*rect, scaleX, scaleY), target);
        Worlds().SetOwner(world, 1);
    }
    return result;
}

bool DraftView::HitTest(int32_t x, int32_t y, ZVObject** object, ZVPoint3D* point)
{
    const ZVRect pixel = {x, y, x + 1, y + 1};
    const std::optional<KitHit> hit = KitRenderer::Pick(scene.Follow(Document()), DraftSetupCamera(pixel));
    *object = hit ? hit->clump->owner : nullptr;
    if (!hit)
        return false;
    if (Objects().any->GetType(*object) == kZVGObject)
        *object = Objects().gObject->GObjectGetSurface(*object, hit->surface);
    Host<ZVCameraSuite>().ProjectPoint(HostCamera(), &hit->point, point);
    return true;
}

// --- Commands

bool DraftView::DraftApplyCommand(const ZVCommand* command)
{
    const auto& commands = Host<ZVCommandSuite>();
    scene.ForgetWhatChanges(command);
    const bool isChanged =
        commands.ChangesObjects(command) || commands.HasFlag8(command) || commands.HasFlag8192(command);
    sceneDirty |= isChanged;
    return isChanged;
}

bool DraftView::CommandDone(ZVCommand* command)
{
    if (Host<ZVCommandSuite>().SelectionChanged(command))
        Viewer().RefreshMarks(view);
    if (DraftApplyCommand(command))
        Window().InvalidateView(view);
    return true;
}

bool DraftView::TrackCommand(ZVCommand* command, intptr_t)
{
    if (!DraftApplyCommand(command))
        return true;
    if (!std::exchange(feedback, true))
        Viewer().ClearMarks(view);
    const ZVRect client = ClientRect();
    Draw(&client);
    return true;
}

// A drag that ends without a command has put the objects back.
bool DraftView::ClearCommandFlag()
{
    if (std::exchange(feedback, false)) {
        sceneDirty = true;
        Window().InvalidateView(view);
    }
    return true;
}
