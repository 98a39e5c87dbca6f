/*
 * Gets pictures of a document from the renderer of its view type. The area to show is found first,
 * then grown to whole pixels and offered to the user with a size. PictureOfArea translates that
 * area into window pixels, scales and an offset, and OffscreenExport draws into a bitmap and cuts
 * the wanted part out of it. The area is passed by reference through these steps, and whoever
 * places the result on the page must use the grown one.
 */
#include "App/Document/Export/ViewPicture.h"

#include "App/Art/Picture/RasterData.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Dialogs/Progress.h"
#include "App/Framework/Drawing/OffscreenBitmap.h"
#include "App/Geometry/Saturate.h"
#include "App/PlugIn/Suites/Faces.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/Scene/ShownArea.h"
#include "App/System/ScopedValue.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr uint16_t kPictureDepth = 32;
constexpr int32_t kProgressTotal = 100;
constexpr int32_t kScreenResolution = 96;
constexpr double kPointsPerInch = 72;
constexpr double kTooManyPixelsPerPoint = 6.32;
constexpr int32_t kBytesInPixelFile = 3, kBytesOnPage = 4; // of a pixel

int32_t Rounded(double value)
{
    return SaturatingInt(value + 0.5);
}

bool IsCutOff(const DocumentWindow& document, const Rect2D& area)
{
    // Both corners must lie within the area; a scene that shows nothing isn't cut off.
    const std::optional<Rect2D> shown = ShownAreaOf(*document.scene, document.cameraMapping->camera, false);
    return shown && !(area.Contains(shown->MinCorner()) && area.Contains(shown->MaxCorner()));
}

std::unique_ptr<RasterArt> AskForPicture(DocumentWindow& document, Rect2D& area, bool isForPage)
{
    if (!HasExtent(area)) { // as of solids that have only strokes
        application->ErrorAlert(kStringsFailures, kFailureRendering);
        return nullptr;
    }
    if (IsCutOff(document, area))
        userInterface->ErrorAlert(kErrorPictureCutOff);
    // This grows the caller's area too, and the rendering below must use the grown one to match
    // the size in pixels.
    const std::optional<PictureSize> size = AskForSizeOfPicture(area, isForPage);
    if (!size)
        return nullptr;

    const ScopedValue showsProgress(plugInProgressSwitch, true);
    std::unique_ptr<RasterArt> picture;
    const int result = PictureOfArea(document, picture, area, kOffscreenScene, size->width, size->height);
    // The picture itself decides, and the result only explains why there is none. A cancel passes
    // in silence.
    if (picture)
        picture->resolution = size->resolution;
    else if (result == kOffscreenNoMemory)
        userInterface->NoMemoryAlert();
    else if (result != kOffscreenCancelled)
        application->ErrorAlert(kStringsFailures, kFailureRendering);
    return picture;
}

} // namespace

int OffscreenExport(ViewHandlerAdapter& handlers, std::unique_ptr<RasterArt>& picture, const IntRect& rect,
                    OffscreenOption option, float scaleX, float scaleY, const PicturePart* part)
{
    const ViewTypeRecord* const type = handlers.GetViewType(handlers.ActiveIndex());
    const int32_t width = Rounded(static_cast<double>(WidthOf(rect)) * scaleX);
    const int32_t height = Rounded(static_cast<double>(HeightOf(rect)) * scaleY);
    // A view type without a renderer and a rectangle that rounds to no pixels are treated alike:
    // there is nothing to draw.
    if (!type || !type->RenderToPixelWorld || width <= 0 || height <= 0)
        return kOffscreenNothing;
    // The bitmap takes its sides as 16-bit numbers, so a side above 32767 is refused before the
    // casts below could cut it short.
    if (width > INT16_MAX || height > INT16_MAX)
        return kOffscreenNoMemory;

    // Held in an optional so that the display, if wanted at all, lasts to the end of the function
    // and not just of the if.
    std::optional<ProgressScope> progress;
    if (plugInProgressSwitch)
        progress.emplace(kProgressMessageRendering, kProgressTotal);
    const BusyCursorGuard busy;
    const std::unique_ptr<PixelMap> bitmap(NewOffscreenBitmap(kPictureDepth, static_cast<int16_t>(width),
                                                              static_cast<int16_t>(height), true, kDirectBitmap));
    if (!bitmap)
        return kOffscreenNoMemory;

    const PicturePart cut = part ? *part : PicturePart{{}, {width, height}};
    // The bitmap can be cut only at whole pixels, so the drawing is shifted by what is left over.
    // A start of 10.3 gives corner 10 and a shift of -0.3; 10.7 gives 11 and +0.3.
    const IntPoint corner = {Rounded(cut.start.x), Rounded(cut.start.y)};
    const Point2D shift(static_cast<float>(corner.x) - cut.start.x, static_cast<float>(corner.y) - cut.start.y);
    bitmap->BeginDraw();
    const int result = handlers.RenderToPixelWorld(rect, ToFace(bitmap.get()), option, scaleX, scaleY, shift);
    bitmap->EndDraw();
    if (result != kOffscreenDone)
        return result;
    picture.reset(bitmap->MakeRasterArt(static_cast<float>(cut.size.x), static_cast<float>(cut.size.y), corner));
    if (picture)
        return kOffscreenDone;
    // Without a picture the two causes look the same here, and only the progress can tell a cancel
    // from a lack of memory.
    return ProgressPollCancel() ? kOffscreenCancelled : kOffscreenNoMemory;
}

