#include "App/Document/Export/WindowArt.h"

#include "App/Document/Export/ViewPicture.h"
#include "App/Document/Window/DocumentWindow.h"

DocumentWindow* AsDocument(ViewWindow& window)
{
    return window.GetResourceId() == kDocumentWindowId ? window.GetDocument() : nullptr;
}

// The pasteboard of a document has its origin in a corner, that of an object in the middle.
Point2D PrintOrigin(ViewWindow& window)
{
    const IntPoint middle =
        AsDocument(window) ? IntPoint{window.pasteboardWidth / 2, window.pasteboardHeight / 2} : IntPoint();
    return {-static_cast<float>(middle.x) - static_cast<float>(window.printRect.left),
            static_cast<float>(window.printRect.bottom) - static_cast<float>(middle.y)};
}

WindowArt::WindowArt(ViewWindow& window)
{
    DocumentWindow* const document = AsDocument(window);
    if (document && !(document->ShowsRenderedArt() && document->artwork && !document->needsRender)) {
        Render(*document);
        return;
    }
    list = window.GetArtList();
    attributes = window.GetArtworkAttributes();
}

// With a table of its own: the window's may be older than the scene's, with which it has to begin.
void WindowArt::Render(DocumentWindow& document)
{
    std::unique_ptr<PaintAttributeTable> windowsOwn = std::move(document.artworkAttributes);
    ownList.reset(list = RenderSceneToArt(document, false));
    ownAttributes = std::exchange(document.artworkAttributes, std::move(windowsOwn));
    attributes = ownAttributes.get();
}

WindowArt WindowArt::OfRasterView(DocumentWindow& document)
{
    WindowArt art;
    std::unique_ptr<RasterArt> picture = AskForPlacedPicture(document);
    if (!picture)
        return art;
    art.ownList.reset(new ArtList);
    if (!art.ownList || art.ownList->AppendNew(picture.release()) != 0) {
        userInterface->NoMemoryAlert();
        return art;
    }
    art.list = art.ownList.get();
    art.attributes = document.scene->attributeTable.get();
    return art;
}

WindowArt WindowArt::Of(ViewWindow& window)
{
    DocumentWindow* const document = AsDocument(window);
    return document && !document->IsVectorViewType() ? OfRasterView(*document) : WindowArt(window);
}
