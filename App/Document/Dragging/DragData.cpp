/*
 * Renders a window's selection into the formats that a drag offers: native records, LM text and
 * pictures. For a document, each renderer works on a copy of the selected objects and follows the
 * view type, so vector views go through art and the others through a picture. Windows that are no
 * documents hand over their selected art directly. Each result is a new handle that passes to the
 * caller.
 */
#include "App/Document/Dragging/DragData.h"

#include "App/Document/Clipboard/ArtCopy.h"
#include "App/Document/Clipboard/DibPictures.h"
#include "App/Document/Clipboard/StoreTypes.h"
#include "App/Document/Export/SelectionCopy.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/IO/Native/NativeDocument.h"
#include "App/IO/Native/OStrm3D.h"
#include "App/System/Failure.h"
#include "Platform/Shell/Exchange/Clipboard.h"

#include <ostream>

// Registering a name again gives the same number for the whole session, so this can be called for
// every comparison. Registered numbers fit into 16 bits.
uint16_t NativeDragFormat()
{
    return static_cast<uint16_t>(RegisterClipboardFormatA(kNativeFormatName));
}

uint16_t ArtworkDragFormat()
{
    return static_cast<uint16_t>(RegisterClipboardFormatA(kArtworkFormatName));
}

bool IsPictureFormat(uint16_t format)
{
    return format == CF_DIB || format == CF_BITMAP || format == CF_METAFILEPICT;
}

// What a view type of pixels shows of the objects, as large on the page as they are.
static WindowArt PictureAsArt(DocumentWindow& document, Scene3D& copy)
{
    std::unique_ptr<RasterArt> picture = PictureOfCopy(document, copy);
    if (!picture)
        return {nullptr, nullptr};
    std::unique_ptr<ArtList> list(new ArtList);
    // AppendNew answers true when it has failed. The list is then dropped, so that the result
    // carries none.
    if (!list || list->AppendNew(picture.release())) {
        userInterface->NoMemoryAlert();
        list.reset();
    }
    // The attribute table moves out of the copy, which must not be used for its paint afterwards.
    return {std::move(list), std::move(copy.attributeTable)};
}

static std::unique_ptr<RasterArt> PictureOfSelection(DocumentWindow& document)
{
    const std::unique_ptr<Scene3D> copy = CopySelection(document);
    if (!copy)
        return nullptr;
    if (!document.IsVectorViewType())
        return PictureOfCopy(document, *copy);
    // A vector view has no pixels of its own, so the selection is first rendered as art and that
    // is rasterized.
    const WindowArt art = RenderCopy(document, *copy);
    return art ? RasterizeCopiedArt(art) : nullptr;
}

// The first attribute of a table is never written, so it has to stay the one that every document has.
GlobalHandle RenderNativeDragData(DocumentWindow& document)
{
    const std::unique_ptr<Scene3D> copy = CopySelection(document, LockedItems::kCome, FirstAttribute::kStays);
    if (!copy)
        return nullptr;
    // The size isn't known before the objects are written, so the block starts with no bytes.
    OwnedBlock block = NewSharedBlock(0);
    std::unique_ptr<std::ostream> output = block ? FileSpec::OpenOutputStream(block.get()) : nullptr;
    // The stream takes over the output and ends with this function, so writing is finished before
    // the block is handed out.
    const auto write = [&] {
        const BusyCursorGuard busy;
        OStrm3D stream(std::move(output), kVersionZV3F);
        WriteNativeObjects(stream, *copy, *copy->attributeTable);
    };
    // A failure raised while writing ends in the trap, and the block is freed on return with
    // whatever it already holds.
    if (output && FailureTrap::Run(write) == kFailNone)
        return block.release();
    userInterface->NoMemoryAlert();
    return nullptr;
}

GlobalHandle RenderLMDragData(ViewWindow& window)
{
    DocumentWindow* const document = AsDocument(window);
    if (!document)
        return WriteSelectedArt(window).release();
    const std::unique_ptr<Scene3D> copy = CopySelection(*document);
    if (!copy)
        return nullptr;
    // In a view of pixels the LM text contains a single picture instead of vector art.
    const WindowArt art = document->IsVectorViewType() ? RenderCopy(*document, *copy) : PictureAsArt(*document, *copy);
    return art ? WriteCopiedArt(window, art) : nullptr;
}

void* RenderImageDragData(ViewWindow& window, uint16_t format)
{
    DocumentWindow* const document = AsDocument(window);
    const std::unique_ptr<RasterArt> picture = document ? PictureOfSelection(*document) : RasterizeSelectedArt(window);
    return picture ? OfferData(*picture, format) : nullptr;
}
