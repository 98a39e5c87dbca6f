/*
 * Joins one window's view to the renderer and to the host's viewer. Create ties a RasterView to
 * the window; Render then fills a picture among the window's art, while RenderToPixelWorld fills
 * pixels that the host brings. Both describe the image of the whole pasteboard in a RasterFrame
 * and let RenderScene fill its window. The context lasts as long as the view, and the textures
 * from one picture to the next until Deactivate. HitTest needs no picture, as it asks the scene
 * itself.
 */
#include "PlugIns/Raster/Plugin/RasterView.h"

#include "Platform/User/Input/Input.h"
#include "PlugIns/Common/HostView.h"
#include "PlugIns/Common/RasterMemory.h"
#include "PlugIns/Raster/Plugin/Picking.h"
#include "PlugIns/Raster/Plugin/RasterHost.h"
#include "PlugIns/Raster/Plugin/RenderProgress.h"

#include <cstring>

constexpr int32_t kPixelBytes = 4;
constexpr uint8_t kPaper = 0xFF; // in every byte
constexpr PlugInString kHostCannotRender = {153, 22};

// --- Its life

int32_t RasterView::Create(ZVView* view)
{
    // Owned here until the last step that can fail is done, so every early return frees the view
    // and its context.
    NiOwned<RasterView> own(NiNew<RasterView>(view));
    if (!own || !(own->context = NewRasterContext()) || !Viewer().CreateHandler(view))
        return 0;
    if (!Viewer().SetRenderProc(view, CallViewType<&RasterView::Render>)) {
        // The handler is the window's and does not go with the object, so it has to be taken back
        // by hand.
        Viewer().DisposeHandler(view);
        return 0;
    }
    Window().SetTypeData(view, own.release());
    return 1;
}

bool RasterView::Activate()
{
    // The picture is looked for or made right here, so that a lack of memory already fails the
    // activation.
    return Viewer().Activate(view) && AttachRasterArt();
}

bool RasterView::Deactivate()
{
    textures.reset();
    return Viewer().Deactivate(view);
}

// The picture is the window's, which drops its art when it is deactivated or reverted: so it is looked for each time.
ZVObject* RasterView::AttachRasterArt()
{
    const auto keep = [](ZVObject* art, void* found) -> int32_t {
        if (Objects().any->GetType(art) == kZVRasterArt)
            *static_cast<ZVObject**>(found) = art;
        return 0;
    };
    ZVObject* rasterArt = nullptr;
    Viewer().ForEachArt(view, keep, &rasterArt);
    // A new picture that the window does not take is disposed of, and the exchange clears the
    // pointer. The answer is thus either art that the window holds or null.
    if (!rasterArt && (rasterArt = Objects().raster->RasterNew()) && !Viewer().AddArt(view, rasterArt))
        Objects().raster->RasterDispose(std::exchange(rasterArt, nullptr));
    return rasterArt;
}

// --- Into the window

// Answers its pixels, all white; null without memory. A pixel is a point of the page, where y grows upward.
static uint8_t* PrepareRasterArt(ZVObject* rasterArt, const ZVRect& shown, int32_t imageHeight)
{
    // Places in a matrix of four by four that is stored row after row, with the offsets in the
    // last row.
    constexpr int kScaleX = 0, kScaleY = 5, kOffsetX = 12, kOffsetY = 13;
    constexpr int16_t kBitsPerPixel = 8 * kPixelBytes;
    // Widened before the multiplication: 30000 by 30000 pixels take 3600000000 bytes, more than an
    // int32_t holds.
    const size_t size = size_t(WidthOf(shown)) * HeightOf(shown) * kPixelBytes;
    auto* const pixels = static_cast<uint8_t*>(RasterMemAlloc(size));
    if (!pixels)
        return nullptr;
    std::memset(pixels, kPaper, size);

    const ZVRasterTable& rasters = *Objects().raster;
    const ZVBox2D bounds = {0, 0, float(WidthOf(shown)), float(HeightOf(shown))};
    ZVMatrix toPage;
    toPage.m[kScaleX] = bounds.x1;
    toPage.m[kScaleY] = bounds.y1;
    toPage.m[kOffsetX] = float(shown.left);
    // Rows count downward from the image's top, the page upward from its bottom: in an image 800
    // high, a window that begins at row 100 has its top edge at 700.
    toPage.m[kOffsetY] = float(imageHeight - shown.top);
    rasters.RasterSetMatrix(rasterArt, &toPage);
    rasters.RasterSetBounds(rasterArt, &bounds);
    rasters.RasterSetRowBytes(rasterArt, WidthOf(shown) * kPixelBytes);
    rasters.RasterSetDepth(rasterArt, kZVRGBPixels);
    rasters.RasterSetChannels(rasterArt, kBitsPerPixel);
    // The art has the pixels before they are rendered; the render writes them through the pointer
    // that is answered.
    rasters.RasterSetPixels(rasterArt, pixels);
    return pixels;
}

