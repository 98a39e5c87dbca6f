#pragma once

#include "App/Art/Picture/RasterArt.h"
#include "App/Document/Export/ExportQuestions.h"

#include <memory>
#include <optional>

class DocumentWindow;
class Scene3D;
class ViewHandlerAdapter;

// Pictures that a document's view type makes off the screen.

enum OffscreenResult { kOffscreenDone = 0, kOffscreenNoMemory = 1, kOffscreenCancelled = 2, kOffscreenNothing = 3 };
enum OffscreenOption { kOffscreenScene = 0, kOffscreenSelection = 1 };

// Pixels of a picture, which may begin anywhere within one that it would have had.
struct PicturePart {
    Point2D start; // from the top left
    IntPoint size;
};

// Of a rectangle of the content, with that many pixels for each of the view; of these pixels, only a part if there is
// one. Answers an OffscreenResult, or a failure of the view type's own.
int OffscreenExport(ViewHandlerAdapter& handlers, std::unique_ptr<RasterArt>& picture, const IntRect& rect,
                    OffscreenOption option, float scaleX, float scaleY, const PicturePart* part = nullptr);
// The same of an area of the page, in so many pixels.
int PictureOfArea(const DocumentWindow& document, std::unique_ptr<RasterArt>& picture, const Rect2D& area,
                  OffscreenOption option, int32_t width, int32_t height);

Rect2D PasteboardOf(const DocumentWindow& document);

// Around what shows of the scene, or of its selection; without extent when nothing does.
Rect2D PictureAreaOf(const DocumentWindow& document, Scene3D& scene, bool selectedOnly);

inline bool HasExtent(const Rect2D& area)
{
    return area.x0 < area.x1 && area.y0 < area.y1;
}

std::unique_ptr<RasterArt> PlacedOnPage(std::unique_ptr<RasterArt> picture, const Rect2D& area); // null stays null

// What to propose for a picture of the area, which grows to whole pixels: so nothing is stretched or cut off.
PictureSize SizeInWholePixels(Rect2D& area, int32_t resolution);
// As the user wants it, for a file of pixels or for a page. Nothing after a cancel.
std::optional<PictureSize> AskForSizeOfPicture(Rect2D& area, bool isForPage);

// Of the whole scene, in a size that the user chooses. Null after a cancel, and after a failure, which has been told.
std::unique_ptr<RasterArt> AskForPixelPicture(DocumentWindow& document);  // for a file of pixels
std::unique_ptr<RasterArt> AskForPlacedPicture(DocumentWindow& document); // at its place on the page
