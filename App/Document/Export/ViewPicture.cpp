#include "App/Document/Export/ViewPicture.h"

#include "App/Art/Picture/RasterData.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Dialogs/Progress.h"
#include "App/Framework/Drawing/OffscreenBitmap.h"
#include "App/Geometry/Saturate.h"
#include "App/PlugIn/Suites/Faces.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/System/ScopedValue.h"
#include "Resources/StringIds.h"

namespace {

constexpr uint16_t kPictureDepth = 32;
constexpr int32_t kProgressTotal = 100;
constexpr double kScreenPixelsPerPoint = 96.0 / 72;
constexpr double kTooManyPixelsPerPoint = 6.32;

// What the size that the user enters is for.
struct Purpose {
    int32_t bytesPerPixel;
    double renderedPerEntered;
};
constexpr Purpose kForPixelFile = {3, 1}, kForPage = {4, 1 / kScreenPixelsPerPoint};

int32_t Rounded(double value)
{
    return SaturatingInt(value + 0.5);
}

std::optional<PictureSize> AskSize(double widthInPoints, double heightInPoints, const Purpose& purpose)
{
    for (;;) {
        PictureSize size = {Rounded(Rounded(widthInPoints) * kScreenPixelsPerPoint),
                            Rounded(Rounded(heightInPoints) * kScreenPixelsPerPoint)};
        if (!AskPictureSize(purpose.bytesPerPixel, size))
            return std::nullopt;
        size.width = Rounded(size.width * purpose.renderedPerEntered);
        size.height = Rounded(size.height * purpose.renderedPerEntered);
        if (size.width / widthInPoints < kTooManyPixelsPerPoint &&
            size.height / heightInPoints < kTooManyPixelsPerPoint)
            return size;
        userInterface->ErrorAlert(kErrorPictureTooLarge);
    }
}

std::unique_ptr<RasterArt> AskForPicture(DocumentWindow& document, const IntRect& rect, const Purpose& purpose)
{
    const auto width = static_cast<float>(WidthOf(rect)), height = static_cast<float>(HeightOf(rect));
    const float zoom = document.ZoomFactor();
    const std::optional<PictureSize> size =
        rect.IsEmpty() ? std::nullopt : AskSize(width / zoom, height / zoom, purpose);
    if (!size)
        return nullptr;

    const ScopedValue showsProgress(plugInProgressSwitch, true);
    std::unique_ptr<RasterArt> picture;
    const int result =
        OffscreenExport(*document.viewHandlers, picture, rect, kOffscreenScene, static_cast<float>(size->width) / width,
                        static_cast<float>(size->height) / height);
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
                    OffscreenOption option, float scaleX, float scaleY)
{
    const ViewTypeRecord* const type = handlers.GetViewType(handlers.ActiveIndex());
    const int32_t width = Rounded(static_cast<double>(WidthOf(rect)) * scaleX);
    const int32_t height = Rounded(static_cast<double>(HeightOf(rect)) * scaleY);
    if (!type || !type->RenderToPixelWorld || width <= 0 || height <= 0)
        return kOffscreenNothing;
    if (width > INT16_MAX || height > INT16_MAX)
        return kOffscreenNoMemory;

    std::optional<ProgressScope> progress;
    if (plugInProgressSwitch)
        progress.emplace(kProgressMessageRendering, kProgressTotal);
    const BusyCursorGuard busy;
    const std::unique_ptr<PixelMap> bitmap(NewOffscreenBitmap(kPictureDepth, static_cast<int16_t>(width),
                                                              static_cast<int16_t>(height), true, kDirectBitmap));
    if (!bitmap)
        return kOffscreenNoMemory;

    bitmap->BeginDraw();
    const int result = handlers.RenderToPixelWorld(rect, ToFace(bitmap.get()), option, scaleX, scaleY);
    bitmap->EndDraw();
    if (result != kOffscreenDone)
        return result;
    picture.reset(bitmap->MakeRasterArt(static_cast<float>(width), static_cast<float>(height)));
    if (picture)
        return kOffscreenDone;
    return ProgressPollCancel() ? kOffscreenCancelled : kOffscreenNoMemory;
}

IntRect PictureRectOf(const DocumentWindow& document, const Scene3D& scene, bool selectedOnly)
{
    const IntRect content = Enlarged(document.GetContentRect(), -1);
    IntRect shown, rect; // what lies close to the eye may reach to the ends of the numbers
    if (IntRectIntersect(scene.GetScreenRect(*document.cameraMapping, selectedOnly), Enlarged(content, 2), shown))
        IntRectIntersect({shown.left - 1, shown.top - 1, shown.right + 2, shown.bottom + 2}, content, rect);
    return rect;
}

Rect2D PageRectOf(const DocumentWindow& document, const IntRect& rect)
{
    const Point2D low = document.cameraMapping->DeviceToPage({rect.left, rect.bottom});
    const Point2D high = document.cameraMapping->DeviceToPage({rect.right, rect.top});
    return {low.x, low.y, high.x, high.y};
}

std::unique_ptr<RasterArt> PlacedOnPage(std::unique_ptr<RasterArt> picture, const Rect2D& area)
{
    if (!picture)
        return nullptr;
    Matrix4 toPage;
    toPage.Scale((area.x1 - area.x0) / static_cast<double>(picture->raster->Width()),
                 (area.y1 - area.y0) / static_cast<double>(picture->raster->Height()), 1);
    toPage.Translate(area.x0, area.y1, 0); // it hangs from its top left corner
    picture->Transform(toPage, false);
    return picture;
}

std::optional<PictureSize> AskForSizeOfPicture(double widthInPoints, double heightInPoints, bool isForPage)
{
    return AskSize(widthInPoints, heightInPoints, isForPage ? kForPage : kForPixelFile);
}

std::unique_ptr<RasterArt> AskForPixelPicture(DocumentWindow& document)
{
    return AskForPicture(document, PictureRectOf(document, *document.scene, false), kForPixelFile);
}

std::unique_ptr<RasterArt> AskForPlacedPicture(DocumentWindow& document)
{
    const IntRect rect = PictureRectOf(document, *document.scene, false);
    return PlacedOnPage(AskForPicture(document, rect, kForPage), PageRectOf(document, rect));
}
