#pragma once

#include "App/Art/Picture/RasterArt.h"
#include "App/Document/Export/ExportQuestions.h"

#include <memory>
#include <optional>

class DocumentWindow;
class Scene3D;
class ViewHandlerAdapter;

// Pictures that a document's view type makes off the screen. Rectangles are in content coordinates.

enum OffscreenResult { kOffscreenDone = 0, kOffscreenNoMemory = 1, kOffscreenCancelled = 2, kOffscreenNothing = 3 };
enum OffscreenOption { kOffscreenScene = 0, kOffscreenSelection = 1 };

// With that many pixels for each of the view. Answers an OffscreenResult, or a failure of the view type's own.
int OffscreenExport(ViewHandlerAdapter& handlers, std::unique_ptr<RasterArt>& picture, const IntRect& rect,
                    OffscreenOption option, float scaleX, float scaleY);

// Around where the window shows the scene, or its selection, within the pasteboard.
IntRect PictureRectOf(const DocumentWindow& document, const Scene3D& scene, bool selectedOnly);

Rect2D PageRectOf(const DocumentWindow& document, const IntRect& rect);
std::unique_ptr<RasterArt> PlacedOnPage(std::unique_ptr<RasterArt> picture, const Rect2D& area); // null stays null

// In pixels, of a picture that covers so many points: for a file of pixels, or for a page. Nothing after a cancel.
std::optional<PictureSize> AskForSizeOfPicture(double widthInPoints, double heightInPoints, bool isForPage);

// Of the whole scene, in a size that the user chooses. Null after a cancel, and after a failure, which has been told.
std::unique_ptr<RasterArt> AskForPixelPicture(DocumentWindow& document);  // for a file of pixels
std::unique_ptr<RasterArt> AskForPlacedPicture(DocumentWindow& document); // at its place on the page
