#include "App/Document/Export/WindowArt.h"

#include "App/Art/Lists/PreparedArt.h"
#include "App/Document/Export/ViewPicture.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Dialogs/Progress.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Render/RenderDriver.h"
#include "App/System/Failure.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>

namespace {

// A scene as a document would show it. The paint goes into a new table: the one of the document's preview may be older
// than the scene's, with which it has to begin.
class SceneInDocument : public RenderWindow {
public:
    SceneInDocument(DocumentWindow& document, Scene3D& scene) : document(document), scene(scene) {}

    Scene3D& GetRenderScene() override { return scene; }
    Camera& GetRenderCamera() override { return document.GetCamera(); }
    const Matrix4& GetLightMatrix() const override { return document.lightMatrix; }
    bool ShowsRenderedArt() const override { return document.IsViewType(kViewNameVector); }
    PaintAttributeTable* GetRenderAttributes() override { return attributes.get(); }
    void SetRenderAttributes(PaintAttributeTable* table) override { attributes.reset(table); }
    void RenderFailed() override { SetCursorById(kCursorArrow); }

    std::unique_ptr<PaintAttributeTable> attributes;

private:
    DocumentWindow& document;
    Scene3D& scene;
};

bool HasPatterns(const ArtList& list, const PaintAttributeTable& attributes)
{
    IntList used;
    list.CollectAttrIndexes(used, false);
    return std::ranges::any_of(used, [&](int32_t index) { return attributes[index].fillColor.pattern; });
}

} // namespace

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
    if (!document || (document->IsViewType(kViewNameVector) && document->artwork && !document->needsRender)) {
        list = window.GetArtList();
        attributes = window.GetArtworkAttributes();
    } else {
        *this = OfScene(*document, *document->scene);
    }
    if (!document && ((list->GetFlagsUnion() & kArtHidden) || HasPatterns(*list, *attributes)))
        KeepWhatShows();
}

// Files and printers know neither hidden art nor patterns. The tiles bring paint of their own, which is not to stay in
// the document.
void WindowArt::KeepWhatShows()
{
    const int failure = FailureTrap::Run([this] {
        std::unique_ptr<ArtList> art(list->CloneFiltered(false, true));
        std::unique_ptr<PaintAttributeTable> paint(attributes->Clone());
        ExpandPatterns(*art, *paint);
        ownList = std::move(art);
        ownAttributes = std::move(paint);
    });
    list = ownList.get();
    attributes = ownAttributes.get();
    if (failure)
        userInterface->NoMemoryAlert();
}

WindowArt WindowArt::OfScene(DocumentWindow& document, Scene3D& scene, bool selectedOnly)
{
    const ProgressScope progress(kProgressMessageRendering, kFirstProgressTotal); // it may take long, and be cancelled
    SceneInDocument shown(document, scene);
    WindowArt art;
    art.ownList.reset(art.list = RenderSceneToArt(shown, selectedOnly));
    art.ownAttributes = std::move(shown.attributes);
    art.attributes = art.ownAttributes.get();
    return art;
}

WindowArt WindowArt::OfPicture(DocumentWindow& document, std::unique_ptr<RasterArt> picture)
{
    WindowArt art;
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

WindowArt WindowArt::OfRasterView(DocumentWindow& document)
{
    return OfPicture(document, AskForPlacedPicture(document));
}

WindowArt WindowArt::Of(ViewWindow& window)
{
    DocumentWindow* const document = AsDocument(window);
    return document && !document->IsVectorViewType() ? OfRasterView(*document) : WindowArt(window);
}
