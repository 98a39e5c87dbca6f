/*
 * Makes the forms in which a selection is copied: a small scene, artwork text, or a picture.
 * CopySelection comes first, and its scene is what the other forms start from. For vector view
 * types RenderCopy turns it into art, which is then written or rasterized; for the others
 * PictureOfCopy has the view type draw the selection in the document. Both kinds of picture share
 * one rule for their resolution, which drops when the area is large.
 */
#include "App/Document/Export/SelectionCopy.h"

#include "App/Art/Picture/RasterArt.h"
#include "App/Commands/State/WithoutFlags.h"
#include "App/Document/Export/ViewPicture.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Dialogs/Progress.h"
#include "App/Geometry/Saturate.h"
#include "App/IO/Export/WriteArtwork.h"
#include "App/Render/RenderDriver.h"
#include "App/Scene/Light.h"
#include "App/System/ScopedValue.h"

#include <algorithm>
#include <cmath>

constexpr float kPointsPerInch = 72;

// What is so large that it would have more pixels than that gets fewer to the inch.
static float CopiedPixelsPerPoint(const Rect2D& place, float mostPixels)
{
    // At least one square point is assumed, so an empty place doesn't lead to a division by zero.
    const float area = std::max((place.x1 - place.x0) * (place.y1 - place.y0), 1.0f);
    // With a setting of 300 the first value is 4.17. A place of 2000 by 2000 points and a limit of
    // 20e6 pixels give √5 = 2.24, which is smaller and wins: about 161 to the inch instead of 300.
    return std::min(static_cast<float>(preferences.exportSetting) / kPointsPerInch, std::sqrt(mostPixels / area));
}

static int32_t ResolutionOf(float pixelsPerPoint)
{
    return std::max(SaturatingInt(pixelsPerPoint * kPointsPerInch + 0.5), 1);
}

// As large on the page as what it shows.
static void SetPixelsPerPoint(RasterArt& picture, float pixelsPerPoint)
{
    picture.resolution = ResolutionOf(pixelsPerPoint);
    // The picture comes with one unit to the pixel. At 2 pixels to the point it is scaled by 1/2,
    // so that 400 pixels cover 200 points.
    picture.Scale(Point2D(1, 1) * (1 / pixelsPerPoint));
}

std::unique_ptr<Scene3D> CopySelection(DocumentWindow& document, LockedItems locked, FirstAttribute first)
{
    std::unique_ptr<Scene3D> copy(new Scene3D);
    if (copy && document.scene->CopySelectedInto(*copy, locked == LockedItems::kStay) == 0) {
        // The copied objects refer to attributes of the document's table, so the whole table is
        // cloned and then compacted to what they use. If any step fails, the partial copy goes
        // with its pointer.
        copy->attributeTable.reset(document.scene->attributeTable->Clone());
        if (copy->attributeTable && copy->CompactAttributes(nullptr, first == FirstAttribute::kStays))
            return copy;
    }
    userInterface->NoMemoryAlert();
    return nullptr;
}

WindowArt RenderCopy(DocumentWindow& document, Scene3D& copy)
{
    // The copy has no lights of its own, so it borrows the document's for the rendering. The
    // second swap must follow at once, as the document is without its lights in between.
    std::swap(copy.lights, document.scene->lights);
    WindowArt art = WindowArt::OfScene(document, copy);
    std::swap(copy.lights, document.scene->lights);
    if (RasterForgetProc)
        RasterForgetProc(copy); // which isn't drawn again, but may stay on the clipboard
    return art;
}

GlobalHandle WriteCopiedArt(ViewWindow& window, const WindowArt& art)
{
    // The block starts with no bytes and is filled by the writer. The handle returned is this same
    // one, which the caller then owns; after a failed write it is freed here.
    const GlobalHandle block = GlobalAlloc(GMEM_MOVEABLE | GMEM_DDESHARE, 0);
    if (!block) {
        userInterface->NoMemoryAlert();
        return nullptr;
    }
    const ScopedValue lent(art.attributes->dictionary, window.GetColorDictionary());
    const PagePlace page = {
        window.pasteboardWidth, window.pasteboardHeight, {window.printRect.left, window.printRect.bottom}};
    if (WriteArtListAsEps(*art.list, *art.attributes, false, page, block))
        return block;
    GlobalFree(block);
    return nullptr;
}

std::unique_ptr<RasterArt> RasterizeCopiedArt(const WindowArt& art)
{
    constexpr float kMostPixels = 20e6f; // a large sheet at 300 to the inch
    Rect2D place;
    art.list->GetBoundsExact(place, false, art.attributes);
    const float scale = CopiedPixelsPerPoint(place, kMostPixels);
    std::unique_ptr<RasterArt> picture(RasterizeArtList(*art.list, *art.attributes, scale, scale, nullptr));
    if (picture)
        SetPixelsPerPoint(*picture, scale);
    else
        userInterface->NoMemoryAlert();
    return picture;
}

std::unique_ptr<RasterArt> PictureOfCopy(DocumentWindow& document, Scene3D& copy, LockedItems locked)
{
    constexpr float kMostPixels = 66e6f; // the whole pasteboard at the highest setting
    // With the switch off, OffscreenExport opens no progress display for a copy.
    const ScopedValue withoutProgress(plugInProgressSwitch, false);
    WithoutFlags unlocked(kObjectLocked); // or view types leave them out of a selection
    // Taken from the document and not from the copy, because PictureOfArea draws the document's
    // own scene. With kStay the flags are left, and locked objects stay out of the picture.
    if (locked == LockedItems::kCome)
        unlocked.TakeFrom(*document.scene);
    Rect2D area = PictureAreaOf(document, copy, false);
    if (!HasExtent(area))
        return nullptr;
    const float pixelsPerPoint = CopiedPixelsPerPoint(area, kMostPixels);
    const PictureSize size = SizeInWholePixels(area, ResolutionOf(pixelsPerPoint));
    std::unique_ptr<RasterArt> picture;
    if (PictureOfArea(document, picture, area, kOffscreenSelection, size.width, size.height) == kOffscreenNoMemory)
        userInterface->NoMemoryAlert();
    if (picture)
        SetPixelsPerPoint(*picture, pixelsPerPoint);
    return picture;
}
