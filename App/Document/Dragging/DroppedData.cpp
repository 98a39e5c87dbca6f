/*
 * Turns dropped or pasted data into commands of the window that receives it. Native text is read
 * into a scene of its own and goes through PasteObjects, while artwork text and pictures go
 * through an import command. A drag within the object list becomes either a move or a paste of
 * copies. All these paths end in Run, whose answer tells the caller whether the command was made
 * and carried out.
 */
#include "App/Document/Dragging/DroppedData.h"

#include "App/Commands/Structure/DropCommand.h"
#include "App/Commands/Structure/PasteObjectsCommand.h"
#include "App/Document/Clipboard/DibPictures.h"
#include "App/Document/Export/SelectionCopy.h"
#include "App/Document/Placing/ImportCommand.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/IO/Native/NativeDocument.h"
#include "App/IO/Native/NativeReader.h"
#include "App/System/Failure.h"

#include <istream>

namespace {

// A null command counts as a failure, so callers can pass on what a factory gave them without a
// test. DoCommand answers 0 for success.
bool Run(ViewWindow& window, Command* command)
{
    return command && window.DoCommand(command) == 0;
}

bool IsSurface(const BaseObject& object)
{
    const int type = object.GetType();
    return type == kTypePatMesh || type == kTypePolygon3D || type == kTypeRegion3D;
}

// Only objects and paint are kept. Null for text that has none, or is damaged.
std::unique_ptr<Scene3D> ReadNativeFromMemory(GlobalHandle text)
{
    std::unique_ptr<std::istream> stream = FileSpec::OpenInputStream(text);
    std::unique_ptr<Scene3D> read;
    // The scene reaches `read` only after a reading without losses that found at least one object.
    // Losses or an empty scene thus give null with no alert; the memory alert below is for a
    // missing stream, a trapped failure or attributes that could not be compacted.
    const auto work = [&] {
        auto scene = std::make_unique<Scene3D>();
        scene->attributeTable = std::make_unique<PaintAttributeTable>();
        Camera camera;
        OwningList<Light> lights;
        IntRect page;
        NativeReader reader(std::move(stream));
        reader.version = kVersionZV3F;
        const uint32_t losses = reader.ReadObject({*scene, camera, *scene->attributeTable, lights, page, page});
        if (!losses && !scene->children.IsEmpty())
            read = std::move(scene);
    };
    if (!stream || FailureTrap::Run(work) || (read && !read->CompactAttributes(nullptr, false))) {
        userInterface->NoMemoryAlert();
        return nullptr;
    }
    return read;
}

bool PasteObjects(DocumentWindow& document, std::unique_ptr<Scene3D> objects, const PasteObjectsCommand::Where& where)
{
    if (!objects)
        return false;
    // The objects are complete copies by now, so that deselecting the originals takes nothing away
    // from the paste.
    document.DoCommand(document.NewDeselectCommand());
    Command* const paste = document.NewCommand<PasteObjectsCommand>(*document.scene, *objects, where);
    // The unique_ptr lets go first, so that Release alone disposes of this function's hold on the
    // scene. That happens whether or not the command could be made.
    objects.release()->Release();
    return Run(document, paste);
}

bool CopyWithinList(ViewWindow& window, const DragList::Target& target)
{
    if (DocumentWindow* const document = AsDocument(window))
        return PasteObjects(*document, CopySelection(*document, LockedItems::kStay),
                            {static_cast<Object3D*>(target.object), target.placement, document->cameraMapping.get()});
    ArtList copies;
    if (window.GetArtwork()->CopySelectedInto(copies, true)) {
        userInterface->NoMemoryAlert();
        return false;
    }
    window.DoCommand(window.NewDeselectCommand());
    const ImportPlace place = {.targetArt = static_cast<Art*>(target.object), .placement = target.placement};
    return Run(window, NewImportCommand(window, ImportSource::OfArt(copies), place));
}

} // namespace

bool PasteNativeData(DocumentWindow& document, GlobalHandle text, const DropPoint& point)
{
    // A drop outside the content is refused before any text is read. Without a point there is
    // nothing to test, and `where` keeps no drop point.
    if (point && !document.GetContentRect().Contains(*point))
        return false;
    PasteObjectsCommand::Where where = {.view = document.cameraMapping.get()};
    if (point)
        where.dropPoint = Point2D(static_cast<float>(point->x), static_cast<float>(point->y));
    return PasteObjects(document, ReadNativeFromMemory(text), where);
}

bool PasteLMData(ViewWindow& window, GlobalHandle text, const DropPoint& point)
{
    return Run(window, NewImportCommand(window, ImportSource::OfArtworkText(text), {.dropPoint = point}));
}

bool PasteImageData(ViewWindow& window, void* picture, uint16_t format, const DropPoint& point)
{
    const std::unique_ptr<RasterArt> art = TakeData(picture, format);
    return art && Run(window, NewImportCommand(window, ImportSource::OfPicture(*art), {.dropPoint = point}));
}

bool PasteIntoObjectList(ViewWindow& window, const DragList::Target& target)
{
    // True without a command: a drop on nothing, on a surface or on an object that is itself
    // wholly selected counts as dealt with and leaves the list as it is.
    if (!target.object || IsSurface(*target.object) || target.object->IsFullySelected())
        return true;
    if (target.copies)
        return CopyWithinList(window, target);
    Command* const move = new DropCommand(window, target.object, target.placement);
    if (!move)
        userInterface->NoMemoryAlert();
    return Run(window, move);
}
