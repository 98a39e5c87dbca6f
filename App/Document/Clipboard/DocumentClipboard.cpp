/*
 * Carries out copy, cut and paste for a document window by way of the application's clipboard
 * store. Copy and cut duplicate the selection, store how it looks and then the objects themselves,
 * and only then create their command. Paste goes the other way and takes the richest form present:
 * objects, then 3DMF, then art or pictures. A null command means that there was nothing to do or
 * that a step failed.
 */
#include "App/Commands/Notices.h"
#include "App/Commands/Structure/ClearCommand.h"
#include "App/Commands/Structure/PasteObjectsCommand.h"
#include "App/Document/Clipboard/ArtCopy.h"
#include "App/Document/Clipboard/Clipboard.h"
#include "App/Document/Export/SelectionCopy.h"
#include "App/Document/Export/ViewPicture.h"
#include "App/Document/Files/MetafileDocument.h"
#include "App/Document/Placing/ImportCommand.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/PlugIn/FileFormatRegistry.h"

#include <algorithm>
#include <istream>

namespace {

constexpr FourCharCode kArtTypes[] = {kStoreArtwork, kStorePicture, kStoreBitmap}; // from the best

bool StoreAppearance(DocumentWindow& document, Scene3D& copy, LockedItems locked)
{
    if (document.IsVectorViewType())
        return StoreArt(document, RenderCopy(document, copy));
    std::unique_ptr<RasterArt> picture;
    const bool isOnPasteboard = HasExtent(PictureAreaOf(document, copy, false)); // or the objects go without a picture
    // The picture is made before the store is emptied, so a failure here leaves the earlier
    // contents in place.
    if (isOnPasteboard && !(picture = PictureOfCopy(document, copy, locked)))
        return false;
    application->clipboard->FreeAll();
    application->clipboard->SetPicture(std::move(picture));
    return true;
}

bool StoreSelection(DocumentWindow& document, LockedItems locked)
{
    if (document.drawMode == kSequenceDrawMode || !document.HasSelection())
        return false;
    std::unique_ptr<Scene3D> copy = CopySelection(document, locked);
    // The scene has to be set after StoreAppearance, which calls FreeAll on the store for a view
    // of pixels.
    if (!copy || !StoreAppearance(document, *copy, locked))
        return false;
    application->clipboard->SetScene(std::move(copy));
    return true;
}

Command* NewPasteObjectsCommand(DocumentWindow& document, Scene3D& objects)
{
    return document.NewCommand<PasteObjectsCommand>(*document.scene, objects,
                                                    PasteObjectsCommand::Where{.view = document.cameraMapping.get()});
}

// The plug-in reads into whatever scene the document has.
Command* NewPaste3DMFCommand(DocumentWindow& document, GlobalHandle metafile)
{
    // The import works on the document, so an empty scene takes the place of the real one while
    // the plug-in reads. After the second swap the document has its own scene again and the local
    // pointer holds what was read.
    const std::unique_ptr<std::istream> stream = FileSpec::OpenInputStream(metafile);
    std::unique_ptr<Scene3D> objects(new Scene3D);
    if (!stream || !objects || !objects->InitAttributes())
        return nullptr;
    std::swap(document.scene, objects);
    const bool isRead = Import3DMFViaPlugin(document, *stream);
    // This must run whether or not the reading succeeded, so nothing may return between the two
    // swaps.
    std::swap(document.scene, objects);
    Command* const command = isRead ? NewPasteObjectsCommand(document, *objects) : nullptr;
    // The scene is let go only after the command has been built from it. The pointer gives it up
    // first, or it would also delete it on return.
    objects.release()->Release();
    return command;
}

} // namespace

Command* DocumentWindow::Copy()
{
    return StoreSelection(*this, LockedItems::kCome) ? NewCommand<CopyCommand>() : nullptr;
}

Command* DocumentWindow::Cut()
{
    // The command that cuts exists only once the selection has been stored, so a failed copy
    // removes nothing.
    return StoreSelection(*this, LockedItems::kStay) ? NewCommand<CutCommand>(*scene) : nullptr;
}

// A yes is no promise that Paste answers a command: data may still be awaited, or 3DMF may be
// there without a registered format to read it.
bool DocumentWindow::CanPaste()
{
    const auto isThere = [](FourCharCode type) { return application->clipboard->HasData(type); };
    return std::ranges::any_of(kArtTypes, isThere) || isThere(kStoreScene) || isThere(kStore3DMF) ||
           application->clipboard->IsAwaited();
}

Command* DocumentWindow::Paste()
{
    const Clipboard& store = *application->clipboard;
    if (Scene3D* const objects = store.GetScene())
        return NewPasteObjectsCommand(*this, *objects);
    if (store.HasData(kStore3DMF) &&
        application->fileFormatRegistry->FindFormat(FileFormatRegistry::kSavable, kFileType3DMF))
        return NewPaste3DMFCommand(*this, store.GetData(kStore3DMF));
    // The order of the table decides here: with both artwork and a bitmap in the store, the
    // artwork is pasted.
    for (const FourCharCode type : kArtTypes)
        if (store.HasData(type))
            return NewPasteArtCommand(*this, type);
    return nullptr;
}