RenderResult RasterView::RenderIntoView(const RasterFrame& frame, uint8_t* pixels)
{
    // Both ways of having no room are caught here, so Render may pass on a null from
    // PrepareRasterArt unchecked.
    const std::optional<RasterOutputDesc> output = frame.DescribeForView();
    if (!pixels || !output)
        return kRenderNoMemory;
    // Has to live until RenderScene is back, as the progress in there moves the bar that this
    // opens and closes.
    const ProgressDisplay display;
    const HostPixels target = {pixels, WidthOf(frame.window) * kPixelBytes, HostPixels::ZeroRedGreenBlue};
    return RenderScene({.context = *context,
                        .scene = SceneOf(view),
                        .camera = CameraOf(view),
                        .selectedOnly = false,
                        .textures = &textures},
                       *output, frame.window, target);
}

// The picture has the page's resolution at any zoom, so scrolling and zooming need no new one.
bool RasterView::Render(const ZVRect*)
{
    ZVObject* const rasterArt = AttachRasterArt();
    if (!rasterArt)
        return false;
    // Comes before the checks below, so that an emptied scene does not go on showing its last
    // picture.
    Objects().raster->RasterResetPixels(rasterArt);

    // Takes window pixels back to those of the page: at a scale of 1 and a zoom of 2, 600 of them
    // become 300.
    const double scaleX = 1.0 / Window().GetScaleX(view) / Window().GetZoom(view);
    const double scaleY = 1.0 / Window().GetScaleY(view) / Window().GetZoom(view);
    ZVRect covered;
    Host<ZVViewTypeSuite>().scene->GetObjectScreenRect(view, SceneOf(view), &covered);
    covered = PartWithin(covered, PasteboardOf(view));
    // Having nothing to draw is a success; false would send the host to another view type.
    if (Objects().group->GroupCountChildren(SceneOf(view)) == 0 || IsEmpty(covered))
        return true;

    const ZVRect image = ScaledOut(PasteboardOf(view), scaleX, scaleY), shown = ScaledOut(covered, scaleX, scaleY);
    const RenderResult result =
        RenderIntoView({WidthOf(image), HeightOf(image), shown}, PrepareRasterArt(rasterArt, shown, HeightOf(image)));
    // A cancel gets no message, but like a failure it answers false.
    if (result == kRenderNoMemory || result == kRenderFailed)
        ShowFailure(result == kRenderNoMemory ? kHostHasNoMemory : kHostCannotRender);
    else if (Host<ZVPreferenceSuite>().GetBeepWhenDone())
        MessageBeep(0);
    return result == kRenderDone;
}

// --- For an export

// The pasteboard, with as much more on every side as it takes to hold what is asked for, and a pixel around that.
static ZVRect GrownAround(const ZVRect& asked, const ZVRect& pasteboard)
{
    // The largest overhang of the four sides, negative when all lies inside. If 5 pixels are asked
    // for to the left of the pasteboard, the margin is 6 on every side, which keeps the pasteboard
    // in the middle of the image.
    const int32_t lacking = std::max({pasteboard.left - asked.left, pasteboard.top - asked.top,
                                      asked.right - pasteboard.right, asked.bottom - pasteboard.bottom});
    const int32_t margin = lacking > 0 ? lacking + 1 : 0;
    return {pasteboard.left - margin, pasteboard.top - margin, pasteboard.right + margin, pasteboard.bottom + margin};
}