// Rounding leaves what should be 1 a little beside it.
static float ScaleOf(double pixels)
{
    // So 0.999997 becomes exactly 1. PictureOfArea compares the scales with 1 and would otherwise
    // miss the case in which the window's own pixels are wanted.
    constexpr double kSame = 1e-5;
    return std::abs(pixels - 1) < kSame ? 1 : static_cast<float>(pixels);
}

static Rect2D PageRectOf(const DocumentWindow& document, const IntRect& rect)
{
    // Window coordinates grow downwards and page coordinates upwards, so the bottom of the
    // rectangle gives the lower y.
    const Point2D low = document.cameraMapping->DeviceToPage({rect.left, rect.bottom});
    const Point2D high = document.cameraMapping->DeviceToPage({rect.right, rect.top});
    return {low.x, low.y, high.x, high.y};
}

// The view type draws whole pixels of the window, at any zoom, and the area begins and ends within them. A picture in
// just these pixels is the window's own.
int PictureOfArea(const DocumentWindow& document, std::unique_ptr<RasterArt>& picture, const Rect2D& area,
                  OffscreenOption option, int32_t width, int32_t height)
{
    if (!HasExtent(area))
        return kOffscreenNothing;
    // Take an area from x = 10.25 to 20.25 at one window pixel to the point, wanted 20 pixels
    // wide. The rectangle around it runs from 10 to 21, perPointX is 2, scaleX is 2 * 11 / 11 = 2,
    // and the part starts (10.25 - 10) * 2 = 0.5 pixels into the bitmap.
    const IntRect rect = document.cameraMapping->PageRectToDevice(area);
    const Rect2D around = PageRectOf(document, rect);
    const double perPointX = width / (area.x1 - area.x0), perPointY = height / (area.y1 - area.y0);
    const float scaleX = ScaleOf(perPointX * (around.x1 - around.x0) / WidthOf(rect));
    const float scaleY = ScaleOf(perPointY * (around.y1 - around.y0) / HeightOf(rect));
    // Rows of the bitmap count from the top, so the vertical start is measured down from the upper
    // edges.
    PicturePart part = {
        {static_cast<float>((area.x0 - around.x0) * perPointX), static_cast<float>((around.y1 - area.y1) * perPointY)},
        {width, height}};
    // With whole starts the shift in OffscreenExport is zero, and the drawing stays on the
    // window's pixel grid.
    if (scaleX == 1 && scaleY == 1)
        part.start = {std::round(part.start.x), std::round(part.start.y)};
    return OffscreenExport(*document.viewHandlers, picture, rect, option, scaleX, scaleY, &part);
}

Rect2D PasteboardOf(const DocumentWindow& document)
{
    return PageRectOf(document, Enlarged(document.GetContentRect(), -1));
}

