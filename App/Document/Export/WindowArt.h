#pragma once

#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Picture/RasterArt.h"

#include <memory>

class DocumentWindow;
class Scene3D;
class ViewWindow;

// What a window shows, as art for a file or a printer: its own list, or one that was made for the purpose.
class WindowArt {
public:
    // As vectors: an object's artwork, a document's preview while that is up to date, or else its scene rendered anew.
    explicit WindowArt(ViewWindow& window);
    WindowArt(std::unique_ptr<ArtList> art, std::unique_ptr<PaintAttributeTable> paint)
        : list(art.get()),
          attributes(paint.get()),
          ownList(std::move(art)),
          ownAttributes(std::move(paint))
    {
    }
    // Rendered with the document's camera.
    static WindowArt OfScene(DocumentWindow& document, Scene3D& scene, bool selectedOnly = false);
    static WindowArt OfPicture(DocumentWindow& document, std::unique_ptr<RasterArt> picture); // false for null
    // The picture that a document's view type makes, where it lies on the page. The user chooses its size.
    static WindowArt OfRasterView(DocumentWindow& document);
    static WindowArt Of(ViewWindow& window); // whichever suits its view type

    // False after a cancel, and after a failure, which the user has been told of.
    explicit operator bool() const { return list != nullptr; }

    ArtList* list = nullptr;
    PaintAttributeTable* attributes = nullptr;

private:
    WindowArt() = default;
    void KeepWhatShows(); // with tiles in place of patterns

    std::unique_ptr<ArtList> ownList;
    std::unique_ptr<PaintAttributeTable> ownAttributes;
};

DocumentWindow* AsDocument(ViewWindow& window); // null for an object's window

// Added to a place on the pasteboard, it gives that from the bottom left corner of what is printed of the page.
Point2D PrintOrigin(ViewWindow& window);