RenderResult RasterView::RenderToPixelWorld(const ZVRect* rect, ZVPixelWorld* world, int32_t selectedOnly, float scaleX,
                                            float scaleY)
{
    const auto& worlds = Host<ZVPixelWorldSuite>();
    HostPixels target = {.order = HostPixels::BlueGreenRedZero};
    int16_t width = 0, height = 0;
    worlds.GetBits(world, &target.first);
    worlds.GetRowBytes(world, &target.rowBytes);
    worlds.GetSize(world, &width, &height);
    // A row may be longer than its pixels, but not shorter: the copy writes four bytes for each
    // without looking at the row's end.
    if (!target.first || target.rowBytes < width * kPixelBytes)
        return kRenderFailed;
    // White from the start, since the window may cover less than these pixels, and after a cancel
    // the remaining rows are not written.
    std::memset(target.first, kPaper, size_t(target.rowBytes) * height);
    worlds.SetOwner(world, 1);

    const ZVRect pasteboard = PasteboardOf(view);
    ZVRect asked = ScaledOut(*rect, scaleX, scaleY);
    // Just the corner is kept from the scaled rectangle. The size is the pixel world's own, as
    // rounding could make the rectangle a pixel larger and the copy would then run over the end.
    asked = {asked.left, asked.top, asked.left + width, asked.top + height};
    const ZVRect image = GrownAround(asked, ScaledOut(pasteboard, scaleX, scaleY));
    const RasterFrame frame(WidthOf(image), HeightOf(image), PartWithin(asked, image));
    std::optional<RasterOutputDesc> output = frame.DescribeForExport(scaleX > 1 && scaleY > 1);
    // The window may be rendered from under the progress dialog, and a context serves one renderer at a time.
    const NiOwnedContext ownContext = NewRasterContext();
    if (!output || !ownContext)
        return kRenderNoMemory;

    // A picture in the window's own pixels is the window's. Others have everything where the page has it.
    const bool isAsInWindow = scaleX == 1 && scaleY == 1;
    const ZVPoint2D middle = MiddleWithin(view, *rect, scaleX, scaleY), shift = PictureShiftOf(view);
    // The pasteboard gets its exact scaled size, fractions included, though the image has whole
    // pixels. The camera is widened by the answer: an image twice as wide as the pasteboard gives
    // a field of 2.
    const float field =
        frame.PlacePasteboard(*output, {float(WidthOf(pasteboard)) * scaleX, float(HeightOf(pasteboard)) * scaleY},
                              {middle.x + shift.x, middle.y + shift.y - (isAsInWindow ? 0 : LoweringOf(*output))});
    const NiSampler artSampler = isAsInWindow ? SampleSheetAtCorners : SampleSheet;
    // No textures are passed, so those of the window stay with the window's context and its next
    // picture.
    return RenderScene({*ownContext, SceneOf(view), CameraOf(view), selectedOnly != 0, artSampler, field}, *output,
                       frame.window, target);
}

// --- Clicks

bool RasterView::HitTest(int32_t x, int32_t y, ZVObject** object, ZVPoint3D* point)
{
    const ZVRect pasteboard = PasteboardOf(view);
    // From window pixels, where y grows downward, to pixels from the pasteboard's lower left
    // corner: with its bottom at 410, a click at y 110 lies 300 up.
    const ZVPoint2D click = {float(x - pasteboard.left), float(pasteboard.bottom - y)};
    // Pixels for one unit of the page, from the height alone: 648 pixels give 0.5, so a click at
    // 100 is 200 on the page.
    const float scale = float(HeightOf(pasteboard)) / kPageSide;
    const SceneHit hit = HitScene(SceneOf(view), CameraOf(view), click, scale);
    *object = hit.object;
    // The caller may pass null for the point, but not for the object, which is written even
    // without a hit.
    if (hit.object && point)
        *point = {click.x / scale, click.y / scale, hit.depth};
    return hit.object != nullptr;
}