// A view type looks at the middle of the pasteboard, and a side of all that it sees has 32767 pixels at most: enough
// for as much again on every side. What reaches farther, such as a floor on which all stands, is cut off at the
// pasteboard.
Rect2D PictureAreaOf(const DocumentWindow& document, Scene3D& scene, bool selectedOnly)
{
    const Rect2D pasteboard = PasteboardOf(document);
    const Point2D size = pasteboard.MaxCorner() - pasteboard.MinCorner();
    // For a pasteboard from 0 to 1000 this runs from -1000 to 2000. Objects from -500 to 1200 are
    // within it and shown whole; objects from -3000 to 500 are not, and the picture is cut to 0 to
    // 500.
    const Rect2D seen(pasteboard.MinCorner() - size, pasteboard.MaxCorner() + size);
    const std::optional<Rect2D> shown = ShownAreaOf(scene, document.cameraMapping->camera, selectedOnly);
    if (shown && seen.Contains(shown->MinCorner()) && seen.Contains(shown->MaxCorner()))
        return *shown;
    if (!shown || !shown->Overlaps(pasteboard))
        return {};
    return {std::max(shown->x0, pasteboard.x0), std::max(shown->y0, pasteboard.y0), std::min(shown->x1, pasteboard.x1),
            std::min(shown->y1, pasteboard.y1)};
}

std::unique_ptr<RasterArt> PlacedOnPage(std::unique_ptr<RasterArt> picture, const Rect2D& area)
{
    if (!picture)
        return nullptr;
    Matrix4 toPage;
    // One pixel is one unit before this, so dividing by the raster's size makes the picture
    // exactly as large as the area. Scaling comes before the move, or the corner's position would
    // be scaled as well.
    toPage.Scale((area.x1 - area.x0) / static_cast<double>(picture->raster->Width()),
                 (area.y1 - area.y0) / static_cast<double>(picture->raster->Height()), 1);
    toPage.Translate(area.x0, area.y1, 0); // it hangs from its top left corner
    picture->Transform(toPage, false);
    return picture;
}

PictureSize SizeInWholePixels(Rect2D& area, int32_t resolution)
{
    // Widens one side evenly at both ends. At 96 to the inch a pixel is 0.75 points: a length of
    // 10 needs 13.33 pixels, gets 14, which are 10.5 points, and so grows by 0.25 at each end. An
    // excess below a hundredth of a pixel adds none, and a length of zero still gets one pixel.
    const auto grow = [resolution](float& low, float& high) {
        constexpr double kRounding = 0.01; // of a pixel
        const double pixel = kPointsPerInch / resolution, length = static_cast<double>(high) - low;
        const double count = std::max(std::ceil(length / pixel - kRounding), 1.0);
        const auto spare = static_cast<float>((count * pixel - length) / 2);
        low -= spare;
        high += spare;
        return SaturatingInt(count);
    };
    return {grow(area.x0, area.x1), grow(area.y0, area.y1), resolution};
}

std::optional<PictureSize> AskForSizeOfPicture(Rect2D& area, bool isForPage)
{
    // Done once, outside the loop, so that the area doesn't change with further attempts. Each
    // side is then at least about a pixel long, which keeps the divisions below from meeting a
    // zero.
    const PictureSize proposal = SizeInWholePixels(area, kScreenResolution);
    const double widthInPoints = area.x1 - area.x0, heightInPoints = area.y1 - area.y0;
    for (;;) {
        // Every attempt begins with the proposal again, not with the size just refused. Only an
        // accepted size or Cancel ends the loop. For 100 points, 631 pixels pass and 640 do not.
        PictureSize size = proposal;
        if (!AskPictureSize(isForPage ? kBytesOnPage : kBytesInPixelFile, size))
            return std::nullopt;
        if (size.width / widthInPoints < kTooManyPixelsPerPoint &&
            size.height / heightInPoints < kTooManyPixelsPerPoint)
            return size;
        userInterface->ErrorAlert(kErrorPictureTooLarge);
    }
}

std::unique_ptr<RasterArt> AskForPixelPicture(DocumentWindow& document)
{
    Rect2D area = PictureAreaOf(document, *document.scene, false);
    return AskForPicture(document, area, false);
}

std::unique_ptr<RasterArt> AskForPlacedPicture(DocumentWindow& document)
{
    Rect2D area = PictureAreaOf(document, *document.scene, false);
    std::unique_ptr<RasterArt> picture = AskForPicture(document, area, true);
    // The area is by now the grown one that the pixels cover; with the original the picture would
    // be squeezed slightly. A null picture passes through as null.
    return PlacedOnPage(std::move(picture), area);
}
